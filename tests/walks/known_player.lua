-- Somebody with a name and a car, for walks that begin in the hall.
WaitFor("PanelLogin/PanelHasNotLoggedIn")
Press("PanelLogin/PanelHasNotLoggedIn/ButtonGuestLogin")
WaitFor("CreatePlayerPanel", 20)
Press("CreatePlayerPanel/Window/Riders/Rider2")
Type("CreatePlayerPanel/Window/InputFieldPlayerName", "Ada")
Press("CreatePlayerPanel/Window/Btn_Create")
WaitFor("MainHallPanel", 30)
