/*
 * Translates Chinese texts into English by a map of known phrases. Say returns its text unchanged
 * unless the language is English and the tables are loaded; the first call past that test builds
 * the shared phrasebook, which then stays for the rest of the run. Translate looks for the whole
 * text first and then goes through it from left to right, replacing the longest known phrase at
 * each place where one may begin.
 */
#include "game/tables/Phrasebook.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/assets/Json.h"
#include "engine/classes/Value.h"
#include "game/core/GameConfig.h"
#include "game/tables/ExcelData.h"
#include "game/tables/Multilanguage.h"
#include "game/tables/TableRows.h"

namespace {

/// The first byte of Chinese signs and of the wide marks between them; no other writing of the game has these.
bool BeginsChinese(char byte) { return uint8_t(byte) >= 0xE3 && uint8_t(byte) <= 0xEF; }

// Compares the three UTF-8 bytes of a sign, whose order is that of the code points. At the end of
// the text the view is empty and sorts before the range, so the end counts as a border.
bool IsHan(std::string_view text, size_t at) {
    std::string_view sign = text.substr(std::min(at, text.size()), 3);
    return sign >= "一" && sign <= "鿿";
}

/// Between two signs a word may go on.
bool IsBorder(std::string_view text, size_t at) { return at < 3 || !IsHan(text, at - 3) || !IsHan(text, at); }

// The order decides between duplicates, since Add keeps the first: the English file wins over the
// tables, and an earlier table over a later one.
Phrasebook ReadAll() {
    Phrasebook all;
    if (auto words = Assets::Load<TextAsset>("data", "English")) all.Read(words->bytes);
    auto add = [&](auto& table) {
        for (auto& [id, row] : table) all.Add(row.m_CN, row.m_EN);
    };
    ExcelData& store = *ExcelData::Instance();
    add(store.stringUIDataDic);
    add(store.stringGuideDataDic);
    add(store.stringMessageDataDic);
    add(store.stringPropDescriptionDataDic);
    // Servers call their own drivers so.
    for (auto& [prefixId, prefix] : store.namePrefixDataDic)
        for (auto& [stemId, stem] : store.nameStemDataDic)
            all.Add(prefix.m_CN + stem.m_CN, prefix.m_EN + " " + stem.m_EN);
    return all;
}

}  // namespace

std::string Phrasebook::Say(const std::string& chinese) {
    // HasInit has to be asked before the phrasebook is built. As that happens once, a book made
    // too early would lack the tables' phrases for good.
    bool isEnglish = GameConfig::S_Language == LanguageType::EN && ExcelData::Instance()->HasInit();
    if (!isEnglish) return chinese;
    static const Phrasebook all = ReadAll();
    return all.Translate(chinese);
}

std::string Phrasebook::Say(const std::string& chinese, const std::vector<std::string>& args) {
    // The phrase is translated while its placeholders still stand in it; with the arguments filled
    // in it would no longer match its key.
    return Multilanguage::AssembleLanguage(Say(chinese), args);
}

void Phrasebook::Add(const std::string& chinese, const std::string& english) {
    // A phrase without English is left out, so the Chinese stays visible instead of an empty text.
    if (!english.empty()) phrases.emplace(chinese, english);
}

void Phrasebook::Read(const std::string& json) {
    Value book = ParseJson(json);
    for (auto& [chinese, english] : dynamic_cast<const MapData&>(WantMap(book)).items)
        if (auto* text = english.As<std::string>()) Add(chinese, *text);
}

bool Phrasebook::HasChinese(std::string_view text) { return std::any_of(text.begin(), text.end(), BeginsChinese); }

std::string Phrasebook::Translate(const std::string& text) const {
    // This also finds phrases that begin with a Latin letter or a digit, which the loop below
    // passes over.
    if (auto whole = phrases.find(text); whole != phrases.end()) return whole->second;
    std::string translated;
    for (size_t at = 0; at < text.size();) {
        // Without a match one byte is copied. The other bytes of a sign lie below 0xC0 and don't
        // begin a phrase, so they follow one by one and the sign stays whole.
        auto phrase = BeginsChinese(text[at]) && IsBorder(text, at) ? LongestAt(text, at) : phrases.end();
        if (phrase != phrases.end()) translated += phrase->second, at += phrase->first.size();
        else translated += text[at++];
    }
    return translated;
}

Phrasebook::Phrases::const_iterator Phrasebook::LongestAt(std::string_view text, size_t at) const {
    // Goes from the longest stretch to the shortest. In "登陆天" a known "登陆" is not taken, because
    // its end at byte 6 lies between two signs.
    for (size_t end = text.size(); end > at; --end) {
        if (!IsBorder(text, end)) continue;
        if (auto found = phrases.find(text.substr(at, end - at)); found != phrases.end()) return found;
    }
    return phrases.end();
}
