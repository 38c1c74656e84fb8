// The login panel: logging in with an account, as a guest or with a new account, and what is remembered of it.
#include <ifaddrs.h>

#include <algorithm>

#include "engine/platform/Digest.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/ProtectedStore.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/core/GameConfig.h"
#include "game/core/MessageIds.h"
#include "game/login/LoadingMode.h"
#include "game/login/ModuleLogin.h"
#include "game/net/NetReconnectHandler.h"
#include "game/render/EffectSettingModule.h"
#include "game/services/Vexholm_SDK_Entry.h"
#include "game/ui/LuaManager.h"
#include "game/ui/MessageBox.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "game/ui/UILanguageText.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIMessageBox.h"

namespace {

// Handed to ServerTimeoutHandler::WaitingServer with the account, guest and registration requests.
// SendThirdLogin starts no such wait.
constexpr int waitTimeForServer = 10;  ///< s
// SendThirdLogin compares before it counts: a count of 0 to 5 lets a request out, and at 6 the
// game quits instead.
constexpr int mostPublisherLogins = 6;
constexpr float windowTime = 0.3f;  ///< s for opening and closing
// The closing animation is part of this time: DoAutoRegistLogin waits 3.5 - 0.3 = 3.2 s with the
// window open, then 0.3 s while it closes.
constexpr float guestTime = 3.5f;   ///< s in which a new guest reads his account, before he is logged in

// These strings are keys of data already on the players' devices. Correcting their spelling would
// lose the remembered login.
constexpr const char *lastAccount = "defaultAccound", *lastPassword = "defaultPassword",
                     *lastIsGuest = "isDefaultGuest";
// The guest has keys of his own, so that a login with another account, which overwrites the three
// keys above, leaves the guest account to be found again.
constexpr const char *guestAccount = "guestAccound", *guestPassword = "guestPassword";

/// Passwords of earlier clients lay in the open: they move.
std::string StoredPassword(const char* key) {
    // An entry in the protected store settles it, and the preferences aren't read. Without one, an
    // open password is copied over before its key is deleted, so the next call ends here. If
    // neither place has one, the result is empty, which LogInAgain takes as nothing remembered.
    if (auto password = ProtectedStore::Get(key)) return *password;
    std::string open = Preferences::GetString(key);
    if (!open.empty()) ProtectedStore::Set(key, open);
    Preferences::DeleteKey(key);
    return open;
}

// Null in gives null out, so the result of Part can be passed straight in and one check at the end
// covers a missing part as well as a missing component.
template <class T>
Ref<T> ComponentIn(const Ref<SceneObject>& part) {
    return part ? part->GetComponent<T>() : nullptr;
}

// A missing field reads like an empty one. The click handlers then show their message about a
// missing account or password and send nothing.
std::string TextIn(const Ref<SceneObject>& part) {
    Ref<InputField> field = ComponentIn<InputField>(part);
    return field ? field->GetText() : "";
}

void Fill(const Ref<SceneObject>& part, const std::string& text) {
    if (Ref<InputField> field = ComponentIn<InputField>(part)) field->SetText(text);
}

// Both windows have the same inner layout, so these are appended to "PanelLogin" or "PanelRegist".
// Callers wrap the window's name in std::string, because two C strings can't be joined with +.
constexpr const char *accountOf = "/InputBoxAccount/InputFieldAccount",
                     *passwordOf = "/InputBoxPassword/InputFieldPassword";

}  // namespace

// --- the panel ------------------------------------------------------------------------------------------------------

Ref<SceneObject> LoadingMode::Part(const std::string& path) const {
    // Paths start below the panel's root. Before InitPanelLogin has got the panel this gives null,
    // and so ShowPart, OnClick and the window methods quietly do nothing.
    return loginPanel ? loginPanel->Place().Find(path) : nullptr;
}

void LoadingMode::ShowPart(const std::string& path, bool isShown) const {
    if (Ref<SceneObject> part = Part(path)) part->SetActive(isShown);
}

