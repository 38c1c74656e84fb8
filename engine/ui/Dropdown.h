// A button that opens a list of choices.
#pragma once

#include <string>
#include <vector>

#include "engine/ui/Control.h"

namespace engine {

class Text;

class Dropdown final : public Control {
public:
    static void Describe(ClassDescription<Dropdown>& about);

    const std::vector<std::string>& Options() const { return options; }
    void SetOptions(std::vector<std::string> value);
    void AddOptions(const std::vector<std::string>& more);
    void ClearOptions() { SetOptions({}); }
    int Value() const { return value; }
    void SetValue(int index);  ///< kept inside the list; notifies when the value changes
    void RefreshShownValue();

    Ref<Text> captionText;  ///< shows the choice
    Delegate<int> onValueChanged;

    bool IsOpen() const { return bool(list); }
    void Show();
    void Hide();

    uint32_t ReceivedEvents() const override;
    void OnPointerClick(PointerData& data) override;
    void OnSubmit(PointerData& data) override;
    void OnCancel(PointerData& data) override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Choose(int index);

    std::vector<std::string> options;
    int value = 0;
    Ref<SceneObject> list;
};

}  // namespace engine
