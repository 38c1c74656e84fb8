#pragma once

#include <memory>
#include <utility>
#include <vector>

/// What takes the single managers apart again; each enters itself when it is made.
inline std::vector<void (*)()>& SingletonEnds() {
    static auto* ends = new std::vector<void (*)()>;
    return *ends;
}
/// The newest first. For tests that start the game several times in one process.
inline void DestroyAllSingletons() {
    for (auto ends = std::exchange(SingletonEnds(), {}); !ends.empty(); ends.pop_back()) ends.back()();
}

/// Managers that scripts have ended. One of them may be at work below the script, so the next frame lets go of them.
inline std::vector<std::shared_ptr<void>>& EndedSingletons() {
    static auto* ended = new std::vector<std::shared_ptr<void>>;
    return *ended;
}

/// Base of managers of which there is one: made at the first use of `instance()`, with T's constructor for no arguments.
/// It lives until `Destory()`; the program's end does not take it apart, so managers may use each other to the last.
template <class T>
class Singleton {
public:
    static const std::shared_ptr<T>& instance() {
        auto& stored = Stored();
        if (!stored) {
            stored = std::shared_ptr<T>(new T);
            SingletonEnds().push_back(&Singleton::Destory);
        }
        return stored;
    }
    static void Destory() { Stored().reset(); }  ///< the next use makes a new one
    static void DestoryByScript() { EndedSingletons().push_back(std::exchange(Stored(), nullptr)); }

protected:
    Singleton() = default;

private:
    static std::shared_ptr<T>& Stored() {
        static auto* stored = new std::shared_ptr<T>;
        return *stored;
    }
};
