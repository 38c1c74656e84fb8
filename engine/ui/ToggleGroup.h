// Of the toggles that name this group at most one is on.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace engine {

class Toggle;

class ToggleGroup final : public Component {
public:
    static void Describe(ClassDescription<ToggleGroup>& about);

    bool allowSwitchOff = false;  ///< a click may switch the last one off

    std::vector<Ref<Toggle>> Toggles() const;  ///< the running ones
    Ref<Toggle> ActiveToggle() const;          ///< the one that is on, or empty
    void SetAllTogglesOff();

private:
    friend class Toggle;
    void Add(Toggle& toggle);
    void Remove(Toggle& toggle);
    bool HasOtherOn(const Toggle& but) const;
    void SwitchOthersOff(Toggle& but);
    std::vector<Ref<Toggle>> toggles;
};

}  // namespace engine
