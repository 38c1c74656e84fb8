/*
 * Carries the publisher's answers into the game's login. A login or a switch of account arrives as
 * a token and a JSON text; the account's id is read from the text, Store keeps both, and
 * LoadingMode sends the login on. A logout leaves the servers, goes back to the login scene and
 * opens the publisher's login again. Answers that ask nothing of the game end in Tell, which
 * writes a log line.
 */
#include "game/login/SDKCallBack.h"

#include <optional>

#include "engine/assets/Json.h"
#include "engine/base/Text.h"
#include "game/core/GameConfig.h"
#include "game/login/LoadingMode.h"
#include "game/login/ModuleLogin.h"

namespace {

/// The fields of a JSON object as texts; nothing for another text. What is wrong with it is not told: it holds secrets.
std::optional<OrderedMap<std::string, std::string>> ReadObject(const std::string& json) {
    // Strings are taken as they are and numbers become text, so a userId of 42 and one of "42"
    // both give "42". Other values, such as true, null or a nested object, keep their key with an
    // empty text. A text that does not parse throws in here and comes out as nullopt.
    try {
        Value value = ParseJson(json);
        OrderedMap<std::string, std::string> fields;
        for (auto& [key, item] : WantMap(value).Entries()) {
            std::string text;
            if (auto* given = item.As<std::string>()) text = *given;
            else if (auto* number = item.As<int64_t>()) text = ToText(*number);
            else if (auto* fraction = item.As<double>()) text = ToText(*fraction);
            fields.Set(*key.As<std::string>(), text);
        }
        return fields;
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

}  // namespace

// Sets both copies together: the statics of Vexholm_SDK_Entry and this object's own, from which
// LoginSuccess sends the login.
void SDKCallBack::Store(Text tokenId, Text userId) {
    Vexholm_SDK_Entry::SdkTokenID = tokenID = tokenId;
    Vexholm_SDK_Entry::SdkUserID = userID = userId;
}

void SDKCallBack::LoginSuccess(Text tokenId, Text userInfo) {
    Log::Info("SDKCallBack.LoginSuccess");
    auto user = ReadObject(userInfo);
    // Nothing has been stored or sent at this point, so an unreadable answer changes nothing.
    if (!user) return Log::Error("the user information of the login cannot be read");
    Log::Info("userName:" + (*user)["userName"]);
    Store(tokenId, (*user)["userId"]);
    LoadingMode::instance()->SendThirdLogin(tokenID, userID);

    // Tells which account functions the publisher offers. The exact text "Disabled" switches one
    // off and nothing here switches it on again; an unreadable list leaves the settings as they
    // are.
    auto functions = ReadObject(Vexholm_SDK_Entry::GetInstance()->GetAcountEable());
    if (!functions) return;
    GameConfig& config = *GameConfig::Instance();
    const std::tuple<const char*, bool*, const char*> switches[] = {
        {"SwitchAccount", &config.isShowAccount, "isShowAccount"},
        {"Logout", &config.isShowLogout, "isShowLogout"},
        {"UserCenter", &config.isShowGoCenter, "isShowGoCenter"}};
    for (auto& [key, isShown, name] : switches) {
        if ((*functions)[key] != "Disabled") continue;
        *isShown = false;
        Log::Warning(std::string("set GameConfig.") + name + " = false in SDKCallBack.LoginSuccess");
    }
}

void SDKCallBack::LoginFail(Text code) {
    Log::Info("SDKCallBack.LoginFail " + code);
    Vexholm_SDK_Entry::SdkTokenID.clear();
    Vexholm_SDK_Entry::SdkUserID.clear();
}

void SDKCallBack::LogoutSuccess() {
    Log::Info("SDKCallBack.LogoutSuccess");
    OnSdkLogoutRes();
}
// A failed logout takes the same way as a successful one, so the game is back at the login in both
// cases.
void SDKCallBack::LogoutFail(Text code) {
    Log::Info("SDKCallBack.LogoutFail " + code);
    OnSdkLogoutRes();
}

// The servers are left before the scene changes, and the publisher's login opens last. Without a
// bridge the game's own login scene is the end of it.
void SDKCallBack::OnSdkLogoutRes() {
    ModuleLogin::LeaveServers();
    LoadingMode::instance()->BackToLoginScene();
    if (auto bridge = Vexholm_SDK_Entry::GetInstance()) bridge->Vexholm_Login();
}

void SDKCallBack::SwitchingAccount(Text /*Success*/, Text tokenId, Text userInfo) {
    Log::Info("SDKCallBack.SwitchingAccount");
    tokenID = tokenId;
    auto user = ReadObject(userInfo);
    // Thrown before the servers are left; by then only tokenID has changed.
    if (!user) throw Error("the user information cannot be read");
    Store(tokenId, (*user)["userId"]);
    // This and the next flag are set before LeaveServers, because the login server's answer to
    // leaving can already set off the new login.
    Vexholm_SDK_Entry::NeedSendThirdLogin = true;
    GameConfig::Instance()->isGoBackLogin = GameMode::Current() != LoadingMode::instance();  // one new login is enough
    ModuleLogin::LeaveServers();
    if (GameMode::Current() == LoadingMode::instance()) return;  // the login server's next state makes it send that one
    LoadingMode::instance()->BackToLoginScene();
    LoadingMode::instance()->AutoSendThirdLogin();
}

// --- only logged ----------------------------------------------------------------------------------------------------

namespace {
// PaymentFail with 3, a and b gives "SDKCallBack.PaymentFail 3 a b". Without values the line ends
// in a space.
void Tell(const char* answer, std::initializer_list<std::string> values = {}) {
    Log::Info(std::string("SDKCallBack.") + answer + " " + Join(values, " "));
}
}  // namespace

void SDKCallBack::InitSuccess() { Tell("InitSuccess"); }
void SDKCallBack::InitFail(Text code) { Tell("InitFail", {code}); }
void SDKCallBack::ExitGame() { Tell("ExitGame"); }
void SDKCallBack::PaymentSuccess(Text code, Text ssid, Text pbid) { Tell("PaymentSuccess", {code, ssid, pbid}); }
void SDKCallBack::PaymentFail(Text code, Text ssid, Text pbid) { Tell("PaymentFail", {code, ssid, pbid}); }
void SDKCallBack::OrderSuccess(Text code, Text ssid, Text pbid) { Tell("OrderSuccess", {code, ssid, pbid}); }
// The id is logged, the texts are left out.
void SDKCallBack::Vexholm_Spreads(int id, const std::vector<std::string>&) { Tell("Vexholm_Spreads", {ToText(id)}); }
void SDKCallBack::Vexholm_ScoreSuccess() { Tell("Vexholm_ScoreSuccess"); }
void SDKCallBack::Vexholm_ScoreFail(int) { Tell("Vexholm_ScoreFail"); }
void SDKCallBack::Vexholm_WithCampaign(Text) { Tell("Vexholm_WithCampaign"); }
void SDKCallBack::Vexholm_Withoutcampaign(int) { Tell("Vexholm_Withoutcampaign"); }
void SDKCallBack::Vexholm_ActivitySuccess(Text) { Tell("Vexholm_ActivitySuccess"); }
void SDKCallBack::Vexholm_ActivityFail(int) { Tell("Vexholm_ActivityFail"); }
void SDKCallBack::Vexholm_NoNewNotice() { Tell("Vexholm_NoNewNotice"); }
void SDKCallBack::Vexholm_ExistNewNotice() { Tell("Vexholm_ExistNewNotice"); }
void SDKCallBack::Vexholm_Success(Text, Text) { Tell("Vexholm_Success"); }
void SDKCallBack::Vexholm_Fail(int) { Tell("Vexholm_Fail"); }