// Replaces whatever the button did before, so binding twice doesn't run an action twice. The
// handler looks up instance() at the click and holds no pointer to the object that bound it.
void LoadingMode::OnClick(const std::string& path, void (LoadingMode::*action)()) const {
    Ref<Button> button = ComponentIn<Button>(Part(path));
    if (!button) return;
    button->onClick.Clear();
    button->onClick.Add([action] { ((*instance()).*action)(); });
}

// Loads the panel once, binds its buttons, hides what a fresh login doesn't show and then starts a
// login in one of three ways: none without network, the publisher's, or the remembered one. The
// login comes last because its steps fill and show parts that must exist by then.
void LoadingMode::InitPanelLogin() {
    curConnectedWordId = 0;
    isAutoLogin = false;
    // With a panel in place, a further call resets just the two fields above. It neither binds
    // again nor sends another login.
    if (loginPanel) return;
    UIManager::instance()->ShowUINoAsync("PanelLogin", "ui/login", GameLayer::MASK, true);
    loginPanel = UIManager::instance()->GetUI("PanelLogin");
    if (!loginPanel) return;
    UIManager::instance()->HideUI("Loading");
    BindPanel();
    // ButtonOpenSelectServer is hidden on its own although its parent is hidden too: the parent is
    // shown again without network, and the button must then stay away.
    for (const char* part : {"ImageTip", "ImageNewsSimple", "PanelNewsOverall", "PanelLoggedIn", "PanelLogin",
                             "PanelRegist", "PanelSelectServer", "PanelMask", "PanelLoggedIn/ButtonOpenSelectServer"})
        ShowPart(part, false);
    if (Ref<SceneObject> version = Part("TextVersion"))
        UIManager::SetUIText(version.Get(), "版本号：" + GameConfig::Instance()->VersionName);
    InitSelectServerPanel();
    MessageBox::MessageBoxSetToTopside();
    MessageBox::MessageTipsSetToTopside();
    // Without network the logged-in view appears at once and no request is sent. IsLoggedIn reads
    // that view, so it answers true here as well.
    if (!GameConfig::Instance()->UseNetWork) {
        ShowPart("PanelLoggedIn", true);
        ShowPart("PanelLoggedIn/Account", false);  // there is none to change, and no way back from a login
        ShowPart("PanelHasNotLoggedIn", false);
        if (GameConfig::Instance()->isAutoTest) LuaManager::CallMethod("AutoTest", "StartAutoTest");
        return;
    }
    if (GameConfig::Instance()->isUseSDK) LogInThroughPublisher();
    else LogInAgain();
}

/// The publisher's services have an account view of their own.
void LoadingMode::LogInThroughPublisher() {
    auto publisher = Vexholm_SDK_Entry::InUse();
    // Reads the flag and clears it in one step. Coming back from a login therefore skips the
    // publisher's login view once, and the next pass opens it again.
    bool isBack = std::exchange(GameConfig::Instance()->isGoBackLogin, false);
    if (!publisher) Log::Error("Vexholm_SDK_Entry 实例为NULL");
    else if (!isBack) publisher->Vexholm_Login();
    // ButtonOpenLogin stays, since OnClickOpenLoginPanel leads to the publisher's login as well.
    // That gives the player a way to open it again after a return or a cancelled attempt.
    ShowPart("PanelHasNotLoggedIn/ButtonOpenRegister", false);
    ShowPart("PanelHasNotLoggedIn/ButtonGuestLogin", false);
}

