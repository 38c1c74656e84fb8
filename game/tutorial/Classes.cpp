#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/race/RaceMode.h"
#include "game/track/LevelAreaTrigger.h"
#include "game/tutorial/NoobGuideModule.h"
#include "game/tutorial/NoobGuideRace.h"
#include "game/tutorial/NoobGuideView.h"
#include "game/tutorial/UIGuideClicks.h"
#include "game/tutorial/UIGuideView.h"

namespace {

/// What a place of the newbie track teaches.
void Teach(const TriggerEvent& e) {
    using Type = TriggerEvent::Event_TYPE;
    NoobGuideModule& guide = *NoobGuideModule::instance();
    switch (e.mAreaTriggerType) {
        case Type::HitStartOperate: return guide.ParseGuides(e.noobGuideDataIdxString);
        case Type::HitStopOperate: return guide.StopGuide_LongOperation(e.noobGuideDataIdxString);
        case Type::StartDuidePost: return guide.SetTurnHint(e.guidepostIdx, true);
        case Type::StopDuidePost: return guide.SetTurnHint(e.guidepostIdx, false);
        default: return;
    }
}

}  // namespace

void RegisterTutorialClasses() {
    RaceMode::makeLesson = [] { return std::make_shared<NoobGuideRace>(); };
    LevelAreaTrigger::teach = &Teach;

    RegisterClass<NoobGuideView>("NoobGuideView");
    RegisterClass<NoobGuide_Choose>("NoobGuide_Choose");
    RegisterClass<WaitSucceedAnimationFinishThing>("WaitSucceedAnimationFinishThing");
    RegisterClass<UIGuideView>("UIGuideView");
    RegisterClass<StaysAtControl>("StaysAtControl");
    RegisterClass<OnUIGuideClick>("OnUIGuideClick");
    RegisterClass<OnUIGuideClickMask>("OnUIGuideClickMask");
    RegisterClass<OnUIGuideErrorClick>("OnUIGuideErrorClick");
    RegisterClass<UIGuideNotify>("UIGuideNotify");
}
