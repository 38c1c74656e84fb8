/*
 * Sorts the dialogue table by stage into opening, won and lost sets, then plays one set through
 * the view. Init picks the stage and must precede StartBegin or StartEnd, which fill m_dialogQ and
 * call ParseDialog. That takes one row off the queue per call, and the view calls it again when a
 * line has been read, until the empty queue leads to Finish and its callback. The queue and the
 * sets hold pointers into the table's rows, which must outlive them.
 */
#include "game/race/PVEDialogModule.h"

#include "engine/scene/SceneObject.h"
#include "game/race/PVEDialogView.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/ExcelData.h"
#include "game/tables/Phrasebook.h"
#include "game/tables/TableRows.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

namespace {

constexpr const char *view = "PVEDialogPanel", *bundle = "ui/singlerace";
enum Where { beforeRace = 1, afterRace = 2 };
enum When { always = 1, whenWon = 2 };

}  // namespace

PVEDialogModule::PVEDialogModule() {
    for (auto& [id, row] : ExcelData::Instance()->pveDialogDataDic) {
        auto add = [&row = row](Dialogs& dic) { __GetNAddPair2Dic(dic, row.m_stageId, row.m_index, row); };
        if (row.m_where == beforeRace) {
            add(m_dialogDicStart);
            continue;
        }
        // Rows marked always enter both sets, whenWon rows just the success set, and a row with
        // another value of m_when just the fail set.
        if (row.m_when == always || row.m_when == whenWon) add(m_dialogDicEnd_Success);
        if (row.m_when != whenWon) add(m_dialogDicEnd_Fail);
    }
}

void PVEDialogModule::__GetNAddPair2Dic(Dialogs& dic, int stage, int index, const pveDialogData& value) {
    dic[stage].Add(index, &value);
}

Ref<SceneObject> PVEDialogModule::pveDialogPanel() {
    UIManager& views = *UIManager::instance();
    if (!views.GetUI(view)) views.ShowUINoAsync(view, bundle, GameLayer::MASK, false);
    return views.GetUI(view);
}

Ref<PVEDialogView> PVEDialogModule::pveDialogView() {
    Ref<SceneObject> panel = pveDialogPanel();
    return panel ? Ref<PVEDialogView>(&panel->GetOrAddComponent<PVEDialogView>()) : nullptr;
}

void PVEDialogModule::Init(int stageId) {
    m_curStageId = stageId;
    m_isReady2Countdown = false;  // true after a stage without a dialogue, and after one that was left during it
    auto stage = ChapterManager::GetStageInfo(stageId);
    if (auto shown = pveDialogView()) shown->m_finishStage = stage && stage->star > 0;
}

void PVEDialogModule::StartBegin(const Delegate<>& callback) {
    const Rows* rows = m_dialogDicStart.Find(m_curStageId);
    if (!rows) return;
    UIManager::instance()->ShowUINoAsync(view, bundle, GameLayer::MASK, true);
    m_isStartDialog = true;
    m_callback = callback;
    Queue(*rows, beforeRace);
    ParseDialog();
}

void PVEDialogModule::StartEnd(const Delegate<>& callback, bool isSuccess) {
    if (Ref<SceneObject> panel = pveDialogPanel()) panel->SetActive(true);
    m_isStartDialog = false;
    // An empty delegate leaves m_callback as it was, so one installed through SetLuaCallback
    // beforehand still runs.
    if (callback) m_callback = callback;
    // Queue is skipped for a stage without closing rows; with the queue cleared here, ParseDialog
    // then finishes at once and calls back instead of playing old rows.
    m_dialogQ.clear();
    if (const Rows* rows = (isSuccess ? m_dialogDicEnd_Success : m_dialogDicEnd_Fail).Find(m_curStageId))
        Queue(*rows, afterRace);
    ParseDialog();
}

void PVEDialogModule::Queue(const Rows& rows, int where) {
    m_dialogQ.clear();  // of a race that was left in the middle of a sentence
    for (auto& [index, row] : rows)
        if (row->m_where == where) m_dialogQ.push_back(row);
}

void PVEDialogModule::SetLuaCallback(const std::string& callback) {
    m_luaCallback = callback;
    m_callback = [] { instance()->LuaCallback(); };
}

void PVEDialogModule::LuaCallback() {
    if (!m_luaCallback.empty()) LuaManager::instance()->CallFunction(m_luaCallback);
}

void PVEDialogModule::ParseDialog() {
    Ref<PVEDialogView> shown = pveDialogView();
    // A missing view ends the dialogue too, so whoever waits for the callback isn't left hanging.
    if (m_dialogQ.empty() || !shown) return Finish();
    const pveDialogData& row = *m_dialogQ.front();
    m_dialogQ.pop_front();
    const stringGuideData* text = ExcelData::Instance()->stringGuideDataDic.Find(row.m_content);
    shown->SetTypeText(text ? Phrasebook::Say(text->m_CN) : "");
    shown->SetTypeSound("event:/Noob_Type");
    shown->m_countdownSeconds = int(row.m_waitTime);
    shown->SetDialogChar(row.m_charPos, row.m_charTexture, row.m_charTexture2);
    shown->SetIgnore(row.m_canIgnore);
    shown->StartType();
}

void PVEDialogModule::Finish() {
    // Hiding and clearing come before the callback, or they would undo a dialogue that it begins.
    UIManager::instance()->HideUI(view);
    (m_isStartDialog ? m_finishBeginDialog : m_finishEndDialog) = true;
    m_dialogQ.clear();
    Delegate<> callback = m_callback;  // it may begin another dialogue
    callback();
}
