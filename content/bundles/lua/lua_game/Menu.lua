-- What all menus share: opening views and going back, texts, and requests to the server.
Menu = {}

-- Where each view lies: its bundle below "ui/", and its layer.
local views = {
    -- garage
    MainHallPanel = { "garage" },
    GaragePanel = { "garage" },
    SelectCarPanel = { "garage" },
    ViewCarPanel = { "garage" },
    CoatingPartPanel = { "garage" },
    ColourPartPanel = { "garage" },
    RefitPanel = { "garage" },
    StoragePanel = { "garage" },
    RolePanel = { "role" },
    InformationMainPanel = { "garage" },
    RecordFilePanel = { "record", GameLayer.MASK },
    SettingPanel = { "setting", GameLayer.MASK },
    SignRewardPanel = { "signrewardpanel", GameLayer.MASK },
    PushWindowPanel = { "pushwindow", GameLayer.MASK },
    GainCarPanel = { "gaincar" },
    Garage = { "garage" },
    GaragePaint = { "garagepaint" },
    -- campaign and shops
    ChapterPanel = { "chapter" },
    StandAloneChapterPanel = { "chapter" },
    AccessChannels = { "shop", GameLayer.MASK },
    DealerPanel = { "shop" },
    PierPanel = { "shop" },
    BankPanel = { "shop" },
    -- races against others
    RaceSelectionPanel = { "garage" },
    RaceRoomPanel = { "garage" },
    RoomPlayerPanel = { "room" },
    SelectMapPanel = { "selectmapcreat" },
    MatchPanel = { "lobby", GameLayer.MASK },
}

-- Full-screen panels hide each other and stay in the order in which Back returns through them; windows lie above.
function Menu.Open(name)
    UIManager.instance:ShowUI(name, "ui/" .. views[name][1], views[name][2] or GameLayer.PANEL, true)
end

function Menu.HideOtherPanels(panel)
    for name, place in pairs(views) do
        if not place[2] and name ~= panel then UIManager.instance:HideUI(name) end
    end
end

-- For windows only: a panel is left with Back.
function Menu.Close(name) UIManager.instance:DestroyUI(name) end

-- A panel that has something open itself closes that first: its OnBack answers true then.
function Menu.Back()
    local panel = _G[UIManager.instance:GetCurPanelName()]
    if panel and panel.OnBack and panel.OnBack() then return end
    UIManager.instance:BackToLastPanel("MainHallPanel", "ui/garage")
end

-- Whether the view can be opened: it can as soon as it has a script.
function Menu.Exists(name) return _G[name] ~= nil end

-- Buttons that lead to other views, as { { "Btn_Garage", "GaragePanel" }, ... }. Gives the function that shows those which lead
-- somewhere, in the first of their places; `isWanted(view)` may leave out more.
function Menu.Ways(view, ways, isWanted)
    local behaviour, places = view:GetComponent(LuaBehaviour), {}
    local function Button(way) return UIManager.FindChild(view, way[1]) end
    for i, way in ipairs(ways) do
        places[i] = Button(way).transform.anchoredPosition
        behaviour:AddClick(Button(way), function() Menu.Open(way[2]) end)
    end
    return function()
        local place = 1
        for _, way in ipairs(ways) do
            local isShown = Menu.Exists(way[2]) and (not isWanted or isWanted(way[2]))
            Button(way):SetActive(isShown)
            if isShown then
                Button(way).transform.anchoredPosition = places[place]
                place = place + 1
            end
        end
    end
end

-- What lies behind windows gets out of focus.
function Menu.Blur(isOn)
    local camera = SceneObject.Find("Main Camera")
    local blur = camera and camera:GetComponent(PVPCameraShake)
    if blur then blur.enabled = isOn end
end

-- A word about what just happened, which goes away by itself.
function Menu.Hint(text, seconds)
    local tip = MessageBox.msgInfo(seconds or 1.5)
    tip.msgTmp = text
    MessageBox.Show(tip)
end

local texts

