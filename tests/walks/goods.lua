-- after known_player
-- A player opens his first present, tunes his car with it, and gets to know another rider.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("MainHallPanel", 30)

local function Use(name)
    local list = "StoragePanel/Store/List/Viewport/Content/Item"
    local place = 1
    while Read(list .. place .. "/Name") ~= Say(name) do place = place + 1 end
    Press(list .. place)
    Press("StoragePanel/About/Btn_Use")
end

Press("MainHallPanel/Btn_Garage")
Press("GaragePanel/Btn_Items")
WaitFor("StoragePanel")
Use("新手礼包")
WaitFor("AwardPanel")
Press("AwardPanel/ButtonOK")
Use("车手的来信")
Wait(1)
Use("能量饮料")
Press("MainTopPanel/Img_HeadLine/Btn_Back1")

-- a part changes the car's figures, and more so when it grows
Press("GaragePanel/Btn_Refit")
WaitFor("RefitPanel")
local function Speed() return tonumber(Read("RefitPanel/CarFigures/Speed/Figure")) end
local function WaitForMoreThan(speed)
    for _ = 1, 100 do
        if Speed() > speed then return end
        Wait(0.1)
    end
    error("the car's speed is still " .. speed)
end
local before = Speed()
Press("RefitPanel/Panel/Slots/Viewport/Content/Slot3")
Press("RefitPanel/Panel/Parts/Btn_Fit")
WaitForMoreThan(before)
before = Speed()
Press("RefitPanel/Panel/Parts/Btn_Upgrade")
Press("RefitPanel/Panel/Upgrade/Btn_Fill")
Press("RefitPanel/Panel/Upgrade/Btn_Feed")
WaitForMoreThan(before)
Press("RefitPanel/Panel/Tabs/Sets")
Press("RefitPanel/Panel/Sets/Set2/Btn_Keep")
WaitFor("RefitPanel/Panel/Sets/Set2/Parts/Part1")
Press("RefitPanel/Panel/Tabs/Parts")
Press("RefitPanel/Panel/Slots/Viewport/Content/Slot5")  -- opens later
WaitFor("RefitPanel/Panel/Parts/Nothing")
Press("MainTopPanel/Img_HeadLine/Btn_Back1")
Press("MainTopPanel/Img_HeadLine/Btn_Back1")

-- the rider who came with the letter drives from now on, in new clothes
Press("MainHallPanel/Btn_Role")
Press("RolePanel/Riders/Viewport/Content/Rider1")
Press("RolePanel/Panel/Info/Btn_Use")
WaitFor("RolePanel/Riders/Viewport/Content/Rider1/InUse")
Press("RolePanel/Panel/Tabs/Stories")
Press("RolePanel/Panel/Stories/List/Story1")
assert(Read("RolePanel/Panel/Stories/Page/Viewport/Content/Text"):find(Say("凌夏")))
Press("RolePanel/Panel/Tabs/Info")
Press("RolePanel/Panel/Info/Btn_Gift")
Use("新衣服")
Wait(1)
Press("MainTopPanel/Img_HeadLine/Btn_Back1")
Press("RolePanel/Panel/Tabs/Skins")
Press("RolePanel/Panel/Skins/List/Skin2")
Press("RolePanel/Panel/Skins/Btn_Wear")
WaitFor("RolePanel/Panel/Skins/List/Skin2/Badge")
