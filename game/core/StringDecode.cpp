#include "game/core/StringDecode.h"

#include "engine/base/Text.h"

std::string StringDecode::Byte2String(const std::string& buf) { return engine::ToUtf8(engine::ToUtf32(buf)); }
