// The records that the player keeps, in numbered slots. A list file in the player's folder names them.
#pragma once

#include <memory>

#include "game/core/DateTime.h"
#include "game/core/Game.h"
#include "game/core/Singleton.h"

struct RecordFileData {
    static void Describe(ClassDescription<RecordFileData>& about);
    std::string GetRecordDateString() const { return recordDate.Format("yyyy/MM/dd HH:mm"); }

    std::string fileName;
    DateTime recordDate;  ///< when the race ended
    std::string sceneName;
    int index = 0;
};

class RecordManager final : public Singleton<RecordManager> {
public:
    static void Describe(ClassDescription<RecordManager>& about);
    static std::string GetRecordListFilename();

    void InitRecordFiles();
    void SaveRecordList() const;
    /// Into the first free slot; callers ask first whether there is one. False when it could not be written.
    bool AppendRecordFile();
    bool SaveRecordFile(int index);  ///< the current record replaces what the slot held, once it is written
    int GetCanSaveRecordIndex() const;
    bool IsCurrentRecordExist() const;
    bool LoadRecord(int recordIndex) const;
    void DeleteRecord(int index);  ///< from the list; the file stays
    std::shared_ptr<RecordFileData> GetRecordFileData(int index) const;
    int RecordFilesNum() const { return int(dicRecordFiles.Count()); }

    static inline int MAX_RECORD_FILE = 6;
    OrderedMap<int, std::shared_ptr<RecordFileData>> dicRecordFiles;

private:
    std::string OwnFileName(const RecordFileData& record) const;
};
