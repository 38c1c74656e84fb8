/*
 * Brings the resources on the device up to the server's list. InitLocalResourcesList must come
 * first: it loads the local list and version, checks the seal and directs Assets to downloaded
 * bundles. InitHotUpdate then asks for the server's version, compares both lists and fetches what
 * differs into ".new" files; only when all have arrived do they replace the old ones. The routines
 * share lists, byte counts and a record of finished files with Update, which saves the record and
 * moves the progress bar meanwhile.
 */
#include "game/login/HotUpdate.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/platform/DeviceReadings.h"
#include "engine/platform/Digest.h"
#include "engine/platform/Download.h"
#include "engine/platform/Files.h"
#include "engine/platform/Lzma.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/core/GameConfig.h"
#include "game/core/HotUpdateConfig.h"
#include "game/core/MessageIds.h"
#include "game/core/ResourcesUtil.h"
#include "game/login/LoadingMode.h"
#include "game/services/CrashDump.h"
#include "game/tables/Multilanguage.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIMessageBox.h"

using Buttons = UIMessageBox::MessageBoxButton;

namespace {

std::string Message(MessageId id, const std::vector<std::string>& arguments = {}) {
    return Multilanguage::GetLanguageString(Multilanguage::StringDataType::eStringMessage, id, arguments);
}
void ShowDetail(const std::string& text) { LoadingMode::instance()->SetDetail(text); }

std::string RecordFile() { return HotUpdate::LocalFolder() + "resource_record"; }
std::string ListFile() { return HotUpdate::LocalFolder() + AppChannelConfig::resourceLstFileName; }
std::string VersionFile() { return HotUpdate::LocalFolder() + AppChannelConfig::versionFileName; }
// A download waits under this name beside its final place, so the file in use stays untouched
// until the whole update is there.
std::string Arrived(const std::string& name) { return HotUpdate::LocalFolder() + name + ".new"; }
constexpr const char* sealName = "seal";  ///< in the stored version file
// A missing asset gives empty text, which the callers parse like any other.
std::string BuiltInText(const char* name) {
    auto asset = ResourcesUtil::LoadTextAsset(name);
    return asset ? asset->bytes : "";
}

/// Downloaded scripts are run: they must come from where they say.
std::shared_ptr<Download> Fetch(const std::string& address) {
    if (IsTrustworthy(address)) return Download::Start(address);
    Log::Error("only https addresses are trusted: " + address);
    return nullptr;
}
// True when the download can be used. A null pointer, which Fetch gives for a refused address,
// counts as a failure, so callers may dereference after true.
bool DealError(const std::shared_ptr<Download>& download) {
    if (download && download->Error().empty()) return true;
    ShowDetail(download ? Message(idDownloadFailed, {download->Error()}) : Message(idDownloadGaveNothing));
    return false;
}

}  // namespace

// The function in folderOf captures this object and must not outlive it. Saving the record keeps
// files finished since the last flush from being fetched again.
HotUpdate::~HotUpdate() {
    if (bOverwriteLoadingUrl) Assets::folderOf = nullptr;
    SaveRecordFile();
}

std::string HotUpdate::LocalFolder() { return Files::DataFolder() + "/HotRes/"; }

// Quitting doesn't end a running routine, so the tag tells InitHotUpdate to stop after the version
// step.
void HotUpdate::QuitApp() {
    QuitAppTag = true;
    Engine::Quit();
}

// --- what is here ---------------------------------------------------------------------------------------------------

Routine HotUpdate::InitLocalResourcesList() {
    std::string text;
    if (Files::Exists(ListFile())) {
        auto stored = Files::Read(ListFile());
        if (!stored) co_return ShowDetail(Message(idDownloadFailed, {ListFile()}));
        text = *stored;
    } else {
        text = BuiltInText(AppChannelConfig::resourceLstFileName);
    }
    // The list comes before the seal is computed, because Seal walks over its names;
    // GetAPPVersionInfo then supplies the stored seal and both versions.
    localResVersion = ReadResourceList(text);
    GetAPPVersionInfo();
    const std::string* seal = localVersionSet.Find(sealName);
    bool isOutdated = localResVersionID < defResVersionID;  // a newer application was installed since
    if (isOutdated || Seal() != (seal ? *seal : "")) {
        Log::Warning("what updates have brought is out of date or damaged: everything is as installed again");
        DropDownloads();
    }
    UseDownloads();
}

