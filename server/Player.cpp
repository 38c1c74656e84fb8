#include "server/Player.h"

#include <algorithm>

#include "engine/assets/Json.h"
#include "engine/base/Text.h"
#include "engine/platform/Files.h"
#include "messages/garage.pb.h"

using namespace engine;

namespace {

std::vector<std::shared_ptr<Container>> ReadTable(const std::string& contentFolder, const std::string& name) {
    std::vector<std::shared_ptr<Container>> rows;
    auto text = Files::Read(contentFolder + "/bundles/data/" + name + ".table.json");
    if (!text) return rows;
    Value table = ParseJson(*text);
    const Container& list = **table.As<std::shared_ptr<Container>>();
    for (size_t i = 0; i < list.Count(); ++i) {
        Value row = list.At(i);
        if (auto* columns = row.As<std::shared_ptr<Container>>()) rows.push_back(*columns);
    }
    return rows;
}

uint32_t Number(const Value& value) {
    if (auto* whole = value.As<int64_t>()) return uint32_t(*whole);
    if (auto* real = value.As<double>()) return uint32_t(*real);
    return 0;
}

/// The columns of a tuning row are named like the properties, in other letters.
void AddTuning(OwnedCar& car, const Container& row) {
    std::map<std::string, uint32_t> byName;
    for (auto& [column, value] : row.Entries()) byName[ToLower(*column.As<std::string>())] = Number(value);
    byName["steeringanglelevelsize"] = byName["steeringanglelevelssize"];
    constexpr std::string_view prefix = "CARPROPERTY_";
    for (uint32_t id = 1; id <= ClientMessage::CARPROPERTY_TURBODRIFTINGTHRESHOLDANGLE; ++id) {
        std::string name =
            ClientMessage::Enum_CarProperty_Name(ClientMessage::Enum_CarProperty(id)).substr(prefix.size());
        car.properties[id] = byName[ToLower(name)];
    }
}

}  // namespace

Player::Player(const std::string& contentFolder) {
    auto tunings = ReadTable(contentFolder, "carDynamicData");
    for (auto& row : ReadTable(contentFolder, "carData")) {
        if (row->Find("isUsable") == Value(false) || row->Find("isUsable").IsNone()) continue;
        OwnedCar car{.id = "c" + std::to_string(cars.size() + 1), .type = Number(row->Find("id"))};
        for (auto& tuning : tunings)
            if (Number(tuning->Find("id")) == car.type) AddTuning(car, *tuning);
        cars.push_back(std::move(car));
    }
    for (auto& chapter : ReadTable(contentFolder, "chapterData")) {
        Value ids = chapter->Find("levelId");
        for (const std::string& id : Split(ids.As<std::string>() ? *ids.As<std::string>() : "", ';'))
            if (auto number = ParseInt(id)) stages.push_back({uint32_t(*number), Number(chapter->Find("id"))});
    }
    if (!stages.empty()) stages.front().isOpen = true;
    if (cars.empty()) cars.push_back({.id = "c1", .type = 1});
    for (OwnedCar& car : cars) car.properties[ClientMessage::CARPROPERTY_TYPE] = car.type;
}

OwnedCar* Player::FindCar(const std::string& id) {
    auto found = std::find_if(cars.begin(), cars.end(), [&id](const OwnedCar& car) { return car.id == id; });
    return found == cars.end() ? nullptr : &*found;
}
