/*
 * Keeps how far the player has come in the client's guides and pays the prize for the newbie race.
 * Both script calls work on the guides record of the player: one stores a step or mode, the other
 * pays once and then tells the client of it.
 */
#include <algorithm>

#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

constexpr int newbiePrize = 18001;  ///< row of lootData

/// Whether the newbie race is done, only its end says.
void KeepProgress(Session& who, const ScriptCall& call) {
    GuidesRecord& guides = who.player->guides;
    uint32_t value = call.Number(2);
    switch (call.Number(1)) {
        case CLIENT_PROP_MODE: guides.mode = value; break;
        case CLIENT_PROP_STEP: guides.step = value; break;
        // Never goes back: with 5 kept, a 3 leaves 5 and a 7 makes it 7.
        case CLIENT_PROP_MAIN_STEP: guides.menuStep = std::max(guides.menuStep, value); break;
    }
}

void FinishNewbieRace(Session& who, const ScriptCall&) {
    // Sets the flag and reads the old one in one step, so a repeated call ends here without a
    // second prize.
    if (std::exchange(who.player->guides.isFinished, 1)) return;
    if (const TableRow* loot = who.server.tables.Find("lootData", newbiePrize)) Give(who, loot->Text("LootGlobalPool"));
    MsgGameResource_DropPrize_Res prize;
    prize.set_moudleid(EN_DROP_NOTIFY_TYPE_NOODGUIDE);
    who.Send(MSG_GAMER_DROP_PRIZE_RES, prize);
}

}  // namespace

void AnswerGuides(PracticeServer& server) {
    server.OnCall("RequestSetClientProp", KeepProgress);
    server.OnCall("RequestFinishNoodGuide", FinishNewbieRace);
}
