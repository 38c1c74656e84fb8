-- publisher {"token": "t0k3n-of-the-walk", "user": {"userId": 12345, "userName": "Ada"}, "functions": {"SwitchAccount": "Disabled"}}
-- Whoever comes from the publisher needs no other account, and is known the next time.
WaitFor("CreatePlayerPanel", 20)
Type("CreatePlayerPanel/Window/InputFieldPlayerName", "Ada")
Press("CreatePlayerPanel/Window/Btn_Create")
WaitFor("MainHallPanel", 30)
assert(not GameConfig.Instance.isShowAccount and GameConfig.Instance.isShowLogout)

-- Back at the login the publisher's account logs in again at once; the server must have heard that the player had left.
local wasSentAway = false
NetMsgService.instance:RegisterHandler(ClientMsgID.MSG_C2G_SENDKICKOUT_RES, function() wasSentAway = true end)
for _, button in ipairs { "Btn_BackToLogin", "Btn_Center" } do -- the second switches the account
    Press("MainTopPanel/Btn_Setting")
    Press("SettingPanel/Panel/Tabs/Tab4")
    Press("SettingPanel/Panel/OtherBG/" .. button)
    WaitUntilGone("MainHallPanel")
    WaitFor("MainHallPanel", 30)
    assert(not wasSentAway)
end
