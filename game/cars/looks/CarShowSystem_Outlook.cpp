// Putting on a look: only what differs from the present one is changed.
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarConfig.h"
#include "game/cars/looks/CarMaterial.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/core/AssetManager.h"

namespace {

// The paint loops run from Body to Together and leave out the wheels, which get their material in
// UpdateCarWheel.
constexpr int bodyParts = int(CarParts::Together) + 1;

/// Resets also when the routine is stopped half way.
struct Busy {
    // The flag belongs to the look, so the look must outlive this guard. In SetCarOutlookData the
    // self pointer is declared earlier and therefore released later.
    explicit Busy(bool& flag) : flag(flag) { flag = true; }
    ~Busy() { flag = false; }
    bool& flag;
};

// Stores the new value in any case and tells whether it differs from the old one.
template <class T>
bool Change(T& to, T value) {
    return std::exchange(to, value) != value;
}

}  // namespace

Routine CarShowSystem::SetCarOutlookData(int material, int color, int skinBody, int glass, int cover, int spoiler,
                                         int wheel) {
    std::shared_ptr<CarShowSystem> self = shared_from_this();
    while (isDressing) co_await NextFrame();
    // Tested after waiting for the turn, since the car may have gone by then. Without a catalogue
    // the stored look stays as it is.
    if (!carConfig || !carScript) co_return;
    // Nothing waits between the loop's last look at the flag and this line, so of several waiting
    // calls one goes on and the others keep waiting.
    Busy busy(isDressing);

    // Remembered because UpdateCarMaterial needs the set worn before to carry its switches over.
    int previous = curOutlookData.materialType;
    bool needsRefresh = false;
    if (material != previous) {
        if (material < 0 || material >= CarMaterLength()) {
            // A wrong material is reported and the present one kept; the other choices of the call
            // are still put on.
            Log::Error("invalid material index : " + ToText(material));
        } else {
            MaterialName(material);
            curOutlookData.materialType = material;
            needsRefresh = true;
        }
    }
    // A new colour takes the same way as a new material. If only the colour differs, old and new
    // type are the same and a set that exists is used again.
    if (Change(curOutlookData.maskColor, color)) needsRefresh = true;
    if (needsRefresh) co_await UpdateCarMaterial(previous);
    if (!carScript) co_return;  // the car went meanwhile

    // Change stands first so that the decal is stored whatever the rest says. A refresh has just
    // put the plain colours on the parts, so an unchanged decal must be applied again to bring its
    // own back.
    if (Change(curOutlookData.bodySkin, skinBody) || (needsRefresh && skinBody != 0)) UpdateCarPaintTexture();
    else if (skinBody == 0 && CurrentSet()) CurrentSet()->SetCarPaintTexture(nullptr);
    if (Change(curOutlookData.coverId, cover)) UpdateCarPart(CarParts::Cover);
    if (Change(curOutlookData.spoilerId, spoiler)) UpdateCarPart(CarParts::Spoiler);
    // WheelFL stands for all four wheels.
    if (Change(curOutlookData.wheelId, wheel)) UpdateCarPart(CarParts::WheelFL);
    if (Change(curOutlookData.glassId, glass)) UpdateCarPart(CarParts::Glass);
}

// --- paint ----------------------------------------------------------------------------------------------------------

Routine CarShowSystem::UpdateCarMaterial(int origMaterial) {
    // The old set is held by a copy, while the new one is a reference to its slot, so that a set
    // made below lands in the array.
    std::shared_ptr<CarMaterial> previous = SetOf(origMaterial), &current = SetOf(curOutlookData.materialType);
    if (!current) {
        current = std::make_shared<CarMaterial>(CarMaterialType(curOutlookData.materialType));
        // Keeps the set alive through the wait, as OnDestroy may empty the slot meanwhile. For the
        // same reason the slot is looked at afresh afterwards.
        std::shared_ptr<CarMaterial> made = current;
        co_await made->Init(carScript, highModel);
    }
    if (!carScript || !CurrentSet()) co_return;
    for (int part = 0; part < bodyParts; ++part) RefreshPart(CarParts(part));
    // The rendering switches reach only the set worn at the time, so the newly worn one has to
    // take them over.
    if (previous) CurrentSet()->TakeSwitchesFrom(*previous);
}

