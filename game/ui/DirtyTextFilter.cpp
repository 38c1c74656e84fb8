#include "game/ui/DirtyTextFilter.h"

#include <algorithm>
#include <vector>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/script/ScriptState.h"
#include "game/ui/LuaManager.h"

void DirtyTextFilter::Describe(ClassDescription<DirtyTextFilter>& about) {
    about.ForScripts();
    about.StaticOperation("Init", &DirtyTextFilter::Init);
    about.StaticOperation("ContainsDirty", &DirtyTextFilter::ContainsDirty);
    about.StaticOperation("FilterText", &DirtyTextFilter::FilterText);
    about.StaticOperation("GetReplaceText", &DirtyTextFilter::GetReplaceText);
}

namespace {

std::vector<std::string> dirtyTextList;

/// One form for a letter, whether it was typed large, small or as wide as a Chinese character.
std::string Folded(const std::string& text) {
    std::u32string letters = ToUtf32(text);
    for (char32_t& letter : letters)
        if (letter >= U'！' && letter <= U'～') letter -= U'！' - U'!';
    return ToLower(ToUtf8(letters));
}

}  // namespace

void DirtyTextFilter::Init() {
    LuaManager::Require("game/DirtyTextFilter");
    dirtyTextList.clear();
    ScriptState* scripts = LuaManager::instance()->GetLuaState();
    if (!scripts) return;
    Value words = scripts->Find("DirtyTextFilters");
    auto* table = words.As<std::shared_ptr<ScriptValue>>();
    if (!table || (*table)->IsFunction()) return;
    for (size_t i = 1; i <= (*table)->Length(); ++i) {
        Value word = (*table)->Get(int64_t(i));
        if (auto* text = word.As<std::string>(); text && !text->empty()) dirtyTextList.push_back(*text);
    }
    (*table)->Release();
}

bool DirtyTextFilter::ContainsDirty(const std::string& sIn) {
    std::string text = Folded(sIn);
    for (const std::string& word : dirtyTextList)
        if (text.find(Folded(word)) != std::string::npos) return true;
    return false;
}

std::string DirtyTextFilter::FilterText(const std::string& sIn) {
    std::string text = sIn;
    for (const std::string& word : dirtyTextList)
        text = ReplaceAll(text, word, GetReplaceText(int(ToUtf16(word).size())));
    return text;
}

std::string DirtyTextFilter::GetReplaceText(int nSize) {
    constexpr int longest = 10'000;  // a script may ask for any number
    return std::string(std::clamp(nSize, 0, longest), '*');
}
