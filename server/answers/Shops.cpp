// The three shops. Each answer looks at everything first: the shelf and its good, the player's level, what is left, the
// price; then it takes the money, gives the goods and tells the client how the shelf stands.
#include <algorithm>
#include <ctime>
#include <random>

#include "engine/base/Text.h"
#include "messages/common.pb.h"
#include "messages/ids.pb.h"
#include "messages/mall.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

// Periods are counted from the opening, so those of a whole day turn at midnight in China. With a
// length of 86400 and 200000 s gone since then, 200000 % 86400 = 27200, and the present period
// began 172800 s after the opening.
constexpr uint32_t world = 1, opening = 1735660800;  ///< midnight in China
// What a table column holds when it sets no limit or has no entry.
constexpr const char* none = "-1";

uint32_t Now() { return uint32_t(std::time(nullptr)); }

// --- what the tables say --------------------------------------------------------------------------------------------

/// The row, when the list names it and its column says that it is on sale.
const TableRow* OnSale(PracticeServer& server, const std::vector<int64_t>& list, const char* table, uint32_t id,
                       const char* column) {
    // An id that the list does not name gives null even if the table has it, so a good can be had
    // just where it is on offer.
    const TableRow* row =
        std::find(list.begin(), list.end(), id) == list.end() ? nullptr : server.tables.Find(table, id);
    return row && row->Number(column) == 1 ? row : nullptr;
}

bool IsForLevel(const Player& player, const TableRow& row) {
    // The two bounds may stand in either order: 30 and 10 admit levels 10 to 30. Any other count
    // of numbers closes the row to everybody.
    if (row.Text("levelLimit") == none) return true;
    auto levels = row.Numbers("levelLimit");
    return levels.size() == 2 && player.level >= std::min(levels[0], levels[1]) &&
           player.level <= std::max(levels[0], levels[1]);
}

std::time_t PointInTime(const std::vector<int64_t>& numbers) {
    // Year, month, day, hour, minute, second. Anything else gives 0, which as a start has long
    // passed and as an end closes the season.
    if (numbers.size() != 6) return 0;
    std::tm time{};
    // The structure counts years from 1900 and months from 0, so 2030 and 1 become 130 and 0.
    time.tm_year = int(numbers[0]) - 1900, time.tm_mon = int(numbers[1]) - 1, time.tm_mday = int(numbers[2]);
    time.tm_hour = int(numbers[3]), time.tm_min = int(numbers[4]), time.tm_sec = int(numbers[5]);
    // Lets the library find out whether summer time holds. The result goes by the local time zone
    // of the server.
    time.tm_isdst = -1;
    return std::mktime(&time);
}

bool IsInSeason(const TableRow& row) {
    // One open end is enough to lift the limit altogether. Otherwise both ends belong to the
    // season.
    if (row.Text("startTime") == none || row.Text("stopTime") == none) return true;
    return Now() >= PointInTime(row.Numbers("startTime")) && Now() <= PointInTime(row.Numbers("stopTime"));
}

// Days, hours, minutes, seconds: 1, 2, 0, 0 is 93600. Any other count gives 0, which callers take
// for no period at all.
uint32_t Seconds(const std::vector<int64_t>& span) {
    return span.size() == 4 ? uint32_t(span[0] * 86400 + span[1] * 3600 + span[2] * 60 + span[3]) : 0;
}

/// When the present period began that started with the world.
uint32_t PeriodStart(uint32_t length) { return length == 0 ? 0 : Now() - (Now() - opening) % length; }

// The form in which goods are handed to Give: 3 of item 205 are "205#3".
std::string Entry(int64_t item, uint64_t count) { return std::to_string(item) + "#" + std::to_string(count); }

template <class List>
void AddProperty(List& to, uint32_t id, uint32_t value) {
    Propdata& property = *to.Add();
    property.set_propid(id);
    property.mutable_propvalue()->set_int_value(int32_t(value));
}

// --- the dealer -----------------------------------------------------------------------------------------------------

enum ResetType { sinceOpening = 0, sinceLastTime = 1 };

// This also decides how purchases are counted: by place on a shelf whose goods change, by
// commodity id on one whose goods are fixed.
bool Changes(const TableRow& shelf) { return shelf.Number("canRefresh") == 1; }

