// The indicator of expected operations: icons slide towards the car's mark as the car drives on. Steering runs in the
// upper lane, brake and nitro in the lower one. An icon lights up when the right control is pressed in time, else it
// turns grey; a held one trails a bar and must be held until its end passes the mark.
#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/base/Text.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Time.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "game/cars/BaseCar.h"
#include "game/cars/LocalCarDrive.h"
#include "game/core/AudioCommon.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SingleRaceView.h"
#include "game/hud/SingleRaceViewParts.h"
#include "game/race/RaceBase.h"
#include "game/track/LevelManager.h"

using AudioSounds::AudioCommon;
using hud::Find;
using hud::Show;

namespace {
enum DashPicture { dashGrey, dashLit, dashNormal };
enum OperationSound { soundHit, soundHeld, soundMissed };

float HalfWidth(const Ref<RectTransform>& rect) { return rect ? rect->Size().x / 2 : 0; }

void SetPicture(const Ref<RectTransform>& image, const std::vector<std::shared_ptr<Sprite>>& pictures, int index) {
    Ref<Image> shown = image ? image->Owner().GetComponent<Image>() : nullptr;
    if (shown && index >= 0 && index < int(pictures.size()) && pictures[index]) shown->SetSprite(pictures[index]);
}
}  // namespace

/// Its own state, and what the view's template sets of it.
struct SingleRaceView::Indicator {
    explicit Indicator(SingleRaceView& view) : view(view) {}

    void InitOperateIndicate();
    void FillIndicator();
    void SetOperateIndicateVisible(bool show);
    void ResetOperateIndicate();
    void HideOperateIndicateBar();
    void HideOperateEffects();
    void UpdateOperateIndicateBar();
    void SpeakOperation(OperateIconInfo& info) const;
    bool TestOperation(OperateIconInfo& info);
    void UpdateOperateIndicateBtn(const std::shared_ptr<OperateIconInfo>& shared);
    void ResetOperateIconState(const std::shared_ptr<OperateIconInfo>& shared);
    Ref<RectTransform> TakeImage(const OperateIconInfo& info, const Ref<RectTransform>& original,
                                 std::vector<Ref<RectTransform>>& pool);
    static void Recycle(Ref<RectTransform>& image, std::vector<Ref<RectTransform>>& pool);
    bool CheckOperateBtnClicked(OperateBtnType button) const;
    bool CheckOperateBtnReleased(OperateBtnType button) const;
    void ChangeOperateIconState(OperateIconInfo& info, bool isActive);
    void StopOperateEffPerform(OperateIconInfo& info);
    void SetOperateSoundPlay(int type) const;

    SingleRaceView& view;

    // authored
    std::vector<std::shared_ptr<Sprite>> imgOperateContinues;  ///< grey, lit, normal
    std::vector<std::shared_ptr<Sprite>> imgOperateIcons;      ///< by control
    std::vector<std::string> SoundEventSingleRaceOperate;      ///< hit, held, missed
    std::vector<std::string> SoundEventOperateVoice;
    Ref<SceneObject> effOperateIndicateDotTop, effOperateIndicateDotBottom;
    Ref<SceneObject> effOperateIndicateDashTop, effOperateIndicateDashBottom;
    int uiLengthDist = 50;     ///< m of road between the bar's left end and the car's mark
    float offsetDist = 2.5f;   ///< m by which a press may be early or late
    float playVoiceDist = 20;  ///< m before an operation at which it is spoken

    Ref<RectTransform> operateIndicateBar;
    Ref<RectTransform> imgTopBar, imgBottomBar, imgSelfPos, iconOperate, imgContinue;
    Ref<SceneObject> maskTopBar, maskBottomBar;
    Ref<Animator> operateAnimator;
    double lastUse = -1;                                                          ///< s of game time
    bool isInUse = false;                                                         ///< it has something to show
    float imgSelfPosX = 0;                                                        ///< of the car's mark on the bar
    float barScale = 0;                                                           ///< bar units per m
    std::vector<std::shared_ptr<OperateIconInfo>> updateOperateIndicateRectList;  ///< all of the level
    std::vector<std::shared_ptr<OperateIconInfo>> operateIndicateIconInfoList;    ///< coming up or being played
    std::vector<Ref<RectTransform>> operateDotImageStack, operateDashImageStack;  ///< free images
};

