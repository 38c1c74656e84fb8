// The first mode of the client: brings up interface, sounds, tables and scripts, then leads through the login into the
// game. It is current again whenever the player goes back to the login.
//
// Its bodies lie in these sources: LoadingMode.cpp (start-up), _Worlds.cpp (login directory, list of game worlds),
// _Panel.cpp (logging in) and _Entering.cpp (into the game, and back).
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/GameMode.h"
#include "game/core/Singleton.h"

namespace engine {
class Scene;
class Slider;
class Text;
}  // namespace engine
class HotUpdate;

class LoadingMode final : public Singleton<LoadingMode>, public GameMode {
public:
    /// One game world, and where its gate is once somebody has told.
    struct ServerInfo {
        uint32_t worldId = 0;
        std::string areaName, name;
        std::string ip;
        int port = 0, wight = 0;
        bool available = false;  ///< open for this account, as the login server told
    };
    using World = std::shared_ptr<ServerInfo>;
    struct Endpoint {
        std::string ip;
        int port = 0, wight = 0;
    };

    static void Describe(ClassDescription<LoadingMode>& about);
    LoadingMode();
    ~LoadingMode();

    void Enter() override;
    void Update() override;
    void Exist() override;
    void OnDestroy();                     ///< the program ends
    void Destroy() { m_enterCount = 0; }  ///< at logout

    // start-up
    Delegate<> evtFrameworkReady;         ///< everything is loaded: the program can do what it was started for
    bool leadsToLogin = true;             ///< false: the start ends there, for what needs neither player nor server
    static inline int directoryPort = 0;  ///< instead of the built-in one
    static inline OrderedMap<std::string, std::vector<std::string>> loadingTipsList;  ///< by scene
    static inline float tipsChangeIntervalTime = 5;                                   ///< s
    static inline bool S_fromFirstIn = true;  ///< a saved account may log in by itself
    static inline int m_enterCount = 0;       ///< visits to the garage since the login

    // the loading view; what it lacks is left alone
    void SetSliderValue(float value);
    void SetProgressActive(bool isShown);
    void SetTips(const std::string& text);
    void SetDetail(const std::string& text);
    void QuitGame();

    // login directory and worlds
    Routine RefreshServerConfig();
    bool InitServerDirFile(const std::string& text, std::string& serverlistLink);
    bool InitServerListFromConfigXml(const std::string& text);
    void InitRecentServerList();
    void SaveLoginServer();
    void CloseWorlds();  ///< until the login server names those that the account may enter
    void SetServerAvaliable(uint32_t worldId);
    World GetServerInfo(uint32_t worldId) const;  ///< null for an unknown one
    /// "-h host -p port -w weight"; nothing for another text.
    static std::optional<Endpoint> GetServerInfoByEndpoint(const std::string& endpoint);
    void SetCurConnectServer();
    bool HasChangedServer() const;
    void SetLastServer() { lastSeverInfo = selectedServerInfo; }
    World CurSltServerInfo() const { return selectedServerInfo; }
    uint32_t CurConnectedWordId() const { return curConnectedWordId; }
    void SetCurConnectedWordId(uint32_t id) { curConnectedWordId = id; }
    bool HasNotifiedLoginCatelogServer = false;

    // logging in
    void InitPanelLogin();
    void SendAccountLoginToServer(const std::string& account, const std::string& password);
    void SendGuestLoginToServer(const std::string& account, const std::string& password);
    bool AutoSendThirdLogin();  ///< after the publisher's services switched the account; true when it was sent
    void SendThirdLogin(const std::string& tokenId, const std::string& userId);
    void OnAccountLoginSuccess(World defaultServer);
    void OnResponseRegistSuccess();
    void SetCurLoginAccount(const std::string& account, const std::string& password);
    void SaveGuestAccountAndPassword(const std::string& account, const std::string& password);
    /// Shows a guest the account that the server made, then logs in with it.
    Routine DoAutoRegistLogin(std::string account, std::string password);
    void ChangeToLoggedInState(bool canEnter, bool showServer);
    void ChangeToUnLoggedInState();
    bool IsLoggedIn() const;                              ///< as the panel shows it
    static std::string Md5Sum(const std::string& input);  ///< upper-case digits; "" stays ""
    static std::string GetActivatedAdaptorMacAddress();
    static void ResetLoginInfo();  ///< forgets who played here
    int curClickLoginCount = 0;

