-- beside rival
-- after known_player
-- The server finds an opponent for each of two players who know nothing of each other.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("MainHallPanel", 30)
Press("MainHallPanel/Btn_Race")
Press("RaceSelectionPanel/Btn_Online")
while not Walk.IsShown("MatchPanel/Window/Found/Members/Member2") do  -- until both search at the same time
    if Walk.IsShown("MatchPanel") then Press("MatchPanel/Window/Btn_Cancel") end
    Press("RaceRoomPanel/Ways/Btn_Match")
    WaitFor("MatchPanel/Window/Found", 300)
end
Press("MatchPanel/Window/Btn_OK")
WaitUntilGone("MatchPanel/Window/Btn_Cancel", 300)
