#include "tools/pack/Kept.h"

#include <algorithm>

#include "engine/platform/Digest.h"
#include "engine/platform/Files.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

/// The code that makes results, from the program's own folder.
const char* const code[] = {"tools/pack",  "tools/track",   "engine/assets",
                            "engine/base", "engine/render", "engine/classes"};

std::string Written(const std::vector<PackedFile>& files) {
    std::string text;
    for (const PackedFile& file : files)
        text += file.bundle + "\n" + file.name + "\n" + std::to_string(file.bytes.size()) + "\n" + file.bytes;
    return text;
}

std::vector<PackedFile> ReadBack(std::string_view text) {
    std::vector<PackedFile> files;
    auto line = [&] {
        size_t end = text.find('\n');
        std::string found(text.substr(0, end));
        text.remove_prefix(end + 1);
        return found;
    };
    while (!text.empty()) {
        PackedFile file{line(), line(), ""};
        size_t size = std::stoul(line());
        file.bytes = text.substr(0, size);
        text.remove_prefix(size);
        files.push_back(std::move(file));
    }
    return files;
}

}  // namespace

const std::string& Kept::DigestOf(const fs::path& path) {
    std::string& digest = digests[path];
    if (!digest.empty()) return digest;
    std::vector<fs::path> files;
    for (auto& entry : fs::recursive_directory_iterator(path))
        if (entry.is_regular_file()) files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    std::string all;
    for (const fs::path& file : files) all += file.string() + "\n" + Md5(Files::Read(file).value_or(""));
    return digest = Md5(all);
}

std::vector<PackedFile> Kept::Convert(const ConverterEntry& converter, const SourceFile& source) {
    if (!converter.alsoReads) return converter.convert(source);
    std::string key = source.bundle + "\n" + source.name + "\n" + Md5(source.bytes);
    for (const std::string& read : *converter.alsoReads) key += DigestOf(content / read);
    for (const char* part : code) key += DigestOf(fs::path(SOURCE_FOLDER) / part);
    std::string name = ToHex(Md5(key));
    used.insert(name);
    if (auto kept = Files::Read(folder / name)) return ReadBack(*kept);
    auto files = converter.convert(source);
    Files::Write(folder / name, Written(files));
    return files;
}

void Kept::DeleteUnused() const {
    for (const std::string& name : Files::List(folder))
        if (!used.contains(name)) Files::Delete(folder / name);
}
