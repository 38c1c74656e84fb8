-- in real time
-- with --auto --laps 1
-- Joins the host's room; when he is sent away, he comes again.
WaitFor("PanelLogin/PanelHasNotLoggedIn")
Press("PanelLogin/PanelHasNotLoggedIn/ButtonGuestLogin")
WaitFor("CreatePlayerPanel", 20)
Type("CreatePlayerPanel/Window/InputFieldPlayerName", "Grace")
Press("CreatePlayerPanel/Window/Btn_Create")
WaitFor("MainHallPanel", 30)
Press("MainHallPanel/Btn_Race")
Press("RaceSelectionPanel/Btn_Online")

local function Join()
    Press("RaceRoomPanel/Rooms/List/Viewport/Content/Room1", 60)
    Type("RaceRoomPanel/Rooms/Key/Field", "海湾42")
    Press("RaceRoomPanel/Rooms/Key/Btn_Enter")
    WaitFor("RoomPlayerPanel")
end
Join()
WaitFor("RoomPlayerPanel/Places/Place2/Owner", 60)
Press("RoomPlayerPanel/Race/Btn_Owner")
Press("RoomPlayerPanel/Places/Place1")
WaitUntilGone("RoomPlayerPanel", 60)
Join()
Press("RoomPlayerPanel/Race/Btn_Start")
WaitFor("RoomPlayerPanel/Places/Place2/Ready")
TellResult(120)
Press("PVPResultPanel/StatDetailPanel/Return", 20)
WaitFor("RoomPlayerPanel/Places/Place2/Name", 30)
