// Services that live outside the program and are reached by names alone, such as those of a publisher.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/classes/Value.h"

namespace engine {

class ForeignClass {
public:
    virtual ~ForeignClass() = default;
    /// None for a method that it lacks.
    virtual Value Call(const std::string& method, const std::vector<Value>& arguments) = 0;

    /// Null for one that this machine doesn't have. Whoever brings such services fills it in.
    static inline std::function<std::shared_ptr<ForeignClass>(const std::string& name)> find;
    static std::shared_ptr<ForeignClass> Find(const std::string& name) { return find ? find(name) : nullptr; }
};

}  // namespace engine
