// Where the login directory is, and which game worlds there are: two XML files, built in or fetched.
#include <algorithm>

#include "engine/Engine.h"
#include "engine/assets/Xml.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/platform/Download.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"
#include "game/core/GameConfig.h"
#include "game/core/MessageIds.h"
#include "game/core/Setting.h"
#include "game/login/LoadingMode.h"
#include "game/ui/MessageBox.h"
#include "game/ui/ScrollLoopCellWidget.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "game/ui/UIManager.h"

namespace {

// These are labels and selectors at once: AddAreaItem shows them on the toggles, and GeServerList
// compares the name it gets with them. Changing the text here keeps both in step; a literal
// elsewhere would not.
constexpr const char *recommended = "推荐服务器", *recent = "最近游戏";
// ResetLoginInfo in the panel's file clears the same key by its literal text, so a new name has to
// be entered there too.
constexpr const char* recentKey = "recentServerList";

// A missing attribute and one that isn't a number are treated alike: both throw, and the reader of
// the file catches it, logs it and reports failure.
int WholeNumber(const XmlNode& node, const char* attribute) {
    auto text = node.Attribute(attribute);
    auto number = text ? ParseInt(*text) : std::nullopt;
    if (!number) throw Error(node.name + " has no number \"" + attribute + "\"");
    return int(*number);
}

/// The inner network comes first, the outer one second.
const XmlNode& NetworkOf(const XmlNode& scheme) {
    // The networks are told apart by position, not by name, so the outer one needs at least two
    // children under "scheme". The result points into the given tree, which must outlive it.
    size_t place = GameConfig::Instance()->useInternalNetwork ? 0 : 1;
    if (scheme.name != "scheme" || scheme.children.size() <= place) throw Error("no such network");
    return scheme.children[place];
}

}  // namespace

// --- the two files --------------------------------------------------------------------------------------------------

bool LoadingMode::InitServerDirFile(const std::string& text, std::string& serverlistLink) {
    try {
        XmlNode scheme = ReadXml(text);
        const XmlNode& network = NetworkOf(scheme);
        // The network's id names the area to use. It is kept in a member because
        // InitServerListFromConfigXml picks its areas by the same number, which is why the
        // directory has to be read before the list.
        serverAreaId = WholeNumber(network, "id");
        const XmlNode* area = nullptr;
        // Ids are compared as text: a network id of "07" is read as 7 and then matches an area "7"
        // but not "07". If several areas match, the last one counts.
        for (const XmlNode& each : network.children)
            if (each.Attribute("id") == ToText(serverAreaId)) area = &each;
        if (!area) throw Error("no area of that number");
        // The end points must stand before the lists in an area, because the counts serve as
        // positions. With 5 children, 3 of them end points, the server is drawn from places 0 to 2
        // and the list from 3 to 4.
        int endpoints = int(std::count_if(area->children.begin(), area->children.end(),
                                          [](const XmlNode& node) { return node.name == "endPoint"; }));
        int all = int(area->children.size());
        // One of each kind is required, or one of the two draws below would have an empty range.
        if (endpoints == 0 || endpoints == all) throw Error("an area wants end points and lists");
        const XmlNode& place = area->children[size_t(Random::Shared().Range(0, endpoints))];
        // A missing ip becomes an empty host, while a missing port throws and fails the whole
        // file.
        GameConfig::Instance()->host = place.Attribute("ip").value_or("");
        GameConfig::Instance()->port = WholeNumber(place, "port");
        serverlistLink = area->children[size_t(Random::Shared().Range(endpoints, all))].Attribute("http").value_or("");
        return true;
    } catch (const std::exception& error) {
        Log::Error(std::string("解析服务器目录配置文件出错:") + error.what());
        return false;
    }
}

bool LoadingMode::InitServerListFromConfigXml(const std::string& text) {
    // Both lists are emptied first because Fetch may call this again after a file that broke off
    // halfway. Worlds left from that attempt would count as duplicates and fail the good file.
    serverList.Clear();
    recommandServerList.clear();
    try {
        XmlNode scheme = ReadXml(text);
        for (const XmlNode& area : NetworkOf(scheme).children) {
            // Other areas are skipped without being checked. If none matches, the lists stay empty
            // and the file still counts as read.
            if (area.Attribute("id") != ToText(serverAreaId)) continue;
            for (const XmlNode& entry : area.children) {
                auto world = std::make_shared<ServerInfo>();
                world->worldId = uint32_t(WholeNumber(entry, "serverLogicId"));
                world->name = entry.Attribute("name").value_or("");
                world->areaName = entry.Attribute("listName").value_or("");
                // A repeated id fails the file rather than replacing the first entry, since
                // everything else looks worlds up by this number.
                if (serverList.Find(world->worldId))
                    throw Error("world " + ToText(int(world->worldId)) + " stands twice");
                if (WholeNumber(entry, "recommand") > 0) recommandServerList.push_back(world->worldId);
                serverList.Set(world->worldId, world);
            }
        }
        return true;
    } catch (const std::exception& error) {
        Log::Error(std::string("解析服务器列表配置文件出错:") + error.what());
        return false;
    }
}

