// Puts scenes and templates together in the form in which content describes them.
#pragma once

#include <cmath>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Math.h"
#include "engine/classes/Value.h"

namespace track {

using engine::Quaternion;
using engine::Value;
using engine::Vector3;

// The list is handed over as a pointer to its base Container, the same way MapOf hands over its
// map.
inline Value ListOf(std::vector<Value> items) {
    auto list = std::make_shared<engine::ListData>();
    list->items = std::move(items);
    return std::shared_ptr<engine::Container>(list);
}
inline Value MapOf(std::vector<std::pair<std::string, Value>> items) {
    auto map = std::make_shared<engine::MapData>();
    for (auto& [key, value] : items) map->items.Add(key, std::move(value));
    return std::shared_ptr<engine::Container>(map);
}

/// Millimetres are enough, and keep the text short.
inline Value Number(double value) { return std::round(value * 1000) / 1000; }
inline Value Numbers(Vector3 v) { return ListOf({Number(v.x), Number(v.y), Number(v.z)}); }
/// Unit vectors and such.
inline Value FineNumbers(Vector3 v) {
    // Widens to double before rounding, so the result is the double nearest to the short decimal:
    // 0.70710678 becomes 0.70711 without a tail of float digits.
    auto round = [](float f) { return Value(std::round(double(f) * 1e5) / 1e5); };
    return ListOf({round(v.x), round(v.y), round(v.z)});
}

/// One object of a scene or template.
struct ObjectText {
    explicit ObjectText(std::string name) { Set("name", std::move(name)); }

    // Appends without looking for an earlier entry of the same key, so set each key once. Fields
    // keep the order of the calls.
    ObjectText& Set(const std::string& key, Value value) {
        fields.emplace_back(key, std::move(value));
        return *this;
    }
    // A rotation whose angles are all exactly zero is left out; any other is written before the
    // position.
    ObjectText& At(Vector3 position, Quaternion rotation = {}) {
        Vector3 turn = rotation.EulerAngles();
        if (!(turn == Vector3())) Set("rotation", FineNumbers(turn));
        return Set("position", Numbers(position));
    }
    ObjectText& Component(const std::string& type, std::vector<std::pair<std::string, Value>> values = {}) {
        // The type goes in front of the values, so callers never pass it themselves.
        values.insert(values.begin(), {"type", type});
        components.push_back(MapOf(std::move(values)));
        return *this;
    }
    ObjectText& Child(const ObjectText& child) {
        // Takes the child as it is now. What is set on it afterwards does not reach this object,
        // so finish a child first.
        children.push_back(child.Text());
        return *this;
    }
    // Works on a copy of the fields, so it can be called again after more has been added. Empty
    // lists are left out.
    Value Text() const {
        auto all = fields;
        if (!components.empty()) all.emplace_back("components", ListOf(components));
        if (!children.empty()) all.emplace_back("children", ListOf(children));
        return MapOf(std::move(all));
    }

private:
    std::vector<std::pair<std::string, Value>> fields;
    std::vector<Value> components, children;
};

}  // namespace track
