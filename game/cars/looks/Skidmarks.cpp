#include "game/cars/looks/Skidmarks.h"

#include "engine/classes/Describe.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/looks/GroundMaterialManager.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"

namespace {

constexpr float longestJoin = 10;  ///< m; a wheel that marked again further on has jumped

int MeshLimit() { return GameConfig::Instance() ? GameConfig::Instance()->maxSkidCount : 50; }

}  // namespace

void Skidmarks::Describe(ClassDescription<Skidmarks>& about) {
    about.Field("maxMarks", &Skidmarks::maxMarks);
    about.Field("markWidth", &Skidmarks::markWidth);
    about.Field("groundOffset", &Skidmarks::groundOffset);
    about.Field("minDistance", &Skidmarks::minDistance);
}

void Skidmarks::OnCreate() {
    if (GameConfig::Instance() && GameConfig::Instance()->maxSkidCount < 2) GameConfig::Instance()->maxSkidCount = 2;
    instID = sInstID++;
    maxMarks = std::max(maxMarks, 2);
    skidmarks.assign(maxMarks, {});
    GetSkidObject(true);
}

void Skidmarks::OnDestroyed() {
    skidMesh.reset();
    while (Place().ChildCount() > 0) {
        SceneObject& last = Place().Child(Place().ChildCount() - 1).Owner();
        last.Place().SetParent(nullptr);
        last.DestroyAtOnce();
    }
}

void Skidmarks::GetSkidObject(bool forceCreate) {
    int count = Place().ChildCount();
    if (!forceCreate && count > 0 && count >= MeshLimit()) {
        curSkidObjIndex = (curSkidObjIndex + 1) % count;
    } else {
        Ref<SceneObject> made = SceneObject::Create("skid_" + std::to_string(count), &Place());
        made->Place().SetPose({}, {});
        made->SetLayer(Owner().Layer());
        auto& renderer = made->AddComponent<MeshRenderer>();
        renderer.castsShadows = false;
        if (Ref<MeshRenderer> own = GetComponent<MeshRenderer>()) renderer.sharedMaterials = own->sharedMaterials;
        made->AddComponent<MeshHolder>().SetOwnMesh(std::make_shared<Mesh>());
        curSkidObjIndex = count;
    }
    Transform& current = Place().Child(curSkidObjIndex);
    curSkidTrans = &current;
    skidMesh = current.Owner().GetComponent<MeshHolder>()->OwnMesh();
}

// --- adding ---------------------------------------------------------------------------------------------------------

int Skidmarks::AddSkidMark(Vector3 pos, Vector3 normal, float intensity, int lastIndex) {
    if (intensity < 0) return -1;
    intensity = std::min(intensity, 1.0f);
    if (numMarks == maxMarks) lastIndex = MoveOn(lastIndex);
    if (lastIndex >= maxMarks) lastIndex = -1;
    if (lastIndex != -1 && (pos - skidmarks[lastIndex].posW).Length() < minDistance) return lastIndex;

    ProfileSample sample("AddSkidMark");
    Vector3 lifted = pos + normal * groundOffset;
    if (numMarks == 0) curSkidTrans->SetPosition(lifted);
    MarkSection& section = skidmarks[numMarks];
    section.posW = lifted, section.norW = normal;
    section.pos = curSkidTrans->PointToLocal(lifted);
    section.normal = curSkidTrans->DirectionToLocal(normal);
    section.intensity = intensity;
    section.lastIndex = lastIndex;
    if (lastIndex != -1) {
        MarkSection& previous = skidmarks[lastIndex];
        Vector3 across = Cross(section.pos - previous.pos, section.normal).Normalized();
        auto widen = [&](MarkSection& one) {
            one.posl = one.pos + across * (markWidth * 0.5f);
            one.posr = one.pos - across * (markWidth * 0.5f);
            one.tangent = {across.x, across.y, across.z, 1};
        };
        widen(section);
        if (previous.lastIndex == -1) widen(previous);
    }
    updated = true;
    return numMarks++;
}

int Skidmarks::MoveOn(int lastIndex) {
    RefreshSkidMarkMesh();  // its last sections, before the ring is used anew
    numMarks = drawnMarks = 0;
    GetSkidObject(false);
    GroundMaterialManager* registry = GroundMaterialManager::GetInstance();
    if (!registry) return -1;

    // all that go on are read before the first one is written: they lie in the same ring
    struct Carried {
        int64_t key;
        int from;
        MarkSection section;
    };
    std::vector<Carried> carried;
    for (auto& [key, index] : registry->LastSkidIndexInfo())
        if (index >= 0 && index < maxMarks && key >> 24 == instID) carried.push_back({key, index, skidmarks[index]});
    int continued = -1;
    for (const Carried& one : carried) {
        if (numMarks == maxMarks) break;
        int moved = AddSkidMark(one.section.posW, one.section.norW, one.section.intensity, -1);
        registry->LastSkidIndexInfo()[one.key] = moved;
        if (one.from == lastIndex && continued == -1) continued = moved;
    }
    return continued;
}

// --- drawing --------------------------------------------------------------------------------------------------------

void Skidmarks::OnWillDraw(Camera&) {
    if (updated) RefreshSkidMarkMesh();
}

void Skidmarks::RefreshSkidMarkMesh() {
    ProfileSample sample("RefreshSkidMarkMesh");
    updated = false;
    if (!skidMesh) return;
    Mesh& mesh = *skidMesh;
    if (drawnMarks == 0) {
        mesh.Clear();
        size_t corners = size_t(maxMarks) * 4;  // all that will ever come: growing would copy what lies there already
        mesh.positions.reserve(corners), mesh.normals.reserve(corners), mesh.tangents.reserve(corners);
        mesh.colors.reserve(corners), mesh.uvs.reserve(corners);
        mesh.triangles.resize(1);
        mesh.triangles[0].reserve(size_t(maxMarks) * 6);
    }
    while (drawnMarks < numMarks) {  // what lies on the road already stays as it is
        const MarkSection& section = skidmarks[drawnMarks++];
        if (section.lastIndex == -1) continue;
        const MarkSection& previous = skidmarks[section.lastIndex];
        if ((section.pos - previous.pos).Length() > longestJoin) continue;
        uint32_t first = uint32_t(mesh.positions.size());
        for (const MarkSection* one : {&previous, &section}) {
            Color32 color{0, 0, 0, uint8_t(one->intensity * 255)};
            mesh.positions.insert(mesh.positions.end(), {one->posl, one->posr});
            mesh.normals.insert(mesh.normals.end(), 2, one->normal);
            mesh.tangents.insert(mesh.tangents.end(), 2, one->tangent);
            mesh.colors.insert(mesh.colors.end(), 2, color);
        }
        mesh.uvs.insert(mesh.uvs.end(), {{0, 0}, {1, 0}, {0, 1}, {1, 1}});
        for (uint32_t corner : {0, 2, 1, 1, 2, 3}) mesh.triangles[0].push_back(first + corner);
    }
    mesh.Changed();
}
