-- with --auto
-- after known_player
-- A player tries on another spoiler and leaves: nothing is kept. Then he earns a colour, saves a whole look and races in it.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("PushWindowPanel", 30)
Press("PushWindowPanel/Window/Btn_Close")
Press("SignRewardPanel/Window/Btn_Close")
Press("MainHallPanel/Btn_Garage")

local shop, colours = "CoatingPartPanel/Parts/", "ColourPartPanel/ColorSildeArea/"
local function Choose(tab, choice)
    Press(shop .. "Tabs/Tab" .. tab)
    Press(shop .. "Choices/Choice" .. choice)
end
Press("GaragePanel/Btn_Paint")
Choose(5, 2)
Press("MainTopPanel/Img_HeadLine/Btn_Back1")
Press("GaragePanel/Btn_Paint")
Press(shop .. "Tabs/Tab5")
WaitFor(shop .. "Choices/Choice1/Chosen")

local money = tonumber(Read("MainTopPanel/Money/Text"))
Choose(1, 2)
Press(colours .. "Colours/Choice2")
assert(Read(colours .. "Btn_OK/Text") == Say("解锁"))
Press(colours .. "Btn_OK")
WaitUntilGone(colours .. "Colours/Choice2/Lock")
assert(tonumber(Read("MainTopPanel/Money/Text")) == money - 300)
Press(colours .. "Btn_OK")
for tab = 3, 6 do Choose(tab, 2) end
Press(shop .. "Btn_Save")
WaitFor("MessageTipsPanel")
WaitUntilGone("MessageTipsPanel")
while not ShotPhoto.GetTexture(10001) do coroutine.yield() end

Press("MainTopPanel/Img_HeadLine/Btn_Back1")
Press("MainTopPanel/Img_HeadLine/Btn_Back1")
Press("MainHallPanel/Btn_Race")
Press("RaceSelectionPanel/Btn_Single")
Press("SelectMapPanel/Race/Btn_OK")
WaitFor("SingleRace", 60)
local look = SceneObject.Find("10001_Local"):GetComponent(BaseCar):GetCarShowSystem()
for _, part in ipairs({ 2, 5, 7 }) do assert(look:CurOutlookData(part) == 1) end
