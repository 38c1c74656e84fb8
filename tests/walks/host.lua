-- beside guest
-- after known_player
-- Opens a room with a password, hands it over and gets it back, sends the guest away, and starts the race when he has returned.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("MainHallPanel", 30)
Press("MainHallPanel/Btn_Race")
Press("RaceSelectionPanel/Btn_Online")
Press("RaceRoomPanel/Ways/Btn_Create")
Type("SelectMapPanel/Race/Key/Field", "海湾42")
Press("SelectMapPanel/Race/Btn_OK")

WaitFor("RoomPlayerPanel/Places/Place1/Owner")
Press("RoomPlayerPanel/Places/Place2", 300)
assert(Read("RoomPlayerPanel/Places/Place2/Name") == "Grace")
Press("RoomPlayerPanel/Race/Btn_Owner")
Press("RoomPlayerPanel/Places/Place2")
WaitFor("RoomPlayerPanel/Places/Place2/Owner", 100)
WaitFor("RoomPlayerPanel/Places/Place1/Owner", 300)

Press("RoomPlayerPanel/Places/Place2/Btn_Kick")
WaitFor("RoomPlayerPanel/Places/Place2/Free", 100)
Press("RoomPlayerPanel/Race/Btn_Map")
Press("SelectMapPanel/Maps/List/Viewport/Content/Map2")
Press("SelectMapPanel/Race/Btn_OK")
WaitFor("RoomPlayerPanel/Places/Place2/Ready", 300)
Press("RoomPlayerPanel/Race/Btn_Start")
WaitFor("InteractiveHintPanel", 100)
