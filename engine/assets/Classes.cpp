/*
 * Registers the asset classes under the names by which the class registry knows them, starting
 * with Asset.
 */
#include "engine/EngineClasses.h"
#include "engine/assets/TemplateReader.h"
#include "engine/classes/Describe.h"

namespace engine {

void RegisterAssetClasses() {
    RegisterClass<Asset>("Asset");
    RegisterClass<TextAsset>("TextAsset");
    RegisterClass<Template>("Template");
    RegisterClass<SceneAsset>("SceneAsset");
}

}  // namespace engine
