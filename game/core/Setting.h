#pragma once

#include <string>

/// A plain text file of settings, one "key=value" a line. `Load` comes first; a getter that finds nothing remembers its
/// default, so that the next `Save` writes it.
class Setting {
public:
    static void Load();
    static void Save();

    static int GetInt(const std::string& key, int defaultVal);
    static float GetFloat(const std::string& key, float defaultVal);
    static bool GetBool(const std::string& key, bool defaultVal);
    static std::string GetString(const std::string& key, const std::string& defaultVal);
    static void SetInt(const std::string& key, int val);
    static void SetFloat(const std::string& key, float val);
    static void SetBool(const std::string& key, bool val);
    static void SetString(const std::string& key, const std::string& val);  ///< line breaks become blanks
};