// One digest over the names and contents of the listed files that lie in the local folder. Files
// that were never downloaded are skipped, so a fresh installation has an empty seal, which fits a
// version file without one. Waiting ".new" files don't count.
std::string HotUpdate::Seal() const {
    std::string digests;
    for (auto& [name, file] : localResVersion)
        if (auto bytes = Files::Read(LocalFolder() + name)) digests += name + Md5(*bytes);
    return digests.empty() ? "" : ToHex(Md5(digests));
}

/// Everything is as installed again.
void HotUpdate::DropDownloads() {
    // The folder also holds the stored list and version, so both are read again from what the
    // application brought along.
    Files::Delete(LocalFolder());
    localResVersion = ReadResourceList(BuiltInText(AppChannelConfig::resourceLstFileName));
    GetAPPVersionInfo();
}

void HotUpdate::UseDownloads() {
    if (bOverwriteLoadingUrl || localResVersion.Count() == 0) return;
    bOverwriteLoadingUrl = true;
    localResMapVersion = localResVersion;
    Assets::folderOf = [this](const std::string& bundle) { return GetAssetBundleBaseDownloadingURL(bundle); };
}

// Empty unless the bundle is both listed and present on the disk.
std::string HotUpdate::GetAssetBundleBaseDownloadingURL(const std::string& bundleName) const {
    bool isHere = localResMapVersion.Contains(bundleName) && Files::Exists(LocalFolder() + bundleName);
    return isHere ? LocalFolder() : "";
}

void HotUpdate::GetAPPVersionInfo() {
    auto versionIn = [](const AppVersion::Texts& texts, AppVersion& version) {
        if (const std::string* text = texts.Find(AppChannelConfig::versionName))
            AppVersion::ParseStringVersion(*text, version);
    };
    versionIn(AppVersion::SplitString(BuiltInText("version"), VERSION_SPLIT, VALUE_SPLIT), defResVersionID);
    if (Files::Exists(VersionFile())) {
        localVersionSet = AppVersion::SplitString(Files::Read(VersionFile()).value_or(""), VERSION_SPLIT, VALUE_SPLIT);
        versionIn(localVersionSet, localResVersionID);
    } else {
        // Without a stored version the built-in one counts as local, so the comparison in
        // InitLocalResourcesList doesn't find it outdated.
        localResVersionID = defResVersionID;
        localVersionSet = {};
        localVersionSet.Set(AppChannelConfig::versionName, defResVersionID.ToString());
    }
}

void HotUpdate::SaveAppVersionInfo() {
    localVersionSet.Set(AppChannelConfig::versionName, serverResVersionID.ToString());
    // Seal reads the files from the disk, so they must be in place and localResVersion must list
    // them before this is called.
    localVersionSet.Set(sealName, Seal());
    Files::Write(VersionFile(), AppVersion::Dictionary2String(localVersionSet, VERSION_SPLIT, VALUE_SPLIT));
    localResVersionID = serverResVersionID;
}

// --- what the server has --------------------------------------------------------------------------------------------

Routine HotUpdate::Ask(std::string text, int buttons, bool* isAccepted) {
    bool isAnswered = false;
    UIMessageBox::Show(Message(idUpdateCaption), text, Buttons(buttons), [&](Buttons pressed) {
        isAnswered = true;
        *isAccepted = pressed == Buttons::OK;
    });
    while (!isAnswered) co_await NextFrame();
}

