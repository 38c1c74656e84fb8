#pragma once

#include <string>

#include "game/core/Game.h"

/// Words that players may not use in names and chat. They come from the script module "game/DirtyTextFilter".
class DirtyTextFilter {
public:
    static void Describe(ClassDescription<DirtyTextFilter>& about);

    static void Init();
    static bool ContainsDirty(const std::string& sIn);      ///< whatever the case
    static std::string FilterText(const std::string& sIn);  ///< stars for words in exactly the listed spelling
    static std::string GetReplaceText(int nSize);
};
