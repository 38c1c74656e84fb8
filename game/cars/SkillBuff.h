// A timed effect on one car: nitro gained, a push, a higher top speed, or a state.
#pragma once

#include "game/core/Game.h"

class BaseCar;
struct skillBuffData;

class SkillBuff {
public:
    enum class Type { Null, State, Value, PercentValue, Force };
    enum class ValueType { Null, NitroValue, NitroCollectSpeed, Speed, SpeedMax };
    enum class ValueChangeType { Null, Transient, Constant, Variable };
    enum class StateType { Null, Shield, Clear, ForbidMove, ForbidNitroCollect, ForbidUseNitro };
    enum class State { Null, Attache, Effect, Done };

    SkillBuff(BaseCar& car, const skillBuffData& row, float time, float delayTime);

    void DoUpdate();
    void Stop() { curTime = 0; }  ///< ends at its next update in effect
    void AddEffTime(float time) { curTime += time, grownTime += time; }

    int Id() const;
    Type type() const;
    ValueType valueType() const;
    ValueChangeType valueChangeType() const;
    float value() const;
    bool isClear() const;
    bool isShield() const;
    float totalTime() const { return staticTotalTime; }
    float pastTime() const { return grownTime - curTime; }
    bool IsDone() const { return state == State::Done; }

private:
    void Effect();
    void Update();
    void Done();

    const skillBuffData* data;
    Ref<BaseCar> self;
    float grownTime, curTime, delayTime, staticTotalTime;  ///< s
    float curValue;
    State state = State::Null;
};
