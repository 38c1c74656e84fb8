// The bridge to the publisher's services: accounts, payment, help. They live outside the game and are reached through
// one foreign class; their answers come back as messages to the object "VexholmSdkObject".
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/platform/ForeignClass.h"
#include "game/core/Game.h"

/// What the services answer.
class Vexholm_SDK_CallBack {
public:
    using Text = const std::string&;
    // The bridge holds its receiver through a shared_ptr to this base class.
    virtual ~Vexholm_SDK_CallBack() = default;
    // From here to Vexholm_WithCampaign each method is called by an operation of the same name,
    // its parameters filled in the order of the answer's fields.
    virtual void InitSuccess() = 0;
    // The whole text of the answer, even if it contains a "|".
    virtual void InitFail(Text code) = 0;
    virtual void LoginSuccess(Text tokenId, Text userInfo) = 0;
    virtual void LoginFail(Text code) = 0;
    virtual void LogoutSuccess() = 0;
    virtual void LogoutFail(Text code) = 0;
    // An Error thrown from here makes the bridge ask for a new login; exceptions of other types
    // pass through it.
    virtual void SwitchingAccount(Text Success, Text tokenId, Text userInfo) = 0;  ///< throws when it can't be used
    virtual void ExitGame() = 0;
    // Called only when the answer has at least three fields; any beyond the third are lost.
    virtual void PaymentSuccess(Text code, Text ssid, Text pbid) = 0;
    virtual void PaymentFail(Text code, Text ssid, Text pbid) = 0;
    virtual void OrderSuccess(Text code, Text ssid, Text pbid) = 0;
    // arg holds exactly one element, the second field: "7|abc" arrives as id 7 and {"abc"}. If the
    // first field is no number, id is 0.
    virtual void Vexholm_Spreads(int id, const std::vector<std::string>& arg) = 0;
    virtual void Vexholm_ScoreSuccess() = 0;
    // Parsed from the whole text of the answer; 0 if that is no number.
    virtual void Vexholm_ScoreFail(int code) = 0;
    virtual void Vexholm_WithCampaign(Text str) = 0;
    // never forwarded
    virtual void Vexholm_Withoutcampaign(int code) = 0;
    // Pure virtual like the rest, so a receiver has to define these too before it can be created.
    virtual void Vexholm_ActivitySuccess(Text str) = 0;
    virtual void Vexholm_ActivityFail(int code) = 0;
    virtual void Vexholm_NoNewNotice() = 0;
    virtual void Vexholm_ExistNewNotice() = 0;
    virtual void Vexholm_Success(Text packageId, Text extendParams) = 0;
    virtual void Vexholm_Fail(int code) = 0;
};

// The requests are thin wrappers that pass the name of a foreign method and its arguments to Call
// or CallForText. Those that return nothing drop the method's result, so their outcome can only
// show in a later answer to the receiver. Before Vexholm_init has found the foreign class, a
// request does no more than log an error.
class Vexholm_SDK_Entry : public Component {
public:
    // Registers the operations through which the answers enter, SwitchingAccount among them
    // although it is private.
    static void Describe(ClassDescription<Vexholm_SDK_Entry>& about);

    // GetInstance searches for the object by this name and creates it under the same one, so both
    // uses have to stay equal to the name the services address.
    static constexpr const char* channelObjName = "VexholmSdkObject";
    // Read by Vexholm_init while no class has been found yet; a change after that no longer
    // affects which class is called.
    static inline std::string className = "PublisherServices";  ///< of the foreign class

    static Ref<Vexholm_SDK_Entry> GetInstance();  ///< found or made; empty once the program has begun to quit
    /// The bridge when the game runs with the publisher's services, else empty.
    static Ref<Vexholm_SDK_Entry> InUse();

    static inline std::string SdkUserID, SdkTokenID;  ///< of the last login; never logged
    static inline bool NeedSendThirdLogin = false;    ///< the account was switched: the game must log in again
    static inline bool IsSdkFrameOpen = true;

    // Has to be called on the bridge that GetInstance returns, since the receiver and the foreign
    // class are kept per component and not shared.
    void Vexholm_init(std::shared_ptr<Vexholm_SDK_CallBack> CallBack, const std::string& gameVer,
                      const std::string& gameResVer);

