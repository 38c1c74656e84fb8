/*
 * Lets scripts repaint a fixed list of objects with one of several materials, and puts the
 * standard material back when the component is destroyed.
 */
#include "game/cars/looks/CarPaintSystem.h"

#include "engine/classes/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"

void CarPaintSystem::Describe(ClassDescription<CarPaintSystem>& about) {
    about.Field("CarPaintMaterial", &CarPaintSystem::CarPaintMaterial);
    about.Field("CarMaterialArray", &CarPaintSystem::CarMaterialArray);
    about.Field("CarObjects", &CarPaintSystem::CarObjects);
    about.ForScripts();
    about.Operation("SetColorToMaterial", &CarPaintSystem::SetColorToMaterial);
}

// Counts from 1: an index of 2 takes CarMaterialArray[1]. An index out of range, an empty slot or
// a missing CarPaintMaterial changes nothing.
void CarPaintSystem::SetColorToMaterial(int nIndex) {
    if (!CarPaintMaterial || nIndex < 1 || nIndex > int(CarMaterialArray.size()) || !CarMaterialArray[nIndex - 1])
        return;
    Paint(CarMaterialArray[nIndex - 1]);
}
void CarPaintSystem::OnDestroyed() { Paint(CarPaintMaterial); }

void CarPaintSystem::Paint(const std::shared_ptr<Material>& material) {
    // Missing objects and those without a renderer are skipped; the rest share the one material.
    for (const Ref<SceneObject>& object : CarObjects)
        if (Ref<Renderer> renderer = object ? object->GetComponent<Renderer>() : nullptr)
            renderer->SetOwnMaterial(material);
}
