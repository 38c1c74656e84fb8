#include "engine/scene/Scenes.h"

#include "engine/base/Log.h"
#include "engine/scene/SceneStore.h"

namespace engine {

namespace {
Scene active;
std::vector<std::shared_ptr<SceneLoad>> loads;
}  // namespace

std::vector<Ref<SceneObject>> Scene::Roots() const { return {roots.begin(), roots.end()}; }

Scene& Scenes::Active() { return active; }

Delegate<Scene&>& Scenes::Loaded() {
    static Delegate<Scene&> loaded;
    return loaded;
}

bool Scenes::Exists(const std::string&) { return false; }

std::shared_ptr<SceneLoad> Scenes::Load(const std::string& name) {
    if (!Exists(name)) {
        Log::Error("there is no scene " + name);
        return nullptr;
    }
    auto load = std::make_shared<SceneLoad>();
    load->sceneName = name;
    loads.push_back(load);
    return load;
}

std::shared_ptr<SceneLoad> Scenes::Unload() {
    auto load = std::make_shared<SceneLoad>();
    load->isUnload = true;
    loads.push_back(load);
    return load;
}

void Scenes::AdvanceLoads() {}
void Scenes::Start() {}
void Scenes::Stop() {
    loads.clear();
    active.name.clear();
    Loaded().Clear();
}

}  // namespace engine
