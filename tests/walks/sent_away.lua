-- after known_player
-- Who is sent away, as when he logs in elsewhere, can log in again at once: on his way into the garage, while the server still
-- hands him what he has bought, from an online race, and while one still loads.
local message  -- any; it will say something else
for _, id in ipairs { "MSG_PROP_CREATEPERSON_RES", "MSG_C2G_PING_RES" } do
    NetMsgService.instance:RegisterHandler(ClientMsgID[id], function(heard) message = message or heard end)
end
local function SendAway()
    while not message do coroutine.yield() end
    message.Type, message.Data = ClientMsgID.MSG_C2G_SENDKICKOUT_RES, ""
    NetMsgService.instance:OnReceiveMsg(message)
    WaitFor("PanelLogin/PanelHasNotLoggedIn")
    Wait(1)
    Press("PanelLogin/PanelHasNotLoggedIn/ButtonGuestLogin")
end
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
SendAway()
WaitFor("MainHallPanel", 30)
Press("MainHallPanel/Btn_Shop")
Press("DealerPanel/ShopTabs/Tab_Pier")
Press("PierPanel/Poster/Btn_One")
Menu.Answered("RequestPierDraw", "1#1")
SendAway()
for _, view in ipairs { "SingleRace", "Loading" } do
    WaitFor("MainHallPanel", 30)
    Press("MainHallPanel/Btn_Race")
    Press("RaceSelectionPanel/Btn_Online")
    Press("RaceRoomPanel/Ways/Btn_Create", 20)
    Press("SelectMapPanel/Race/Btn_OK")
    Press("RoomPlayerPanel/Race/Btn_Start", 20)
    WaitFor(view, 60)
    SendAway()
end
WaitFor("MainHallPanel", 30)
