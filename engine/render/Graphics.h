// The renderer as a whole: quality, copies from texture to texture, the frame.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Math.h"

namespace engine {

class Camera;
class Material;
class RenderTexture;
class Texture;
template <class>
class ClassDescription;

enum class ShadowQuality { Off = 0, HardOnly = 1, All = 2 };

struct QualitySettings {
    static void Describe(ClassDescription<QualitySettings>& about);

    ShadowQuality shadows = ShadowQuality::HardOnly;
    int shadowResolution = 1024;
    float shadowDistance = 60;
    int antiAliasing = 0;  ///< samples of the screen: 0, 2, 4; counts from the next start on
    int pixelLights = 1;
    bool softParticles = false;
};

class Graphics {
public:
    static void Describe(ClassDescription<Graphics>& about);

    static QualitySettings& Quality();
    static Vector2 ScreenSize();  ///< pixels
    static void SetScreenSize(int width, int height);
    static int MemoryMegabytes();
    static std::string DeviceName();

    /// Fills `target` (null: the screen) with `source`, through pass `pass` of `material`, which sees it as "_MainTex".
    static void Copy(const std::shared_ptr<Texture>& source, const std::shared_ptr<RenderTexture>& target,
                     const std::shared_ptr<Material>& material = nullptr, int pass = 0);

    /// The first draw of a thing holds a frame up for as much as 0.1 s: its shader is compiled, its textures are read in.
    /// This gets it over with for all that stands in the scene, shown or not. For the end of a loading time.
    static void PrepareScene(Camera& camera);

    /// Number of the last frame in which anything was drawn; -1 before.
    static int LastDrawnFrame();
    /// What the screen showed last, for pictures and tests.
    static std::shared_ptr<Texture> ReadScreen();
    /// Draws all cameras once, now, at any size. Works wherever pictures can be made, in a constant-step run as well.
    static std::shared_ptr<Texture> DrawPicture(int width, int height);
    static bool IsRecording();  ///< no OpenGL: draws are only listed, see DrawRecord.h

    // for the frame loop
    static void Start();
    static void DrawFrame();  ///< all cameras, then what lies straight on the screen
    static void AskForPicture(std::string file);
    static void Stop();
};

}  // namespace engine
