#pragma once

#include <string>

#include "game/core/Game.h"

/// Shows a text of the string table on its object's label, found by tag. Without such a text it shows the tag.
class UILanguageText final : public Component {
public:
    static void Describe(ClassDescription<UILanguageText>& about);

    std::string Text;  ///< the tag

    void SetLanguageText() { ChangeLanguageText(Text); }
    void ChangeLanguageText(const std::string& text);

    void OnCreate() override { SetLanguageText(); }
};
