// pack SOURCE TARGET [--strict]: packs the content into bundles and checks what it refers to. Only bundles that came out
// different are written, so that a running game keeps what it has open; with nothing changed it ends at once. What does not
// fit is told and the rest is packed all the same; --strict makes it a failure.
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/platform/Digest.h"
#include "engine/platform/Files.h"
#include "tools/pack/Check.h"
#include "tools/pack/Converter.h"
#include "tools/pack/English.h"
#include "tools/pack/Kept.h"
#include "tools/pack/Tables.h"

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
        text += path.string() + " " + std::to_string(status.st_size) + " " + std::to_string(status.st_mtim.tv_sec) +
                "." + std::to_string(status.st_mtim.tv_nsec) + "\n";
    };
    for (auto& path : files) add(path);
    add(fs::read_symlink("/proc/self/exe"));
    return text;
}

const ConverterEntry* ConverterOf(const std::string& name) {
    const ConverterEntry* best = nullptr;
    for (const ConverterEntry& entry : Converters())
        if (name.ends_with(entry.extension) && (!best || entry.extension.size() > best->extension.size()))
            best = &entry;
    return best;
}

void PackFile(const SourceFile& source, Kept& kept, Bundles& bundles) {
    std::vector<PackedFile> packed;
    if (const ConverterEntry* converter = ConverterOf(source.name)) {
        try {
            packed = kept.Convert(*converter, source);
        } catch (const std::exception& e) {
            Complain("error: " + source.path + ", " + e.what());
        }
    } else {
        packed.push_back({source.bundle, source.name, source.bytes});
    }
    for (PackedFile& file : packed)
        if (!bundles[file.bundle].emplace(file.name, std::move(file.bytes)).second)
            Complain("error: " + source.path + ": the bundle " + file.bundle + " holds " + file.name + " already");
}

Bundles PackAll(const fs::path& source, const std::vector<fs::path>& files, Kept kept) {
    Bundles bundles;
    for (const fs::path& path : files) {
        fs::path inside = fs::relative(path, source);
        std::string first = inside.begin()->string();
        if (first == "builtin") {
            PackFile({"builtin", fs::relative(path, source / first).string(), path.string(), ReadFile(path)}, kept,
                     bundles);
        } else if (first == "bundles") {
            std::string bundle = fs::relative(path.parent_path(), source / first).string();
            PackFile({bundle, path.filename().string(), path.string(), ReadFile(path)}, kept, bundles);
        }
    }
    kept.DeleteUnused();
    return bundles;
}

fs::path FileOf(const fs::path& target, const std::string& bundle) {
    return bundle == "builtin" ? target / bundle : target / "bundles" / bundle;
}

/// A bundle is one file, and nothing can lie below a file.
void DropNested(Bundles& bundles) {
    for (auto at = bundles.begin(); at != bundles.end();) {
        auto below = bundles.lower_bound(at->first + "/");
        bool hasBelow = below != bundles.end() && below->first.starts_with(at->first + "/");
        if (hasBelow)
            Complain("error: " + at->first + "/" + at->second.begin()->first +
                     " lies beside folders: a bundle has none");
        at = hasBelow ? bundles.erase(at) : std::next(at);
    }
}

/// A view's script is loaded only when Main.lua lists it, and a name there without a script ends the start.
void CheckViewScripts(const Bundles& bundles) {
    const auto& scripts = bundles.at("lua/lua_game");
    std::set<std::string> listed;
    std::istringstream lines(scripts.at("Main.lua"));
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with("    \"") && line.ends_with("\",")) listed.insert(line.substr(5, line.size() - 7));
    for (const std::string& name : listed)
        if (!scripts.contains(name + ".lua")) Complain("error: Main.lua lists " + name + ", which has no script");
    for (auto& [bundle, files] : bundles)
        for (auto& [file, bytes] : files) {
            std::string name = file.substr(0, file.find('.'));
            if (bundle.starts_with("ui/") && scripts.contains(name + ".lua") && !listed.contains(name))
                Complain("error: " + name + ".lua belongs to a view, and Main.lua doesn't list it");
        }
}

/// What the last run left: a digest for each bundle that is written and in order.
using Digests = std::map<std::string, std::string>;
constexpr const char *sourcesKey = ":sources", *namesKey = ":names";

Digests ReadDigests(const fs::path& file) {
    Digests digests;
    std::istringstream lines(ReadFile(file));
    for (std::string digest, key; lines >> digest && std::getline(lines >> std::ws, key);) digests[key] = digest;
    return digests;
}
void WriteDigests(const fs::path& file, const Digests& digests) {
    std::string text;
    for (auto& [key, digest] : digests) text += digest + " " + key + "\n";
    Files::Write(file, text);
}