void SingleRaceView::DescribeIndicator(ClassDescription<SingleRaceView>& about) {
#define FIELD(name) PartField(about, #name, &SingleRaceView::indicator, &Indicator::name)
    FIELD(imgOperateContinues), FIELD(imgOperateIcons), FIELD(SoundEventSingleRaceOperate);
    FIELD(SoundEventOperateVoice), FIELD(effOperateIndicateDotTop), FIELD(effOperateIndicateDotBottom);
    FIELD(effOperateIndicateDashTop), FIELD(effOperateIndicateDashBottom);
    FIELD(uiLengthDist), FIELD(offsetDist), FIELD(playVoiceDist);
#undef FIELD
}

void SingleRaceView::MakeIndicator() { indicator = std::make_shared<Indicator>(*this); }
void SingleRaceView::SetOperateIndicateVisible(bool show) { indicator->SetOperateIndicateVisible(show); }
void SingleRaceView::InitOperateIndicate() { indicator->InitOperateIndicate(); }
void SingleRaceView::ResetOperateIndicate() { indicator->ResetOperateIndicate(); }
void SingleRaceView::UpdateOperateIndicate() {
    if (indicator->operateIndicateBar && showOperateIndicateBar) indicator->UpdateOperateIndicateBar();
    bool isCovered = (race && race->isStartCountDown) || (showOperateIndicateBar && indicator->isInUse);
    if (rearviewMirrorEnable) ShowMirror(!isCovered);  // all three stand in the same place
}

// --- set-up ---------------------------------------------------------------------------------------------------------

void SingleRaceView::Indicator::InitOperateIndicate() {
    Ref<SceneObject> bar = Find(view.Owner(), "OperationIndicateBar");
    if (!bar) return;
    operateIndicateBar = &bar->Rect();
    operateAnimator = bar->GetComponent<Animator>();
    auto rect = [&](const char* name) -> Ref<RectTransform> {
        Ref<SceneObject> found = Find(*bar, name);
        return found ? &found->Rect() : nullptr;
    };
    imgSelfPos = rect("ImgSelfPos");
    imgTopBar = rect("ImgTopBar");
    imgBottomBar = rect("ImgBottomBar");
    iconOperate = rect("IconOperate");
    imgContinue = rect("ImgContinue");
    maskTopBar = Find(*bar, "MaskTopBar");
    maskBottomBar = Find(*bar, "MaskBottomBar");
    Show(iconOperate, false), Show(imgContinue, false);
    Show(maskTopBar, false), Show(maskBottomBar, false);
    HideOperateEffects();
    if (view.showOperateIndicateBar) FillIndicator();
    bar->SetActive(false);
}

void SingleRaceView::Indicator::FillIndicator() {
    const std::vector<OperateData>* operations =
        view.race && view.race->LevelMgr() ? view.race->LevelMgr()->Operates() : nullptr;
    bool hasParts = imgSelfPos && imgTopBar && imgBottomBar && iconOperate;
    if (!operations || !hasParts || !view.LocalLaps() || view.LocalLaps()->TotalLength() <= 0) {
        view.showOperateIndicateBar = false;
        return;
    }
    imgSelfPosX = imgSelfPos->AnchorMax().x * operateIndicateBar->Size().x - HalfWidth(imgSelfPos);
    barScale = imgSelfPosX / float(std::max(uiLengthDist, 1));
    operateIndicateIconInfoList.clear();
    updateOperateIndicateRectList.clear();
    for (size_t i = 0; i < operations->size(); ++i) {
        const OperateData& operation = (*operations)[i];
        if (operation.opBtn == OperateBtnType::Null) continue;
        auto info = std::make_shared<OperateIconInfo>();
        info->id = int(i);
        info->btnType = operation.opBtn;
        info->vType = operation.voice;
        info->appearDist = operation.appearDist;
        if (operation.op == OperateType::Dash) info->continueWidth = operation.continueDist * barScale;
        info->pos = {imgSelfPosX - operation.appearDist * barScale, imgTopBar->Size().y / 2, 0};
        updateOperateIndicateRectList.push_back(std::move(info));
    }
}

