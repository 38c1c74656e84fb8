// Files and folders. Names go as they are to the system: check what comes from outside with Assets::IsSafeName first.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct EngineSettings;

class Files {
public:
    static const std::string& ContentFolder();  ///< what the packer made; read only. No "/" at the end
    static const std::string& DataFolder();     ///< writable, the player's own
    static const std::string& KeyFolder();      ///< owner only, outside the data folder

    static std::optional<std::string> Read(const std::string& path);
    /// The new file replaces the old one whole or not at all; folders on the way are made.
    static bool Write(const std::string& path, std::string_view bytes);
    static bool WritePrivate(const std::string& path, std::string_view bytes);  ///< readable by the owner only
    static bool Append(const std::string& path, std::string_view bytes);
    static bool Exists(const std::string& path);
    static int64_t Size(const std::string& path);  ///< -1 when there is no such file
    static bool MakeFolder(const std::string& path);
    static bool Delete(const std::string& path);  ///< a file, or a folder with all in it
    static bool Move(const std::string& from, const std::string& to);
    static std::vector<std::string> List(const std::string& folder);  ///< names of files and folders, sorted
    static void DeleteUnfinished(const std::string& folder);          ///< what programs that were killed began to write

    static void Start(const EngineSettings& settings);
    static void Stop();
};

}  // namespace engine