void ChooseGoods(PracticeServer& server, const TableRow& shelf, ShelfRecord& record) {
    std::vector<uint32_t> pool;
    auto ids = shelf.Numbers("commodityPool");
    for (int64_t id : ids)
        if (OnSale(server, ids, "dealerCommodityData", uint32_t(id), "isPutaway")) pool.push_back(uint32_t(id));
    record.goods.clear();
    static std::mt19937 random{std::random_device()()};
    // Draws without repeating an entry of the pool, and takes all of it when the pool is smaller
    // than the number asked for.
    std::sample(pool.begin(), pool.end(), std::back_inserter(record.goods),
                std::max<int64_t>(0, shelf.Number("canRefreshCommodityNum")), random);
    // Counts belong to places here. Left alone, they would be charged to the new goods that now
    // stand there.
    record.bought.clear();
    // The number of refreshes is left to the callers: Renew sets it back, RefreshDealer raises it.
    record.refreshed = Now();
}

/// How long the shelf stays as it is, in s; it gets new goods when they are due.
uint32_t Renew(PracticeServer& server, const TableRow& shelf, ShelfRecord& record) {
    uint32_t period = Seconds(shelf.Numbers("resetTime"));
    // Either the period runs from the last change of goods or it follows the fixed grid since the
    // opening.
    uint32_t start = shelf.Number("resetType") == sinceLastTime ? record.refreshed : PeriodStart(period);
    // A shelf never filled is due at once. The second test catches shelves on the grid that were
    // filled in an earlier period, the third those that count from their last change. Without a
    // period, goods once chosen stay.
    bool isDue = record.refreshed == 0 || record.refreshed < start || (period != 0 && Now() >= start + period);
    if (isDue) {
        ChooseGoods(server, shelf, record);
        record.refreshes = 0;
        // The period now runs from this moment. With the old start, start + period would lie in
        // the past and the difference below would wrap to a huge number.
        if (shelf.Number("resetType") == sinceLastTime) start = record.refreshed;
    }
    return period == 0 ? 0 : start + period - Now();
}

// The key finds the count of purchases, the commodity names the good; they differ on a shelf that
// changes, where the key is the place.
template <class List>
void DescribeGood(List& to, const ShelfRecord& record, uint32_t commodity, uint32_t key) {
    auto bought = record.bought.find(key);
    AddProperty(to, DEALER_COMMODITY_PROP_ID, commodity);
    AddProperty(to, DEALER_COMMODITY_PROP_ALREADY_BUY_NUM, bought == record.bought.end() ? 0 : bought->second);
    AddProperty(to, DEALER_COMMODITY_PROP_CREATE_TIME, record.refreshed);
}

void TellShelf(Session& who, const TableRow& shelf) {
    uint32_t id = uint32_t(shelf.Number("id"));
    const ShelfRecord& record = who.player->shops.dealer[id];
    MsgMall_SyncDealerShelf_Res message;
    message.set_shelfid(id);
    AddProperty(*message.mutable_proplist(), DEALER_SHELF_PROP_ID, id);
    AddProperty(*message.mutable_proplist(), DEALER_SHELF_PROP_LAST_REFRESH_TIME, record.refreshed);
    AddProperty(*message.mutable_proplist(), DEALER_SHELF_PROP_ALREADY_REFRESH_NUM, record.refreshes);
    // The place counts up along with the goods, since purchases are recorded under it.
    for (uint32_t place = 0; uint32_t commodity : record.goods)
        DescribeGood(*message.add_commoditylist()->mutable_proplist(), record, commodity, place++);
    // Renew does not run for a fixed shelf, so it has no chosen goods to tell. What goes out
    // instead is how many the player bought of each.
    if (!Changes(shelf))
        for (auto& [commodity, count] : record.bought)
            DescribeGood(*message.add_commoditylist()->mutable_proplist(), record, commodity, commodity);
    who.Send(MSG_MALL_SYNC_DEALER_SHELF_RES, message);
}

