// Everything the player must read about the state of the client, chosen by message id from the message table: tips that
// close themselves and questions that wait for an answer. One is on screen at a time, the others wait in order.
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/classes/Value.h"
#include "game/core/Game.h"

class MessageBox {
public:
    using Function = std::shared_ptr<ScriptValue>;

    /// How a message is shown; entries of another kind never are.
    enum WindowType { Tip = 1, Question = 2 };

    /// A message: what a caller asks for, or an entry of the table. The entries are shared, and a request fills in the
    /// callbacks and the text of its entry.
    struct msgInfo {
        explicit msgInfo(float msgTime = defaultTime) : msgTime(msgTime) {}
        msgInfo(int id, float msgTime) : messageId(id), msgTime(msgTime) {}
        msgInfo(int id, Delegate<> ok, Delegate<> cancel, float msgTime);
        msgInfo(int id, std::optional<std::string> paraStr, Function paraTable, Function okLua, Function cancelLua, float msgTime);
        msgInfo(int id, std::optional<std::string> paraStr, float msgTime);
        static void Describe(ClassDescription<msgInfo>& about);

        int messageId = 0;
        int WndType = 0;
        int messageType = 0;                ///< of a server's notice: 0 its own text, 1 the table's with parameters
        std::optional<std::string> msg;     ///< as the table has it, with placeholders
        std::optional<std::string> msgTmp;  ///< as shown
        float msgTime = 0;                  ///< s that a tip stays
        bool isUsable = false;
        std::vector<std::string> messageParamList;
        Delegate<> okCallback, cancelCallback;
        Function okLuaFunc, cancelLuaFunc;  ///< after the callbacks; the second also when a tip's time is up
        std::optional<std::string> paraStr;
        Function paraTable;
    };
    using Message = std::shared_ptr<msgInfo>;

    static void Describe(ClassDescription<MessageBox>& about);
    static constexpr float defaultTime = 1.5f;  ///< s

    static void LoadData();                     ///< once the tables are there
    static Message GetMsgInfoDic(int msgId);    ///< null, with a log line, for an unknown id

    // asking for a message: shown at once or when its turn comes; `msgTime` changes nothing
    static void ShowMsgBox(int messageId, Delegate<> okCallback = {}, Delegate<> cancelCallback = {}, float msgTime = defaultTime);
    static void ShowMsgBoxLua(int messageId, std::optional<std::string> paraStr, Function paraTable, Function okLua,
                              Function cancelLua, float msgTime);
    static void ShowMsgBoxLua(int messageId, std::optional<std::string> paraStr, float msgTime);
    static void ShowMsgBoxLua(int messageId);

    // at once, past the queue
    static void Show(Message info);            ///< as a tip, for its `msgTime`; a question below it stays
    static void ShowAndConfirm(Message info);  ///< as a question
    static void ShowNext();                    ///< ends the message on screen
    static void Reset();                       ///< nothing is shown, nothing waits, nobody is called

    static void MessageTipsSetToTopside();
    static void MessageBoxSetToTopside();

    // filling "%1", "%2" and so on
    static std::string ParaReplace(std::optional<std::string> strMsg, const std::optional<std::string>& paraStr,
                                   const std::vector<std::string>& replaceStr = {});
    static std::string ParaReplaceLua(std::optional<std::string> strMsg, const Function& replaceStr);  ///< a table
    static std::string ParaReplaceLua(std::optional<std::string> strMsg, const std::optional<std::string>& paraStr);

    // the message on screen
    inline static Message showingMsgInfo;  ///< null when there is none
    inline static bool showing = false;
    inline static float msgTime = 0;  ///< s that the tip stays
    inline static bool isFade = false;
    inline static float fadeTime = 0.25f;  ///< s
    inline static bool showLog = false;    ///< traces each step

private:
    static void PrepareShow(const msgInfo& request);
    static void ShowByType(const Message& info);
    static Delegate<> Answer(Delegate<> callback, void (*end)());
    static void OnOK() { EndQuestion(question ? question->okLuaFunc : nullptr); }
    static void OnCancel() { EndQuestion(question ? question->cancelLuaFunc : nullptr); }
    static void EndQuestion(const Function& function);

    inline static OrderedMap<int, Message> msgInfoDic;
    inline static std::deque<Message> msgInfoList;        ///< waiting
    inline static Message question;                       ///< waits for its answer, perhaps below a tip
    inline static int questionNumber = 0;                 ///< grows with each one shown
    inline static Delegate<> OKCallBack, CancelCallBack;  ///< what hangs on the two buttons
};
