// The loaded scenes and how one gives way to the next.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Delegate.h"
#include "engine/base/Ref.h"
#include "engine/scene/Routine.h"

namespace engine {

class SceneAsset;
class SceneObject;

class Scene {
public:
    const std::string& Name() const { return name; }
    /// Objects without a parent, in order.
    std::vector<Ref<SceneObject>> Roots() const;

private:
    friend class Scenes;
    friend class SceneObject;
    friend class SceneStore;
    friend class Transform;
    std::string name;
    std::vector<SceneObject*> roots;
};

/// A scene load under way; routines can wait for it. Progress stops at 0.9 until activation is allowed.
class SceneLoad final : public WaitObject {
public:
    bool KeepWaiting() override { return !isDone; }
    bool IsDone() const { return isDone; }
    float Progress() const { return isDone ? 1.0f : progress; }
    const std::string& SceneName() const { return sceneName; }

    bool isActivationAllowed = true;

private:
    friend class Scenes;
    std::string sceneName;
    float progress = 0;
    bool isDone = false, isUnload = false, isRead = false;
    std::shared_ptr<SceneAsset> asset;
};

class Scenes {
public:
    static Scene& Active();
    /// Loads the scene of that name from the bundle "scenes/" + lower-case name. Its objects run their creation
    /// callbacks, it becomes the active scene, `loaded` is raised, and only then the starts follow. All that is not
    /// kept across scenes goes first. Null, with a log line, when there is no such scene.
    static std::shared_ptr<SceneLoad> Load(const std::string& name);
    /// Leaves an empty scene. One that was just about to come doesn't any more.
    static std::shared_ptr<SceneLoad> Unload();
    static bool Exists(const std::string& name);

    static Delegate<Scene&>& Loaded();  ///< subscribers may unsubscribe and change everything inside

    // for the frame loop
    static void AdvanceLoads();
    static void Start();
    static void Stop();

private:
    static void DestroyObjects();
    static void Activate(const SceneAsset* asset, const std::string& name);
};

}  // namespace engine
