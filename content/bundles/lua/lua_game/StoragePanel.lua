-- What the player owns, by type; what each thing is good for, and the views that it leads to.
local StoragePanel = {}

local everything       -- key of the list of all items
local kind, order, chosen
local isShown, isStale = false, false
local clock
local ShowTabs, ShowItems, ShowLinks
local orders = { Prop_Sort_Type.QUALITY_DES, Prop_Sort_Type.PROP_TYPE, Prop_Sort_Type.GAIN_TIME }
local orderNames = { "storage_by_quality", "storage_by_type", "storage_by_time" }

local function Find(path) return UIManager.FindChild(StoragePanel.view, path) end
local function Storage() return GameManager.Instance:GetPropStorageModule() end

local function ShowPicture(view, item)
    Menu.ShowItem(view, item.itemData, item.refitData and "Lv" .. item.lv or tostring(item.count))
end

local function FillItem(cell, item)
    ShowPicture(UIManager.FindChild(cell, "Item"), item)
    UIManager.SetChildUIText(cell, "Name", item.itemData.name)
    UIManager.FindChild(cell, "Chosen"):SetActive(chosen ~= nil and item.pdbid == chosen.pdbid)
end

-- Runs every second.
local function ShowTimeLeft()
    local isLimited = chosen ~= nil and chosen.endTime > 0
    Find("About/Time"):SetActive(isLimited)
    if not isLimited then return end
    local left = chosen.endTime - NetMsgService.GetServerTime()
    local text = left > 0 and string.format("%d:%02d:%02d", left / 3600, left / 60 % 60, left % 60) or Menu.Text("storage_over")
    UIManager.SetUIText(Find("About/Time/Text"), text)
    Find("About/Btn_Use"):GetComponent(Button).interactable = left > 0
end

-- Only to views that are there.
local function Links(item)
    local links = {}
    if item.hrefInfo then
        for _, link in each(item.hrefInfo) do if Menu.Exists(link.fncName) then links[#links + 1] = link.fncName end end
    end
    return links
end

-- " · car" for a part: each kind of cars has its own.
local function CarOf(part)
    for _, row in each(ExcelData.Instance.carDataDic) do
        if part and row.carType == part.type then return " · " .. row.carName end
    end
    return ""
end

local function ShowAbout()
    Find("About"):SetActive(chosen ~= nil)
    if not chosen then return end
    local row = chosen.itemData
    UIManager.SetUIText(Find("About/Title"), row.name)
    ShowPicture(Find("About/Item"), chosen)
    local type = ExcelData.Instance.propTypesDataDic[row.type]
    UIManager.SetUIText(Find("About/Kind"),
        (type and type.name .. " · " or "") .. string.format(Menu.Text("storage_quality"), Menu.Quality(row):upper()) ..
        CarOf(chosen.refitData))
    UIManager.SetUIText(Find("About/Text"), Multilanguage.GetLanguageString(Multilanguage.StringDataType.eStringProp, row.id))
    Find("About/Btn_Use"):GetComponent(Button).interactable = true
    ShowTimeLeft()
    ShowLinks(Links(chosen))
    Find("About/Btn_Use"):SetActive(row.fncId > 0)
end

local function Refresh()
    isStale = false
    if not isShown then return end
    local items, isThere = {}, false
    local list = Storage():GetPropListByType(kind, orders[order])  -- none for a type that was never there
    if list then
        for _, item in each(list) do
            items[#items + 1] = item
            isThere = isThere or chosen ~= nil and chosen.pdbid == item.pdbid
        end
    end
    if not isThere then chosen = items[1] end
    ShowItems(items)
    Find("Store/Nothing"):SetActive(#items == 0)
    ShowAbout()
end

function StoragePanel.RefreshSoon()
    if not isStale then LuaManager.instance:StartTimer(0, 1, Refresh) end
    isStale = true
end

local used  -- row of what the server was asked for last

local function Use()
    used = chosen.itemData
    ServerTimeoutHandler.WaitingServer(10)
    Storage():RequestUseGoods(chosen.pdbid)
end

-- A present shows what was in it; everything else works unseen.
function StoragePanel.OnAnswer(call, gains)
    if call == "RequestUseGoods" and gains == "" then Menu.Hint(Menu.Text("storage_used_" .. used.fncId)) end
end

function StoragePanel.Awake(view)
    StoragePanel.view = view
    everything, order, chosen = Storage().MAX_PROP_TYPE, 1, nil
    kind = everything
    local behaviour = view:GetComponent(LuaBehaviour)
    ShowItems = Menu.List(view, Find("Store/List/Viewport/Content"), FillItem, function(item) chosen = item Refresh() end)
    ShowLinks = Menu.List(view, Find("About/Links"), function(cell, name)
        UIManager.SetChildUIText(cell, "Text", Menu.Text("title_" .. name))
    end, Menu.Open)

    local types = {}
    for _, type in each(Storage():GetPropFlagsList()) do table.insert(types, type.id == everything and 1 or #types + 1, type) end
    ShowTabs = Menu.List(view, Find("Store/Tabs"), function(tab, type)
        UIManager.SetChildUIText(tab, "Label", type.name)
        UIManager.SetToggleIsOn(tab, type.id == kind)
        behaviour:AddValueChanged(tab, function(_, isOn) if isOn then kind = type.id Refresh() end end)
    end)
    ShowTabs(types)

    local names = {}
    for i, tag in ipairs(orderNames) do names[i] = Menu.Text(tag) end
    Find("Store/Order"):GetComponent(Dropdown).options = names
    behaviour:AddDropdownValueChanged(Find("Store/Order"), function(_, i) order = i + 1 Refresh() end)
    behaviour:AddClick(Find("About/Btn_Use"), Use)
    UIManager.SetUIText(Find("Store/Nothing/Text"), Menu.Text("storage_none"))
    UIManager.SetUIText(Find("Store/Nothing/Btn_Go/Text"), Menu.Text("storage_to_shop"))
    Find("Store/Nothing/Btn_Go"):SetActive(Menu.Exists("DealerPanel"))
    behaviour:AddClick(Find("Store/Nothing/Btn_Go"), function() Menu.Open("DealerPanel") end)
end

local messages = { ClientMsgID.MSG_PROP_UPDATEENTITYPROP_RES, ClientMsgID.MSG_PACKAGE_UPDATEPACKAGEGOODS_RES }

function StoragePanel.OnEnable()
    isShown = true
    for _, id in ipairs(messages) do LuaManager.RegisterLuaFunc(id, StoragePanel.RefreshSoon) end
    clock = LuaManager.instance:StartTimer(1, 0, ShowTimeLeft)
    Refresh()
end

function StoragePanel.OnDisable()
    isShown = false
    LuaManager.instance:StopTimer(clock)
    for _, id in ipairs(messages) do LuaManager.UnRegisterLuaFunc(id, StoragePanel.RefreshSoon) end
end

return StoragePanel
