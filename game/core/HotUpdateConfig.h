#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"

enum class AppChannelType { eBrenmor = 0, eVexholm = 1 };
enum class AppVersionType { eRelease = 0, eAlphaTest = 1 };

/// Where the updates of one distribution channel lie.
struct AppChannelConfig {
    static void Describe(ClassDescription<AppChannelConfig>& about);
    AppChannelType channelType = AppChannelType::eBrenmor;
    std::string channelName;
    std::string alphaTestRoot = "AlphaTest", releaseRoot = "Release";
    std::string hotVersionNetLink;  ///< the version server, without a "/" at the end
};

struct HotUpdateConfig {
    static void Describe(ClassDescription<HotUpdateConfig>& about);
    bool bEnableHotUpdate = false;
    AppChannelType channelType = AppChannelType::eBrenmor;
    AppVersionType versionType = AppVersionType::eRelease;
    std::vector<AppChannelConfig> channelCfgSet;
};
