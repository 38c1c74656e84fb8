// A strip of marks on the road, kept as a ring of sections and drawn as one mesh.
#pragma once

#include <memory>
#include <vector>

#include "engine/assets/Assets.h"
#include "game/core/Game.h"

namespace engine {
class Mesh;
}

enum class LineType { Road_Guide, Road_Drift };

/// How one kind of mark looks: the material of its template.
struct LineObjectPrefab {
    static void Describe(ClassDescription<LineObjectPrefab>& about);

    std::shared_ptr<Template> objPrefab;
    LineType flagType = LineType::Road_Guide;
    std::vector<LineType> lineTextureInfo;
};

struct GuideInitHelp {
    static void Describe(ClassDescription<GuideInitHelp>& about);

    int maxMarks = 20;
    float markWidth = 2;         ///< m
    float groundOffset = 0.08f;  ///< m above the road
    float minDistance = 0.1f;    ///< m; closer marks are left out
    Vector2 tiledNum{1, 1};
    float alphaBlendLength = 50;  ///< m over which marks fade
    float spaceLength = 5;
};

class GuideMarks {
public:
    void Init(SceneObject& root, const LineObjectPrefab& look, GuideInitHelp& help, int maxMarks);
    /// The mark's number, that of the mark before when they lie too close, or -1 for a negative intensity.
    int AddMark(Vector3 pos, Vector3 normal, float intensity, LineType flagType, float drivingDistace);
    void RefreshSkidMarkMesh();  ///< after marks were added
    void UpdateAlphaBlend(float disappearLength, float drivingDistace);
    void Reset();
    void OnDestroy();

private:
    struct MarkSection {
        Vector3 pos, normal, posl, posr;
        Vector4 tangent;
        float intensity = 0, drivingDistace = 0;
        int lastIndex = -1;  ///< the section before it; -1: a strip begins here
        int vboIdx = -1;     ///< first vertex of the piece that ends here
        LineType flagType = LineType::Road_Guide;
    };
    void ClearMesh();

    const GuideInitHelp* guideInitHelp = nullptr;
    std::vector<MarkSection> marks;
    int numMarks = 0;
    int headIdx = 0;  ///< the oldest section
    bool updated = true;
    std::shared_ptr<Mesh> markMesh;
    Ref<SceneObject> guidMarkObj;
};
