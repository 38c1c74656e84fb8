-- after known_player
-- A player wants the fast car and asks how to get it. Each open way leads where it says, and back to the car.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("MainHallPanel", 30)
Press("MainHallPanel/Btn_Garage")
Press("GaragePanel/Btn_Next")
local ways = "AccessChannels/Window/Ways/Way"
local function Ask()
    Press("GaragePanel/Btn_Drive")
    WaitFor(ways .. 3)
end

Ask()
WaitFor(ways .. "1/Lock")  -- a box of the last chapter
Press(ways .. 2)
WaitFor("DealerPanel")
assert(Read("DealerPanel/Shelves/Goods/Viewport/Content/Goods3/Name") == Say("极光"))
Press("MainTopPanel/Img_HeadLine/Btn_Back1")
WaitFor("GaragePanel")
assert(Read("GaragePanel/Car/Line/CarName") == Say("极光"))

Ask()
Press(ways .. 3)
WaitFor("SignRewardPanel")
WaitUntilGone("AccessChannels")
Press("SignRewardPanel/Window/Btn_Close")
Press("MainTopPanel/Img_HeadLine/Btn_Back1")
WaitFor("MainHallPanel")

-- Two fingers open two panels at once.
Menu.Open("RolePanel")
Menu.Open("InformationMainPanel")
Wait(1)
assert(Walk.IsShown("RolePanel") ~= Walk.IsShown("InformationMainPanel"))
