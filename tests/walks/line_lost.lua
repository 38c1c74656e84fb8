-- Who went back from choosing his rider, and came again, is connected again when the line breaks in the garage.
WaitFor("PanelLogin/PanelHasNotLoggedIn", 20)
Press("PanelLogin/PanelHasNotLoggedIn/ButtonGuestLogin")
WaitFor("CreatePlayerPanel", 20)
Press("CreatePlayerPanel/Window/Btn_Back")
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
WaitFor("CreatePlayerPanel", 20)
Type("CreatePlayerPanel/Window/InputFieldPlayerName", "Ada")
Press("CreatePlayerPanel/Window/Btn_Create")
WaitFor("MainHallPanel", 30)
GameConfig.Instance.debug_network = true
PressKey(Key.Z)  -- breaks all lines
Press("MainHallPanel/Btn_Race")
Press("RaceSelectionPanel/Btn_Online")
Press("RaceRoomPanel/Ways/Btn_Create", 20)
Press("SelectMapPanel/Race/Btn_OK")
WaitFor("RoomPlayerPanel")