// --- fetching them --------------------------------------------------------------------------------------------------

Routine LoadingMode::Fetch(std::string address, std::string name, std::function<bool(const std::string&)> read,
                           bool* isRead) {
    // Three attempts with a pause of 2 s between them, so two pauses at most. The result goes
    // through isRead, which must be false at the start and must stay valid until the routine ends.
    constexpr int most = 3;
    for (int attempt = 1;; ++attempt) {
        Log::Info("开始第" + ToText(attempt) + "次下载" + name + "," + address);
        if (IsTrustworthy(address)) {  // worlds name the servers that get the password
            auto download = Download::Start(address);
            co_await download;
            // A failed download and a text that the reader rejects both leave isRead false, so a
            // damaged file is fetched again just like one that didn't arrive.
            if (!download->Error().empty()) Log::Warning(download->Error());
            else if (read(download->Text())) *isRead = true;
        } else {
            Log::Error("only https addresses are trusted: " + address);
        }
        if (*isRead) co_return;
        // Leaves before the tip and the pause, which would announce a fourth attempt that doesn't
        // come.
        if (attempt == most) break;
        auto tip = std::make_shared<MessageBox::msgInfo>(2.0f);
        tip->msg = tip->msgTmp = "拉取" + name + "失败，正在尝试第 " + ToText(attempt + 1) + " 次拉取...";
        Log::Warning(*tip->msg);
        MessageBox::Show(tip);
        co_await Seconds(2);
    }
    Delegate<> quit([] { Engine::Quit(); });
    MessageBox::ShowMsgBox(idNoServerList, quit, quit);  // the start can't go on, whatever the answer
    ServerTimeoutHandler::HandleResponse();
    Log::Warning("拉取" + name + "失败！");
}

// Fetches the directory, then the world list it points to. The flag is set after both have been
// read, so a later call returns at once after success and starts over after a failure.
Routine LoadingMode::RefreshServerConfig() {
    if (isRemoteServerCfgLoaded) co_return;
    ServerTimeoutHandler::WaitingServer(10, true, 5);
    // The first reader writes link through a reference. That holds across the waiting because the
    // variable lives in this routine's frame, which stays while Fetch is awaited. The file name is
    // appended directly, so the base must bring its own closing slash.
    std::string base = Setting::GetString("loginDirectory", ""), link;
    bool hasDirectory = false, hasWorlds = false;
    co_await Fetch(
        base + GameConfig::Instance()->VersionName + "_LoginDir.xml", "目录文件",
        [this, &link](const std::string& text) { return InitServerDirFile(text, link); }, &hasDirectory);
    // Nothing more to do here: Fetch has already opened the box that quits the game and ended the
    // wait for the server.
    if (!hasDirectory) co_return;
    co_await Fetch(
        link, "服务器列表文件", [this](const std::string& text) { return InitServerListFromConfigXml(text); },
        &hasWorlds);
    if (!hasWorlds) co_return;
    isRemoteServerCfgLoaded = true;
    ServerTimeoutHandler::HandleResponse();
}

// --- worlds ---------------------------------------------------------------------------------------------------------

LoadingMode::World LoadingMode::GetServerInfo(uint32_t worldId) const {
    // Null stands for an unknown world. A known one is shared, not copied, so a change through the
    // result shows wherever that world is held.
    const World* world = serverList.Find(worldId);
    return world ? *world : nullptr;
}

// Marks every world as closed but keeps it in the list. SetServerAvaliable then opens single ones
// again, and GeServerList shows just those.
void LoadingMode::CloseWorlds() {
    for (auto& [id, world] : serverList) world->available = false;
}

// An id that isn't in the list is ignored, so the server may name worlds that the fetched file
// doesn't have.
void LoadingMode::SetServerAvaliable(uint32_t worldId) {
    if (World world = GetServerInfo(worldId)) world->available = true;
}

