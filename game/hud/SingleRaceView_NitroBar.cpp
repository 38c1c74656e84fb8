// The nitro bar: how full the bottle is, which levels it allows, and effects that ride on its end.
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/render/Material.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameConfig.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SingleRaceView.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "game/render/EffectSettingModule.h"
#include "game/services/HardwareInfo.h"

using hud::Find;
using hud::Show;

// --- reading the bottle ---------------------------------------------------------------------------------------------

SingleRaceView::NitroReading SingleRaceView::ReadNitro() const {
    NitroReading nitro;
    if (!carDynac) return nitro;
    if (GameConfig::Instance()->useForceForCalculate && localCarScript && localCarScript->CarPhxBehaviour) {
        CarPhysicBehaviour& model = *localCarScript->CarPhxBehaviour;
        const CarNitrogenCfg& tuning = model.NitrogenCfg();
        nitro.remain = model.CarDataState().nitroVolumeRemain;
        nitro.volume = tuning.volumeSize;
        nitro.threshold = tuning.firstLvTriggerSize;
        nitro.hasFirst = nitro.remain > tuning.firstLvTriggerSize;
        nitro.hasSecond = nitro.remain > tuning.secondLvTriggerSize;
        nitro.isFirstLevel = model.CarPhysicSys().IsNitrogen1();
        nitro.isSecondLevel = model.CarPhysicSys().IsNitrogen2();
        return nitro;
    }
    const CarNitro& tuning = carDynac->NitroData();
    nitro.remain = carDynac->CarNitroVolumeRemain();
    nitro.volume = tuning.nitroBottle.nitroVolumeSize;
    if (!tuning.nitroEjectLevels.empty()) nitro.threshold = tuning.nitroEjectLevels[0].minVulumeSizeOnTriggerEjection;
    nitro.hasFirst = IsEnoughMinNitroLevel(0);
    nitro.hasSecond = IsEnoughMinNitroLevel(1);
    nitro.isFirstLevel = carDynac->CarNitroEjectingLevel() == 0;
    nitro.isSecondLevel = carDynac->CarNitroEjectingLevel() > 0;
    return nitro;
}

bool SingleRaceView::IsEnoughMinNitroLevel(int idx) const {
    if (!carDynac || idx >= int(carDynac->NitroData().nitroEjectLevels.size())) return false;
    const CarNitro& tuning = carDynac->NitroData();
    bool isTooEarly =
        tuning.nitroLV2TriggerTimeThreshold > carDynac->DebugData().CommonCalcData.nitroLV1EjectTimeLength;
    if (idx == 1 && isTooEarly && !carDynac->CanTriggerNitroLV2InComboOpera()) return false;
    return tuning.nitroEjectLevels[idx].minVulumeSizeOnTriggerEjection <= carDynac->CarNitroVolumeRemain();
}

// --- set-up ---------------------------------------------------------------------------------------------------------

void SingleRaceView::ControlSecondNitrogen(bool) {
    sliderNitro = Find<Slider>(Owner(), "NitrogenProgressBar");
    Show(sliderNitro, true);
    Show(Find(Owner(), "NitrogenProgressBarLowBg"), !HardwareInfo::IsHighConfig());
    if (sliderNitro) InitNitrogenBar();
}

