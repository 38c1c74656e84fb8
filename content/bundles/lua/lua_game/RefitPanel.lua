-- Parts of the car on show: what is fitted in each place and what would fit there, raising a part's level, sets kept for later,
-- and what all of it does to the car.
local RefitPanel = {}

local page = "Parts"
local slot                -- from 0
local chosen              -- the entry that the player looks at
local food = {}           -- pieces to feed, by the item's number
local isShown, isStale = false, false
local ShowFigures, ShowSlots, ShowParts, ShowFood, ShowFacts  -- made anew with each view
local orders = { "figure_speed", "figure_acceleration", "figure_nitro", "figure_handling" }  -- as `sortType` counts them
local partsShelf = 3                                          -- the dealer's, where more of them can be had

local function Find(path) return UIManager.FindChild(RefitPanel.view, path) end
local function Refit() return GameManager.Instance:GetCarRefitModule() end
local function Car() return Refit().currentCarInfo end
local function IsOwned() return Car().idCar ~= "" end
local function Gains(part) return { part.speedAdd, part.accAdd, part.steerAdd, part.jetAdd } end
local function IsFitted(part) return part.isUsed and part.carId == Car().idCar end

local function Difference(new, old)
    local changes = new and Gains(new) or { 0, 0, 0, 0 }
    for i, gain in ipairs(old and Gains(old) or {}) do changes[i] = changes[i] - gain end
    return changes
end

-- --- parts ---------------------------------------------------------------------------------------------------------

-- What belongs in a place, for those that are empty.
local function IconOfSlot(place)
    for id, row in each(ExcelData.Instance.carRefitPropDataDic) do
        local item = row.place == place + 1 and ExcelData.Instance.propItemDataDic[id]
        if item then return item.icon end
    end
    return "item_4001"
end

local function FillSlot(cell, place)
    local state, part = Refit():GetPartState(place), Refit():GetPropInfoByPart(place)
    local icon = UIManager.FindChild(cell, "Icon")
    UIManager.SetUIImage(icon, "ui/items", part and part.propItemInfo.itemData.icon or IconOfSlot(place))
    icon:GetComponent(RawImage).color = part and "#ffffff" or "#9db2da50"
    UIManager.SetChildUIText(cell, "Name", Menu.Text("refit_slot_" .. place + 1))
    UIManager.SetChildUIText(cell, "Level", part and tostring(part.propItemInfo.lv) or "")
    UIManager.FindChild(cell, "Lock"):SetActive(state > 0)
    UIManager.FindChild(cell, "Chosen"):SetActive(place == slot)
end

local function FillPart(cell, part)
    local item, gains = part.propItemInfo, ""
    for i, name in ipairs({ "speed", "acceleration", "handling", "nitro" }) do
        local gain = Gains(part)[i]
        if gain ~= 0 then gains = gains .. Menu.Text("figure_" .. name) .. string.format(" %+.0f  ", gain) end
    end
    Menu.ShowItem(UIManager.FindChild(cell, "Item"), item.itemData, tostring(item.lv))
    UIManager.SetChildUIText(cell, "Name", item.itemData.name)
    UIManager.SetChildUIText(cell, "Note", gains)
    local other = part.isUsed and GarageSystem.GetCarProp(part.carId)
    UIManager.SetChildUIText(cell, "Where", IsFitted(part) and Menu.Text("refit_fitted") or
        other and CarTitle.Row(other.carType).carName or "")
    UIManager.FindChild(cell, "Chosen"):SetActive(chosen ~= nil and page == "Parts" and chosen.propItemInfo.pdbid == item.pdbid)
end

