#include "game/shop/ShopModule.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/LayoutGroup.h"
#include "game/core/DateTime.h"
#include "game/net/NetMsgService.h"
#include "game/player/PlayerInfo.h"
#include "game/player/PropStorageModule.h"
#include "game/shop/BankModule.h"
#include "game/shop/DealerModule.h"
#include "game/shop/PierModule.h"
#include "game/shop/SellConditionModule.h"
#include "game/tables/ExcelData.h"
#include "game/tables/Multilanguage.h"
#include "game/tables/TableRows.h"
#include "messages/goods.pb.h"

namespace {

constexpr const char* none = "-1";

void SetTopPadding(Ref<SceneObject> group, int place) {
    constexpr int paddings[] = {97, 68, 0};
    Ref<VerticalLayoutGroup> layout = group ? group->GetComponent<VerticalLayoutGroup>() : nullptr;
    if (layout && place >= 1 && place <= int(std::size(paddings))) layout->padding.top = paddings[place - 1];
}

void SetSpacing(Ref<SceneObject> group) {
    if (Ref<HorizontalLayoutGroup> layout = group ? group->GetComponent<HorizontalLayoutGroup>() : nullptr)
        layout->spacing = 78;
}

}  // namespace

void ShopModule::Describe(ClassDescription<ShopModule>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("Init", &ShopModule::Init);
    about.Operation("UpdateServerData", &ShopModule::UpdateServerData);
    about.Operation("SetOpenWorldDic", &ShopModule::SetOpenWorldDic);
    about.Operation("GetOpenWorldDic", [](ShopModule& shops) -> auto& { return shops._openWorldDic; });
    about.Operation("GetHaveFinishInit", [](ShopModule& shops) { return shops.haveFinishInit; });
    about.StaticOperation("GetPlayerInfo", &PlayerInfo::GetPersonPropValue);
    about.StaticOperation("GetCurrentTime", &ShopModule::GetCurrentTime);
    about.Operation("GetOpenSeverTime", &ShopModule::GetOpenSeverTime);
    about.StaticOperation("StringSplitBySymbol", [](std::optional<std::string> text, std::string separator) {
        return text ? StringSplitBySymbol(*text, separator.empty() ? ';' : separator[0]) : std::vector<int>{0};
    });
    about.StaticOperation("GetLevelLimit", &ShopModule::GetLevelLimit);
    about.StaticOperation("GetTiming", &ShopModule::GetTiming);
    about.StaticOperation("GetTimeQuantum", &ShopModule::GetTimeQuantum);
    about.StaticOperation("GetPropCurrentNum", &ShopModule::GetPropCurrentNum);
    about.StaticOperation("GetContainSpecifiedIDPropList", &ShopModule::GetContainSpecifiedIDPropList);
    about.Operation("GetContainPropListBySpecifiedCarID", &ShopModule::GetContainPropListBySpecifiedCarID);
    about.Property("needFromShopModuleGetPropList",
                   [](ShopModule& shops) -> auto& { return shops.needFromShopModuleGetPropList; });
    about.StaticOperation("CreatePierCommodityList", [] { return std::vector<std::shared_ptr<PierCommodity>>(); });
    about.StaticOperation("GetShelfName", &ShopModule::GetShelfName);
    about.StaticOperation("SetHo", &SetSpacing);
    about.StaticOperation("SetSellToggleVerticalLayoutGroup", &SetTopPadding);
}

void ShopModule::Init() {
    SellConditionModule::instance()->Init();
    DealerModule::instance()->Init();
    BankModule::instance()->Init();
    PierModule::instance()->Init();
}

void ShopModule::ClearModule() {
    DealerModule::instance()->ClearModule();
    BankModule::instance()->ClearModule();
    PierModule::instance()->ClearModule();
}

// --- the world ------------------------------------------------------------------------------------------------------

void ShopModule::UpdateServerData(int launchTime, int worldid) {
    openSeverTime = launchTime;
    currentWorldID = worldid;
}

