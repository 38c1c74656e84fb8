#include "game/ui/UIBoostCircleProgress.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

void UIBoostCircleProgress::Describe(ClassDescription<UIBoostCircleProgress>& about) {
    about.ForScripts();
    about.Field("imgProgress", &UIBoostCircleProgress::imgProgress);
    about.Field("txtProgress", &UIBoostCircleProgress::txtProgress);
    about.Operation("SetProgress", &UIBoostCircleProgress::SetProgress);
}

void UIBoostCircleProgress::SetProgress(float percent) {
    if (imgProgress) imgProgress->SetFillAmount(percent);
    if (txtProgress) txtProgress->SetText(Fixed(percent * 100, 2) + "%");
}
