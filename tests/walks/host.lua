-- beside guest
-- after known_player
-- in real time
-- with --auto --laps 1
-- Opens a room with a password, hands it over and gets it back, sends the guest away, and starts the race when he has returned.
-- Both see the same result, and meet in the room again: also who has left a race of another kind before.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("MainHallPanel", 30)
Press("MainHallPanel/Btn_Race")
Press("RaceSelectionPanel/Btn_Single")
Press("SelectMapPanel/Race/Btn_OK")
Press("SingleRace/PanelSetting/ButtonSetting", 60)
Press("SettingPanel/Panel/GameBG/LeaveGame")
Press("MainHallPanel/Btn_Race", 60)
Press("RaceSelectionPanel/Btn_Online")
Press("RaceRoomPanel/Ways/Btn_Create")
Type("SelectMapPanel/Race/Key/Field", "海湾42")
Press("SelectMapPanel/Race/Btn_OK")

WaitFor("RoomPlayerPanel/Places/Place1/Owner")
WaitFor("RoomPlayerPanel/Places/Place2/Name", 60)
while Read("RoomPlayerPanel/Places/Place2/Name") ~= "Grace" do Wait(0.1) end
Press("RoomPlayerPanel/Race/Btn_Owner")
Press("RoomPlayerPanel/Places/Place2")
WaitFor("RoomPlayerPanel/Places/Place2/Owner", 30)
Press("RoomPlayerPanel/Race/Btn_Start")  -- ready: the other one waits for it before he hands the room back
WaitFor("RoomPlayerPanel/Places/Place1/Owner", 60)

Press("RoomPlayerPanel/Places/Place2/Btn_Kick")
WaitFor("RoomPlayerPanel/Places/Place2/Free", 30)
Press("RoomPlayerPanel/Race/Btn_Map")
Press("SelectMapPanel/Maps/List/Viewport/Content/Map2")
Press("SelectMapPanel/Race/Btn_OK")
WaitFor("RoomPlayerPanel/Places/Place2/Ready", 60)
Press("RoomPlayerPanel/Race/Btn_Start")
TellResult(120)
Press("PVPResultPanel/StatDetailPanel/Return", 20)
WaitFor("RoomPlayerPanel/Places/Place2/Name", 30)