/// Again whenever the goods change, as long as the player is there.
void KeepFresh(Session& who, uint32_t id) {
    // The id must have a row, as it is used without a test. TellShops takes its ids from the table
    // itself.
    const TableRow* shelf = who.server.tables.Find("dealerShelfData", id);
    // A fixed shelf has nothing to wait for, so it is told once and no timer is set.
    uint32_t left = Changes(*shelf) ? Renew(who.server, *shelf, who.player->shops.dealer[id]) : 0;
    TellShelf(who, *shelf);
    // The delay is an int in ms: 20 days are 1728000000, while 25 would no longer fit. For a
    // period of 30 days the timer comes after 20, finds nothing due and is set again for the other
    // 10.
    constexpr uint32_t longest = 20 * 86400;
    if (left > 0) who.Later(int(std::min(left, longest)) * 1000, [id](Session& who) { KeepFresh(who, id); });
}

/// Null, and the player knows why, when it is closed to him.
const TableRow* OpenShelf(Session& who, uint32_t id) {
    // The refusal is sent here, so callers just return on null.
    const TableRow* shelf = who.server.tables.Find("dealerShelfData", id);
    if (shelf && shelf->Number("isPutaway") != 0 && IsForLevel(*who.player, *shelf)) return shelf;
    who.Refuse("这个货架还没有开放");
    return nullptr;
}

/// RequestDealerBuy(shelf, commodity or place, count)
void BuyFromDealer(Session& who, const ScriptCall& call) {
    // The second parameter is a place on a shelf that changes, a commodity id on a fixed one.
    uint32_t key = call.Number(2), count = call.Number(3);
    const TableRow* shelf = OpenShelf(who, call.Number(1));
    if (!shelf) return;
    ShelfRecord& record = who.player->shops.dealer[call.Number(1)];
    // With goods 301, 305 and 309, place 2 means 309. A place past the end gives 0, which is
    // refused unless the pool names it.
    uint32_t id = !Changes(*shelf) ? key : key < record.goods.size() ? record.goods[key] : 0;
    // Looked up anew, since a good chosen earlier may have been taken off sale.
    const TableRow* good = OnSale(who.server, shelf->Numbers("commodityPool"), "dealerCommodityData", id, "isPutaway");
    if (!good || !IsInSeason(*good)) return who.Refuse("这件商品已经下架");
    auto known = record.bought.find(key);
    // In 64 bits, because the count comes from the client and a sum in 32 bits could wrap past the
    // limit.
    uint64_t bought = known == record.bought.end() ? 0 : known->second;
    // With a limit of 5 and 3 bought, 2 more are sold and 3 more are refused. None of the tests up
    // to here has changed anything.
    if (count == 0 || int64_t(bought + count) > good->Number("maxBuyNum")) return who.Refuse("这件商品已经售完");
    if (HasAlready(who, good->Number("rootID"))) return who.Refuse("你已经拥有它了");
    // PayFor tells the player itself why it fails. Nothing is recorded or given before it has
    // succeeded.
    if (!PayFor(who, good->Number("sellType"), count)) return;

    record.bought[key] += count;
    // A good that comes in tens, bought 3 times, gives 30 pieces, while the record above grows by
    // 3. A number below 1 counts as 1.
    std::string gains = Entry(good->Number("rootID"), std::max<int64_t>(1, good->Number("numByOnce")) * count);
    Give(who, gains);
    MsgMall_SyncDealerCommodity_Res message;
    message.set_shelfid(call.Number(1));
    // The key again and not the commodity, so on a shelf that changes this is the place. The
    // commodity itself is named in the properties.
    message.set_commodityid(key);
    DescribeGood(*message.mutable_commodity()->mutable_proplist(), record, id, key);
    who.Send(MSG_MALL_SYNC_DEALER_COMMODITY_RES, message);
    who.Answered(call.name, gains);
}