// --- showing and hiding ---------------------------------------------------------------------------------------------

void SingleRaceView::Indicator::SetOperateIndicateVisible(bool show) {
    const auto* status = view.Status();
    if (!operateIndicateBar || (show && status && status->isReverse) ||
        operateIndicateBar->Owner().IsActiveSelf() == show)
        return;
    Show(operateIndicateBar, show && view.showOperateIndicateBar);
    HideOperateEffects();
}

void SingleRaceView::Indicator::HideOperateEffects() {
    for (auto& effect : {effOperateIndicateDotTop, effOperateIndicateDotBottom, effOperateIndicateDashTop,
                         effOperateIndicateDashBottom})
        Show(effect, false);
}

void SingleRaceView::Indicator::ResetOperateIndicate() {
    HideOperateIndicateBar();
    for (auto& info : updateOperateIndicateRectList) {
        Recycle(info->trans, operateDotImageStack);
        Recycle(info->continueTrans, operateDashImageStack);
    }
}

void SingleRaceView::Indicator::HideOperateIndicateBar() {
    operateIndicateIconInfoList.clear();
    Show(operateIndicateBar, false);
    HideOperateEffects();
}

// --- each frame -----------------------------------------------------------------------------------------------------

void SingleRaceView::Indicator::UpdateOperateIndicateBar() {
    // A copy: operations leave the list while it is tested.
    for (auto& info : std::vector(operateIndicateIconInfoList)) {
        SpeakOperation(*info);
        if (!TestOperation(*info)) continue;
        StopOperateEffPerform(*info);
        std::erase(operateIndicateIconInfoList, info);
    }
    if (!view.localCarScript) return;
    for (auto& info : updateOperateIndicateRectList) UpdateOperateIndicateBtn(info);
    bool hasIcon = std::any_of(updateOperateIndicateRectList.begin(), updateOperateIndicateRectList.end(),
                               [](auto& info) { return bool(info->trans); });
    if (hasIcon) lastUse = Time::GameTime();
    bool isWanted = Time::GameTime() - lastUse < 1;  // s; it doesn't blink between two icons
    isInUse = isWanted && operateIndicateBar->Owner().IsActive() && !view.race->isStartCountDown;
    operateIndicateBar->Owner().GetOrAddComponent<CanvasGroup>().SetAlpha(isInUse ? 1 : 0);
}

void SingleRaceView::Indicator::SpeakOperation(OperateIconInfo& info) const {
    int voice = int(info.vType) - 1;
    if (!operateIndicateBar->Owner().IsActiveSelf() || info.hasPlayedSound || voice < 0 ||
        voice >= int(SoundEventOperateVoice.size()))
        return;
    if (imgSelfPosX - info.pos.x > playVoiceDist * barScale) return;
    info.hasPlayedSound = true;
    if (AudioCommon::IsValidEvent(SoundEventOperateVoice[voice]))
        Audio::PlayOnceAt(SoundEventOperateVoice[voice], view.Place().Position(), AudioCommon::SoundVolume());
}

