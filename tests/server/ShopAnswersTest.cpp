// Nobody gets anything in the shops that he can't pay or that isn't there.
#include <gtest/gtest.h>

#include <numeric>

#include "messages/garage.pb.h"
#include "server/answers/Answers.h"
#include "tests/server/Visitor.h"

namespace {

// The session is made by hand and has no line to a client; calls go straight to the server, and
// the player's record shows what they did.
struct ShopAnswers : testing::Test {
    ShopAnswers() {
        who->player = std::make_shared<Player>();
        who->player->money = 100'000, who->player->tickets = 1000;
        server.Do([this] { TellShops(*who); });
    }
    /// What it cost, in coins and tickets.
    std::pair<int, int> Ask(const std::string& call) {
        // Compares with a copy taken before the call. Both amounts become int before the
        // subtraction, so that a gain comes out negative: 1000 coins received are a cost of -1000.
        auto before = *who->player;
        server.Do([&] { server.Call(*who, call); });
        return {int(before.money) - int(who->player->money), int(before.tickets) - int(who->player->tickets)};
    }
    // Adds up the pieces, not the entries, so three drinks under one number count as 3.
    size_t Things() const {
        auto& owned = who->player->items.owned;
        return std::accumulate(owned.begin(), owned.end(), size_t(0),
                               [](size_t sum, auto& entry) { return sum + entry.second.count; });
    }

    // Stands ahead of the session because members are built in this order and the session needs
    // the server; it is also destroyed after it.
    PracticeServer server{{.contentFolder = "content"}};
    std::shared_ptr<Session> who = std::make_shared<Session>(server);
};
using Cost = std::pair<int, int>;

}  // namespace

TEST_F(ShopAnswers, SellACarOnce) {
    EXPECT_EQ(Ask("RequestDealerBuy&1=2&2=201&3=1"), Cost(6000, 0));
    EXPECT_TRUE(who->player->CarOfType(10003));
    // The car is owned by now, so the same call must take no money, although plenty is left.
    EXPECT_EQ(Ask("RequestDealerBuy&1=2&2=201&3=1"), Cost(0, 0));
}

TEST_F(ShopAnswers, GiveOtherThingsForClothesThatWaitInTheStore) {
    constexpr uint32_t jacket = 3102, anyClothes = 3100;
    server.Do([&] {
        EXPECT_FALSE(HasAlready(*who, jacket));
        // The jacket is only put among the items, not worn, and that has to be enough for it to
        // count as owned.
        for (uint32_t item : {jacket, anyClothes}) AddItem(*who, item, 1);
        EXPECT_TRUE(HasAlready(*who, jacket));
        EXPECT_FALSE(HasAlready(*who, anyClothes)) << "gives new ones each time";
    });
}

TEST_F(ShopAnswers, GiveOtherThingsForWhatTwoPresentsBrought) {
    constexpr uint32_t jacket = 3102, anyClothes = 3100, letter = 3010;
    Visitor ada(server, "Ada");
    auto player = server.accounts.Find("Ada");
    for (uint32_t item : {jacket, anyClothes, letter}) {
        uint32_t money = player->money, tickets = player->tickets, number = 0;
        server.Do([&] {
            // The test relies on Ada's session being the first of the players.
            AddItem(*server.Players().front(), item, 9);  // more than anybody needs
            // The number of the item just added, read in the same call before anything else can be
            // added. The requests name the item by it.
            number = player->items.lastNumber;
        });
        ClientMessage::MsgAction_UseGoods_Req request;
        request.set_eidgoods(number);
        for (int i = 0; i < 9; ++i) ada.Send(ClientMessage::MSG_ACTION_USEGOODS_REQ, request);
        // The entry is destroyed when its last piece is used, so this waits for the ninth request.
        ada.Hear(ClientMessage::MSG_PROP_DESTROYENTITY_RES);
        // The sum is compared, as what is given instead may be coins or tickets.
        server.Do([&] { EXPECT_GT(player->money + player->tickets, money + tickets) << item; });
    }
}