/// RequestDealerRefresh(shelf)
void RefreshDealer(Session& who, const ScriptCall& call) {
    // Kinds of price as the table numbers them. Less the first one, they index the two prices
    // below.
    enum Kind { money = 2, tickets = 3 };
    const TableRow* shelf = OpenShelf(who, call.Number(1));
    if (!shelf) return;
    ShelfRecord& record = who.player->shops.dealer[call.Number(1)];
    // Renew sets the count back when the next period brings new goods.
    if (!Changes(*shelf) || record.refreshes >= shelf->Number("resetNum")) return who.Refuse("今天不能再刷新了");
    uint32_t price[2] = {};
    // "2;100+3;5" asks for 100 of money and 5 tickets. A piece that is not a known kind with an
    // amount is skipped.
    for (const std::string& piece : engine::Split(shelf->Text("resetCondition"), '+')) {
        auto parts = engine::Split(piece, ';');
        auto kind = engine::ParseInt(parts.front()), amount = engine::ParseInt(parts.back());
        if (parts.size() == 2 && amount && (kind == money || kind == tickets)) price[*kind - money] = uint32_t(*amount);
    }
    // Pay takes both prices together. When it fails and the money would do, the tickets are what
    // is lacking.
    if (!Pay(who, price[0], price[1])) return who.Refuse(price[0] > who.player->money ? "金币不足" : "点券不足");
    // This also sets the time of the last change, so on a shelf that counts from it the period
    // starts over. The timer set before then finds nothing due and waits for the rest.
    ChooseGoods(who.server, *shelf, record);
    ++record.refreshes;
    TellShelf(who, *shelf);
    who.Answered(call.name);
}

// --- the pier -------------------------------------------------------------------------------------------------------

struct Prize {
    const TableRow* row;
    // Copied from the item's row, so that DrawPrize can compare it without another search.
    int64_t subType;
};

// With weights 5, 0 and 3 the number drawn is 0 to 7: 0 to 4 give the first entry, 5 to 7 the
// third, and the second cannot come up. Negative weights count as 0. Null means that nothing had
// any weight. The result points into the list, which must outlive it.
template <class List, class Weight>
const typename List::value_type* Draw(const List& list, Weight weight) {
    static std::mt19937 random{std::random_device()()};
    int64_t total = 0;
    for (auto& entry : list) total += std::max<int64_t>(0, weight(entry));
    if (total <= 0) return nullptr;
    int64_t at = std::uniform_int_distribution<int64_t>(0, total - 1)(random);
    for (auto& entry : list)
        if ((at -= std::max<int64_t>(0, weight(entry))) < 0) return &entry;
    return nullptr;
}

int64_t WeightOf(const Prize& prize) { return prize.row->Number("weight"); }

std::vector<Prize> PrizesOf(PracticeServer& server, const TableRow& box) {
    std::vector<Prize> prizes;
    auto ids = box.Numbers("commodityList");
    for (int64_t id : ids) {
        const TableRow* row = OnSale(server, ids, "pierCommodityData", uint32_t(id), "canPutaway");
        const TableRow* item = row ? server.tables.Find("propItemData", row->Number("rootID")) : nullptr;
        // Only prizes with a known item and a positive weight are kept. So a list that is not
        // empty has something to draw, on which OpenBox relies.
        if (item && row->Number("weight") > 0) prizes.push_back({row, item->Number("subType")});
    }
    return prizes;
}

/// With the chances that the client shows: first the sub-type by the box's own weights, then a prize of it.
const TableRow* DrawPrize(PracticeServer& server, const TableRow& box, const std::vector<Prize>& prizes) {
    std::map<int64_t, int64_t> subTypes;
    if (const TableRow* chances = server.tables.Find("GoodsClassProbability", box.Number("probailityID")))
        for (const char* column : {"part", "consumables", "gift", "property", "materials"}) {
            if (chances->Text(column) == none) continue;
            // The position in the column is the sub-type, counted from 1 anew for each column, and
            // equal positions are added up. Columns of 10, 0 and 0, 5 give sub-type 1 a weight of
            // 10 and sub-type 2 a weight of 5.
            for (int64_t subType = 0; int64_t weight : chances->Numbers(column)) subTypes[++subType] += weight;
        }
    // A sub-type without a prize in this box must not be drawn, as there would be nothing to give.
    // Its share falls to the others in proportion to their weights.
    std::erase_if(subTypes, [&](auto& entry) {
        return std::none_of(prizes.begin(), prizes.end(), [&](auto& prize) { return prize.subType == entry.first; });
    });
    // Null when the table gives no usable chances; then all prizes compete by their own weights.
    auto* subType = Draw(subTypes, [](auto& entry) { return entry.second; });
    auto* prize =
        Draw(prizes, [&](auto& prize) { return !subType || prize.subType == subType->first ? WeightOf(prize) : 0; });
    return prize ? prize->row : nullptr;
}

