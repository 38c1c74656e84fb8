// Versions of the resources, and the text forms in which versions and lists of files travel.
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"
#include "game/core/Game.h"

struct AppVersion {
    static void Describe(ClassDescription<AppVersion>& about);
    using Texts = OrderedMap<std::string, std::string>;
    static constexpr const char* s_Separator = ".";

    int majorVersion = 0, minorVersion = 0, revision = 0;

    std::string ToString() const;
    /// False, and `appVersion` as it was, for anything but three whole numbers.
    static bool ParseStringVersion(const std::string& stringVersion, AppVersion& appVersion);
    auto operator<=>(const AppVersion&) const = default;

    /// Items of exactly one key and one value; others are left out. The separators may be of several bytes.
    static Texts SplitString(std::string_view content, std::string_view itemSeparator, std::string_view valueSeparator);
    static std::string Dictionary2String(const Texts& dic, std::string_view itemSeparator,
                                         std::string_view valueSeparator);
};

/// One file of an update. Digest and size are those of the file as it is served.
struct ResourceInfo {
    std::string md5;  ///< hexadecimal digits
    int64_t size = 0;
    std::string extension;  ///< ".z" for a compressed one, whose name is kept without it
};

/// By name, in the order of the file.
using ResourceList = OrderedMap<std::string, ResourceInfo>;

/// Records that are damaged, or whose name would leave the folder, are left out.
ResourceList ReadResourceList(std::string_view text);
std::string ResourceRecord(const std::string& name, const ResourceInfo& file);