/// True when the operation is over.
bool SingleRaceView::Indicator::TestOperation(OperateIconInfo& info) {
    float x = info.pos.x, half = HalfWidth(iconOperate), early = offsetDist * barScale;
    bool isInWindow = x - half - early <= imgSelfPosX && imgSelfPosX <= x + half + early;
    bool isHeld = info.IsDash() && info.state == eOperateIconState::HighLight;
    auto end = [&](bool isMissed) {
        if (isMissed) ChangeOperateIconState(info, false);
        return true;
    };
    if (isInWindow) {
        if (info.state == eOperateIconState::Normal && CheckOperateBtnClicked(info.btnType)) {
            ChangeOperateIconState(info, true);
            return !info.IsDash();
        }
        return isHeld && CheckOperateBtnReleased(info.btnType) && end(true);
    }
    bool hasPassed = imgSelfPosX < std::min(x - half + early, operateIndicateBar->Size().x);
    if (!hasPassed) return false;
    if (info.state == eOperateIconState::Normal) return end(true);
    if (!info.IsDash()) return false;
    float dashEnd = info.ContinueTransPosX() - info.continueWidth / 2;
    if (imgSelfPosX < dashEnd) return true;
    if (!CheckOperateBtnReleased(info.btnType)) return false;
    return end(std::fabs(imgSelfPosX - dashEnd) > early);
}

void SingleRaceView::Indicator::UpdateOperateIndicateBtn(const std::shared_ptr<OperateIconInfo>& shared) {
    OperateIconInfo& info = *shared;
    float driven = view.LocalLaps() ? view.LocalLaps()->matchStatus.curDrivingDist : 0;
    float half = HalfWidth(iconOperate), length = operateIndicateBar->Size().x;
    float x = info.pos.x = imgSelfPosX - (info.appearDist - driven) * barScale - half;
    bool isOnBar = x >= -half &&
                   (info.IsDash() ? info.ContinueTransPosX() <= length + info.continueWidth / 2 : x <= length + half);
    if (!isOnBar) {
        if (!info.trans && !info.continueTrans) return;
        Recycle(info.continueTrans, operateDashImageStack);
        Recycle(info.trans, operateDotImageStack);
        std::erase(operateIndicateIconInfoList, shared);
        return;
    }
    if (info.IsDash() && !info.continueTrans) {
        info.continueTrans = TakeImage(info, imgContinue, operateDashImageStack);
        if (info.continueTrans)
            info.continueTrans->SetSizeDelta({info.continueWidth, info.continueTrans->SizeDelta().y});
        SetPicture(info.continueTrans, imgOperateContinues, dashNormal);
    }
    if (!info.trans) {
        info.trans = TakeImage(info, iconOperate, operateDotImageStack);
        SetPicture(info.trans, imgOperateIcons, int(info.btnType) - 1);
        info.state = eOperateIconState::Null;
    }
    info.pos.y = imgTopBar->Size().y / 2;
    if (info.trans) info.trans->SetAnchoredPosition({x, info.pos.y});
    if (info.continueTrans) info.continueTrans->SetAnchoredPosition({info.ContinueTransPosX(), info.pos.y});
    if (x < imgSelfPosX - half - offsetDist * barScale) ResetOperateIconState(shared);
}

/// Comes up, for the first time or again after the car was set back.
void SingleRaceView::Indicator::ResetOperateIconState(const std::shared_ptr<OperateIconInfo>& shared) {
    auto& list = operateIndicateIconInfoList;
    if (std::find(list.begin(), list.end(), shared) != list.end()) return;
    OperateIconInfo& info = *shared;
    info.state = eOperateIconState::Normal;
    info.hasPlayedSound = false;
    list.push_back(shared);
    RectTransform* lane = (info.IsTop() ? imgTopBar : imgBottomBar).Get();
    if (info.continueTrans) info.continueTrans->SetParentKeepLocal(lane);
    if (info.trans) info.trans->SetParentKeepLocal(lane);
    SetPicture(info.continueTrans, imgOperateContinues, dashNormal);
}

// --- images, reused -------------------------------------------------------------------------------------------------

