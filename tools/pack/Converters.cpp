#include <filesystem>

#include "tools/pack/Converter.h"
#include "tools/pack/Tables.h"
#include "tools/pack/cars/CarFiles.h"
#include "tools/pack/riders/RiderFiles.h"
#include "tools/pack/rooms/Room.h"
#include "tools/track/Model.h"
#include "tools/track/TrackMaker.h"

namespace {

std::vector<PackedFile> ConvertTrack(const SourceFile& source) {
    std::filesystem::path content = source.path;
    while (content.has_parent_path() && content.filename() != "bundles") content = content.parent_path();
    auto hasTemplate = [&](const std::string& name) {
        return std::filesystem::exists(content / "levels" / (name + ".json"));
    };
    return track::MakeTrack(source.bundle, source.bytes, hasTemplate, content.parent_path() / "builtin/models");
}

std::vector<PackedFile> ConvertModel(const SourceFile& source) {
    std::string name = source.name.substr(0, source.name.size() - std::string_view(".model.json").size());
    return {{source.bundle, name + ".mesh", track::ReadModel(source.bytes).MeshFile()}};
}

}  // namespace

const std::vector<ConverterEntry>& Converters() {
    static const std::vector<ConverterEntry> converters = {
        {".table.json", ConvertTable},
        {".model.json", ConvertModel},
        {".car.json", cars::ConvertCar, std::vector<std::string>{}},
        {".rider.json", riders::ConvertRider, std::vector<std::string>{}},
        {".room.json", ConvertRoom, std::vector<std::string>{"bundles/scenes"}},
        {".track.json", ConvertTrack, {{"builtin/models", "bundles/levels"}}},
    };
    return converters;
}
