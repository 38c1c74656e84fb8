/*
 * Writes to the log, frame by frame, whether the renderer found at the start was visible, and adds
 * a line while the main camera culls by occlusion.
 */
#include "game/race/CheckRenderByCamera.h"

#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"

void CheckRenderByCamera::Describe(ClassDescription<CheckRenderByCamera>&) {}

void CheckRenderByCamera::OnStart() { rend = GetComponent<Renderer>(); }

void CheckRenderByCamera::OnFrame() {
    // An object without a renderer is reported as not visible.
    Log::Error(rend && rend->WasVisible() ? "red cube is Visible" : "red cube not Visible");
    if (Ref<Camera> camera = Camera::Main(); camera && camera->usesOcclusionCulling)
        Log::Info("currrent occluson is using");
}
