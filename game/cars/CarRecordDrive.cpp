#include "game/cars/CarRecordDrive.h"

#include "game/cars/BaseCar.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/RecordModel.h"
#include "game/core/GameConfig.h"
#include "game/core/RaceState.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "game/track/LapCollector.h"

void CarRecordDrive::UpdateInput() {
    if (carScript->IsCarMatchOver()) {
        ResetInputState();
        return;
    }
    RaceState* race = RaceState::Current();
    float speed = race ? race->RacePlaySpeedScale() : 1;
    if (!carStartRun || !carCtrl->active || speed == 0) return;
    const RecordData* found = FindRecordData();

    const RecordFrames* track = RecordModel::instance()->GetCarRecord(carScript->RaceIndex);
    if (track && !track->framsRecordData.empty() && recordTime >= track->framsRecordData.back()->recordTime) {
        carScript->GetLapCollector()->OnRaceOver();
        return;
    }
    if (found && found != curRecordData) ApplyNewFrame(*found);
    else if (found && !GameConfig::Instance()->useForceForCalculate) found->SetRecordInputStateToCar(*this);
    curRecordData = found;
    ++recordFrame;
    // The first frame of the drive was recorded at 0.
    recordTime += double(speed) * TimeInterval() * 1000;
}

const RecordData* CarRecordDrive::FindRecordData() const {
    RecordModel& record = *RecordModel::instance();
    const RecordData* found = GameConfig::Instance()->useForceForCalculate
                                  ? record.GetRecordDataByFrame(carScript->RaceIndex, recordFrame)
                                  : record.GetRecordDataByTime(carScript->RaceIndex, int(recordTime),
                                                               curRecordData ? curRecordData->index : 0);
    return found ? found : curRecordData;
}

void CarRecordDrive::ApplyNewFrame(const RecordData& data) {
    if (CarPhysicBehaviour* model =
            GameConfig::Instance()->useForceForCalculate ? carScript->CarPhxBehaviour.Get() : nullptr) {
        carScript->SetCarVelocity(data.currentCarVelocity);
        model->CarPhysicSys().SetChassisRotation(data.rotChassis);
        carScript->SetCarTransform(data.carPostion, data.rotate, true, true);
        model->CarPhysicSys().AddMuchStateRun(data.carState);
        return;
    }
    carScript->SetCarTransform(data.carPostion, data.rotate, true, true);
    carScript->SetCarVelocity(data.currentCarVelocity);
    data.SetRecordDataToCar(*this);
}

void CarRecordDrive::StartRace() {
    CarDriveBase::StartRace();
    recordTime = 0;
    recordFrame = 0;
    curRecordData = nullptr;
}

void CarRecordDrive::Reset() {
    CarDriveBase::Reset();
    recordTime = 0;
    recordFrame = 0;
    curRecordData = nullptr;
}
