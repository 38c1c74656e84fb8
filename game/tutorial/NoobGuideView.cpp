/*
 * Shows the lessons of the newbie race and tells the module when the player has done them.
 * SetGuideType swaps the panel; for a dialogue SetTypeText must come first, since it picks the
 * text object and the words that OnFrame then types out letter by letter. Keys and UpdateUserInput
 * set the same four held flags, which IsFinishOperation reads out. Dialogues and the success
 * animation end in the module's FinishGuide. Two small companions note the chosen layout or camera
 * and time the end of an animation.
 */
#include "game/tutorial/NoobGuideView.h"

#include <algorithm>

#include "engine/animation/AnimationPlayer.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/core/AudioCommon.h"
#include "game/core/GlobalStrings.h"
#include "game/core/SceneChange.h"
#include "game/hud/HudObjects.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/tutorial/NoobGuideModule.h"
#include "game/ui/UIManager.h"
#include "messages/shared.pb.h"

using hud::Find;
using hud::Show;
using hud::ShowAgain;

namespace {

constexpr const char* bundle = "ui/noobguide";
constexpr const char* countdownText = "NoobGuide_Dialog/Dialog/BtnContinue/Content";
// UpdateUserInput and IsFinishOperation take these numbers, and task rows hold them in
// m_operationType. OperationPanel.cpp repeats the list, so change both together.
enum Operation { steerLeft = 1, steerRight, drift, nitro };

NoobGuideModule& Guide() { return *NoobGuideModule::instance(); }

}  // namespace

void NoobGuideView::Describe(ClassDescription<NoobGuideView>& about) {
    about.Field("m_preGuide", &NoobGuideView::m_preGuide);
    about.Field("m_postGuide", &NoobGuideView::m_postGuide);
    about.Field("m_netLogStep", &NoobGuideView::m_netLogStep);
    about.Field("m_countdown", &NoobGuideView::m_countdown);
    about.Operation("SetOperation", &NoobGuideView::SetOperation);
    about.Operation("FinishSetCamera", &NoobGuideView::FinishSetCamera);
    about.Operation("ClickNFinishGuide", &NoobGuideView::ClickNFinishGuide);
}

void NoobGuideView::OnStart() {
    Ref<SceneObject> race = UIManager::instance()->GetUI("SingleRace");
    if (!race) return Log::Error("【找不到SingleRace！】");
    for (Transform* child : race->Place().Children()) child->Owner().SetActive(false);
    Guide().SetPrePostGuide(m_preGuide, m_postGuide);
    m_AudioEventType = Audio::Create("event:/Noob_Type");
    m_AudioEventType.AttachTo(Owner());
    if (auto leave = Find<Button>(Owner(), "LeaveButton")) leave->onClick.Add(this, &NoobGuideView::LeaveNoobScreen);
}

void NoobGuideView::OnDestroyed() {
    m_AudioEventType.StopAtOnce();
    m_AudioEventType.Release();
}

// Keys are read before UpdateOperations, so a press counts in the frame in which it happens.
void NoobGuideView::OnFrame() {
    if (m_canType) Type();
    ReadKeys();
    if (m_isOperating) Guide().UpdateOperations(*this);
}

// --- panels ---------------------------------------------------------------------------------------------------------

void NoobGuideView::SetGuideType(int guideType) {
    m_curGuideType = guideType;
    if (guideType < chooseOperation || guideType > chooseCamera) return;
    if (guideType == chooseCamera) NoobGuideModule::ReportProgress(ClientMessage::CLIENT_PROP_STEP, m_netLogStep - 1);
    HideGuidePanel();
    switch (guideType) {
        case chooseOperation:
            ShowGuidePanel("Choose_Operation");
            // HideGuidePanel passes over this button, so once shown it stays through the lessons
            // that follow.
            if (NoobGuideModule::IsFinishNoobGuide()) Show(Find(Owner(), "LeaveButton"), true);
            break;
        case operation:
            m_isOperating = true;
            ShowGuidePanel("NoobGuide_Operation");
            break;
        case task:
            ShowGuidePanel("NoobGuide_Task");
            // A task is added to the list and then introduced by a dialogue, hence the fall into
            // the next case, which also stops the race.
            AddTask();
            [[fallthrough]];
        case dialog:
            Guide().SetPause(0, 1, true);
            ShowGuidePanel("NoobGuide_Dialog");
            StartType();
            break;
        case success:
            ShowGuidePanel("NoobGuide_Animation");
            if (auto animation = Find<AnimationPlayer>(Owner(), "NoobGuide_Animation/FX_UI_chenggong"))
                animation->Play();
            break;
        case chooseCamera: ShowGuidePanel("Choose_Camera"); break;
    }
}

