#pragma once

#include <string>

/// The publisher's services: accounts, payment, help. There are none on this platform, so there is no bridge.
class PublisherSdk {
public:
    static PublisherSdk* Bridge() { return nullptr; }
    void Start(const std::string& /*gameVersion*/, const std::string& /*resourceVersion*/, bool /*logs*/) {}
    void OpenFrame() {}
    void CloseFrame() {}
};
