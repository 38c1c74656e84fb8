// A volume of a level that makes something happen when cars enter, leave or stay in it.
#pragma once

#include <functional>
#include <map>

#include "game/track/TriggerEvent.h"

namespace engine {
class Collider;
}

class BaseCar;

class LevelAreaTrigger final : public Component {
public:
    static void Describe(ClassDescription<LevelAreaTrigger>& about);
    static inline std::function<void(const TriggerEvent&)> teach;  ///< in the newbie race; the tutorial fills it in

    void InitTriggerArea();   ///< remembers which controlled objects are switched on
    void ResetTriggerArea();  ///< at each race start
    bool hasOperate() const;  ///< switches the race view's operation indicator on

    BaseCar* GetBaseCar(const Collider& collider) const;
    bool CheckConditions(TriggerEvent& e, TriggerEvent::Cond_Type c, Collider& other);
    void ActiveTriggerEvent(TriggerEvent& e);

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    std::vector<TriggerEvent> triggerEvents;

private:
    bool IsHostAllowed(const TriggerEvent& e, BaseCar& car) const;

    std::map<int, float> hostStayTime;  ///< ms, by the id of the touching object
    Ref<BaseCar> triggerObj;
};
