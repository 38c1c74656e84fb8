/*
 * Turns a message id into a tip or a question on screen. PrepareShow fills the table's entry with
 * the callbacks and text of the request, then shows it or, while `showing` is set, puts it in the
 * queue. A button press runs the caller's callback, then the question's script function, and
 * normally ends in ShowNext, which goes back to a covered question, takes the next message from
 * the queue or closes both views. MessageBoxAni calls ShowNext as well, when a tip's time is up.
 * LoadData has to come first, since a request for an id outside the table is dropped.
 */
#include "game/ui/MessageBox.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "game/core/Logger.h"
#include "game/tables/ExcelData.h"
#include "game/tables/Phrasebook.h"
#include "game/tables/TableRows.h"
#include "game/ui/UIManager.h"

namespace {

constexpr const char* tipView = "MessageTipsPanel";
constexpr const char* questionView = "MessageBoxPanel";
constexpr const char* viewBundle = "ui/common";

// Null when the view is not there even after the request to show it; both callers then go on to
// ShowNext, so that the queue does not stop at this message.
Ref<SceneObject> Open(const char* view) {
    UIManager::instance()->ShowUINoAsync(view, viewBundle, GameLayer::MASK, true);
    Ref<SceneObject> opened = UIManager::instance()->GetUI(view);
    if (opened) opened->Place().MoveToLast();
    return opened;
}

void MoveToTop(const char* view) {
    if (Ref<SceneObject> open = UIManager::instance()->GetUI(view)) open->Place().MoveToLast();
}

void Trace(const std::string& text) {
    if (MessageBox::showLog) Logger::Logs(text, LogType::Default);
}

void SetWhite(const Ref<SceneObject>& object) {
    if (Ref<Graphic> graphic = object ? object->GetComponent<Graphic>() : nullptr) graphic->SetColor({1, 1, 1, 1});
}

/// Puts the new handler in the place of the one before; others on the button stay.
void Attach(SceneObject& view, const char* button, Delegate<>& attached, Delegate<> handler) {
    Ref<Button> control = UIManager::FindChild<Button>(&view, button);
    if (!control) return;
    // The view's button outlives the message. If the handler of the last question stayed on it,
    // one press would answer both.
    control->onClick.Remove(attached);
    control->onClick.Add(handler);
    attached = handler;
}

}  // namespace

MessageBox::msgInfo::msgInfo(int id, Delegate<> ok, Delegate<> cancel, float msgTime)
    : messageId(id), msgTime(msgTime), okCallback(std::move(ok)), cancelCallback(std::move(cancel)) {}
MessageBox::msgInfo::msgInfo(int id, std::optional<std::string> paraStr, Function paraTable, Function okLua,
                             Function cancelLua, float msgTime)
    : messageId(id),
      msgTime(msgTime),
      okLuaFunc(std::move(okLua)),
      cancelLuaFunc(std::move(cancelLua)),
      paraStr(std::move(paraStr)),
      paraTable(std::move(paraTable)) {}
MessageBox::msgInfo::msgInfo(int id, std::optional<std::string> paraStr, float msgTime)
    : messageId(id), msgTime(msgTime), paraStr(std::move(paraStr)) {}

// --- the table ------------------------------------------------------------------------------------------------------

void MessageBox::LoadData() {
    // Entries are made anew. A message that already waits in the queue keeps its old entry alive
    // and is shown from that one.
    msgInfoDic.Clear();
    for (auto& [id, row] : ExcelData::Instance()->stringMessageDataDic) {
        auto entry = std::make_shared<msgInfo>(id, defaultTime);
        entry->WndType = row.m_WndType;
        entry->msg = entry->msgTmp = Phrasebook::Say(row.m_CN);
        entry->isUsable = row.m_isUsable;
        msgInfoDic.Set(id, entry);
    }
}

MessageBox::Message MessageBox::GetMsgInfoDic(int msgId) {
    // This is the shared entry itself, not a copy: text that a caller writes to its `msgTmp` is
    // what a later request without parameters shows.
    if (const Message* entry = msgInfoDic.Find(msgId)) return *entry;
    Logger::Logs("表中不存在此id:" + ToText(msgId), LogType::Error);
    return nullptr;
}

// --- asking for a message -------------------------------------------------------------------------------------------

void MessageBox::ShowMsgBox(int messageId, Delegate<> okCallback, Delegate<> cancelCallback, float msgTime) {
    PrepareShow({messageId, std::move(okCallback), std::move(cancelCallback), msgTime});
}

