#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"

enum class AppChannelType { eBrenmor = 0, eVexholm = 1 };
enum class AppVersionType { eRelease = 0, eAlphaTest = 1 };

/// Where the updates of one distribution channel lie.
struct AppChannelConfig {
    static void Describe(ClassDescription<AppChannelConfig>& about);
    static constexpr const char *versionFileName = "version.txt", *resourceLstFileName = "resource_version",
                                *hotUrlName = "hotUrl", *versionName = "version", *AndroidName = "Android",
                                *IOSName = "IOS";
    static constexpr char hotUrlSeparator = ',';

    AppChannelType channelType = AppChannelType::eBrenmor;
    std::string channelName;
    std::string alphaTestRoot = "AlphaTest", releaseRoot = "Release";
    std::string hotVersionNetLink;  ///< the version server, without a "/" at the end

    std::string GetServerHotResourceRelativePath(AppVersionType versionType) const;
    std::string GetVersionLink(AppVersionType versionType) const;
};

/// Empty texts when the channel has no settings.
struct HotUpdateConfig {
    static void Describe(ClassDescription<HotUpdateConfig>& about);
    bool bEnableHotUpdate = false;
    AppChannelType channelType = AppChannelType::eBrenmor;
    AppVersionType versionType = AppVersionType::eRelease;
    std::vector<AppChannelConfig> channelCfgSet;

    std::string GetVersionLink() const;
    std::string GetServerHotResourceRelativePath() const;
    std::string GetChannelName() const;

private:
    const AppChannelConfig* Channel() const;
};
