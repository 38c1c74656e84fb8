#pragma once

#include <memory>

/// Base of managers of which there is one: made at the first use of `instance()`, with T's constructor for no arguments.
/// It lives until `Destory()`; the program's end does not take it apart, so managers may use each other to the last.
template <class T>
class Singleton {
public:
    static const std::shared_ptr<T>& instance() {
        auto& stored = Stored();
        if (!stored) stored = std::shared_ptr<T>(new T);
        return stored;
    }
    static void Destory() { Stored().reset(); }  ///< the next use makes a new one

protected:
    Singleton() = default;

private:
    static std::shared_ptr<T>& Stored() {
        static auto* stored = new std::shared_ptr<T>;
        return *stored;
    }
};
