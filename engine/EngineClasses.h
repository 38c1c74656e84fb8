#pragma once

namespace engine {

/// Makes every class of the engine known by name. Each folder adds its own list.
void RegisterEngineClasses();

void RegisterSceneClasses();
void RegisterAssetClasses();
void RegisterPhysicsClasses();
void RegisterUiClasses();
void RegisterTweenClasses();
void RegisterAnimationClasses();
void RegisterAudioClasses();
void RegisterRenderClasses();
void RegisterScriptClasses();

}  // namespace engine