void NoobGuideView::HideGuidePanel() {
    for (Transform* child : Place().Children()) {
        const std::string& name = child->Owner().Name();
        // The task list is matched by its whole name, the signs and the leave button by a part of
        // theirs. A new child that shall outlast a change of panel must be added here.
        bool stays = name == "NoobGuide_Task" || name.find("TurnHint_") != std::string::npos ||
                     name.find("LeaveButton") != std::string::npos;
        if (!stays) child->Owner().SetActive(false);
    }
}

void NoobGuideView::ShowGuidePanel(const std::string& panel) {
    Ref<SceneObject> found = Find(Owner(), panel);
    if (found) found->SetActive(true);
    else Log::Error("【找不到指定面板" + panel + "！】");
}

void NoobGuideView::SetOperation() { Guide().OnOperation(); }
void NoobGuideView::FinishSetCamera() { Guide().FinishSetCamera(); }
void NoobGuideView::LeaveNoobScreen() { SceneChange::LoadScene(DravikSceneConfig::GARAGE_02); }

// --- dialogues ------------------------------------------------------------------------------------------------------

void NoobGuideView::SetTypeText(const std::string& textCom, const std::string& text) {
    Ref<SceneObject> object = Find(Owner(), textCom);
    if (!object) return Log::Error("【找不到指定的文本控件" + textCom + "！】");
    m_textCom = &object->GetOrAddComponent<Text>();
    m_richEffHandler = RichEffectHandler(text);
}

void NoobGuideView::StartType() {
    m_startTypeTime = Time::RealTime();  // the race stands still meanwhile
    m_canType = true;
    float volume = AudioSounds::AudioCommon::SoundVolume();
    if (!m_AudioEventType.IsValid() || volume <= 0) return;
    m_AudioEventType.SetVolume(volume);
    m_AudioEventType.Start();
}

void NoobGuideView::Type() {
    // With 0.1 s a letter, 0.25 s gives int(2.5) + 1 = 3 letters. After a slow frame the count can
    // exceed the length, hence the >= below; a text of one letter or none is finished in its first
    // frame.
    int typed = int((Time::RealTime() - m_startTypeTime) / m_typeSpeed) + 1;  // the first letter stands there at once
    if (m_textCom) m_textCom->SetText(m_richEffHandler.FirstLetters(typed));
    if (typed >= m_richEffHandler.GetContentLength()) FinishType();
}

void NoobGuideView::FinishType() {
    m_canType = false;
    m_AudioEventType.StopAtOnce();
    Show(Find(Owner(), "ClickNFinishGuide"), true);
    Show(Find(Owner(), countdownText), true);
    m_coCountdown = StartRoutine(Countdown(Find<Text>(Owner(), countdownText), m_countdown));
}

Routine NoobGuideView::Countdown(Ref<Text> text, int seconds) {
    // With 3 seconds it shows 3, 2 and 1 for a second each and then goes on by the same way as a
    // click; a value below 1 skips the wait.
    for (; seconds >= 1; --seconds) {
        if (text) text->SetText("点击继续(" + ToText(seconds) + ")");
        co_await Seconds(1);
    }
    ClickNFinishGuide();
}

void NoobGuideView::ClickNFinishGuide() {
    // After a click the countdown must not run on, or it would end the next lesson too.
    // FinishGuide comes last because it may lead to the next dialogue, whose words must not be
    // wiped here.
    m_coCountdown.Stop();
    Show(Find(Owner(), "ClickNFinishGuide"), false);
    Show(Find(Owner(), countdownText), false);
    if (m_textCom) m_textCom->SetText("");
    Guide().FinishGuide();
}

// --- tasks ----------------------------------------------------------------------------------------------------------

void NoobGuideView::AddTask() {
    // m_curTask moves on only when an item has been made, so after a missing row or template the
    // next task lesson tries the same number again.
    const guideTaskData* row = ExcelData::Instance()->guideTaskDataDic.Find(m_curTask);
    if (!row) return Log::Error("【加载新手引导任务数据错误！】");
    Ref<SceneObject> list = Find(Owner(), "NoobGuide_Task");
    if (!list) return Log::Error("【找不到新手引导任务面板！】");
    auto made = Assets::Load<Template>(bundle, "GuideTaskItem");
    if (!made) return;
    auto task = std::make_shared<NoobGuideTask>();
    task->item = made->Instantiate(&list->Place());
    task->item->SetName("Task_" + ToText(m_curTask++));
    task->m_total = row->m_operationNum;
    task->m_taskName = row->m_name;
    // A negative state, say -1, becomes 0, which Finish takes as nothing to report; converted as
    // it is, it would turn into a huge number.
    task->m_netState = uint64_t(std::max(row->m_netState, 0));
    Show(Find(*task->item, "StartEffect"), true);
    UIManager::SetChildUIText(task->item.Get(), "Content", Format("{0}(0/{1})", task->m_taskName, task->m_total));
    // One task counts for each operation: a later one of the same type replaces the earlier, whose
    // item stays in the list but counts no further.
    m_taskDic[row->m_operationType] = task;
}