// Repeats until a usable version has been read or the player declines, which quits. Each failure
// becomes a text in problem, and an empty one means success.
Routine HotUpdate::DownloadServerVersionRes() {
    while (true) {
        auto download = Fetch(GameConfig::S_HotUpdateCfg->GetVersionLink());
        if (download) co_await download;
        std::string problem = DealError(download) ? ReadServerVersion(*download) : Message(idNoVersion);
        if (problem.empty()) co_return;
        ShowDetail(problem);
        bool again = false;
        co_await Ask(Message(idAsksForVersionAgain, {problem}), int(Buttons::OKCancel), &again);
        if (!again) co_return QuitApp();
    }
}

std::string HotUpdate::ReadServerVersion(const Download& download) {
    // "\r\n" is replaced first; the other way round, one line end would become two.
    std::string lines = ReplaceAll(ReplaceAll(download.Text(), "\r\n", "\r"), "\n", "\r");
    auto texts = AppVersion::SplitString(lines, SERVER_VERSION_SPLIT, SERVER_VALUE_SPLIT);
    const std::string *addresses = texts.Find(AppChannelConfig::hotUrlName),
                      *version = texts.Find(AppChannelConfig::versionName);
    if (!addresses || addresses->empty() || !version || version->empty()) return Message(idIncompleteVersion);
    serverResUrl.clear();
    // Takes the first address that isn't empty and ignores the rest. The slash is added here, so
    // file names can simply be appended.
    for (const std::string& address : Split(*addresses, AppChannelConfig::hotUrlSeparator))
        if (serverResUrl.empty() && !address.empty()) serverResUrl = address + "/";
    AppVersion::ParseStringVersion(*version, serverResVersionID);
    return "";
}

Routine HotUpdate::InitHotUpdate() {
    if (Ref<SceneObject> view = UIManager::instance()->GetUI("Loading"))
        if (Ref<SceneObject> background = UIManager::FindChild(view.Get(), "BG"))
            UIManager::SetUIImage(background.Get(), "ui/texture/loading", "loading2");
    co_await DownloadServerVersionRes();
    if (QuitAppTag) co_return;
    // New files can't make up for a higher major or minor number: with 1.2 here and 1.3 on the
    // server, the player is told to get a new application and the game quits.
    if (localResVersionID.majorVersion < serverResVersionID.majorVersion ||
        localResVersionID.minorVersion < serverResVersionID.minorVersion) {
        ShowDetail(Message(idNeedsNewApplication));
        bool ignored = false;
        co_await Ask(Message(idNeedsNewApplication), int(Buttons::OK), &ignored);
        co_return QuitApp();
    }
    // The higher of the two local revisions counts: with 5 stored, 7 built in and 7 on the server,
    // nothing is fetched.
    if (std::max(localResVersionID.revision, defResVersionID.revision) >= serverResVersionID.revision)
        co_return ShowDetail(Message(idIsUpToDate));

    auto list = Fetch(serverResUrl + AppChannelConfig::resourceLstFileName);
    if (list) co_await list;
    if (!DealError(list)) co_return;
    serverResVersion = ReadResourceList(list->Text());
    if (serverResVersion.Count() == 0) co_return Log::Error("the server's list of resources can't be read");
    // Picks files that are new or whose digest differs. Files missing from the server's list are
    // left to DeleteUnusedResources.
    for (auto& [name, file] : serverResVersion)
        if (auto* known = localResVersion.Find(name); !known || known->md5 != file.md5) needDownFiles.push_back(name);
    if (needDownFiles.empty()) co_return SaveAppVersionInfo();
    // Copied before the finished ones are taken out: those also still wait as ".new" and have to
    // be moved with the others.
    changedFiles = needDownFiles;
    StripLoadedFiles();
    // If nothing is left to fetch, the sum gets no addition; DownLoadRes then goes straight on to
    // putting the files in place.
    for (const std::string& name : needDownFiles) totalDownloadSize += serverResVersion.Find(name)->size;
    // In bytes: 2 << 20 is 2,097,152, and exactly that much is still fetched without a question.
    constexpr int64_t mostWithoutAsking = 2 << 20;
    if (totalDownloadSize > mostWithoutAsking) {
        std::string question = Message(idAsksForDownload, {FileSizeL2S(totalDownloadSize)});
        if (DeviceReadings::Current().Reachability() != Network::Local) question += Message(idCostsTraffic);
        bool isWanted = false;
        co_await Ask(question, int(Buttons::OKCancel), &isWanted);
        if (!isWanted) co_return QuitApp();
    }
    LoadingMode::instance()->SetProgressActive(true);
    co_await DownLoadRes();
    // Also reached when the player gave up in DownLoadRes, so what has arrived is recorded.
    SaveRecordFile();
    LoadingMode::instance()->SetProgressActive(false);
}

