#include "engine/platform/Files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <filesystem>

#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace fs = std::filesystem;

namespace engine {

namespace {
std::string contentFolder, dataFolder, keyFolder, temporaryFolder;

/// The build puts programs and content beside each other; an installed program has the content in its own folder.
std::string FindContent() {
    std::error_code error;
    fs::path program = fs::read_symlink("/proc/self/exe", error).parent_path();
    for (const char* place : {"content", "../content"})
        if (fs::is_directory(program / place, error)) return (program / place).lexically_normal();
    return program / "content";
}

std::string HomeFolder() {
    if (const char* home = std::getenv("HOME"); home && *home == '/') return home;
    const passwd* user = getpwuid(getuid());
    return user && user->pw_dir && *user->pw_dir == '/' ? user->pw_dir : "";
}

/// Empty when this user has none.
std::string UserFolder(const char* variable, const char* otherwise, const std::string& application) {
    const char* chosen = std::getenv(variable);
    std::string home = HomeFolder();
    if (chosen && *chosen == '/') return std::string(chosen) + "/" + application;
    return home.empty() ? "" : home + "/" + otherwise + "/" + application;
}

/// For this run and this user only.
std::string MakeTemporaryFolder() {
    std::error_code error;
    for (const std::string& place : {fs::temp_directory_path(error).string(), std::string("/tmp"), HomeFolder()}) {
        std::string name = place + "/run-XXXXXX";
        if (!place.empty() && mkdtemp(name.data())) return name;
    }
    Log::TellPlayer("no folder for this run's files can be made: it keeps nothing");
    return "/dev/null/run";  // whatever is written there fails
}

std::string WithoutSlash(std::string path) {
    while (path.size() > 1 && path.ends_with('/')) path.pop_back();
    return path;
}

bool WriteAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        ssize_t count = write(file, bytes.data(), bytes.size());
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) return false;
        bytes.remove_prefix(size_t(count));
    }
    return true;
}

bool Replace(const std::string& path, std::string_view bytes, mode_t mode) {
    Files::MakeFolder(fs::path(path).parent_path());
    std::string side = path + "." + ToText(getpid()) + ".new";  // another client may write the same file
    unlink(side.c_str());                                       // an older one might be open to others
    int file = open(side.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode);
    bool isWritten = file >= 0 && WriteAll(file, bytes) && fsync(file) == 0;
    if (file >= 0) isWritten = close(file) == 0 && isWritten;
    if (isWritten && rename(side.c_str(), path.c_str()) == 0) return true;
    int reason = errno;
    unlink(side.c_str());
    Log::TellPlayer("cannot write " + path + ": " + std::generic_category().message(reason));
    return false;
}
}  // namespace

const std::string& Files::ContentFolder() { return contentFolder; }
const std::string& Files::DataFolder() { return dataFolder; }
const std::string& Files::KeyFolder() { return keyFolder; }

std::optional<std::string> Files::Read(const std::string& path) {
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return std::nullopt;
    std::string bytes;
    struct stat status {};
    if (fstat(file, &status) == 0 && S_ISREG(status.st_mode)) bytes.reserve(size_t(status.st_size));
    char piece[65536];
    ssize_t count;
    while ((count = read(file, piece, sizeof piece)) > 0 || (count < 0 && errno == EINTR))
        if (count > 0) bytes.append(piece, size_t(count));
    close(file);
    if (count < 0) return std::nullopt;
    return bytes;
}

bool Files::Write(const std::string& path, std::string_view bytes) { return Replace(path, bytes, 0644); }
bool Files::WritePrivate(const std::string& path, std::string_view bytes) { return Replace(path, bytes, 0600); }

bool Files::Append(const std::string& path, std::string_view bytes) {
    MakeFolder(fs::path(path).parent_path());
    int file = open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
    if (file < 0) return false;
    bool isWritten = WriteAll(file, bytes);
    return close(file) == 0 && isWritten;
}

bool Files::Exists(const std::string& path) {
    std::error_code error;
    return fs::exists(path, error);
}

int64_t Files::Size(const std::string& path) {
    std::error_code error;
    auto size = fs::file_size(path, error);
    return error ? -1 : int64_t(size);
}

bool Files::MakeFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    return fs::is_directory(path, error);
}

bool Files::Delete(const std::string& path) {
    std::error_code error;
    return fs::remove_all(path, error) > 0 && !error;
}

bool Files::Move(const std::string& from, const std::string& to) {
    MakeFolder(fs::path(to).parent_path());
    return rename(from.c_str(), to.c_str()) == 0;
}

std::vector<std::string> Files::List(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (auto& entry : fs::directory_iterator(folder, error)) names.push_back(entry.path().filename());
    std::sort(names.begin(), names.end());
    return names;
}

void Files::DeleteUnfinished(const std::string& folder) {
    std::error_code error;  // of a folder that can't be read, or that another client deletes at this moment
    auto options = fs::directory_options::skip_permission_denied;
    for (fs::recursive_directory_iterator entry(folder, options, error), end; entry != end; entry.increment(error)) {
        auto pieces = Split(entry->path().filename().string(), '.');
        if (pieces.size() < 3 || pieces.back() != "new") continue;
        auto process = ParseInt(pieces[pieces.size() - 2]);
        bool isDead = process && *process > 0 && kill(pid_t(*process), 0) != 0 && errno == ESRCH;
        if (isDead) unlink(entry->path().c_str());
    }
}

void Files::Start(const EngineSettings& settings) {
    std::string application = ReplaceAll(ToLower(settings.title), " ", "-");
    if (!settings.player.empty()) application += "/players/" + settings.player;
    contentFolder = WithoutSlash(settings.contentFolder.empty() ? FindContent() : settings.contentFolder);
    temporaryFolder.clear();
    dataFolder = WithoutSlash(settings.dataFolder);
    keyFolder.clear();
    if (!settings.isConstantStep || !settings.player.empty()) {
        if (dataFolder.empty()) dataFolder = UserFolder("XDG_DATA_HOME", ".local/share", application);
        keyFolder = UserFolder("XDG_CONFIG_HOME", ".config", application);
    }
    // A constant-step run must repeat exactly, and leaves nothing behind at the player's.
    if (dataFolder.empty()) dataFolder = temporaryFolder = MakeTemporaryFolder();
    else DeleteUnfinished(dataFolder);
    if (keyFolder.empty()) keyFolder = dataFolder + "/keys";
}

void Files::Stop() {
    if (!temporaryFolder.empty()) Delete(temporaryFolder);
    temporaryFolder.clear();
}

}  // namespace engine
