// Online races. Each client drives its own player's car, and one of them the robots for all; the server passes on where the
// cars are, and says when things begin and end. Nobody waits long for somebody who is slow, silent or gone.
#include <algorithm>
#include <optional>
#include <random>

#include "messages/battle.pb.h"
#include "messages/ids.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;
using Figures = SProto_BattlePersonRetData;

namespace {

constexpr uint32_t serverNumber = 1;
constexpr size_t fullGrid = 6;
constexpr int timeToCome = 30'000;        ///< ms until who has never come to the battle gate is left out
constexpr int timeToLoad = 15'000;        ///< ms after the first one has; clients give up after 20 s
constexpr int timeToOpen = 2000;          ///< ms for the opening animation
constexpr int countDown = 3000;           ///< ms
constexpr int timeAfterWinner = 20'000;   ///< ms
constexpr int pauseBeforeResult = 1500;   ///< ms in which clients still report those who did not arrive
constexpr int longestSilence = 5;         ///< s without a state; then the others see the car as off line
constexpr int timeToTakeOver = 500;       ///< ms without a robot's state; then another client drives them
constexpr uint32_t wholeWay = 10'000;     ///< progress of who has arrived
constexpr uint32_t firstRobot = 1 << 30;  ///< numbers of robots, which no session ever gets
constexpr uint32_t marco = 2;             ///< of the riders the one man: the result shows a sign for it

}  // namespace

/// Ends with its last player: each session keeps the one that it is in.
struct Battle : std::enable_shared_from_this<Battle> {
    enum class Stage { Gathering, Opening, CountDown, Racing, Over, Told };
    struct Racer {
        std::string id, name;
        uint32_t level = 1, number = 0;  ///< the second one in datagrams
        SProto_BattleVehicleInfo car;
        std::string token;       ///< shows at the battle gate that it is he
        Session* who = nullptr;  ///< null for a robot, and for a player who has left
        bool isRobot = false, isWoman = false;
        bool isHere = false;  ///< at the battle gate, and heard of lately
        bool hasCome = false, hasLoaded = false, hasSeenOpening = false;
        int silence = 0;                         ///< s
        uint32_t lateBy = 0;                     ///< ms by which his race began after the others'
        uint32_t time = 0;                       ///< ms; 0: hasn't arrived
        std::map<std::string, Figures> reports;  ///< by who sent them: everybody reports the robots
    };

    explicit Battle(PracticeServer& server) : server(server) {}
    Racer* Find(const std::string& id) {
        auto racer = std::find_if(racers.begin(), racers.end(), [&](auto& racer) { return racer.id == id; });
        return racer == racers.end() ? nullptr : &*racer;
    }
    void Send(uint32_t id, const google::protobuf::MessageLite& message, const Racer* except = nullptr) const {
        for (const Racer& racer : racers)
            if (racer.who && racer.hasCome && &racer != except) racer.who->Send(id, message);
    }
    /// Skipped when everybody has left by then.
    void Later(int milliseconds, void (*action)(Battle&)) {
        server.Later(milliseconds, [battle = weak_from_this(), action] {
            if (auto still = battle.lock()) action(*still);
        });
    }
    uint32_t Number() const { return racers.front().number; }  ///< no two battles share one

    PracticeServer& server;
    uint32_t map = 1;
    std::vector<Racer> racers;  ///< as they stand on the grid
    Stage stage = Stage::Gathering;
    std::chrono::steady_clock::time_point start;  ///< of the race itself
    std::string robotDriver;                      ///< id of the player whose client drives the robots for all
    std::chrono::steady_clock::time_point robotsSeen;
    int arrived = 0;
};

