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

/// Everything but the phones of one maker reads the other one's folder.
std::string AppChannelConfig::GetServerHotResourceRelativePath(AppVersionType versionType) const {
    return channelName + "/" + (versionType == AppVersionType::eAlphaTest ? alphaTestRoot : releaseRoot) + "/" +
           AndroidName + "/";
}

std::string AppChannelConfig::GetVersionLink(AppVersionType versionType) const {
    return hotVersionNetLink + "/" + GetServerHotResourceRelativePath(versionType) + versionFileName;
}

const AppChannelConfig* HotUpdateConfig::Channel() const {
    for (const AppChannelConfig& channel : channelCfgSet)
        if (channel.channelType == channelType) return &channel;
    return nullptr;
}

std::string HotUpdateConfig::GetVersionLink() const { return Channel() ? Channel()->GetVersionLink(versionType) : ""; }
std::string HotUpdateConfig::GetServerHotResourceRelativePath() const {
    return Channel() ? Channel()->GetServerHotResourceRelativePath(versionType) : "";
}
std::string HotUpdateConfig::GetChannelName() const { return Channel() ? Channel()->channelName : ""; }
