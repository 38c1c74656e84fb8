#include "game/core/Setting.h"

#include <filesystem>
#include <fstream>
#include <optional>

#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"
#include "game/core/PathUtil.h"

using namespace engine;

namespace {

OrderedMap<std::string, std::string> settings;

std::string FileName() { return PathUtil::GetSettingPath() + "setting.txt"; }

std::optional<int> ReadInt(const std::string& text) {
    auto value = ParseInt(text);
    return value && *value == int(*value) ? std::optional(int(*value)) : std::nullopt;
}
std::optional<float> ReadFloat(const std::string& text) {
    auto value = ParseNumber(text);
    return value ? std::optional(float(*value)) : std::nullopt;
}
std::optional<bool> ReadBool(const std::string& text) {
    std::string lower = ToLower(text);
    return lower == "true" || lower == "false" ? std::optional(lower == "true") : std::nullopt;
}
std::optional<std::string> ReadString(const std::string& text) { return text; }

template <class T>
T Get(const std::string& key, const T& defaultVal, std::optional<T> (*read)(const std::string&)) {
    const std::string* text = settings.Find(key);
    if (!text) settings.Set(key, ToText(defaultVal));
    return text ? read(*text).value_or(defaultVal) : defaultVal;
}

}  // namespace

void Setting::Load() {
    settings.Clear();
    std::ifstream file(FileName());
    for (std::string line; std::getline(file, line);) {
        auto parts = Split(line, '=');
        if (parts.size() >= 2) settings.Set(Trim(parts[0]), Trim(parts[1]));
    }
}

void Setting::Save() {
    std::error_code problem;
    std::filesystem::create_directories(PathUtil::GetSettingPath(), problem);
    std::ofstream file(FileName());
    for (auto& [key, value] : settings) file << key << '=' << value << '\n';
    if (!file.flush()) Log::Error("The settings could not be written to " + FileName());
}

int Setting::GetInt(const std::string& key, int defaultVal) { return Get(key, defaultVal, ReadInt); }
float Setting::GetFloat(const std::string& key, float defaultVal) { return Get(key, defaultVal, ReadFloat); }
bool Setting::GetBool(const std::string& key, bool defaultVal) { return Get(key, defaultVal, ReadBool); }
std::string Setting::GetString(const std::string& key, const std::string& defaultVal) {
    return Get(key, defaultVal, ReadString);
}
void Setting::SetInt(const std::string& key, int val) { settings.Set(key, ToText(val)); }
void Setting::SetFloat(const std::string& key, float val) { settings.Set(key, ToText(val)); }
void Setting::SetBool(const std::string& key, bool val) { settings.Set(key, ToText(val)); }
void Setting::SetString(const std::string& key, const std::string& val) {
    settings.Set(key, ReplaceAll(ReplaceAll(val, "\n", " "), "\r", " "));
}
