// Turns an authored file into what the game loads. Files without a converter are packed as they are.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

/// Where a packed file goes: its bundle and its name in it.
struct PackedFile {
    std::string bundle, name, bytes;
};

/// What each bundle will hold: bytes by the names of its files.
using Bundles = std::map<std::string, std::map<std::string, std::string>>;

struct SourceFile {
    std::string bundle;  ///< of the folder in which it lies
    std::string name;
    std::string path;  ///< for messages
    std::string bytes;
};

/// Throws an Error whose text names what is wrong and, where it can, the line.
using Converter = std::function<std::vector<PackedFile>(const SourceFile&)>;

struct ConverterEntry {
    std::string extension;  ///< the longest one that fits a file's name decides
    Converter convert;
    /// What it reads beside the source, as folders of the content. Its results are kept until the source, one of these
    /// or the code that makes them changes. Nothing: quick enough to be made every time.
    std::optional<std::vector<std::string>> alsoReads = std::nullopt;
};

/// Each kind of source adds its line in Converters.cpp.
const std::vector<ConverterEntry>& Converters();
