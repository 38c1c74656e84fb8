// The enumerations and small records of the race view.
#pragma once

#include <array>
#include <string>

#include "game/core/Game.h"
#include "game/track/OperateData.h"

namespace engine {
class Animator;
class RectTransform;
}  // namespace engine
class BaseCar;

/// Which panel of driving buttons is shown.
enum class InputPanelType {
    eType1,  ///< steering left, brake and nitro on both sides
    eType2,  ///< no buttons but steering: swipes give nitro and the hand brake
    eType3,  ///< steering left, brake and nitro right
};
enum class SettingPanelType { eDebug, eInput };

/// A point of the table that makes shown speeds out of real ones.
struct SpeedMapPair {
    static void Describe(ClassDescription<SpeedMapPair>& about);
    float realSpeed = 0;    ///< km/h
    float scaleFactor = 1;  ///< shown km/h per real km/h, from the point before up to this one
    float scaleSpeed = 0;   ///< shown at realSpeed; computed
};

/// An animator that may be missing or switched off.
struct AnimatorEX {
    void PlayAnimatorState(float normalizedTime, int layerIndex = 0) const;  ///< the current state, from there
    Ref<Animator> animator;
};

/// The nitro buttons and effects of one panel, left and right. They follow the level at which the car ejects.
class NitrogenBtn {
public:
    void InitNitrogenBtn(SceneObject* panel);
    void ChangeNitrogenLevel(BaseCar* car, bool isAccerSteering);
    void SetEnoughNitroEffect(bool enabled, int nitroLevel);

private:
    static constexpr int MAX_NITROGEN_LEVEL = 3;
    using Objects = std::array<Ref<SceneObject>, MAX_NITROGEN_LEVEL>;
    struct Side {
        Objects btns, effects, effectsEnoughNitro2;
    };
    static void InitSide(Side& side, SceneObject& panel, const std::string& name);
    void SetBtnActive(int nitrogenLevel, bool enabled, bool isAccerSteering);

    Side left, right;
    int lastNitrogenLevel = -2;    ///< shown; -1 is no ejection
    bool isAccerSteering = false;  ///< shown
};

enum class eOperateIconState { Null, Grey, HighLight, Normal };

/// An expected operation on its way along the indicator bar.
struct OperateIconInfo {
    bool IsDash() const { return continueWidth != 0; }
    bool IsTop() const { return btnType == OperateBtnType::LeftSteer || btnType == OperateBtnType::RightSteer; }
    float ContinueTransPosX() const { return pos.x - continueWidth / 2; }

    int id = 0;
    Vector3 pos;                              ///< on the bar
    Ref<RectTransform> trans, continueTrans;  ///< its images while it is on the bar
    float continueWidth = 0;                  ///< bar units; 0 for a tap
    OperateBtnType btnType = OperateBtnType::Null;
    VoiceType vType = VoiceType::Null;
    eOperateIconState state = eOperateIconState::Null;
    float appearDist = 0;  ///< m from the start
    bool hasPlayedSound = false;
};
