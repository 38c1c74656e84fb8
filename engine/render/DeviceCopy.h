// What the renderer keeps for a texture, mesh or shader. It dies with its owner, and a copy of the owner starts
// without.
#pragma once

#include <memory>

namespace engine {

struct DeviceCopy {
    DeviceCopy() = default;
    DeviceCopy(const DeviceCopy&) {}
    DeviceCopy& operator=(const DeviceCopy&) { return *this; }

    template <class T>
    T* Get() const {
        return static_cast<T*>(data.get());
    }
    template <class T>
    T& Make() {
        auto made = std::make_shared<T>();
        data = made;
        return *made;
    }
    std::shared_ptr<void> data;
};

}  // namespace engine
