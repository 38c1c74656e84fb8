// Set-up, the parts of the model, and the rendering switches.
#include "game/cars/looks/CarShowSystem.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarConfig.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/cars/looks/CarMaterial.h"
#include "game/core/ProfileTool.h"
#include "game/core/RaceState.h"
#include "game/core/SceneHost.h"
#include "game/physics/CarDynamicSystem.h"

// Sets a car's look up, keeps its model parts at the driving pose and passes rendering switches on
// to the materials worn now. Init reads the defaults and the look file, collects the parts and
// then waits for three loads that report through one shared record. After that the switches and
// material questions go through CurrentSet(), the set of the present material type, and do nothing
// or answer null or false while there is none. UpdateFrame only marks the pose as old; the next
// OnWillDraw moves the parts. OnDestroy empties the sets and the part list, which turns later
// calls into no-ops.
CarShowSystem::CarShowSystem() = default;
CarShowSystem::~CarShowSystem() = default;

void CarShowSystem::Describe(ClassDescription<CarShowSystem>& about) {
    about.ForScripts();
    about.Operation("GetCarDefault", &CarShowSystem::GetCarDefault);
    // CarMaterLength alone is offered as a property; the rest are operations.
    about.Property("CarMaterLength", &CarShowSystem::CarMaterLength);
    about.Operation("CarColorLength", &CarShowSystem::CarColorLength);
    about.Operation("CarWindownLength", &CarShowSystem::CarWindownLength);
    about.Operation("MaterialName", &CarShowSystem::MaterialName);
    about.Operation("ColourName", &CarShowSystem::ColourName);
    about.Operation("GlassName", &CarShowSystem::GlassName);
    about.Operation("ImageName", &CarShowSystem::ImageName);
    about.Operation("GetPaintLockId", &CarShowSystem::GetPaintLockId);
    about.Operation("GetSingleCondition", &CarShowSystem::GetSingleCondition);
    about.Operation("CurOutlookData", &CarShowSystem::CurOutlookData);
    about.Operation("SetIsGhostCar", &CarShowSystem::SetIsGhostCar);
    about.Operation("SetSpotLightEnable", &CarShowSystem::SetSpotLightEnable);
}

// --- set-up ---------------------------------------------------------------------------------------------------------

Routine CarShowSystem::Init(BaseCar& car, bool bHigh) {
    // shared_from_this() needs an object that a shared_ptr already owns, otherwise it throws.
    std::shared_ptr<CarShowSystem> self = shared_from_this();  // the car may go while this waits
    highModel = bHigh;
    // CollectParts and the loops over levels rely on this number, so it is settled before either
    // runs.
    lodsNum = bHigh ? 1 : 2;
    carScript = &car;
    DrawHook::Add(car, *this);
    // The defaults come first: reading the look file marks default choices by them and takes the
    // starting material type from them.
    SetDefaultConfig();
    LoadFromConfig();
    // InitMaterials uses this set without a test, so it has to exist before the loads start, even
    // when there is no look file.
    if (!CurrentSet())
        SetOf(curOutlookData.materialType) =
            std::make_shared<CarMaterial>(CarMaterialType(curOutlookData.materialType));
    if (Ref<SceneObject> light = car.Place().Find(CarEffectObjectStrings::CAR_FRONT_SPOTLIGHT))
        SpotLight = light->GetComponent<Light>();
    CollectParts();

    // Init and the three loads own this record together, so a load that ends late still has
    // somewhere to report.
    auto loaded = std::make_shared<Loaded>();
    std::string scene = Scenes::Active().Name();
    Component& host = *SceneHost::Instance();
    host.StartRoutine(InitMaterials(loaded));
    // For a CarPrefab of "1001" this asks for "1001_Body_E" in "car/1001".
    host.StartRoutine(InitTexture("car/" + car.CarPrefab, car.CarPrefab + "_Body_E", &CarShowSystem::emissionTexture,
                                  loaded, &Loaded::emissionTexture));
    // Only the bundle name is in lower case: scene "City" gives "scenes/city" and the asset
    // "Cubemap_City_01".
    host.StartRoutine(InitTexture("scenes/" + ToLower(scene), "Cubemap_" + scene + "_01", &CarShowSystem::cubeMap,
                                  loaded, &Loaded::cubeMap));
    while (!loaded->materials || !loaded->emissionTexture || !loaded->cubeMap) co_await NextFrame();

    // light probes: never in the garage, in races where the scene has them
    if (CurrentSet()) CurrentSet()->SetEnableSHLighting(!highModel && SceneObject::Find("_LightProbes"));
}

