#include "game/hud/ButtonAnimation.h"

#include "engine/classes/Describe.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"

void ButtonAnimation::Describe(ClassDescription<ButtonAnimation>& about) {
    about.Field("m_deltaScaleX", &ButtonAnimation::m_deltaScaleX);
    about.Field("m_deltaScaleY", &ButtonAnimation::m_deltaScaleY);
    about.Field("m_duration", &ButtonAnimation::m_duration);
    about.Field("m_evtDown", &ButtonAnimation::m_evtDown);
    about.Field("m_evtUp", &ButtonAnimation::m_evtUp);
}

uint32_t ButtonAnimation::ReceivedEvents() const {
    return EventBit(PointerEventKind::PointerDown) | EventBit(PointerEventKind::PointerUp);
}

void ButtonAnimation::OnStart() { m_race = RaceMode::instance()->RaceController(); }

void ButtonAnimation::OnEnabled() {
    if (!m_isInit) m_oldScale = Place().LocalScale();
    m_isInit = true;
}

void ButtonAnimation::OnDisabled() { ScaleTo(m_oldScale); }

void ButtonAnimation::OnPointerDown(PointerData&) {
    if (!IsRacing()) return;
    auto grown = [](float size, float by) { return size < 0 ? size - by : size + by; };
    ScaleTo({grown(m_oldScale.x, m_deltaScaleX), grown(m_oldScale.y, m_deltaScaleY), 1});
    m_evtDown();
}

void ButtonAnimation::OnPointerUp(PointerData&) {
    if (!IsRacing()) return;
    ScaleTo(m_oldScale);
    m_evtUp();
}

bool ButtonAnimation::IsRacing() const {
    auto race = m_race.lock();
    return race && race->CurrentRaceStatus() == RaceStatus::eRacingContinue;
}

void ButtonAnimation::ScaleTo(Vector3 scale) { Tweens::Scale(Place(), scale, m_duration); }
