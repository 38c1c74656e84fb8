-- after garage
-- in real time
-- Whoever takes another car in a room races with that one.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("PushWindowPanel", 30)
Press("PushWindowPanel/Window/Btn_Close")
Press("MainHallPanel/Btn_Race")
Press("RaceSelectionPanel/Btn_Online")
Press("RaceRoomPanel/Ways/Btn_Create")
Press("SelectMapPanel/Race/Btn_OK")
WaitFor("RoomPlayerPanel/Places/Place1/Owner")
assert(string.find(Read("RoomPlayerPanel/Places/Place1/CarName"), Say("极光")))
Press("RoomPlayerPanel/Race/Btn_Car")
Press("SelectCarPanel/List/Cars/Car2")
Press("SelectCarPanel/List/Btn_OK")
WaitFor("RoomPlayerPanel/Places/Place1/Owner", 30)
while not string.find(Read("RoomPlayerPanel/Places/Place1/CarName"), Say("雨燕")) do Wait(0.1) end
Press("RoomPlayerPanel/Race/Btn_Start")
WaitFor("SingleRace", 60)
