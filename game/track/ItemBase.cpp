#include "game/track/ItemBase.h"

#include "engine/animation/AnimationClip.h"
#include "engine/animation/AnimationPlayer.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/core/AudioCommon.h"
#include "game/core/RaceState.h"
#include "game/track/ItemManager.h"
#include "game/ui/LuaManager.h"

using AudioSounds::AudioCommon;

void ItemBase::Describe(ClassDescription<ItemBase>& about) {
    about.ForScripts();
    about.Operation("StartSw", &ItemBase::StartSw);
    about.Operation("Init", &ItemBase::Init);
    about.Operation("SetAttr", &ItemBase::SetAttr);
    about.Operation("DoUpdate", &ItemBase::DoUpdate);
    about.Operation("EnterDone", &ItemBase::EnterDone);
    about.Operation("EnterReady", &ItemBase::EnterReady);
    about.Operation("EnterActive", [](ItemBase& item, BaseCar* car) { item.EnterActive(car); });
    about.Operation("EnterActive", [](ItemBase& item, SceneObject* car) { item.EnterActive(car); });
    about.Operation("EnterSleep", &ItemBase::EnterSleep);
    about.Operation("DoneReadyChange", &ItemBase::DoneReadyChange);
    about.Operation("Reset", &ItemBase::Reset);
    about.Operation("ResetTransform", &ItemBase::ResetTransform);
    about.Operation("AddRigidBody", &ItemBase::AddRigidBody);
    about.Operation("DeleteRigidBody", &ItemBase::DeleteRigidBody);
    about.Operation("PlayReadyPerform", &ItemBase::PlayReadyPerform);
    about.Operation("PlayActivePerform", &ItemBase::PlayActivePerform);
    about.Operation("SetVisible", &ItemBase::SetVisible);
    about.Operation("StopSfx", &ItemBase::StopSfx);
    about.Operation("StopAni", &ItemBase::StopAni);
    about.Operation("StopVfx", &ItemBase::StopVfx);
    about.Property("ItemName", &ItemBase::ItemName);
    about.Property("CarTypeFlag", &ItemBase::CarTypeFlag);
    about.Property("isReady", &ItemBase::isReady);
    about.State("ItemMgr", &ItemBase::mgr);
    about.NotForScripts();
    about.Operation("PerformOverCallBack", &ItemBase::PerformOverCallBack);  // the end of a clip calls it
}

const std::string& ItemBase::ItemName() const { return Owner().Name(); }

void ItemBase::Init() {
    _id = InstanceId();
    _animation = GetComponent<AnimationPlayer>();
    _meshs.clear();
    for (auto& renderer : Owner().GetComponentsInWholeTree<MeshRenderer>()) _meshs.push_back(renderer);
    _cols = Owner().GetComponentsInWholeTree<Collider>();
}

void ItemBase::SetAttr(int tf, float time, std::string r_ani, std::string r_fx, std::string r_sx, std::string a_ani,
                       std::string a_fx, std::string a_sx) {
    carTypeFlag = tf, sleepTime = time;
    readyAniName = std::move(r_ani), readySfxName = std::move(r_sx);
    activeAniName = std::move(a_ani), activeSfxName = std::move(a_sx);
    for (const std::string& name : {activeAniName, readyAniName}) {
        if (name.empty() || !mgr || mgr->aniClips.Contains(name)) continue;
        if (auto clip = Assets::Load<AnimationClip>("levels", name)) mgr->aniClips.Add(name, clip);
        Assets::Unload("levels");
    }
    if (auto particle = r_fx.empty() ? nullptr : Place().Find(r_fx)) readyParticle = particle;
    if (auto particle = a_fx.empty() ? nullptr : Place().Find(a_fx)) activeParticle = particle;
}

// --- states ---------------------------------------------------------------------------------------------------------

void ItemBase::CallScript(const char* function) const {
    Guarded("ItemBase", [&] { LuaManager::CallMethod(ItemName(), function, {_id}); });
}

void ItemBase::DoUpdate() {
    if (state != _State::Sleep) return;
    curSleepTime -= Time::FrameTime() * 1000;
    if (curSleepTime <= 0) CallScript("OnSleepOver");  // again each frame, until the script moves the item on
}

void ItemBase::EnterReady() {
    state = _State::Ready;
    CallScript("OnReady");
    curSleepTime = sleepTime;
}

void ItemBase::EnterActive(BaseCar* car) {
    Value activator = car ? Value(Ref<Object>(car)) : Value();
    Guarded("ItemBase", [&] { LuaManager::CallMethod(ItemName(), "OnActive", {_id, activator}); });
    if (_rigidBody && car && car->CarRacingStatisticInfo()) ++car->CarRacingStatisticInfo()->HitSceneObjRollOverCount;
    if (ItemName().compare(0, 9, "Int_boost") != 0) return;
    RaceState* race = RaceState::Current();
    if (race && race->localCarScript && race->localCarScript->CarRacingStatisticInfo())
        ++race->localCarScript->CarRacingStatisticInfo()->TriggerBoostCount;
}

