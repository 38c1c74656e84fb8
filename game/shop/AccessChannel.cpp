/*
 * Makes the type, its constructor and its fields available to scripts, so that a script can create
 * a channel and fill it in.
 */
#include "game/shop/AccessChannel.h"

#include "engine/classes/Describe.h"

void AccessChannel::Describe(ClassDescription<AccessChannel>& about) {
    about.ForScripts();
    about.Constructor<>();
    about.State("itemId", &AccessChannel::itemId);
    about.State("accessDes", &AccessChannel::accessDes);
    about.State("error", &AccessChannel::error);
    about.State("moduleData", &AccessChannel::moduleData);
    about.State("accessItemDelegate", &AccessChannel::accessItemDelegate);
}
