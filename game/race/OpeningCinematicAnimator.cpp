/*
 * Clears the race's IsStartAnimationPlaying flag when the animation calls OnAnimationEnd, which
 * Describe registers by name; without a current race controller the call does nothing.
 */
#include "game/race/OpeningCinematicAnimator.h"

#include "engine/classes/Describe.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"

void OpeningCinematicAnimator::Describe(ClassDescription<OpeningCinematicAnimator>& about) {
    about.Operation("OnAnimationEnd", &OpeningCinematicAnimator::OnAnimationEnd);
}

void OpeningCinematicAnimator::OnAnimationEnd() {
    if (auto race = RaceMode::instance()->RaceController()) race->IsStartAnimationPlaying = false;
}