// Null when the box holds no such prize. OpenBox then falls back on an ordinary draw.
const TableRow* DrawBestPrize(const std::vector<Prize>& prizes) {
    auto* prize = Draw(
        prizes, [](auto& prize) { return prize.row->Number("isMinimumGuaranteeGoods") == 1 ? WeightOf(prize) : 0; });
    return prize ? prize->row : nullptr;
}

BoxRecord& BoxOf(Session& who, const TableRow& box) {
    BoxRecord& record = who.player->shops.pier[uint32_t(box.Number("id"))];
    uint32_t start = PeriodStart(Seconds(box.Numbers("resetTime")));
    // A new period sets back how many were opened, but not how many draws went without a great
    // prize, so that count carries over. Without a period the start is 0 and nothing is set back.
    if (record.since < start) record.opened = 0, record.since = start;
    return record;
}

template <class List>
void DescribeBox(Session& who, List& to, const TableRow& box) {
    // Through BoxOf, so that a count from a past period is not told as the present one.
    const BoxRecord& record = BoxOf(who, box);
    AddProperty(to, PIER_CONTAINER_PROP_ID, uint32_t(box.Number("id")));
    AddProperty(to, PIER_CONTAINER_PROP_AMASS_NUM, record.without);
    AddProperty(to, PIER_CONTAINER_PROP_OPEN_NUM, record.opened);
    AddProperty(to, PIER_CONTAINER_PROP_RESET_TIME, record.since);
}

void TellPier(Session& who, const TableRow& shelf) {
    MsgMall_SyncPierShelf_Res message;
    AddProperty(*message.mutable_proplist(), PIER_SHELF_PROP_ID, uint32_t(shelf.Number("id")));
    auto ids = shelf.Numbers("containerIDList");
    // A box closed by level or season is listed all the same; OpenBox refuses it.
    for (int64_t id : ids)
        if (const TableRow* box = OnSale(who.server, ids, "pierContainerData", uint32_t(id), "isPutaway"))
            DescribeBox(who, *message.add_containerlist()->mutable_proplist(), *box);
    who.Send(MSG_MALL_SYNC_PIER_SHELF_RES, message);
}

/// RequestPierDraw(shelf, container, count)
void OpenBox(Session& who, const ScriptCall& call) {
    constexpr uint32_t mostAtOnce = 10;
    uint32_t count = call.Number(3);
    const TableRow* shelf = who.server.tables.Find("pierShelfData", call.Number(1));
    const TableRow* box =
        shelf ? OnSale(who.server, shelf->Numbers("containerIDList"), "pierContainerData", call.Number(2), "isPutaway")
              : nullptr;
    if (!box || !IsForLevel(*who.player, *box) || !IsInSeason(*box)) return who.Refuse("这个箱子还没有开放");
    // Brings the record into the present period before its count is held against the limit.
    BoxRecord& record = BoxOf(who, *box);
    // With 50 allowed and 45 opened, 5 more will do and 6 will not.
    if (count == 0 || count > mostAtOnce || record.opened + count > uint64_t(box->Number("containerNum")))
        return who.Refuse("今天不能再开这么多了");
    auto prizes = PrizesOf(who.server, *box);
    // Before the payment, and needed further down, where a drawn prize is used without a test.
    if (prizes.empty()) return who.Refuse("这个箱子是空的");
    if (!PayFor(who, box->Number("openConditionID"), count)) return;

    std::string gains;
    // Each box may hold several prizes, so there can be more draws than boxes. The limit of the
    // period counts boxes, the guarantee counts draws.
    for (uint32_t i = 0; i < count * std::max<int64_t>(1, box->Number("commodityNumOnce")); ++i) {
        // If the great prize is due within 10 draws and 9 went without one, 9 + 1 reaches 10 and
        // this draw is sure.
        bool isSure = box->Number("isMinimumGuarantee") == 1 && record.without + 1 >= box->Number("bigPrizeMaxNum");
        const TableRow* prize = isSure ? DrawBestPrize(prizes) : nullptr;
        if (!prize) prize = DrawPrize(who.server, *box, prizes);
        // A great prize that came by luck starts the count again, too.
        record.without = prize->Number("isMinimumGuaranteeGoods") == 1 ? 0 : record.without + 1;
        // Asked anew for each draw and before the gift, so that what an earlier draw brought can
        // count as owned.
        std::string worth = Worth(who, prize->Number("rootID"), uint64_t(std::max<int64_t>(1, prize->Number("num"))));
        Give(who, worth);
        // Every entry ends with a semicolon, the last one as well: "7#1;9#20;".
        gains += worth + ";";
    }
    record.opened += count;
    MsgMall_SyncPierContainer_Res message;
    message.set_shelfid(call.Number(1));
    DescribeBox(who, *message.mutable_containerdata()->mutable_proplist(), *box);
    who.Send(MSG_MALL_SYNC_PIER_CONTAINER_RES, message);
    who.Answered(call.name, gains);
}

