// The scene items of one level.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/track/LevelTypes.h"

namespace engine {
class AnimationClip;
}

class ItemBase;
class LevelManager;

class ItemManager : public std::enable_shared_from_this<ItemManager> {
public:
    static void Describe(ClassDescription<ItemManager>& about);

    Routine setItemList(Ref<LevelManager> mgr, std::vector<LevelObj> listObjs);  ///< places them
    void InitItems();                                                            ///< at each race start
    static void ActiveItem(SceneObject& item, SceneObject& car);                 ///< a car touched an item
    void UpdateItems();
    void ResetItems();
    void ClearItems();

    std::vector<Ref<ItemBase>> items;
    OrderedMap<std::string, std::shared_ptr<AnimationClip>> aniClips;  ///< shared by all items
};