// --- getting it -----------------------------------------------------------------------------------------------------

/// Files that an earlier, interrupted update has finished are not fetched again.
void HotUpdate::StripLoadedFiles() {
    auto record = Files::Read(RecordFile());
    if (!record) return;
    ResourceList finished = ReadResourceList(*record);
    // The record alone isn't enough: the digest must match the present list and the file must
    // still wait as ".new".
    std::erase_if(needDownFiles, [&](const std::string& name) {
        auto* file = finished.Find(name);
        return file && file->md5 == serverResVersion.Find(name)->md5 && Files::Exists(Arrived(name));
    });
}

// Fetches in rounds. Files that fail are collected and make up the next round, and only a round
// without failures leads to UpdateLocalVersionFile.
Routine HotUpdate::DownLoadRes() {
    for (int failedCount = 0;;) {
        // The exchange empties the member and walks over the old list, so the next round can fill
        // it anew.
        for (const std::string& name : std::exchange(needDownFiles, {})) {
            const ResourceInfo& listed = *serverResVersion.Find(name);
            ShowDetail(Message(idIsLoading, {name + listed.extension, FixedWithThousands(downloadPercent * 100, 2)}));
            std::string problem;
            co_await DownLoadFile(name, &problem);
            // The bytes now either count in downloadedSize or are lost; keeping them here would
            // count them twice.
            arriving = 0;
            if (problem.empty()) {
                downloadedSize += listed.size;
                downloadRecord += ResourceRecord(name, listed);
            } else {
                ShowDetail(Message(idDownloadFailed, {problem}));
                Log::Warning(name + " was not updated: " + problem);
                downFailedFiles.push_back(name);
            }
        }
        if (downFailedFiles.empty()) break;
        // With a limit of 3, the player is asked after the third failed round. Going on sets the
        // count to 1, so the next question comes after two more.
        if (++failedCount >= maxFailedCount) {
            ShowDetail(Message(idUpdateFailed));
            if (DeviceReadings::Current().Reachability() != Network::None)
                CrashDump::ReportException("HotUpdate Can't Load Files", Join(downFailedFiles, ",") + ",");
            bool again = false;
            co_await Ask(Message(idAsksForRetry), int(Buttons::OKCancel), &again);
            if (!again) co_return QuitApp();
            failedCount = 1;
        }
        needDownFiles = std::exchange(downFailedFiles, {});
    }
    // Fills the bar even when nothing had to be fetched and Update had no total to divide by.
    downloadedSize = totalDownloadSize;
    SetLoadedPercent(1);
    UpdateLocalVersionFile();
}

Routine HotUpdate::DownLoadFile(std::string name, std::string* problem) {
    const ResourceInfo listed = *serverResVersion.Find(name);
    std::string address = serverResUrl + name + listed.extension, received = Arrived(name);
    if (!IsTrustworthy(address)) co_return void(*problem = "only https addresses are trusted");
    // Pieces are appended, so the rest of an earlier attempt would end up in front of the new
    // bytes.
    Files::Delete(received);
    auto stream = DownloadStream::Open(address);
    // A stream that has ended may still hold unread bytes, so both conditions are needed.
    while (!stream->HasEnded() || stream->Buffered() > 0) {
        co_await stream;
        std::string piece = stream->Read(1 << 20);
        arriving += int64_t(piece.size());
        if (!piece.empty() && !Files::Append(received, piece)) *problem = "cannot write " + received;
        // Stops an overlong file while it arrives; one that is too short is caught by the digest
        // in Check.
        if (arriving > listed.size) *problem = "it is longer than listed";
        if (!problem->empty()) break;
    }
    if (problem->empty()) *problem = stream->Error();
    if (problem->empty()) *problem = Check(received, listed);
    if (!problem->empty()) Files::Delete(received);
}

