#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "game/core/Game.h"

/// What the server says of one thing in a shop: numbers by the property enumeration of its kind. Others are dropped.
template <size_t count>
struct ServerValues {
    void Set(uint32_t id, uint32_t value) {
        if (id < count) values[id] = value;
    }
    /// From a message's list of properties.
    template <class List>
    void Read(const List& proplist) {
        for (const auto& property : proplist) Set(property.propid(), uint32_t(property.propvalue().int_value()));
    }
    uint32_t Get(uint32_t id, const char* complaint = nullptr) const {
        if (id < count) return values[id];
        if (complaint) Log::Error(complaint);
        return 0;
    }
    void Clear() { values = {}; }

    std::array<uint32_t, count> values{};
};

/// The first property of a thing says which one it is; a message that names none is of no use.
template <class List>
std::optional<int> IdOf(const List& proplist) {
    if (!proplist.empty()) return proplist.begin()->propvalue().int_value();
    Log::Error("The server sent a thing of the shops without its number; it is left out");
    return std::nullopt;
}
