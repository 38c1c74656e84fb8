/*
 * Carries requests from the game to a foreign class, and that class's answers back to a receiver.
 * A request goes through Call under the name of the foreign method. An answer arrives as an
 * operation on the bridge with a single text, which Describe splits into fields and forwards to
 * mSdkCallBack, mostly by way of the answers table. GetInstance finds or makes the object that
 * holds the bridge, and Vexholm_init has to follow before requests or answers get through.
 * VexholmSDK, a second component on that object, starts the crash reports and watches the back
 * key.
 */
#include "game/services/Vexholm_SDK_Entry.h"

#include "engine/Engine.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/services/Vex_CrashEntry.h"

namespace {

using Receiver = Vexholm_SDK_CallBack;
using Fields = std::vector<std::string>;

/// An answer by its name, and how its fields reach the receiver.
struct Answer {
    const char* name;
    // A minimum: surplus fields are ignored, while too few turn the answer into a logged error.
    size_t fieldCount;  ///< separated by "|"; 0: the whole text is one
    // May read as many fields as fieldCount says, or text[0] when that is 0, without checking,
    // because Describe has made sure they are there.
    void (*forward)(Receiver&, const Fields&);
};

// A text that can't be parsed as a number becomes 0.
int Number(const std::string& text) { return int(ParseInt(text).value_or(0)); }

// A further answer needs an entry here and a method in Vexholm_SDK_CallBack; Describe then
// registers it by itself.
const Answer answers[] = {
    {"InitSuccess", 0,
     [](Receiver& to, const Fields&) {
         Log::Info("Vexholm_SDK_CallBack InitSuccess");
         to.InitSuccess();
     }},
    {"InitFail", 0, [](Receiver& to, const Fields& text) { to.InitFail(text[0]); }},
    {"LoginSuccess", 2, [](Receiver& to, const Fields& text) { to.LoginSuccess(text[0], text[1]); }},
    {"LoginFail", 0, [](Receiver& to, const Fields& text) { to.LoginFail(text[0]); }},
    {"LogoutSuccess", 0, [](Receiver& to, const Fields&) { to.LogoutSuccess(); }},
    {"LogoutFail", 0, [](Receiver& to, const Fields& text) { to.LogoutFail(text[0]); }},
    {"ExitGame", 0, [](Receiver& to, const Fields&) { to.ExitGame(); }},
    {"PaymentSuccess", 3, [](Receiver& to, const Fields& text) { to.PaymentSuccess(text[0], text[1], text[2]); }},
    {"PaymentFail", 3, [](Receiver& to, const Fields& text) { to.PaymentFail(text[0], text[1], text[2]); }},
    {"OrderSuccess", 3, [](Receiver& to, const Fields& text) { to.OrderSuccess(text[0], text[1], text[2]); }},
    {"Vexholm_Spreads", 2, [](Receiver& to, const Fields& text) { to.Vexholm_Spreads(Number(text[0]), {text[1]}); }},
    {"Vexholm_ScoreSuccess", 0, [](Receiver& to, const Fields&) { to.Vexholm_ScoreSuccess(); }},
    {"Vexholm_ScoreFail", 0, [](Receiver& to, const Fields& text) { to.Vexholm_ScoreFail(Number(text[0])); }},
    {"Vexholm_WithCampaign", 0, [](Receiver& to, const Fields& text) { to.Vexholm_WithCampaign(text[0]); }},
};

}  // namespace

// The handlers capture their table entry by reference, which holds because the table lives as long
// as the program.
void Vexholm_SDK_Entry::Describe(ClassDescription<Vexholm_SDK_Entry>& about) {
    for (const Answer& answer : answers)
        about.Operation(answer.name, [&answer](Vexholm_SDK_Entry& self, const std::string& text) {
            // Answers that come before Vexholm_init has set a receiver are dropped without a log
            // entry.
            if (!self.mSdkCallBack) return;
            // For PaymentSuccess "0|a|b" gives three fields and is forwarded, but "0|a" gives two
            // and is logged as an error. LoginFail has a count of 0, so "5|x" reaches it as one
            // field.
            Fields fields = answer.fieldCount ? Split(text, '|') : Fields{text};
            if (fields.size() >= answer.fieldCount) answer.forward(*self.mSdkCallBack, fields);
            else Log::Error(std::string("an answer of the publisher's services lacks fields: ") + answer.name);
        });
    about.Operation("SwitchingAccount", &Vexholm_SDK_Entry::SwitchingAccount);
}

