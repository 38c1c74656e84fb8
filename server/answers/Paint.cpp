// What the player's cars wear, and what he has earned to put on them.
#include "engine/base/Text.h"
#include "messages/garage.pb.h"
#include "messages/ids.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

/// What can be locked, as messages number it, and its column in the tables. Everybody may use the other parts.
enum Module : uint32_t { paints, decals, glasses, modules };
// Indexed by Module, in the same order. The last value, modules, is only their count and has no
// column, so a number from the client must be checked against it before it gets here.
constexpr const char* columns[] = {"material", "ainttexture", "glass"};

void AddPaint(carPaintInfo& to, const OwnedCar& car) {
    for (uint32_t value : car.paint) to.add_proplist(value);
}

int64_t NumberAt(const std::vector<std::string>& fields, size_t index) {
    // A field that is absent or isn't a number counts as 0, so short entries need no checks of
    // their own.
    return index < fields.size() ? engine::ParseInt(fields[index]).value_or(0) : 0;
}

/// A row of comboConditionData; below 0 it is free, 0 when nobody gets it. Locks read "choice#condition#colour-colour;...".
int64_t LockOf(Tables& tables, uint32_t carType, const PaintChoice& choice) {
    const TableRow* row = tables.Find("carPaintUnlockData", carType);
    // A car without a row has no locks that could be opened, which is the same as nobody getting
    // the choice.
    if (!row) return 0;
    int64_t lock = 0;
    for (const std::string& entry : engine::Split(row->Text(columns[choice.module]), ';')) {
        auto fields = engine::Split(entry, '#');
        // An entry needs at least a choice and a condition; others are passed over.
        if (fields.size() < 2 || NumberAt(fields, 0) != choice.entry) continue;
        auto colours = engine::Split(fields.size() > 2 ? fields[2] : "", '-');
        // Only paints are bound to colours, both ends included. "3#15#1-8" puts entry 3 under
        // condition 15 for colours 1 to 8, while colour 9 finds no lock and gets 0. A paint
        // without a range of two numbers never matches.
        bool isMeant = choice.module != paints || (colours.size() == 2 && NumberAt(colours, 0) <= choice.colour &&
                                                   choice.colour <= NumberAt(colours, 1));
        // The search goes on, so of several entries that match the last one counts.
        if (isMeant) lock = NumberAt(fields, 1);
    }
    return lock;
}

/// What the car came with, what costs nothing, and what the player has earned.
bool MayWear(Session& who, const OwnedCar& car, const PaintChoice& choice) {
    const TableRow* own = who.server.tables.Find("carPaintDefaultData", car.type);
    // For paints the default covers only its own colour; the same material in another colour has
    // to be free or earned.
    bool isOwn = own && own->Number(columns[choice.module]) == choice.entry &&
                 (choice.module != paints || own->Number("color") == choice.colour);
    // Entry 0 of the decals means wearing none, which needs no lock in the table.
    bool isNone = choice.module == decals && choice.entry == 0;
    return isOwn || isNone || car.unlockedPaint.contains(choice) || LockOf(who.server.tables, car.type, choice) < 0;
}

/// RequestUnlockCarPaint(car type, module, entry, colour)
void UnlockPaint(Session& who, const ScriptCall& call) {
    OwnedCar* car = who.player->CarOfType(call.Number(1));
    PaintChoice choice{call.Number(2), call.Number(3), call.Number(4)};
    // Has to come first, because MayWear and LockOf use the module as an index into columns.
    if (!car || choice.module >= modules) return who.Refuse("没有这辆车，或者没有这个外观");
    // Somebody who may wear it already pays nothing but still gets the full answer, so asking
    // again does no harm.
    if (!MayWear(who, *car, choice)) {
        // The choice is recorded only after PayFor has agreed; otherwise the call ends without the
        // answers below.
        if (!PayFor(who, LockOf(who.server.tables, car->type, choice))) return;
        car->unlockedPaint.insert(choice);
    }
    MsgAction_UnlockCarPaint_Res answer;
    answer.set_cartype(car->type);
    answer.mutable_paintid()->set_moduleid(choice.module);
    answer.mutable_paintid()->set_param_1(choice.entry);
    answer.mutable_paintid()->set_param_2(choice.colour);
    who.Send(MSG_ACTION_UNLOCK_CARPAINT_RES, answer);
    who.Answered(call.name);
}

/// RequestSelectCarPaint(car type, the seven values)
void SelectPaint(Session& who, const ScriptCall& call) {
    OwnedCar* car = who.player->CarOfType(call.Number(1));
    if (!car) return who.Refuse("你还没有这辆车");
    std::array<uint32_t, 7> look;
    // The car type is argument 1, so slots 0 to 6 come from arguments 2 to 8.
    for (size_t slot = 0; slot < look.size(); ++slot) look[slot] = call.Number(int(slot) + 2);
    // Material and colour are checked together, since locks on paints depend on both. Decal and
    // glass have no colour here, so 0 takes its place. The other slots have no locks and are kept
    // as they come.
    for (const PaintChoice& choice :
         {PaintChoice{paints, look[CARPAINT_PROP_MATERIAL], look[CARPAINT_PROP_COLOR]},
          PaintChoice{decals, look[CARPAINT_PROP_TEXTURE], 0}, PaintChoice{glasses, look[CARPAINT_PROP_GLASS], 0}})
        if (!MayWear(who, *car, choice)) return who.Refuse("这个外观还没有解锁");
    // Reached only when all three choices are allowed, so a refused look leaves the old one whole.
    car->paint = look;
    MsgAction_SyncSelectCarPaint_Res answer;
    answer.set_cartype(car->type);
    // Sends what was stored, not what was asked for.
    AddPaint(*answer.mutable_paintinfo(), *car);
    who.Send(MSG_ACTION_SYNC_SELECT_CARPAINT_RES, answer);
    who.Answered(call.name);
}

void TellPaint(Session& who, const MsgAction_CarPaint_Data_Req& request) {
    MsgAction_SyncCarPaint_Res answer;
    for (uint32_t type : request.listcartype()) {
        const OwnedCar* car = who.player->CarOfType(type);
        // Types the player doesn't own are left out of the answer, not refused.
        if (!car) continue;
        auto* entry = answer.add_carpaintlist();
        entry->set_cartype(type);
        AddPaint(*entry->mutable_paintinfo(), *car);
        // One group takes all paints of the car and is sent even when it stays empty; every other
        // choice gets a group of its own below.
        auto* colours = entry->add_multipleunlocklist();
        colours->set_moduleid(paints);
        for (const PaintChoice& choice : car->unlockedPaint)
            if (choice.module == paints) {
                // A paint needs two numbers, its entry as the parameter and the colour as the
                // view.
                auto* colour = colours->add_unlocklist();
                colour->set_param(choice.entry);
                colour->add_viewidlist(choice.colour);
            } else {
                auto* single = entry->add_normalunlocklist();
                single->set_moduleid(choice.module);
                single->add_viewidlist(choice.entry);
            }
    }
    who.Send(MSG_ACTION_SYNC_CARPAINT_RES, answer);
}

}  // namespace

void AnswerPaint(PracticeServer& server) {
    server.On<MsgAction_CarPaint_Data_Req>(MSG_ACTION_CARPAINT_DATA_REQ, TellPaint);
    server.OnCall("RequestUnlockCarPaint", UnlockPaint);
    server.OnCall("RequestSelectCarPaint", SelectPaint);
}
