// The files of the folder "shaders", made part of the program by the build: the engine draws without any content.
#pragma once

#include <vector>

namespace engine {

struct BuiltInShader {
    const char *name, *text;
};
const std::vector<BuiltInShader>& BuiltInShaders();  ///< "*.shader"
extern const char* const shaderPrelude;              ///< "Prelude.glsl"

}  // namespace engine