void ItemBase::EnterActive(SceneObject* car) {
    Ref<BaseCar> script = car ? car->GetComponent<BaseCar>() : nullptr;
    Value activator = script ? Value(Ref<Object>(script)) : Value();
    Guarded("ItemBase", [&] { LuaManager::CallMethod(ItemName(), "OnActive", {_id, activator}); });
}

void ItemBase::EnterSleep() {
    state = _State::Sleep;  // the countdown goes on from what EnterReady loaded
    CallScript("OnSleep");
}

void ItemBase::EnterDone() {
    state = _State::Null;
    SetVisible(false);
    ResetPerformance();
}

void ItemBase::DoneReadyChange() {
    if (state == _State::Null) EnterReady();
    else if (state == _State::Ready) EnterDone();
}

// --- how it shows ---------------------------------------------------------------------------------------------------

void ItemBase::SetVisible(bool show) {
    for (auto& renderer : _meshs)
        if (renderer) renderer->SetEnabled(show);
    for (auto& collider : _cols)
        if (collider) collider->SetEnabled(show);
}

void ItemBase::ResetPerformance() {
    if (activeParticle) activeParticle->SetActive(false);
    if (readyParticle) readyParticle->SetActive(false);
    if (_animation) {
        for (auto& clip : std::vector(_animation->clips)) _animation->Pose(clip->name, 0);
        if (_animation->clip) _animation->Pose(_animation->clip->name, 0);
        _animation->Stop();
    }
    StopSfx();
}

void ItemBase::PlayReadyPerform() { PlayPerform(readyAniName, readySfxName, "OnReadyOver", readyParticle.Get()); }
void ItemBase::PlayActivePerform() { PlayPerform(activeAniName, activeSfxName, "OnActiveOver", activeParticle.Get()); }

void ItemBase::PlayPerform(const std::string& ani, const std::string& sfx, const std::string& callback,
                           SceneObject* vfx) {
    ResetPerformance();
    if (ani.empty() || !_animation) {
        PerformOverCallBack(callback);
    } else {
        if (auto* clip = mgr ? mgr->aniClips.Find(ani) : nullptr) {
            _animation->AddClip(*clip);
            _animation->clip = *clip;
        }
        if (auto shown = _animation->clip) {
            _animation->AddEvent(shown->name, shown->length, "PerformOverCallBack", callback);
            _animation->Play(shown->name);
        } else {
            PerformOverCallBack(callback);
        }
    }
    if (vfx) vfx->SetActive(true);
    PlaySfx(sfx);
}

void ItemBase::PerformOverCallBack(std::string callback) { CallScript(callback.c_str()); }

void ItemBase::PlaySfx(const std::string& sfx) {
    if (!AudioCommon::IsValidEvent(sfx)) return;
    if (!_itemEventInst.IsValid()) {
        CreateSfxEventInst(sfx);
    } else if (_itemEventInst.Path() != sfx) {
        _itemEventInst.Detach();
        _itemEventInst.Release();
        CreateSfxEventInst(sfx);
    }
    float volume = AudioCommon::SoundVolume();
    if (volume <= 0) return;
    _itemEventInst.Start();
    _itemEventInst.SetVolume(volume);
}

void ItemBase::CreateSfxEventInst(const std::string& sfx) {
    _itemEventInst = Audio::Create(sfx);
    _itemEventInst.AttachTo(Owner());
}

void ItemBase::StopSfx() { _itemEventInst.StopAtOnce(); }

void ItemBase::StopAni() {
    if (_animation) _animation->Stop();
}

void ItemBase::StopVfx(int isActive) {
    if (Ref<SceneObject> particle = isActive < 1 ? readyParticle : activeParticle) particle->SetActive(false);
}

// --- its place and body ---------------------------------------------------------------------------------------------

void ItemBase::ResetTransform() {
    Place().SetLocalPosition({});
    Place().SetLocalRotation({});
}

void ItemBase::AddRigidBody(float mass) {
    _rigidBody = &Owner().GetOrAddComponent<RigidBody>();
    _rigidBody->SetVelocity({});
    _rigidBody->SetAngularVelocity({});
    _rigidBody->SetMass(mass);
}

void ItemBase::DeleteRigidBody() {
    if (_rigidBody) SceneObject::Destroy(*_rigidBody);
    _rigidBody = nullptr;
}

void ItemBase::OnDestroyed() {
    _itemEventInst.StopAtOnce();
    _itemEventInst.Release();
}
