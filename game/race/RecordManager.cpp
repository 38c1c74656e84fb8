#include "game/race/RecordManager.h"

#include <algorithm>

#include "engine/base/Bytes.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/platform/Files.h"
#include "game/cars/RecordModel.h"
#include "game/core/TimeManager.h"

void RecordFileData::Describe(ClassDescription<RecordFileData>& about) {
    about.ForScripts();
    about.State("fileName", &RecordFileData::fileName);
    about.State("recordDate", &RecordFileData::recordDate);
    about.State("sceneName", &RecordFileData::sceneName);
    about.State("index", &RecordFileData::index);
    about.Operation("GetRecordDateString", &RecordFileData::GetRecordDateString);
}

void RecordManager::Describe(ClassDescription<RecordManager>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.StaticProperty(
        "MAX_RECORD_FILE", [] { return MAX_RECORD_FILE; },
        [](int places) { MAX_RECORD_FILE = std::clamp(places, 0, 100); });  // the list of records shows each of them
    about.Property("dicRecordFiles", [](RecordManager& records) -> Slots& { return records.dicRecordFiles(); });
    about.StaticOperation("GetRecordListFilename", &RecordManager::GetRecordListFilename);
    about.Operation("InitRecordFiles", &RecordManager::InitRecordFiles);
    about.Operation("SaveRecordList", &RecordManager::SaveRecordList);
    about.Operation("AppendRecordFile", &RecordManager::AppendRecordFile);
    about.Operation("SaveRecordFile", &RecordManager::SaveRecordFile);
    about.Operation("GetCanSaveRecordIndex", &RecordManager::GetCanSaveRecordIndex);
    about.Operation("IsCurrentRecordExist", &RecordManager::IsCurrentRecordExist);
    about.Operation("LoadRecord", &RecordManager::LoadRecord);
    about.Operation("DeleteRecord", &RecordManager::DeleteRecord);
    about.Operation("GetRecordFileData", &RecordManager::GetRecordFileData);
    about.Operation("RecordFilesNum", &RecordManager::RecordFilesNum);
}

std::string RecordManager::GetRecordListFilename() {
    return Files::DataFolder() + "/" + RecordModel::PlayerFileName() + "_recordlist";
}

void RecordManager::InitRecordFiles() {
    std::string filename = GetRecordListFilename();
    bool isAnothers = std::exchange(listFilename, filename) != filename;
    auto bytes = Files::Read(filename);
    if (bytes || isAnothers) slots.Clear();
    if (!bytes || ReadList(*bytes)) return;
    Log::TellPlayer(filename + " is damaged, and some saved races may be missing; the old file is kept beside it");
    Files::Move(filename, filename + ".damaged");
    SaveRecordList();
}

/// False when something is wrong with it; what could be read stands in the slots all the same.
bool RecordManager::ReadList(std::string_view bytes) {
    ByteReader in(bytes);
    int32_t count = bytes.empty() ? 0 : in.Get<int32_t>();
    while (in.Left() > 0) {  // whatever the count says: it may be what is damaged
        auto data = std::make_shared<RecordFileData>();
        data->index = in.Get<int32_t>();
        data->recordDate = TimeManager::SecondToDateTime(in.Get<uint64_t>());
        data->sceneName = in.GetCounted();
        data->fileName = in.GetCounted();
        bool isSlot = data->index >= 0 && data->index <= MAX_RECORD_FILE;
        if (!in.IsGood() || !isSlot || !slots.Add(data->index, data)) return false;
    }
    return in.IsGood() && count == int32_t(slots.Count());
}

RecordManager::Slots& RecordManager::dicRecordFiles() {
    if (listFilename != GetRecordListFilename()) InitRecordFiles();
    return slots;
}

bool RecordManager::SaveRecordList() {
    ByteWriter out;
    out.Put(int32_t(dicRecordFiles().Count()));
    for (auto& [index, data] : dicRecordFiles()) {
        out.Put(int32_t(index));
        out.Put(TimeManager::GetDateTimeSecond(data->recordDate));
        out.PutCounted(data->sceneName);
        out.PutCounted(data->fileName);
    }
    return Files::Write(GetRecordListFilename(), out.bytes);
}

int RecordManager::GetCanSaveRecordIndex() {
    for (int index = 0; index < MAX_RECORD_FILE; ++index)
        if (!dicRecordFiles().Contains(index)) return index;
    return RecordFilesNum();
}

bool RecordManager::AppendRecordFile() { return SaveRecordFile(GetCanSaveRecordIndex()); }

bool RecordManager::SaveRecordFile(int index) {
    auto data = RecordModel::instance()->ToFileData();
    data->index = index;
    data->fileName = OwnFileName(*data);
    if (!RecordModel::instance()->SaveRecordImpl(data->fileName)) return false;
    auto before = GetRecordFileData(index);
    slots.Set(index, data);
    if (SaveRecordList()) return true;
    if (before) slots.Set(index, before);
    else slots.Remove(index);
    return false;
}

/// A name carries the minute of the finish only: the second race of a minute gets a number.
std::string RecordManager::OwnFileName(const RecordFileData& record) {
    auto isTaken = [&](const std::string& name) {
        return std::any_of(dicRecordFiles().begin(), dicRecordFiles().end(), [&](auto& entry) {
            return entry.second->fileName == name && !(entry.second->recordDate == record.recordDate);
        });
    };
    std::string name = record.fileName;
    for (int number = 2; isTaken(name); ++number) name = record.fileName + "_" + ToText(number);
    return name;
}

bool RecordManager::IsCurrentRecordExist() {
    auto current = RecordModel::instance()->ToFileData();
    for (auto& [index, data] : dicRecordFiles())
        if (data->recordDate == current->recordDate && data->fileName == OwnFileName(*current)) return true;
    return false;
}

bool RecordManager::LoadRecord(int recordIndex) {
    auto data = GetRecordFileData(recordIndex);
    return data && RecordModel::instance()->LoadRecord(*data);
}

void RecordManager::DeleteRecord(int index) {
    if (dicRecordFiles().Remove(index)) SaveRecordList();
}

std::shared_ptr<RecordFileData> RecordManager::GetRecordFileData(int index) {
    auto data = dicRecordFiles().Find(index);
    return data ? *data : nullptr;
}
