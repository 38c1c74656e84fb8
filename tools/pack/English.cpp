#include "tools/pack/English.h"

#include <algorithm>
#include <functional>

#include "engine/base/Text.h"
#include "engine/platform/Files.h"
#include "game/tables/Phrasebook.h"
#include "tools/pack/Tables.h"

using namespace engine;

namespace {

/// Everything between quotation marks, but for what stands in comments.
void ForEachText(const std::string& source, std::string_view comment,
                 const std::function<void(const std::string& text, int line)>& tell) {
    int line = 1;
    for (size_t at = 0; at < source.size(); ++at) {
        if (source.compare(at, comment.size(), comment) == 0) at = std::min(source.find('\n', at), source.size() - 1);
        if (source[at] == '\n') ++line;
        if (source[at] != '"') continue;
        std::string text;
        while (++at < source.size() && source[at] != '"') {
            if (source[at] == '\\') text += source[++at] == 'n' ? '\n' : source[at];
            else text += source[at];
        }
        tell(text, line);
    }
}

}  // namespace

std::vector<std::string> FindTextsWithoutEnglish(const std::filesystem::path& content,
                                                 const std::vector<std::filesystem::path>& sources) {
    Phrasebook phrases;
    phrases.Read(Files::Read(content / "bundles/data/English.json").value_or("{}"));
    AddPhrases(phrases);
    std::vector<std::string> problems;
    for (const std::filesystem::path& path : sources) {
        bool isScript = path.extension() == ".lua", isBannedWords = path.filename() == "DirtyTextFilter.lua";
        if (isBannedWords || (!isScript && path.extension() != ".json")) continue;
        std::string source = Files::Read(path).value_or("");
        if (!Phrasebook::HasChinese(source)) continue;
        ForEachText(source, isScript ? "--" : "//", [&](const std::string& text, int line) {
            if (Phrasebook::HasChinese(phrases.Translate(text)))
                problems.push_back(Format("{0}, line {1}: no English for {2}", path.string(), line, text));
        });
    }
    return problems;
}
