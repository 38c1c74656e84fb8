// Lists the ways to a car that its table row names: stages, boxes, shops, sign-in days. The view "AccessChannels" shows them.
#pragma once

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/shop/AccessChannel.h"

class AccessItemsModule final : public Singleton<AccessItemsModule> {
public:
    /// Bits of a car row's gainType.
    enum GAINT_TYPE { NONE = 0, LEVEL_FIRST = 2, CHAPTER_BOX = 4, SHOP = 8, SIGN = 16, OTHER = 32 };
    static void Describe(ClassDescription<AccessItemsModule>& about);

    AccessChannels& GatherCarAccessChannels(uint32_t itemId);  ///< by car type; the last gathering is forgotten
    void GatherCarAccessChannels(AccessChannels& channels, uint32_t itemId);
    void GainItem(int index);  ///< takes that way of the last gathering
    void SignRewardItems(AccessChannels& channels, uint32_t itemId);

private:
    static bool ValidChannel(int gainType, GAINT_TYPE kind) { return (gainType & kind) > 0; }

    AccessChannels accessChannels;
};
