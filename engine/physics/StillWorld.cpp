/*
 * Answers rays and searches for near triangles among colliders that stand still, by means of
 * Embree. Add copies a collider's triangles into the world's space as a piece, which goes into the
 * tree of its layer and, if solid, into the tree of solids. Rays walk the layer trees, triggers
 * included; FindNear asks only the solids. Adding and removing merely mark a tree as stale, and
 * the next query that needs it commits it first. A collider that moves or changes afterwards must
 * be removed and added again, for the copy doesn't follow it.
 */
#include "engine/physics/StillWorld.h"

#include <embree3/rtcore.h>

#include <algorithm>
#include <limits>

#include "engine/scene/SceneObject.h"

namespace engine {

StillWorld::StillWorld() : device(rtcNewDevice("threads=1,set_affinity=0")) {}

StillWorld::~StillWorld() {
    // This gives back the reference from rtcNewGeometry; scenes hold references of their own until
    // they are released.
    for (auto& piece : pieces) rtcReleaseGeometry(piece->geometry);
    for (Tree& tree : layers)
        if (tree.scene) rtcReleaseScene(tree.scene);
    if (solids.scene) rtcReleaseScene(solids.scene);
    rtcReleaseDevice(device);
}

void StillWorld::Attach(Tree& tree, Piece& piece, unsigned& id) {
    if (!tree.scene) {
        tree.scene = rtcNewScene(device);
        // Without this flag Embree ignores the filter in a ray's context, and back sides would be
        // hit as well.
        rtcSetSceneFlags(tree.scene, RTC_SCENE_FLAG_CONTEXT_FILTER_FUNCTION);
        rtcSetSceneBuildQuality(tree.scene, RTC_BUILD_QUALITY_MEDIUM);
    }
    // Ids count per scene, so a solid piece has two of them. Embree may hand out the id of a
    // detached geometry again, which is why the entry is overwritten rather than appended.
    id = rtcAttachGeometry(tree.scene, piece.geometry);
    if (tree.byId.size() <= id) tree.byId.resize(id + 1);
    tree.byId[id] = &piece;
    tree.isStale = true;
}

void StillWorld::Detach(Tree& tree, unsigned id) {
    rtcDetachGeometry(tree.scene, id);
    // The slot stays, empty, because the other pieces are found by their index.
    tree.byId[id] = nullptr;
    tree.isStale = true;
}

void StillWorld::Commit(Tree& tree) {
    if (!tree.isStale) return;
    tree.isStale = false;
    rtcCommitScene(tree.scene);
    constexpr float far = std::numeric_limits<float>::max(), margin = 0.1f;
    // Starts inside out, so that the first piece sets both corners. Measuring from scratch lets
    // the box shrink after a removal.
    tree.bounds = {Vector3::One() * far, Vector3::One() * -far};
    for (const Piece* piece : tree.byId) {
        if (!piece) continue;
        tree.bounds.Include(piece->bounds.min - Vector3::One() * margin);
        tree.bounds.Include(piece->bounds.max + Vector3::One() * margin);
    }
}

void StillWorld::Add(Collider& collider) {
    auto piece = std::make_unique<Piece>();
    piece->collider = &collider;
    // The layer, the trigger flag and the triangles are noted as they are now. Remove relies on
    // these notes, so it finds the right trees even if the collider has changed since.
    piece->serial = ++lastSerial;
    piece->layer = collider.Owner().Layer();
    piece->isTrigger = collider.isTrigger;
    piece->vertices = collider.Triangles();
    // Such a collider leaves no piece behind: Contains and Remove will answer false for it.
    if (piece->vertices.empty()) return;
    const Matrix4& toWorld = collider.Place().LocalToWorld();
    for (Vector3& vertex : piece->vertices) vertex = toWorld.Point(vertex);
    for (size_t i = 0; i < piece->vertices.size(); i += 3) {
        const Vector3* v = &piece->vertices[i];
        piece->normals.push_back(Cross(v[1] - v[0], v[2] - v[0]).Normalized());
    }
    piece->bounds = {piece->vertices[0], piece->vertices[0]};
    for (Vector3 vertex : piece->vertices) piece->bounds.Include(vertex);

    piece->geometry = rtcNewGeometry(device, RTC_GEOMETRY_TYPE_TRIANGLE);
    size_t count = piece->vertices.size();
    auto* vertices = static_cast<float*>(rtcSetNewGeometryBuffer(piece->geometry, RTC_BUFFER_TYPE_VERTEX, 0,
                                                                 RTC_FORMAT_FLOAT3, 3 * sizeof(float), count));
    auto* indices = static_cast<unsigned*>(rtcSetNewGeometryBuffer(piece->geometry, RTC_BUFFER_TYPE_INDEX, 0,
                                                                   RTC_FORMAT_UINT3, 3 * sizeof(unsigned), count / 3));
    for (size_t i = 0; i < count; ++i) {
        vertices[3 * i] = piece->vertices[i].x, vertices[3 * i + 1] = piece->vertices[i].y,
                     vertices[3 * i + 2] = piece->vertices[i].z;
        // Each triangle has its own three corners in order, so triangle n starts at vertex 3 * n.
        // FindNear counts on this when it turns a primID into corners.
        indices[i] = unsigned(i);
    }
    rtcCommitGeometry(piece->geometry);
    // Only the low five bits choose the tree: layer 33 would share tree 1. Remove and usedLayers
    // apply the same mask.
    Attach(layers[piece->layer & 31], *piece, piece->idInLayer);
    if (!piece->isTrigger) Attach(solids, *piece, piece->idInSolids);
    usedLayers |= 1u << (piece->layer & 31);
    if (!piece->isTrigger) ++version;
    // The trees keep plain pointers to pieces. They stay valid when this vector grows or is
    // reordered, since each piece lives in its own allocation.
    pieces.push_back(std::move(piece));
}

bool StillWorld::Remove(const Collider& collider) {
    auto found = std::find_if(pieces.begin(), pieces.end(), [&](auto& piece) { return piece->collider == &collider; });
    if (found == pieces.end()) return false;
    Piece& piece = **found;
    // The ids are needed to detach, so the piece must outlive both calls. Swapping with the last
    // one saves moving the rest but changes the order of Pieces().
    Detach(layers[piece.layer & 31], piece.idInLayer);
    if (!piece.isTrigger) Detach(solids, piece.idInSolids), ++version;
    rtcReleaseGeometry(piece.geometry);
    std::swap(*found, pieces.back());
    pieces.pop_back();
    return true;
}

bool StillWorld::Contains(const Collider& collider) const {
    return std::any_of(pieces.begin(), pieces.end(), [&](auto& piece) { return piece->collider == &collider; });
}

namespace {
/// Only front sides count. The library's normal of a clockwise triangle points inwards, so a front hit runs along it.
void KeepFrontSides(const RTCFilterFunctionNArguments* args) {
    for (unsigned i = 0, n = args->N; i < n; ++i) {
        float along = RTCRayN_dir_x(args->ray, n, i) * RTCHitN_Ng_x(args->hit, n, i) +
                      RTCRayN_dir_y(args->ray, n, i) * RTCHitN_Ng_y(args->hit, n, i) +
                      RTCRayN_dir_z(args->ray, n, i) * RTCHitN_Ng_z(args->hit, n, i);
        // A hit stays only if its normal points against the ray: straight down onto a normal
        // pointing up gives -1 and is kept. Zero, a ray along the surface, is dropped.
        if (along >= 0) args->valid[i] = 0;
    }
}
}  // namespace

bool StillWorld::RayCast(Vector3 origin, Vector3 direction, float length, uint32_t mask, RayHit& hit) {
    RTCIntersectContext context;
    rtcInitIntersectContext(&context);
    context.filter = KeepFrontSides;
    RTCRayHit ray{};
    ray.ray.org_x = origin.x, ray.ray.org_y = origin.y, ray.ray.org_z = origin.z;
    ray.ray.dir_x = direction.x, ray.ray.dir_y = direction.y, ray.ray.dir_z = direction.z;
    ray.ray.tfar = length;
    ray.ray.mask = ~0u;
    Vector3 end = origin + direction * length;
    Bounds reach{Min(origin, end), Max(origin, end)};
    Piece* nearest = nullptr;
    // Clears the lowest set bit each time: for layers 2 and 4 the mask 10100 becomes 10000, then
    // 0.
    for (uint32_t left = mask & usedLayers; left; left &= left - 1) {
        Tree& tree = layers[__builtin_ctz(left)];
        Commit(tree);
        if (!tree.bounds.Overlaps(reach))
            continue;  // cheaper than asking the library: few layers cover the whole track
        // A miss leaves the id as it was, and one from the previous layer would then be looked up
        // in the wrong tree.
        ray.hit.geomID = RTC_INVALID_GEOMETRY_ID;
        // Embree shortens tfar to the hit, so later layers can only win by being nearer. With a
        // hit at 6, a wall at 8 in the next layer goes unnoticed and one at 4 replaces it.
        rtcIntersect1(tree.scene, &context, &ray);
        if (ray.hit.geomID == RTC_INVALID_GEOMETRY_ID) continue;
        nearest = tree.byId[ray.hit.geomID];
        hit.normal = {ray.hit.Ng_x, ray.hit.Ng_y, ray.hit.Ng_z};
    }
    if (!nearest) return false;
    hit.collider = nearest->collider;
    hit.distance = ray.ray.tfar;
    // Distances count in lengths of `direction`; they are true distances only if it is a unit
    // vector. On a miss `hit` stays untouched.
    hit.point = origin + direction * hit.distance;
    hit.normal = hit.normal.Normalized();
    return true;
}

void StillWorld::RayCast4(const std::array<Vector3, 4>& origins, Vector3 direction, float length, uint32_t mask,
                          std::array<RayHit, 4>& hits) {
    RTCIntersectContext context;
    rtcInitIntersectContext(&context);
    context.flags = RTC_INTERSECT_CONTEXT_FLAG_COHERENT;
    context.filter = KeepFrontSides;
    RTCRayHit4 rays{};
    alignas(16) int valid[4];
    Bounds reach{origins[0], origins[0]};
    for (int i = 0; i < 4; ++i) {
        // Embree takes -1 for a ray that takes part and 0 for one that sits out, in an array
        // aligned to 16 bytes.
        valid[i] = origins[i].IsFinite() ? -1 : 0;
        rays.ray.org_x[i] = origins[i].x, rays.ray.org_y[i] = origins[i].y, rays.ray.org_z[i] = origins[i].z;
        rays.ray.dir_x[i] = direction.x, rays.ray.dir_y[i] = direction.y, rays.ray.dir_z[i] = direction.z;
        rays.ray.tfar[i] = length;
        rays.ray.mask[i] = ~0u;
        // One box around all four rays, so a single test can skip a layer for the whole packet.
        reach.Include(origins[i]), reach.Include(origins[i] + direction * length);
    }
    for (uint32_t left = mask & usedLayers; left; left &= left - 1) {
        Tree& tree = layers[__builtin_ctz(left)];
        Commit(tree);
        if (!tree.bounds.Overlaps(reach)) continue;
        for (unsigned& id : rays.hit.geomID) id = RTC_INVALID_GEOMETRY_ID;
        rtcIntersect4(valid, tree.scene, &context, &rays);
        for (int i = 0; i < 4; ++i) {
            if (!valid[i] || rays.hit.geomID[i] == RTC_INVALID_GEOMETRY_ID) continue;
            float distance = rays.ray.tfar[i];
            Vector3 normal{rays.hit.Ng_x[i], rays.hit.Ng_y[i], rays.hit.Ng_z[i]};
            // Written again when a later layer has something nearer. The entry of a ray that hits
            // nothing keeps what the caller put there.
            hits[size_t(i)] = {origins[size_t(i)] + direction * distance, normal.Normalized(), distance,
                               tree.byId[rays.hit.geomID[i]]->collider};
        }
    }
}

void StillWorld::FindNear(const OrientedBox& box, Vector3 way, float margin, std::vector<StillTriangle>& found) {
    found.clear();
    if (!solids.scene) return;
    Commit(solids);
    struct Search {
        Tree& tree;
        const OrientedBox& box;
        Vector3 way;
        float margin;
        std::vector<StillTriangle>& found;
    } search{solids, box, way, margin, found};
    Vector3 middle = box.center - way / 2;
    // The box is given at the end of its way, so the ball sits halfway back and covers both ends.
    // Half sizes 2, 1, 2 have length 3; with a way of 4 and a margin of 0.1 the radius is 3 + 2 +
    // 0.1 = 5.1.
    RTCPointQuery query{middle.x, middle.y, middle.z, 0, box.half.Length() + way.Length() / 2 + margin};
    RTCPointQueryContext context;
    rtcInitPointQueryContext(&context);
    auto collect = [](RTCPointQueryFunctionArguments* args) {
        auto& [tree, box, way, margin, found] = *static_cast<Search*>(args->userPtr);
        Piece* piece = tree.byId[args->geomID];
        Vector3 normal = piece->normals[args->primID];
        const Vector3* v = &piece->vertices[args->primID * 3];
        // Most of what lies near is road below the body, out of reach at both ends of its way.
        float reach = box.Radius(normal) + margin, end = Dot(normal, box.center - v[0]);
        // `end` is the height of the box's centre over the triangle's plane, and taking off the
        // way gives the height at the start. Height changes evenly between them, so if both exceed
        // the reach, so does all between. With reach 0.6, a fall from 0.8 to -0.2 is kept.
        if (end <= reach || end - Dot(normal, way) <= reach)
            found.push_back({piece->collider, v[0], v[1], v[2], normal});
        return false;  // the radius stays
    };
    rtcPointQuery(solids.scene, &query, &context, collect, &search);
}

}  // namespace engine