Ref<Vexholm_SDK_Entry> Vexholm_SDK_Entry::GetInstance() {
    // While the program quits no new object is made; the reference is returned as it stands.
    if (_instance || Engine::IsQuitting()) return _instance;
    Ref<SceneObject> object = SceneObject::Find(channelObjName);
    if (object) return _instance = object->GetComponent<Vexholm_SDK_Entry>();
    object = SceneObject::Create(channelObjName);
    // Set before VexholmSDK is added, so a call to GetInstance from there on already finds the
    // bridge.
    _instance = &object->AddComponent<Vexholm_SDK_Entry>();
    // The answers are addressed to this object by name, so it has to outlive the scene in which it
    // was made.
    object->KeepAcrossScenes();
    object->AddComponent<VexholmSDK>();
    return _instance;
}

Ref<Vexholm_SDK_Entry> Vexholm_SDK_Entry::InUse() {
    return GameConfig::Instance() && GameConfig::Instance()->isUseSDK ? GetInstance() : nullptr;
}

void Vexholm_SDK_Entry::Vexholm_init(std::shared_ptr<Vexholm_SDK_CallBack> CallBack, const std::string& gameVer,
                                     const std::string& gameResVer) {
    Log::Info("gameVer " + gameVer + " gameResVer " + gameResVer);
    mSdkCallBack = std::move(CallBack);
    // A second call replaces the receiver but keeps the class already found. The two versions are
    // only logged.
    if (!jc) jc = ForeignClass::Find(className);
}

/// The arguments may be secrets: only the name is logged.
Value Vexholm_SDK_Entry::Call(const std::string& method, const std::vector<Value>& arguments) {
    Log::Info("call publisher services: " + method);
    // Without the class the result is an empty Value, from which CallForText makes "" and
    // Vexholm_ShowAdvertisement makes false.
    if (jc) return jc->Call(method, arguments);
    Log::Error("there is no class " + className);
    return {};
}

std::string Vexholm_SDK_Entry::CallForText(const std::string& method, const std::vector<Value>& arguments) {
    Value result = Call(method, arguments);
    auto* text = result.As<std::string>();
    return text ? *text : "";
}

std::string Vexholm_SDK_Entry::Vexholm_Channel_Spreads(const std::vector<std::string>& arg) {
    return CallForText("Vexholm_Channel_Spreads", {arg.begin(), arg.end()});
}

bool Vexholm_SDK_Entry::Vexholm_ShowAdvertisement() {
    Value result = Call("Vexholm_ShowAdvertisement");
    auto* isShown = result.As<bool>();
    return isShown && *isShown;
}

void Vexholm_SDK_Entry::Vexholm_SetGameInfo(int type, Text gameservername, Text gameserverid, Text rolename,
                                            Text roleid, Text rolelv, Text roleviplv) {
    Log::Info("Vexholm_SetGameInfo " +
              Join({ToText(type), gameservername, gameserverid, rolename, roleid, rolelv, roleviplv}, " "));
    Call("Vexholm_SetGameInfo", {type, gameservername, gameserverid, rolename, roleid, rolelv, roleviplv});
}

void Vexholm_SDK_Entry::SwitchingAccount(const std::string& text) {
    Log::Warning("the publisher's services have switched the account");
    if (!mSdkCallBack) return Log::Error("call mSdkCallBack.SwitchingAccount failed! : mSdkCallBack is null");
    Fields fields = Split(text, '|');
    // An answer such as "1|token" has two fields and throws here, so it ends like an Error from
    // the receiver: the services are asked for a new login.
    try {
        if (fields.size() < 3) throw Error("the answer lacks fields");
        mSdkCallBack->SwitchingAccount(fields[0], fields[1], fields[2]);
    } catch (const Error& error) {
        Vexholm_Login();
        Log::Warning("Error:" + error.text);
    }
}

void VexholmSDK::Describe(ClassDescription<VexholmSDK>& about) { about.Base<Vexholm_SDK_Entry>(); }

void VexholmSDK::OnCreate() {
    // Comes first because _reportException discards everything while there is no _Interface. Both
    // calls do their work only once, so a repeat does no harm.
    Vex_CrashEntry::GetInstance().InitCrashEntry();
    Vex_CrashEntry::GetInstance().EnableExceptionHandler();
}

void VexholmSDK::OnFrame() {
    // Only passes the wish on. The game hears of the exit when the services send the answer
    // "ExitGame".
    if (Input::WentDown(Key::Back))
        if (auto bridge = InUse()) bridge->Vexholm_ExitGame();
}
