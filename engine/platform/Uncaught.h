#pragma once

#include <exception>
#include <functional>

namespace engine {

/// Told of an exception that nobody caught, right before the program ends, on the thread that threw it.
void OnUncaught(std::function<void(const std::exception&)> listener);

}  // namespace engine
