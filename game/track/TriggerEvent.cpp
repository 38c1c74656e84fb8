#include "game/track/TriggerEvent.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/track/ItemBase.h"
#include "game/track/NpcLogic.h"

void TriggerEvent::Describe(ClassDescription<TriggerEvent>& about) {
    about.Field("totalTriggerCount", &TriggerEvent::totalTriggerCount);
    about.Field("lap", &TriggerEvent::lap);
    about.Field("host", &TriggerEvent::host);
    about.Field("hostBaseCar", &TriggerEvent::hostBaseCar);
    about.Field("cond", &TriggerEvent::cond);
    about.Field("condValue", &TriggerEvent::condValue);
    about.Field("mAreaTriggerType", &TriggerEvent::mAreaTriggerType);
    about.Field("ctrlObjList", &TriggerEvent::ctrlObjList);
    about.Field("noobGuideDataIdxString", &TriggerEvent::noobGuideDataIdxString);
    about.Field("guidepostIdx", &TriggerEvent::guidepostIdx);
}

bool TriggerEvent::needCtrlObj() const {
    switch (mAreaTriggerType) {
        case Event_TYPE::OpenLight:
        case Event_TYPE::CloseLight:
        case Event_TYPE::HitStartOperate:
        case Event_TYPE::HitStopOperate:
        case Event_TYPE::StartDuidePost:
        case Event_TYPE::StopDuidePost: return false;
        default: return true;
    }
}

TriggerEvent::CtrlObjInfo::CtrlObjInfo(const Ref<SceneObject>& object)
    : obj(object), isActiveObj(object->IsActiveSelf()) {}

ItemBase* TriggerEvent::CtrlObjInfo::Item() {
    if (!item && obj) item = obj->GetComponentInWholeTree<ItemBase>();
    return item.Get();
}

NpcLogic* TriggerEvent::CtrlObjInfo::NpcCar() {
    if (!npcCar && obj) npcCar = obj->GetComponentInWholeTree<NpcLogic>();
    return npcCar.Get();
}

void TriggerEvent::CtrlObjInfo::ResetState() {
    if (obj) obj->SetActive(isActiveObj);
}
