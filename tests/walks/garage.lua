-- after known_player
-- account s/"day": 1/"day": 7/
-- The seventh day of the sign-in brings a car. The player looks at it, drives it and comes back to the hall.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("PushWindowPanel", 30)
Press("PushWindowPanel/Window/Btn_Close")
Press("SignRewardPanel/Window/Btn_Sign")
Press("TipsOnGetItemsPanel/ButtonOK")
Press("GainCarPanel/Btn_Next")
local gained = "极光"

WaitFor("MainHallPanel")
assert(Read("MainHallPanel/Car/Line/CarName") == "雨燕")
Press("MainHallPanel/Btn_Garage")
assert(Read("GaragePanel/Btn_Drive/Text") == "驾驶中")
Press("GaragePanel/Btn_Next")
assert(Read("GaragePanel/Car/Line/CarName") == gained)
Press("GaragePanel/Btn_View")
Drag("ViewCarPanel", 80, 20)
Press("ViewCarPanel/Btn_Light")
Press("MainTopPanel/Img_HeadLine/Btn_Back1")

Press("GaragePanel/Btn_List")
Press("SelectCarPanel/List/Cars/Car1")
Press("SelectCarPanel/List/Cars/Car2")
assert(Read("SelectCarPanel/Car/Line/CarName") == gained)
Press("SelectCarPanel/List/Btn_OK")
WaitFor("GaragePanel")
Press("MainTopPanel/Img_HeadLine/Btn_Back1")
WaitFor("MainHallPanel")
assert(Read("MainHallPanel/Car/Line/CarName") == gained)