// Splits a text such as "-h host -p 80 -w 5" into ip "host", port 80 and wight 5. The three marks
// must all be there in this order, or the result is empty.
std::optional<LoadingMode::Endpoint> LoadingMode::GetServerInfoByEndpoint(const std::string& endpoint) {
    size_t host = endpoint.find("-h"), port = endpoint.find("-p"), weight = endpoint.find("-w");
    if (host == std::string::npos || port == std::string::npos || weight == std::string::npos || host > port ||
        port > weight)
        return {};
    // A piece starts 2 characters behind its mark and ends at the next one. In the example the
    // marks stand at 0, 8 and 14, so the host is the 6 characters from place 2, trimmed. The order
    // checked above keeps these lengths from going below zero.
    auto piece = [&](size_t from, size_t to) { return std::string(Trim(endpoint.substr(from + 2, to - from - 2))); };
    // A port or weight that can't be read becomes 0 and doesn't make the whole text fail.
    auto number = [&](size_t from, size_t to) { return int(ParseInt(piece(from, to)).value_or(0)); };
    Endpoint read{piece(host, port), number(port, weight), number(weight, endpoint.size())};
    Log::Info("ip is:" + read.ip + "  port is:" + ToText(read.port) + "   wight is:" + ToText(read.wight));
    return read;
}

void LoadingMode::SetCurConnectServer() {
    if (selectedServerInfo) curConnectedWordId = selectedServerInfo->worldId;
}

// Without a last world, any selected one counts as a change; without a selected one there is none.
bool LoadingMode::HasChangedServer() const {
    return selectedServerInfo && (!lastSeverInfo || lastSeverInfo->worldId != selectedServerInfo->worldId);
}

void LoadingMode::InitRecentServerList() {
    recentServerList.clear();
    // Drops what can't be a world id, so a stored "3,0,-4,7" is read as 3 and 7. The upper bound
    // keeps the cast from cutting a larger number down to some other world's id.
    for (const std::string& piece : Split(Preferences::GetString(recentKey), ','))
        if (auto id = ParseInt(piece); id && *id > 0 && *id <= UINT32_MAX) recentServerList.push_back(uint32_t(*id));
}

// Appends a new world and writes the whole list, for example "3,7". A world already in it changes
// neither the list nor its order. InitRecentServerList must have run before, or the stored ids
// would be replaced by this one alone.
void LoadingMode::SaveLoginServer() {
    if (!selectedServerInfo) return;
    uint32_t id = selectedServerInfo->worldId;
    if (std::find(recentServerList.begin(), recentServerList.end(), id) != recentServerList.end()) return;
    recentServerList.push_back(id);
    std::string text;
    for (uint32_t each : recentServerList) text += (text.empty() ? "" : ",") + std::to_string(each);
    Preferences::SetString(recentKey, text);
}

// --- choosing one ---------------------------------------------------------------------------------------------------

std::vector<LoadingMode::World> LoadingMode::GeServerList(const std::string& name) const {
    std::vector<World> worlds;
    auto add = [&](const World& world) {
        // Remembered ids can outlive their world, and GetServerInfo gives null for those. They are
        // left out here, as are closed worlds.
        if (world && world->available) worlds.push_back(world);
    };
    if (name == recent) {
        for (uint32_t id : recentServerList) add(GetServerInfo(id));
    } else if (name == recommended) {
        for (uint32_t id : recommandServerList) add(GetServerInfo(id));
    } else {
        for (auto& [id, world] : serverList)
            if (world->areaName == name) add(world);
    }
    return worlds;
}

// Names come in the order in which serverList first yields them. Availability isn't asked, so an
// area whose worlds are all closed still gets its toggle and then shows an empty list.
std::vector<std::string> LoadingMode::GetServerAreaNameList() const {
    std::vector<std::string> names;
    for (auto& [id, world] : serverList)
        if (std::find(names.begin(), names.end(), world->areaName) == names.end()) names.push_back(world->areaName);
    return names;
}

void LoadingMode::InitSelectServerPanel() {
    if (!GameConfig::Instance()->UseNetWork) return;
    AddAreaItem(Part("PanelSelectServer/ToggleServerAreaRecommand"), recommended, false);
    AddAreaItem(Part("PanelSelectServer/ToggleServerAreaMine"), recent, false);
    Ref<SceneObject> area = Part("PanelSelectServer/ScrollViewSelectArea/ViewPort/MapContent/ToggleServerAreaItem");
    if (!area) return;
    // The item in the scene is the pattern for the others. Hidden here, it stays out of sight if
    // there are no areas at all.
    area->SetActive(false);
    bool isFirst = true;
    // The exchange gives true for the first name and false afterwards, so the first area uses the
    // pattern itself and each further one a copy of it.
    for (const std::string& name : GetServerAreaNameList()) AddAreaItem(area, name, !std::exchange(isFirst, false));
}