void LoadingMode::BindPanel() {
    OnClick("PanelHasNotLoggedIn/ButtonOpenLogin", &LoadingMode::OnClickOpenLoginPanel);
    OnClick("PanelHasNotLoggedIn/ButtonOpenRegister", &LoadingMode::OnClickOpenRegisterPanel);
    // In single login mode the guest button goes straight to OnClickAutoRegist. Otherwise
    // OnClickGuestLogin asks first and calls the same method on consent. The label is switched
    // along with the action.
    bool isSingle = GameConfig::Instance()->UseSingleLoginMode;
    OnClick("PanelHasNotLoggedIn/ButtonGuestLogin",
            isSingle ? &LoadingMode::OnClickAutoRegist : &LoadingMode::OnClickGuestLogin);
    if (Ref<UILanguageText> label = ComponentIn<UILanguageText>(Part("PanelHasNotLoggedIn/ButtonGuestLogin/Text")))
        label->ChangeLanguageText(isSingle ? "btn_login_17" : "btn_login_04");
    OnClick("PanelLoggedIn/ButtonOpenSelectServer", &LoadingMode::OnClickOpenServerPanel);
    OnClick("PanelLoggedIn/Account/ButtonChangeAccount", &LoadingMode::OnClickChangeAccount);
    OnClick("PanelLoggedIn/ButtonEnterGame", &LoadingMode::OnClickEnterGame);
    OnClick("PanelLogin/ButtonCancel", &LoadingMode::OnClickCloseLoginPanel);
    OnClick("PanelLogin/ButtonLogin", &LoadingMode::OnClickLogin);
    OnClick("PanelLogin/ButtonLoginNew", &LoadingMode::OnClickLogin);
    OnClick("PanelLogin/ButtonSingleRace", &LoadingMode::OnClickeSingleRace);
    OnClick("PanelRegist/ButtonRegist", &LoadingMode::OnClickRegist);
    OnClick("PanelRegist/ButtonCancel", &LoadingMode::OnClickCloseRegisterPanel);
    OnClick("PanelSelectServer/ButtonCancel", &LoadingMode::OnClickCloseServerPanel);
    if (Ref<Toggle> toggle = ComponentIn<Toggle>(Part("PanelLoggedIn/ToggleAgreement"))) {
        // The state is set before the listener is added, so showing the present value doesn't
        // count as a change by the player. The quality toggle below keeps the same order, where a
        // change would also apply the effects.
        toggle->SetIsOn(confirmAgreement);
        toggle->onValueChanged.Add([](bool isOn) { instance()->confirmAgreement = isOn; });
    }
    if (Ref<Toggle> toggle = ComponentIn<Toggle>(Part("ToggleQuality/Toggle"))) {
        // The toggle knows two states: everything but eHighPlace shows as off, and switching off
        // stores eLowPlace.
        toggle->SetIsOn(EffectSettingModule::CurrentPictureConfiguration() == HighMiddleLowPlace::eHighPlace);
        toggle->onValueChanged.Add([](bool isOn) {
            EffectSettingModule::SetCurrentPictureConfiguration(isOn ? HighMiddleLowPlace::eHighPlace
                                                                     : HighMiddleLowPlace::eLowPlace);
            EffectSettingModule::instance()->ApplyEffectsOnClose();
        });
        toggle->Owner().SetActive(false);  // the settings have it, too
    }
}

/// Only the first panel of a run logs in by itself: who comes back from the game wants to choose.
void LoadingMode::LogInAgain() {
    // The fields are filled before the decision to log in, so a player who isn't logged in
    // automatically still finds his last account and password there.
    std::string account = Preferences::GetString(lastAccount), password = StoredPassword(lastPassword);
    Fill(Part(std::string("PanelLogin") + accountOf), account);
    Fill(Part(std::string("PanelLogin") + passwordOf), password);
    isGuestLogin = Preferences::GetInt(lastIsGuest) > 0;
    if (account.empty() || password.empty() || !S_fromFirstIn) return;
    if (isGuestLogin) SendGuestLoginToServer(account, password);
    else SendAccountLoginToServer(account, password);
    // This must follow the sending: both send methods go through SetCurLoginAccount, which clears
    // the flag. OnAccountLoginSuccess reads it later to tell this login from one the player asked
    // for.
    isAutoLogin = true;
}

