// Turns the garage's camera around the shown car: one finger orbits, two fingers or the wheel zoom, and the camera never goes
// through the fence. In car-rotation mode one finger turns the car instead.
#pragma once

#include <string>

#include "game/core/Game.h"

namespace engine {
class Transform;
struct Touch;
}  // namespace engine

class CameraRotate final : public Component {
public:
    static void Describe(ClassDescription<CameraRotate>& about);

    void Init(bool isAfterTweening);  ///< takes the camera as it stands; nothing happens without a car
    void UpdateTouch();
    void ToggleRotate();
    static float ClampAngle(float angle, float min, float max);

    void OnStart() override;
    void OnLateFrame() override;
    void OnDestroyed() override;

    // what it turns around
    Ref<Transform> targetObject, carObj;
    Vector3 targetOffset{0, 0.5f, 0};
    bool rotateCar = false;

    // tuning
    float averageDistance = 5, maxDistance = 7, minDistance = 5;  ///< m; the first holds after a new car came on show
    float xSpeed = 100, ySpeed = 100;                             ///< degrees per 100 pixels
    int yMinLimit = 0, yMaxLimit = 30;                            ///< degrees of pitch
    int zoomSpeed = 40;
    float zoomDampening = 5;  ///< each step goes this many fiftieths of the way

    // for scripts only
    Vector3 colourOffset;
    float panSpeed = 0.3f, rotateOnOff = 1;
    bool triggerUI = false;

    // where it stands
    float xDeg = 0, yDeg = 0;
    float currentDistance = 0, desiredDistance = 0;
    Quaternion currentCamRotation, desiredCamRotation, camRotation;
    Quaternion currentCarRotation, desiredCarRotation, carRotation;
    Vector3 position;
    bool isLastTwoFinger = false;
    float lastDist = 0;  ///< pixels between the fingers
    bool hasInitAfterTween = false;

    // the paint view keeps touches of its sliders for itself
    std::string defaultUIName = "ColourPartPanel", currentPanelName;
    Vector2 CannotDrawPosition;

private:
    bool MayTouch();
    float Share() const { return zoomDampening * 0.02f; }
    Vector3 Center() const;
    void Turn(const Touch& finger);
    void Pinch(const Touch& a, const Touch& b);
    void TurnWheel();
    void StepTowardsDistance();
    void PlaceCamera();

    bool isGliding = false;  ///< to where the wheel sent it
};
