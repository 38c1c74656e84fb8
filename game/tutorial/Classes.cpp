#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/tutorial/NoobGuideView.h"
#include "game/tutorial/UIGuideClicks.h"
#include "game/tutorial/UIGuideView.h"

void RegisterTutorialClasses() {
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