// The two flags are independent. With canEnter false and showServer true the player must pick a
// world first, and the label of the server button asks for it.
void LoadingMode::ChangeToLoggedInState(bool canEnter, bool showServer) {
    ShowPart("PanelHasNotLoggedIn", false);
    ShowPart("PanelLoggedIn", true);
    ShowPart("PanelLoggedIn/ButtonEnterGame", canEnter);
    ShowPart("PanelLoggedIn/ButtonOpenSelectServer", showServer);
    Ref<SceneObject> world = Part("PanelLoggedIn/ButtonOpenSelectServer/Text");
    // With canEnter true the label is left alone, because OnAccountLoginSuccess has
    // SetCurSltServer write the world's name there before it calls this method.
    if (showServer && !canEnter && world) UIManager::SetUIText(world.Get(), "请选择服务器");
    if (Ref<SceneObject> account = Part("PanelLoggedIn/Account/TextAccount")) UIManager::SetUIText(account.Get(), "");
}

// Brings the connection state and the view back to the start. The state is reset even without a
// panel. The publisher's login is tried at the end, when the panel is visible again and can show
// what follows.
void LoadingMode::ChangeToUnLoggedInState() {
    NetReconnectHandler::instance()->netSituation = NetSituation::Login;
    curConnectedWordId = 0;
    ModuleLogin::loginState = 5;
    Log::Info("ChangeToUnLoggedInState");
    if (!loginPanel) return;
    if (isQueueing) CloseOrderPanel();
    ShowPart("PanelHasNotLoggedIn", true);
    ShowPart("PanelLoggedIn", false);
    UIManager::instance()->HideUI("CreatePlayerPanel");
    loginPanel->SetActive(true);
    AutoSendThirdLogin();
}

// There is no separate flag: being logged in means that PanelLoggedIn is switched on. Whoever
// shows or hides that part changes this answer, and with it whether OnClickLogin sends anything.
bool LoadingMode::IsLoggedIn() const {
    Ref<SceneObject> panel = Part("PanelLoggedIn");
    return panel && panel->IsActiveSelf();
}

// --- the two windows ------------------------------------------------------------------------------------------------

void LoadingMode::OpenWindow(const std::string& name) {
    Ref<SceneObject> window = Part(name);
    if (!window) return;
    ShowPart("PanelMask", true);
    UIManager::ShowUIScale(window.Get(), windowTime);
}

// A window that isn't open is left alone, and so is the mask. Otherwise closing the one window
// could take away the mask that belongs to the other.
void LoadingMode::CloseWindow(const std::string& name) {
    Ref<SceneObject> window = Part(name);
    if (!window || !window->IsActiveSelf()) return;
    UIManager::HideUIScale(window.Get(), windowTime);
    ShowPart("PanelMask", false);
}

void LoadingMode::OnClickOpenLoginPanel() {
    if (GameConfig::Instance()->isUseSDK) {
        if (auto publisher = Vexholm_SDK_Entry::InUse()) publisher->Vexholm_Login();
        return;
    }
    // Closing comes first, since it hides the mask both windows share. In the other order the
    // newly opened window would stand without it.
    CloseWindow("PanelRegist");
    OpenWindow("PanelLogin");
}
void LoadingMode::OnClickOpenRegisterPanel() {
    CloseWindow("PanelLogin");
    OpenWindow("PanelRegist");
}
void LoadingMode::OnClickCloseLoginPanel() { CloseWindow("PanelLogin"); }
void LoadingMode::OnClickCloseRegisterPanel() { CloseWindow("PanelRegist"); }

void LoadingMode::OnClickLogin() {
    // OnAccountLoginSuccess shows the logged-in view while the window still takes 0.3 s to close.
    // A click in that time ends here and sends no second login.
    if (IsLoggedIn()) return;  // the window is closing
    std::string account = TextIn(Part(std::string("PanelLogin") + accountOf));
    std::string password = TextIn(Part(std::string("PanelLogin") + passwordOf));
    if (account.empty()) return MessageBox::ShowMsgBox(idNoAccount);
    if (password.empty()) return MessageBox::ShowMsgBox(idNoPassword);
    SendAccountLoginToServer(account, password);
}

