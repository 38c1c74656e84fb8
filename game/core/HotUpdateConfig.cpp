#include "game/core/HotUpdateConfig.h"

#include "engine/classes/Describe.h"

void AppChannelConfig::Describe(ClassDescription<AppChannelConfig>& about) {
    about.Field("channelType", &AppChannelConfig::channelType);
    about.Field("channelName", &AppChannelConfig::channelName);
    about.Field("alphaTestRoot", &AppChannelConfig::alphaTestRoot);
    about.Field("releaseRoot", &AppChannelConfig::releaseRoot);
    about.Field("hotVersionNetLink", &AppChannelConfig::hotVersionNetLink);
}

void HotUpdateConfig::Describe(ClassDescription<HotUpdateConfig>& about) {
    about.Field("bEnableHotUpdate", &HotUpdateConfig::bEnableHotUpdate);
    about.Field("channelType", &HotUpdateConfig::channelType);
    about.Field("versionType", &HotUpdateConfig::versionType);
    about.Field("channelCfgSet", &HotUpdateConfig::channelCfgSet);
}