// --- the bank -------------------------------------------------------------------------------------------------------

/// Only what the player has bought.
void TellBank(Session& who, const TableRow& shelf) {
    MsgMall_SyncBankShelf message;
    message.set_shelfid(uint32_t(shelf.Number("id")));
    for (int64_t id : shelf.Numbers("commodityList")) {
        // Searched and not indexed, so that looking does not leave an empty entry. The key is the
        // commodity alone: a good that stands on two shelves has one common count.
        auto bought = who.player->shops.bank.find(uint32_t(id));
        if (bought == who.player->shops.bank.end()) continue;
        auto& properties = *message.add_commoditylist()->mutable_proplist();
        AddProperty(properties, BANK_COMMODITY_PROP_ID, uint32_t(id));
        AddProperty(properties, BANK_COMMODITY_PROP_ALREADY_BUY_NUM, bought->second);
        AddProperty(properties, BANK_COMMODITY_VESTIN_SHELFID, message.shelfid());
    }
    who.Send(MSG_MALL_SYNC_BANK_SHELF_RES, message);
}

/// RequestBankBuy(shelf, commodity, count); a good whose table names no number can be had without end.
void BuyFromBank(Session& who, const ScriptCall& call) {
    uint32_t id = call.Number(2), count = call.Number(3);
    const TableRow* shelf = who.server.tables.Find("bankShelfData", call.Number(1));
    if (!shelf || !IsForLevel(*who.player, *shelf)) return who.Refuse("这个货架还没有开放");
    const TableRow* good = OnSale(who.server, shelf->Numbers("commodityList"), "bankCommodityData", id, "isPutaway");
    if (!good || !IsInSeason(*good)) return who.Refuse("这件商品已经下架");
    auto known = who.player->shops.bank.find(id);
    // In 64 bits for the same reason as at the dealer's.
    uint64_t bought = known == who.player->shops.bank.end() ? 0 : known->second;
    int64_t most = good->Number("commodityNum");
    if (count == 0 || (most > 0 && int64_t(bought + count) > most)) return who.Refuse("这件商品已经售完");
    if (HasAlready(who, good->Number("rootID"))) return who.Refuse("你已经拥有它了");
    if (!PayFor(who, good->Number("sellTypeID"), count)) return;

    // Counts purchases, not pieces: a good of 60 pieces bought twice adds 2 here and gives 120
    // below.
    who.player->shops.bank[id] += count;
    std::string gains = Entry(good->Number("rootID"), uint64_t(std::max<int64_t>(1, good->Number("goodsNum"))) * count);
    Give(who, gains);
    TellBank(who, *shelf);
    who.Answered(call.name, gains);
}

}  // namespace

bool HasAlready(Session& who, int64_t item) {
    // The first is compared with the column type, the other two with fncId, so the equal numbers
    // do not collide.
    constexpr int64_t carKind = 5, givesClothes = 4, bringsRider = 5;
    const TableRow* row = who.server.tables.Find("propItemData", item);
    if (!row) return false;
    const RidersRecord& riders = who.player->riders;
    uint32_t what = uint32_t(row->Number("bindId"));
    // Cars are settled here by their type; what lies in the store is not looked at for them.
    if (row->Number("type") == carKind) return who.player->CarOfType(uint32_t(row->Number("tableId")));
    // One that waits in the store will do as well; those without a number bring somebody new each time.
    bool servesOnce = what != 0 && (row->Number("fncId") == givesClothes || row->Number("fncId") == bringsRider);
    for (auto& [number, thing] : who.player->items.owned)
        if (servesOnce && thing.item == item) return true;
    // The skin in use is compared as well, because it joins the owned ones only when the riders'
    // record is first asked for. The same holds for the rider in use below.
    if (row->Number("fncId") == givesClothes) return riders.skin == what || riders.skins.contains(what);
    return row->Number("fncId") == bringsRider && (riders.inUse == what || riders.owned.contains(what));
}