void SingleRaceView::InitNitrogenBar() {
    for (const Ref<SceneObject>& effect : {backEff1, backEff2, barEff1, barEff2}) Show(effect, false);
    SceneObject& bar = sliderNitro->Owner();
    if (Ref<SceneObject> root = Find(bar, "AnimationHandle")) {
        effAnimationRoot = &root->Rect();
        nitrogenLv2EffL = Find(*root, "FX_Handle1_erpen_xiaohao_zhongdian_01");
        nitrogenLv2EffR = Find(*root, "FX_Handle1_erpen_01");
    }
    auto useAnimator = [&](ANIMATOR_TYPE type, const Ref<SceneObject>& effect) {
        animatorSet[type].animator = effect ? effect->GetComponent<Animator>() : nullptr;
        Show(effect, false);
    };
    useAnimator(Nitrogen_Lv2_L, nitrogenLv2EffL);
    useAnimator(Nitrogen_Lv2_R, nitrogenLv2EffR);
    useAnimator(Nitrogen_Empty, backEff1);
    for (auto type : {Nitrogen_Lv2_L, Nitrogen_Lv2_R})  // their frames follow the fill
        if (animatorSet[type].animator) animatorSet[type].animator->SetSpeed(0);

    nitrogenBarImage = Find<Image>(bar, "NitrogenBar");
    if (nitrogenBarImage && !nitrogenBarSprite)  // later it may show the second level's
        nitrogenBarSprite = nitrogenBarImage->Sprite();
    nitrogenLevel0Material = nitrogenBarImage ? nitrogenBarImage->Material() : nullptr;
    if (auto second = Find<Image>(bar, "NitrogenBarLv2")) {
        nitrogenLv2BarSprite = second->Sprite();
        Show(second, false);
    }
    comboHuXiDeng = Find(bar, "fx_ui_huxideng");
    nitrogenFlowMaterial.clear();
    for (const Ref<SceneObject>& flow : {Find(bar, "FX_UI_wenli"), comboHuXiDeng}) {
        if (!flow) continue;
        for (auto& graphic : flow->GetComponentsInWholeTree<Graphic>())
            if (auto& material = graphic->Material(); material && material->HasProperty("_FillAmount"))
                nitrogenFlowMaterial.push_back(material);
    }
    Show(comboHuXiDeng, false);
    if (effAnimationRoot && nitrogenBarImage) {  // lies on the bar
        effAnimationRoot->SetAnchorMin({0, 0});
        effAnimationRoot->SetAnchorMax({1, 1});
        effAnimationRoot->SetOffsetMin(nitrogenBarImage->Rect().OffsetMin());
        effAnimationRoot->SetOffsetMax(nitrogenBarImage->Rect().OffsetMax());
    }
    Ref<Image> sign = m_minNitrogenSign ? m_minNitrogenSign->GetComponent<Image>() : nullptr;
    NitroReading nitro = ReadNitro();
    if (sign && sign->Material() && nitro.volume > 0)
        sign->Material()->SetFloat("_Point", nitro.threshold / nitro.volume);
}

// --- each frame -----------------------------------------------------------------------------------------------------

void SingleRaceView::SetNitrogenValue() {
    if (IsNewbieRace() || !sliderNitro || !carDynac) return;
    NitroReading nitro = ReadNitro();
    float fill = nitro.volume > 0 ? nitro.remain / nitro.volume : 0;
    bool isFull = nitro.isSecondLevel || nitro.remain >= nitro.threshold;
    if (nitrogenLevel0Material)
        nitrogenLevel0Material->SetFloat("_BlendPercent", isFull ? 1 : nitro.remain / nitro.threshold);
    ShowThreshold(nitro, fill);
    ShowSecondLevel(nitro.isFirstLevel && !nitro.isSecondLevel && nitro.hasSecond);
    sliderNitro->SetValue(fill);
    for (auto& material : nitrogenFlowMaterial) material->SetFloat("_FillAmount", fill);
    UpdateBarEffects(nitro, fill);
    Show(comboHuXiDeng, carDynac->DebugData().CommonCalcData.carComboOperaType != CarComboOperaType::eNone);
}

void SingleRaceView::ShowThreshold(const NitroReading& nitro, float fill) {
    bool isAbove = nitro.remain >= nitro.threshold, wasBelow = canNitrogenLevel0 == 0;
    canNitrogenLevel0 = isAbove;
    Show(m_minNitrogenSign, !isAbove);
    NitrogenBtn& buttons = nitrogenBtns[inputPanelType];
    Ref<SceneObject> burst = nitrogenMinValueNotice.empty() ? nullptr : nitrogenMinValueNotice[0];
    if (!isAbove) {
        SetEffActive(burst, false);
        buttons.SetEnoughNitroEffect(false, 0);
    } else if (wasBelow) {
        if (!nitro.isSecondLevel && HasBarEffects()) {
            RideBarEnd(burst, fill);
            hud::ShowAgain(burst);
        }
        if (!nitro.isFirstLevel && !nitro.isSecondLevel) buttons.SetEnoughNitroEffect(true, 0);
    }
}