void MessageBox::ShowMsgBoxLua(int messageId, std::optional<std::string> paraStr, Function paraTable, Function okLua,
                               Function cancelLua, float msgTime) {
    PrepareShow({messageId, std::move(paraStr), std::move(paraTable), std::move(okLua), std::move(cancelLua), msgTime});
}

void MessageBox::ShowMsgBoxLua(int messageId, std::optional<std::string> paraStr, float msgTime) {
    PrepareShow({messageId, std::move(paraStr), msgTime});
}

void MessageBox::ShowMsgBoxLua(int messageId) { PrepareShow({messageId, defaultTime}); }

// An unknown or unusable id ends here with no more than a trace, and none of the request's
// callbacks is called.
void MessageBox::PrepareShow(const msgInfo& request) {
    std::string id = ToText(request.messageId);
    Trace("messageBox PrepareShow, id is:" + id);
    const Message* found = msgInfoDic.Find(request.messageId);
    if (!found) return Trace("!msgInfoDic.TryGetValue(info.messageId) id is:" + id + ", and return");
    Message entry = *found;
    if (!entry->isUsable) return Trace("!msgInfoDic[info.messageId].isUsable and return");

    // Copied even when empty, so that a request without callbacks does not inherit those of the
    // one before.
    entry->okCallback = request.okCallback;
    entry->cancelCallback = request.cancelCallback;
    entry->okLuaFunc = request.okLuaFunc;
    entry->cancelLuaFunc = request.cancelLuaFunc;
    // Without parameters the text stays as it was filled last: by the handler of a server's notice, for one.
    if (request.paraStr) entry->msgTmp = ParaReplace(entry->msg, request.paraStr);
    // Both kinds of parameters are filled into `msg`, which keeps its placeholders for the next
    // request. With a string and a table in one request, the table's result replaces the string's.
    if (request.paraTable) entry->msgTmp = ParaReplaceLua(entry->msg, request.paraTable);
    if (!entry->msgTmp) entry->msgTmp = entry->msg;

    // The queue holds the entry, not a copy of it. When the same id is asked for twice before its
    // turn, it waits twice, and both turns use the later callbacks.
    if (showing) {
        Trace("is showing and return");
        msgInfoList.push_back(entry);
    } else {
        ShowByType(entry);
    }
}

void MessageBox::ShowByType(const Message& info) {
    if (info->WndType == Question) ShowAndConfirm(info);
    else if (info->WndType == Tip) Show(info);
}

// --- on screen ------------------------------------------------------------------------------------------------------

void MessageBox::Show(Message info) {
    if (!info) throw Error("MessageBox.Show wants a message");
    Trace("MessageBox Show");
    // The state is set before the view is opened, because the early exits below go through
    // ShowNext, which tells a tip from the question under it by comparing `showingMsgInfo` with
    // `question`.
    showing = true;
    isFade = false;
    fadeTime = 0.25f;
    // Time of the entry, 1.5 s from LoadData; PrepareShow does not copy the one in the request.
    msgTime = info->msgTime;
    showingMsgInfo = info;
    Ref<SceneObject> view = Open(tipView);
    if (!view) {
        Trace("MessageTipsPanel == null and return");
        return ShowNext();
    }
    Ref<SceneObject> background = view->Place().Find("Img_Bg"), text = view->Place().Find("Img_Bg/Txt_Tips");
    // MessageBoxAni lowers the alpha of tips that fade, so both parts have to be made opaque again
    // for the next one.
    SetWhite(background);
    SetWhite(text);
    if (!info->msgTmp) {
        Trace("info.msgTmp == null and return");
        return ShowNext();
    }
    UIManager::SetUIText(text.Get(), *info->msgTmp);
    UIManager::ShowUIScale(background.Get(), 0.4f);
}

void MessageBox::ShowAndConfirm(Message info) {
    Trace("MessageBox ShowAndConfirm");
    showing = true;
    UIManager::instance()->HideUI(tipView);  // its time would end the question as well
    Ref<SceneObject> view = Open(questionView);
    if (!view) {
        Trace("MessageBoxPanel == null and return");
        return ShowNext();
    }
    if (!info->msgTmp) {
        Trace("info.msgTmp == null and return");
        return ShowNext();
    }
    UIManager::SetChildUIText(view.Get(), "TxtMessage", *info->msgTmp);
    showingMsgInfo = question = info;
    // Has to happen before Answer, which stores the number. Raised afterwards, it would differ
    // from the stored one at the press, and the question would never end.
    ++questionNumber;
    Attach(*view, "Btn_Confirm", OKCallBack, Answer(info->okCallback, OnOK));
    Attach(*view, "Btn_Close", CancelCallBack, Answer(info->cancelCallback, OnCancel));
}

