/*
 * Holds small values in one map in memory and mirrors them to a JSON file. Start fills the map,
 * setters and deletions change it and set a time to write, and Advance writes once that time has
 * come. Stop writes what is still pending and empties the map, so reads belong between Start and
 * Stop.
 */
#include "engine/platform/Preferences.h"

#include <chrono>

#include "engine/assets/Json.h"
#include "engine/base/Log.h"
#include "engine/platform/Files.h"

namespace engine {

namespace {
using Clock = std::chrono::steady_clock;  // not the game's: that may stand still or run fast
constexpr auto delay = std::chrono::seconds(1), delayAfterFailure = std::chrono::seconds(10);

MapData values;
bool isChanged = false;
Clock::time_point saveTime;

std::string FileName() { return Files::DataFolder() + "/preferences.json"; }

void Put(const std::string& key, Value value) {
    if (const Value* old = values.items.Find(key); old && *old == value) return;
    values.items.Set(key, std::move(value));
    // Only the first change since the last write sets the time, so a value that changes in each
    // frame can't put the write off: changes at 0 s and 0.9 s both go out at 1 s. After a failed
    // write the flag is still set, so a new value doesn't shorten the longer wait.
    if (!isChanged) saveTime = Clock::now() + delay;
    isChanged = true;
}
double Number(const std::string& key, double otherwise) {
    const Value& value = values[key];
    // Takes either kind of number, so a whole number in the file also serves GetFloat.
    if (auto* whole = value.As<int64_t>()) return double(*whole);
    auto* number = value.As<double>();
    return number ? *number : otherwise;
}
}  // namespace

int Preferences::GetInt(const std::string& key, int otherwise) {
    // C++ leaves the conversion undefined for a double that int can't hold, hence the limits
    // first: 3e9 gives 2147483647.
    return int(std::clamp(Number(key, otherwise), -2147483648.0, 2147483647.0));
}
float Preferences::GetFloat(const std::string& key, float otherwise) { return float(Number(key, otherwise)); }
std::string Preferences::GetString(const std::string& key, const std::string& otherwise) {
    auto* text = values[key].As<std::string>();
    return text ? *text : otherwise;
}
void Preferences::SetInt(const std::string& key, int value) { Put(key, value); }
void Preferences::SetFloat(const std::string& key, float value) { Put(key, value); }
void Preferences::SetString(const std::string& key, const std::string& value) { Put(key, value); }
bool Preferences::HasKey(const std::string& key) { return values.items.Contains(key); }

void Preferences::DeleteKey(const std::string& key) {
    if (!values.items.Remove(key)) return;
    isChanged = true;
    saveTime = Clock::now() + delay;
}
void Preferences::DeleteAll() {
    values.items.Clear();
    isChanged = true;
    saveTime = Clock::now() + delay;
}

bool Preferences::Save() {
    if (!isChanged) return true;
    std::string text = "{\n";
    for (auto& [key, value] : values.items)
        text += (text.size() > 2 ? ",\n" : "") + WriteJson(key) + ": " + WriteJson(value);
    // A failed write leaves the flag set, which is what makes Advance try again.
    isChanged = !Files::Write(FileName(), text + "\n}\n");
    if (isChanged) saveTime = Clock::now() + delayAfterFailure;
    return !isChanged;
}

void Preferences::Start() {
    values.items.Clear();
    isChanged = false;
    auto text = Files::Read(FileName());
    if (!text) return;
    try {
        Value read = ParseJson(*text);
        auto* container = read.As<std::shared_ptr<Container>>();
        auto* map = container ? dynamic_cast<MapData*>(container->get()) : nullptr;
        if (!map) throw Error("no map of values");
        values.items = std::move(map->items);
    } catch (const std::exception& e) {
        Log::TellPlayer(FileName() + ", " + e.what() +
                        ": all preferences have their defaults; the old file is kept beside it");
        // Moved away because the next Save would write over it.
        Files::Move(FileName(), FileName() + ".damaged");
    }
}

void Preferences::Advance() {
    if (isChanged && Clock::now() >= saveTime) Save();
}

void Preferences::Stop() {
    Save();
    values.items.Clear();
    isChanged = false;
}

}  // namespace engine
