// Results of converters, kept from run to run: drawing the paint of all cars takes seconds, and they rarely change.
#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <set>
#include <string>

#include "tools/pack/Converter.h"

class Kept {
public:
    Kept(std::filesystem::path content, std::filesystem::path folder) : content(content), folder(folder) {}

    std::vector<PackedFile> Convert(const ConverterEntry& converter, const SourceFile& source);
    void DeleteUnused() const;

private:
    const std::string& DigestOf(const std::filesystem::path& folder);
    std::filesystem::path content, folder;
    std::map<std::filesystem::path, std::string> digests;
    std::set<std::string> used;
};
