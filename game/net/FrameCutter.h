#pragma once

#include <functional>
#include <string>
#include <string_view>

/// Cuts frames out of a stream that arrives in pieces of any size. Holds less than one frame between pieces.
class FrameCutter {
public:
    /// Called for each complete frame with what follows its length: the id and the body.
    using Taker = std::function<void(std::string_view payload)>;

    void Add(std::string_view bytes, const Taker& take);
    void Clear() { rest.clear(); }
    size_t Held() const { return rest.size(); }

    /// Whether `bytes` are complete frames and nothing more.
    static bool AreWholeFrames(std::string_view bytes);

private:
    static size_t Cut(std::string_view bytes, const Taker& take);  ///< gives the number of bytes used
    std::string rest;                                              ///< the beginning of a frame
};
