// Records as files: the player's own, the standard ghosts of the maps and those that come with the content.
#include "engine/assets/Assets.h"
#include "engine/base/Bytes.h"
#include "engine/base/Text.h"
#include "engine/platform/Files.h"
#include "game/cars/CarTypes.h"
#include "game/cars/RecordModel.h"
#include "game/core/GameConfig.h"
#include "game/player/PlayerInfo.h"

namespace {

constexpr std::string_view fileTag = "TAGS";
constexpr size_t frameSize = 88, untaggedFrameSize = 58;

void Put(ByteWriter& out, const Vector3& v) { out.Put(v.x), out.Put(v.y), out.Put(v.z); }
Vector3 GetVector(ByteReader& in) {
    float x = in.Get<float>(), y = in.Get<float>(), z = in.Get<float>();
    return {x, y, z};
}

/// The byte count in groups of seven bits, low group first; the high bit says that another follows.
void PutName(ByteWriter& out, const std::string& name) {
    size_t size = name.size();
    for (; size >= 0x80; size >>= 7) out.Put(uint8_t(size | 0x80));
    out.Put(uint8_t(size));
    out.PutBytes(name);
}
std::string GetName(ByteReader& in) {
    uint32_t size = 0;
    for (int shift = 0; shift < 35; shift += 7) {
        uint8_t group = in.Get<uint8_t>();
        size |= uint32_t(group & 0x7F) << shift;
        if (!(group & 0x80)) break;
    }
    return std::string(in.GetBytes(size));
}

void PutFrame(ByteWriter& out, const RecordData& frame) {
    out.Put(frame.index);
    out.Put(frame.frameID);
    out.Put(frame.inputState);
    out.Put(frame.carState);
    out.Put(frame.recordTime);
    out.Put(frame.currentDrivingDistance);
    Put(out, frame.currentCarVelocity);
    Put(out, frame.carPostion);
    out.Put(frame.rotate.x), out.Put(frame.rotate.y), out.Put(frame.rotate.z), out.Put(frame.rotate.w);
    const RecordData::PhyData& physics = frame.phyData;
    out.Put(physics.carEjectingNitroLevel);
    out.Put(physics.carMaxSteeringAngle);
    out.Put(physics.carNitroVolumeRemain);
    out.Put(int32_t(physics.carRunningState));
    out.Put(physics.carSteeringAngle);
    out.Put(physics.curRotSpeed);
    out.Put(physics.needBlendOnNitroStopDrifting);
    out.Put(physics.needWaitReleaseHandbrake);
    out.Put(physics.carLandingDeltaSpeed);
}

void GetFrame(ByteReader& in, RecordData& frame, bool hasPhysics) {
    frame.index = in.Get<int32_t>();
    frame.frameID = in.Get<int32_t>();
    frame.inputState = in.Get<uint8_t>();
    frame.carState = in.Get<uint8_t>();
    frame.recordTime = in.Get<int32_t>();
    frame.currentDrivingDistance = in.Get<float>();
    frame.currentCarVelocity = GetVector(in);
    frame.carPostion = GetVector(in);
    Quaternion& turn = frame.rotate;
    turn.x = in.Get<float>(), turn.y = in.Get<float>(), turn.z = in.Get<float>(), turn.w = in.Get<float>();
    if (!hasPhysics) return;
    RecordData::PhyData& physics = frame.phyData;
    physics.carEjectingNitroLevel = in.Get<int32_t>();
    physics.carMaxSteeringAngle = in.Get<float>();
    physics.carNitroVolumeRemain = in.Get<float>();
    physics.carRunningState = CarRunningState(in.Get<int32_t>());
    physics.carSteeringAngle = in.Get<float>();
    physics.curRotSpeed = in.Get<float>();
    physics.needBlendOnNitroStopDrifting = in.Get<bool>();
    physics.needWaitReleaseHandbrake = in.Get<bool>();
    physics.carLandingDeltaSpeed = in.Get<float>();
}

/// Numbers that a car can be placed and driven by.
bool IsSound(const RecordData& frame) {
    const RecordData::PhyData& physics = frame.phyData;
    const Quaternion& turn = frame.rotate;
    float sum = frame.currentDrivingDistance + frame.currentCarVelocity.SquaredLength() +
                frame.carPostion.SquaredLength() + physics.carMaxSteeringAngle + physics.carNitroVolumeRemain +
                physics.carSteeringAngle + physics.curRotSpeed + physics.carLandingDeltaSpeed;
    float turnLength = turn.x * turn.x + turn.y * turn.y + turn.z * turn.z + turn.w * turn.w;
    return std::isfinite(sum) && std::isfinite(turnLength) && turnLength > 0.5f;
}

/// One element of a path: neither another folder nor a hidden file.
std::string PathElement(std::string name) {
    for (char& letter : name)
        if (letter == '/' || letter == '\\' || uint8_t(letter) < 0x20) letter = '_';
    if (name.starts_with('.')) name[0] = '_';
    return name;
}

std::string OnlyAscii(const std::string& text) {
    std::string ascii;
    for (char32_t letter : ToUtf32(text)) ascii += letter < 0x80 ? char(letter) : '?';
    return ascii;
}

void PutTrack(ByteWriter& out, RecordFrames& track) {
    if (track.carName.empty()) track.carName = RecordFrames::unnamed;
    PutName(out, track.carName);
    out.Put(track.carId);
    out.Put(track.carIndex);
    out.Put(track.lastFullSyncFrameID);
    out.Put(track.carType);
    for (uint8_t part :
         {track.material, track.skinBody, track.color, track.cover, track.spoiler, track.glass, track.wheel})
        out.Put(part);
    out.Put(int32_t(track.frameIDList.size()));
    for (int id : track.frameIDList) out.Put(id);
    out.Put(int32_t(track.framsRecordData.size()));
    for (auto& frame : track.framsRecordData) PutFrame(out, *frame);
    out.Put(int32_t(track.netCarProperties.Count()));
    for (auto& [property, value] : track.netCarProperties) out.Put(property), out.Put(value);
}

/// The player's own writable folder.
const std::string& Folder() { return Files::DataFolder(); }

}  // namespace

