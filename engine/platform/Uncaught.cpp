/*
 * Hooks into std::terminate, passes an uncaught std::exception to the listeners in the order they
 * were added, and then goes on to the handler that was set before.
 */
#include "engine/platform/Uncaught.h"

#include <vector>

namespace engine {

namespace {
std::vector<std::function<void(const std::exception&)>> listeners;
std::terminate_handler before = nullptr;

void Tell() {
    try {
        if (auto thrown = std::current_exception()) std::rethrow_exception(thrown);
    } catch (const std::exception& exception) {
        for (auto& listener : listeners) listener(exception);
    } catch (...) {
    }
    before();
}
}  // namespace

void OnUncaught(std::function<void(const std::exception&)> listener) {
    // Installed once: a second time, Tell would become its own predecessor and call itself without
    // end.
    if (!before) before = std::set_terminate(&Tell);
    listeners.push_back(std::move(listener));
}

}  // namespace engine
