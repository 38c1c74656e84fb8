// One rider: a character who drives for the player, with attributes, looks and stories. Built from the tables; the
// server's messages write the player's part of it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/tables/TableNames.h"

struct RoleAttributeInfo {
    static void Describe(ClassDescription<RoleAttributeInfo>& about);
    float curValue = 0;
    float maxValue = 100;  ///< at the rider's level
};

/// Something of a rider's that the player has to earn.
template <class Row>
struct BaseRoleInfo {
    virtual ~BaseRoleInfo() = default;
    virtual void Init(int newId) = 0;  ///< as that row says, and locked

    int id = 0;
    bool locked = true;
    const Row* data = nullptr;  ///< null when the table has no such row
};

struct RoleSkinInfo final : BaseRoleInfo<roleSkinData> {
    static void Describe(ClassDescription<RoleSkinInfo>& about);
    void Init(int newId) override;
};

struct RoleStoryInfo final : BaseRoleInfo<roleStoryData> {
    static void Describe(ClassDescription<RoleStoryInfo>& about);
    void Init(int newId) override;

    // what unlocks it; all false without a row
    bool MeetStageLevel() const;
    bool MeetFavorability(float curFa) const;
    bool MeetRoleLevel(float curLv) const;
};

struct RoleInfo {
    static void Describe(ClassDescription<RoleInfo>& about);
    static constexpr int maxFavorablity = 90;  ///< three full hearts

    /// Without a row of that id the rider has no name, attributes, skins or stories.
    explicit RoleInfo(int id);

    int CurSkinIdx() const;                        ///< 0 when the skin worn is not in the list
    std::string LvString() const;                  ///< grade: "C", "B" or "A", three levels each
    int LvNum() const;                             ///< step within the grade, 1 to 3
    std::string GetPrefabName(int skinIdx) const;  ///< model of that skin, of the first one past the list
    int HeartState(int idx) const;                 ///< of heart 1, 2 or 3: 2 full, 1 half, 0 empty

    void SetRoleViewInfo(int skinId, int lv, int fa);  ///< the player owns the rider
    void SetRolePropertyInfo(int skinId, int lv, int exp, int operate, int reaction, int mechanic, int fa);
    void UpgradeLevelLimitInfo(int newLevel);
    void UnlockRoleSkin(int skinId);
    void UnlockRoleStory(int storyId);

    int id = 0;
    std::vector<std::shared_ptr<RoleAttributeInfo>> attrs;  ///< operation, reaction, mechanics
    std::vector<std::shared_ptr<RoleSkinInfo>> skinInfos;   ///< the first one is never locked
    std::vector<std::shared_ptr<RoleStoryInfo>> storyInfos;
    bool possess = false;  ///< the player's
    std::string name;
    int level = 0;
    int curExperience = 0, maxExperience = 100;  ///< within the level
    int favorability = 0;
    int curSkinId = 0;
};