void LoadingMode::OnClickRegist() {
    std::string account = TextIn(Part(std::string("PanelRegist") + accountOf));
    std::string password = TextIn(Part(std::string("PanelRegist") + passwordOf));
    if (account.empty()) return MessageBox::ShowMsgBox(idNoAccount);
    if (password.empty()) return MessageBox::ShowMsgBox(idNoPassword);
    // Its digest counts letters outside ASCII and doesn't tell them apart: others could log in with any.
    bool isAscii = std::all_of(password.begin(), password.end(), [](char byte) { return uint8_t(byte) < 0x80; });
    // The cast to uint8_t in the test above matters where char is signed: a UTF-8 letter outside
    // ASCII consists of bytes from 0x80 up, which would be negative there and pass as smaller than
    // 0x80.
    if (!isAscii) return MessageBox::ShowMsgBox(idOtherLetters);
    ModuleLogin::MsgLogin_CreateAccount_Req(account, password);
    ServerTimeoutHandler::WaitingServer(waitTimeForServer);
}

// Turns a finished registration into a login. Account and password aren't kept between request and
// answer but read again from the window's fields, so these must not be emptied before this call.
void LoadingMode::OnResponseRegistSuccess() {
    CloseWindow("PanelRegist");
    SendAccountLoginToServer(TextIn(Part(std::string("PanelRegist") + accountOf)),
                             TextIn(Part(std::string("PanelRegist") + passwordOf)));
}

// --- logging in -----------------------------------------------------------------------------------------------------

void LoadingMode::SetCurLoginAccount(const std::string& account, const std::string& password) {
    // Held in the configuration while the answer is awaited. The stored login changes later, when
    // OnAccountLoginSuccess calls SaveLoginInfo, which reads these two fields.
    GameConfig::Instance()->Account = account;
    GameConfig::Instance()->Password = password;
    isAutoLogin = false;  // until somebody who logs in for the player says so
}

// Serves typed, remembered and newly registered accounts. With the publisher's services nothing is
// sent, though the guest flag is dropped first.
void LoadingMode::SendAccountLoginToServer(const std::string& account, const std::string& password) {
    isGuestLogin = false;
    if (GameConfig::Instance()->isUseSDK) return;
    SetCurLoginAccount(account, password);
    ModuleLogin::MsgLogin_AccountLogin_Req(account, password);
    ServerTimeoutHandler::WaitingServer(waitTimeForServer);
}

void LoadingMode::SendGuestLoginToServer(const std::string& account, const std::string& password) {
    isGuestLogin = true;
    SetCurLoginAccount(account, password);
    ModuleLogin::MsgLogin_VisitorLogin_Req(account, password);
    ServerTimeoutHandler::WaitingServer(waitTimeForServer);
}

// The publisher's token and user id stand in for account and password, so SetCurLoginAccount isn't
// called and the account in the configuration stays as it was.
void LoadingMode::SendThirdLogin(const std::string& tokenId, const std::string& userId) {
    Log::Info("【发送第三方登陆请求！】");
    if (curClickLoginCount >= mostPublisherLogins) return QuitGame();
    ModuleLogin::MsgLogin_ThirdAccountLogin_Req("", tokenId, userId);
    ++curClickLoginCount;
}

// The flag is taken back as it is read, so one answer of the publisher leads to one request.
// Without a publisher the test stops before the flag, which then stays set. The result tells
// whether a login was due.
bool LoadingMode::AutoSendThirdLogin() {
    if (!Vexholm_SDK_Entry::InUse() || !std::exchange(Vexholm_SDK_Entry::NeedSendThirdLogin, false)) return false;
    SendThirdLogin(Vexholm_SDK_Entry::SdkTokenID, Vexholm_SDK_Entry::SdkUserID);
    return true;
}