void SingleRaceView::ShowSecondLevel(bool isReady) {
    if (hud::IsShown(nitrogenEnoughLevel2) == isReady) return;
    Show(nitrogenEnoughLevel2, isReady);
    nitrogenBtns[inputPanelType].SetEnoughNitroEffect(isReady, 1);
}

void SingleRaceView::UpdateBarEffects(const NitroReading& nitro, float fill) {
    SetEffActive(backEff2, fill >= 1);
    if (nitro.isSecondLevel) {
        animatorSet[Nitrogen_Lv2_L].PlayAnimatorState(fill);
        animatorSet[Nitrogen_Lv2_R].PlayAnimatorState(fill);
    } else if (nitro.isFirstLevel) {
        RideBarEnd(barEff2, fill);
    } else if (hud::IsShown(barEff1)) {
        RideBarEnd(barEff1, fill);
    }
}

bool SingleRaceView::HasBarEffects() {
    return EffectSettingModule::instance()->GetEffectState(GameInterfaceEffect::eSecondNitrogen);
}

void SingleRaceView::SetEffActive(const Ref<SceneObject>& effect, bool active) {
    if (HasBarEffects()) Show(effect, active);
}

/// Along a shallow V: a quarter of the bar's height above its middle at both ends, a quarter below at half fill.
void SingleRaceView::RideBarEnd(const Ref<SceneObject>& effect, float fill) const {
    if (!effect || !nitrogenBarImage || !HasBarEffects()) return;
    RectTransform& bar = nitrogenBarImage->Rect();
    Vector2 size = bar.Size(), low = bar.OffsetMin(), high = bar.OffsetMax();
    float height = size.y - low.y + high.y;
    effect->Rect().SetAnchoredPosition(
        {(fill - 0.5f) * size.x + (low.x + high.x) / 2, height * (std::fabs(0.5f - fill) - 0.25f)});
}

// --- what the car begins and ends -----------------------------------------------------------------------------------

void SingleRaceView::ChangeNitrogenBarMode(CarRunningEventType runningType) {
    using enum CarRunningEventType;
    auto show = [&](bool drift, bool eject) {
        SetEffActive(barEff1, drift);
        SetEffActive(barEff2, eject);
    };
    auto refresh = [&](const std::shared_ptr<Sprite>& sprite, bool isSecond) {
        if (nitrogenBarImage && sprite) nitrogenBarImage->SetSprite(sprite);
        SetEffActive(nitrogenLv2EffL, isSecond);
        SetEffActive(nitrogenLv2EffR, isSecond);
        nitrogenBtns[inputPanelType].ChangeNitrogenLevel(localCarScript.Get(), toggleEnableAccerSteering);
    };
    bool wasDrifting = m_lastCarEvent == eEnterDrifting;
    switch (runningType) {
        case eEnterDrifting: show(true, false); break;
        case eLeaveDrifting: SetEffActive(barEff1, false); break;
        case eEnterNitroEjecting:
            show(false, true);
            refresh(nitrogenBarSprite, false);
            break;
        case eEnterNitroEjectingLv2:
            show(false, false);
            refresh(nitrogenLv2BarSprite, true);
            break;
        case eLeaveNitroEjecting:
            show(false, false);
            refresh(nitrogenBarSprite, false);
            break;
        default: return;
    }
    m_lastCarEvent = runningType;
    if (runningType == eLeaveNitroEjecting && wasDrifting) ChangeNitrogenBarMode(eEnterDrifting);  // the drift goes on
}
