/*
 * Collects a car's operations into a sequence and looks it up among the sequences of the table.
 * UpdateOperateFeedback reports a running drift or jump each frame, and AddOperateFeedbackRecord
 * takes these and other operations, finds the row to show and grants its reward. A sequence is
 * kept only while a longer known one could still follow. Drifts also pass through two timed
 * checks, whose state is held apart from the sequence and so survives its frequent resets.
 */
#include "game/cars/CarOperateFeedbackSystem.h"

#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarDriveBase.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

namespace {

const operateFeedbackData* Row(int id) { return ExcelData::Instance()->operateFeedbackDataDic.Find(id); }

/// The numbers up to the first piece that is none, or below 1.
std::vector<int> ReadSequence(const std::string& text) {
    std::vector<int> sequence;
    for (const std::string& piece : Split(text, ',')) {
        int64_t operation = ParseInt(piece).value_or(0);
        // "1,4,x,5" therefore yields 1 and 4.
        if (operation < 1) break;
        sequence.push_back(int(operation));
    }
    return sequence;
}

}  // namespace

void CarOperateFeedbackSystem::InitOperateFeedbackList(BaseCar& c, CarDynamicSystem* cd) {
    carScript = &c;
    carDync = cd;
    operateFeedback = {};
    driftingOperateFeedback = {};
    // The list is static, so the first car fills it for all. FindMatch takes place + 1 as the row
    // id, which needs rows that run 1, 2, 3 and so on in order; a row without a readable sequence
    // still adds an empty one, so later places do not shift.
    if (operateFeedbackList.empty())
        for (auto& [id, row] : ExcelData::Instance()->operateFeedbackDataDic)
            operateFeedbackList.push_back(ReadSequence(row.m_combine));
}

// With known sequences {1}, {2} and {1,2}, a done {1} gives match 1 and a continuation, while
// {1,2} gives match 3 and none. The flag is only ever set here, so the caller must pass it in as
// false.
int CarOperateFeedbackSystem::FindMatch(bool& hasContinuation) const {
    int match = 0;
    const Sequence& done = operateFeedback.opList;
    for (size_t i = 0; i < operateFeedbackList.size() && !(match && hasContinuation); ++i) {
        const Sequence& known = operateFeedbackList[i];
        if (known.size() < done.size() || !std::equal(done.begin(), done.end(), known.begin())) continue;
        if (known.size() == done.size()) match = int(i) + 1;
        else hasContinuation = true;
    }
    return match;
}

void CarOperateFeedbackSystem::AddOperateFeedbackRecord(eOperateFeedbackType type, float value) {
    const operateFeedbackData* operation = Row(int(type));
    if (!carScript || !carDync || !operation) return;
    auto& done = operateFeedback.opList;
    // A drift or jump is reported every frame and must not lengthen the sequence each time.
    if (std::find(done.begin(), done.end(), int(type)) == done.end()) done.push_back(int(type));
    bool hasContinuation = false;
    int match = FindMatch(hasContinuation);
    // The sequence fits no row, so it starts over with this operation alone, whose number is also
    // its row id. The reference done stays valid, because the reset assigns to the same object.
    if (!match) {
        ResetOperateFeedbackRecord(false);
        done.push_back(match = int(type));
    }
    operateFeedback.curValue = value;
    operateFeedback.waitTime = operation->m_time;
    operateFeedback.startCountDown = operation->m_time > 0;

    if (type != eOperateFeedbackType::Drifting) {
        ResetDriftingOperate();
    } else {
        if (value == 0) ResetDriftingOperate();
        CheckDrfintOperateType();
        // A found kind replaces the match with row 9 or 10. Setting the value to 0 empties the
        // text and lets StartsAnew reach its isFirstEnter branch.
        if (IsDriftKindFound()) {
            operateFeedback.curValue = 0;
            operateFeedback.startCountDown = false;
            match = int(driftingOperateFeedback.driftingType);
        }
    }
    if (const operateFeedbackData* shown = Row(match)) {
        // Called once and before the listener check, because it uses up the first-time flags. The
        // result also guards the reward, so a drift reported every frame does not earn its nitro
        // every frame; an m_nitro of 25 adds 0.25.
        bool resetAni = StartsAnew(type);
        if (showOperateFeedbackText.IsSet())
            showOperateFeedbackText(shown->m_assetName, ValueText(type), resetAni, shown->m_effLevel);
        if (resetAni) {
            if (shown->m_nitro >= 1) carScript->AddNitro(float(shown->m_nitro) / 100);
            if (match == int(eOperateDriftingFeedbackType::Drift))
                ++carScript->CarRacingStatisticInfo()->DriftDriftingCount;
        }
    }
    // No known sequence goes further, so the next operation begins from an empty one.
    if (!hasContinuation) ResetOperateFeedbackRecord(false);
}

bool CarOperateFeedbackSystem::StartsAnew(eOperateFeedbackType type) {
    bool isDrift = type == eOperateFeedbackType::Drifting;
    if ((isDrift || type == eOperateFeedbackType::Jumping) && operateFeedback.curValue > 0)
        return isDrift && std::exchange(driftingOperateFeedback.isFirstOut, false);
    if (isDrift && IsDriftKindFound()) return std::exchange(driftingOperateFeedback.isFirstEnter, false);
    return true;
}