std::string RecordModel::PlayerFileName() { return PathElement(PlayerInfo::PlayerName()); }

std::string RecordModel::GetFilename(const std::string& sPre) const {
    return Folder() + "/" + PlayerFileName() + sPre + finishTime.Format("yyyyMMdd_HHmm");
}

std::shared_ptr<RecordFileData> RecordModel::ToFileData() const {
    auto data = std::make_shared<RecordFileData>();
    data->recordDate = finishTime;
    data->fileName = GetFilename("");
    data->sceneName = sceneName;
    return data;
}

// --- writing --------------------------------------------------------------------------------------------------------

bool RecordModel::SaveRecord() { return SaveRecordImpl(GetFilename("")); }

bool RecordModel::SavePvpRecord() {
    std::string scene = PathElement(sceneName), folder = Folder() + "/PvpRecord/" + scene;
    Files::MakeFolder(folder);
    return SaveRecordImpl(GameConfig::Instance()->enableMultiGhostTrainCars
                              ? folder + "/standardrc_" + PlayerFileName() + "_" + finishTime.Format("yyyyMMdd_HHmm") +
                                    ".txt"
                              : folder + "/" + ToLower(scene) + "_standardGhostRecord.txt");
}

bool RecordModel::SaveRecordImpl(const std::string& fileName) {
    ByteWriter out;
    out.PutBytes(fileTag);
    out.Put(int32_t(RECORD_FILE_VERSION));
    out.Put(stageId);
    out.PutCounted(OnlyAscii(sceneName));
    out.Put(endRaceTime);
    out.Put(int32_t(carsRecordFrames.Count()));
    for (auto& [index, track] : carsRecordFrames) PutTrack(out, *track);
    bool isSaved = Files::Write(fileName, out.bytes);
    Log::Warning("save record to (" + fileName + (isSaved ? ") success!" : ") failed!"));
    return isSaved;
}

void RecordModel::SaveRecordText(bool modelRace) {
    finishTime = DateTime::Now();
    std::string ascii = OnlyAscii(sceneName);
    std::string text = ToText(stageId) + "scenename: " + ToText(ascii.size()) + "\n" + ascii +
                       "\nendRaceTime:" + ToText(endRaceTime) +
                       "\ncarsRecordFrames.Count:" + ToText(carsRecordFrames.Count()) + "\n";
    std::vector<const RecordFrames*> tracks;
    if (modelRace)
        for (auto& [index, track] : carsRecordFrames) tracks.push_back(track.get());
    else if (framesRecord) tracks.push_back(framesRecord.get());
    std::sort(tracks.begin(), tracks.end(), [](auto a, auto b) { return a->carIndex < b->carIndex; });
    for (const RecordFrames* track : tracks) {
        text += Format(
            "framces carid : {0}\nframes.carIndex:{1}\nframes.lastFullSyncFrameID:{2}\nframes.carType:{3}\n"
            "frames.framsRecordData.Count:{4}\n",
            track->carId, track->carIndex, track->lastFullSyncFrameID, track->carType, track->framsRecordData.size());
        for (auto& frame : track->framsRecordData) {
            const Vector3 &velocity = frame->currentCarVelocity, &place = frame->carPostion;
            const Quaternion& turn = frame->rotate;
            text += Format("frameIdx:{0},frameID:{1},input:{2},carState:{3},recordTime: {4},dis:{5}", frame->index,
                           frame->frameID, int(frame->inputState), int(frame->carState), frame->recordTime,
                           frame->currentDrivingDistance);
            text += Format(",Velocity.x:{0},Velocity.y:{1},Velocity.z:{2}", velocity.x, velocity.y, velocity.z);
            text += Format(",Pos.x:{0},Pos.y:{1},Pos.z:{2}", place.x, place.y, place.z);
            text += Format(",Rot.x:{0},Rot.y:{1},Rot.z:{2},Rot.w:{3}\n", turn.x, turn.y, turn.z, turn.w);
        }
    }
    Files::Write(GetFilename(modelRace ? "race_" : "record_") + ".txt", text);
}