std::string Worth(Session& who, int64_t item, uint64_t count) {
    // An owned item has a row, so the search cannot fail here. The replacement is taken as the
    // table writes it, without regard to the count. An empty one means that the item is given
    // again.
    std::string instead = HasAlready(who, item) ? who.server.tables.Find("propItemData", item)->Text("replace") : "";
    return instead.empty() ? Entry(item, count) : instead;
}

void TellShops(Session& who) {
    MsgCommon_SyncServerInfo_Res info;
    info.set_worldid(world);
    // Tells the client the moment from which the periods are counted here.
    info.set_launchtime(opening);
    who.Send(MSG_COMMON_SYNC_SERVERINFO_RES, info);
    // This also starts the timers by which the changing shelves renew themselves.
    for (const TableRow& shelf : who.server.tables.Rows("dealerShelfData"))
        KeepFresh(who, uint32_t(shelf.Number("id")));
    for (const TableRow& shelf : who.server.tables.Rows("pierShelfData")) TellPier(who, shelf);
    for (const TableRow& shelf : who.server.tables.Rows("bankShelfData")) TellBank(who, shelf);
}

bool PayFor(Session& who, int64_t condition, uint32_t count) {
    // Kinds of condition as the table numbers them.
    enum Kind { level = 1, money = 2, tickets = 3, free = 888 };
    const TableRow* row = who.server.tables.Find("comboConditionData", condition);
    // Groups are parted by '#', the pieces of one by '+', kind and value by '&'. Take
    // "1&10;60+2&100#3&5" and a count of 3: the first group asks for a level from 10 to 60 and 300
    // of money, the second for 15 tickets.
    auto groups = engine::Split(row ? row->Text("conditionGroup") : "", '#');
    size_t first = row ? size_t(std::max<int64_t>(1, row->Number("priorityIndex"))) : 1;
    uint64_t price[2] = {};
    bool hasPrice = false;
    // One group alone applies, the one that priorityIndex names, counted from 1. An index past the
    // end falls back on the first.
    for (const std::string& piece : engine::Split(groups[first <= groups.size() ? first - 1 : 0], '+')) {
        auto parts = engine::Split(piece, '&');
        auto kind = engine::ParseInt(parts[0]);
        auto value = parts.size() > 1 ? engine::ParseInt(parts[1]) : std::nullopt;
        if (kind == level && parts.size() > 1) {
            // A single number is both ends of the range, so it admits that level alone. The count
            // plays no part here.
            auto range = engine::Split(parts[1], ';');
            auto low = engine::ParseInt(range.front()), high = engine::ParseInt(range.back());
            // The comma sends the refusal first and then returns false.
            if (low && high && (who.player->level < *low || who.player->level > *high))
                return who.Refuse("你的等级不符合要求"), false;
        }
        // Within these bounds each value times the count fits in 64 bits.
        if (!value || *value < 0 || *value > UINT32_MAX) continue;
        // A good that is free says so by a kind of its own. Without any price the purchase is
        // refused below, rather than taken as a gift.
        hasPrice |= kind == money || kind == tickets || kind == free;
        if (kind == money || kind == tickets) price[*kind - money] += uint64_t(*value) * count;
    }
    if (!hasPrice) return who.Refuse("这件商品暂时没有价格"), false;
    // Compared before the casts to 32 bits, which would turn 4294967296 into 0.
    if (price[0] > who.player->money) return who.Refuse("金币不足"), false;
    if (price[1] > who.player->tickets) return who.Refuse("点券不足"), false;
    return Pay(who, uint32_t(price[0]), uint32_t(price[1]));
}

// Only purchases are asked for by call. The shelves themselves are sent unasked, by TellShops.
void AnswerShops(PracticeServer& server) {
    server.OnCall("RequestDealerBuy", BuyFromDealer);
    server.OnCall("RequestDealerRefresh", RefreshDealer);
    server.OnCall("RequestPierDraw", OpenBox);
    server.OnCall("RequestBankBuy", BuyFromBank);
}
