#include "game/cars/SkillBuff.h"

#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/tables/TableRows.h"

SkillBuff::SkillBuff(BaseCar& car, const skillBuffData& row, float time, float delayTime)
    : data(&row),
      self(&car),
      grownTime(time),
      curTime(time),
      delayTime(delayTime),
      staticTotalTime(time),
      curValue(float(row.m_buffValue)) {}

int SkillBuff::Id() const { return data->m_id; }
SkillBuff::Type SkillBuff::type() const { return Type(data->m_buffType); }
SkillBuff::ValueType SkillBuff::valueType() const { return ValueType(data->m_buffValueType); }
SkillBuff::ValueChangeType SkillBuff::valueChangeType() const { return ValueChangeType(data->m_buffValueChangeType); }
float SkillBuff::value() const { return float(data->m_buffValue); }
bool SkillBuff::isClear() const { return StateType(data->m_buffStateType) == StateType::Clear; }
bool SkillBuff::isShield() const { return StateType(data->m_buffStateType) == StateType::Shield; }

void SkillBuff::DoUpdate() {
    switch (state) {
        case State::Null: state = State::Attache; break;
        case State::Attache:
            if (delayTime > 0) delayTime -= Time::FrameTime();
            else Effect();
            break;
        case State::Effect:
            if (curTime <= 0) {
                Done();
                break;
            }
            curTime -= Time::FrameTime();
            if (valueChangeType() > ValueChangeType::Transient) Update();
            break;
        case State::Done: break;
    }
}

void SkillBuff::Effect() {
    state = State::Effect;
    bool isTransient = valueChangeType() == ValueChangeType::Transient;
    if (!isTransient && valueChangeType() != ValueChangeType::Constant) return;
    // A constant buff spreads its value over its time: this is the share of one frame.
    curValue = isTransient ? value() : staticTotalTime > 0 ? Time::FrameTime() * value() / staticTotalTime : 0;
    if (type() == Type::PercentValue) curValue /= 100;
    if (valueType() == ValueType::Speed) self->AddSpeed();
    else if (valueType() == ValueType::SpeedMax) self->AddMaxSpeed(curValue);
    else Update();
}

void SkillBuff::Update() {
    if (valueType() == ValueType::Speed) self->UpdateAddSpeedValue(staticTotalTime, value());
    else if (valueType() == ValueType::NitroValue) self->AddNitro(curValue / 100);
}

void SkillBuff::Done() {
    state = State::Done;
    if (valueType() == ValueType::SpeedMax) self->StopAddMaxSpeed();
    if (valueType() == ValueType::Speed) self->StopAddSpeed();
}
