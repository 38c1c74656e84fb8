#include "game/race/SingleRace.h"

#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarAIStrategy.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/core/GameConfig.h"
#include "game/player/PlayerCars.h"
#include "game/race/AllCarLoadOperation.h"

Routine SingleRace::CreateCars() {
    NeedCreateCarCount = 0;
    auto operation = std::make_shared<AllCarLoadOperation>(2);
    Run(CreateLocalCar(operation));
    Run(CreateBotCars(operation));
    co_await operation;
}

Routine SingleRace::CreateBotCars(std::shared_ptr<AllCarLoadOperation> loadOperation) {
    auto added = [this](Ref<SceneObject> car) {
        BaseCar& bot = *car->GetComponent<BaseCar>();
        bot.aiStrategy = std::make_shared<CarAIStrategy>();
        std::array<int, 7> look{};  // they all drive the player's kind of car
        bot.GetCarShowSystem()->GetRandomCarPaint(look);
        bot.SetCarOutlook(look[0], look[1], look[2], look[3], look[4], look[5], look[6]);
        AddCarToRankList(bot);
        AddCarToList(bot);
    };
    std::vector<RoutineHandle> loads;
    for (unsigned i = 0; i < GameConfig::Instance()->botCount; ++i)
        loads.push_back(Run(BaseCar::CreateRaceCar(PlayerCars::CarType, CAR_TYPE::AIRacer, added)));
    // A car that cannot be loaded ends its load as well: the race starts without it.
    for (RoutineHandle& load : loads)
        if (load.IsRunning()) co_await load;
    ++loadOperation->nCurrentCarsNum;
}
