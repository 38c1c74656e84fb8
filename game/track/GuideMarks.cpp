/*
 * Keeps a strip of road marks in a ring of fixed size and draws it as a mesh of four-cornered
 * pieces. Init has to come first, as it makes the ring and takes the mesh and the settings.
 * AddMark then writes a section and links it to the one before; RefreshSkidMarkMesh rebuilds the
 * mesh from these links and notes where each piece begins; UpdateAlphaBlend uses those places to
 * change the colours alone, so it has an effect only after a refresh.
 */
#include "game/track/GuideMarks.h"

#include "engine/classes/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"

void LineObjectPrefab::Describe(ClassDescription<LineObjectPrefab>& about) {
    about.Field("objPrefab", &LineObjectPrefab::objPrefab);
    about.Field("flagType", &LineObjectPrefab::flagType);
    about.Field("lineTextureInfo", &LineObjectPrefab::lineTextureInfo);
}

void GuideInitHelp::Describe(ClassDescription<GuideInitHelp>& about) {
    about.Field("maxMarks", &GuideInitHelp::maxMarks);
    about.Field("markWidth", &GuideInitHelp::markWidth);
    about.Field("groundOffset", &GuideInitHelp::groundOffset);
    about.Field("minDistance", &GuideInitHelp::minDistance);
    about.Field("tiledNum", &GuideInitHelp::tiledNum);
    about.Field("alphaBlendLength", &GuideInitHelp::alphaBlendLength);
    about.Field("spaceLength", &GuideInitHelp::spaceLength);
}

// The settings are kept by pointer and have to outlive the marks; their maxMarks is overwritten
// with the given number. Components that the object already has are used again.
void GuideMarks::Init(SceneObject& root, const LineObjectPrefab& look, GuideInitHelp& help, int maxMarks) {
    guidMarkObj = &root;
    guideInitHelp = &help;
    help.maxMarks = maxMarks;
    marks.assign(maxMarks, {});
    numMarks = headIdx = 0;
    updated = true;
    if (!root.GetComponent<MeshHolder>()) {
        root.AddComponent<MeshHolder>();
        root.SetName("GuideMask");
    }
    markMesh = root.GetComponent<MeshHolder>()->OwnMesh();
    markMesh->name = "GudideMask";
    if (!root.GetComponent<MeshRenderer>()) {
        MeshRenderer& renderer = root.AddComponent<MeshRenderer>();
        renderer.castsShadows = renderer.receivesShadows = false;
    }
    // Without a template, or without a renderer in it, the object keeps the material it has.
    Ref<MeshRenderer> shown = look.objPrefab ? look.objPrefab->Root().GetComponentInWholeTree<MeshRenderer>() : nullptr;
    if (shown) root.GetComponent<MeshRenderer>()->SetSharedMaterial(shown->SharedMaterial());
}

int GuideMarks::AddMark(Vector3 pos, Vector3 normal, float intensity, LineType flagType, float drivingDistace) {
    if (intensity < 0 || marks.empty()) return -1;
    int count = int(marks.size()), slot = numMarks % count;
    // With 20 sections, mark 0 has no section before it, mark 5 follows section 4, and mark 20
    // goes to section 0 again and follows section 19.
    int previous = slot > 0 ? slot - 1 : numMarks >= count ? count - 1 : -1;
    if (previous != -1 && Distance(pos, marks[previous].pos) < guideInitHelp->minDistance) return previous;
    if (numMarks >= count) {  // the ring is full: the oldest goes, and the strip begins at the one after it
        // Mark 20 overwrites section 0, so the strip now begins at section 1. Its link has to be
        // cut, or a piece would be drawn from the newest mark back to it.
        headIdx = (slot + 1) % count;
        marks[headIdx].lastIndex = -1;
    }
    MarkSection& mark = marks[slot];
    mark.pos = pos + normal * guideInitHelp->groundOffset;
    mark.normal = normal;
    mark.intensity = std::min(intensity, 1.0f);
    mark.lastIndex = previous;
    mark.flagType = flagType;
    mark.drivingDistace = drivingDistace;
    if (previous != -1) {
        MarkSection& before = marks[previous];
        // The side lies across the direction of travel and in the plane of the road. With a width
        // of 2 the corners are 1 m to the left and right of the middle.
        Vector3 side = Cross(mark.pos - before.pos, normal).Normalized(),
                half = side * (guideInitHelp->markWidth * 0.5f);
        auto widen = [&](MarkSection& section) {
            section.posl = section.pos + half, section.posr = section.pos - half;
            section.tangent = {side.x, side.y, side.z, 1};
        };
        widen(mark);
        // The first section of a strip had no direction when it was added, so it gets its corners
        // from the second.
        if (before.lastIndex == -1) widen(before);
    }
    updated = true;
    return numMarks++;
}

