// What is said before a stage of the campaign begins and after it ends: rows of a table, one after the other in the view
// "PVEDialogPanel". One dialogue runs at a time; its end calls back.
#pragma once

#include <deque>
#include <string>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

class PVEDialogView;
struct pveDialogData;

class PVEDialogModule final : public Singleton<PVEDialogModule> {
public:
    PVEDialogModule();

    void Init(int stageId);  ///< whose dialogues the next ones are
    bool HasStartDialog() const { return m_dialogDicStart.Find(m_curStageId); }
    void StartBegin(const Delegate<>& callback);  ///< never calls back when the stage has nothing to say
    void StartEnd(const Delegate<>& callback, bool isSuccess);
    void SetLuaCallback(const std::string& callback);  ///< global script function at the end of the next one
    void LuaCallback();

    void ParseDialog();  ///< the next row, or the end
    void FinishDialog() { ParseDialog(); }
    void Finish();  ///< drops the rows that are left

    static Ref<SceneObject> pveDialogPanel();
    static Ref<PVEDialogView> pveDialogView();

    bool m_isReady2Countdown = false;                             ///< the race waits only for the end of the dialogue
    bool m_finishBeginDialog = false, m_finishEndDialog = false;  ///< ever

private:
    using Rows = OrderedMap<int, const pveDialogData*>;  ///< by m_index
    using Dialogs = OrderedMap<int, Rows>;               ///< by stage
    static void __GetNAddPair2Dic(Dialogs& dic, int stage, int index, const pveDialogData& value);
    void Queue(const Rows& rows, int where);

    Dialogs m_dialogDicStart, m_dialogDicEnd_Success, m_dialogDicEnd_Fail;
    int m_curStageId = 0;
    bool m_isStartDialog = false;
    Delegate<> m_callback;
    std::deque<const pveDialogData*> m_dialogQ;
    std::string m_luaCallback;
};
