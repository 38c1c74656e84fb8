// Stage tasks, curve guide and wrong-way warning, and which side of the screen the widgets take.
#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Time.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/core/GameConfig.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SingleRaceView.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/race/TaskModule.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/Phrasebook.h"
#include "game/tables/TableRows.h"
#include "game/track/WaypointGizmos.h"

using hud::Find;
using hud::Show;

// --- stage tasks ----------------------------------------------------------------------------------------------------

namespace {
constexpr int timeTask = 2;
bool HasStageTasks() {
    return GameConfig::Instance()->UseNetWork && ChapterManager::instance()->CurRaceMode == EnumRaceMode::ePVE;
}
std::string GoalText(const taskData& task) {
    int goal = task.m_TaskObjectiveValue01;
    return task.m_TaskObjectiveCategory03 == timeTask ? TaskModule::TimeShow(goal) : ToText(goal);
}
std::string ProgressText(const CarStatisticInfo& car, const taskData& task) {
    auto whole = [](float value) { return ToText(int(std::floor(value))); };
    switch (task.m_TaskObjectiveCategory03) {
        case 3: return ToText(car.DriftingCount);
        case 4: return ToText(car.NitroLV1EjectingCount);
        case 5: return ToText(car.NitroLV2EjectingCount);
        case 6: return ToText(car.JumpingCount);
        case 7: return whole(car.CurrentDriftingDist);
        case 8: return whole(car.CurrentNitroLV1Time);
        case 9: return whole(car.CurrentNitroLV2Time);
        case 10: return whole(car.CurrentJumpingDist);
        case 11: return whole(car.AccumulateDistanceOnDrifting);
        case 12: return whole(car.AccumulateTimeOnNitroLV1Ejecting);
        case 13: return whole(car.AccumulateTimeOnNitroLV2Ejecting);
        case 14: return whole(car.AccumulateDistanceOnJumping);
        case 15: return ToText(car.HitOtherCarRollOverCount);
        case 16:
        case 17: return ToText(task.m_TaskObjectiveValue01);
        case 18: return ToText(car.CountDown);
        case 19: return ToText(car.TurboEjectiongCount);
        case 20: return ToText(car.TriggerBoostCount);
        default: return {};
    }
}
std::string MetText(const CarStatisticInfo& car, const taskData& task) {
    switch (task.m_TaskObjectiveCategory03) {
        case 16: return ToText(car.CarDeadCount);
        case 17: return ToText(car.HitCount);
        default: return ToText(task.m_TaskObjectiveValue01);
    }
}
}  // namespace

void SingleRaceView::InitStageTasks() {
    taskModule = TaskModule::instance();
    Show(taskManager, RaceMode::instance()->CurRaceType == RaceType::ePVERace);
    if (!HasStageTasks()) return;
    si = ChapterManager::GetStageInfo(ChapterManager::CurrentStage);
    for (int i = 0; i < int(txtTasks.size()); ++i) {
        std::string number = ToText(i + 1), panel = "TaskManager/Img_Task" + number;
        txtTasks[i] = Find<Text>(Owner(), panel + "/Text" + number);
        img_Stars[i] = Find(Owner(), panel + "/Img_Star" + number);
        if (!si || i >= int(si->taskData.size()) || !si->taskData[i]) continue;
        taskPatterns[i] = Phrasebook::Say(si->taskData[i]->m_TaskDesc);
        if (txtTasks[i]) txtTasks[i]->SetText(ReplaceAll(taskPatterns[i], "{n}", GoalText(*si->taskData[i])));
    }
}

void SingleRaceView::UpdateStageTasks() {
    if (!taskModule || !HasStageTasks()) return;
    if (!carStatisticInfo && localCarScript) carStatisticInfo = localCarScript->CarRacingStatisticInfo();
    for (int i = 0; i < int(txtTasks.size()); ++i) {
        bool isMet = taskModule->TaskShow(i);
        if (i == 0) ChapterManager::IsFinishTaskOne = isMet;
        Show(img_Stars[i], isMet);
        if (txtTasks[i] && carStatisticInfo && !taskPatterns[i].empty()) txtTasks[i]->SetText(TaskText(i, isMet));
    }
}

/// "{n}" stands for the goal, "{n1}" for how far the player is.
std::string SingleRaceView::TaskText(int index, bool isMet) const {
    const taskData& task = *si->taskData[index];
    std::string text = ReplaceAll(taskPatterns[index], "{n}", "<size=24>" + GoalText(task) + "</size>");
    std::string progress = isMet ? MetText(*carStatisticInfo, task) : ProgressText(*carStatisticInfo, task);
    if (progress.empty()) return text;
    const char* color = isMet ? "green" : "red";
    return ReplaceAll(text, "{n1}", Format("<size=24><color={0}>{1}</color>/</size>", color, progress));
}

// --- curve guide and wrong-way warning ------------------------------------------------------------------------------

void SingleRaceView::ShowCurveGuideUI() {
    const auto* status = Status();
    if (!status) return;
    bool isRacing = race->CurrentRaceStatus() >= RaceStatus::eRacingContinue,
         isEnding = m_FinishedCountdown && m_FinishedCountdown->Owner().IsActive();
    if (showCurveIndicator && !showOperateIndicateBar) {
        if (status->isReverse || isEnding || !isRacing) {
            HideCurveGuide();
        } else if (status->curveType == Curve_Type::no_curve) {
            HideCurveGuide();
            lastIndicateType = Curve_Type::no_curve;
        } else if (status->curveType != lastIndicateType) {
            lastIndicateType = status->curveType;
            bool isRight = lastIndicateType >= Curve_Type::tiny_right && lastIndicateType <= Curve_Type::branch_right;
            ShowCurveGuide(int(lastIndicateType) - 1, isRight);
        }
    }
    ShowReverseWarning(showReverseImg && isRacing && !isEnding && status->isReverse, status->reverseTime);
    if (status->isReverse) SetOperateIndicateVisible(false);
}

