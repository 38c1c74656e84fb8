-- beside rival
-- after known_player
-- in real time
-- The server finds an opponent for each of two players who know nothing of each other. Both come to the same race; leaving it
-- leads back to where the match began.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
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
Press("SingleRace/PanelSetting/ButtonSetting")
Press("SettingPanel/Panel/GameBG/LeaveGame")
WaitFor("RaceRoomPanel", 30)
Wait(1)