-- The text with that tag in the player's language; the tag itself when there is none.
function Menu.Text(tag)
    if not texts then
        texts = {}
        for id, row in each(ExcelData.Instance.stringUIDataDic) do texts[row.stringTag] = texts[row.stringTag] or id end
    end
    return texts[tag] and Multilanguage.GetLanguageString(Multilanguage.StringDataType.eStringUI, texts[tag]) or tag
end

-- A list whose cells are copies of its first child, which stays hidden. Gives a function that shows entries: `fill(cell, entry, i)`
-- writes each cell, and a click on it, or choosing it among toggles, calls `onClick(entry, i)`. Cells are named like the first one,
-- with their number.
function Menu.List(view, list, fill, onClick)
    local cells, shown = list.transform, {}
    local first = cells:GetChild(0).object
    first:SetActive(false)
    return function(entries)
        shown = entries
        for i = cells.childCount, #entries do
            local cell = SceneObject.Instantiate(first, cells)
            cell.name = first.name .. i
            local behaviour = onClick and view:GetComponent(LuaBehaviour)
            local function Choose() if shown[i] then onClick(shown[i], i) end end
            if behaviour and cell:GetComponent(Toggle) then
                behaviour:AddValueChanged(cell, function(_, isOn) if isOn then Choose() end end)
            elseif behaviour then
                behaviour:AddClick(cell, Choose)
            end
        end
        for i = 1, cells.childCount - 1 do
            local cell = cells:GetChild(i).object
            cell:SetActive(entries[i] ~= nil)
            if entries[i] then fill(cell, entries[i], i) end
        end
    end
end

-- Asks the server for something that its scripts do: Menu.Request("RequestDealerBuy", shelf, commodity, count). The answer
-- reaches OnAnswer(call, gains) of the open panel and windows; a refusal tells the player why, and nobody else.
function Menu.Request(call, ...)
    local text = call
    for i = 1, select("#", ...) do
        local value = select(i, ...)
        text = text .. "&" .. i .. "=" .. (type(value) == "string" and "'" .. value .. "'" or string.format("%.0f", value))
    end
    ServerTimeoutHandler.instance:WaitingServer(10)
    GameManager.Instance:RequestCommonZoneRunLuaScript(text)
end

-- "item#count;item#count" as a list of { row, count }.
function Menu.Items(list)
    local items = {}
    for item, count in string.gmatch(list, "(%d+)#(%d+)") do
        local row = ExcelData.Instance.propItemDataDic[tonumber(item)]
        if row then items[#items + 1] = { row = row, count = tonumber(count) } end
    end
    return items
end

local qualities = { "s", "a", "b", "c", "d", "e" }

-- The letter that an item's frame is named after.
function Menu.Quality(row) return qualities[math.max(1, math.min(row.quality, #qualities))] end

-- The row of an item in a control of the kind ui/controls:Item, with `text` in its corner.
function Menu.ShowItem(control, row, text)
    UIManager.SetUIImage(control, "ui/items", "quality_" .. Menu.Quality(row))
    UIManager.SetUIImage(UIManager.FindChild(control, "Icon"), "ui/items", row.icon)
    UIManager.SetChildUIText(control, "Count", text)
end

function Menu.ShowGains(list)
    local items = Menu.Items(list)
    if #items == 0 then return end
    for _, item in ipairs(items) do AwardMgr.instance:LuaInit(item.row.name, item.count, item.row.icon) end
    AwardMgr.instance:ShowUIAfterLuaInit()
end

-- The server calls this when it has done what was asked; its text must end soon, so the rest happens in the next frame.
function Menu.Answered(call, gains)
    LuaManager.instance:StartTimer(0, 1, function()
        ServerTimeoutHandler.instance:HandleResponse()
        if not UIManager.instance:GetUI("MainTopPanel") then return end  -- the player has been sent away meanwhile
        Menu.ShowGains(gains)
        local panel = UIManager.instance:GetCurPanelName()
        for name, place in pairs(views) do
            local isAsked = name == panel or place[2] == GameLayer.MASK
            local module = isAsked and UIManager.instance:GetUI(name) and _G[name]
            if module and module.OnAnswer then module.OnAnswer(call, gains) end
        end
    end)
end
