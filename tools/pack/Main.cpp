// pack SOURCE TARGET: packs the content into bundles and checks what it refers to. Does nothing when nothing has changed
// since the last time.
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

#include "engine/Engine.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/TemplateReader.h"
#include "engine/classes/ClassInfo.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameClasses.h"
#include "tools/pack/Converter.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

int problems = 0;
void Complain(const std::string& text) {
    std::fprintf(stderr, "%s\n", text.c_str());
    ++problems;
}

std::string ReadFile(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::ostringstream bytes;
    bytes << file.rdbuf();
    return bytes.str();
}

/// Every source with its size and time, and the packer itself: the same text means that nothing has changed.
std::string Fingerprint(const std::vector<fs::path>& files) {
    std::string text;
    auto add = [&](const fs::path& path) {
        struct stat status {};
        ::stat(path.c_str(), &status);
        text += path.string() + " " + std::to_string(status.st_size) + " " + std::to_string(status.st_mtim.tv_sec) + "." +
                std::to_string(status.st_mtim.tv_nsec) + "\n";
    };
    for (auto& path : files) add(path);
    add(fs::read_symlink("/proc/self/exe"));
    return text;
}

const ConverterEntry* ConverterOf(const std::string& name) {
    const ConverterEntry* best = nullptr;
    for (const ConverterEntry& entry : Converters())
        if (name.ends_with(entry.extension) && (!best || entry.extension.size() > best->extension.size())) best = &entry;
    return best;
}

using Bundles = std::map<std::string, std::map<std::string, std::string>>;

void PackFile(const SourceFile& source, Bundles& bundles) {
    std::vector<PackedFile> packed;
    if (const ConverterEntry* converter = ConverterOf(source.name)) {
        try {
            packed = converter->convert(source);
        } catch (const std::exception& e) {
            Complain(source.path + ", " + e.what());
        }
    } else {
        packed.push_back({source.bundle, source.name, source.bytes});
    }
    for (PackedFile& file : packed)
        if (!bundles[file.bundle].emplace(file.name, std::move(file.bytes)).second)
            Complain(source.path + ": the bundle " + file.bundle + " holds " + file.name + " already");
}

Bundles PackAll(const fs::path& source, const std::vector<fs::path>& files) {
    Bundles bundles;
    for (const fs::path& path : files) {
        fs::path inside = fs::relative(path, source);
        std::string first = inside.begin()->string();
        if (first == "builtin") {
            PackFile({"builtin", fs::relative(path, source / first).string(), path.string(), ReadFile(path)}, bundles);
        } else if (first == "bundles") {
            std::string bundle = fs::relative(path.parent_path(), source / first).string();
            PackFile({bundle, path.filename().string(), path.string(), ReadFile(path)}, bundles);
        }
    }
    return bundles;
}

/// Loads every template, scene, material and record once: whatever dangles says so.
void Check(const fs::path& target, const Bundles& bundles) {
    EngineSettings settings;
    settings.contentFolder = target;
    settings.isHeadless = settings.isConstantStep = true;
    settings.hasGraphics = false;
    settings.seed = 1;
    Engine::Start(settings);
    RegisterGameClasses();
    Assets::AddRecordReaders();
    int listener = Log::AddListener([](const std::string&, const std::string&, LogKind kind) { problems += kind != LogKind::Info; });
    for (auto& [bundle, files] : bundles) {
        if (bundle.starts_with("sound/")) continue;  // the sound layer reads its banks itself
        for (auto& [name, bytes] : files)
            if (const ClassInfo* type = Assets::TypeOf(name)) {
                if (bundle == "builtin") Assets::LoadBuiltIn(name, *type);
                else Assets::Load(bundle, name, *type);
            }
    }
    Log::RemoveListener(listener);
    Engine::Stop();
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::fputs("usage: pack SOURCE TARGET\n", stderr);
        return 2;
    }
    fs::path source = arguments[1], target = arguments[2];
    std::vector<fs::path> files;
    for (auto& entry : fs::recursive_directory_iterator(source))
        if (entry.is_regular_file() && entry.path().extension() != ".md") files.push_back(entry.path());
    std::sort(files.begin(), files.end());

    std::string fingerprint = Fingerprint(files);
    if (ReadFile(target / "packed.txt") == fingerprint) return 0;
    fs::remove(target / "packed.txt");
    Bundles bundles = PackAll(source, files);
    fs::remove_all(target / "bundles");
    for (auto& [bundle, contents] : bundles) {
        fs::path file = bundle == "builtin" ? target / bundle : target / "bundles" / bundle;
        Bundle::Write(file, {contents.begin(), contents.end()});
    }
    Check(target, bundles);
    if (problems) {
        std::fprintf(stderr, "%d problems in the content\n", problems);
        return 1;
    }
    std::ofstream(target / "packed.txt", std::ios::binary) << fingerprint;
    return 0;
}
