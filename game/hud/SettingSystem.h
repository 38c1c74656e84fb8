// The settings panel: volumes, options of camera and race view, layout of the touch controls, picture quality, and the
// way out of a race. Everything is stored as soon as it is changed; the picture quality takes effect when the panel
// closes.
//
// A group of controls is known by the name of its object. A template may leave out any of them.
#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class Button;
}  // namespace engine

class SettingSystem final : public Component {
public:
    static void Describe(ClassDescription<SettingSystem>& about);

    /// The player chose that option of the group with this name, and it is stored. The race view listens.
    static inline Delegate<const std::string&, int> evtOptionChosen;

    static void RestoreSoundValue();  ///< volumes and the close-up after hits, once at the start of the program
    static int GetCameraIdx();        ///< the chosen view of the race camera, from 1
    static int GetInputPanelType();

    void SaveSettingValueOnQuit();  ///< closes the panel
    void LeaveGame();               ///< out of the race, into the garage
    void SettingHelp();             ///< the publisher's; nothing without him, as the next one
    void SettingGoCenter();
    void SettingBackToLogin();
    void UnregistGame();
    void InitTestStandaloneCfg();  ///< for a template with switches that turn single effects off

    /// Those elements that the indexes name, in their order; indexes beyond the end name none.
    template <class T>
    static void AddDataToOther(const std::vector<T>& needDealList, const std::vector<int>& idxList,
                               std::vector<T>& currentList) {
        currentList.clear();
        for (int index : idxList)
            if (index >= 0 && size_t(index) < needDealList.size()) currentList.push_back(needDealList[size_t(index)]);
    }

    void OnEnabled() override;
    void OnStart() override;

private:
    // volumes
    void InitSlider(SceneObject* group);
    void ShowPercent(SceneObject& group, float value) const;

    // options: one toggle each, of which one is on
    void InitSwitch(SceneObject* group);
    static void OnSwitch(const std::string& group, int option, bool isOn);

    void InitOperate();
    void InitPictures();
    void InitTabs();

    // authored
    Ref<Button> exit, returnGame, leaveGame, restart;
    Ref<Button> help, goCenter, backToLogin;
    std::vector<Ref<SceneObject>> sliders, switches;  ///< their groups
    Ref<SceneObject> operate;                         ///< one toggle per layout of the touch controls
    Ref<SceneObject> picture;                         ///< one toggle per quality, and the button that chooses one
    Ref<SceneObject> subBGsControl;                   ///< the toggles of the pages
    std::vector<Ref<SceneObject>> AllShowPanelList;   ///< the pages
    std::vector<std::string> SubPanelNameList;        ///< tags of their titles
    std::vector<int> AtGamePanelIdxList;              ///< which of them a race shows
    std::vector<int> NoAtGamePanelIdxList;            ///< and the rest of the game
};
