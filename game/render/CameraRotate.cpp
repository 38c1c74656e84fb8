/*
 * Orbits a camera around a target by touch or mouse wheel, or turns the car instead while
 * rotateCar is set. Init takes angles and distance from the current pose, and OnLateFrame lets
 * input through only once no tween moves the camera. UpdateTouch then picks Turn, Pinch or
 * TurnWheel by the number of fingers. These change the wanted angles and distance;
 * StepTowardsDistance eases the distance, and PlaceCamera puts the camera there, in front of any
 * fence.
 */
#include "game/render/CameraRotate.h"

#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/scene/LayerMask.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiEvents.h"
#include "game/core/GameConfig.h"
#include "game/ui/UIManager.h"

void CameraRotate::Describe(ClassDescription<CameraRotate>& about) {
    about.ForScripts();
    about.Field("targetObject", &CameraRotate::targetObject);
    about.Field("carObj", &CameraRotate::carObj);
    about.Field("targetOffset", &CameraRotate::targetOffset);
    about.Field("colourOffset", &CameraRotate::colourOffset);
    about.Field("averageDistance", &CameraRotate::averageDistance);
    about.Field("maxDistance", &CameraRotate::maxDistance);
    about.Field("minDistance", &CameraRotate::minDistance);
    about.Field("xSpeed", &CameraRotate::xSpeed);
    about.Field("ySpeed", &CameraRotate::ySpeed);
    about.Field("yMinLimit", &CameraRotate::yMinLimit);
    about.Field("yMaxLimit", &CameraRotate::yMaxLimit);
    about.Field("zoomSpeed", &CameraRotate::zoomSpeed);
    about.Field("panSpeed", &CameraRotate::panSpeed);
    about.Field("zoomDampening", &CameraRotate::zoomDampening);
    about.Field("rotateOnOff", &CameraRotate::rotateOnOff);
    about.State("xDeg", &CameraRotate::xDeg);
    about.State("yDeg", &CameraRotate::yDeg);
    about.State("currentDistance", &CameraRotate::currentDistance);
    // The registered name differs from the member's, so a rename here would break whoever looks it
    // up as DesireDist.
    about.State("DesireDist", &CameraRotate::desiredDistance);
    about.State("rotateCar", &CameraRotate::rotateCar);
    about.State("triggerUI", &CameraRotate::triggerUI);
    about.Operation("Init", &CameraRotate::Init);
    about.Operation("ToggleRotate", &CameraRotate::ToggleRotate);
    about.Operation("UpdateTouch", &CameraRotate::UpdateTouch);
}

void CameraRotate::OnStart() { Init(false); }
void CameraRotate::OnDestroyed() { Log::Info("CameraRotate destroy!"); }

void CameraRotate::Init(bool isAfterTweening) {
    if (!targetObject || !carObj) return;
    camRotation = currentCamRotation = desiredCamRotation = Place().Rotation();
    carRotation = currentCarRotation = desiredCarRotation = carObj->Rotation();
    Vector3 forward = Place().Forward();
    // Yaw from the view direction: looking along +x gives 90, along +z gives 0. Turn adds to this
    // angle, so it has to match the pose first.
    xDeg = std::atan2(forward.x, forward.z) * radiansToDegrees;
    yDeg = Angle(Vector3::Up(), Place().Up());
    // After a tween the distance is measured where the camera came to rest; with the old value the
    // first touch would make it jump. The measured value replaces averageDistance for later calls
    // too.
    if (isAfterTweening) averageDistance = (Place().Position() - Center()).Length();
    currentDistance = desiredDistance = averageDistance;
    isGliding = false;
}

void CameraRotate::ToggleRotate() { rotateCar = !rotateCar; }

float CameraRotate::ClampAngle(float angle, float min, float max) {
    // Takes off one turn at most, then clamps: with limits 0 and 80, 370 becomes 10 and 100
    // becomes 80.
    if (angle < -360) angle += 360;
    if (angle > 360) angle -= 360;
    return std::clamp(angle, min, max);
}

void CameraRotate::OnLateFrame() {
    // A running tween owns the camera. The first frame after it only reads the new pose, and input
    // counts from the next frame on.
    if (Tweens::IsTweening(Place())) {
        hasInitAfterTween = false;
    } else if (!hasInitAfterTween) {
        Init(true);
        hasInitAfterTween = true;
    } else if (MayTouch()) {
        UpdateTouch();
        triggerUI = false;
    }
}

bool CameraRotate::MayTouch() {
    currentPanelName = UIManager::instance()->GetCurPanelName();
    if (currentPanelName != defaultUIName) return true;
    // Zero means not measured yet, and until the area is found its height blocks nothing. Once
    // measured, the size is kept and not read again. With a height of 300, a pointer at y 250 is
    // refused and one at 300 passes.
    if (CannotDrawPosition == Vector2()) {
        Ref<SceneObject> view = UIManager::instance()->GetUI(defaultUIName);
        Ref<SceneObject> sliders = UIManager::FindChild(view.Get(), "ColorSildeArea");
        if (sliders && sliders->Place().IsRect()) CannotDrawPosition = sliders->Rect().Size();
    }
    return Input::PointerPosition().y >= CannotDrawPosition.y;
}

