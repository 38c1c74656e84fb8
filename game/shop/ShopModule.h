// Head of the three shops: starts them, knows the world that they are in, and reads the texts of their tables.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/tables/TableNames.h"

enum class PropType;

class ShopModule final : public Singleton<ShopModule> {
public:
    static void Describe(ClassDescription<ShopModule>& about);

    void Init();         ///< once the tables are there
    void ClearModule();  ///< at logout

    // the world
    void UpdateServerData(int launchTime, int worldid);  ///< when it opened, s since 1970
    void SetOpenWorldDic();                              ///< which shops are open in it, for the world as told by then
    int GetOpenSeverTime() const { return openSeverTime; }
    static int GetCurrentTime();  ///< the server's, s since 1970

    // texts of the tables
    static std::vector<int> StringSplitBySymbol(const std::string& _str, char _c);  ///< what is no number is left out
    static std::vector<int> GetLevelLimit(const std::string& levelLimit);           ///< "20;10" is 10 to 20
    static int GetTiming(const std::string& timeStr);  ///< "2018;1;1;0;0;0", in the device's own time, as s since 1970
    static int GetTimeQuantum(const std::string& resetTimeStr);  ///< "1;2;3;4": days, hours, minutes, seconds; in s
    static std::string GetShelfName(const std::string& nameKey);

    // items
    static int GetPropCurrentNum(int id);  ///< how many the player has
    static void GetContainSpecifiedIDPropList(int specifiedID, std::vector<const propItemData*>& propList,
                                              PropType specifiedType);
    void GetContainPropListBySpecifiedCarID(int specifiedCarID);  ///< adds to the list below

    /// The items that stand for a car. Who asks for the ways to it clears and fills the list; the shops read it.
    std::vector<const propItemData*> needFromShopModuleGetPropList;

private:
    OrderedMap<int, bool> _openWorldDic;  ///< by row of the world table: Enum_WorldOpen_Type
    int currentWorldID = 0, openSeverTime = 0;
    bool haveFinishInit = false;
};