void DeleteStale(const fs::path& target, const Bundles& bundles) {
    std::vector<fs::path> stale;
    fs::path folder = target / "bundles";
    std::error_code error;
    for (auto& entry : fs::recursive_directory_iterator(folder, error))
        if (entry.is_regular_file() && !bundles.contains(entry.path().lexically_relative(folder)))
            stale.push_back(entry.path());
    for (fs::path path : stale)  // and the folders that it leaves empty
        while (path != folder && fs::remove(path, error)) path = path.parent_path();
}

/// What an update compares: the files as they are served, by their names.
std::string ResourceList(const fs::path& target, const Bundles& bundles) {
    std::string list;
    for (auto& [bundle, files] : bundles) {
        if (bundle == "builtin") continue;
        std::string bytes = ReadFile(FileOf(target, bundle));
        list += bundle + "," + ToHex(Md5(bytes)) + "," + std::to_string(bytes.size()) + "\r";
    }
    return list;
}

/// Gives the bundles that came out different from last time. The built-in one comes last: it lists the others.
std::vector<std::string> WriteChanged(const fs::path& target, const Bundles& bundles, const Digests& old,
                                      Digests& digests) {
    std::vector<std::string> changed;
    auto write = [&](const std::string& bundle, const std::map<std::string, std::string>& files) {
        std::string all;
        for (auto& [name, bytes] : files) all += name + "\n" + Md5(bytes);
        std::string digest = digests[bundle] = ToHex(Md5(all));
        auto before = old.find(bundle);
        if (before != old.end() && before->second == digest && fs::exists(FileOf(target, bundle))) return;
        Bundle::Write(FileOf(target, bundle), {files.begin(), files.end()});
        changed.push_back(bundle);
    };
    for (auto& [bundle, files] : bundles)
        if (bundle != "builtin") write(bundle, files);
    auto builtIn = bundles.at("builtin");
    Files::Write(target / "resource_version", builtIn["resource_version"] = ResourceList(target, bundles));
    write("builtin", builtIn);
    return changed;
}

/// Of all classes and all names of assets: with another one, files that did not change may dangle.
std::string DigestOfNames(const Bundles& bundles) {
    std::string names = ClassFingerprint();
    for (auto& [bundle, files] : bundles)
        for (auto& [name, bytes] : files) names += bundle + "/" + name + "\n";
    return ToHex(Md5(names));
}

void Pack(const fs::path& source, const fs::path& target) {
    std::vector<fs::path> sources;
    for (auto& entry : fs::recursive_directory_iterator(source)) {
        bool isScrap = entry.path().filename().string().starts_with('.') || entry.path().extension() == ".md";
        if (entry.is_regular_file() && !isScrap) sources.push_back(entry.path());
    }
    std::sort(sources.begin(), sources.end());
    Digests old = ReadDigests(target / "packed.txt"), digests;
    digests[sourcesKey] = ToHex(Md5(Fingerprint(sources)));
    if (old[sourcesKey] == digests[sourcesKey]) return;

    Bundles bundles = PackAll(source, sources, Kept(source, target / "kept"));
    auto isBundle = [&](const std::string& name) { return bundles.contains(name); };
    for (const std::string& problem : FindDanglingReferences(isBundle)) Complain("error: " + problem);
    for (const std::string& problem : FindTextsWithoutEnglish(source, sources)) Complain("error: " + problem);
    CheckViewScripts(bundles);
    for (const std::string& problem : FindMissingLevels(bundles)) Complain("error: " + problem);
    DropNested(bundles);
    DeleteStale(target, bundles);
    std::vector<std::string> toCheck = WriteChanged(target, bundles, old, digests);
    digests[namesKey] = DigestOfNames(bundles);
    if (old[namesKey] != digests[namesKey]) {
        toCheck.clear();
        for (auto& [bundle, files] : bundles) toCheck.push_back(bundle);
    }
    if (!toCheck.empty()) {
        std::vector<int> found = CheckBundles(target, toCheck);
        for (size_t i = 0; i < toCheck.size(); ++i)
            if (found[i]) problems += found[i], digests.erase(toCheck[i]);
    }
    if (problems) digests.erase(sourcesKey);  // told again next time
    WriteDigests(target / "packed.txt", digests);
}

}  // namespace

int main(int count, char** arguments) {
    bool isStrict = count == 4 && std::string_view(arguments[3]) == "--strict";
    if (count != 3 && !isStrict) {
        std::fputs("usage: pack SOURCE TARGET [--strict]\n", stderr);
        return 2;
    }
    try {
        Pack(arguments[1], arguments[2]);
    } catch (const std::exception& e) {
        std::fprintf(stderr, "pack: %s\n", e.what());
        return 1;
    }
    if (problems) std::fprintf(stderr, "%d problem%s in the content\n", problems, problems == 1 ? "" : "s");
    return problems && isStrict ? 1 : 0;
}