// --- fingers --------------------------------------------------------------------------------------------------------

namespace {
/// What is pressed in a view is no business of the camera's; the car itself is.
bool IsOnView(Vector2 point) {
    Ref<SceneObject> under = UiEvents::ObjectAt(point);
    return under && under->GetComponentInParents<Canvas>();
}
}  // namespace

void CameraRotate::UpdateTouch() {
    const std::vector<Touch> fingers = Input::Touches();
    // Forgets the last pinch, so that the next one does not compare with an old finger distance.
    if (fingers.size() != 2) isLastTwoFinger = false;
    if (fingers.empty()) TurnWheel();
    // The start position decides: a drag that began on a view never turns anything, even after
    // leaving it, and one that began outside goes on across a view.
    if (fingers.size() == 1 && fingers[0].phase == TouchPhase::Moved && !IsOnView(fingers[0].startPosition))
        Turn(fingers[0]);
    if (fingers.size() == 2) Pinch(fingers[0], fingers[1]);
}

void CameraRotate::Turn(const Touch& finger) {
    // Both angles move before the mode is chosen, so camera and car share them across
    // ToggleRotate. A drag of 50 with a speed of 2 adds 1 degree.
    xDeg += finger.deltaPosition.x * xSpeed * 0.01f;
    yDeg = ClampAngle(yDeg - finger.deltaPosition.y * ySpeed * 0.01f, float(yMinLimit), float(yMaxLimit));
    if (rotateCar || !targetObject) {
        if (!carObj) return;
        currentCarRotation = carObj->Rotation();
        desiredCarRotation = Quaternion::Euler(0, xDeg, 0);
        // Starts from the car's actual rotation and goes only part of the way per call. Only yaw
        // is wanted, so the goal is an upright car.
        carRotation = Nlerp(currentCarRotation, desiredCarRotation, Share());
        return carObj->SetRotation(carRotation);
    }
    currentCamRotation = Place().Rotation();
    desiredCamRotation = Quaternion::Euler(yDeg, xDeg, 0);
    camRotation = Nlerp(currentCamRotation, desiredCamRotation, Share());
    Place().SetRotation(camRotation);
    desiredDistance -= Input::WheelDelta().y * 0.02f * zoomSpeed * std::fabs(desiredDistance);
    StepTowardsDistance();
    PlaceCamera();
}

void CameraRotate::Pinch(const Touch& a, const Touch& b) {
    float distance = (a.position - b.position).Length(), amount = 0;
    // The first frame of a pinch has no earlier distance to compare with and gives 0. Fingers
    // going from 200 to 250 apart give 1.
    if (std::exchange(isLastTwoFinger, true)) amount = (distance - lastDist) * 0.02f;
    // Stored before the return below, so that a pinch made while the car is being turned leaves no
    // jump behind.
    lastDist = distance;
    bool isMoving = a.phase == TouchPhase::Moved || b.phase == TouchPhase::Moved;
    if (rotateCar || !targetObject || !isMoving) return;
    // Scaled by the distance, so zooming slows down close to the target: amount 1, zoomSpeed 4 and
    // distance 6 bring it 3 nearer.
    desiredDistance -= amount * zoomSpeed * 0.125f * std::fabs(desiredDistance);
    StepTowardsDistance();
    PlaceCamera();
}

/// The wheel stands for two fingers. It turns by single notches, and the camera glides on until it is there.
void CameraRotate::TurnWheel() {
    float notches = Input::WheelDelta().y;
    if (notches != 0 && IsOnView(Input::PointerPosition())) notches = 0;  // it scrolls a list there
    if (rotateCar || !targetObject || (notches == 0 && !isGliding)) return;
    // A fixed step, unlike the pinch: two notches take a wanted distance of 5 to 4.5.
    desiredDistance -= notches * 0.25f;
    StepTowardsDistance();
    PlaceCamera();
    isGliding = std::fabs(currentDistance - desiredDistance) > 0.005f;
}

void CameraRotate::StepTowardsDistance() {
    // The inner max keeps the bounds in order, which std::clamp requires, if maxDistance is set
    // below minDistance.
    desiredDistance = std::clamp(desiredDistance, minDistance, std::max(minDistance, maxDistance));
    currentDistance = Lerp(currentDistance, desiredDistance, Share());
}

// --- the camera -----------------------------------------------------------------------------------------------------

Vector3 CameraRotate::Center() const { return targetObject->Position() + targetOffset; }

void CameraRotate::PlaceCamera() {
    // Points from the centre back to the camera, against the view direction.
    Vector3 center = Center(), way = -(camRotation * Vector3::Forward()).Normalized();
    RayHit hit;
    // A fence within reach at 3 puts the camera at 2.9. Setting both distances stops the easing
    // from pushing on into the fence and ends a wheel glide.
    if (Physics::RayCast(center, way, currentDistance, LayerBit(GameConfig::LayerTrackFence), hit))
        currentDistance = desiredDistance = hit.distance - 0.1f;
    position = center + way * currentDistance;
    Place().SetPosition(position);
}
