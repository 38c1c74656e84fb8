/*
 * Opens two debug types to scripts: a scene component reached through a static property together
 * with its text field, and a singleton that scripts can also construct.
 */
#include "game/login/DebugPanel.h"

#include "engine/classes/Describe.h"
#include "engine/ui/Text.h"

void DebugPanel::Describe(ClassDescription<DebugPanel>& about) {
    about.ForScripts();
    about.StaticProperty("Instance", &DebugPanel::Instance);
    about.Field("debugInfo", &DebugPanel::debugInfo);
}

void InformationExhibition::Describe(ClassDescription<InformationExhibition>& about) {
    about.ForScripts();
    about.Constructor();
    about.StaticProperty("instance", [] { return instance(); });
    about.StaticOperation("Destory", &InformationExhibition::DestoryByScript);
}
