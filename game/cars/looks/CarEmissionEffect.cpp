/*
 * Keeps a second, disabled camera that copies the scene's camera and renders a single layer into a
 * texture. OnStart begins loading a material; when it arrives, OnMaterialArrived finds the scene's
 * camera and builds the second camera and its texture, and until then OnWillDraw returns at once.
 * From then on OnWillDraw chooses the bodies, lends them that layer and a glow material for one
 * render, puts back what they had and gives the texture to the glass.
 */
#include "game/cars/looks/CarEmissionEffect.h"

#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/core/AssetManager.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/core/RaceState.h"

namespace {

constexpr const char *materialBundle = "materials", *cameraName = "EmissionObject_CameraObj";
constexpr float raceScale = 0.5f;  ///< of the screen's size; a glow is soft anyway

// Viewport coordinates run from 0 to 1 across the picture, so a point at (0.5, 1.2) is outside. A
// perspective camera also needs the point in front of it; an orthographic one accepts any depth.
bool IsVisibleOn3dCamera(Vector3 point, const Camera& camera) {
    Vector3 at = camera.WorldToViewport(point);
    return at.x > 0 && at.x < 1 && at.y > 0 && at.y < 1 && (at.z > 0 || camera.isOrthographic);
}

}  // namespace

void CarEmissionEffect::OnEnabled() { DrawHook::Add(*this, *this); }
void CarEmissionEffect::OnDisabled() { DrawHook::Remove(*this); }

// The camera object is found by name and is not destroyed here, so it must let go of the texture
// before the texture is destroyed.
void CarEmissionEffect::OnDestroyed() {
    if (cam) cam->targetTexture = nullptr;
    if (emissionBodyTexture) emissionBodyTexture->Destroy();
    emissionBodyTexture.reset();
}

// --- set-up ---------------------------------------------------------------------------------------------------------

void CarEmissionEffect::Create() {
    AssetManager::LoadAssetAsync<Material>(
        materialBundle, "emissionScreen",
        [self = Ref<CarEmissionEffect>(this)](const std::string&, std::shared_ptr<Material> material) {
            if (self) self->OnMaterialArrived(std::move(material));
        });
}

void CarEmissionEffect::OnMaterialArrived(std::shared_ptr<Material> material) {
    if (!material) return;
    emissionMaterial = std::move(material);
    AssetManager::UnLoadAssetBundle(materialBundle);
    float scale = 1;
    if (const RaceState* race = RaceState::Current()) {
        // Leaving early here or below keeps `cam` empty, and OnWillDraw then draws nothing.
        if (!race->traceCameraObj) return;
        camCurrent = race->traceCameraObj->GetComponent<Camera>();
        scale = raceScale;
    } else if (Ref<SceneObject> view = SceneObject::Find("Main Camera")) {
        camCurrent = view->GetComponent<Camera>();
    }
    if (!camCurrent) return;
    CreateCamera(*camCurrent);
    Vector2 size = Graphics::ScreenSize() * scale;
    // In a race a screen of 1920 by 1080 gives a texture of 960 by 540. The lower limit of 1 keeps
    // a tiny or empty screen from asking for a texture without size.
    emissionBodyTexture = std::make_shared<RenderTexture>(std::max(int(size.x), 1), std::max(int(size.y), 1), 24);
    cam->targetTexture = emissionBodyTexture;
}

void CarEmissionEffect::CreateCamera(const Camera& view) {
    Ref<SceneObject> object = SceneObject::Find(cameraName);
    if (!object) object = SceneObject::Create(cameraName);
    cam = &object->GetOrAddComponent<Camera>();
    cam->SetEnabled(false);  // draws when asked to
    cam->clearMode = ClearMode::Color;
    cam->backgroundColor = {0, 0, 0, 0};
    // Sees this layer alone; OnWillDraw moves the chosen bodies onto it just for the render.
    cam->cullingMask = LayerBit(GameConfig::LayerCarBody);
    LookLike(view);
}

// Called again before each render, since the scene's camera moves and may change its lens; the
// glow would otherwise not line up with the view.
void CarEmissionEffect::LookLike(const Camera& view) {
    cam->Place().SetPose(view.Place().Position(), view.Place().Rotation());
    cam->nearPlane = view.nearPlane, cam->farPlane = view.farPlane;
    cam->isOrthographic = view.isOrthographic, cam->orthographicSize = view.orthographicSize;
    cam->fieldOfView = view.fieldOfView;
    cam->SetAspect(view.Aspect());
}

// --- drawing --------------------------------------------------------------------------------------------------------

std::vector<CarEmissionEffect::Body> CarEmissionEffect::ChooseBodies() const {
    std::vector<Body> bodies;
    const RaceState* race = RaceState::Current();
    for (const Ref<BaseCar>& car : race ? race->carList : SceneObject::FindAll<BaseCar>()) {
        if (!car) continue;
        // Until the first picture is drawn, cars without a glow pass as well, so that the first
        // render need not wait for one. Afterwards a car whose glow is off loses the texture on
        // its glass.
        if (!car->EmissionEnable() && hasDrawn) {
            car->GetCarShowSystem()->SetGlassEmissionTexture(nullptr);
            continue;
        }
        Transform* body = car->GetCarShowSystem()->GetCarPartTransform(CarParts::Body, 0);
        Ref<Renderer> renderer = body ? body->Owner().GetComponent<Renderer>() : nullptr;
        if (!renderer) continue;
        Bounds bounds = renderer->WorldBounds();
        // In a race a body is left out when neither of the two opposite corners of its bounds is
        // in view. Outside a race there is no such test.
        if (race && !IsVisibleOn3dCamera(bounds.max, *camCurrent) && !IsVisibleOn3dCamera(bounds.min, *camCurrent))
            continue;
        // Layer and material are noted before OnWillDraw changes them, as they are what it puts
        // back.
        bodies.push_back({car, renderer, body->Owner().Layer(), renderer->OwnMaterial()});
    }
    return bodies;
}

void CarEmissionEffect::OnWillDraw(Camera&) {
    if (!emissionMaterial || !cam || !camCurrent) return;
    std::vector<Body> bodies = ChooseBodies();
    if (bodies.empty()) return;
    hasDrawn = true;
    ProfileSample sample("CarEmissionEffect.OnWillDraw");
    LookLike(*camCurrent);
    emissionBodyTexture->Discard();
    // Drops the copies whose renderer is gone, so the list does not grow as cars come and go.
    std::erase_if(emissionMaterials, [](auto& entry) { return !entry.first; });
    for (Body& body : bodies) {
        auto own = std::find_if(emissionMaterials.begin(), emissionMaterials.end(),
                                [&](auto& entry) { return entry.first == body.renderer; });
        // Each renderer gets a copy of its own because the emission texture set below belongs to
        // one car. The copy is reused in later draws.
        if (own == emissionMaterials.end())
            own = emissionMaterials.insert(own, {body.renderer, emissionMaterial->Copy()});
        own->second->SetTexture("_EmissionTex", body.car->GetCarShowSystem()->GetEmissionTexture());
        body.renderer->SetOwnMaterial(own->second);
        body.renderer->Owner().SetLayer(GameConfig::LayerCarBody);
    }
    cam->Render();
    // Must follow the render at once: otherwise the scene's camera would meet the bodies on the
    // wrong layer and in their glow material.
    for (Body& body : bodies) {
        body.renderer->Owner().SetLayer(body.layer);
        body.renderer->SetOwnMaterial(body.material);
        body.car->GetCarShowSystem()->SetGlassEmissionTexture(emissionBodyTexture);
    }
}