    // asked of the services
    using Text = const std::string&;
    using Map = std::shared_ptr<Container>;
    void SetDebug(bool debug) { Call("SetDebug", {debug}); }
    void SetLogs(bool blog) { Call("SetLogs", {blog}); }
    // Also called by the bridge itself when a switch of account can't be used.
    void Vexholm_Login() { Call("Vexholm_Login"); }
    void Vexholm_Login_SupportPreApi(Text name, Text pwd) { Call("Vexholm_Login_SupportPreApi", {name, pwd}); }
    void Vexholm_Logout() { Call("Vexholm_Logout"); }
    // The ten texts are passed on by position and unchanged, so their order here is the order in
    // which the foreign method gets them.
    void Vexholm_Pay(Text propId, Text chargeCash, Text currencyType, Text propName, Text propCount, Text propDes,
                     Text Gameurl, Text ExtendParams, Text rolelv, Text roleviplv) {
        Call("Vexholm_Pay", {propId, chargeCash, currencyType, propName, propCount, propDes, Gameurl, ExtendParams,
                             rolelv, roleviplv});
    }
    void Vexholm_SwitchAccount() { Call("Vexholm_SwitchAccount"); }
    // The foreign method has another name than this one, as in EnterServiceQuestion below; a
    // search for the foreign name has to use the string.
    void Vexholm_GoCenter() { Call("GoUserCenter"); }
    void EnterServiceQuestion() { Call("GoHelp"); }
    void Vexholm_SendGameInfoLog(Text logID, Text logKey, Map logValue) {
        Call("Vexholm_SendGameInfoLog", {logID, logKey, logValue});
    }
    void Vexholm_SetSpecAttr(Map specAttr) { Call("Vexholm_SetSpecAttr", {specAttr}); }
    void Vexholm_CleanSpecAttr() { Call("Vexholm_CleanSpecAttr"); }
    // The flag notes the last request, not an answer: it changes even when there is no foreign
    // class, because Call then only logs.
    void Vexholm_OpenFrame() { Call("Vexholm_OpenFrame"), IsSdkFrameOpen = true; }
    void Vexholm_CloseFrame() { Call("Vexholm_CloseFrame"), IsSdkFrameOpen = false; }
    void Vexholm_GoSnsShare(int thirdType, Map shareData) { Call("Vexholm_GoSnsShare", {thirdType, shareData}); }
    void Vexholm_ExitGame() { Call("Vexholm_ExitGame"); }
    // Like the other requests that return text, gives "" when the class is absent or the result is
    // not a string.
    std::string GetAcountEable() { return CallForText("GetAcountEable"); }  ///< JSON: which functions there are
    std::string GetServiceCode() { return CallForText("GetServiceCode"); }
    std::string Vexholm_Channel_Spreads(const std::vector<std::string>& arg);
    // Sends the same foreign method name as the overload for strings, but with exactly two
    // arguments, both of them maps.
    std::string Vexholm_Channel_Spreads(Map value, Map arg) {
        return CallForText("Vexholm_Channel_Spreads", {value, arg});
    }
    void Vexholm_RandListScore(int score, int type) { Call("Vexholm_RandListScore", {score, type}); }
    void Vexholm_RankListAnyCompaign() { Call("Vexholm_RankListAnyCompaign"); }
    void Vexholm_OpenRankList() { Call("Vexholm_OpenRankList"); }
    void Vexholm_OpenRankListActivity() { Call("Vexholm_OpenRankListActivity"); }
    void Vexholm_ActivityNoticeisNotice() { Call("Vexholm_ActivityNoticeisNotice"); }
    void Vexholm_OpenActivityNoticeWebView() { Call("Vexholm_OpenActivityNoticeWebView"); }
    std::string getServiceId() { return CallForText("getServiceId"); }
    std::string getChannelId() { return CallForText("getChannelId"); }
    std::string getChannelName() { return CallForText("getChannelName"); }
    std::string getDeviceGroupId() { return CallForText("getDeviceGroupId"); }
    std::string getOpId() { return CallForText("getOpId"); }
    std::string getGameAbout() { return CallForText("getGameAbout"); }
    std::string getLocaleId() { return CallForText("getLocaleId"); }
    void Vexholm_GiftExchange(Text GiftCode, Text url, Text extendParams) {
        Call("Vexholm_GiftExchange", {GiftCode, url, extendParams});
    }
    bool Vexholm_ShowAdvertisement();
    void Vexholm_SetGameInfo(int type, Text gameservername, Text gameserverid, Text rolename, Text roleid, Text rolelv,
                             Text roleviplv);

private:
    Value Call(const std::string& method, const std::vector<Value>& arguments = {});
    std::string CallForText(const std::string& method, const std::vector<Value>& arguments = {});
    void SwitchingAccount(const std::string& text);

    // Filled by GetInstance on its first successful run and returned from then on without a new
    // search.
    static inline Ref<Vexholm_SDK_Entry> _instance;
    std::shared_ptr<Vexholm_SDK_CallBack> mSdkCallBack;
    // Empty until Vexholm_init finds the class; Call tests it each time.
    std::shared_ptr<ForeignClass> jc;
};

/// Beside the bridge: crash reports, and the exit dialog on the back key.
class VexholmSDK final : public Vexholm_SDK_Entry {
public:
    // Names the bridge as its base class, which this component extends by two life-cycle methods.
    static void Describe(ClassDescription<VexholmSDK>& about);
    void OnCreate() override;
    // Looks for the back key and asks the bridge from InUse, not itself, to exit, because that one
    // has been given the foreign class.
    void OnFrame() override;
};
