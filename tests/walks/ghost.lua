-- after known_player
-- with --auto
-- Races against the ghost of a track, sees both times, and comes back to where he chose it.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("MainHallPanel", 30)
Press("MainHallPanel/Btn_Race")
Press("RaceSelectionPanel/Btn_Online")
Press("RaceRoomPanel/Ways/Btn_Ghost")
Press("SelectMapPanel/Race/Btn_OK")
WaitFor("GhostTrainResultPanel/SuccessPanel", 300)
Wait(0.5)
for _, whose in ipairs { "My", "Ghost" } do
    assert(Read(("GhostTrainResultPanel/SuccessPanel/Img_%sScore/Txt_%sScore"):format(whose, whose)):find("01:%d%d:%d%d"))
end
Press("GhostTrainResultPanel/SuccessPanel/Btn_Return")
WaitFor("RaceRoomPanel/Ways/Btn_Ghost", 30)