namespace {

using Stage = Battle::Stage;
using Racer = Battle::Racer;

template <class Message>
Message For(const Battle& battle) {
    Message message;
    message.set_battlefieldsid(battle.Number());
    return message;
}

template <class Message>
Message After(int milliseconds) {
    Message message;
    message.set_tickcount(uint32_t(milliseconds));
    return message;
}

// --- the grid -------------------------------------------------------------------------------------------------------

/// One of the campaign's rivals. The thousand of their cars' numbers is their strength: it grows with the opponent's level,
/// and one of them is ahead of the others.
uint32_t RivalCar(size_t place, uint32_t opponentLevel) {
    constexpr uint32_t models[] = {1, 3, 9}, weakest = 23, strongest = 27;
    uint32_t strength = weakest + (opponentLevel - 1) / 2 + (place + 1 == fullGrid);
    return 1000 * std::min(strength, strongest) + models[place % 3];
}

/// In a colour of its own.
Racer MakeRobot(Battle& battle, size_t place, const Player& opponent) {
    // Draws for the grid, then one row after the other: no two get the same name.
    auto word = [&](const char* table, size_t drawn) {
        auto& rows = battle.server.tables.Rows(table);
        return rows.empty() ? "" : rows[(drawn + place) % rows.size()].Text("CN");
    };
    Player driver;
    driver.cars.owned = {{.id = "c1", .type = RivalCar(place, opponent.level), .paint = {0, uint32_t(place) + 1}}};
    driver.cars.inUse = "c1";
    Racer robot{.id = std::to_string(place + 1),
                .name = word("namePrefixData", battle.Number()) + word("nameStemData", battle.Number() / 7)};
    robot.level = opponent.level;
    robot.number = firstRobot + uint32_t(place);
    robot.isRobot = true;
    robot.isWoman = place % 2 == 1;
    DescribeCar(battle.server, robot.car, driver, robot.number);
    return robot;
}

void TellRacers(const Battle& battle, const Racer& to) {
    auto field = For<MsgBattleField_SendBattleFieldInfo_Res>(battle);
    field.mutable_battleinfo()->set_battleplayid(1);
    field.mutable_battleinfo()->set_mapid(battle.map);
    for (const Racer& racer : battle.racers) {
        auto* person = field.add_personlist();
        person->set_pdbid(racer.id);
        person->set_personsid(racer.isRobot || racer.isHere ? racer.number : 0);
        person->set_systempersonflag(racer.isRobot);
        person->set_personname(racer.name);
        person->set_sex(racer.isWoman);
        person->set_personlevel(racer.level);
        *person->mutable_carinfo() = racer.car;
    }
    to.who->Send(MSG_BATTLEFIELD_SENDBATTLEFIELDINFO_RES, field);
}

void TellThatHere(const Battle& battle, Racer& racer) {
    racer.isHere = true;
    racer.silence = 0;
    MsgBattleField_PersonJoin_Res message;
    message.set_personsid(racer.number);
    message.set_pdbid(racer.id);
    battle.Send(MSG_BATTLEFIELD_PERSONJOIN_RES, message, &racer);
}

void TellThatAway(const Battle& battle, Racer& racer) {
    if (!std::exchange(racer.isHere, false)) return;
    MsgBattleField_PersonLeave_Res message;
    message.set_personsid(racer.number);
    battle.Send(MSG_BATTLEFIELD_PERSONLEAVE_RES, message, &racer);
}

/// The connection belongs to the session that was sent here.
void LetIn(Session& stranger, const MsgBattleGate_Client_HandShake_Req& request) {
    Racer* racer = nullptr;
    for (auto& session : stranger.server.Players())
        if (session->battle && request.pdbid() == session->player->Id() &&
            request.battlefieldid() == session->battle->Number() && request.battleserverid() == serverNumber)
            racer = session->battle->Find(request.pdbid());
    if (!racer || racer->token != request.token()) return stranger.Send(MSG_BATTLEGATE_CLIENT_SENDKICKOUTREASON_RES);
    Session& who = *racer->who;
    Battle& battle = *who.battle;
    who.server.Admit(stranger, who, Door::BattleGate);
    racer->hasCome = true;
    MsgBattleGate_Client_HandShake_Res answer;
    answer.set_clientid("b" + std::to_string(racer->number));
    who.Send(MSG_BATTLEGATE_CLIENT_HANDSHAKE_RES, answer);
    MsgBattlePerson_SendUDPAddress_Res place;
    place.set_udpip("127.0.0.1");
    place.set_udpport(uint32_t(who.server.Port(Door::Battle)));
    who.Send(MSG_BATTLEPERSON_SENDUDPADDRESS_RES, place);
    TellThatHere(battle, *racer);
    if (racer->hasLoaded) return;  // his line was gone for a moment
    TellRacers(battle, *racer);
    who.Send(MSG_BATTLEPERSON_LOADINGBATTLEFIELD_RES, For<MsgBattlePerson_LoadingBattleField_Res>(battle));
}

// --- the start ------------------------------------------------------------------------------------------------------

void Watch(Battle& battle) {
    if (battle.stage != Stage::Racing) return;
    for (Racer& racer : battle.racers)
        if (racer.who && racer.time == 0 && ++racer.silence > longestSilence) TellThatAway(battle, racer);
    battle.Later(1000, Watch);
}

void Release(Battle& battle) {
    battle.stage = Stage::Racing;
    battle.start = std::chrono::steady_clock::now();
    battle.Send(MSG_BATTLEFIELD_PLAYINGSTART_RES, For<MsgBattleField_PlayingStart_Res>(battle));
    for (Racer& racer : battle.racers) racer.silence = 0;
    Watch(battle);
}

void CountDown(Battle& battle) {
    if (battle.stage != Stage::Opening) return;
    battle.stage = Stage::CountDown;
    battle.Send(MSG_BATTLEFIELD_PRESTARTCOUNTDOWN_RES, After<MsgBattleField_PreStartCountDown_Res>(countDown));
    battle.Later(countDown, Release);
}

void PlayOpening(Battle& battle) {
    if (battle.stage != Stage::Gathering) return;
    battle.stage = Stage::Opening;
    battle.Send(MSG_BATTLEFIELD_PLAYANIMATION_RES, For<MsgBattleField_PlayAnimation_Res>(battle));
    battle.Later(timeToOpen, CountDown);
}

/// Goes on when nobody is left to wait for.
void GoOn(Battle& battle) {
    auto isDone = [&](bool Racer::*step) {
        return std::all_of(battle.racers.begin(), battle.racers.end(),
                           [=](auto& racer) { return !racer.who || racer.*step; });
    };
    if (battle.stage == Stage::Gathering && isDone(&Racer::hasLoaded)) PlayOpening(battle);
    if (battle.stage == Stage::Opening && isDone(&Racer::hasSeenOpening)) CountDown(battle);
}

void TellResult(Battle& battle);

/// ms since the cars were released
uint32_t Passed(const Battle& battle) {
    auto passed = std::chrono::steady_clock::now() - battle.start;
    return uint32_t(std::chrono::duration_cast<std::chrono::milliseconds>(passed).count());
}

/// The others have begun: he is let go at once.
void SendAfterThem(Battle& battle, Racer& racer) {
    racer.who->Send(MSG_BATTLEFIELD_PRESTARTCOUNTDOWN_RES, After<MsgBattleField_PreStartCountDown_Res>(0));
    if (battle.stage < Stage::Racing) return;
    racer.lateBy = Passed(battle);
    racer.who->Send(MSG_BATTLEFIELD_PLAYINGSTART_RES, For<MsgBattleField_PlayingStart_Res>(battle));
    if (battle.stage >= Stage::Over)
        racer.who->Send(MSG_BATTLEFIELD_PLAYINGOVER_RES, For<MsgBattleField_PlayingOver_Res>(battle));
    if (battle.stage == Stage::Told) TellResult(battle);
}

void HasLoaded(Battle& battle, Racer& racer) {
    if (std::exchange(racer.hasLoaded, true)) return;
    if (battle.stage >= Stage::CountDown) return SendAfterThem(battle, racer);
    if (std::count_if(battle.racers.begin(), battle.racers.end(), [](auto& other) { return other.hasLoaded; }) == 1)
        battle.Later(timeToLoad, PlayOpening);
    GoOn(battle);
}

// --- the race -------------------------------------------------------------------------------------------------------

void SeeWhoArrived(Battle& battle);

/// True when they are his. Clients tell of robots that nobody else drives: at the start all, later whoever misses the one
/// that did.
bool ClaimRobots(Battle& battle, const Racer& racer) {
    auto now = std::chrono::steady_clock::now();
    if (battle.robotDriver != racer.id && now - battle.robotsSeen < std::chrono::milliseconds(timeToTakeOver))
        return false;
    battle.robotsSeen = now;
    if (std::exchange(battle.robotDriver, racer.id) != racer.id) SeeWhoArrived(battle);
    return true;
}

void PassOn(Battle& battle, Racer& racer, const SProto_BattlePersonAction& action) {
    racer.silence = 0;
    if (!racer.isHere) TellThatHere(battle, racer);
    const Racer* driven = battle.Find(action.pdbid());
    if (!driven || (driven != &racer && !(driven->isRobot && ClaimRobots(battle, racer)))) return;
    MsgBattlePerson_SendActionInfo_Res message;
    message.set_pdbid(driven->id);
    *message.mutable_curaction() = action;
    battle.Send(MSG_BATTLEPERSON_SENDACTIONINFO_RES, message, &racer);
}

// --- the finish -----------------------------------------------------------------------------------------------------

/// As told by whose client drives the car.
const Figures* FiguresOf(const Battle& battle, const Racer& racer) {
    auto report = racer.reports.find(racer.isRobot ? battle.robotDriver : racer.id);
    return report == racer.reports.end() ? nullptr : &report->second;
}

uint32_t ProgressOf(const Battle& battle, const Racer& racer) {
    const Figures* figures = FiguresOf(battle, racer);
    return figures ? figures->runprogress() : 0;
}

void WriteFigures(MsgBattleField_SendBattleResult_Res::ResultData& to, const Figures& from) {
    std::map<uint32_t, uint32_t> done;
    for (auto& entry : from.operdatalist()) done[entry.propid()] = uint32_t(entry.propvalue().int_value());
    to.set_driftnum(done[EN_BATTLE_RESULT_DRIFT_NUM]);
    to.set_jettionnum(done[EN_BATTLE_RESULT_NITROGEN_NUM] + done[EN_BATTLE_RESULT_TWICENITROGEN_NUM]);
    to.set_collisionnum(done[EN_BATTLE_RESULT_CASH_NUM]);
    to.set_nitrogennum(done[EN_BATTLE_RESULT_NITROGEN_NUM]);
    to.set_turbonum(done[EN_BATTLE_RESULT_TURBOEJECTIONG]);
    to.set_twicenitrogennum(done[EN_BATTLE_RESULT_TWICENITROGEN_NUM]);
    to.set_averagespeed(done[EN_BATTLE_RESULT_AVERAGE_SPEED]);
}

/// Who has arrived by his time, then the others by how far they came.
void TellResult(Battle& battle) {
    bool isNews = std::exchange(battle.stage, Stage::Told) != Stage::Told;
    std::vector<const Racer*> order;
    for (const Racer& racer : battle.racers) order.push_back(&racer);
    std::stable_sort(order.begin(), order.end(), [&](const Racer* a, const Racer* b) {
        if (a->time != b->time) return a->time - 1 < b->time - 1;  // 0 comes last
        return ProgressOf(battle, *a) > ProgressOf(battle, *b);
    });
    auto result = For<MsgBattleField_SendBattleResult_Res>(battle);
    for (const Racer* racer : order) {
        auto& entry = *result.add_resultlist();
        entry.set_pdbid(racer->id);
        entry.set_ranking(uint32_t(result.resultlist_size()));
        entry.set_usetickcount(racer->time);
        if (const Figures* figures = FiguresOf(battle, *racer)) WriteFigures(entry, *figures);
        if (isNews && racer->who) KeepMatch(*racer->who, battle.map, entry.ranking(), racer->time);
    }
    battle.Send(MSG_BATTLEFIELD_SENDBATTLERESULT_RES, result);
}

void End(Battle& battle) {
    if (battle.stage != Stage::Racing) return;
    battle.stage = Stage::Over;
    battle.Send(MSG_BATTLEFIELD_PLAYINGOVER_RES, For<MsgBattleField_PlayingOver_Res>(battle));
    battle.Later(pauseBeforeResult, TellResult);
}

void Arrive(Battle& battle, Racer& racer, uint32_t time) {
    racer.time = time;
    MsgBattlePerson_BattleRunOver_Res message;
    message.set_pdbid(racer.id);
    message.set_ranking(uint32_t(++battle.arrived));
    battle.Send(MSG_BATTLEPERSON_BATTLERUNOVER_RES, message);
    bool isRoadEmpty = std::all_of(battle.racers.begin(), battle.racers.end(),
                                   [](auto& other) { return other.time != 0 || (!other.isRobot && !other.who); });
    if (isRoadEmpty) return End(battle);
    if (battle.arrived > 1) return;
    battle.Send(MSG_BATTLEFIELD_PLAYINGOVERCOUNTDOWN_RES,
                After<MsgBattleField_PlayingOverCountDown_Res>(timeAfterWinner / 1000));
    battle.Later(timeAfterWinner, End);
}

/// After each report, and whenever another client's robots count from now on.
void SeeWhoArrived(Battle& battle) {
    for (Racer& racer : battle.racers) {
        const Figures* figures = FiguresOf(battle, racer);
        if (battle.stage < Stage::Racing || battle.stage == Stage::Told || racer.time != 0 || !figures ||
            figures->usetickcount() == 0)
            continue;
        Arrive(battle, racer, figures->usetickcount());
    }
}

/// By the clock of whose client drove; but nobody arrives much earlier than he says so.
uint32_t TimeOfArrival(const Battle& battle, const Racer& sender, uint32_t told) {
    constexpr uint32_t longestWay = 1000;  // ms, of a report
    uint32_t time = told + sender.lateBy, now = Passed(battle);
    return time + longestWay < now ? now : time;
}

/// Nobody reports for another player, and nobody twice.
void TakeReport(Session& who, Racer& sender, const MsgBattlePerson_UpdatePersonRunData_Req& request) {
    Battle& battle = *who.battle;
    Racer* racer = battle.Find(request.pdbid());
    if (!racer || (!racer->isRobot && racer != &sender) || racer->reports.contains(sender.id)) return;
    Figures& figures = racer->reports[sender.id] = request.retdata();
    // Once the race is over, clients report everybody else with the time at which it ended.
    if (battle.stage >= Stage::Over && figures.runprogress() < wholeWay) figures.set_usetickcount(0);
    if (uint32_t told = figures.usetickcount()) figures.set_usetickcount(TimeOfArrival(battle, sender, told));
    SeeWhoArrived(battle);
}

// --- leaving --------------------------------------------------------------------------------------------------------

void Leave(Session& who) {
    auto battle = std::exchange(who.battle, nullptr);
    Racer* racer = battle ? battle->Find(who.player->Id()) : nullptr;
    if (!racer) return;
    TellThatAway(*battle, *racer);
    racer->who = nullptr;
    GoOn(*battle);
    SeeWhoArrived(*battle);
}

void PartWithWhoNeverCame(Battle& battle) {
    auto alive = battle.shared_from_this();
    for (Racer& racer : battle.racers)
        if (racer.who && !racer.hasCome) Leave(*racer.who);
}

/// Only those who take part in a battle have something to say about it.
template <class Message>
void OnRacer(PracticeServer& server, uint32_t id, void (*answer)(Session&, Racer&, const Message&)) {
    server.On<Message>(id, [answer](Session& who, const Message& request) {
        if (auto battle = who.battle) answer(who, *battle->Find(who.player->Id()), request);
    });
}

}  // namespace