void NoobGuideView::FinishTask(int operation) {
    // Steering either way counts for the one steering task, so its row must have operation type 1;
    // with 2 it would never be found.
    auto task = m_taskDic.find(operation == steerRight ? int(steerLeft) : operation);
    if (task != m_taskDic.end() && task->second->Finish()) StartRoutine(FinishTaskLater(task->second));
}

// The routine holds its own share of the task, which may meanwhile have been replaced in
// m_taskDic; FinishLater checks that the item is still there.
Routine NoobGuideView::FinishTaskLater(std::shared_ptr<NoobGuideTask> task) {
    co_await Seconds(1);
    task->FinishLater();
}

// With a total of 3, the calls give 1/3 and 2/3 with the start effect, then 3/3 in colour with the
// finish effect, and only that third one returns true. Further calls change nothing, so the state
// is reported once; a total of 0 never finishes.
bool NoobGuideView::NoobGuideTask::Finish() {
    if (m_cur >= m_total || !item) return false;
    ++m_cur;
    bool isDone = m_cur >= m_total;
    std::string text = Format("{0}({1}/{2})", m_taskName, m_cur, m_total);
    UIManager::SetChildUIText(item.Get(), "Content", isDone ? "<color=#FFBD03>" + text + "</color>" : text);
    ShowAgain(Find(*item, isDone ? "FinishEffect" : "StartEffect"));
    if (isDone && m_netState) NoobGuideModule::ReportProgress(ClientMessage::CLIENT_PROP_STEP, m_netState);
    return isDone;
}

void NoobGuideView::NoobGuideTask::FinishLater() {
    if (!item) return;
    Show(Find(*item, "FinishTaskSign"), true);
    Show(Find(*item, "FinishTaskBg"), true);
    Show(Find(*item, "TaskBg"), false);
}

// --- what the player holds ------------------------------------------------------------------------------------------

void NoobGuideView::ReadKeys() {
    // Only pressing or letting go changes a flag, so that what UpdateUserInput has set isn't
    // overwritten in each frame.
    auto read = [](std::initializer_list<Key> keys, bool& isHeld) {
        for (Key key : keys)
            if (Input::WentDown(key)) isHeld = true;
            else if (Input::WentUp(key)) isHeld = false;
    };
    read({Key::Left, Key::A}, m_left);
    read({Key::Right, Key::D}, m_right);
    read({Key::RightControl, Key::N}, m_nitro);
    read({Key::RightShift, Key::Space}, m_drift);
}

void NoobGuideView::UpdateUserInput(int operationType, bool isOn) {
    switch (operationType) {
        case steerLeft: m_left = isOn; break;
        case steerRight: m_right = isOn; break;
        case drift: m_drift = isOn; break;
        case nitro: m_nitro = isOn; break;
    }
}

// Tells what is held at this moment, not what was pressed before; an unknown operation counts as
// not held.
bool NoobGuideView::IsFinishOperation(int operation) const {
    switch (operation) {
        case steerLeft: return m_left;
        case steerRight: return m_right;
        case drift: return m_drift;
        case nitro: return m_nitro;
        default: return false;
    }
}

// --- companions -----------------------------------------------------------------------------------------------------

void NoobGuide_Choose::Describe(ClassDescription<NoobGuide_Choose>& about) {
    about.Field("m_onBG", &NoobGuide_Choose::m_onBG);
    about.Field("m_chooseType", &NoobGuide_Choose::m_chooseType);
    about.Operation("IsOn", &NoobGuide_Choose::IsOn);
}

// An item that is on from the start needs no click, so its name is noted here; otherwise a player
// who keeps the preset would leave no choice behind.
void NoobGuide_Choose::OnStart() {
    Ref<Toggle> toggle = GetComponent<Toggle>();
    if (!toggle || !toggle->IsOn()) return;
    IsOn(true);
    Choose();
}

void NoobGuide_Choose::Choose() {
    enum ChooseType { layout = 1, camera };
    if (m_chooseType == layout) Guide().run.m_curOnOperation = Owner().Name();
    if (m_chooseType == camera) Guide().run.m_curCamera = Owner().Name();
}

void NoobGuide_Choose::IsOn(bool isOn) { Show(m_onBG, isOn); }

void WaitSucceedAnimationFinishThing::Describe(ClassDescription<WaitSucceedAnimationFinishThing>& about) {
    about.Operation("ResumeTimeScale", &WaitSucceedAnimationFinishThing::ResumeTimeScale);
}

void WaitSucceedAnimationFinishThing::OnStart() {
    Ref<AnimationPlayer> player = GetComponent<AnimationPlayer>();
    // The string must match the operation registered in Describe. Without a player or a clip no
    // event is set, and this component doesn't end the lesson.
    if (player && player->clip) player->AddEvent(player->clip->name, 1, "ResumeTimeScale");
}

// Sets no time scale itself, despite its name; it only reports the lesson as done.
void WaitSucceedAnimationFinishThing::ResumeTimeScale() { Guide().FinishGuide(); }
