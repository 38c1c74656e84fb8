#include "game/ui/DirtyTextFilter.h"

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
}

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
    std::string text = ToLower(sIn);
    for (const std::string& word : dirtyTextList)
        if (text.find(ToLower(word)) != std::string::npos) return true;
    return false;
}

std::string DirtyTextFilter::FilterText(const std::string& sIn) {
    std::string text = sIn;
    for (const std::string& word : dirtyTextList)
        text = ReplaceAll(text, word, GetReplaceText(int(ToUtf16(word).size())));
    return text;
}

std::string DirtyTextFilter::GetReplaceText(int nSize) { return std::string(nSize > 0 ? nSize : 0, '*'); }
