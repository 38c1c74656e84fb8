-- after first_start
-- Who has driven the newbie race and seen the menus is led nowhere again.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("MainHallPanel", 30)
Wait(2)
assert(not Walk.IsShown("UIGuidePanel"))
Press("MainHallPanel/Btn_Garage")