std::string CarOperateFeedbackSystem::ValueText(eOperateFeedbackType type) const {
    if (type == eOperateFeedbackType::Jumping) return "+" + Fixed(operateFeedback.curValue, 1) + "秒";
    if (type == eOperateFeedbackType::Drifting && !IsDriftKindFound())
        return "+" + Fixed(operateFeedback.curValue, 0) + "米";
    return "";
}

// --- the two special drifts -----------------------------------------------------------------------------------------

void CarOperateFeedbackSystem::CheckDrfintOperateType() {
    // A found kind stays for its waiting time of 1 s before the checks run again. If both succeed
    // in one call, CheckDrift overwrites the result of CheckSkill.
    if (driftingOperateFeedback.waitTime > 0) return;
    CheckSkill();
    CheckDrift();
}

void CarOperateFeedbackSystem::FoundDrift(eOperateDriftingFeedbackType type) {
    driftingOperateFeedback.driftingType = type;
    driftingOperateFeedback.waitTime = 1;
    driftingOperateFeedback.isFirstEnter = true;
}

/// The body stays close to the direction of travel while the drift begins.
void CarOperateFeedbackSystem::CheckSkill() {
    const operateFeedbackData* rule = Row(int(eOperateDriftingFeedbackType::Skill));
    if (driftingOperateFeedback.skillCheckOver || !rule) return;
    const CarStateData& car = carDync->CarDataCurrentFrame();
    // With m_time 1 and m_angle 20, an angle of 25 at 0.4 s ends the check for this drift; if no
    // checked frame exceeds 20, the first one past 1 s succeeds.
    if (car.driftingTimeLength <= rule->m_time) {
        driftingOperateFeedback.skillCheckOver = std::abs(car.carSteeringAngle) > float(rule->m_angle);
        return;
    }
    FoundDrift(eOperateDriftingFeedbackType::Skill);
    driftingOperateFeedback.skillCheckOver = true;
}

/// Full lock comes early and is held together with the hand brake.
void CarOperateFeedbackSystem::CheckDrift() {
    const operateFeedbackData* rule = Row(int(eOperateDriftingFeedbackType::Drift));
    CarDriftingOperateFeedback& drift = driftingOperateFeedback;
    if (drift.driftCheckOver || !rule) return;
    const CarStateData& car = carDync->CarDataCurrentFrame();
    bool isFullLock = std::abs(car.carSteering) >= 1;
    if (!drift.enterMaxSteer) {
        if (car.driftingTimeLength > rule->m_time) drift.driftCheckOver = true;
        else if (isFullLock) drift.enterMaxSteer = true, drift.enterMaxSteerTime = car.driftingTimeLength;
        return;
    }
    // With full lock reached at 0.3 s and m_continueTime 1, each check up to 1.3 s needs both full
    // lock and hand brake; the first check after that succeeds.
    if (car.driftingTimeLength - drift.enterMaxSteerTime <= rule->m_continueTime) {
        CarDriveBase* input = carScript->GetCarDrive();
        drift.driftCheckOver = !isFullLock || !input || !input->hasHandBrake;
        return;
    }
    FoundDrift(eOperateDriftingFeedbackType::Drift);
    drift.driftCheckOver = true;
}

// --- frame and resets -----------------------------------------------------------------------------------------------

void CarOperateFeedbackSystem::UpdateOperateFeedback() {
    if (!carScript || !carDync) return;
    float driftDistance = carDync->IsCarDrifting() ? carScript->CarRacingStatisticInfo()->CurrentDriftingDist : 0;
    if (driftDistance > 0) AddOperateFeedbackRecord(eOperateFeedbackType::Drifting, driftDistance);
    float airTime = carDync->DebugData().JumpCalcData.isJumping ? carDync->CarInAirTimeLength() : 0;
    if (airTime > 0) AddOperateFeedbackRecord(eOperateFeedbackType::Jumping, airTime);

    // Runs after the reports above, which have already renewed the waiting time of an operation
    // that is still going on.
    if (operateFeedback.startCountDown && (operateFeedback.waitTime -= Time::FrameTime()) <= 0)
        ResetOperateFeedbackRecord(false);
    CarDriftingOperateFeedback& drift = driftingOperateFeedback;
    if (drift.waitTime > 0 && (drift.waitTime -= Time::FrameTime()) <= 0) {
        drift.driftingType = eOperateDriftingFeedbackType::Null;
        drift.isFirstOut = true;
    }
}

// Without a collision the drift checks keep their progress, which they need because the sequence
// is often emptied in the middle of a drift.
void CarOperateFeedbackSystem::ResetOperateFeedbackRecord(bool fromCollision) {
    operateFeedback = {};
    if (fromCollision) ResetDriftingOperate();
}

// Empties the list for all cars; until the next InitOperateFeedbackList fills it again, each
// operation falls back to its own row.
void CarOperateFeedbackSystem::ClearOperateFeedback() {
    operateFeedbackList.clear();
    operateFeedback = {};
}
