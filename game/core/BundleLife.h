#pragma once

#include <string>

/// A bundle and when it came into use.
struct BundleLife {
    float fCreateTime = 0;  ///< s
    std::string BundleName;
};
