#include "game/track/LevelEditComponent.h"

#include "engine/assets/Xml.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/platform/Files.h"
#include "engine/scene/SceneObject.h"

void BornPoint::Describe(ClassDescription<BornPoint>& about) {
    about.Field("position", &BornPoint::position);
    about.Field("forward", &BornPoint::forward);
    about.Field("rotate", &BornPoint::rotate);
}

void LevelEditComponent::Describe(ClassDescription<LevelEditComponent>& about) {
    about.Field("lstBornPoints", &LevelEditComponent::lstBornPoints);
    about.Field("strSceneName", &LevelEditComponent::strSceneName);
    about.Field("circleNum", &LevelEditComponent::circleNum);
}

void LevelEditComponent::AddBornPoint(const BornPoint& point) {
    lstBornPoints.push_back(point);
    Ref<SceneObject> object = SceneObject::Create("Born" + ToText(GetBornPointsNum()), &Place());
    object->Place().SetPose(point.position, point.rotate);
}

const BornPoint* LevelEditComponent::GetBornPoint(int nIndex) const {
    return nIndex >= 0 && nIndex < GetBornPointsNum() ? &lstBornPoints[nIndex] : nullptr;
}

void LevelEditComponent::RemoveBornPoint(int nIndex) {
    if (GetBornPoint(nIndex)) lstBornPoints.erase(lstBornPoints.begin() + nIndex);
}

int LevelEditComponent::GetAreaTriggersNum() const { return int(SceneObject::FindAllByTag("AreaTrigger").size()); }

void LevelEditComponent::SaveSceneConfigToXML(const std::string& xmlFile) const {
    auto vector = [](const char* name, Vector3 v) {
        return XmlNode{.name = name, .attributes = {{"x", ToText(v.x)}, {"y", ToText(v.y)}, {"z", ToText(v.z)}}};
    };
    XmlNode born{.name = "BornPoints"}, end{.name = "EndPoint"};
    for (const BornPoint& point : lstBornPoints)
        born.children.push_back(
            {.name = "Born",
             .children = {vector("position", point.position), vector("rotate", point.rotate.EulerAngles())}});
    if (Ref<SceneObject> trigger = SceneObject::Find("sceneEndTrigger")) {
        const Transform& place = trigger->Place();
        end.children = {vector("position", place.Position()), vector("rotate", place.EulerAngles()),
                        vector("scale", place.LocalScale())};
    } else {
        end.children = {{.name = "position"}, {.name = "rotate"}, {.name = "scale"}};
    }
    XmlNode level{.name = "Level",
                  .attributes = {{"name", strSceneName}, {"circle", ToText(circleNum)}},
                  .children = {born, end}};
    if (!Files::Write(xmlFile, WriteXml(level, "GBK"))) throw Error("the level cannot be written to " + xmlFile);
}
