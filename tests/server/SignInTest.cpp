// The practice server's daily sign-in: a reward for each date, and a new round after the seventh.
#include <gmock/gmock.h>

#include <filesystem>

#include "messages/garage.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

TEST(SignIn, GivesOneRewardADateAndBeginsAnewAfterAWeek) {
    PracticeServer server({.contentFolder = "content"});
    server.Do([&] {
        auto who = std::make_shared<Session>(server);
        // The player is put into the session directly, so no client has to log in.
        who->player = server.accounts.Create("driver", "123456");
        SignInRecord& record = who->player->signIn;
        auto signIn = [&] { server.Call(*who, "RequestSignIn"); };
        // Moves the last sign-in one day back instead of the clock forward, so today counts as the
        // next date.
        auto nextDate = [&] { --record.date; };

        signIn();
        signIn();
        EXPECT_EQ(record.day, 1u);
        ASSERT_EQ(who->player->items.owned.size(), 1u);
        // The first day's reward is two pieces of one thing, so 2 after two sign-ins means one
        // reward.
        EXPECT_EQ(who->player->items.owned.begin()->second.count, 2u) << "the reward comes once";
        server.Call(*who, "RequestSignInInfo");
        EXPECT_EQ(record.day, 1u) << "the next day has its own date";

        for (int day = 2; day <= 7; ++day) {
            nextDate();
            signIn();
            // One bit for each day taken: after day 3 it is 8 - 1 = 7, the bits of days 1 to 3.
            EXPECT_EQ(record.taken, (1u << day) - 1);
        }
        ASSERT_EQ(who->player->cars.owned.size(), 1u);
        EXPECT_EQ(who->player->cars.owned[0].type, 10012u);
        auto figures = CarProperties(server, *who->player, who->player->cars.owned[0]);
        EXPECT_GT(figures[ClientMessage::CARPROPERTY_SPEEDLEVELCOUNT], 0u) << "its table row copies another one";
        nextDate();
        // After the seventh day, merely asking on a new date opens the next round, with nothing
        // taken yet.
        server.Call(*who, "RequestSignInInfo");
        EXPECT_EQ(record.day, 1u);
        EXPECT_EQ(record.taken, 0u);
    });
}
