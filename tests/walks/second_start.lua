-- after known_player
-- The game knows its player again; a second account starts from the beginning and sees nothing of the first.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("MainHallPanel", 30)
assert(Read("MainTopPanel/Btn_Player/Name") == "Ada")

Press("MainTopPanel/Btn_Setting")
Press("SettingPanel/Panel/Tabs/Tab4")
Press("SettingPanel/Panel/OtherBG/Btn_BackToLogin")
WaitFor("PanelLogin/PanelHasNotLoggedIn", 20)

-- By keyboard alone. Nobody knows her yet, and the back key leaves the window at once.
local function EnterAccount(button, window, password)
    Press("PanelLogin/PanelHasNotLoggedIn/" .. button)
    WaitFor(window)
    Walk.TypeText(window .. "/InputBoxAccount/InputFieldAccount", "grace")
    PressKey(Key.Tab)
    Walk.TypeText(window .. "/InputBoxPassword/InputFieldPassword", password)
    PressKey(Key.Enter)
    WaitFor("MessageTipsPanel")
end
EnterAccount("ButtonOpenLogin", "PanelLogin/PanelLogin", "secret1")
PressKey(Key.Back)
WaitUntilGone("PanelLogin/PanelLogin")
WaitUntilGone("MessageTipsPanel")

-- Who is refused types on where the caret stood.
EnterAccount("ButtonOpenRegister", "PanelLogin/PanelRegist", "密码12")  -- would protect little
Walk.TypeText("PanelLogin/PanelRegist/InputBoxPassword/InputFieldPassword", "secret1")
PressKey(Key.Enter)
WaitFor("CreatePlayerPanel", 20)
PressKey(Key.Enter)
WaitFor("MessageTipsPanel")
Walk.TypeText("CreatePlayerPanel/Window/InputFieldPlayerName", "Grace")
PressKey(Key.Enter)
WaitFor("MainHallPanel", 30)
assert(Read("MainTopPanel/Btn_Player/Name") == "Grace")
