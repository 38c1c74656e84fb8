// What cars wear, seen from the wire: nobody puts on what he hasn't earned.
#include "messages/common.pb.h"
#include "messages/garage.pb.h"
#include "tests/server/Visitor.h"

using namespace ClientMessage;

TEST(Paint, HasToBeEarned) {
    PracticeServer server{{.contentFolder = "content", .patience = 0.2}};
    Visitor ada(server, "Ada");
    // The lambda runs on the server's side, and the account is there to be found because Ada's
    // constructor created it.
    server.Do([&] { server.accounts.Find("Ada")->money = 1000; });
    auto ask = [&](const std::string& text) {
        MsgCommon_Zone_RunLuaScript_Req call;
        call.set_script(text);
        ada.Send(MSG_COMMON_ZONE_RUNLUASCRIPT_REQ, call);
    };
    const std::string purple = "RequestSelectCarPaint&1=10001&2=1&3=1&4=0&5=1&6=1&7=1&8=1";
    // The loop waits for one notice per wish, so each is refused before the next is sent. The
    // first wish selects the very paint that is asked for again after the unlocking; refused here
    // and granted there, it shows that the unlocking makes the difference.
    for (const std::string& wish :
         {purple, std::string("RequestUnlockCarPaint&1=10001&2=0&3=3&4=0"),  // from level 5 on
          std::string("RequestUnlockCarPaint&1=10001&2=0&3=9&4=9"),
          std::string("RequestUnlockCarPaint&1=10001&2=9&3=0&4=0"),
          std::string("RequestUnlockCarPaint&1=10009&2=0&3=1&4=1")}) {  // another's car
        ask(wish);
        ada.Hear(MSG_COMMON_NOTIFYMESSAGE_RES);
    }

    ask("RequestUnlockCarPaint&1=10001&2=0&3=1&4=1");
    EXPECT_EQ(ada.Hear<MsgAction_UnlockCarPaint_Res>(MSG_ACTION_UNLOCK_CARPAINT_RES).paintid().param_2(), 1u);
    ask(purple);
    EXPECT_EQ(ada.Hear<MsgAction_SyncSelectCarPaint_Res>(MSG_ACTION_SYNC_SELECT_CARPAINT_RES).paintinfo().proplist(1),
              1u);

    // Asking for the stored paint of car type 10001 checks that the selection and the unlocking
    // were both kept, not just announced once.
    MsgAction_CarPaint_Data_Req request;
    request.add_listcartype(10001);
    ada.Send(MSG_ACTION_CARPAINT_DATA_REQ, request);
    auto paint = ada.Hear<MsgAction_SyncCarPaint_Res>(MSG_ACTION_SYNC_CARPAINT_RES).carpaintlist(0);
    EXPECT_EQ(paint.paintinfo().proplist(6), 1u);
    // Has to stop the test when it fails, since the next line reads the first entry.
    ASSERT_EQ(paint.multipleunlocklist_size(), 1);
    EXPECT_EQ(paint.multipleunlocklist(0).unlocklist(0).param(), 1u);
}
