#pragma once

#include <string>

/// Text in the byte fields of server messages. Both sides are UTF-8; what is none of it arrives as U+FFFD.
class StringDecode {
public:
    static std::string Byte2String(const std::string& buf);
    /// Of another player, whose program sent it: as short and plain as our own view lets him choose it.
    static std::string PlayerName(const std::string& buf);
    static std::string String2Byte(const std::string& msg, int /*maxCount*/) { return msg; }
};