void LoadingMode::OnClickGuestLogin() {
    MessageBox::ShowMsgBox(idAsksToPlayAsGuest, [] { instance()->OnClickAutoRegist(); });
}

// Used for known and new guests alike: without a remembered guest, both strings are empty and go
// to the server that way.
void LoadingMode::OnClickAutoRegist() {
    SendGuestLoginToServer(Preferences::GetString(guestAccount), StoredPassword(guestPassword));
}

// Must match what OnClickAutoRegist reads: the name from the preferences, the password through
// StoredPassword, which looks in the protected store first.
void LoadingMode::SaveGuestAccountAndPassword(const std::string& account, const std::string& password) {
    Preferences::SetString(guestAccount, account);
    ProtectedStore::Set(guestPassword, password);
}

// Shows a new guest his account in the login window and then logs him in. The strings are taken by
// value because the routine goes on after its caller has returned, and both are needed again at
// the end.
Routine LoadingMode::DoAutoRegistLogin(std::string account, std::string password) {
    ServerTimeoutHandler::HandleResponse();
    Ref<CanvasGroup> touch = ComponentIn<CanvasGroup>(loginPanel);
    if (touch) touch->blocksRaycasts = false;  // who presses the button of this window would log in twice
    OnClickOpenLoginPanel();
    Fill(Part(std::string("PanelLogin") + accountOf), account);
    Ref<InputField> field = ComponentIn<InputField>(Part(std::string("PanelLogin") + passwordOf));
    if (field) {
        // Made readable so that the guest can note the password down. It is masked again before
        // the window closes, because the same field serves ordinary logins later.
        field->SetContentType(InputContent::Standard);
        field->SetText(password);
    }
    co_await Seconds(guestTime - windowTime);  // there is no picture gallery that could keep them
    if (field) field->SetContentType(InputContent::Password);
    OnClickCloseLoginPanel();
    co_await Seconds(windowTime);
    // Touches return once the window is gone, just before the login goes out. Leaving this out
    // would keep the whole panel dead to input.
    if (touch) touch->blocksRaycasts = true;
    SendGuestLoginToServer(account, password);
}

// Stores the login, sets the default world and shows the logged-in view. The world may be null, in
// which case its name and mark aren't filled in.
void LoadingMode::OnAccountLoginSuccess(World defaultServer) {
    SaveLoginInfo();
    CloseWindow("PanelLogin");
    // Both point to the same world, so HasChangedServer answers false until the player picks
    // another one in the server panel.
    lastSeverInfo = selectedServerInfo = std::move(defaultServer);
    bool choosesWorld = !GameConfig::Instance()->UseSingleLoginMode;
    if (selectedServerInfo) {
        if (Ref<SceneObject> last = Part("PanelSelectServer/LastServerItem")) {
            UIManager::SetChildUIText(last.Get(), "TextServerName", selectedServerInfo->name);
            bool isRecommended = std::find(recommandServerList.begin(), recommandServerList.end(),
                                           selectedServerInfo->worldId) != recommandServerList.end();
            ShowPart("PanelSelectServer/LastServerItem/TextRecommand", isRecommended);
        }
        if (choosesWorld) SetCurSltServer();
    }
    ChangeToLoggedInState(true, choosesWorld);
    if (!GameConfig::Instance()->isShowAccount) ShowPart("PanelLoggedIn/Account", false);
    // In single login mode there is no world to choose, so a login the player asked for enters the
    // game at once. An automatic one stops at the panel and waits for ButtonEnterGame.
    if (!choosesWorld && !isAutoLogin) OnClickEnterGame();
}