void DescribeCar(PracticeServer& server, SProto_BattleVehicleInfo& to, const Player& who, uint32_t number) {
    const OwnedCar& car = who.CarInUse();
    to.set_vehiclesid(number);
    to.set_cartype(car.type);
    // All of them: the client takes a missing one for a very bad one.
    for (auto& [id, value] : CarProperties(server, who, car)) {
        if (id > VEHICLEPROPERTY_TURBODRIFTINGTHRESHOLDANGLE) continue;
        auto* property = to.add_proplist();
        property->set_propid(id);
        property->set_propvalue(value);
    }
    for (uint32_t value : car.paint) to.mutable_paintinfo()->add_proplist(value);
}

bool IsInBattle(const Session& who) { return who.battle && who.battle->stage < Stage::Over; }

void StartBattle(const std::vector<std::shared_ptr<Session>>& racers, uint32_t map) {
    std::vector<std::shared_ptr<Session>> free;
    for (auto& who : racers)
        if (free.size() < fullGrid && !IsInBattle(*who)) free.push_back(who);
    if (free.empty()) return;
    auto battle = std::make_shared<Battle>(free.front()->server);
    battle->map = map;
    std::random_device random;
    for (auto& who : free) {
        Leave(*who);
        who->battle = battle;
        Racer racer{.id = who->player->Id(), .name = who->player->name, .level = who->player->level};
        racer.who = who.get();
        racer.isWoman = who->player->riders.inUse != marco;
        racer.token = std::to_string(random()) + std::to_string(random());
        racer.number = battle->server.NewNumber(*who);
        DescribeCar(battle->server, racer.car, *who->player, racer.number);
        battle->racers.push_back(std::move(racer));
    }
    battle->robotDriver = battle->racers.front().id;
    for (size_t place = free.size(); place < fullGrid; ++place)
        battle->racers.push_back(MakeRobot(*battle, place, *free[place % free.size()]->player));
    battle->Later(timeToCome, PartWithWhoNeverCame);

    MsgBattleField_EnterBattleField_Res way;
    way.set_battlefieldid(battle->Number());
    way.set_battleserverid(serverNumber);
    way.set_battlegateip("127.0.0.1");
    way.set_battlegateport(uint32_t(battle->server.Port(Door::BattleGate)));
    for (auto& who : free) {
        way.set_token(battle->Find(who->player->Id())->token);
        who->Send(MSG_BATTLEFIELD_ENTERBATTLEFIELD_RES, way);
    }
}

