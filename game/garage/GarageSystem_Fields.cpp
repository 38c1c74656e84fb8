// What scripts may use of the garage.
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/InputField.h"
#include "game/garage/CarRefitModule.h"
#include "game/garage/GarageSystem.h"
#include "game/garage/SplineMaths.h"
#include "game/tables/TableRows.h"

namespace {

// Registers, under fixed names, what scripts may call, read or write in the garage. Describe is
// the way in: after ForScripts it hands the same description object to four helpers, for the
// lists, the car on show, the figures and the views. The names are strings of their own, so
// renaming a C++ member does not change what scripts call it, whereas changing a string does. The
// helpers are free functions and reach public members only; a private one has to be registered in
// Describe itself.
void DescribeLists(ClassDescription<GarageSystem>& about) {
    // These three lists are static, so their plain addresses go to StaticVariable.
    // carUnLockPropList is a field of the object and goes to State as a member pointer. A member
    // that becomes static, or stops being so, needs another call here.
    about.StaticVariable("carAllPropList", &GarageSystem::carAllPropList);
    about.StaticVariable("carCanUsePropList", &GarageSystem::carCanUsePropList);
    about.StaticVariable("carNewGainPropList", &GarageSystem::carNewGainPropList);
    about.State("carUnLockPropList", &GarageSystem::carUnLockPropList);
    about.Operation("InitCarList", &GarageSystem::InitCarList);
    about.Operation("ClearGarageData", &GarageSystem::ClearGarageData);
    about.StaticOperation("SortCarPropList", &GarageSystem::SortCarPropList);
    // The lambda's return type is deduced without a reference, so it returns a copy of the
    // optional, unlike the method, which returns a reference to it. The copy is empty until the
    // list has been ordered once.
    about.Operation("CarPropList", [](const GarageSystem& garage) { return garage.CarPropList(); });
    about.StaticOperation("CarPropListCopyTocarCanUsePropList", &GarageSystem::CarPropListCopyTocarCanUsePropList);
    // This returns a reference to the very list registered above as carCanUsePropList, so both
    // names lead to the same cars.
    about.Operation("GetAllCanUseCarPropList", &GarageSystem::GetAllCanUseCarPropList);
    about.Operation("GetNewGainCars", &GarageSystem::GetNewGainCars);
    about.Operation("LevelCount", &GarageSystem::LevelCount);
    about.Operation("LockedCarLevelCount", &GarageSystem::LockedCarLevelCount);
    about.StaticOperation("GetCarPropByType", &GarageSystem::GetCarPropByType);
    about.StaticOperation("GetCarProp", &GarageSystem::GetCarProp);
    about.Operation("GetCarIDByCarType", &GarageSystem::GetCarIDByCarType);
    about.StaticOperation("GetCarTypeByCarID", &GarageSystem::GetCarTypeByCarID);
    about.StaticOperation("GetCarPrefab", &GarageSystem::GetCarPrefab);
    about.Operation("JudgeIsHaveByCarType", &GarageSystem::JudgeIsHaveByCarType);
    about.Operation("LockedFightPower", &GarageSystem::LockedFightPower);
    // One counter under two names: a static property here, and on the next line an operation that
    // takes the object and ignores it. Only getters are handed over, no setter.
    about.StaticProperty("unLockedCarCount", [] { return GarageSystem::unLockedCarCount; });
    about.Operation("UnLockedCarCount", [](GarageSystem&) { return GarageSystem::unLockedCarCount; });
    // Writes CarType and nothing else, so it does the same as setting the variable on the next
    // line. CarID keeps its value either way.
    about.StaticOperation("SetDrivingCar", &GarageSystem::SetDrivingCar);
    about.StaticVariable("CarType", &GarageSystem::CarType);
    about.StaticVariable("CarID", &GarageSystem::CarID);
    about.StaticVariable("CurShowCarIndex", &GarageSystem::CurShowCarIndex);
    about.StaticProperty("CarGarageType", &GarageSystem::CarGarageType);
    about.StaticProperty("CarGarageID", &GarageSystem::CarGarageID);
    // The method is static, but scripts call it on the object. The lambda takes the garage as its
    // first argument, as Operation is given elsewhere, and drops it.
    about.Operation("CarListBaseShowReq", [](GarageSystem&) { GarageSystem::CarListBaseShowReq(); });
    about.StaticOperation("UpdateCarPropExpiryTime", &GarageSystem::UpdateCarPropExpiryTime);
    about.StaticOperation("UpdateCarPropTime", &GarageSystem::UpdateCarPropTime);
    about.State("LockCarType", &GarageSystem::LockCarType);
    about.State("LockCar", &GarageSystem::LockCar);
}

void DescribeShownCar(ClassDescription<GarageSystem>& about) {
    about.Operation("Initialize", &GarageSystem::Initialize);
    about.StaticOperation("LoadGarageCar", &GarageSystem::LoadGarageCar);
    about.Operation("ShowHarvestCar", &GarageSystem::ShowHarvestCar);
    about.Operation("GarageReturnHall", &GarageSystem::GarageReturnHall);
    about.Operation("Clear", &GarageSystem::Clear);
    // Static as well, and wrapped in the same way as CarListBaseShowReq.
    about.Operation("OnGarageReturnHall", [](GarageSystem&) { GarageSystem::OnGarageReturnHall(); });
    // CurShowCar and CurCar share one getter result, curShowCar, and one setter. Setting either of
    // them therefore changes both.
    about.StaticProperty("CurShowCar", &GarageSystem::CurShowCar, &GarageSystem::SetCurCar);
    about.StaticProperty("CurCar", &GarageSystem::CurCar, &GarageSystem::SetCurCar);
    about.Operation("ShowNextCar", &GarageSystem::ShowNextCar);
    about.Operation("ShowLastCar", &GarageSystem::ShowLastCar);
    about.Operation("ShowCar", &GarageSystem::ShowCar);
    about.Operation("ShowGarageSelectCar", &GarageSystem::ShowGarageSelectCar);
    about.Operation("GetDriveBtn", &GarageSystem::GetDriveBtn);
    about.StaticOperation("ShowGainCarFinished", &GarageSystem::ShowGainCarFinished);
    about.Operation("OnGarageCarLoaded", &GarageSystem::OnGarageCarLoaded);
    about.Operation("OnGarageNextCarLoaded", &GarageSystem::OnGarageNextCarLoaded);
    about.Operation("OnGarageLastCarLoaded", &GarageSystem::OnGarageLastCarLoaded);
    about.Operation("IsCurCarLoading", &GarageSystem::IsCurCarLoading);
    about.StaticProperty("CarsLoading", &GarageSystem::CarsLoading);
    about.StaticOperation("GetCarTypeByShowIndex", &GarageSystem::GetCarTypeByShowIndex);
    about.StaticOperation("OnCarClick", &GarageSystem::OnCarClick);
}

/// Gives the score; a list handed over as `attrOut` takes the figure.
template <auto figure>
float ScoreOf(const CarProp& /*propItem*/, const carDynamicData& car, const carRefitPropData* part, bool bOrigin,
              std::vector<float>& attrOut) {
    // The list may arrive empty or longer than needed. After this it has exactly one element, so
    // attrOut[0] exists, and further entries of a longer list are dropped.
    attrOut.resize(1);
    // `figure` is a template argument, so each figure gets a plain function of its own whose
    // address can be registered. The CarProp in the signature has no influence on the result.
    return figure(car, part, bOrigin, attrOut[0]);
}

void DescribeFigures(ClassDescription<GarageSystem>& about) {
    using Car = const carDynamicData&;
    using Part = const carRefitPropData*;
    about.StaticOperation("ResetAllCarsDataPerformance", &GarageSystem::ResetAllCarsDataPerformance);
    about.StaticOperation("ResetCarDataOrigin", &GarageSystem::ResetCarDataOrigin);
    about.StaticOperation("ResetCarDataRefit", &GarageSystem::ResetCarDataRefit);
    about.StaticOperation("ResetCarDataSecondLevelPerform", &GarageSystem::ResetCarDataSecondLevelPerform);
    about.StaticOperation("ResetOneUpgradRefitData", &GarageSystem::ResetOneUpgradRefitData);
    about.StaticOperation("GetDataOneRefit", &GarageSystem::GetDataOneRefit);
    // These four write their figure to a float reference, which ScoreOf replaces by a list.
    // GetDataOneRefit above already fills a list and is registered as it is.
    about.StaticOperation("ResetDataSpeedMax", &ScoreOf<&GarageSystem::ResetDataSpeedMax>);
    about.StaticOperation("ResetDataAcc", &ScoreOf<&GarageSystem::ResetDataAcc>);
    about.StaticOperation("ResetDataSteer", &ScoreOf<&GarageSystem::ResetDataSteer>);
    about.StaticOperation("ResetDataJet", &ScoreOf<&GarageSystem::ResetDataJet>);
    about.StaticOperation("CalculateParamV", &GarageSystem::CalculateParamV);
    about.StaticOperation("CalculateParamA", &GarageSystem::CalculateParamA);
    about.StaticOperation("GetSpeedToAccList", &GarageSystem::GetSpeedToAccList);
    about.StaticOperation("GetCarPossibleAddSpeedMax", &GarageSystem::GetCarPossibleAddSpeedMax);
    // Scripts hand over the car by reference, while the method takes a pointer because either row
    // may be absent. `part` may be null here: its columns then count as zeros if bOrigin is false,
    // and are not looked at if it is true.
    about.StaticOperation("GetSpeedConfigList", [](Car car, Part part, int flag, bool bOrigin) {
        return GarageSystem::GetSpeedConfigList(&car, part, flag, bOrigin);
    });
}

void DescribeViews(ClassDescription<GarageSystem>& about) {
    about.StaticOperation("GetSinglePart", &GarageSystem::GetSinglePart);
    about.Operation("GetCarPaintValue", &GarageSystem::GetCarPaintValue);
    about.Operation("GetSkinPart", &GarageSystem::GetSkinPart);
    about.Operation("SetCurCarOutlook", &GarageSystem::SetCurCarOutlook);
    about.Operation("OnSkinCarLoad", &GarageSystem::OnSkinCarLoad);
    about.Operation("GetOnSkinCarLoad", &GarageSystem::GetOnSkinCarLoad);
    about.Operation("GetPersonPropValue", &GarageSystem::GetPersonPropValue);
    about.Operation("GetUnLockInfo", &GarageSystem::GetUnLockInfo);
    about.Operation("GetUnlockLength", &GarageSystem::GetUnlockLength);
    about.Operation("GetMultipleUnlockInfo", &GarageSystem::GetMultipleUnlockInfo);
    about.Operation("GetMultipleUnlockLength", &GarageSystem::GetMultipleUnlockLength);
    about.Operation("GetPaintLockId", &GarageSystem::GetPaintLockId);
    // NeedShowSignUI belongs to the object, unlike the two sign-in values below it, which are
    // static and shared. Hence State here and StaticVariable there.
    about.State("NeedShowSignUI", &GarageSystem::NeedShowSignUI);
    about.StaticVariable("CurSignState", &GarageSystem::CurSignState);
    about.StaticVariable("CurDateSign", &GarageSystem::CurDateSign);
    about.StaticOperation("NeedAutoShowSignRewardUI", &GarageSystem::NeedAutoShowSignRewardUI);
    about.Operation("ShowSignRewardUI", &GarageSystem::ShowSignRewardUI);
    about.StaticOperation("ShowTipsOnSign", &GarageSystem::ShowTipsOnSign);
    about.StaticProperty("DepthFieldEnable", &GarageSystem::DepthFieldEnable, &GarageSystem::SetDepthFieldEnable);
    about.StaticOperation("UpdateDropdownView",
                          [](Dropdown& dropdown, std::shared_ptr<ScriptValue> entries, InputField& text) {
                              // The method wants a reference, so a null pointer has to be stopped
                              // here. Without entries nothing is called, and dropdown and text
                              // stay as they are.
                              if (entries) GarageSystem::UpdateDropdownView(dropdown, *entries, text);
                          });
    about.StaticOperation("SetGridLayoutGroupSpaceing", &GarageSystem::SetGridLayoutGroupSpaceing);
}

}  // namespace

void GarageSystem::Describe(ClassDescription<GarageSystem>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    // savingCarPropList is private, so it can be registered only here, inside a member function.
    // The lambda returns a copy, and no setter is given.
    about.StaticProperty("savingCarPropList", [] { return savingCarPropList; });
    DescribeLists(about);
    DescribeShownCar(about);
    DescribeFigures(about);
    DescribeViews(about);
}
