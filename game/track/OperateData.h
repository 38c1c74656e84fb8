// An operation that a level expects of the player at a place along the track.
#pragma once

#include "game/core/Game.h"

enum class OperateBtnType { Null, LeftSteer, RightSteer, Brake, Nitro };
enum class OperateType { Dot, Dash };  ///< press once, or hold
enum class VoiceType { Null, Left, Right, LeftBrake, RightBrake, Nitro };

struct OperateData {
    static void Describe(ClassDescription<OperateData>& about);

    float appearDist = 0;  ///< m along the track
    OperateBtnType opBtn = OperateBtnType::Null;
    OperateType op = OperateType::Dot;
    VoiceType voice = VoiceType::Null;
    float continueDist = 0;  ///< m for which a held one goes on
};
