// The buffs of one car, in the order in which they were added.
#pragma once

#include <memory>
#include <vector>

#include "game/cars/SkillBuff.h"

class BuffStateSystem {
public:
    static void Describe(ClassDescription<BuffStateSystem>& about);

    void Init(BaseCar& car);
    void AddBuff(int id, float time);  ///< an id without a row adds nothing
    void AddBuff(std::shared_ptr<SkillBuff> buff);
    void DoUpdate();

    void StopBuff(int id);
    void StopSpeedBuff();  ///< pushes and raised top speeds
    void ClearStateBuff();
    void StopAll();

    std::shared_ptr<SkillBuff> FindBuff(int id) const;
    bool HasBuff(SkillBuff::ValueType valueType) const;  ///< one that is not done

    float maxSpeed = 0;  ///< m/s; caps a push, and only a raised top speed ever sets it

private:
    template <class Test>
    void StopIf(Test test) {
        for (auto& buff : buffs)
            if (test(*buff)) buff->Stop();
    }
    Ref<BaseCar> selfCar;
    std::vector<std::shared_ptr<SkillBuff>> buffs;
};
