// One thing that the player owns, joined to its rows: goods, or a part for cars.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/player/CarProp.h"
#include "game/tables/TableNames.h"

/// Values of an item row's `type`.
enum class PropType { None = 0, CarRefit = 1, Consumables = 2, Gift = 3, Materials = 4, Car = 5 };

/// How a list of items is ordered; quality 1 is the best.
enum class Prop_Sort_Type { UNKNOWN = -1, QUALITY_INC = 0, QUALITY_DES = 1, PROP_TYPE = 2, GAIN_TIME = 3 };

enum class Prop_Operate_Package { UNKNOWN = -1, ADD = 0, UPDATE = 1, DELETE = 2 };

/// A place in the menus that an item leads to.
struct PropHrefInfo {
    static void Describe(ClassDescription<PropHrefInfo>& about);
    std::string fncName;
};

struct PropItemInfo {
    static void Describe(ClassDescription<PropItemInfo>& about);

    uint32_t pdbid = 0;  ///< the server's number for it
    uint32_t id = 0;     ///< row of the item table; for a part also of the table of parts
    uint32_t count = 0;
    uint32_t createTime = 0;
    uint32_t lv = 0;                              ///< of a part
    uint32_t exp = 0;                             ///< of a part, or what a material gives to one
    std::shared_ptr<carRefitPropData> refitData;  ///< a part's own copy of its row, scaled to its level; null for goods
    PropItemExpiryType expiryType = PropItemExpiryType::Forever;
    uint32_t expiryTime = 0, expiryFreshTime = 0;  ///< as the server sent them
    uint32_t endTime = 0;                          ///< UTC s since 1970; 0: none
    const propItemData* itemData = nullptr;        ///< null for an item that the table doesn't know
    std::optional<std::vector<PropHrefInfo>> hrefInfo;
};
