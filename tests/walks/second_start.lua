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
Press("PanelLogin/PanelHasNotLoggedIn/ButtonOpenRegister")
Type("PanelLogin/PanelRegist/InputBoxAccount/InputFieldAccount", "grace")
Type("PanelLogin/PanelRegist/InputBoxPassword/InputFieldPassword", "密码12")
Press("PanelLogin/PanelRegist/ButtonRegist")
WaitFor("MessageTipsPanel")  -- such a password would protect little
Type("PanelLogin/PanelRegist/InputBoxPassword/InputFieldPassword", "secret1")
Press("PanelLogin/PanelRegist/ButtonRegist")
WaitFor("CreatePlayerPanel", 20)
Press("CreatePlayerPanel/Window/Btn_Dice")
Press("CreatePlayerPanel/Window/Btn_Create")
WaitFor("MainHallPanel", 30)
assert(Read("MainTopPanel/Btn_Player/Name") ~= "Ada")
