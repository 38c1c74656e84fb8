/*
 * Holds the pictures of cars by type in memory and keeps the player's own photos as files.
 * AddTexture refills the store, from the game's images for locked cars and from files for the
 * others. CarShot starts ViewModels::CreateGarageCar, which builds the car, has it drawn through
 * GetShotCamera and hands the result to UploadPNG, where it goes into memory and onto disk.
 * saveShotCoroutine holds the handles of photos under way, so that StopShotCoroutine can end them.
 */
#include "game/garage/ShotPhoto.h"

#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/platform/Digest.h"
#include "engine/platform/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "game/core/AssetManager.h"
#include "game/core/GameConfig.h"
#include "game/core/SceneHost.h"
#include "game/garage/GarageSystem.h"
#include "game/garage/ViewModels.h"
#include "game/player/PlayerInfo.h"

namespace {

constexpr const char *lockedCars = "ui/images/car", *cameraName = "_ShotTmpCam";

/// The server names the player; his name becomes that of a folder.
std::string FolderName(const std::string& player) {
    // Letters, digits, - and _ stay; another byte becomes % and its hex digits, so "a b" turns
    // into "a%20b" and no slash or dot is left to lead into another folder. The letter is unsigned
    // because std::isalnum mustn't be given a negative value.
    std::string name;
    for (unsigned char letter : player) {
        bool isPlain = std::isalnum(letter) || letter == '-' || letter == '_';
        name += isPlain ? std::string(1, char(letter)) : "%" + ToHex({reinterpret_cast<char*>(&letter), 1});
    }
    return name;
}

}  // namespace

void ShotPhoto::Describe(ClassDescription<ShotPhoto>& about) {
    about.ForScripts();
    about.StaticOperation("AddTexture", &ShotPhoto::AddTexture);
    about.StaticOperation("GetTexture", &ShotPhoto::GetTexture);
    about.StaticOperation("SetTexture", &ShotPhoto::SetTexture);
    about.StaticOperation("ShowNativeTexture", &ShotPhoto::ShowNativeTexture);
    about.StaticOperation("CarShot", &ShotPhoto::CarShot);
    about.StaticOperation("StopShotCoroutine", &ShotPhoto::StopShotCoroutine);
    about.StaticOperation("GetShotCamera", &ShotPhoto::GetShotCamera);
    about.StaticOperation("UploadPNG", &ShotPhoto::UploadPNG);
    about.StaticOperation("PathForFile", &ShotPhoto::PathForFile);
    about.StaticVariable("saveShotCoroutine", &ShotPhoto::saveShotCoroutine);
}

// --- what the lists show --------------------------------------------------------------------------------------------

void ShotPhoto::AddTexture() {
    // Emptied first, so that pictures from an earlier player or lock state don't linger, even when
    // there is no car list.
    texDic.Clear();
    auto& cars = GarageSystem::instance()->CarPropList();
    if (!cars) return;
    for (auto& car : *cars)
        SetTexture(car->carType, car->locked ? AssetManager::LoadAsset<Texture>(lockedCars, ToText(car->carType))
                                             : ShowNativeTexture(car->carType));
}

std::shared_ptr<Texture> ShotPhoto::GetTexture(int carType) {
    auto* found = texDic.Find(carType);
    return found ? *found : nullptr;
}

std::shared_ptr<Texture> ShotPhoto::ShowNativeTexture(int photoName) {
    auto bytes = Files::Read(PathForFile(ToText(photoName)));
    auto photo = bytes ? Texture::FromPicture(*bytes) : nullptr;
    // A missing or unreadable file leaves the entry in texDic untouched.
    if (!photo) return nullptr;
    photo->name = ToText(photoName);
    SetTexture(photoName, photo);
    return photo;
}

std::string ShotPhoto::PathForFile(const std::string& filename) {
    std::string folder = Files::DataFolder() + "/ShotPhoto" + FolderName(PlayerInfo::PDBID());
    // Done on each call, so even a mere attempt to read a photo creates the player's folder.
    Files::MakeFolder(folder);
    return folder + "/" + FolderName(filename);
}

void ShotPhoto::ForgetAll() {
    // Goes by the start of the name, which the folders of all players share. Pictures in texDic
    // stay.
    for (const std::string& name : Files::List(Files::DataFolder()))
        if (name.starts_with("ShotPhoto")) Files::Delete(Files::DataFolder() + "/" + name);
}

// --- taking one -----------------------------------------------------------------------------------------------------

void ShotPhoto::CarShot(std::shared_ptr<CarProp> carProp, std::shared_ptr<ScriptValue> callback) {
    if (!carProp) return;
    saveShotCoroutine.push_back(SceneHost::Instance()->StartRoutine(ViewModels::CreateGarageCar(carProp, callback)));
    if (callback) callback->Call({carProp->carType});
}

void ShotPhoto::StopShotCoroutine() {
    // The list is emptied before the handles are stopped, so nothing that Stop sets off can change
    // the vector being walked through.
    for (RoutineHandle& photo : std::exchange(saveShotCoroutine, {})) photo.Stop();
}

Ref<Camera> ShotPhoto::GetShotCamera() {
    if (shotCamera) return shotCamera;
    Ref<SceneObject> object = SceneObject::Find(cameraName);
    if (!object) {
        object = SceneObject::Create(cameraName);
        object->KeepAcrossScenes();
        object->AddComponent<Camera>().fieldOfView = 20;
    }
    shotCamera = &object->GetOrAddComponent<Camera>();
    shotCamera->SetEnabled(false);  // draws when asked to
    shotCamera->clearMode = ClearMode::Color;
    shotCamera->backgroundColor = {0, 0, 0, 0};
    shotCamera->cullingMask = LayerBit(GameConfig::LayerDeadCollider);
    object->Place().SetLocalPosition({5.26f, 1.07f, -0.87f});
    object->Place().SetLocalEulerAngles({2.78f, 270, -0.33f});
    shotCamera->lensShift = {0, -0.1f};  // from there, tall cars and their wings would be cut off
    return shotCamera;
}

void ShotPhoto::UploadPNG(const std::shared_ptr<RenderTexture>& renderTexture, int fileName) {
    if (!renderTexture) return;
    // The pixels are copied into a texture of their own, so the caller may release renderTexture
    // afterwards, as CreateCarCallback does.
    auto photo = renderTexture->ReadBack();
    SetTexture(fileName, photo);
    Files::Write(PathForFile(ToText(fileName)), photo->ToPng());
    // Finished photos are cleared out here; those still running keep their handles for
    // StopShotCoroutine.
    std::erase_if(saveShotCoroutine, [](const RoutineHandle& photo) { return !photo.IsRunning(); });
}
