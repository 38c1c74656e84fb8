// Brings the content up to date at the start, without a new installation: changed bundles go into the player's folder
// and are read from there instead of the built-in ones. An update that is cut short goes on at the next start.
//
// On a server lie, for each channel, "version.txt" (lines "hotUrl=..." and "version=1.0.7") and, at the first address
// that it names, "resource_version" with the bundles that it lists.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/services/AppVersion.h"

namespace engine {
class Download;
}

class HotUpdate {
public:
    static constexpr const char *VALUE_SPLIT = "§", *VERSION_SPLIT = "☆";  ///< in the stored version file
    static constexpr const char *SERVER_VALUE_SPLIT = "=", *SERVER_VERSION_SPLIT = "\r";
    static constexpr int maxFailedCount = 3;

    ~HotUpdate();
    Routine InitLocalResourcesList();  ///< what earlier updates have brought is used from then on
    Routine InitHotUpdate();           ///< looks for an update and gets it; `QuitAppTag` when it must end
    void Update();                     ///< each frame: progress, and the record of what has arrived

    static inline bool QuitAppTag = false;  ///< the player chose to quit

    static std::string FileSizeL2S(int64_t size);
    static std::string LocalFolder();  ///< ends with "/"

private:
    // versions
    Routine DownloadServerVersionRes();
    std::string ReadServerVersion(const Download& download);  ///< gives what is wrong
    void GetAPPVersionInfo();
    void SaveAppVersionInfo();
    std::string Seal() const;  ///< changes with any byte of what updates have brought; empty without any
    void DropDownloads();

    // the download
    Routine Ask(std::string text, int buttons, bool* isAccepted);
    Routine DownLoadRes();
    Routine DownLoadFile(std::string name, std::string* problem);
    static std::string Check(const std::string& received, const ResourceInfo& listed);
    void StripLoadedFiles();
    void UpdateLocalVersionFile();
    void DeleteUnusedResources() const;
    void UseDownloads();
    std::string GetAssetBundleBaseDownloadingURL(const std::string& bundleName) const;
    void SaveRecordFile();
    void SetLoadedPercent(float percent);
    static void QuitApp();

    std::string serverResUrl;                                           ///< ends with "/"
    AppVersion defResVersionID, localResVersionID, serverResVersionID;  ///< built in, on this machine, on the server
    AppVersion::Texts localVersionSet;
    ResourceList localResVersion, serverResVersion;
    ResourceList localResMapVersion;  ///< as it was at the start: this run's bundles come from it
    bool bOverwriteLoadingUrl = false;

    std::vector<std::string> changedFiles;  ///< all that the update brings
    std::vector<std::string> needDownFiles, downFailedFiles;
    std::string downloadRecord;  ///< lines that are not in the file yet
    float recordTime = 0;        ///< s since the first of them
    int64_t totalDownloadSize = 0, downloadedSize = 0;
    int64_t arriving = 0;  ///< bytes of the file under way
    float downloadPercent = 0;
};
