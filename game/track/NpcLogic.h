// Drives one car of the traffic along a path, by placing it each frame. It stands on a traffic point; the car is below
// it.
#pragma once

#include "game/core/Game.h"

class BaseCar;
class CarDynamicSystem;
class LevelManager;
class PathPoint;
class RoadPath;

class NpcLogic final : public Component {
public:
    static void Describe(ClassDescription<NpcLogic>& about);

    void Init(LevelManager& mgr);
    void UpdateNpc();  ///< once per frame

    void StartNpc();  ///< puts the car on its first point; again next frame while there is no car
    void SetCarAtPoint(int ptID);
    void MoveCar();
    void MoveCarReverse();

    int pathID = -1;       ///< number of the path, from 1
    float horzOffset = 0;  ///< m to the right of the path
    float moveSpeed = 10;  ///< m/s
    int bornIndex = 0;     ///< point of the path
    bool isReverseDir = false;
    bool repeat = true;  ///< after the last point it starts over
    bool pauseOnStart = false;
    bool isPause = false;

private:
    const RoadPath* Path() const;
    bool IsRollingOver() const;
    bool MoveTowards(const PathPoint& from, const PathPoint& to, bool isBackwards);

    Ref<LevelManager> levelMgr;
    Ref<BaseCar> carScript;
    Ref<CarDynamicSystem> carDync;
    int curIndex = 0;        ///< where the current stretch begins
    float distHasMoved = 0;  ///< m along it
    Vector3 lastInterpCurvePos;
    bool hasStart = false;
    Quaternion finalRot;  ///< of the car when it last reached a point
};
