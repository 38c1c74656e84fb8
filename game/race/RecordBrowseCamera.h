// Volumes of the track that, while a replayed car drives through them, show it from a place of their own.
#pragma once

#include <vector>

#include "game/core/Game.h"

class SmoothFollowCamera;

class RecordBrowseCamera final : public Component {
public:
    enum class LookType {
        eLookCarAtFixPoint = 0,
        eLookForwardAtCarSide = 1,
        eLookBackAtCarFront = 2,
        eLookDownAtCarTop = 3,
    };
    static void Describe(ClassDescription<RecordBrowseCamera>& about);
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    LookType lookType = LookType::eLookCarAtFixPoint;
    Vector3 offset;   ///< from the car, along its own axes
    Vector3 viewPos;  ///< of the fixed point
};

class RecordBrowseCameraManager {
public:
    static RecordBrowseCameraManager& Instance();

    void Init(SmoothFollowCamera& traceCam);  ///< when a chase camera starts
    void Add(RecordBrowseCamera& camera);
    void Remove(RecordBrowseCamera& camera);
    void Update();  ///< after the chase camera has placed itself
    Ref<SmoothFollowCamera> TraceCamera() const { return traceCamera; }

private:
    Ref<SmoothFollowCamera> traceCamera;
    std::vector<Ref<RecordBrowseCamera>> browseCams;  ///< those that hold the followed car, in order of entry
};
