#pragma once

#include <memory>

#include "engine/ui/PointerData.h"
#include "game/core/Game.h"

class RaceBase;

/// Lets a button grow while it is pressed during a race.
class ButtonAnimation final : public Component, public EventReceiver {
public:
    static void Describe(ClassDescription<ButtonAnimation>& about);

    float m_deltaScaleX = 0.1f, m_deltaScaleY = 0.1f;  ///< added to the size, mirrored buttons included
    float m_duration = 0.1f;                           ///< s
    Delegate<> m_evtDown, m_evtUp;

    uint32_t ReceivedEvents() const override;
    void OnPointerDown(PointerData& data) override;
    void OnPointerUp(PointerData& data) override;
    void OnStart() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    bool IsRacing() const;
    void ScaleTo(Vector3 scale);

    std::weak_ptr<RaceBase> m_race;
    Vector3 m_oldScale;
    bool m_isInit = false;
};
