-- after known_player
-- account s/"money": [0-9]*/"money": 8000/
-- A player spends his money: on a car, on a box, and at the bank. What he can't pay he doesn't get.
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
WaitFor("PushWindowPanel", 30)
Press("PushWindowPanel/Window/Btn_Close")
Press("SignRewardPanel/Window/Btn_Close")

local function Money() return Read("MainTopPanel/Money/Text") end
local function TakeGain()
    WaitFor("AwardPanel")
    Press("AwardPanel/ButtonOK")
    WaitUntilGone("AwardPanel")
end

Press("MainHallPanel/Btn_Shop")
Press("DealerPanel/Shelves/Tabs/Shelf2")
local cars = "DealerPanel/Shelves/Goods/Viewport/Content/"
Press(cars .. "Goods1")
Press("DealerPanel/BuyWindow/Window/Btn_Buy")
TakeGain()
Press("GainCarPanel/Btn_Next")
assert(Money() == "2000")
WaitFor(cars .. "Goods1/Locked")
assert(GarageSystem.instance:JudgeIsHaveByCarType(10003))

Press(cars .. "Goods2")
WaitFor("DealerPanel/BuyWindow/Window/Missing")
Press("DealerPanel/BuyWindow/Window/Btn_Buy")
WaitFor("MessageTipsPanel")
WaitUntilGone("MessageTipsPanel")
assert(Money() == "2000")
Press("DealerPanel/BuyWindow/Window/Btn_Close")

Press("DealerPanel/ShopTabs/Tab_Pier")
Press("PierPanel/Poster/Btn_One")
TakeGain()
assert(Money() == "1850")
WaitFor("PierPanel/Shelves/Records/List/Viewport/Content/Record1")

Press("PierPanel/ShopTabs/Tab_Bank")
Press("BankPanel/Shelves/Tabs/Shelf3")
Press("BankPanel/Shelves/Row/Goods1")
Press("BankPanel/BuyWindow/Window/Btn_Buy")
TakeGain()
assert(Money() == "2850")
WaitFor("BankPanel/Shelves/Row/Goods1/Locked")

Press("MainTopPanel/Img_HeadLine/Btn_Back1")
WaitFor("MainHallPanel")
