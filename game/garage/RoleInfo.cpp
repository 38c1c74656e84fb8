/*
 * Builds a rider from the table rows and keeps the player's progress with it. The constructor
 * splits the row's lists, separated by semicolons, into attributes, skins and stories, with only
 * the first skin unlocked. The setters then write level, experience, attributes and favour, and
 * look up the limits for the level. The remaining methods derive what the views show from those
 * fields: the grade, the hearts, and the model of a skin.
 */
#include "game/garage/RoleInfo.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

void RoleAttributeInfo::Describe(ClassDescription<RoleAttributeInfo>& about) {
    about.ForScripts();
    about.Constructor<>();
    about.State("curValue", &RoleAttributeInfo::curValue);
    about.State("maxValue", &RoleAttributeInfo::maxValue);
}

namespace {

// Shared by skins and stories, which have the same members. Scripts get the table row through a
// getter only, so they can't point it at another row.
template <class Info>
void DescribeEarned(ClassDescription<Info>& about) {
    about.ForScripts();
    about.State("id", &Info::id);
    about.State("locked", &Info::locked);
    about.Property("data", [](Info& info) { return info.data; });
    about.Operation("Init", &Info::Init);
}

// A piece that isn't a number becomes 0 instead of being left out, so the numbers after it keep
// their places: "5;x;7" gives 5, 0, 7. Callers match the numbers to attributes by position.
std::vector<float> ReadNumbers(const std::string& text) {
    std::vector<float> numbers;
    for (const std::string& piece : Split(text, ';')) numbers.push_back(float(ParseNumber(piece).value_or(0)));
    return numbers;
}

template <class Row, class Info>
void GetDefaultInfo(const OrderedMap<int32_t, Row>& dic, std::vector<std::shared_ptr<Info>>& list, int roleId,
                    const std::string& str, const std::string& errorName) {
    // An unreadable piece turns into id 0 and is reported like any other id that the table lacks.
    // Such ids are skipped, so the list can be shorter than the text, and a position in it need
    // not match the position in the text.
    for (const std::string& piece : Split(str, ';')) {
        int id = int(ParseInt(piece).value_or(0));
        if (!dic.Contains(id)) {
            Log::Error("角色 " + ToText(roleId) + " 的 " + errorName + " " + ToText(id) + " 有误，不存在对应的数据");
            continue;
        }
        list.push_back(std::make_shared<Info>());
        list.back()->Init(id);
    }
}

// An id that isn't in the list is ignored without a message.
template <class Info>
void Unlock(std::vector<std::shared_ptr<Info>>& list, int id) {
    for (auto& info : list)
        if (info->id == id) info->locked = false;
}

}  // namespace

void RoleSkinInfo::Describe(ClassDescription<RoleSkinInfo>& about) { DescribeEarned(about); }

void RoleSkinInfo::Init(int newId) {
    id = newId, locked = true;
    // Points into the table and copies nothing, so the table has to outlive this object. Init also
    // locks again what was unlocked before.
    data = ExcelData::Instance()->roleSkinDataDic.Find(id);
}

void RoleStoryInfo::Describe(ClassDescription<RoleStoryInfo>& about) {
    DescribeEarned(about);
    about.Operation("MeetStageLevel", &RoleStoryInfo::MeetStageLevel);
    about.Operation("MeetFavorability", &RoleStoryInfo::MeetFavorability);
    about.Operation("MeetRoleLevel", &RoleStoryInfo::MeetRoleLevel);
}

void RoleStoryInfo::Init(int newId) {
    id = newId, locked = true;
    data = ExcelData::Instance()->roleStoryDataDic.Find(id);
}

bool RoleStoryInfo::MeetStageLevel() const {
    // Without a row, or without information on the stage, the condition counts as not met.
    auto stage = data ? ChapterManager::GetStageInfo(data->m_stageLevel) : nullptr;
    return stage && stage->star >= data->m_stageStar;
}
bool RoleStoryInfo::MeetFavorability(float curFa) const { return data && curFa >= float(data->m_favorablity); }
bool RoleStoryInfo::MeetRoleLevel(float curLv) const { return data && curLv >= float(data->m_roleLevel); }

void RoleInfo::Describe(ClassDescription<RoleInfo>& about) {
    about.ForScripts();
    about.Constructor<int>();
    about.StaticProperty("maxFavorablity", [] { return maxFavorablity; });
    about.State("id", &RoleInfo::id);
    about.State("attrs", &RoleInfo::attrs);
    about.State("skinInfos", &RoleInfo::skinInfos);
    about.State("storyInfos", &RoleInfo::storyInfos);
    about.State("possess", &RoleInfo::possess);
    about.State("name", &RoleInfo::name);
    about.State("level", &RoleInfo::level);
    about.State("curExperience", &RoleInfo::curExperience);
    about.State("maxExperience", &RoleInfo::maxExperience);
    about.State("favorability", &RoleInfo::favorability);
    about.State("curSkinId", &RoleInfo::curSkinId);
    about.Property("curSkinIdx", &RoleInfo::CurSkinIdx);
    about.Property("lvString", &RoleInfo::LvString);
    about.Property("lvNum", &RoleInfo::LvNum);
    about.Operation("GetPrefabName", &RoleInfo::GetPrefabName);
    about.Operation("HeartState", &RoleInfo::HeartState);
    about.Operation("SetRoleViewInfo", &RoleInfo::SetRoleViewInfo);
    about.Operation("SetRolePropertyInfo", &RoleInfo::SetRolePropertyInfo);
    about.Operation("UpgradeLevelLimitInfo", &RoleInfo::UpgradeLevelLimitInfo);
    about.Operation("UnlockRoleSkin", &RoleInfo::UnlockRoleSkin);
    about.Operation("UnlockRoleStory", &RoleInfo::UnlockRoleStory);
}

