// Small values that outlive the program, by key. Kept in memory; written shortly after a change and at quit.
#pragma once

#include <string>

namespace engine {

template <class>
class ClassDescription;

class Preferences {
public:
    static void Describe(ClassDescription<Preferences>& about);

    /// The default comes back when the key is missing or holds another kind of value.
    static int GetInt(const std::string& key, int otherwise = 0);
    static float GetFloat(const std::string& key, float otherwise = 0);
    static std::string GetString(const std::string& key, const std::string& otherwise = {});
    static void SetInt(const std::string& key, int value);
    static void SetFloat(const std::string& key, float value);
    static void SetString(const std::string& key, const std::string& value);
    static bool HasKey(const std::string& key);
    static void DeleteKey(const std::string& key);
    static void DeleteAll();
    /// Writes now what has changed. False when the disk refuses; the old file then stays, and it is tried again later.
    static bool Save();

    // for the frame loop
    static void Start();
    static void Advance();
    static void Stop();
};

}  // namespace engine
