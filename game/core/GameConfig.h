// The global switches and tuning values of a running game. The start scene carries them, on the object "GameMain", which
// outlives it.
#pragma once

#include <memory>
#include <string>

#include "game/core/Game.h"

struct HotUpdateConfig;

/// What the game is shown in.
enum class LanguageType { UNKNOWN = 0, CN = 1, EN = 2, MAX_COUNT = 3 };

/// Who finds collisions between cars.
enum class CarCarCollisionFeature {
    eUsePhyXCollisionDetect = 0,   ///< the physics engine's contacts
    eUseCustomCollisionDetect = 1  ///< the game's own swept test
};

/// How cars of other players are kept in step in online races.
struct NetSyncOption {
    static void Describe(ClassDescription<NetSyncOption>& about);
    float netSyncSpeedScale = 1.5f;
    float netSyncCarResetPosDistance = 50;
    int netSyncRenderFrameGap = 5;  ///< drawn frames between two states
    bool netSyncForceSyncOnCollision = false;
    bool netSyncCanHitRollOverRemotePlayer = false;  ///< remote cars roll over when hit, as AI cars do
};

/// What a race record holds, and what the last one held.
struct RecordOption {
    static void Describe(ClassDescription<RecordOption>& about);
    int syncFrameGap = 5;  ///< a full frame at least every so many frames
    bool enableSyncOnFrameGap = true;
    bool enableSyncOnCollision = true;
    int totalFrame = 0, recordFrame = 0;
    std::string recordMemSize;
};

class GameConfig final : public Component {
public:
    using CarCarCollisionFeature = ::CarCarCollisionFeature;
    using NetSyncOption = ::NetSyncOption;
    using RecordOption = ::RecordOption;

    static void Describe(ClassDescription<GameConfig>& about);

    static Ref<GameConfig> Instance() { return sInst; }
    static bool IsEnableHotUpdate();
    static bool IsLayerCar(int layer) { return layer == LayerCar || layer == LayerCarLocal; }
    static void InitLayers();  ///< once per process

    // login, servers and network
    bool UseNetWork = true;          ///< false: everything that works without servers
    bool UseSingleLoginMode = true;  ///< from the account login straight into the game
    bool clearLoginInfo = false;
    bool isShowAccount = true, isShowLogout = true, isShowGoCenter = true;
    bool isGoBackLogin = false;
    std::string host;  ///< of the login directory
    int port = 0;
    std::string udpHost;
    int udpPort = 0;
    bool useInternalNetwork = true;    ///< the login directory's first scheme instead of its second
    bool useLocalServerConfig = true;  ///< the built-in server list
    bool enable_reconnect = false;
    bool debug_network = false;
    std::string VersionName = "0.3.0";
    std::string Account, Password;  ///< of the current login; the password is never logged and closed to scripts
    bool isUseSDK = false;
    std::shared_ptr<HotUpdateConfig> hotUpdateCfg;
    uint32_t botCount = 4;  ///< AI cars in a single race

    // logging
    bool enable_log_output = true;
    bool enableUseSendLogToServer = true;
    bool sendLogToServerInEditor = false;
    bool CollectCrashDump = true;
    bool SaveLogToFile = false;
    bool isAutoTest = false;

    // language, presentation and guides
    LanguageType language = LanguageType::CN;
    int loadingImgRandomNum = 5;  ///< one above the last numbered loading picture
    int targetFrameRate = 60;
    int calculateRace = 5;  ///< races that the frame-rate advice looks at, per picture quality
    float minimapCamForwardOffset = 70;
    bool enableUseNoobGuide = false;
    int m_uiGuideFinalStep = 0;
    float bgFadeTime = 0.5f, bgSlaceTime = 0.3f;

    // race, car and graphics
    bool useForceForCalculate = false;  ///< the force-based driving model
    bool enableAutoSetVehicle = true;
    bool enableSyncCarInRenderFrame = false;
    bool enableWheelVibration = false;
    bool execHorzRayCastInRenderFrame = true;
    CarCarCollisionFeature carCarCollisionFeature = CarCarCollisionFeature::eUsePhyXCollisionDetect;
    bool enableCollisionCamera = true;
    float standardTimeScale = 1;
    bool enableUseReverseAlignment = true;  ///< time spent driving the wrong way counts
    bool enableShowCarSkid = true, enableShowCarSmoke = true;
    int maxSkidCount = 50;
    bool enableMultiGhostTrainCars = false;
    bool forceDisableRearViewMirror = false, forceDisableBlurPostFX = false, forceDisableWeather = false;
    NetSyncOption netSyncOption;
    RecordOption syncOption;

    // volumes, multiplied with the player's
    float totalVolumeCoefficient = 1, musicVolumeCoefficient = 1, engineVolumeCoefficient = 1,
          soundVolumeCoefficient = 1;

    static constexpr const char* PROJECT_URL = "";
    static inline std::string UI_PREFAB_URL = "UI/Prefabs/";
    static inline int networkThreadSleepInterval = 10;  ///< ms
    static inline int TRY_SEND_PING_TIME = 6;           ///< s between gate pings
    static inline int ANY_MSG_WAIT_TIME = 30;           ///< s until an unanswered message is sent again
    static inline int CHECK_CLOSE_LINK_TIME = 60;       ///< s without a ping reply until a link counts as dead
    static inline LanguageType S_Language = LanguageType::CN;
    static inline std::shared_ptr<HotUpdateConfig> S_HotUpdateCfg;

    // layers by name, see GlobalStrings; -1 for one that the engine does not know
    static inline int LayerEndline = 0, LayerWaypoint = 0, LayerCar = 0, LayerTrack = 0, LayerTrackFence = 0,
                      LayerCarHeaderCollider = 0, LayerCarHitTrigger = 0, LayerCarEffect = 0, LayerSceneItem = 0,
                      LayerCarLocal = 0, LayerUI = 0, LayerWheel = 0, LayerWheelLocal = 0, LayerMinimap = 0,
                      LayerJumpBoard = 0, LayerDeadZone = 0, LayerDeadCollider = 0, LayerNetShadowCar = 0,
                      LayerCarBody = 0, LayerIgnoreObject = 0, LayerRole = 0;

    void OnCreate() override;
    void OnStart() override;
    void OnDestroyed() override;

private:
    static inline Ref<GameConfig> sInst;
    static inline bool sHasInitLayers = false;
};
