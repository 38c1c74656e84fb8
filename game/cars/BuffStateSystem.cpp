/*
 * Keeps a car's buffs and carries out requests to add, stop and look them up. Stopping only calls
 * Stop on the matching buffs; they stay in the list until DoUpdate has updated the whole list and
 * erases those that are done. Init must come first, since adding by id does nothing without a car.
 */
#include "game/cars/BuffStateSystem.h"

#include "engine/classes/Describe.h"
#include "game/cars/BaseCar.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

void BuffStateSystem::Describe(ClassDescription<BuffStateSystem>& about) {
    about.ForScripts();
    about.Operation("AddBuff", [](BuffStateSystem& buffs, int id, float time) { buffs.AddBuff(id, time); });
    about.Operation("StopBuff", &BuffStateSystem::StopBuff);
    about.Operation("StopAll", &BuffStateSystem::StopAll);
    about.Operation("HasBuff",
                    [](BuffStateSystem& buffs, int type) { return buffs.HasBuff(SkillBuff::ValueType(type)); });
}

void BuffStateSystem::Init(BaseCar& car) {
    selfCar = &car;
    buffs.clear();
}

void BuffStateSystem::AddBuff(int id, float time) {
    const skillBuffData* row = ExcelData::Instance()->skillBuffDataDic.Find(id);
    if (row && selfCar) AddBuff(std::make_shared<SkillBuff>(*selfCar, *row, time, 0));
}

void BuffStateSystem::AddBuff(std::shared_ptr<SkillBuff> buff) {
    // Comes before the push, or a clearing buff of the State type would stop itself.
    if (buff->isClear()) ClearStateBuff();
    buffs.push_back(std::move(buff));
}

void BuffStateSystem::DoUpdate() {
    if (buffs.empty()) return;
    // Runs by index because an update that adds a buff may reallocate the vector; such a buff is
    // then updated in the same pass.
    for (size_t i = 0; i < buffs.size(); ++i) buffs[i]->DoUpdate();
    std::erase_if(buffs, [](auto& buff) { return buff->IsDone(); });
}

void BuffStateSystem::StopBuff(int id) {
    StopIf([id](SkillBuff& buff) { return buff.Id() == id; });
}
void BuffStateSystem::StopAll() {
    StopIf([](SkillBuff&) { return true; });
}
void BuffStateSystem::ClearStateBuff() {
    StopIf([](SkillBuff& buff) { return buff.type() == SkillBuff::Type::State; });
}
void BuffStateSystem::StopSpeedBuff() {
    StopIf([](SkillBuff& buff) {
        return buff.valueType() == SkillBuff::ValueType::Speed || buff.valueType() == SkillBuff::ValueType::SpeedMax;
    });
}

// Returns the earliest added of several with this id, even one that is done but not yet erased.
std::shared_ptr<SkillBuff> BuffStateSystem::FindBuff(int id) const {
    for (auto& buff : buffs)
        if (buff->Id() == id) return buff;
    return nullptr;
}

bool BuffStateSystem::HasBuff(SkillBuff::ValueType valueType) const {
    return std::any_of(buffs.begin(), buffs.end(),
                       [valueType](auto& buff) { return !buff->IsDone() && buff->valueType() == valueType; });
}