void ShopModule::SetOpenWorldDic() {
    constexpr int onlyThese = 1, allButThese = 2;
    for (auto& [id, row] : ExcelData::Instance()->worldOpenConfigDataDic) {
        auto worlds = StringSplitBySymbol(row.m_opeanWorldList, ';');
        bool isListed = std::find(worlds.begin(), worlds.end(), currentWorldID) != worlds.end();
        _openWorldDic.Set(id,
                          (row.m_checkType == onlyThese && isListed) || (row.m_checkType == allButThese && !isListed));
    }
    haveFinishInit = true;
}

int ShopModule::GetCurrentTime() { return int(NetMsgService::GetServerTime()); }

// --- texts of the tables --------------------------------------------------------------------------------------------

std::vector<int> ShopModule::StringSplitBySymbol(const std::string& _str, char _c) {
    std::vector<int> numbers;
    for (const std::string& piece : Split(_str, _c))
        if (auto number = ParseInt(piece); number && int(*number) == *number) numbers.push_back(int(*number));
    return numbers;
}

std::vector<int> ShopModule::GetLevelLimit(const std::string& levelLimit) {
    auto pieces = Split(levelLimit, ';');
    if (pieces.size() != 2) {
        Log::Info("等级字符串不正确,解析后等级数字的个数不对,打印如下，自己检查");
        for (const std::string& piece : pieces) Log::Info(piece);
        return {0, 0};
    }
    auto [low, high] = std::minmax({int(ParseInt(pieces[0]).value_or(0)), int(ParseInt(pieces[1]).value_or(0))});
    return {low, high};
}

int ShopModule::GetTiming(const std::string& timeStr) {
    auto numbers = StringSplitBySymbol(timeStr, ';');
    if (numbers.size() != 6) return 0;
    try {
        DateTime time(numbers[0], numbers[1], numbers[2], numbers[3], numbers[4], numbers[5]);
        return int((time.ticks - DateTime(1970, 1, 1).ToLocal().ticks) / DateTime::ticksPerSecond);
    } catch (const Error& error) {
        Log::Error(error.text);
        return 0;
    }
}

int ShopModule::GetTimeQuantum(const std::string& resetTimeStr) {
    if (resetTimeStr == none) return 0;
    auto numbers = StringSplitBySymbol(resetTimeStr, ';');
    if (numbers.size() != 4) return Log::Info("刷新格式不对"), 0;
    return int(uint32_t(numbers[0]) * 86400 + uint32_t(numbers[1]) * 3600 + uint32_t(numbers[2]) * 60 +
               uint32_t(numbers[3]));
}

std::string ShopModule::GetShelfName(const std::string& nameKey) {
    for (auto& [id, row] : ExcelData::Instance()->stringUIDataDic)
        if (row.m_stringTag == nameKey)
            return Multilanguage::GetLanguageString(Multilanguage::StringDataType::eStringUI, id);
    return "";
}

void LevelRange::ReadLevels(const std::string& text) {
    _levelLimit = text != none;
    if (!_levelLimit) return;
    auto levels = ShopModule::GetLevelLimit(text);
    _minLevel = levels[0], _maxLevel = levels[1];
}

void SalePeriod::ReadPeriod(const std::string& start, const std::string& stop) {
    _timeLimit = start != none && stop != none;
    if (!_timeLimit) return;
    _startTime = ShopModule::GetTiming(start), _stopTime = ShopModule::GetTiming(stop);
}

// --- items ----------------------------------------------------------------------------------------------------------

int ShopModule::GetPropCurrentNum(int id) { return int(PropStorageModule::instance()->GetEntityCountByCfgId(id)); }

void ShopModule::GetContainSpecifiedIDPropList(int specifiedID, std::vector<const propItemData*>& propList,
                                               PropType specifiedType) {
    for (auto& [id, row] : ExcelData::Instance()->propItemDataDic)
        if (row.m_tableId == specifiedID && row.m_type == int(specifiedType)) propList.push_back(&row);
}

void ShopModule::GetContainPropListBySpecifiedCarID(int specifiedCarID) {
    GetContainSpecifiedIDPropList(specifiedCarID, needFromShopModuleGetPropList, PropType::Car);
}