TEST_F(ShopAnswers, LeaveThePlayerTheDrinksThatHisDriverNeedsNoMore) {
    // Of 18 drinks the first 15 are used up, and the last 3 requests bring a notice each. Once
    // three notices are heard, the requests have been dealt with and 3 drinks must be left.
    constexpr uint32_t drink = 2001, needed = 15, more = 3;
    Visitor ada(server, "Ada");
    ClientMessage::MsgAction_UseGoods_Req request;
    server.Do([&] {
        Session& session = *server.Players().front();
        AddItem(session, drink, needed + more);
        request.set_eidgoods(session.player->items.lastNumber);
    });
    for (uint32_t i = 0; i < needed + more; ++i) ada.Send(ClientMessage::MSG_ACTION_USEGOODS_REQ, request);
    for (uint32_t i = 0; i < more; ++i) ada.Hear(ClientMessage::MSG_COMMON_NOTIFYMESSAGE_RES);
    server.Do(
        [&] { EXPECT_EQ(server.accounts.Find("Ada")->items.owned.at(uint32_t(request.eidgoods())).count, more); });
}

TEST_F(ShopAnswers, GiveNothingWithoutAReason) {
    // Little enough that the car for 6000 can't be paid.
    who->player->money = 300;
    for (const char* call : {
             "RequestDealerBuy&1=2&2=201&3=1",           // too dear
             "RequestDealerBuy&1=3&2=301&3=50",          // fifty of them are
             "RequestDealerBuy&1=3&2=301&3=4294967295",  // so that the price turns over
             "RequestDealerBuy&1=3&2=301&3=0",
             "RequestDealerBuy&1=3&2=401&3=1",   // lies on another shelf
             "RequestDealerBuy&1=5&2=501&3=1",   // not for beginners
             "RequestDealerBuy&1=1&2=99&3=1",    // nothing lies there
             "RequestDealerBuy&1=77&2=301&3=1",  // no such shelf
             "RequestDealerBuy",
             "RequestDealerRefresh&1=2",  // always sells the same
             "RequestPierDraw&1=1&2=3&3=1", "RequestPierDraw&1=1&2=1&3=11", "RequestBankBuy&1=1&2=201&3=1",
             "RequestBankBuy&1=3&2=301&3=2",  // one for everybody
         })
        EXPECT_EQ(Ask(call), Cost(0, 0)) << call;
    // A cost of nothing doesn't show that nothing was handed out, so the belongings are checked
    // too.
    EXPECT_EQ(Things(), 0u);
    EXPECT_TRUE(who->player->cars.owned.empty());
}

TEST_F(ShopAnswers, RefreshAShelfAsOftenAsAllowed) {
    // A reference into the player's record, so it shows what each call below changes.
    ShelfRecord& shelf = who->player->shops.dealer[1];
    ASSERT_EQ(shelf.goods.size(), 8u);
    EXPECT_GT(Ask("RequestDealerBuy&1=1&2=3&3=1").first, 0);
    EXPECT_EQ(shelf.bought.at(3), 1u);
    // Three refreshes are paid with 100 coins each, and the fourth is refused without a charge. A
    // refresh also forgets what was bought from the shelf.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(Ask("RequestDealerRefresh&1=1"), Cost(100, 0));
    EXPECT_TRUE(shelf.bought.empty());
    EXPECT_EQ(Ask("RequestDealerRefresh&1=1"), Cost(0, 0));
}

TEST_F(ShopAnswers, DrawTheBestPrizeInTheEnd) {
    // At most four rounds of ten draws, so the car has to turn up within 40. The count of opened
    // ones is reset before each round and the tickets are filled up after it, so neither can stop
    // the next round.
    for (int i = 0; i < 4 && !who->player->CarOfType(10003); ++i) {
        who->player->shops.pier[3].opened = 0;  // of another day
        Ask("RequestPierDraw&1=2&2=3&3=10");
        EXPECT_EQ(who->player->shops.pier[3].opened, 10u);
        who->player->tickets = 1000;
    }
    EXPECT_TRUE(who->player->CarOfType(10003));
    EXPECT_GT(Things(), 0u);
}

TEST_F(ShopAnswers, GiveWelfareOnce) {
    // Welfare costs nothing and brings 1000 coins, hence the negative amount; the second request
    // brings none.
    EXPECT_EQ(Ask("RequestBankBuy&1=3&2=301&3=1"), Cost(-1000, 0));
    EXPECT_EQ(Ask("RequestBankBuy&1=3&2=301&3=1"), Cost(0, 0));
    // Two pieces at 660 coins give 60 tickets each: 1320 paid, 120 received.
    EXPECT_EQ(Ask("RequestBankBuy&1=1&2=102&3=2"), Cost(1320, -120));
}