// Needs a present set and a catalogue; both callers make sure of the set, and SetCarOutlookData
// stops early without a catalogue.
void CarShowSystem::RefreshPart(CarParts part) {
    CarMaterial& set = *CurrentSet();
    if (!IsCarComponentExist(part, 0)) return;
    // The material of a cover or spoiler depends on the chosen model, so the set is brought up to
    // date before its material is fetched below.
    if (part == CarParts::Cover || part == CarParts::Spoiler) {
        const char* child = part == CarParts::Cover ? "Cover" : "Spoiler";
        int choice = part == CarParts::Cover ? curOutlookData.coverId : curOutlookData.spoilerId;
        if (Ref<SceneObject> shown = GetCarPart(part, 0)->Place().Find(child))
            set.UpdatePartMaterial(part, *shown, carScript->CarId, choice, highModel);
        else Log::Error(std::string("not find ") + child + " lod [0] for car [" + carScript->Owner().Name() + "]");
    }
    std::shared_ptr<Material> material = set.GetMaterial(part);
    if (!material) return;
    set.SetMaterial(*carScript, part, material);
    if (cubeMap) material->SetTexture("_Cube", cubeMap);
    // These are the plain colours of the material. A decal's colours must be put on after this, as
    // both callers' paths do.
    material->SetColor("_CarPaintColor", carConfig->GetColor(curOutlookData.materialType, curOutlookData.maskColor));
    material->SetColor("_paintColor2", carConfig->GetFlakeColor(curOutlookData.materialType, curOutlookData.maskColor));
    // Opposite values, so exactly one of the two keywords is on.
    material->SetKeyword("SHLIGHTING_ON", !highModel);
    material->SetKeyword("SHLIGHTING_OFF", highModel);
}

/// A decal brings its own two colours for the paint below it.
void CarShowSystem::UpdateCarPaintTexture() {
    int decal = curOutlookData.bodySkin;
    if (decal == 0) {
        if (CurrentSet()) CurrentSet()->SetCarPaintTexture(nullptr);
        SetCarColor(carConfig->GetColor(curOutlookData.materialType, curOutlookData.maskColor),
                    carConfig->GetFlakeColor(curOutlookData.materialType, curOutlookData.maskColor));
        return;
    }
    // 0 means no decal, so with five entries in the list the choices 1 to 4 can be put on.
    bool isInList = decal > 0 && decal < int(carConfig->carPaintTextures.size());
    if (!isInList) {
        Log::Error("curOutlookData.bodySkin is out of range : " + ToText(decal));
        return;
    }
    auto texture = AssetManager::LoadAsset<Texture>("car/" + carScript->CarPrefab,
                                                    CarConfig::GetBodySkinTextureFilename(carScript->CarId, decal));
    if (texture && CurrentSet()) CurrentSet()->SetCarPaintTexture(texture);
    // The colours come from the look file and are set even if the decal texture was not found.
    SetCarColor(carConfig->carPaintTextures[decal].color, carConfig->carPaintTextures[decal].paintColor2);
}

void CarShowSystem::SetCarColor(Color maskColor, Color paintColor2) {
    for (int part = 0; part < bodyParts; ++part)
        if (auto material = GetCarPartMaterial(CarParts(part))) {
            material->SetColor("_CarPaintColor", maskColor);
            material->SetColor("_paintColor2", paintColor2);
        }
}

// --- parts to choose from -------------------------------------------------------------------------------------------

void CarShowSystem::UpdateCarPart(CarParts carPart) {
    // Glass changes its colour, not its object, so there is nothing to load or exchange per level.
    if (carPart == CarParts::Glass) {
        auto glass = GetCarPartMaterial(CarParts::Glass);
        if (!glass) return;
        if (cubeMap) glass->SetTexture("_Cube", cubeMap);
        glass->SetColor("_Color", carConfig->GetGlassColor(curOutlookData.glassId));
        return;
    }
    for (int lod = 0; lod < lodsNum; ++lod) {
        if (!IsCarComponentExist(carPart, lod)) continue;
        if (carPart == CarParts::Cover || carPart == CarParts::Spoiler) {
            UpdateAttachment(carPart, lod);
        } else if (carPart == CarParts::WheelFL) {
            // Each wheel gets an object of its own, because UpdateCarWheel either builds it into
            // the car or destroys it.
            for (CarParts wheel : {CarParts::WheelFL, CarParts::WheelFR, CarParts::WheelBL, CarParts::WheelBR})
                if (Ref<SceneObject> made =
                        CarConfig::LoadWheelObject(carScript->CarId, curOutlookData.wheelId, highModel, lod))
                    UpdateCarWheel(wheel, *made, lod);
        }
    }
    if ((carPart != CarParts::Cover && carPart != CarParts::Spoiler) || !CurrentSet()) return;
    // The new object needs the paint of the worn set. This puts on the plain colours, so a decal
    // is applied again right after.
    RefreshPart(carPart);
    if (curOutlookData.bodySkin > 0) UpdateCarPaintTexture();
}