Ref<RectTransform> SingleRaceView::Indicator::TakeImage(const OperateIconInfo& info, const Ref<RectTransform>& original,
                                                        std::vector<Ref<RectTransform>>& pool) {
    if (!original) return nullptr;
    Ref<RectTransform> image;
    while (!pool.empty() && !image) {
        image = pool.back();
        pool.pop_back();
    }
    if (!image) image = &SceneObject::Instantiate(original->Owner())->Rect();
    image->SetParentKeepLocal((info.IsTop() ? imgTopBar : imgBottomBar).Get());
    image->SetLocalScale({1, 1, 1});
    image->SetAnchorMin({});
    image->SetAnchorMax({});
    image->Owner().SetName(ToText(info.id));
    image->Owner().SetActive(true);
    return image;
}

void SingleRaceView::Indicator::Recycle(Ref<RectTransform>& image, std::vector<Ref<RectTransform>>& pool) {
    if (image) {
        Show(image, false);
        pool.push_back(image);
    }
    image = nullptr;
}

// --- what the player does -------------------------------------------------------------------------------------------

namespace {
bool IsHeldBy(const LocalCarDrive& drive, OperateBtnType button) {
    switch (button) {
        case OperateBtnType::LeftSteer: return drive.hasLeft;
        case OperateBtnType::RightSteer: return drive.hasRight;
        case OperateBtnType::Brake: return drive.hasBrake || drive.hasHandBrake;
        case OperateBtnType::Nitro: return drive.hasNitro;
        case OperateBtnType::Null: return false;
    }
    return false;
}
}  // namespace

bool SingleRaceView::Indicator::CheckOperateBtnClicked(OperateBtnType button) const {
    LocalCarDrive* drive = view.LocalDrive();
    return drive && IsHeldBy(*drive, button);
}

bool SingleRaceView::Indicator::CheckOperateBtnReleased(OperateBtnType button) const {
    LocalCarDrive* drive = view.LocalDrive();
    return drive && button != OperateBtnType::Null && !IsHeldBy(*drive, button);
}

void SingleRaceView::Indicator::ChangeOperateIconState(OperateIconInfo& info, bool isActive) {
    const Ref<SceneObject>& holdEffect = info.IsTop() ? effOperateIndicateDashTop : effOperateIndicateDashBottom;
    info.state = isActive ? eOperateIconState::HighLight : eOperateIconState::Grey;
    if (!isActive) {
        SetOperateSoundPlay(soundMissed);
        SetPicture(info.continueTrans, imgOperateContinues, dashGrey);
        if (info.IsDash()) Show(holdEffect, false);
        return;
    }
    if (const Ref<SceneObject>& mask = info.IsTop() ? maskTopBar : maskBottomBar) {
        Show(mask, true);
        if (info.trans) info.trans->SetParentKeepLocal(&mask->Place());
        if (info.trans && !info.IsTop()) info.trans->MoveToFirst();
        if (info.continueTrans) {
            info.continueTrans->SetParentKeepLocal(&mask->Place());
            info.continueTrans->MoveToFirst();
        }
    }
    if (info.IsDash()) {
        SetPicture(info.continueTrans, imgOperateContinues, dashLit);
        SetOperateSoundPlay(soundHeld);
        Show(holdEffect, true);
        return;
    }
    SetOperateSoundPlay(soundHit);
    if (!info.IsTop() && operateAnimator) operateAnimator->Play("FX_OperationIndicateBar2");
    hud::ShowAgain(info.IsTop() ? effOperateIndicateDotTop : effOperateIndicateDotBottom);
}

void SingleRaceView::Indicator::StopOperateEffPerform(OperateIconInfo& info) {
    if (!info.IsDash()) return;
    if (info.state == eOperateIconState::HighLight) SetOperateSoundPlay(soundHit);
    Show(info.IsTop() ? effOperateIndicateDashTop : effOperateIndicateDashBottom, false);
}

void SingleRaceView::Indicator::SetOperateSoundPlay(int type) const {
    if (type >= int(SoundEventSingleRaceOperate.size()) ||
        !AudioCommon::IsValidEvent(SoundEventSingleRaceOperate[type]))
        return;
    Audio::PlayOnceAt(SoundEventSingleRaceOperate[type], view.Place().Position(), AudioCommon::SoundVolume());
}