/// The caller's callback comes first. It may have started over and shown another question, which is not answered yet.
Delegate<> MessageBox::Answer(Delegate<> callback, void (*end)()) {
    // Example: the handlers of question 5 hold 5. If the callback calls ShowAndConfirm, the number
    // becomes 6 and `end` is skipped, so the new question stays. If it only asks through
    // ShowMsgBox, the message is queued because `showing` is still set, the number stays 5, and
    // `end` brings it up through ShowNext.
    return [callback = std::move(callback), end, number = questionNumber] {
        callback();
        if (number == questionNumber) end();
    };
}

// The script function is the one that the question holds at the time of the press, and an error in
// it does not keep the question open. Afterwards `question` may be null, if the function called
// Reset.
void MessageBox::EndQuestion(const Function& function) {
    if (function) Guarded("answer to a message", [&] { function->Call({}); });
    if (!question || showingMsgInfo == question) return ShowNext();
    question = nullptr;  // a tip covers it, and stays for its time
    UIManager::instance()->HideUI(questionView);
}

// Also the way out for a message that could not be shown, so it may be entered again from
// ShowByType below.
void MessageBox::ShowNext() {
    UIManager& views = *UIManager::instance();
    // Example: a tip T was put over question Q with Show. When T ends, only the tips view closes
    // and Q is current again, its handlers still on the buttons. The queue is not touched until Q
    // is answered.
    if (question && showingMsgInfo != question) {  // the tip that ends covered it
        views.HideUI(tipView);
        showingMsgInfo = question;
        return;
    }
    if (msgInfoList.empty()) {
        Trace("MessageBox stop show1");
        views.HideUI(questionView);
        views.HideUI(tipView);
        showingMsgInfo = question = nullptr;
        showing = false;
        isFade = true;
        return;
    }
    Message next = msgInfoList.front();
    // Taken out before it is shown: if its view is missing, Show comes back here, and a message
    // still at the front would be tried again without end.
    msgInfoList.pop_front();
    if (next->WndType == Tip) {
        question = nullptr;
        views.HideUI(questionView);  // answered; a second press would answer it again
    }
    ShowByType(next);
    Trace("MessageBox show Next");
}

void MessageBox::Reset() {
    UIManager::instance()->HideUI(questionView);
    UIManager::instance()->HideUI(tipView);
    msgInfoList.clear();
    showing = false;
    showingMsgInfo = question = nullptr;
    // Makes the stored numbers stale, so that a callback which calls Reset does not run the
    // question's script function afterwards.
    ++questionNumber;
}

void MessageBox::MessageTipsSetToTopside() { MoveToTop(tipView); }
void MessageBox::MessageBoxSetToTopside() { MoveToTop(questionView); }

// --- placeholders ---------------------------------------------------------------------------------------------------

namespace {

std::string Placeholder(size_t number) { return "%" + ToText(int(number)); }
// Looks for the first placeholder only; a text with "%2" but no "%1" counts as having none and is
// returned as it is.
bool HasPlaceholder(const std::string& text) { return text.find("%1") != std::string::npos; }

}  // namespace

// A given `paraStr` takes precedence, and `replaceStr` is then ignored. An empty one removes the
// placeholder together with its brackets: "Gate [%1]" becomes "Gate ", while "7" makes it "Gate
// [7]". An empty string leaves a bare "%1" standing. With a list of "3" and "8", "%1 of %2"
// becomes "3 of 8".
std::string MessageBox::ParaReplace(std::optional<std::string> strMsg, const std::optional<std::string>& paraStr,
                                    const std::vector<std::string>& replaceStr) {
    if (!strMsg) return "";
    std::string text = *strMsg;
    if (!HasPlaceholder(text)) return text;
    if (paraStr) return paraStr->empty() ? ReplaceAll(text, "[%1]", "") : ReplaceAll(text, "%1", *paraStr);
    for (size_t i = 0; i < replaceStr.size(); ++i) text = ReplaceAll(text, Placeholder(i + 1), replaceStr[i]);
    return text;
}

