// Texts that players see, by kind and id, in the language the game is set to.
#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"

class Multilanguage {
public:
    enum class StringDataType { eStringUI = 0, eStringGuide = 1, eStringMessage = 2, eStringProp = 3 };

    static void Describe(ClassDescription<Multilanguage>& about);

    /// "" when there is no such text.
    static std::string GetLanguageString(StringDataType kind, int id);
    static std::string GetLanguageString(StringDataType kind, int id, const std::vector<std::string>& args);
    /// Fills "%1", "%2" and so on; those without an argument become empty.
    static std::string AssembleLanguage(const std::string& text, const std::vector<std::string>& args);
    /// The texts are copied at the first look-up of their kind; this makes the next one copy them anew.
    static void ClearData();
};
