// The game speaks English as well as Chinese. What is written in Chinese without an English text is found here, while packing.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

/// One text with file and line for each. The tables of `content` must have been converted before.
std::vector<std::string> FindTextsWithoutEnglish(const std::filesystem::path& content,
                                                 const std::vector<std::filesystem::path>& sources);
