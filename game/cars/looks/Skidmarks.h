// The skid marks on one kind of ground: a ring of sections, drawn as flat strips just above the ground. A full mesh
// stays as it is and the marks go on in the next one; there are only so many, so the oldest marks vanish first.
#pragma once

#include <vector>

#include "engine/base/Math.h"
#include "engine/render/Renderer.h"
#include "game/core/Game.h"

class Skidmarks final : public Component, public DrawHook {
public:
    static void Describe(ClassDescription<Skidmarks>& about);

    /// Continues the trail whose last section is `lastIndex`; -1 begins one. Gives the new section's place, `lastIndex`
    /// when the point is too close to it, -1 for a negative intensity.
    int AddSkidMark(Vector3 pos, Vector3 normal, float intensity, int lastIndex);
    int INST_ID() const { return instID; }

    void OnCreate() override;
    void OnEnabled() override { DrawHook::Add(*this, *this); }
    void OnDisabled() override { DrawHook::Remove(*this); }
    void OnWillDraw(Camera& camera) override;
    void OnDestroyed() override;

    int maxMarks = 1024;         ///< sections of one mesh
    float markWidth = 0.275f;    ///< m
    float groundOffset = 0.02f;  ///< m above the ground
    float minDistance = 0.1f;    ///< m between two sections

private:
    struct MarkSection {
        Vector3 posW, norW;
        Vector3 pos, normal;  ///< in the space of the present mesh, as all that follows
        Vector4 tangent;      ///< across the trail
        Vector3 posl, posr;
        float intensity = 0;
        int lastIndex = -1;
    };

    void GetSkidObject(bool forceCreate);
    int MoveOn(int lastIndex);  ///< to the next mesh, with all open trails
    void RefreshSkidMarkMesh();

    static inline int sInstID = 1;
    int instID = 0;
    int numMarks = 0, drawnMarks = 0;  ///< in the present mesh
    bool updated = true;
    std::vector<MarkSection> skidmarks;
    std::shared_ptr<Mesh> skidMesh;
    Ref<Transform> curSkidTrans;
    int curSkidObjIndex = -1;
};