void GuideMarks::RefreshSkidMarkMesh() {
    // Costs nothing until AddMark, Init or Reset has set the flag again.
    if (!updated || !markMesh || !guidMarkObj) return;
    updated = false;
    ClearMesh();
    // Room for a piece per section. The first section of a strip ends no piece, so some vertices
    // stay unused, and no triangle refers to them.
    size_t vertices = marks.size() * 4;
    markMesh->positions.resize(vertices), markMesh->normals.resize(vertices), markMesh->tangents.resize(vertices);
    markMesh->uvs.resize(vertices), markMesh->uvs2.resize(vertices);
    markMesh->colors.assign(vertices, Color32(0, 0, 0, 0));
    markMesh->triangles.assign(1, {});

    // The object is moved to the oldest section and the vertices are stored relative to it.
    Vector3 origin = marks[headIdx].pos;
    guidMarkObj->Place().SetPosition(origin);
    Vector2 tiles = guideInitHelp->tiledNum;
    int at = 0;
    auto put = [&](Vector3 position, const MarkSection& section, float alpha, Vector2 uv, float kind) {
        markMesh->positions[at] = position - origin;
        markMesh->normals[at] = section.normal;
        markMesh->tangents[at] = section.tangent;
        markMesh->colors[at] = Color{0, 0, 0, alpha};
        markMesh->uvs[at] = uv;
        markMesh->uvs2[at++] = {kind, 0};
    };
    for (MarkSection& mark : marks) {
        mark.vboIdx = -1;
        if (mark.lastIndex == -1) continue;
        const MarkSection& before = marks[mark.lastIndex % int(marks.size())];
        // A mark of intensity 0 hides the whole piece that leads to it instead of letting it fade
        // out, which leaves a clean gap in the strip.
        float startAlpha = mark.intensity == 0 ? 0 : before.intensity;
        // 0 for Road_Guide and 1 for another type, handed on in the second set of texture
        // coordinates.
        float kind = mark.flagType != LineType::Road_Guide;
        uint32_t first = uint32_t(at);
        mark.vboIdx = at;
        put(before.posl, before, startAlpha, {0, 0}, kind);
        put(before.posr, before, startAlpha, {tiles.x, 0}, kind);
        put(mark.posl, mark, mark.intensity, {0, tiles.y}, kind);
        put(mark.posr, mark, mark.intensity, tiles, kind);
        // Two triangles that share the edge between corners 1 and 2. A piece that begins at vertex
        // 8 gets 8, 10, 9 and 9, 10, 11.
        for (uint32_t corner : {0, 2, 1, 1, 2, 3}) markMesh->triangles[0].push_back(first + corner);
    }
    markMesh->Changed();
}

void GuideMarks::UpdateAlphaBlend(float disappearLength, float drivingDistace) {
    if (!markMesh || marks.empty() || markMesh->colors.empty()) return;
    // Grows with the distance ahead. With a blend length of 50, a disappearLength of 20 and a
    // drivingDistace of 100, a mark at 130 gets 0.2, and one at 120 or less gets 0.
    auto fade = [&](const MarkSection& mark) {
        return std::max((mark.drivingDistace - disappearLength - drivingDistace) / guideInitHelp->alphaBlendLength,
                        0.0f);
    };
    // Sets the left and the right corner together, as they lie next to each other in the mesh.
    auto setAlpha = [&](int vertex, float alpha) {
        markMesh->colors[vertex] = markMesh->colors[vertex + 1] = Color{0, 0, 0, alpha};
    };
    int count = int(marks.size());
    float shown = 0;  // m of the strip that have been faded; what lies beyond keeps its full strength
    // Begins at the oldest section and follows the ring; before the ring is full, just the
    // sections filled so far are visited.
    for (int i = 0; i < std::min(numMarks, count) && shown <= guideInitHelp->alphaBlendLength; ++i) {
        const MarkSection& mark = marks[(headIdx + i) % count];
        if (mark.lastIndex == -1) continue;
        const MarkSection& before = marks[mark.lastIndex % count];
        float end = fade(mark) * fade(mark);
        // Keeps the four vertices of the piece within the colours. A section that was never drawn
        // still has -1.
        if (mark.vboIdx >= 0 && mark.vboIdx + 3 < int(markMesh->colors.size())) {
            setAlpha(mark.vboIdx, before.intensity * fade(before));
            setAlpha(mark.vboIdx + 2, mark.intensity * end);
        }
        // Pieces that have vanished don't count, so they don't use up the length over which the
        // strip fades.
        if (end > 0) shown += mark.drivingDistace - before.drivingDistace;
    }
    markMesh->Changed();
}

void GuideMarks::ClearMesh() {
    if (!markMesh) return;
    markMesh->Clear();
    markMesh->Changed();
}

void GuideMarks::Reset() {
    numMarks = headIdx = 0;
    updated = true;
    ClearMesh();
}

// Once the mesh is let go, refreshing and fading return at once, until Init is called again.
void GuideMarks::OnDestroy() {
    numMarks = 0;
    ClearMesh();
    markMesh = nullptr;
    guidMarkObj = nullptr;
}
