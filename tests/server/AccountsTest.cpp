// What the server has answered is still known when it is killed a moment later.
#include <filesystem>

#include "messages/common.pb.h"
#include "tests/server/Visitor.h"

using namespace ClientMessage;

TEST(Accounts, HoldWhatWasAnswered) {
    std::string folder = std::filesystem::temp_directory_path() / ("accounts_" + std::to_string(getpid()));
    {
        PracticeServer server({.contentFolder = "content", .dataFolder = folder});
        Visitor driver(server, "driver");
        for (int i = 0; i < 20; ++i) {
            std::string car = i % 2 ? "c1" : "c2";
            MsgCommon_Zone_RunLuaScript_Req call;
            call.set_script("Request_Car_ChangeUseCar&1='" + car + "'");
            driver.Send(MSG_COMMON_ZONE_RUNLUASCRIPT_REQ, call);
            driver.Hear(MSG_ACTION_CHANGEUSECAR_RES);
            auto stored = Accounts(folder).Find("driver");
            ASSERT_TRUE(stored);
            EXPECT_EQ(stored->cars.inUse, car);
        }
        server.Do([&] { server.accounts.Create("newcomer", "123456"); });
        EXPECT_TRUE(Accounts(folder).Find("newcomer"));
    }
    std::filesystem::remove_all(folder);
}