Routine CarShowSystem::InitMaterials(std::shared_ptr<Loaded> loaded) {
    // The local pointer keeps the set alive while it loads, even if OnDestroy empties its slot.
    // After the wait only the shared record is touched.
    std::shared_ptr<CarMaterial> set = SetOf(curOutlookData.materialType);
    co_await set->Init(carScript, highModel);
    loaded->materials = true;
}

/// A missing one is no error: the look does without.
Routine CarShowSystem::InitTexture(std::string bundle, std::string asset, std::shared_ptr<Texture> CarShowSystem::*to,
                                   std::shared_ptr<Loaded> loaded, bool Loaded::*done) {
    std::shared_ptr<CarShowSystem> self = shared_from_this();
    // A texture that is already there stays, for instance a cube map given through
    // SetGlassReflectionMap before this load began.
    if (!(this->*to) && Assets::Exists(bundle, asset, ClassInfo::Of<Texture>())) {
        auto load = Assets::LoadLater<Texture>(bundle, asset);
        co_await load;
        if (load && load->Result()) this->*to = std::static_pointer_cast<Texture>(load->Result());
    }
    *loaded.*done = true;
}

void CarShowSystem::CollectParts() {
    // Each level starts with empty entries, so a part that the model lacks stays null at its own
    // index and the other indexes still match CarParts.
    lstCarPartsTransform.assign(lodsNum, {});
    for (int lod = 0; lod < lodsNum; ++lod)
        for (int part = 0; part < int(CarParts::Max); ++part)
            if (Ref<SceneObject> found = GetCarPart(CarParts(part), lod))
                lstCarPartsTransform[lod][part] = &found->Place();
}

void CarShowSystem::OnDestroy() {
    // Unhooked first, so that no drawing call comes to a look that is being taken apart.
    DrawHook::Remove(*this);
    for (std::shared_ptr<CarMaterial>& set : carMaterials) {
        if (set) set->Clear();
        set.reset();
    }
    cubeMap.reset();
    lstCarPartsTransform.clear();
}

/// In a race wheels and body follow the driving model, and the name above them the camera.
void CarShowSystem::OnWillDraw(Camera&) {
    // The mark is cleared before the other tests, so several cameras in one frame move the model
    // once, and a mark set outside a race does not linger.
    if (!std::exchange(isPoseOld, false) || !carScript || !RaceState::Current()) return;
    ProfileSample sample("CarShowSystem.UpdateFrame");
    if (CarDynamicSystem* physics = carScript->GetCarDynamicSystem()) physics->TurnWheelModels();
    Vector3 position = carScript->GetCarBodyPhysicPos();
    Quaternion rotation = carScript->GetCarBodyPhysicRot();
    // Every level of detail gets the same pose. The loop ends at Together because the wheels are
    // turned by the driving model above.
    for (PartList& parts : lstCarPartsTransform)
        for (int part = int(CarParts::Body); part <= int(CarParts::Together); ++part) {
            if (!parts[part]) continue;
            parts[part]->SetLocalPosition(position);
            parts[part]->SetLocalRotation(rotation);
        }
    carScript->TurnNameToCamera();
}

// --- parts ----------------------------------------------------------------------------------------------------------

std::string CarShowSystem::GetCarPartName(CarParts part, int lod) {
    // Indexed by the value of CarParts, so the order here must follow that enum. Part WheelFR on
    // level 1 gives "LOD1/Wheel_FR"; a value outside the range gives an empty text.
    static constexpr const char* names[] = {"/Body",     "/Cover",    "/Glass",    "/Spoiler",  "/Mirror",
                                            "/Together", "/Wheel_FL", "/Wheel_FR", "/Wheel_BL", "/Wheel_BR"};
    return part >= CarParts::Body && part < CarParts::Max ? "LOD" + ToText(lod) + names[int(part)] : "";
}

// Covers, spoilers and wheels have the visible object one step further down, as in
// "LOD0/Cover/Cover" or "LOD0/Wheel_FL/Wheel". For the other parts both paths are the same.
std::string CarShowSystem::GetCarPartHasMtlObjName(CarParts part, int lod) {
    std::string name = GetCarPartName(part, lod);
    if (part == CarParts::Cover) return name + "/Cover";
    if (part == CarParts::Spoiler) return name + "/Spoiler";
    return part >= CarParts::WheelFL && part < CarParts::Max ? name + "/Wheel" : name;
}

