#include "engine/ui/ToggleGroup.h"

#include <algorithm>

#include "engine/classes/Describe.h"
#include "engine/ui/Toggle.h"

namespace engine {

void ToggleGroup::Describe(ClassDescription<ToggleGroup>& about) {
    about.ForScripts();
    about.Field("allowSwitchOff", &ToggleGroup::allowSwitchOff);
    about.Operation("SetAllTogglesOff", &ToggleGroup::SetAllTogglesOff);
    about.Operation("ActiveToggle", &ToggleGroup::ActiveToggle);
}

std::vector<Ref<Toggle>> ToggleGroup::Toggles() const {
    std::vector<Ref<Toggle>> alive = toggles;
    std::erase(alive, nullptr);
    return alive;
}

Ref<Toggle> ToggleGroup::ActiveToggle() const {
    for (auto& toggle : toggles)
        if (toggle && toggle->IsOn()) return toggle;
    return nullptr;
}

void ToggleGroup::SetAllTogglesOff() {
    bool allowed = std::exchange(allowSwitchOff, true);
    Ref<ToggleGroup> self = this;
    for (auto& toggle : Toggles())
        if (toggle) toggle->SetIsOn(false);
    if (self) allowSwitchOff = allowed;
}

void ToggleGroup::Add(Toggle& toggle) {
    Ref<Toggle> added = &toggle;
    std::erase_if(toggles, [&](const Ref<Toggle>& t) { return !t || t == added; });
    toggles.push_back(added);
    if (toggle.IsOn()) SwitchOthersOff(toggle);
}

void ToggleGroup::Remove(Toggle& toggle) { std::erase(toggles, Ref<Toggle>(&toggle)); }

bool ToggleGroup::HasOtherOn(const Toggle& but) const {
    return std::any_of(toggles.begin(), toggles.end(),
                       [&](const Ref<Toggle>& t) { return t && t.Get() != &but && t->IsOn(); });
}

void ToggleGroup::SwitchOthersOff(Toggle& but) {
    Ref<Toggle> stays = &but;
    for (auto& toggle : Toggles())
        if (toggle && toggle != stays) toggle->SetIsOn(false);
}

}  // namespace engine
