// Photos of cars for the garage's lists: taken of the finely built model as the player painted it, and kept as files, a folder
// for each player. Cars that he hasn't got have a picture of the game's own.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/classes/Value.h"
#include "game/core/Game.h"

namespace engine {
class Camera;
class RenderTexture;
class Texture;
}  // namespace engine
struct CarProp;

class ShotPhoto {
public:
    static void Describe(ClassDescription<ShotPhoto>& about);

    // what the lists show; null for a car of the player's that was never photographed
    static void AddTexture();  ///< all cars' anew, whenever the garage opens
    static std::shared_ptr<Texture> GetTexture(int carType);
    static void SetTexture(int carType, std::shared_ptr<Texture> tex2D) { texDic.Set(carType, std::move(tex2D)); }
    static std::shared_ptr<Texture> ShowNativeTexture(int photoName);  ///< from its file

    // taking one
    /// `callback` is called with the car's type at once, and again when the photo is there.
    static void CarShot(std::shared_ptr<CarProp> carProp, std::shared_ptr<ScriptValue> callback);
    static void StopShotCoroutine();
    static Ref<Camera> GetShotCamera();
    static void UploadPNG(const std::shared_ptr<RenderTexture>& renderTexture, int fileName);
    static std::string PathForFile(const std::string& filename);
    static void ForgetAll();  ///< of all players

    static inline std::vector<RoutineHandle> saveShotCoroutine;  ///< photos being taken

private:
    static inline OrderedMap<int, std::shared_ptr<Texture>> texDic;  ///< by car type
    static inline Ref<Camera> shotCamera;
};