bool CarShowSystem::IsCarComponentExist(CarParts part, int lod) const {
    return GetCarPartTransform(part, lod) != nullptr;
}

// Searches the model by path on each call, whereas GetCarPartTransform reads the collected list.
// Whoever exchanges a part must therefore keep its name and update the list.
Ref<SceneObject> CarShowSystem::GetCarPart(CarParts carPart, int nLod) const {
    return carScript ? carScript->Place().Find(GetCarPartName(carPart, nLod)) : nullptr;
}

Transform* CarShowSystem::GetCarPartTransform(CarParts carPart, int lod) const {
    // The list is empty before CollectParts and after OnDestroy, so the level is checked against
    // its real size and not against lodsNum.
    bool isKnown =
        lod >= 0 && lod < int(lstCarPartsTransform.size()) && carPart >= CarParts::Body && carPart < CarParts::Max;
    return isKnown ? lstCarPartsTransform[lod][int(carPart)].Get() : nullptr;
}

std::shared_ptr<Material> CarShowSystem::GetCarPartMaterial(CarParts carPart) const {
    return CurrentSet() ? CurrentSet()->GetMaterial(carPart) : nullptr;
}

void CarShowSystem::SetCarPartMaterial(CarParts carPart, const std::shared_ptr<Material>& material) {
    if (carScript && CurrentSet()) CurrentSet()->SetMaterial(*carScript, carPart, material);
}

// --- rendering switches ---------------------------------------------------------------------------------------------

void CarShowSystem::SetGlassReflectionMap(const std::shared_ptr<Texture>& cube) {
    // Kept as well as passed on, because parts and materials put on later take their reflection
    // from this field.
    cubeMap = cube;
    if (CurrentSet()) CurrentSet()->SetGlassReflectionMap(cube);
}
std::shared_ptr<Texture> CarShowSystem::GetDefaultCubeMap() const {
    // Reads what the glass material holds now, which need not be the cubeMap field.
    auto glass = GetCarPartMaterial(CarParts::Glass);
    return glass ? glass->GetTexture("_Cube") : nullptr;
}
void CarShowSystem::SetReflectionCubeRotate(float rotate) {
    if (CurrentSet()) CurrentSet()->SetReflectionCubeRotate(rotate);
}
void CarShowSystem::SetAcceptSpotLight(bool accept) {
    if (CurrentSet()) CurrentSet()->SetAcceptSpotLight(accept);
}
void CarShowSystem::SetIsGhostCar(bool ghost) {
    if (CurrentSet()) CurrentSet()->SetIsGhostCar(ghost);
}
void CarShowSystem::SetCarAlphaEnable(bool enable) {
    if (CurrentSet()) CurrentSet()->SetCarAlphaEnable(enable);
}
void CarShowSystem::SetCarAlphaValue(float alpha) {
    if (CurrentSet()) CurrentSet()->SetAlphaValue(alpha);
}
bool CarShowSystem::IsCarAlphaEnable() const { return CurrentSet() && CurrentSet()->IsCarAlphaEnable(); }

void CarShowSystem::SetMaterialFloatValue(const std::string& strProperty, float fValue, CarParts carPart) {
    if (auto material = GetCarPartMaterial(carPart)) material->SetFloat(strProperty, fValue);
}
void CarShowSystem::SetGlassEmissionTexture(const std::shared_ptr<Texture>& texture) {
    if (auto glass = GetCarPartMaterial(CarParts::Glass)) glass->SetTexture("_EmissionScreenTex", texture);
}
std::shared_ptr<Texture> CarShowSystem::GetDiffuseTexture(CarParts carPart) const {
    auto material = GetCarPartMaterial(carPart);
    return material ? material->MainTexture() : nullptr;
}
std::shared_ptr<Texture> CarShowSystem::GetBodyPaintTexture() const {
    auto body = GetCarPartMaterial(CarParts::Body);
    return body ? body->GetTexture("_DecalPaintTex") : nullptr;
}

Light* CarShowSystem::GetSpotLight() const { return SpotLight.Get(); }
void CarShowSystem::SetSpotLightEnable(bool enable) {
    // Switches the whole object that carries the light, not just the light component.
    if (SpotLight) SpotLight->Owner().SetActive(enable);
}
