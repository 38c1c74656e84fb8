#include "game/services/AppVersion.h"

#include <climits>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"

void AppVersion::Describe(ClassDescription<AppVersion>& about) {
    about.ForScripts();
    about.Constructor();
    about.Field("majorVersion", &AppVersion::majorVersion);
    about.Field("minorVersion", &AppVersion::minorVersion);
    about.Field("revision", &AppVersion::revision);
    about.Operation("ToString", &AppVersion::ToString);
}

std::string AppVersion::ToString() const {
    return ToText(majorVersion) + s_Separator + ToText(minorVersion) + s_Separator + ToText(revision);
}

bool AppVersion::ParseStringVersion(const std::string& stringVersion, AppVersion& appVersion) {
    std::vector<int> numbers;
    for (const std::string& piece : Split(stringVersion, s_Separator[0])) {
        auto number = ParseInt(Trim(piece));
        if (!number || *number < INT_MIN || *number > INT_MAX) return false;
        numbers.push_back(int(*number));
    }
    if (numbers.size() != 3) return false;
    appVersion = {numbers[0], numbers[1], numbers[2]};
    return true;
}

namespace {
std::vector<std::string_view> Pieces(std::string_view text, std::string_view separator) {
    std::vector<std::string_view> pieces;
    for (size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + separator.size()))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}
}  // namespace

AppVersion::Texts AppVersion::SplitString(std::string_view content, std::string_view itemSeparator,
                                          std::string_view valueSeparator) {
    Texts texts;
    for (std::string_view item : Pieces(content, itemSeparator))
        if (auto pieces = Pieces(item, valueSeparator); pieces.size() == 2)
            texts.Set(std::string(pieces[0]), std::string(pieces[1]));
    return texts;
}

std::string AppVersion::Dictionary2String(const Texts& dic, std::string_view itemSeparator,
                                          std::string_view valueSeparator) {
    std::string text;
    for (auto& [key, value] : dic) text.append(key).append(valueSeparator).append(value).append(itemSeparator);
    return text;
}

ResourceList ReadResourceList(std::string_view text) {
    ResourceList files;
    for (std::string_view record : Pieces(text, "\r")) {
        auto fields = Pieces(record, ",");
        if (fields.size() != 3) continue;
        std::string name = ReplaceAll(std::string(fields[0]), "\n", "");
        bool isPacked = name.ends_with(".z");
        if (isPacked) name.resize(name.size() - 2);
        auto size = ParseInt(fields[2]);
        if (!size || *size < 0 || *size > INT32_MAX || !Assets::IsSafeName(name)) {
            Log::Warning("left out of the list of resources: " + name);
            continue;
        }
        files.Set(name, {std::string(fields[1]), *size, isPacked ? ".z" : ""});
    }
    return files;
}

std::string ResourceRecord(const std::string& name, const ResourceInfo& file) {
    return name + "," + file.md5 + "," + ToText(file.size) + "\r";
}