// --- reading --------------------------------------------------------------------------------------------------------

RecordModel::Layout RecordModel::LayoutOf(std::string_view bytes) {
    return bytes.starts_with(fileTag) ? Layout::Tagged : Layout::Untagged;
}

bool RecordModel::LoadRecord(const std::string& fileName) {
    ResetCacheRecord();
    auto bytes = Files::Read(fileName);
    return bytes && LoadBytes(*bytes, LayoutOf(*bytes));
}

bool RecordModel::LoadEarliestRecord(const std::string& fileName) {
    carsRecordFrames.Clear();
    auto bytes = Files::Read(fileName);
    return bytes && LoadBytes(*bytes, Layout::Earliest);
}

bool RecordModel::LoadRecord(const RecordFileData& data) {
    finishTime = data.recordDate;
    return LoadRecord(data.fileName);
}

bool RecordModel::LoadRecordFromAssetBundle(const std::string& bundleName, const std::string& fileName) {
    ResetCacheRecord();
    auto asset = Assets::Load<TextAsset>(bundleName, fileName);
    return asset && LoadBytes(asset->bytes, LayoutOf(asset->bytes));
}

bool RecordModel::LoadBytes(std::string_view bytes, Layout layout) {
    if (bytes.empty()) return false;
    ByteReader reader(layout == Layout::Tagged ? bytes.substr(fileTag.size()) : bytes);
    if (!ReadRecDataImpl(reader, layout)) {
        Log::Warning("the record is damaged");
        carsRecordFrames.Clear();
    }
    return !carsRecordFrames.IsEmpty();
}

bool RecordModel::ReadRecDataImpl(ByteReader& in, Layout layout) {
    bool isTagged = layout == Layout::Tagged;
    int version = isTagged ? curRecFileVersion = in.Get<int32_t>() : 0;
    stageId = in.Get<int32_t>();
    sceneName = in.GetCounted();
    endRaceTime = in.Get<int32_t>();
    for (int cars = in.GetCount(1); cars > 0 && in.IsGood(); --cars) {
        auto track = std::make_shared<RecordFrames>();
        if (version > 2) track->carName = GetName(in);
        track->carId = in.Get<int32_t>();
        track->carIndex = in.Get<int32_t>();
        track->lastFullSyncFrameID = in.Get<int32_t>();
        track->carType = in.Get<int32_t>();
        if (layout != Layout::Earliest)
            for (uint8_t* part : {&track->material, &track->skinBody, &track->color, &track->cover, &track->spoiler,
                                  &track->glass, &track->wheel})
                *part = in.Get<uint8_t>();
        track->frameIDList.resize(size_t(in.GetCount(4)));
        for (int& id : track->frameIDList) id = in.Get<int32_t>();
        for (int frames = in.GetCount(isTagged ? frameSize : untaggedFrameSize); frames > 0; --frames) {
            auto frame = std::make_unique<RecordData>();
            GetFrame(in, *frame, isTagged);
            if (in.IsGood() && !IsSound(*frame)) return false;
            frame->index = int(track->framsRecordData.size());
            track->framsRecordData.push_back(std::move(frame));
        }
        if (version > 1)
            for (int properties = in.GetCount(8); properties > 0; --properties) {
                int property = in.Get<int32_t>();
                track->netCarProperties[property] = in.Get<uint32_t>();
            }
        bool isKnownKind = track->carType >= 0 && track->carType < int(CAR_TYPE::MAX_NUM);
        if (!isKnownKind || !carsRecordFrames.Add(track->carIndex, track)) return false;
    }
    return in.IsGood();
}