-- The fitted one first, then what could take its place; and whether other cars have some of it.
local function PartsOfSlot()
    local parts, refit, haveOthers = {}, Refit(), false
    if not slot or refit:GetPartState(slot) > 0 then return parts, haveOthers end
    parts[1] = refit:GetPropInfoByPart(slot)
    local i = 0
    while refit:GetPropInforByIndex(slot, i) do
        local part = refit:GetPropInforByIndex(slot, i)
        if refit.IsShowUsedItems or not part.isUsed then parts[#parts + 1] = part end
        haveOthers = haveOthers or part.isUsed
        i = i + 1
    end
    return parts, haveOthers
end

local function ExplainNothing(state)
    if not IsOwned() then return Menu.Text("refit_no_car") end
    if not slot then return Menu.Text("refit_no_slots") end
    if state > 0 then return string.format(Menu.Text("refit_locked"), state) end
    return Menu.Text("refit_none")
end

local function ShowPartsPage()
    local parts, haveOthers = PartsOfSlot()
    ShowParts(parts)
    Find("Parts/Others"):SetActive(haveOthers)
    Find("Parts/Nothing"):SetActive(#parts == 0)
    local state = slot and Refit():GetPartState(slot) or -1
    UIManager.SetUIText(Find("Parts/Nothing/Text"), ExplainNothing(state))
    Find("Parts/Nothing/Btn_Go"):SetActive(IsOwned() and state == 0)
    Find("Parts/Btn_Upgrade"):GetComponent(Button).interactable = chosen ~= nil
    Find("Parts/Btn_Fit"):GetComponent(Button).interactable = chosen ~= nil and IsOwned()
    UIManager.SetUIText(Find("Parts/Btn_Fit/Text"), Menu.Text(chosen and IsFitted(chosen) and "refit_take_off" or "refit_fit"))
end

local function Fit()
    Menu.Request("RequestFitPart", Car().carType, slot, IsFitted(chosen) and 0 or chosen.propItemInfo.pdbid)
end

-- --- levels --------------------------------------------------------------------------------------------------------

local function ExperienceOfFood()
    local sum = 0
    for number, count in pairs(food) do
        sum = sum + count * GameManager.Instance:GetPropStorageModule():GetItemInfo(number).exp
    end
    return sum
end

-- What a part has by now of the way to its next level.
local function Progress(experience)
    local level = CarRefitModule.GetPropLv(experience)
    local rows = ExcelData.Instance.refitPropUpgradeDataDic
    local from, to = level > 1 and rows[level].exp or 0, rows[level + 1] and rows[level + 1].exp
    return level, experience - from, to and to - from
end

-- Piles with how many pieces they have. A part that was never fed itself has no experience to give.
local function Piles()
    local refit, piles, known = Refit(), {}, {}
    refit:ResetRefitUpgradeMatList(chosen.propItemInfo.pdbid, Find("Upgrade/Materials"):GetComponent(Toggle).isOn,
        Find("Upgrade/Others"):GetComponent(Toggle).isOn)
    for _, piece in each(refit.refitUpgradeMatList) do
        local item = piece.propItemInfo
        if item.exp > 0 then
            if not known[item.pdbid] then
                known[item.pdbid] = { item = item, count = 0 }
                piles[#piles + 1] = known[item.pdbid]
            end
            known[item.pdbid].count = known[item.pdbid].count + 1
        end
    end
    return piles
end

local function FillFood(cell, pile)
    local taken = food[pile.item.pdbid] or 0
    Menu.ShowItem(cell, pile.item.itemData, taken > 0 and taken .. "/" .. pile.count or tostring(pile.count))
    UIManager.FindChild(cell, "Chosen"):SetActive(taken > 0)
end

local function ShowUpgradePage()
    for _, name in ipairs({ "Part", "Level", "Experience", "Figure" }) do Find("Upgrade/" .. name):SetActive(chosen ~= nil) end
    local isBest = chosen ~= nil and chosen.propItemInfo.lv >= CarRefitModule.MaxRefitLv
    for _, name in ipairs({ "Materials", "Others", "List", "Btn_Fill", "Btn_Feed" }) do
        Find("Upgrade/" .. name):SetActive(chosen ~= nil and not isBest)
    end
    local piles = chosen and not isBest and Piles() or {}
    Find("Upgrade/Nothing"):SetActive(#piles == 0)
    Find("Upgrade/Nothing/Btn_Go"):SetActive(not isBest)
    UIManager.SetUIText(Find("Upgrade/Nothing/Text"),
        Menu.Text(isBest and "refit_best" or chosen and "refit_no_food" or "refit_choose"))
    if not chosen then return end

    local item = chosen.propItemInfo
    local level, reached, needed = Progress(item.exp + ExperienceOfFood())
    FillPart(Find("Upgrade/Part"), Refit():CalcOneUpgradeCopyRefitData(chosen, level))
    UIManager.SetUIText(Find("Upgrade/Level"), level > item.lv and "Lv" .. item.lv .. " > " .. level or "Lv" .. item.lv)
    Find("Upgrade/Experience"):GetComponent(Slider).value = needed and reached / needed or 1
    UIManager.SetUIText(Find("Upgrade/Figure"), needed and reached .. "/" .. needed or "MAX")
    ShowFood(piles)
    Find("Upgrade/Btn_Feed"):GetComponent(Button).interactable = next(food) ~= nil
end

-- One more piece; after the last one, none.
local function AddFood(pile)
    local number = pile.item.pdbid
    local taken = food[number] or 0
    food[number] = taken < pile.count and taken + 1 or nil
end

-- Until the part reaches its next level: first from materials, then from the parts that are worth least.
local function FillUp()
    local item, piles = chosen.propItemInfo, Piles()
    table.sort(piles, function(a, b)
        local isPart = a.item.refitData ~= nil
        if isPart ~= (b.item.refitData ~= nil) then return not isPart end
        return a.item.exp < b.item.exp
    end)
    food = {}
    for _, pile in ipairs(piles) do
        for count = 1, pile.count do
            if CarRefitModule.GetPropLv(item.exp + ExperienceOfFood()) > item.lv then return end
            food[pile.item.pdbid] = count
        end
    end
end

local function Feed()
    local pieces = {}
    for number, count in pairs(food) do
        for _ = 1, count do pieces[#pieces + 1] = string.format("%.0f", number) end
    end
    Menu.Request("RequestUpgradePart", chosen.propItemInfo.pdbid, table.concat(pieces, ";"))
end

-- --- sets ----------------------------------------------------------------------------------------------------------

local showSetParts

local function ShowSetsPage()
    for set = 1, 3 do
        local view, parts, score = Find("Sets/Set" .. set), {}, 0
        local kept = Refit().preInstallItemDatas[set - 1]
        for place = 0, kept.Count - 1 do
            local part = kept[place]
            if part then parts[#parts + 1], score = part, score + part.performanceAdd end
        end
        showSetParts[set](parts)
        UIManager.SetChildUIText(view, "Name", string.format(Menu.Text("refit_set"), set))
        UIManager.SetChildUIText(view, "Gain", #parts > 0 and string.format("%+.0f", score) or "")
        UIManager.FindChild(view, "Empty"):SetActive(#parts == 0)
        UIManager.FindChild(view, "Btn_Fit"):GetComponent(Button).interactable = #parts > 0
        UIManager.FindChild(view, "Btn_Keep"):GetComponent(Button).interactable = IsOwned()
    end
end

-- The server tells what is kept: "set#place#part;...".
function RefitPanel.OnSets(carType, sets)
    if carType ~= Car().carType then return end
    local kept = {}
    for set, place, part in string.gmatch(sets, "(%d+)#(%d+)#(%d+)") do kept[set .. "#" .. place] = tonumber(part) end
    for set = 0, CarRefitModule.SizeOfPreInstall - 1 do
        for place = 0, CarRefitModule.SizeOfPart - 1 do
            Refit():SetPreInstallPropEid(set, place, kept[set .. "#" .. place] or 0)
        end
    end
    Refit():Reset()
    RefitPanel.RefreshSoon()
end

-- --- figures -------------------------------------------------------------------------------------------------------

local function FillFact(cell, fact)
    UIManager.SetChildUIText(cell, "Caption", Menu.Text(fact[1]))
    UIManager.SetChildUIText(cell, "Figure", string.format("%.0f", fact[2]))
end

-- The line is a mesh: it stands before a camera of its own, which takes a picture of its lower half. No other camera sees it.
local function ShowCurve(picture, points)
    local line, size = UIManager.FindChild(picture, "Line"), picture.transform.rect
    line:SetActive(true)
    line:GetComponent(UIV2ALine):ResetLine(points)
    local height = size.height * UIManager.instance.canvas.transform.localScale.y
    line.transform.position = Vector3(0, height / 2, height / 2 / math.tan(math.rad(24)))
    UIManager.SetUIImage(picture, UIManager.instance:RenderGameObject(line, "RefitCurve", size.width * 2, size.height * 2))
    line:SetActive(false)
end

local function ShowFiguresPage()
    local car, charts = Car(), Find("Panel/Figures")
    local data = car.secondLvPerformData
    UIManager.FindChild(charts, "Radar/Values"):GetComponent(UIRadar):ResetData(CarFigures.Shares(car))
    ShowCurve(UIManager.FindChild(charts, "Curve/Picture"), data.vToAList)
    UIManager.FindChild(charts, "TopSpeed/Marks"):GetComponent(UISpeedMaxLine):ResetLine(data.speedMax, data.possibleSpeedMax)
    ShowFacts({ { "figure_top", data.speedMax }, { "figure_possible", data.possibleSpeedMax }, { "figure_steer", data.normalSteer },
                { "figure_drift", data.driftSteer } })
end

-- --- the view ------------------------------------------------------------------------------------------------------

local show = { Parts = ShowPartsPage, Upgrade = ShowUpgradePage, Sets = ShowSetsPage, Figures = ShowFiguresPage }

local function ShowCar()
    local car = Car()
    GarageSystem.ResetCarDataRefit(car.carType)
    GarageSystem.ResetCarDataSecondLevelPerform(car.carType)
    CarTitle.Show(Find("Car"), car.carType)

    local changes
    if chosen and page == "Upgrade" and IsFitted(chosen) then
        local level = Progress(chosen.propItemInfo.exp + ExperienceOfFood())
        changes = Difference(Refit():CalcOneUpgradeCopyRefitData(chosen, level), chosen)
    elseif chosen and page == "Parts" and not IsFitted(chosen) then
        changes = Difference(chosen, Refit():GetPropInfoByPart(slot))
    end
    ShowFigures(car, changes)
end

local function Slots()
    local slots = {}
    for place = 0, CarRefitModule.SizeOfPart - 1 do
        if Refit():GetPartState(place) ~= -1 then slots[#slots + 1] = place end
    end
    return slots
end

-- Lists are new after each change, so the chosen part is looked up again.
local function ChooseAgain()
    local number = chosen and chosen.propItemInfo.pdbid
    chosen = nil
    for _, part in ipairs(PartsOfSlot()) do
        if part.propItemInfo.pdbid == number then chosen = part end
    end
    chosen = chosen or PartsOfSlot()[1]
    for eaten in pairs(food) do
        local item = GameManager.Instance:GetPropStorageModule():GetItemInfo(eaten)
        if not item or item.count < food[eaten] then food[eaten] = nil end
    end
end

local function Refresh()
    isStale = false
    if not isShown then return end
    local slots = Slots()
    slot = slot and Refit():GetPartState(slot) ~= -1 and slot or slots[1]
    ChooseAgain()
    ShowCar()
    Find("Panel/Slots"):SetActive(page == "Parts" or page == "Upgrade")
    ShowSlots(slots)
    for name in pairs(show) do Find("Panel/" .. name):SetActive(name == page) end
    show[page]()
end

-- One wish brings many messages.
function RefitPanel.RefreshSoon()
    if not isStale then LuaManager.instance:StartTimer(0, 1, Refresh) end
    isStale = true
end

local function Choose(part)
    chosen, food = part, {}
    Refresh()
end

function RefitPanel.Awake(view)
    RefitPanel.view = view
    page, slot, chosen, food = "Parts", nil, nil, {}
    local behaviour = view:GetComponent(LuaBehaviour)
    ShowFigures = CarFigures.For(view)
    ShowSlots = Menu.List(view, Find("Slots/Viewport/Content"), FillSlot, function(place) slot = place Choose(nil) end)
    ShowParts = Menu.List(view, Find("Parts/List/Viewport/Content"), FillPart, Choose)
    ShowFood = Menu.List(view, Find("Upgrade/List/Viewport/Content"), FillFood, function(pile) AddFood(pile) Refresh() end)
    ShowFacts = Menu.List(view, Find("Facts"), FillFact)
    showSetParts = {}
    for set = 1, 3 do
        local cell = Find("Sets/Set" .. set)
        showSetParts[set] = Menu.List(view, UIManager.FindChild(cell, "Parts"), function(icon, part)
            Menu.ShowItem(icon, part.propItemInfo.itemData, "")
        end)
        behaviour:AddClick(UIManager.FindChild(cell, "Btn_Keep"), function()
            Menu.Request("RequestKeepPartSet", Car().carType, set - 1)
        end)
        behaviour:AddClick(UIManager.FindChild(cell, "Btn_Fit"), function()
            Menu.Request("RequestFitPartSet", Car().carType, set - 1)
        end)
    end
    for name in pairs(show) do
        behaviour:AddValueChanged(Find("Tabs/" .. name), function(_, isOn) if isOn then page = name Refresh() end end)
    end

    local order = Find("Parts/Order"):GetComponent(Dropdown)
    local names = {}
    for i, tag in ipairs(orders) do names[i] = Menu.Text(tag) end
    order.options = names
    behaviour:AddDropdownValueChanged(Find("Parts/Order"), function(_, i) Refit().sortType = i Refit():Reset() Refresh() end)
    behaviour:AddValueChanged(Find("Parts/Others"), function(_, isOn) Refit().IsShowUsedItems = isOn Refresh() end)
    behaviour:AddClick(Find("Parts/Btn_Fit"), Fit)
    behaviour:AddClick(Find("Parts/Btn_Upgrade"), function() UIManager.SetToggleIsOn(Find("Tabs/Upgrade"), true) end)
    behaviour:AddClick(Find("Upgrade/Btn_Fill"), function() FillUp() Refresh() end)
    behaviour:AddClick(Find("Upgrade/Btn_Feed"), Feed)
    for _, name in ipairs({ "Materials", "Others" }) do
        behaviour:AddValueChanged(Find("Upgrade/" .. name), function() food = {} Refresh() end)
    end
    for _, name in ipairs({ "Parts", "Upgrade" }) do
        UIManager.SetUIText(Find(name .. "/Nothing/Btn_Go/Text"), Menu.Text("refit_to_shop"))
        behaviour:AddClick(Find(name .. "/Nothing/Btn_Go"), function() DealerPanel.EnterAssignShelf(partsShelf) end)
    end
end

local messages = { ClientMsgID.MSG_CAR_UPDATECAREQUIP_RES, ClientMsgID.MSG_PROP_UPDATEENTITYPROP_RES,
                   ClientMsgID.MSG_PACKAGE_UPDATEPACKAGEGOODS_RES, ClientMsgID.MSG_CAR_SENDBUILDCARDATA_RES }

function RefitPanel.OnEnable()
    isShown = true
    Refit():InitCarRefitModule()
    CarTitle.Aim(-0.19, 0.06)
    Find("Parts/Others"):GetComponent(Toggle).isOn = Refit().IsShowUsedItems
    Find("Parts/Order"):GetComponent(Dropdown).value = Refit().sortType
    for _, id in ipairs(messages) do LuaManager.RegisterLuaFunc(id, RefitPanel.RefreshSoon) end
    Refresh()
    if IsOwned() then GameManager.Instance:RequestCommonZoneRunLuaScript("RequestPartSets&1=" .. Car().carType) end
end

function RefitPanel.OnDisable()
    isShown = false
    CarTitle.Aim()
    Refit():Destroy()
    for _, id in ipairs(messages) do LuaManager.UnRegisterLuaFunc(id, RefitPanel.RefreshSoon) end
end

function RefitPanel.OnAnswer(call)
    if call == "RequestUpgradePart" then food = {} end
    RefitPanel.RefreshSoon()
end

return RefitPanel