void CarShowSystem::UpdateAttachment(CarParts carPart, int lod) {
    bool isCover = carPart == CarParts::Cover;
    const char* name = isCover ? "Cover" : "Spoiler";
    Ref<SceneObject> made = isCover
                                ? CarConfig::LoadCoverObject(carScript->CarId, curOutlookData.coverId, highModel)
                                : CarConfig::LoadSpoilerObject(carScript->CarId, curOutlookData.spoilerId, highModel);
    if (!made) return;
    Ref<SceneObject> old = GetCarPart(carPart, lod);
    if (!old) {
        // The object has already been made, so without a place to put it, it must be removed
        // again.
        made->DestroyAtOnce();
        return;
    }
    Transform& place = made->Place();
    // Parent first, then the local pose of the old part, which is relative to that same parent.
    place.SetParentKeepLocal(old->Place().Parent());
    place.SetLocalPosition(old->Place().LocalPosition());
    place.SetLocalRotation(old->Place().LocalRotation());
    if (Ref<SceneObject> shown = place.Find(name)) {
        shown->SetLayer(carScript->Owner().Layer());
        Ref<SceneObject> oldShown = old->Place().Find(name);
        Ref<Renderer> from = oldShown ? oldShown->GetComponent<Renderer>() : nullptr;
        if (Ref<Renderer> to = shown->GetComponent<Renderer>(); to && from) {  // one part serves near and far
            to->shownFrom = from->shownFrom, to->shownUntil = from->shownUntil;
            to->castsShadows = from->castsShadows;
        }
    }
    // The old part goes only now, as its pose, drawing range and shadows were read from it. The
    // new one then takes the name, so that paths such as "LOD0/Cover" lead to it, which
    // RefreshPart relies on.
    old->DestroyAtOnce();
    made->SetName(name);
    ReplaceCarPart(carPart, place, lod);
}

void CarShowSystem::ReplaceCarPart(CarParts carPart, Transform& carPartTransform, int nLod) {
    // The list is updated before the callback, so a listener that asks for the part gets the new
    // one. This happens once for each level of detail.
    lstCarPartsTransform[nLod][int(carPart)] = &carPartTransform;
    onCarPartChange(carPart);
}

// Exchanges only the inner object, "LOD0/Wheel_FL/Wheel" for example. The outer one stays, so the
// collected list remains right and ReplaceCarPart is not needed.
void CarShowSystem::UpdateCarWheel(CarParts carPart, SceneObject& newCarWheel, int lod) {
    Ref<SceneObject> wheel = GetCarPart(carPart, lod),
                     old = carScript->Place().Find(GetCarPartHasMtlObjName(carPart, lod));
    if (!wheel || !old) {
        newCarWheel.DestroyAtOnce();
        return;
    }
    Transform& place = newCarWheel.Place();
    place.SetParentKeepLocal(&wheel->Place());
    place.SetLocalPosition(old->Place().LocalPosition());
    place.SetLocalRotation(old->Place().LocalRotation());
    place.SetLocalScale(old->Place().LocalScale());
    // Takes the old name, so that the next change of wheels finds this object by the same path.
    newCarWheel.SetName(old->Name());
    newCarWheel.SetLayer(carScript->Owner().Layer());
    old->DestroyAtOnce();
    Ref<Renderer> renderer = newCarWheel.GetComponent<Renderer>();
    if (!renderer || !renderer->OwnMaterial()) return;
    if (cubeMap) renderer->OwnMaterial()->SetTexture("_Cube", cubeMap);
    // The set learns of the wheel's own material last, when the reflection is already on it.
    if (CurrentSet()) CurrentSet()->TakeNew(*carScript, carPart, renderer->OwnMaterial());
}
