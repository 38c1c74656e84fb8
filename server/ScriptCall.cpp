/*
 * Splits a script's call at each & into a name and parameters, which are kept by position: what
 * stands before their = is dropped.
 */
#include "server/ScriptCall.h"

#include "engine/base/Text.h"

ScriptCall::ScriptCall(const std::string& text) {
    auto pieces = engine::Split(text, '&');
    name = pieces.front();
    for (size_t i = 1; i < pieces.size(); ++i) {
        // Without a = in the piece, npos + 1 wraps to 0 and all of it becomes the value.
        std::string value = pieces[i].substr(std::min(pieces[i].size(), pieces[i].find('=') + 1));
        if (value.size() > 1 && value.front() == '\'' && value.back() == '\'')
            value = value.substr(1, value.size() - 2);
        parameters.push_back(std::move(value));
    }
}

uint32_t ScriptCall::Number(size_t number) const {
    auto value = engine::ParseInt(Text(number));
    return value && *value >= 0 && *value <= UINT32_MAX ? uint32_t(*value) : 0;
}
