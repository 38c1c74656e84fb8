// A thing on the track that scripts bring to life, such as a boost. The game tells the item's script what happens to
// it, and the script decides what follows.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/audio/SoundInstance.h"
#include "game/core/Game.h"

namespace engine {
class AnimationPlayer;
class Collider;
class Renderer;
class RigidBody;
}  // namespace engine
class BaseCar;
class ItemManager;

class ItemBase final : public Component {
public:
    enum class _State { Null, Ready, Sleep };  ///< hidden; can be activated; counts down until the script wakes it

    static void Describe(ClassDescription<ItemBase>& about);

    // set-up
    void StartSw() {}
    void Init();
    /// Which cars may activate it (a bit per kind of car), how long it sleeps in ms, and the animation, particles and
    /// sound of becoming ready and of being activated.
    void SetAttr(int tf, float time, std::string r_ani, std::string r_fx, std::string r_sx, std::string a_ani,
                 std::string a_fx, std::string a_sx);
    void SetItemMgr(std::shared_ptr<ItemManager> manager) { mgr = std::move(manager); }

    // states
    void DoUpdate();
    void EnterReady();
    void EnterActive(BaseCar* car);
    void EnterActive(SceneObject* car);  ///< not counted
    void EnterSleep();
    void EnterDone();
    void Reset() { EnterDone(); }
    void DoneReadyChange();  ///< hidden to ready and back; a sleeping one sleeps on
    bool isReady() const { return state == _State::Ready; }

    // how it shows
    void SetVisible(bool show);
    void PlayReadyPerform();
    void PlayActivePerform();
    void PerformOverCallBack(std::string callback);
    void ResetPerformance();
    void StopSfx();
    void StopAni();
    void StopVfx(int isActive);

    // its place and body
    void ResetTransform();
    void AddRigidBody(float mass);
    void DeleteRigidBody();

    const std::string& ItemName() const;
    int CarTypeFlag() const { return carTypeFlag; }

    void OnDestroyed() override;

private:
    void PlayPerform(const std::string& ani, const std::string& sfx, const std::string& callback, SceneObject* vfx);
    void PlaySfx(const std::string& sfx);
    void CreateSfxEventInst(const std::string& sfx);
    void CallScript(const char* function) const;

    int _id = 0;
    _State state = _State::Null;
    float sleepTime = 0, curSleepTime = 0;  ///< ms
    int carTypeFlag = 0;
    std::string readyAniName, readySfxName, activeAniName, activeSfxName;
    Ref<SceneObject> readyParticle, activeParticle;
    std::shared_ptr<ItemManager> mgr;
    Ref<AnimationPlayer> _animation;
    SoundInstance _itemEventInst;
    std::vector<Ref<Renderer>> _meshs;
    std::vector<Ref<Collider>> _cols;
    Ref<RigidBody> _rigidBody;
};