void AnswerBattle(PracticeServer& server) {
    server.OnStranger<MsgBattleGate_Client_HandShake_Req>(MSG_BATTLEGATE_CLIENT_HANDSHAKE_REQ, LetIn);
    OnRacer<MsgBattlePerson_UpdateLoadingProgress_Req>(server, MSG_BATTLEPERSON_UPDATELOADINGPROGRESS_REQ,
                                                       [](Session& who, Racer& racer, auto& request) {
                                                           if (request.progress() >= 100) HasLoaded(*who.battle, racer);
                                                       });
    OnRacer<MsgBattlePerson_AnimationPlayOver_Req>(server, MSG_BATTLEPERSON_ANIMATIONPLAYOVER_REQ,
                                                   [](Session& who, Racer& racer, auto&) {
                                                       racer.hasSeenOpening = true;
                                                       GoOn(*who.battle);
                                                   });
    OnRacer<MsgBattlePerson_SendActionInfo_Req>(
        server, MSG_BATTLEPERSON_SENDACTIONINFO_REQ,
        [](Session& who, Racer& racer, auto& request) { PassOn(*who.battle, racer, request.action()); });
    OnRacer<MsgBattlePerson_UpdatePersonRunData_Req>(server, MSG_BATTLEPERSON_UPDATEPERSONRUNDATA_REQ, TakeReport);
    // A client closes the line of its last battle when it comes to the next one.
    server.OnLost(Door::BattleGate, [](Session& who) {
        if (who.battle && who.battle->Find(who.player->Id())->hasCome) Leave(who);
    });
    server.OnEnd(Leave);
}
