#pragma once

namespace engine {

/// Random hills that are smooth in both directions, about 0 .. 1 and 0.5 on average; always the same at the same place.
float Noise(float x, float y);

}  // namespace engine
