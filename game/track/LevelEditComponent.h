// Lays out a level while a track is made, and writes the layout to a file.
#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"

/// A start slot as the level tool keeps it.
struct BornPoint {
    static void Describe(ClassDescription<BornPoint>& about);

    Vector3 position, forward{0, 0, 1};
    Quaternion rotate = Quaternion::LookRotation(Vector3::Up(), Vector3::Forward());
};

class LevelEditComponent final : public Component {
public:
    enum class EditMode { BornBoint, EndPoint, AreaTrigger, TimeTrigger, BaseInfo };
    enum class BornPointMode { Transform, BornPointForward, AddBornPoint, RemoveBornPoint };
    enum class EndPointMode { Transform, AddEndPoint };
    enum class AreaTriggerMode { Transform, AddAreaTrigger, RemoveAreaTrigger };

    static void Describe(ClassDescription<LevelEditComponent>& about);

    void AddBornPoint(const BornPoint& point);  ///< with an object that shows it
    int GetBornPointsNum() const { return int(lstBornPoints.size()); }
    const BornPoint* GetBornPoint(int nIndex) const;  ///< null outside the list
    void RemoveBornPoint(int nIndex);
    int GetAreaTriggersNum() const;
    void SaveSceneConfigToXML(const std::string& xmlFile) const;  ///< throws when it cannot be written

    EditMode mode = EditMode::BornBoint;
    BornPointMode bornEditMode = BornPointMode::Transform;
    EndPointMode endEditMode = EndPointMode::Transform;
    AreaTriggerMode areaTriggerEditMode = AreaTriggerMode::Transform;
    std::vector<BornPoint> lstBornPoints;
    std::string strSceneName = "scene";
    int circleNum = 2;
    BornPoint endPoint;
};