// Serves the two fixed toggles and those of the areas. With instantiate set, the item is replaced
// by its copy before anything is changed, so the pattern keeps its own label.
void LoadingMode::AddAreaItem(Ref<SceneObject> item, const std::string& name, bool instantiate) {
    if (!item) return;
    if (instantiate) item = SceneObject::Instantiate(*item, item->Place().Parent());
    item->Place().SetLocalScale(Vector3::One());
    if (Ref<Text> label = item->GetComponentInWholeTree<Text>()) label->SetText(name);
    if (Ref<Toggle> toggle = item->GetComponent<Toggle>()) {
        // The two fixed toggles stand outside the scrolled column but join its group too, so they
        // and the areas form one choice.
        if (Ref<SceneObject> column = Part("PanelSelectServer/ScrollViewSelectArea/ViewPort/MapContent"))
            toggle->SetGroup(column->GetComponent<ToggleGroup>());
        // The name is captured by copy, since the reference is gone by the time of the click. The
        // toggle that goes off does nothing; the one that comes on refills the list.
        toggle->onValueChanged.Add([this, name](bool isOn) {
            if (isOn) SetServerItemList(name);
        });
    }
    item->SetActive(true);
}

void LoadingMode::SetServerItemList(const std::string& name) {
    Ref<SceneObject> column = Part("PanelSelectServer/ScrollViewSelectServer");
    Ref<ScrollLoopCellWidget> list = column ? column->GetComponent<ScrollLoopCellWidget>() : nullptr;
    if (!list) return;
    auto worlds = GeServerList(name);
    // The worlds are captured as they are now. One that closes later stays visible until the list
    // is filled again, and the indices keep matching the count given to Init.
    list->refreshItemDel = [this, worlds](RectTransform* cell, int index) {
        if (index < 0 || index >= int(worlds.size())) return;
        const World& world = worlds[size_t(index)];
        SceneObject* entry = &cell->Owner();
        Ref<SceneObject> root = UIManager::FindChild(entry, "Root");
        if (Ref<Button> button = root ? root->GetComponent<Button>() : nullptr) {
            // A cell can be filled again for another index. Without clearing, one click would also
            // select the world it showed before.
            button->onClick.Clear();
            button->onClick.Add([this, world] { OnClickServerItem(world); });
        }
        UIManager::SetChildUIText(entry, "Root/TextServerName", world->name);
        if (Ref<SceneObject> level = UIManager::FindChild(entry, "Root/TextLv")) level->SetActive(false);
        bool isRecommended = std::find(recommandServerList.begin(), recommandServerList.end(), world->worldId) !=
                             recommandServerList.end();
        if (Ref<SceneObject> mark = UIManager::FindChild(entry, "Root/TextRecommand")) mark->SetActive(isRecommended);
        entry->SetActive(true);
    };
    // Comes after the delegate is set, so that the cells are filled with the new worlds and not by
    // the previous delegate.
    list->Init(int(worlds.size()));
}

void LoadingMode::OnClickOpenServerPanel() {
    ShowPart("PanelSelectServer", true);
    ShowPart("PanelMask", true);
    ShowPart("PanelLoggedIn/ButtonOpenSelectServer", false);
    // Filled directly as well as through the toggle below: if that is already on and reports no
    // change, the list is still brought up to date.
    SetServerItemList(recent);
    if (Ref<SceneObject> mine = Part("PanelSelectServer/ToggleServerAreaMine"))
        if (Ref<Toggle> toggle = mine->GetComponent<Toggle>()) toggle->SetIsOn(true);
}

void LoadingMode::OnClickCloseServerPanel() {
    ShowPart("PanelSelectServer", false);
    ShowPart("PanelMask", false);
    ShowPart("PanelLoggedIn/ButtonOpenSelectServer", true);
}

// Replaces the selected world but leaves lastSeverInfo, so HasChangedServer can notice the
// difference. The choice itself opens no connection.
void LoadingMode::OnClickServerItem(World info) {
    selectedServerInfo = std::move(info);
    OnClickCloseServerPanel();
    SetCurSltServer();
}

// Without a selected world the label keeps its text, for instance the request to choose one.
void LoadingMode::SetCurSltServer() {
    Ref<SceneObject> label = Part("PanelLoggedIn/ButtonOpenSelectServer/Text");
    if (selectedServerInfo && label) UIManager::SetUIText(label.Get(), selectedServerInfo->name);
}
