// English for what is written in Chinese where it is used: in views, in names of tables, in scripts, in answers of
// servers. Labels ask for it by themselves. Code does only for texts that it fills or cuts before it shows them:
//
//     label->SetText(Phrasebook::Say("第%1天登陆", {ToText(day)}));
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

class Phrasebook {
public:
    /// In the language the game is set to. The phrases are those of the string tables and of data/English.json.
    static std::string Say(const std::string& chinese);
    static std::string Say(const std::string& chinese, const std::vector<std::string>& args);

    void Add(const std::string& chinese, const std::string& english);  ///< the first one stays
    void Read(const std::string& json);                                ///< { "chinese": "english" }
    /// Puts the longest phrase that it knows for each stretch of Chinese, never for a part of a word. What it doesn't
    /// know stays as it is.
    std::string Translate(const std::string& text) const;

    static bool HasChinese(std::string_view text);

private:
    using Phrases = std::map<std::string, std::string, std::less<>>;
    Phrases::const_iterator LongestAt(std::string_view text, size_t at) const;

    Phrases phrases;
};
