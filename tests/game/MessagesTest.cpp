#include "engine/scene/Time.h"
#include "game/net/NetMsgService.h"
#include "game/services/ModuleCommon.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "game/ui/TipsOnGetItems.h"
#include "game/ui/UIMessageBox.h"
#include "messages/common.pb.h"
#include "messages/ids.pb.h"
#include "tests/game/GameViews.h"

namespace {

using Button = UIMessageBox::MessageBoxButton;

constexpr int replaySaved = 131, replayFailed = 132;  // tips
constexpr int saveReplay = 133, notOnWifi = 249;      // questions
constexpr const char* tipView = "MessageTipsPanel";
constexpr const char* questionView = "MessageBoxPanel";

struct MessagesTest : GameViews {
    static std::string Shown() {
        if (IsShown(tipView)) return TextOf(tipView, "Img_Bg/Txt_Tips");
        return IsShown(questionView) ? TextOf(questionView, "TxtMessage") : "";
    }
};

TEST_F(MessagesTest, OneAfterTheOtherAndAQuestionWaitsForItsAnswer) {
    int answers = 0;
    MessageBox::ShowMsgBox(replaySaved);
    MessageBox::ShowMsgBox(saveReplay, [&] { ++answers; });
    MessageBox::ShowMsgBox(replayFailed);
    Run(1.4f);
    EXPECT_EQ(Shown(), "录像已保存");
    Run(0.2f);
    EXPECT_EQ(Shown(), "要保存这段录像吗？");
    Run(5);
    EXPECT_EQ(Shown(), "要保存这段录像吗？");
    Vector2 confirm = On(*Part(questionView, "Btn_Confirm"));
    Tap(confirm);
    EXPECT_EQ(Shown(), "录像没能保存，请检查磁盘空间");
    Tap(confirm);  // the answered question must be gone
    EXPECT_EQ(answers, 1);
    Run(1.6f);
    EXPECT_EQ(Shown(), "");
    EXPECT_FALSE(MessageBox::showing);
}

TEST_F(MessagesTest, ATipOverAQuestionLeavesItUnanswered) {
    std::string heard;
    MessageBox::ShowMsgBox(
        saveReplay, [&] { heard += "ok"; }, [&] { heard += "cancel"; });
    auto notice = std::make_shared<MessageBox::msgInfo>(1.5f);
    notice->msgTmp = "服务器即将维护";
    MessageBox::Show(notice);
    EXPECT_EQ(Shown(), "服务器即将维护");
    Run(2);
    EXPECT_EQ(Shown(), "要保存这段录像吗？");
    Press(questionView, "Btn_Close");
    EXPECT_EQ(heard, "cancel");
    EXPECT_EQ(Shown(), "");

    MessageBox::ShowMsgBox(saveReplay, [] { MessageBox::Reset(), MessageBox::ShowMsgBox(notOnWifi); });
    Press(questionView, "Btn_Confirm");
    EXPECT_EQ(Shown(), "当前没有连接 Wi-Fi，会消耗流量。")
        << "an answer that starts over must not end the new question";
}

TEST_F(MessagesTest, ASceneChangeForgetsWhatWaits) {
    MessageBox::ShowMsgBox(saveReplay, [] { FAIL(); });
    MessageBox::ShowMsgBox(replaySaved);
    views().DestroyAllUI();
    Run(0.1f);
    EXPECT_EQ(Shown(), "");
    MessageBox::ShowMsgBox(replayFailed);
    EXPECT_EQ(Shown(), "录像没能保存，请检查磁盘空间");
}

TEST_F(MessagesTest, AServersNoticeSaysItsTextOrThatOfTheTable) {
    ModuleCommon::RegisterNetmsgFunc(true);
    auto hear = [](uint32_t id, const std::string& text, const std::vector<std::string>& parameters = {}) {
        ClientMessage::MsgCommon_NotifyMessage_Res notice;
        notice.set_messageid(id);
        notice.set_szmessage(text);
        notice.set_messagetype(!parameters.empty());
        for (auto& parameter : parameters) notice.add_messageparamlist()->mutable_propvalue()->set_str_value(parameter);
        uint32_t type = ClientMessage::MSG_COMMON_NOTIFYMESSAGE_RES;
        std::string payload(reinterpret_cast<const char*>(&type), sizeof type);
        MessageBox::Reset();
        NetMsgService::instance()->OnReceiveMsg(NetMsg::Received(payload + notice.SerializeAsString()));
        return Shown();
    };
    EXPECT_EQ(hear(0, "服务器即将维护"), "服务器即将维护");
    EXPECT_EQ(hear(replaySaved, "已存"), "已存");
    EXPECT_EQ(hear(replaySaved, ""), "录像已保存");
    EXPECT_EQ(hear(248, "", {"12MB"}), "有12MB的更新需要下载，现在开始吗？");
    ModuleCommon::RegisterNetmsgFunc(false);
}

TEST_F(MessagesTest, PlaceholdersAreFilled) {
    using Texts = std::vector<std::string>;
    EXPECT_EQ(MessageBox::ParaReplace("还剩%1/%2，%1", std::nullopt, Texts{"3", "5"}), "还剩3/5，3");
    EXPECT_EQ(MessageBox::ParaReplace("第[%1]名", ""), "第名");
    EXPECT_EQ(MessageBox::ParaReplace("第[%1]名", "5"), "第[5]名");
    EXPECT_EQ(MessageBox::ParaReplace("第%1名", std::nullopt), "第%1名");
    EXPECT_EQ(MessageBox::ParaReplace("%1 %10", std::nullopt, Texts(10, "x")), "x x0");
    EXPECT_EQ(MessageBox::ParaReplace(std::nullopt, "5"), "");

    EXPECT_EQ(Lua("return MessageBox.ParaReplaceLua('%1-%2', {[0] = 'a', 'b'})"), "a-b");
    EXPECT_EQ(Lua("return MessageBox.ParaReplaceLua('%1', {[0] = 7})"), "7");
    EXPECT_EQ(Lua("return MessageBox.ParaReplaceLua('%1-%2', {'a', 'b'})"), "a-b");
    EXPECT_EQ(Lua("return MessageBox.ParaReplaceLua('%1!', nil)"), "!");
}

TEST_F(MessagesTest, ScriptsAskAndAreAnswered) {
    Lua("heard = '' MessageBox.ShowMsgBoxLua(248, '12MB', nil, function() heard = heard .. 'ok' end, nil, 1.5)\n"
        "MessageBox.ShowMsgBoxLua(131, nil, nil, nil, function() heard = heard .. 'over' error('broken') end, 1.5)");
    EXPECT_EQ(Shown(), "有12MB的更新需要下载，现在开始吗？");
    Press(questionView, "Btn_Confirm");
    Run(2);
    EXPECT_EQ(Lua("return heard"), "okover");
    EXPECT_EQ(Shown(), "") << "a script error must not keep the tip up";
    Lua("MessageBox.ShowMsgBoxLua(99999)");
    EXPECT_EQ(Shown(), "");
}

TEST_F(MessagesTest, TheGeneralBoxGivesWayToTheNext) {
    std::vector<Button> pressed;
    UIMessageBox::Show("提示", "下载失败", Button::OKCancel, [&](Button button) {
        pressed.push_back(button);
        UIMessageBox::Show("提示", "再试一次", Button::OK, [&](Button again) { pressed.push_back(again); });
    });
    EXPECT_FALSE(Part("UIMessageBox", "btn3")->IsActive());
    UIMessageBox::SetBtnText(Button::OKCancel, "重试", "退出");
    EXPECT_EQ(TextOf("UIMessageBox", "btn2/Text"), "重试");
    Press("UIMessageBox", "btn1");
    ASSERT_TRUE(IsShown("UIMessageBox"));
    EXPECT_EQ(TextOf("UIMessageBox", "txtMessageBoxText"), "再试一次");
    Press("UIMessageBox", "btn3");
    EXPECT_FALSE(IsShown("UIMessageBox"));
    EXPECT_EQ(pressed, (std::vector{Button::Cancel, Button::OK}));
}

TEST_F(MessagesTest, AnAnswerFromTheServerIsLateAfterTheWait) {
    const char* view = "ServerTimeoutPanel";
    EXPECT_TRUE(ServerTimeoutHandler::HandleResponse());
    ServerTimeoutHandler::WaitingServer(10);
    Run(3);
    EXPECT_TRUE(ServerTimeoutHandler::HandleResponse());
    EXPECT_FALSE(views().GetUI(view));
    ServerTimeoutHandler::WaitingServer(10);
    Run(9.9f);
    EXPECT_FALSE(Part(view, "MsgBox_bg")->IsActive());
    Run(0.2f);
    EXPECT_TRUE(Part(view, "MsgBox_bg")->IsActive());
    EXPECT_FALSE(Part(view, "fx_ui_loading")->IsActive());
    EXPECT_FALSE(ServerTimeoutHandler::HandleResponse());
    EXPECT_TRUE(ServerTimeoutHandler::HandleResponse());

    ServerTimeoutHandler::WaitingServer(1);
    Run(1.1f);
    Press(view, "MsgBox_bg/Btn_Confirm");
    EXPECT_FALSE(views().GetUI(view));
}

TEST_F(MessagesTest, AQuestionCanBeAnsweredWhileTheServerIsWaitedFor) {
    int answers = 0;
    MessageBox::ShowMsgBox(saveReplay, [&] { ++answers; });
    ServerTimeoutHandler::WaitingServer(10);
    Run(1);
    Tap(On(*Part(questionView, "Btn_Confirm")));
    EXPECT_EQ(answers, 1);
    ServerTimeoutHandler::HandleResponse();
}

TEST_F(MessagesTest, GainedItemsFillTheirSlots) {
    const char* view = TipsOnGetItems::viewName;
    auto slots = [&] {
        std::string shown;
        for (const char* slot : {"Item1", "Item2", "Item3"})
            if (Part(view, slot)->IsActive()) shown += slot[4];
        return shown;
    };
    bool isConfirmed = false;
    TipsOnGetItems::ItemInfor nitro{"氮气补给", "item_2001", 2}, car{"疾风", "item_10003", 1};
    TipsOnGetItems::ShowTips({nitro, car}, [&] { isConfirmed = true; });
    TipsOnGetItems::ShowTips({car});  // not while others are showing
    EXPECT_EQ(slots(), "13");
    EXPECT_EQ(TextOf(view, "Item1/TextName"), "氮气补给X2");
    EXPECT_FALSE(Part(view, "Item3/TextNum")->IsActive());
    Press(view, "ButtonOK");
    EXPECT_TRUE(isConfirmed);
    EXPECT_FALSE(IsShown(view));

    TipsOnGetItems::ShowTips({car});
    EXPECT_EQ(slots(), "2");
    EXPECT_FLOAT_EQ(Part(view, "ImgBG")->Rect().Size().x, 480);
    views().DestroyAllUI();
    TipsOnGetItems::ShowTips({nitro, car, nitro, car});
    EXPECT_EQ(slots(), "123") << "a scene change ends the tips";
    EXPECT_FLOAT_EQ(Part(view, "ImgBG")->Rect().Size().x, 720);
    Press(view, "ButtonOK");
    EXPECT_FALSE(IsShown(view));

    EXPECT_EQ(TipsOnGetItems::TransformNum(20000), "2万");
    EXPECT_EQ(TipsOnGetItems::TransformNum(15000), "15000");
}

}  // namespace
