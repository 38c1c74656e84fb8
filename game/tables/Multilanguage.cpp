#include "game/tables/Multilanguage.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "game/core/GameConfig.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

namespace {

struct MultilanguageData {
    std::string CN, EN;
};
using Texts = OrderedMap<int, MultilanguageData>;

OrderedMap<int, Texts> languageDic;

template <class Row>
Texts* Copy(int kind, const OrderedMap<int32_t, Row>& table) {
    Texts& texts = languageDic[kind];
    for (auto& [id, row] : table) texts.Set(id, {row.m_CN, row.m_EN});
    return &texts;
}

/// Null for a kind that does not exist.
Texts* GetExcelDic(Multilanguage::StringDataType kind) {
    if (Texts* known = languageDic.Find(int(kind))) return known;
    const ExcelData& store = *ExcelData::Instance();
    switch (kind) {
        case Multilanguage::StringDataType::eStringUI: return Copy(int(kind), store.stringUIDataDic);
        case Multilanguage::StringDataType::eStringGuide: return Copy(int(kind), store.stringGuideDataDic);
        case Multilanguage::StringDataType::eStringMessage: return Copy(int(kind), store.stringMessageDataDic);
        case Multilanguage::StringDataType::eStringProp: return Copy(int(kind), store.stringPropDescriptionDataDic);
    }
    return nullptr;
}

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

}  // namespace

void Multilanguage::Describe(ClassDescription<Multilanguage>& about) {
    about.ForScripts();
    about.StaticOperation("GetLanguageString", [](StringDataType kind, int id) { return GetLanguageString(kind, id); });
    // Scripts pass what fills the placeholders as separate values.
    about.StaticOperation("GetLanguageString", [](StringDataType kind, int id, MoreArguments args) {
        return GetLanguageString(kind, id, args.Texts());
    });
    about.StaticOperation("AssembleLanguage",
                          [](std::string text, MoreArguments args) { return AssembleLanguage(text, args.Texts()); });
    about.StaticOperation("ClearData", &Multilanguage::ClearData);
}

std::string Multilanguage::GetLanguageString(StringDataType kind, int id) {
    Texts* texts = GetExcelDic(kind);
    const MultilanguageData* text = texts ? texts->Find(id) : nullptr;
    if (!text) return "";
    if (GameConfig::S_Language == LanguageType::EN) return text->EN;
    return GameConfig::S_Language == LanguageType::CN ? text->CN : "";
}

std::string Multilanguage::GetLanguageString(StringDataType kind, int id, const std::vector<std::string>& args) {
    return AssembleLanguage(GetLanguageString(kind, id), args);
}

std::string Multilanguage::AssembleLanguage(const std::string& text, const std::vector<std::string>& args) {
    std::string filled;
    size_t at = 0;
    while (at < text.size()) {
        size_t end = at + 1;
        if (text[at] == '%')
            while (end < text.size() && IsDigit(text[end])) ++end;
        if (end == at + 1) {
            filled += text[at++];
            continue;
        }
        auto number = ParseInt(std::string_view(text).substr(at + 1, end - at - 1));  // none when it is too long
        if (number && *number >= 1 && size_t(*number) <= args.size()) filled += args[*number - 1];
        at = end;
    }
    return filled;
}

void Multilanguage::ClearData() { languageDic.Clear(); }
