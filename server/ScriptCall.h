#pragma once

#include <cstdint>
#include <string>
#include <vector>

/// What a script of the client asks for by name: "RequestPrize&1=7&2='text'". Parameters count from 1.
struct ScriptCall {
    explicit ScriptCall(const std::string& text);
    std::string Text(size_t number) const { return number - 1 < parameters.size() ? parameters[number - 1] : ""; }
    uint32_t Number(size_t number) const;  ///< 0 for what is none

    std::string name;
    std::vector<std::string> parameters;
};
