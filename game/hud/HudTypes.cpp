/*
 * Switches the nitro buttons and their effects as the car's nitrogen level changes, beside small
 * helpers for the speed table and for animators. InitNitrogenBtn must come first: it finds the
 * objects of both sides by name and hides them. ChangeNitrogenLevel then hides what belonged to
 * the old level and shows the new; SetEnoughNitroEffect adds a further effect, which the next
 * change hides again. Objects that the panel lacks are passed over.
 */
#include "game/hud/HudTypes.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameConfig.h"
#include "game/hud/HudObjects.h"
#include "game/physics/CarDataDefine.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "game/race/RaceMode.h"

void SpeedMapPair::Describe(ClassDescription<SpeedMapPair>& about) {
    about.Field("realSpeed", &SpeedMapPair::realSpeed);
    about.Field("scaleFactor", &SpeedMapPair::scaleFactor);
}

void AnimatorEX::PlayAnimatorState(float normalizedTime, int layerIndex) const {
    if (animator && animator->IsRunning()) animator->Restart(layerIndex, normalizedTime);
}

// --- nitro buttons --------------------------------------------------------------------------------------------------

void NitrogenBtn::InitNitrogenBtn(SceneObject* panel) {
    // Cleared before the null check, so that without a panel no objects of an earlier one stay in
    // use.
    left = right = {};
    if (!panel) return;
    InitSide(left, *panel, "Left");
    InitSide(right, *panel, "Right");
}

/// Finds and hides an object; it lies where the side's first button lies.
static Ref<SceneObject> Take(const SceneObject& panel, const std::string& name, const RectTransform* first) {
    Ref<SceneObject> found = hud::Find(panel, name);
    if (!found) return found;
    found->SetActive(false);
    if (first) {
        found->Rect().SetAnchorMin(first->AnchorMin());
        found->Rect().SetAnchorMax(first->AnchorMax());
        found->Rect().SetAnchoredPosition(first->AnchoredPosition());
    }
    return found;
}

void NitrogenBtn::InitSide(Side& side, SceneObject& panel, const std::string& name) {
    // Null until a button is found: that one keeps its own place, and the side's later objects are
    // moved onto it. If button 1 is missing, button 2 sets the place.
    const RectTransform* first = nullptr;
    for (int i = 0; i < MAX_NITROGEN_LEVEL; ++i) {
        std::string number = std::to_string(i + 1);
        side.btns[i] = Take(panel, name + "NitrogenBtn" + number, first);
        if (!first && side.btns[i]) first = &side.btns[i]->Rect();
        side.effects[i] = Take(panel, "FX_" + name + "Nitrogen" + number, first);
        side.effectsEnoughNitro2[i] = Take(panel, "FX_" + name + "EnoughNitro" + number, first);
    }
}

void NitrogenBtn::ChangeNitrogenLevel(BaseCar* car, bool isAccer) {
    int level = -1;
    if (car && GameConfig::Instance()->useForceForCalculate && car->CarPhxBehaviour) {
        CarPhysicSystem& physics = car->CarPhxBehaviour->CarPhysicSys();
        level = physics.IsNitrogen1() ? 1 : physics.IsNitrogen2() ? 2 : 0;
    } else if (car) {
        level = car->GetCarStageData().carEjectingNitroLevel;
    }
    if (level == lastNitrogenLevel && isAccer == isAccerSteering) return;
    // Hiding comes first because levels share buttons: levels 0 and 1 both use button index 1,
    // which the reverse order would leave hidden.
    SetBtnActive(lastNitrogenLevel, false, isAccer);
    SetBtnActive(level, true, isAccer);
    lastNitrogenLevel = level;
    isAccerSteering = isAccer;
}

void NitrogenBtn::SetBtnActive(int nitrogenLevel, bool enabled, bool isAccer) {
    bool isNewbieRace = RaceMode::instance()->CurRaceType == RaceType::eNoobGuideRace;
    // Level -1 gives index 0; level 1 gives index 2, so button index 1 with effect index 2. The
    // newbie race stays at index 0 whatever the level.
    int index = isNewbieRace ? 0 : std::max(nitrogenLevel + 1, 0);
    int button = std::min(index, 1), effect = std::min(index, 2);
    hud::Show(left.btns[button], enabled && !isAccer);
    hud::Show(left.effects[effect], enabled && !isAccer);
    hud::Show(right.btns[button], enabled);
    hud::Show(right.effects[effect], enabled);
    for (Side* side : {&left, &right})
        for (auto& enough : side->effectsEnoughNitro2) hud::Show(enough, false);
}

void NitrogenBtn::SetEnoughNitroEffect(bool enabled, int nitroLevel) {
    int index = std::clamp(nitroLevel, 0, MAX_NITROGEN_LEVEL - 1);
    // The left side goes by the steering flag that the last ChangeNitrogenLevel kept.
    hud::Show(left.effectsEnoughNitro2[index], enabled && !isAccerSteering);
    hud::Show(right.effectsEnoughNitro2[index], enabled);
}
