// Watches how a car is driven, recognises the combinations that the operation-feedback table names, tells the race view what
// to show for the player's car and grants the nitro that a combination earns.
#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"

class BaseCar;
class CarDynamicSystem;

class CarOperateFeedbackSystem {
public:
    /// The numbers are row ids of the table; rows 9 and 10 are the two special kinds of drift.
    enum class eOperateFeedbackType { Null, Turbo, Nitro1, Nitro2, Drifting, Jumping, WC, CW, WCW };
    enum class eOperateDriftingFeedbackType { Null = 0, Skill = 9, Drift = 10 };
    /// Picture of the word, value below it, whether the animation starts anew, stars.
    using DelOpereateFeedback = Delegate<std::string, std::string, bool, int>;

    void InitOperateFeedbackList(BaseCar& c, CarDynamicSystem* cd);
    void AddOperateFeedbackRecord(eOperateFeedbackType type, float value);
    void UpdateOperateFeedback();
    void ResetOperateFeedbackRecord(bool fromCollision);
    void ClearOperateFeedback();

    DelOpereateFeedback showOperateFeedbackText;  ///< the race view listens to the player's car

private:
    using Sequence = std::vector<int>;

    struct CarOperateFeedback {
        Sequence opList;  ///< in the order in which they happened, each once
        bool startCountDown = false;
        float waitTime = 0;
        float curValue = 0;  ///< metres drifted or seconds in the air
    };
    struct CarDriftingOperateFeedback {
        eOperateDriftingFeedbackType driftingType = eOperateDriftingFeedbackType::Null;
        bool isFirstEnter = true;  ///< the next feedback of a found kind starts the animation anew
        bool isFirstOut = false;   ///< the next plain drift feedback does
        bool skillCheckOver = false, driftCheckOver = false;
        bool enterMaxSteer = false;
        float enterMaxSteerTime = 0;
        float waitTime = 0;
    };

    int FindMatch(bool& hasContinuation) const;  ///< row id; 0 for none
    bool StartsAnew(eOperateFeedbackType type);
    std::string ValueText(eOperateFeedbackType type) const;
    void CheckDrfintOperateType();
    void CheckSkill();
    void CheckDrift();
    void FoundDrift(eOperateDriftingFeedbackType type);
    void ResetDriftingOperate() { driftingOperateFeedback = {}; }
    bool IsDriftKindFound() const { return driftingOperateFeedback.driftingType != eOperateDriftingFeedbackType::Null; }

    static inline std::vector<Sequence> operateFeedbackList;  ///< of all cars; place 0 is row 1
    Ref<BaseCar> carScript;
    Ref<CarDynamicSystem> carDync;
    CarOperateFeedback operateFeedback;
    CarDriftingOperateFeedback driftingOperateFeedback;
};