RoleInfo::RoleInfo(int id) : id(id) {
    ExcelData& tables = *ExcelData::Instance();
    const roleBaseData* row = tables.roleBaseDataDic.Find(id);
    if (!row) {
        Log::Error("there is no rider " + ToText(id));
        return;
    }
    name = row->m_name;
    // Only the current values come from the rider's row. The maxima stay at their default until
    // UpgradeLevelLimitInfo finds a row for the level.
    for (float value : ReadNumbers(row->m_attrs))
        attrs.push_back(std::make_shared<RoleAttributeInfo>(RoleAttributeInfo{.curValue = value}));
    GetDefaultInfo(tables.roleSkinDataDic, skinInfos, id, row->m_skins, "skinId");
    // The first skin is worn from the start, so it can't stay locked. If the ids at the front of
    // the text were unknown, this is the first one that was found.
    if (!skinInfos.empty()) {
        curSkinId = skinInfos.front()->id;
        skinInfos.front()->locked = false;
    }
    GetDefaultInfo(tables.roleStoryDataDic, storyInfos, id, row->m_stroies, "storyId");
}

int RoleInfo::CurSkinIdx() const {
    // The result 0 means either the first skin or none found, so callers always get an index, but
    // have to allow for an empty list.
    auto worn = std::find_if(skinInfos.begin(), skinInfos.end(), [this](auto& skin) { return skin->id == curSkinId; });
    return worn == skinInfos.end() ? 0 : int(worn - skinInfos.begin());
}

std::string RoleInfo::LvString() const {
    if (level >= 4 && level <= 6) return "B";
    return level >= 7 && level <= 9 ? "A" : "C";
}

// Multiples of three are the last step of a grade: level 6 leaves 0 and gives 3, level 7 leaves 1
// and gives 1. Together with LvString these read as B 3 and A 1.
int RoleInfo::LvNum() const { return level % 3 == 0 ? 3 : level % 3; }

std::string RoleInfo::GetPrefabName(int skinIdx) const {
    if (skinInfos.empty()) {
        Log::Error("角色" + ToText(id) + "缺少皮肤列表");
        return "";
    }
    // An index outside the list falls back to the first skin, which exists because the empty list
    // was dealt with above.
    bool isInside = skinIdx >= 0 && skinIdx < int(skinInfos.size());
    const roleSkinData* row = skinInfos[isInside ? skinIdx : 0]->data;
    return row ? row->m_assetName : "";
}

/// Each heart is full after a third of the way; the next one is half then.
int RoleInfo::HeartState(int idx) const {
    // A step is 30. With a favour of 45, heart 1 is full (45 >= 30), heart 2 is half (below 60,
    // but at least 30) and heart 3 is empty (below 60).
    constexpr int step = maxFavorablity / 3;
    if (favorability >= idx * step) return 2;
    // For heart 1 the general rule would compare with 0 and show half a heart to a rider without
    // any favour, so it asks for more than 0.
    bool isBegun = idx == 1 ? favorability > 0 : favorability >= (idx - 1) * step;
    return isBegun ? 1 : 0;
}

void RoleInfo::SetRoleViewInfo(int skinId, int lv, int fa) {
    possess = true;
    curSkinId = skinId;
    level = lv;
    UpgradeLevelLimitInfo(lv);
    favorability = fa;
}

void RoleInfo::SetRolePropertyInfo(int skinId, int lv, int exp, int operate, int reaction, int mechanic, int fa) {
    // Must come before level is overwritten. The limits are looked up only when the level rises;
    // at the same level those already loaded stay.
    if (level < lv) UpgradeLevelLimitInfo(lv);
    curSkinId = skinId;
    level = lv;
    curExperience = exp;
    const int values[] = {operate, reaction, mechanic};
    if (attrs.size() < std::size(values)) Log::Error("rider " + ToText(id) + " has fewer than three attributes");
    // Values are matched to attributes by position, in the order of the array above. With fewer
    // than three attributes the surplus values are dropped, with more the extra attributes keep
    // theirs.
    for (size_t i = 0; i < std::min(attrs.size(), std::size(values)); ++i) attrs[i]->curValue = float(values[i]);
    favorability = fa;
}

void RoleInfo::UpgradeLevelLimitInfo(int newLevel) {
    // The rider and the level form one key: rider 3 at level 7 is row 307. The sum is unsigned, so
    // a very large id wraps round instead of overflowing.
    const roleLevelData* row = ExcelData::Instance()->roleLevelDataDic.Find(int(id * 100u + newLevel));
    // Without a row for that level, the earlier limits and maximum experience stay in force.
    if (!row) return;
    auto limits = ReadNumbers(row->m_attrs);
    if (limits.size() < attrs.size()) Log::Error("level " + ToText(row->m_id) + " of a rider lacks limits");
    for (size_t i = 0; i < std::min(attrs.size(), limits.size()); ++i) attrs[i]->maxValue = limits[i];
    maxExperience = row->m_experience;
}

void RoleInfo::UnlockRoleSkin(int skinId) { Unlock(skinInfos, skinId); }
void RoleInfo::UnlockRoleStory(int storyId) { Unlock(storyInfos, storyId); }