void LoadingMode::SaveLoginInfo() {
    const GameConfig& config = *GameConfig::Instance();
    Preferences::SetString(lastAccount, config.Account);
    ProtectedStore::Set(lastPassword, config.Password);
    // The flag is stored as 1 or 0, and LogInAgain tests for more than 0 to choose between the
    // guest and the account request.
    Preferences::SetInt(lastIsGuest, isGuestLogin);
}

// Passwords are removed from both places: a copy left in the preferences would be moved back into
// the protected store by the next StoredPassword. The guest flag may stay, since LogInAgain stops
// at an empty account.
void LoadingMode::ResetLoginInfo() {
    for (const char* key : {lastAccount, guestAccount, "recentServerList"}) Preferences::SetString(key, "");
    for (const char* key : {lastPassword, guestPassword}) {
        ProtectedStore::Remove(key);
        Preferences::DeleteKey(key);
    }
}

void LoadingMode::OnClickChangeAccount() {
    Log::Warning("LoadingMode.OnClickChangeAccount()");
    if (auto publisher = Vexholm_SDK_Entry::InUse()) return publisher->Vexholm_Logout();  // its answer leads back
    ModuleLogin::LeaveServers();
    BackToLoginScene();
}

// Empty input gives an empty string and not the digest that MD5 defines for it, so "no password"
// stays recognisable.
std::string LoadingMode::Md5Sum(const std::string& input) { return input.empty() ? "" : AsciiMd5(input); }

// Takes the first interface other than the loopback whose address file yields anything. getifaddrs
// can list an interface several times, once for each of its addresses, which does no harm because
// the loop ends at the first result.
std::string LoadingMode::GetActivatedAdaptorMacAddress() {
    ifaddrs* adaptors = nullptr;
    if (getifaddrs(&adaptors) != 0) return "";
    std::string address;
    for (ifaddrs* each = adaptors; each && address.empty(); each = each->ifa_next) {
        if (std::string_view(each->ifa_name) == "lo") continue;
        auto text = Files::Read(std::string("/sys/class/net/") + each->ifa_name + "/address").value_or("");
        // Keeps the hexadecimal digits and drops colons and the line end: "0a:1b" becomes "0a1b".
        std::copy_if(text.begin(), text.end(), std::back_inserter(address), ::isxdigit);
    }
    freeifaddrs(adaptors);
    if (address.empty()) Log::Error("获取mac地址失败");
    return address;
}

// --- a connection that must stand soon ------------------------------------------------------------------------------

void LoadingMode::StartCountDown(const std::string& hintMsg, float time) {
    // An empty text starts the countdown without a hint. A further call while one is running
    // simply sets the time anew.
    if (!hintMsg.empty()) UIManager::instance()->InteractiveHint(hintMsg);
    waitTime = time;
    isHintShowing = true;
}

// While a reconnect is running the hint panel stays, because it is then still needed for that.
void LoadingMode::StopCountDown() {
    isHintShowing = false;
    if (!NetReconnectHandler::instance()->IsReconnecting()) UIManager::instance()->HideUI("InteractiveHintPanel");
}

// Meant to run once per frame. With 0.01 s left and a frame of 0.02 s the time drops to -0.01 and
// the failure is handled in that same call; a countdown started with 0 fails at the next one.
void LoadingMode::UpdateCountDown() {
    if (!isHintShowing) return;
    if (waitTime > 0) waitTime -= Time::FrameTime();
    if (waitTime <= 0) HandleNoResponse();
}

void LoadingMode::HandleNoResponse() {
    using Button = UIMessageBox::MessageBoxButton;
    // Cleared first, so that UpdateCountDown doesn't come here again in the next frame and open a
    // second message box.
    isHintShowing = false;
    NetReconnectHandler::instance()->StopReconnect(false);
    ServerTimeoutHandler::HandleResponse();
    UIMessageBox::Show("提示", "连接失败,请稍候尝试登录游戏", Button::OK, [](Button) { UIMessageBox::Close(); });
    UIMessageBox::SetBtnText(Button::OK, "确认");
}
