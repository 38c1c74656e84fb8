/*
 * Queues scene loads and unloads and carries out one step of one entry per AdvanceLoads call. Load
 * and Unload only append to `loads`; the active scene stays as it is until AdvanceLoads reaches
 * the entry. A load takes at least two such calls, one to read its asset and one to activate it,
 * while an unload goes straight to activation without an asset. The active Scene is a single
 * instance that is emptied and refilled, so a reference to it outlasts a scene change.
 */
#include "engine/scene/Scenes.h"

#include <algorithm>

#include "engine/assets/TemplateReader.h"
#include "engine/base/Text.h"
#include "engine/classes/Convert.h"
#include "engine/render/Light.h"
#include "engine/scene/SceneStore.h"

namespace engine {

namespace {
Scene active;
std::vector<std::shared_ptr<SceneLoad>> loads;

std::string BundleOf(const std::string& scene) { return "scenes/" + ToLower(scene); }
}  // namespace

std::vector<Ref<SceneObject>> Scene::Roots() const { return {roots.begin(), roots.end()}; }

Scene& Scenes::Active() { return active; }

Delegate<Scene&>& Scenes::Loaded() {
    static Delegate<Scene&> loaded;
    return loaded;
}

bool Scenes::Exists(const std::string& name) {
    for (const std::string& file : Assets::NamesIn(BundleOf(name)))
        if (file == name + ".scene.json") return true;
    return false;
}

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
    // Only loads that would activate by themselves are dropped; one held back stays queued and can
    // still come after the unload.
    std::erase_if(loads, [](auto& load) { return !load->isUnload && load->isActivationAllowed; });
    auto load = std::make_shared<SceneLoad>();
    load->isUnload = true;
    loads.push_back(load);
    return load;
}

void Scenes::DestroyObjects() { SceneStore::KillAll(active); }

void Scenes::Activate(const SceneAsset* asset, const std::string& name) {
    DestroyObjects();
    active.name = name;
    Environment::Current().Reset();
    if (asset) {
        if (asset->environment) {
            AssetResolver resolver(asset->bundle);
            // Filled in before the objects enter, so that their creation callbacks already see
            // this scene's environment.
            FillFields(ClassInfo::Of<Environment>(), &Environment::Current(), *asset->environment, &resolver);
        }
        SceneStore::EnterScene(SceneStore::CopyTree(asset->objects->Root()));
        Environment::Current().Refresh();
    }
}

void Scenes::AdvanceLoads() {
    std::erase_if(loads, [](auto& load) {  // held back, and nobody is left who could let it go
        return !load->isActivationAllowed && load.use_count() == 1;
    });
    // One after another, in the order of asking; one whose activation is held back lets the others pass.
    auto due = std::find_if(loads.begin(), loads.end(),
                            [](auto& load) { return load->isUnload || !load->isRead || load->isActivationAllowed; });
    if (due == loads.end()) return;
    std::shared_ptr<SceneLoad> load = *due;
    if (!load->isUnload && !load->isRead) {
        load->isRead = true;
        load->asset = Assets::Load<SceneAsset>(BundleOf(load->sceneName), load->sceneName + ".scene.json");
        load->progress = 0.9f;
        return;
    }
    // Taken out before activating: callbacks in there may call Load or Unload, which change
    // `loads` and would leave `due` dangling. The local `load` keeps the entry alive meanwhile.
    loads.erase(due);
    Activate(load->asset.get(), load->sceneName);  // a damaged one, which has said so, leaves an empty scene
    // Set before Loaded is raised, so subscribers already find the load done.
    load->isDone = true;
    load->asset.reset();
    if (!load->isUnload) Loaded()(active);
}

void Scenes::Start() {}
void Scenes::Stop() {
    loads.clear();
    active.name.clear();
    Loaded().Clear();
}

}  // namespace engine
