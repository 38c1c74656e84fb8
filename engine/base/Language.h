// How what was authored in one language is shown in another. Empty: as it was authored.
#pragma once

#include <functional>
#include <string>

namespace engine {

struct Language {
    /// What labels show for a text. One without markup is somebody's own and isn't asked for.
    static std::string Say(const std::string& text) { return wording ? wording(text) : text; }

    static inline std::function<std::string(const std::string&)> wording;
    /// What the names of preferred assets end in: with "_en", Title_en.png is taken for Title where there is one.
    static inline std::string ending;
};

}  // namespace engine
