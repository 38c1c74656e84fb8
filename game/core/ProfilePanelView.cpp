#include "game/core/ProfilePanelView.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/ui/Text.h"
#include "game/cars/BaseCar.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"

void ProfilePanelView::Describe(ClassDescription<ProfilePanelView>& about) {
    about.Field("txtFps", &ProfilePanelView::txtFps);
    about.Field("txtMem", &ProfilePanelView::txtMem);
    about.Field("txtDebug", &ProfilePanelView::txtDebug);
}

void ProfilePanelView::OnFrame() {
    if (!txtDebug) return;
    auto& race = RaceMode::instance()->RaceController();
    CarDynamicSystem* car = race && race->localCarScript ? race->localCarScript->GetCarDynamicSystem() : nullptr;
    if (!car) return txtDebug->SetText("");
    // averaged tilt of the device, then the angle of the front wheels
    txtDebug->SetText(Fixed(car->DebugData().AccerInputCollector.avgAccer.x, 2) + " " +
                      Fixed(car->CarDataCurrentFrame().carSteeringAngle, 2));
}
