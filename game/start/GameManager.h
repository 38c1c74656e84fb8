// Runs the game's frame: network, the current mode, scripts. Also the host of work that spans frames and outlives
// scenes: `GameManager::Instance()->StartRoutine(...)`.
#pragma once

#include <memory>
#include <string>

#include "game/core/GameMode.h"
#include "game/core/MonoSingleton.h"

class CarRefitModule;
class PlayerInfo;
class PropStorageModule;

class GameManager final : public MonoSingleton<GameManager> {
public:
    static void Describe(ClassDescription<GameManager>& about);
    GameManager();
    ~GameManager() override;

    void Initialize();  ///< makes the login mode current and listens to the server

    // modes
    const std::shared_ptr<GameMode>& CurrentMode() const { return currentMode; }
    void SetCurrentMode(std::shared_ptr<GameMode> mode);  ///< the old one's Exist, then the new one's Enter

    // the end of the program
    static bool HasGameDestroy();                  ///< the program has begun to quit
    static bool QuitAppTag() { return bQuitApp; }  ///< the player chose to quit
    static void SetQuitAppTag(bool quit) { bQuitApp = quit; }

    // the local player
    const std::shared_ptr<PlayerInfo>& GetMyPlayerInfo() const { return myPlayerInfo; }
    const std::shared_ptr<PropStorageModule>& GetPropStorageModule() const { return propStorageModule; }
    const std::shared_ptr<CarRefitModule>& GetCarRefitModule() const { return carRefitModule; }
    std::string GetPlayerPDBID() const;
    Ref<SceneObject> GetLocalPlayerCar() const;  ///< the one shown in the garage or driven in the race
    void InitPropStorageInfo();
    void OnUnregistAccount();  ///< forgets everything of the account that logs out

    // what the server told
    const std::string& ClientUCode() const { return clientUCode; }
    void SetClientUCode(std::string code);
    uint32_t RoomExist() const { return roomExist; }  ///< window type of its last notice
    void SetRoomExist(uint32_t windowType) { roomExist = windowType; }

    // scenes and races
    void LoadScene(std::string strScene);  ///< behind a loading picture, which the scene's own mode removes
    void StartStageRace(int stageId);
    void AddSingleRaceView();
    static std::string GetActiveSceneAssetBundleName();  ///< the bundle that the current scene came from

    // script text for the server to run
    void RequestCommonZoneRunLuaScript(const std::string& script);
    void RequestCommonSocialRunLuaScript(const std::string& /*script*/) {}

    void OnFrame() override;
    void OnGui() override;
    void OnQuit() override {}  ///< stays in place for those who quit after it
    void OnDestroyed() override;

private:
    static inline bool bQuitApp = false;
    std::shared_ptr<GameMode> currentMode;
    std::shared_ptr<PlayerInfo> myPlayerInfo;
    std::shared_ptr<PropStorageModule> propStorageModule;
    std::shared_ptr<CarRefitModule> carRefitModule;
    std::string clientUCode;
    uint32_t roomExist = 100;
};
