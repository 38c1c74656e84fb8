-- A newcomer plays as a guest.
WaitFor("PanelLogin/PanelHasNotLoggedIn")
Press("PanelLogin/PanelHasNotLoggedIn/ButtonGuestLogin")
WaitFor("CreatePlayerPanel", 20)
Press("CreatePlayerPanel/Window/Riders/Rider2")
Type("CreatePlayerPanel/Window/InputFieldPlayerName", "Ada")
Press("CreatePlayerPanel/Window/Btn_Create")
WaitFor("MainHallPanel", 30)
