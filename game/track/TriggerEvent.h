#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"

class ItemBase;
class NpcLogic;

/// What happens in a trigger area, to whom, when and how often.
struct TriggerEvent {
    enum class Host_Type { All, LocalPlayer, AIPlayer, AINPC };
    enum class Cond_Type { Enter, Exit, Stay };
    enum class Event_TYPE {
        EnterActive,
        EnterReady,
        EnterDone,
        ReadyOrDone,  // scene items
        OpenLight,
        CloseLight,  // the cars' lights on the road
        ActiveCtrlList,
        UnActiveCtrlList,  // objects shown and hidden
        ActiveOperateIndicate,
        UnActiveOperateIndicate,  // the race view's operation indicator
        StartNPCCar,
        StopNPCCar,  // traffic
        HitStartOperate,
        HitStopOperate,
        StartDuidePost,
        StopDuidePost,  // lessons and turn hints of the newbie race
    };

    /// One controlled object.
    struct CtrlObjInfo {
        explicit CtrlObjInfo(const Ref<SceneObject>& object);
        ItemBase* Item();
        NpcLogic* NpcCar();
        void ResetState();

        Ref<SceneObject> obj;
        bool isActiveObj = true;  ///< as the level was made

    private:
        Ref<ItemBase> item;
        Ref<NpcLogic> npcCar;
    };

    static void Describe(ClassDescription<TriggerEvent>& about);
    bool needCtrlObj() const;

    int totalTriggerCount = 0;  ///< times between two race starts; 0: without limit
    int triggeredCount = 0;
    int lap = 0;  ///< completed laps of the car; 0: any
    Host_Type host = Host_Type::All;
    Ref<SceneObject> hostBaseCar;  ///< only the car directly below this object; never asked of the player
    Cond_Type cond = Cond_Type::Enter;
    int condValue = 0;  ///< ms to stay
    Event_TYPE mAreaTriggerType = Event_TYPE::EnterActive;
    std::vector<Ref<SceneObject>> ctrlObjList;
    std::vector<CtrlObjInfo> ctrlObjInfoList;
    std::string noobGuideDataIdxString;  ///< lessons, separated by ";"
    int guidepostIdx = 0;
};