    // a connection that must stand within some seconds
    void StartCountDown(const std::string& hintMsg, float time);
    static void StopCountDown();

    // into the game, and back
    void OnClickEnterGame();
    void ChangeToOrderPanel(uint32_t order, uint32_t time);
    void CloseOrderPanel();
    void ChangeToCreatePlayerPanel();
    void AddCreatePlayerNameLengthLimit();
    void SendCreateActor(const std::string& actorName, int roleId, int skinId);
    void BackToLoginPanelFromCreatePlayerPanel();
    void CancelAccountReq();
    void DoEnterGame(bool forceEnter);
    void RequestSignRewardInfor();
    static void OnNetLost();  ///< the player must log in again
    void BackToLoginScene();
    void OnUnregistAccount();                         ///< forgets everything of the account that logs out
    static void LoadScene(const std::string& scene);  ///< behind a picture, which the scene's own mode removes
    bool IsFirstTimeCreateRole = false;

private:
    // start-up
    Routine InitializeFrameWork();
    Routine InitFrameWorkAfterHotUpdate();
    void ReadBuiltInWorlds();
    void InitializeGame();
    void LoadGameModules();
    void InitLoadingTipsList();
    void InitLoadingUI();
    bool m_initedFramework = false;
    RoutineHandle signInRequest;
    RoutineHandle initFrameWorkCoroutine;
    Ref<Text> txtTips, txtDetail, txtLoading;
    Ref<Slider> sliderProgress;

    std::unique_ptr<HotUpdate> hotUpdate;  ///< null unless the settings want it

    // worlds
    using Reader = bool (LoadingMode::*)(const std::string& text);
    Routine Fetch(std::string address, std::string name, std::function<bool(const std::string&)> read, bool* isRead);
    void InitSelectServerPanel();
    void AddAreaItem(Ref<SceneObject> item, const std::string& name, bool instantiate);
    void OnClickOpenServerPanel();
    void OnClickCloseServerPanel();
    void OnClickServerItem(World info);
    void SetServerItemList(const std::string& name);
    std::vector<World> GeServerList(const std::string& name) const;
    std::vector<std::string> GetServerAreaNameList() const;
    void SetCurSltServer();
    OrderedMap<uint32_t, World> serverList;
    std::vector<uint32_t> recommandServerList, recentServerList;
    World lastSeverInfo, selectedServerInfo;
    uint32_t curConnectedWordId = 0;
    int serverAreaId = 0;
    bool isRemoteServerCfgLoaded = false;

    // the login panel
    Ref<SceneObject> Part(const std::string& path) const;  ///< of the panel; empty when it lacks it
    void ShowPart(const std::string& path, bool isShown) const;
    void OnClick(const std::string& path, void (LoadingMode::*action)()) const;
    void BindPanel();
    void OpenWindow(const std::string& name);
    void CloseWindow(const std::string& name);
    void OnClickOpenLoginPanel();
    void OnClickOpenRegisterPanel();
    void OnClickCloseLoginPanel();
    void OnClickCloseRegisterPanel();
    void OnClickLogin();
    void OnClickRegist();
    void OnClickGuestLogin();
    void OnClickAutoRegist();
    void OnClickChangeAccount();
    void LogInAgain();
    void LogInThroughPublisher();
    void SaveLoginInfo();
    void UpdateCountDown();
    void HandleNoResponse();
    Ref<SceneObject> loginPanel;
    bool isGuestLogin = false, confirmAgreement = true, isAutoLogin = false;
    bool isQueueing = false;  ///< the panel is covered until the login server lets the player through
    static inline bool isHintShowing = false;
    static inline float waitTime = 0;  ///< s

    // into the game
    void LoadScene();
    void OnSceneLoaded(Scene& scene);
    void OnClickeSingleRace();
    Routine DoSingleRace();
    Routine LoadLoginScene();
    void CoverLogin();  ///< the loading view of the start comes back until the next scene stands
    void DropLoginPanel();
};
