#include "engine/base/Log.h"

#include <cxxabi.h>

#include <cstdio>
#include <cstdlib>
#include <memory>
#include <vector>

namespace engine {

namespace {
struct Entry {
    int number;
    Log::Listener listener;
};
std::vector<Entry> listeners;
int lastNumber = 0;
bool isEnabled = true;

std::string TypeName(const std::type_info& type) {
    int status = 0;
    std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                     &std::free);
    return status == 0 ? name.get() : type.name();
}
}  // namespace

void Log::Write(const std::string& text, LogKind kind, const std::string& stack) {
    if (isEnabled) {
        static const char* const prefix[] = {"error: ", "assert: ", "warning: ", "", "exception: "};
        std::fprintf(stderr, "%s%s%s%s\n", prefix[int(kind)], text.c_str(), stack.empty() ? "" : "\n  ", stack.c_str());
    }
    auto current = listeners;  // a listener may add and remove others
    for (auto& entry : current) entry.listener(text, stack, kind);
}

void Log::CurrentException(const std::string& where) {
    try {
        throw;
    } catch (const std::exception& e) {
        Write(TypeName(typeid(e)) + ": " + e.what(), LogKind::Exception, where);
    } catch (...) {
        Write("unknown exception", LogKind::Exception, where);
    }
}

int Log::AddListener(Listener listener) {
    listeners.push_back({++lastNumber, std::move(listener)});
    return lastNumber;
}

void Log::RemoveListener(int number) {
    std::erase_if(listeners, [number](const Entry& e) { return e.number == number; });
}

void Log::SetEnabled(bool enabled) { isEnabled = enabled; }

}  // namespace engine
