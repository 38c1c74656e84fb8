// What the view scripts ask of the game because they cannot do it themselves. Work that takes frames reports through a
// script function.
#pragma once

#include <memory>
#include <string>

#include "engine/classes/Value.h"
#include "game/core/Game.h"

class LuaGameInterface {
public:
    using Function = std::shared_ptr<ScriptValue>;

    static void Describe(ClassDescription<LuaGameInterface>& about);

    /// callback(asset); nothing when it is missing. `type` as in AssetManager.
    static void LoadAssetAsync(const std::string& assetBundleName, const std::string& assetName,
                               const std::string& type, Function callback);

    // races and modes
    static void PlayerRecord(int recordIndex);  ///< replays it
    static void EnterGarageMode();
    static void StartPVERace(int /*stageId*/, bool /*skiped*/) {}
    static void StartPVEDialogEnd(const std::string& callback, bool isSuccess);
    static void OnPVERecvPrize(bool isRecv);

    // guides
    static bool IsUIGuiding();
    static void UIGuide(int /*state*/) {}
    static int GetUIGuideCurState();
    static int GetUIGuideNetState();
    static void SetUIGuideNeed2PushWnd(bool isPushWndShow);
    static void SetUIGuideNeed2SignWnd(bool isSignWndShow);
    static bool IsAtUIGuide();
    static void EnterNoobGuide();
    static int GetNoobGuideRewardCarType();

    // texts, names and input
    static std::string GetLanguageText(const std::string& text);  ///< Chinese only; "" for every other language
    static std::string GetRandomPlayerName(int languageType);     ///< 1 Chinese, else English
    static void WriteProfileLog(const std::string& info);
    static Vector3 GetMousePosition();  ///< pixels, z 0
};
