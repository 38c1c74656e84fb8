/*
 * Sorts the race tracks of the table into lists by starting difficulty and looks tracks up by id,
 * by chance or by difficulty. The tracks stay in ExcelData, and the pointers handed out lead
 * there; only the lists of ids are kept here. LoadData has to run before the lists are asked for,
 * and again if the table changes.
 */
#include "game/shop/PVPCreatMapManager.h"

#include "engine/base/Random.h"
#include "engine/classes/Describe.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

namespace {
const OrderedMap<int32_t, AutodromeMapData>& Tracks() { return ExcelData::Instance()->AutodromeMapDataDic; }
}  // namespace

void AutodromeInfo::Describe(ClassDescription<AutodromeInfo>& about) {
    about.ForScripts();
    about.Constructor();
    about.State("id", &AutodromeInfo::id);
    about.State("mapid", &AutodromeInfo::mapid);
    about.State("mapname", &AutodromeInfo::mapname);
    about.State("iconid", &AutodromeInfo::iconid);
    about.State("startdiff", &AutodromeInfo::startdiff);
    about.State("identifying", &AutodromeInfo::identifying);
    about.State("weight", &AutodromeInfo::weight);
    about.State("scenename", &AutodromeInfo::scenename);
}

void PVPCreatMapManager::Describe(ClassDescription<PVPCreatMapManager>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("LoadData", &PVPCreatMapManager::LoadData);
    about.Operation("GetAutodromeInfo", &PVPCreatMapManager::GetAutodromeInfo);
    about.Operation("GetRandomAutodromeInfo", &PVPCreatMapManager::GetRandomAutodromeInfo);
    about.Operation("GetAutodMapdiff", &PVPCreatMapManager::GetAutodMapdiff);
    about.Operation("GetAutodMapdiffLength", &PVPCreatMapManager::GetAutodMapdiffLength);
    about.Operation("GetAutoDicLength", &PVPCreatMapManager::GetAutoDicLength);
    about.State("CurrentAutodrome", &PVPCreatMapManager::CurrentAutodrome);
    about.State("autodMapdiff", &PVPCreatMapManager::autodMapdiff);
    const char* names[] = {"atomapDifOneList", "atomapDifTwoList", "atomapDifThreeList", "atomapDifFourList",
                           "atomapDifFiveList"};
    // Names start at index 0 and difficulties at 1, so difficulty 1 is atomapDifOneList. There are
    // five names, and a higher number of difficulties would read past them.
    for (int difficulty = 1; difficulty <= difficulties; ++difficulty)
        about.Property(names[difficulty - 1], [difficulty](PVPCreatMapManager& maps) -> std::vector<int>& {
            // The difficulty is captured by value, since the loop's variable is gone when a script
            // asks. The list is returned by reference, not copied.
            return maps.autodMapdiff[difficulty];
        });
}

void PVPCreatMapManager::LoadData() {
    // Without this a second call would list each track twice.
    for (int difficulty = 1; difficulty <= difficulties; ++difficulty) autodMapdiff[difficulty].clear();
    // Tries the ids from 1 to the number of rows, and so relies on ids that run without gaps. The
    // lists come out in ascending id.
    for (int id = 1; id <= int(Tracks().Count()); ++id) {
        const AutodromeMapData* track = GetAutodromeInfo(id);
        // A track whose difficulty has no list is left out instead of starting a new one.
        if (track && autodMapdiff.Contains(track->m_startdiff)) autodMapdiff[track->m_startdiff].push_back(track->m_id);
    }
}

const AutodromeMapData* PVPCreatMapManager::GetAutodromeInfo(int nAutodromesn) const {
    return Tracks().Find(nAutodromesn);
}

const AutodromeMapData* PVPCreatMapManager::GetRandomAutodromeInfo() const {
    int drawn = Random::Shared().Range(1, int(Tracks().Count()) - 1);
    // The number is tried as an id first, then as a position: if 3 is drawn and no track has that
    // id, the third row is returned.
    if (const AutodromeMapData* track = GetAutodromeInfo(drawn)) return track;
    // Keeps the step below from running past the end, for instance when the table is empty and 1
    // is drawn.
    if (drawn > int(Tracks().Count())) return nullptr;
    return &std::next(Tracks().begin(), drawn - 1)->second;
}

// The argument is a difficulty here, not a track id. Returns a copy: nullopt when there is no such
// list, an empty vector when the list has no tracks.
std::optional<std::vector<int>> PVPCreatMapManager::GetAutodMapdiff(int nAutodromesn) const {
    const std::vector<int>* tracks = autodMapdiff.Find(nAutodromesn);
    return tracks ? std::optional(*tracks) : std::nullopt;
}

int PVPCreatMapManager::GetAutodMapdiffLength(int nAutodromesn) const {
    const std::vector<int>* tracks = autodMapdiff.Find(nAutodromesn);
    // Gives 0 both for a missing list and for an empty one; GetAutodMapdiff tells them apart.
    return tracks ? int(tracks->size()) : 0;
}

// An empty table gives -1 and never 0, so callers must not use the result as a size unchecked.
int PVPCreatMapManager::GetAutoDicLength() const { return Tracks().IsEmpty() ? -1 : int(Tracks().Count()); }
