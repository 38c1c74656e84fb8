// The records that the player keeps, in numbered slots. A list file in the player's folder names them.
#pragma once

#include <memory>

#include "game/cars/RecordData.h"
#include "game/core/Game.h"
#include "game/core/Singleton.h"

class RecordManager final : public Singleton<RecordManager> {
public:
    static void Describe(ClassDescription<RecordManager>& about);
    static std::string GetRecordListFilename();

    void InitRecordFiles();  ///< reads the list of the player who is logged in
    bool SaveRecordList();   ///< false when it could not be written
    /// Into the first free slot; callers ask first whether there is one. False when it could not be written.
    bool AppendRecordFile();
    bool SaveRecordFile(int index);  ///< the current record replaces what the slot held, once it is written
    int GetCanSaveRecordIndex();
    bool IsCurrentRecordExist();
    bool LoadRecord(int recordIndex);
    void DeleteRecord(int index);  ///< from the list; the file stays
    std::shared_ptr<RecordFileData> GetRecordFileData(int index);
    int RecordFilesNum() { return int(dicRecordFiles().Count()); }

    static inline int MAX_RECORD_FILE = 6;
    using Slots = OrderedMap<int, std::shared_ptr<RecordFileData>>;
    Slots& dicRecordFiles();  ///< the slots in use; read anew when another player is logged in

private:
    bool ReadList(std::string_view bytes);
    std::string OwnFileName(const RecordFileData& record);

    Slots slots;
    std::string listFilename;  ///< what the slots were read from
};
