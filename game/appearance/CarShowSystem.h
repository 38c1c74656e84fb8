#pragma once

#include <array>
#include <memory>
#include <string>

#include "game/core/Game.h"

namespace engine { class Light; class Texture; class RenderTexture; }
class BaseCar;

struct CarOutlookData {
    int materialType = 0, maskColor = 0, bodySkin = 0, glassId = 0, coverId = 0, spoilerId = 0, wheelId = 0;
};

class CarShowSystem {
public:
    Routine Init(BaseCar&, bool) { co_await NextFrame(); }
    void OnDestroy() {}
    void UpdateFrame() {}
    Light* GetSpotLight() const { return nullptr; }
    const CarOutlookData& OutlookData() const { return look; }
    Routine SetCarOutlookData(int, int, int, int, int, int, int) { co_await NextFrame(); }
    void GetRandomCarPaint(std::array<int, 7>&) {}
    int GetCarDefault(int) const { return 0; }
    int GetSingleCondition(int, int, int) const { return 0; }
    int CarColorLength(int) const { return 0; }
    int CarMaterLength() const { return 0; }
    int CarWindownLength() const { return 0; }
    int CurOutlookData(int) const { return 0; }
    std::string ColourName(int, int) const { return ""; }
    std::string GlassName(int) const { return ""; }
    std::string MaterialName(int) const { return ""; }
    Transform* GetCarPartTransform(int, int) const { return nullptr; }
    void SetGlassEmissionTexture(const std::shared_ptr<Texture>&) {}
    void SetReflectionMap(const std::shared_ptr<Texture>&) {}
    void SetGlassReflectionMap(const std::shared_ptr<Texture>&) {}
    void SetReflectionCubeRotate(float) {}
    void SetAcceptSpotLight(bool) {}
    void SetSpotLightEnable(bool) {}
    bool IsCarAlphaEnable() const { return false; }
    void SetCarAlphaEnable(bool) {}
    void SetCarAlphaValue(float) {}

    std::shared_ptr<Texture> cubeMap;

private:
    CarOutlookData look;
};
