-- in real time
-- Lets the server find an opponent.
WaitFor("PanelLogin/PanelHasNotLoggedIn")
Press("PanelLogin/PanelHasNotLoggedIn/ButtonGuestLogin")
WaitFor("CreatePlayerPanel", 20)
Type("CreatePlayerPanel/Window/InputFieldPlayerName", "Grace")
Press("CreatePlayerPanel/Window/Btn_Create")
WaitFor("MainHallPanel", 30)
Press("MainHallPanel/Btn_Race")
Press("RaceSelectionPanel/Btn_Online")
while not Walk.IsShown("MatchPanel/Window/Found/Members/Member2") do  -- until both search at the same time
    if Walk.IsShown("MatchPanel") then Press("MatchPanel/Window/Btn_Cancel") end
    Press("RaceRoomPanel/Ways/Btn_Match")
    WaitFor("MatchPanel/Window/Found", 20)
end
Press("MatchPanel/Window/Btn_OK")

WaitFor("SingleRace", 60)
Tell("1  " .. LoadingSceneMode.curLoadScene)
Wait(5)
