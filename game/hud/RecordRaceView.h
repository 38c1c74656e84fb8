// The view of a replay: pause, speed, camera, the keys that the recorded player held, and the way out.
#pragma once

#include <array>
#include <memory>

#include "game/core/Game.h"

namespace engine {
class Slider;
class Text;
}  // namespace engine
class BaseCar;
class CarRecordDrive;
class FadeInOutAnimatorNumber;

class RecordRaceView final : public Component {
public:
    static void Describe(ClassDescription<RecordRaceView>& about);
    RecordRaceView();
    ~RecordRaceView() override;

    void OnStart() override;
    void OnLateFrame() override;
    void OnDestroyed() override;

    void OnBtnPlayClick();  ///< goes on, or pauses
    void OnBtnRestartClick();
    void OnBtnQuickPlayClick();
    void OnBtnSlowPlayClick();
    void OnBtnCameraClick();
    void OnBtnExitClick();
    void OnSaveRecord();
    void OnCancelSave();

private:
    /// A key of the recorded player: one image while it is held, another one else.
    struct KeyImage {
        void Show(bool isHeld) const;
        Ref<SceneObject> plain, bright;
    };
    KeyImage FindKey(const char* name) const;
    Ref<SceneObject> Bind(const char* name, void (RecordRaceView::*handler)());
    CarRecordDrive* ReplayDrive() const;  ///< null when the car is driven by something else
    void SetSpeed(int index);
    void ShowPaused(bool isPaused);
    void CountDown();
    void Leave();

    static constexpr std::array<float, 5> timeScales{0.25f, 0.5f, 1, 1.5f, 2};
    static constexpr int normalSpeed = 2;
    int curTimeScale = normalSpeed;
    Ref<SceneObject> btnPlay, btnPause;
    Ref<Text> txtTimeScale, txtCameraIndex;
    Ref<Slider> progressRaceTime;
    KeyImage left, right, nitro, brake;
    std::unique_ptr<FadeInOutAnimatorNumber> countDown;  ///< to the start; none when the view has no picture for it
    Ref<BaseCar> localCar;
};