std::string MessageBox::ParaReplaceLua(std::optional<std::string> strMsg, const Function& replaceStr) {
    if (!strMsg || !replaceStr) return strMsg.value_or("");
    std::string text = *strMsg;
    if (!HasPlaceholder(text)) return text;
    // Lua does not count key 0, where our scripts put the first value; ordinary arrays begin at 1.
    bool beginsAtZero = !replaceStr->Get(0).IsNone();
    // Example: with A at key 0 and B at key 1 the length is 1 and the count 2, so "%1" takes key 0
    // and "%2" key 1. With A and B at keys 1 and 2 the count is 2 as well, and "%1" takes key 1.
    size_t count = replaceStr->Length() + beginsAtZero;
    for (size_t i = 1; i <= count; ++i) {
        Value value = replaceStr->Get(int(i) - beginsAtZero);
        // A gap in the table leaves its placeholder in the text.
        if (!value.IsNone()) text = ReplaceAll(text, Placeholder(i), Convert<std::string>::From(value, nullptr));
    }
    return text;
}

// Unlike ParaReplace, a missing or empty parameter removes just the "%1" and leaves brackets
// around it. A missing text gives an empty one.
std::string MessageBox::ParaReplaceLua(std::optional<std::string> strMsg, const std::optional<std::string>& paraStr) {
    return ReplaceAll(strMsg.value_or(""), "%1", paraStr.value_or(""));
}

// --- for scripts ----------------------------------------------------------------------------------------------------

void MessageBox::msgInfo::Describe(ClassDescription<msgInfo>& about) {
    about.ForScripts();
    about.Constructor<float>();
    about.Constructor<int, float>();
    about.Constructor<int, std::optional<std::string>, float>();
    about.Constructor<int, Delegate<>, Delegate<>, float>();
    about.Constructor<int, std::optional<std::string>, Function, Function, Function, float>();
    about.Field("messageId", &msgInfo::messageId);
    about.Field("WndType", &msgInfo::WndType);
    about.Field("messageType", &msgInfo::messageType);
    about.Field("msg", &msgInfo::msg);
    about.Field("msgTmp", &msgInfo::msgTmp);
    about.Field("msgTime", &msgInfo::msgTime);
    about.Field("isUsable", &msgInfo::isUsable);
    about.Field("messageParamList", &msgInfo::messageParamList);
    about.State("okCallback", &msgInfo::okCallback);
    about.State("cancelCallback", &msgInfo::cancelCallback);
    about.State("okLuaFunc", &msgInfo::okLuaFunc);
    about.State("cancelLuaFunc", &msgInfo::cancelLuaFunc);
    about.State("paraStr", &msgInfo::paraStr);
    about.State("paraTable", &msgInfo::paraTable);
}

void MessageBox::Describe(ClassDescription<MessageBox>& about) {
    using OptionalText = std::optional<std::string>;
    about.ForScripts();
    about.StaticOperation("LoadData", &MessageBox::LoadData);
    about.StaticOperation("GetMsgInfoDic", &MessageBox::GetMsgInfoDic);
    about.StaticOperation("ShowMsgBox", &MessageBox::ShowMsgBox);
    // The name is overloaded, so its address alone would be ambiguous; each lambda picks one
    // overload by its parameters. The same goes for ParaReplaceLua below.
    about.StaticOperation("ShowMsgBoxLua", [](int id) { ShowMsgBoxLua(id); });
    about.StaticOperation("ShowMsgBoxLua",
                          [](int id, OptionalText text, float time) { ShowMsgBoxLua(id, text, time); });
    about.StaticOperation("ShowMsgBoxLua", [](int id, OptionalText text, Function table, Function ok, Function cancel,
                                              float time) { ShowMsgBoxLua(id, text, table, ok, cancel, time); });
    about.StaticOperation("Show", &MessageBox::Show);
    about.StaticOperation("ShowNext", &MessageBox::ShowNext);
    about.StaticOperation("Reset", &MessageBox::Reset);
    about.StaticOperation("ParaReplace", &MessageBox::ParaReplace);
    about.StaticOperation("ParaReplaceLua",
                          [](OptionalText text, OptionalText with) { return ParaReplaceLua(text, with); });
    about.StaticOperation("ParaReplaceLua",
                          [](OptionalText text, Function table) { return ParaReplaceLua(text, table); });
    about.StaticOperation("MessageTipsSetToTopside", &MessageBox::MessageTipsSetToTopside);
    about.StaticOperation("MessageBoxSetToTopside", &MessageBox::MessageBoxSetToTopside);
    about.StaticVariable("showingMsgInfo", &MessageBox::showingMsgInfo);
    about.StaticVariable("isFade", &MessageBox::isFade);
    about.StaticVariable("fadeTime", &MessageBox::fadeTime);
    about.StaticVariable("msgTime", &MessageBox::msgTime);
}