/// Blinks, half a second on and off at first, quicker with each blink.
void SingleRaceView::ShowReverseWarning(bool isShown, float reverseTime) {
    if (!imgReverse) return;
    if (!isShown) {
        reverseImgTwinkleTime = 0;
        reverseImgTwinkleStartTime = 0;
        imgReverse->SetEnabled(false);
        return;
    }
    auto half = [&] { return 0.5f - 0.05f * float(reverseImgTwinkleTime); };
    if (float end = reverseImgTwinkleStartTime + 2 * half(); reverseTime > end) {
        reverseImgTwinkleStartTime = end;
        reverseImgTwinkleTime = std::min(reverseImgTwinkleTime + 1, 8);
    }
    imgReverse->SetEnabled(reverseTime <= reverseImgTwinkleStartTime + half());
}

/// Right-hand curves show the left-hand pictures mirrored.
void SingleRaceView::ShowCurveGuide(int idx, bool isRight) {
    Ref<Image> shown = imgCurveIndicatorLeft, other = imgCurveIndicatorRight;
    if (isRight) std::swap(shown, other);
    int picture = isRight ? idx - WaypointGizmos::leftSwichNum : idx;
    if (!shown || picture < 0 || picture >= int(imgCurves.size()) || !imgCurves[picture]) return;
    shown->SetSprite(imgCurves[picture]);
    PlayShowGuideAni(*shown, isRight);
    if (other && other->IsEnabled()) PlayHideGuideAni(*other);
}

void SingleRaceView::HideCurveGuide() {
    for (const Ref<Image>& guide : {imgCurveIndicatorLeft, imgCurveIndicatorRight})
        if (guide && guide->IsEnabled() && !Tweens::IsTweening(*guide)) PlayHideGuideAni(*guide);
}

void SingleRaceView::PlayShowGuideAni(Image& img, bool isRight) {
    float frame = Time::FrameTime();
    auto size = [&](float scale) { return Vector3{isRight ? -scale : scale, scale, scale}; };
    Tweens::Kill(img);
    img.SetAlpha(0);
    img.SetEnabled(true);
    img.Place().SetLocalScale(size(1));
    Tweens::Sequence()
        ->Append(Tweens::Fade(img, 0.6f, 4 * frame))
        ->Insert(0, Tweens::Scale(img.Place(), size(1.1f), 6 * frame))
        ->Append(Tweens::Fade(img, 1, 4 * frame))
        ->Insert(4 * frame, Tweens::Scale(img.Place(), size(1), 6 * frame));
}

void SingleRaceView::PlayHideGuideAni(Image& img) {
    Tweens::Kill(img);
    Tweens::Fade(img, 0, 5 * Time::FrameTime())->OnComplete([image = Ref<Image>(&img)] {
        if (image) image->SetEnabled(false);
    });
}

// --- what the player's settings choose ------------------------------------------------------------------------------

void SingleRaceView::ControlMiniMap() {
    if (!imgMiniMap || !imgMiniMap->Place().Parent()) return;
    imgMiniMap->Place().Parent()->Owner().SetActive(Preferences::GetInt("DEFAULT_MINIMAP") == 0);
}

void SingleRaceView::ControlCurveIndicator() {
    showCurveIndicator = Preferences::GetInt("DEFAULT_MAPINDICATE") == 0;
    if (showCurveIndicator) return;
    for (const Ref<Image>& guide : {imgCurveIndicatorLeft, imgCurveIndicatorRight})  // or the last one stays for good
        if (guide && guide->IsEnabled()) PlayHideGuideAni(*guide);
}

void SingleRaceView::ChangeLeftAndRightPosition() {
    if (Preferences::GetInt("DEFAULT_MAPLOCAL") != 0) ChangeSpecialPosition();
}

namespace {
/// Anchors a widget to its own corners, so that it stretches with its parent.
void AnchorToCorners(RectTransform& rect, Vector2 lowerLeft, Vector2 size, Vector2 parentSize) {
    if (parentSize.x <= 0 || parentSize.y <= 0) return;
    rect.SetAnchorMin({lowerLeft.x / parentSize.x, lowerLeft.y / parentSize.y});
    rect.SetAnchorMax({(lowerLeft.x + size.x) / parentSize.x, (lowerLeft.y + size.y) / parentSize.y});
    rect.SetOffsetMin({});
    rect.SetOffsetMax({});
}

/// To the same place on the other side of its parent.
void PositionSymmetry(const Ref<SceneObject>& widget) {
    if (!widget || !widget->Place().IsRect() || !widget->Place().Parent() || !widget->Place().Parent()->IsRect())
        return;
    RectTransform& rect = widget->Rect();
    Rect parent = static_cast<RectTransform&>(*rect.Parent()).LocalRect();
    Vector2 size = rect.Size();
    float left = rect.LocalPosition().x - parent.x - size.x * rect.Pivot().x;
    float bottom = rect.LocalPosition().y - parent.y - size.y * rect.Pivot().y;
    AnchorToCorners(rect, {parent.width - left - size.x, bottom}, size, {parent.width, parent.height});
}
}  // namespace

void SingleRaceView::ChangeSpecialPosition() {
    if (imgMiniMap && imgMiniMap->Place().Parent()) PositionSymmetry(&imgMiniMap->Place().Parent()->Owner());
    for (const Ref<SceneObject>& widget : {taskManager, Find(Owner(), "ResetCarBtn"), rankedMatch, LapGameObject})
        PositionSymmetry(widget);
}
