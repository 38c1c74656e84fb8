/*
 * Gathers what the program can learn about its machine from Linux's /proc and /sys, from system
 * calls and from OpenGL. Facts that stay the same are read once, at the first call of Facts, and
 * kept. Memory and battery are read anew at each call, while the network's state is remembered for
 * a second. Whatever can't be read ends up as an empty text, 0 or -1 rather than as an error.
 * Callers go through Current, whose object can be replaced.
 */
#include "engine/platform/DeviceReadings.h"

#include <epoxy/gl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <random>
#include <thread>
#include <utility>

#include "engine/Engine.h"
#include "engine/base/Text.h"
#include "engine/platform/Digest.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"

namespace engine {

namespace {
std::shared_ptr<DeviceReadings> current;

// A missing file and an empty one look the same to the callers.
std::string ReadLine(const std::string& path) { return Trim(Files::Read(path).value_or("")); }

/// The value after `label` in files of lines such as "MemTotal:  123 kB" or NAME="value".
std::string ValueOf(const std::string& path, std::string_view label, char separator) {
    for (const std::string& line : Split(Files::Read(path).value_or(""), '\n')) {
        size_t end = line.find(separator);
        // The whole trimmed label must match, and the first such line wins.
        if (end == std::string::npos || Trim(std::string_view(line).substr(0, end)) != label) continue;
        std::string value = Trim(std::string_view(line).substr(end + 1));
        // Takes off the first and last character: "abc" with its quotes has five, and the three
        // from index 1 remain. The size check spares a lone quote.
        if (value.size() > 1 && value.starts_with('"')) value = value.substr(1, value.size() - 2);
        return value;
    }
    return {};
}
int64_t Kilobytes(std::string_view label) {
    std::string value = ValueOf("/proc/meminfo", label, ':');
    // Cuts off the unit: "123 kB" becomes 123. A label that isn't there gives -1, which callers
    // must tell from an amount.
    return ParseInt(value.substr(0, value.find(' '))).value_or(-1);
}

int ProcessorMHz() {
    // This file counts in kHz, so 3600000 means 3600 MHz. Where it is missing, the current speed
    // of the first processor listed has to do.
    if (auto most = ParseInt(ReadLine("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq")))
        return int(*most / 1000);
    return int(ParseNumber(ValueOf("/proc/cpuinfo", "cpu MHz", ':')).value_or(0));
}

/// Never the machine's own id: that one must not leave the machine.
std::string Identifier() {
    std::string machine = ReadLine("/etc/machine-id");
    // The title goes into the digest, so two games on one machine get different identifiers, and a
    // game that changes its title gets a new one. The first 32 hex digits are 16 of the digest's
    // 32 bytes.
    if (!machine.empty()) return ToHex(Sha256(Engine::Settings().title + "\n" + machine)).substr(0, 32);
    constexpr const char* key = "DeviceIdentifier";
    std::string made = Preferences::GetString(key);
    if (!made.empty()) return made;
    std::random_device random;
    // Without a machine id, 16 random bytes are stored as hex digits, and later runs find them in
    // the preferences. If those are lost, the device counts as new.
    for (int i = 0; i < 16; ++i) made += char(random());
    made = ToHex(made);
    Preferences::SetString(key, made);
    return made;
}

void ReadGraphics(DeviceFacts& facts) {
    if (!Engine::Settings().hasGraphics || Graphics::IsRecording()) return;
    auto text = [](GLenum name) {
        // OpenGL answers null if it can't tell, and a std::string must not be made from that.
        auto* found = reinterpret_cast<const char*>(glGetString(name));
        return std::string(found ? found : "");
    };
    auto number = [](GLenum name) {
        GLint value = 0;
        glGetIntegerv(name, &value);
        return int(value);
    };
    facts.graphicsName = text(GL_RENDERER);
    facts.graphicsVendor = text(GL_VENDOR);
    facts.graphicsVersion = text(GL_VERSION);
    facts.graphicsMemoryMB = Graphics::MemoryMegabytes();
    auto id = [](const char* name) {
        // Base 16 also accepts the prefix in the file: 0x1f gives 31. An empty text gives 0.
        return int(std::strtol(ReadLine(std::string("/sys/class/drm/card0/device/") + name).c_str(), nullptr, 16));
    };
    facts.graphicsId = id("device"), facts.graphicsVendorId = id("vendor");
    std::string shaders = text(GL_SHADING_LANGUAGE_VERSION);
    // Only the number before the first space counts: 4.60 becomes 460. Adding 0.5 rounds, as 4.6 *
    // 100 may come out just below 460 and would be cut to 459.
    facts.shaderLevel = int(ParseNumber(shaders.substr(0, shaders.find(' '))).value_or(0) * 100 + 0.5);
    facts.largestTexture = number(GL_MAX_TEXTURE_SIZE);
    facts.renderTargets = number(GL_MAX_DRAW_BUFFERS);
}
}  // namespace

DeviceReadings& DeviceReadings::Current() {
    if (!current) current = std::make_shared<DeviceReadings>();
    return *current;
}
// References from Current die with the old object unless somebody else shares it. After a null,
// Current makes a new one.
void DeviceReadings::Replace(std::shared_ptr<DeviceReadings> readings) { current = std::move(readings); }

const DeviceFacts& DeviceReadings::Facts() {
    // The first call decides for good, so it should come once graphics are up, on the thread with
    // the OpenGL context.
    if (std::exchange(hasFacts, true)) return facts;
    utsname system{};
    uname(&system);
    facts.name = system.nodename;
    facts.model = ReadLine("/sys/class/dmi/id/product_name");
    if (facts.model.empty()) facts.model = system.machine;
    facts.kind = BatteryPercent() < 0 ? "Desktop" : "Handheld";
    std::string distribution = ValueOf("/etc/os-release", "PRETTY_NAME", '=');
    facts.operatingSystem = (distribution.empty() ? "" : distribution + ", ") + system.sysname + " " + system.release;
    facts.processor = system.machine;
    facts.processorName = ValueOf("/proc/cpuinfo", "model name", ':');
    if (facts.processorName.empty()) facts.processorName = system.machine;
    // The library may answer 0 when it doesn't know the count.
    facts.processorCount = int(std::max(1u, std::thread::hardware_concurrency()));
    facts.processorMHz = ProcessorMHz();
    facts.memoryMB = int(std::max<int64_t>(0, Kilobytes("MemTotal")) / 1024);
    facts.identifier = Identifier();
    ReadGraphics(facts);
    return facts;
}

int64_t DeviceReadings::AvailableMemory() {
    int64_t kilobytes = Kilobytes("MemAvailable");
    return kilobytes < 0 ? -1 : kilobytes * 1024;
}

int64_t DeviceReadings::UsedMemory() {
    auto numbers = Split(ReadLine("/proc/self/statm"), ' ');
    // The second number is the memory actually resident, in pages: 2000 pages of 4096 bytes are
    // 8192000 bytes.
    auto pages = numbers.size() > 1 ? ParseInt(numbers[1]) : std::nullopt;
    return pages ? *pages * sysconf(_SC_PAGESIZE) : -1;
}

int DeviceReadings::BatteryPercent() {
    const std::string folder = "/sys/class/power_supply/";
    for (const std::string& name : Files::List(folder))
        if (ReadLine(folder + name + "/type") == "Battery")
            if (auto percent = ParseInt(ReadLine(folder + name + "/capacity"))) return int(*percent);
    return -1;
}

static Network AskForNetwork() {
    Network best = Network::None;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return best;
    for (ifaddrs* at = all; at; at = at->ifa_next) {
        bool isUp = (at->ifa_flags & IFF_UP) && (at->ifa_flags & IFF_RUNNING) && !(at->ifa_flags & IFF_LOOPBACK);
        // An interface can come without an address, so the pointer is checked before its family is
        // read.
        if (!isUp || !at->ifa_addr || (at->ifa_addr->sa_family != AF_INET && at->ifa_addr->sa_family != AF_INET6))
            continue;
        std::string_view name = at->ifa_name;
        bool isCarrier = name.starts_with("ww") || name.starts_with("ppp") || name.starts_with("rmnet");
        // The larger value wins, so the order in which Network declares its values decides when
        // several interfaces are up.
        best = std::max(best, isCarrier ? Network::Carrier : Network::Local);
    }
    freeifaddrs(all);
    return best;
}

/// Views ask in every frame, and the system takes longer to answer than a frame may.
Network DeviceReadings::Reachability() {
    using Clock = std::chrono::steady_clock;
    static Network known = Network::None;
    static Clock::time_point validUntil;
    // The deadline starts at the clock's zero, so the first call asks the system. After that an
    // answer may be up to a second old.
    if (Clock::now() >= validUntil) {
        known = AskForNetwork();
        validUntil = Clock::now() + std::chrono::seconds(1);
    }
    return known;
}

}  // namespace engine
