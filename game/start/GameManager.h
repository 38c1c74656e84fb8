// Runs the game's frame: network, the current mode, scripts. Also the host of work that spans frames and outlives
// scenes: `GameManager::Instance()->StartRoutine(...)`.
#pragma once

#include <memory>
#include <string>

#include "game/core/GameMode.h"
#include "game/core/MonoSingleton.h"

class GameManager final : public MonoSingleton<GameManager> {
public:
    static void Describe(ClassDescription<GameManager>& about);

    void Initialize();  ///< makes the login mode current and listens to the server

    // modes
    const std::shared_ptr<GameMode>& CurrentMode() const { return currentMode; }
    void SetCurrentMode(std::shared_ptr<GameMode> mode);  ///< the old one's Exist, then the new one's Enter

    // the end of the program
    static bool HasGameDestroy();                  ///< the program has begun to quit
    static bool QuitAppTag() { return bQuitApp; }  ///< the player chose to quit
    static void SetQuitAppTag(bool quit) { bQuitApp = quit; }

    // the local player
    Ref<SceneObject> GetLocalPlayerCar() const;  ///< the one shown in the garage or driven in the race
    void OnUnregistAccount();                    ///< forgets everything of the account that logs out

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
    std::string clientUCode;
    uint32_t roomExist = 100;
};