/// Makes a file that has arrived ready for its place, or gives what is wrong with it.
std::string HotUpdate::Check(const std::string& received, const ResourceInfo& listed) {
    std::string bytes = Files::Read(received).value_or("");
    // The digest belongs to the bytes as sent, so it is compared before unpacking. Capitals in the
    // list make no difference.
    if (ToHex(Md5(bytes)) != ToLower(listed.md5)) return "its digest differs from the list";
    try {
        // Written anew also when it wasn't packed: it must lie on the disk before the record says that it is there.
        bool isWritten = Files::Write(received, listed.extension.empty() ? bytes : UnpackLzma(bytes));
        return isWritten ? "" : "cannot write " + received;
    } catch (const std::exception& error) {
        // Packed data that can't be read becomes a problem text like the others, and the file goes
        // into the next round.
        return error.what();
    }
}

/// All files take their places together. When that is cut, the seal doesn't fit at the next start.
void HotUpdate::UpdateLocalVersionFile() {
    for (const std::string& name : changedFiles)
        if (!Files::Move(Arrived(name), LocalFolder() + name)) return ShowDetail(Message(idDownloadFailed, {name}));
    std::string list;
    for (auto& [name, file] : serverResVersion) list += ResourceRecord(name, file);
    if (!Files::Write(ListFile(), list)) return ShowDetail(Message(idDownloadFailed, {ListFile()}));
    // Compares the old list with the new one, so it must come before localResVersion is replaced;
    // SaveAppVersionInfo needs the new list for its seal and comes after.
    DeleteUnusedResources();
    localResVersion = serverResVersion;
    SaveAppVersionInfo();
    // Cleared together with the file, or the next flush would write entries for files that no
    // longer wait as ".new".
    downloadRecord.clear();
    Files::Delete(RecordFile());
    ShowDetail(Message(idUpdateComplete));
    UseDownloads();
}

void HotUpdate::DeleteUnusedResources() const {
    for (auto& [name, file] : localResVersion)
        if (!serverResVersion.Contains(name)) Files::Delete(LocalFolder() + name);
}

// --- progress -------------------------------------------------------------------------------------------------------

void HotUpdate::Update() {
    constexpr float recordFlushtime = 2;  // s
    // Time is only added up while something waits to be saved, since an empty record skips the
    // addition.
    if (!downloadRecord.empty() && (recordTime += Time::FrameTime()) > recordFlushtime) SaveRecordFile();
    // Finished files plus the part of the present one: 100 and 50 of 200 bytes give 0.75. The test
    // avoids dividing by zero before the total is known.
    if (totalDownloadSize > 0) SetLoadedPercent(float(downloadedSize + arriving) / float(totalDownloadSize));
}

void HotUpdate::SaveRecordFile() {
    if (!downloadRecord.empty()) Files::Append(RecordFile(), std::exchange(downloadRecord, {}));
    recordTime = 0;
}

void HotUpdate::SetLoadedPercent(float percent) {
    percent = std::clamp(percent, 0.0f, 1.0f);
    // The bar never goes back: after a failed file the sum drops, and smaller values are ignored
    // until it passes the old mark.
    if (percent <= downloadPercent) return;
    downloadPercent = percent;
    LoadingMode::instance()->SetSliderValue(percent);
}

std::string HotUpdate::FileSizeL2S(int64_t size) {
    // Tries the largest unit first and needs more than one whole unit: 3 << 20 bytes are given in
    // MB, but exactly 1 << 20 still in KB.
    for (auto [unit, name] : {std::pair(1 << 30, "G"), std::pair(1 << 20, "MB"), std::pair(1 << 10, "KB")})
        if (size > unit) return FixedWithThousands(double(size) / unit, 2) + name;
    return ToText(size) + "B";
}
