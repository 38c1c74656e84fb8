// What would have been drawn, where there is no OpenGL (`EngineSettings::hasGraphics` off). Tests read it; nothing is
// listed, and no camera draws, unless somebody has asked for it.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

class RenderTexture;

struct DrawRecord {
    enum class Kind { Target, Clear, Draw };
    Kind kind = Kind::Draw;
    const RenderTexture* target = nullptr;  ///< null is the screen
    int width = 0, height = 0;              ///< of the drawn part of the target
    // draws
    std::string shader, material, mesh;  ///< a full-screen triangle has no mesh, a list is called "list"
    int pass = 0, queue = 0;
    std::vector<std::string> keywords;
    std::map<std::string, Vector4> values;        ///< what the shader declares, as it sees it
    std::map<std::string, std::string> textures;  ///< their names; a target is called "target <instance id>"
    Matrix4 toWorld;
    size_t triangles = 0;

    static void Start();  ///< forgets what was listed
    static void Stop();
    static bool IsOn();
    static const std::vector<DrawRecord>& All();
    static std::vector<std::string> Shaders();  ///< of the draws, in order
};

}  // namespace engine
