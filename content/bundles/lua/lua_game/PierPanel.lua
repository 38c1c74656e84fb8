-- The pier: boxes that are opened for what chance gives. Shows what is in them, how likely it is, and what came out last.
local PierPanel = {}

local isShown = false
local shelves, shelf = {}, 1
local boxes, box = {}, 1  -- of the shelf, as goods: { id, data, row, ... }
local prizes = {}
local ShowShelfTabs, ShowBoxes, ShowPrizes, ShowRecordList

local function Find(path) return UIManager.FindChild(PierPanel.view, path) end
local function Write(path, text) UIManager.SetUIText(Find(path), text) end

local function MakeBox(id, data)
    local row = data._containerData
    local made = { id = id, data = data, row = row, count = 1, price = Shop.Price(row.openConditionID), sign = row.sign,
                   item = { name = row.name, icon = "box_" .. (id - 1) % 3 + 1 }, bundle = "ui/shop" }
    made.left = row.containerNum - data:GetUpdatePierContainerList(2)
    made.locked = Shop.Closed(made, { isLimited = data._levelLimit, min = data._minLevel, max = data._maxLevel },
                              { isLimited = data._timeLimit, start = data._startTime, stop = data._stopTime })
    if data._commodityDataDic.Count == 0 then made.locked = Menu.Text("pier_empty") end
    return made
end

-- --- what is in it ---------------------------------------------------------------------------------------------------------

-- The rarest first.
local function PrizesOf(data)
    local rows, list, chances = {}, {}, data._probabilityInfo
    for item, counts in each(PierModule.GetCurrentContainerAllPierCommodityDataDic(data)) do
        rows[item.name] = { item = item, most = counts[1] }
    end
    for _, kind in each(chances._subProbabilityList) do
        for _, entry in each(chances._propProbabilityDic[kind._name]) do
            local known = rows[entry._name]
            if known then list[#list + 1] = { item = known.item, most = known.most, chance = kind._number * entry._number } end
        end
    end
    table.sort(list, function(a, b)
        if a.chance ~= b.chance then return a.chance < b.chance end
        return a.item.id < b.item.id
    end)
    return list
end

local function ShowPrize(entry, prize)
    local item = UIManager.FindChild(entry, "Item")
    Menu.ShowItem(item, prize.item, "x" .. prize.most)
    UIManager.FindChild(item, "Count"):SetActive(prize.most > 1)
    UIManager.SetChildUIText(entry, "Chance", string.format(prize.chance < 0.01 and "%.2f%%" or "%.1f%%", prize.chance * 100))
end

-- --- what came out last --------------------------------------------------------------------------------------------------------

local function ShowRecords(name)
    local records = {}
    for _, record in each(PierRecordMgr.GetData(name)) do
        for time, items in each(record) do table.insert(records, 1, { time = time, items = items }) end
    end
    Find("Records/List/None"):SetActive(#records == 0)
    ShowRecordList(records, function(line, record)
        UIManager.SetChildUIText(line, "Time", record.time)
        local things = UIManager.FindChild(line, "Things").transform
        for i = things.childCount, record.items.Count - 1 do
            SceneObject.Instantiate(things:GetChild(0).object, things).name = "Thing" .. i + 1
        end
        for i = 0, things.childCount - 1 do
            local row = i < record.items.Count and ExcelData.Instance.propItemDataDic[record.items[i]]
            things:GetChild(i).object:SetActive(row and true or false)
            if row then UIManager.SetUIImage(things:GetChild(i).object, "ui/items", row.icon) end
        end
    end)
end

local function KeepRecord(gains)
    local text = os.date("%m-%d %H:%M")
    for _, gain in ipairs(Menu.Items(gains)) do text = text .. ";" .. gain.row.id end
    PierRecordMgr.SetData(boxes[box].item.name, text)
end

-- --- the chosen box ------------------------------------------------------------------------------------------------------------

local function ShowPrice(button, made, count)
    local isPossible = not made.locked and made.left >= count
    local word = made.locked or string.format(Menu.Text("pier_open"), count)
    Shop.ShowPrice(Find("Poster/" .. button .. "/Price"), word, isPossible and made.price or nil, count)
    Find("Poster/" .. button):GetComponent(Button).interactable = isPossible
end

local function ShowBox()
    local made = boxes[box]
    for _, part in ipairs({ "Poster", "Prizes", "Records" }) do Find(part):SetActive(made ~= nil) end
    if not made then return end
    local row = made.row
    UIManager.SetUIImage(Find("Poster/Picture"), made.bundle, made.item.icon)
    Write("Poster/Name", row.name)
    Write("Poster/About", row.description)
    Write("Poster/Left", string.format(Menu.Text("pier_left"), math.max(0, made.left)))
    Find("Poster/Sure"):SetActive(row.isMinimumGuarantee == 1)
    Write("Poster/Sure", string.format(Menu.Text("pier_sure"), math.max(1, row.bigPrizeMaxNum - made.data:GetUpdatePierContainerList(1))))
    ShowPrice("Btn_One", made, 1)
    ShowPrice("Btn_Ten", made, 10)
    Find("Poster/Btn_Last"):SetActive(#boxes > 1)
    Find("Poster/Btn_Next"):SetActive(#boxes > 1)
    ShowBoxes(boxes, function(card, other, i)
        Shop.ShowGood(card, other)
        UIManager.FindChild(card, "Left"):SetActive(false)
        UIManager.FindChild(card, "Chosen"):SetActive(i == box)
    end)
    prizes = PrizesOf(made.data)
    ShowPrizes(prizes, ShowPrize)
    ShowRecords(row.name)
end

local function Turn(by)
    if #boxes == 0 then return end
    box = (box - 1 + by) % #boxes + 1
    ShowBox()
end
function PierPanel.PosterToRight() if isShown then Turn(1) end end
function PierPanel.PosterToLeft() if isShown then Turn(-1) end end

local function Open(count)
    local made = boxes[box]
    Shop.Pay(made.price, count, function() Menu.Request("RequestPierDraw", shelves[shelf]._id, made.id, count) end)
end

-- --- what the game calls when the server has told something --------------------------------------------------------------------

function PierPanel.RefreshContainer()
    if not isShown then return end
    boxes = {}
    if shelves[shelf] then
        for id, data in each(shelves[shelf]._containerDic) do boxes[#boxes + 1] = MakeBox(id, data) end
    end
    box = math.min(box, math.max(1, #boxes))
    ShowBoxes(boxes, Shop.ShowGood)
    Shop.ShowNothing(PierPanel.view, #boxes == 0)
    ShowBox()
end

function PierPanel.CreatContainerItem()
    if not isShown then return end
    shelves = Shop.Shelves("PierPanel", PierModule.instance:GetAllPierShelfData())
    shelf = math.min(shelf, math.max(1, #shelves))
    ShowShelfTabs(shelves, function(tab, data, i)
        UIManager.SetChildUIText(tab, "Label", data._name)
        if i == shelf then tab:GetComponent(Toggle).isOn = true end
    end)
    PierPanel.RefreshContainer()
end

-- The place of the shelf, from 1.
function PierPanel.EnterAssignShelf(place)
    shelf, box = place, 1
    if isShown then PierPanel.CreatContainerItem() else Menu.Open("PierPanel") end
end

-- --- the view --------------------------------------------------------------------------------------------------------------

function PierPanel.Awake(view)
    PierPanel.view = view
    Shop.AddTabs(view)
    Shop.AddNothing(view)
    ShowShelfTabs = Shop.List(view, "Shelves/Tabs", function(i)
        if i == shelf then return end
        shelf, box = i, 1
        PierPanel.RefreshContainer()
    end)
    ShowBoxes = Shop.List(view, "Shelves/Boxes", function(i) box = i ShowBox() end)
    ShowPrizes = Shop.List(view, "Prizes/List/Viewport/Content", function(i)
        local about = 603
        MessageBox.ShowMsgBoxLua(about, prizes[i].item.name .. "：" .. Shop.Describe(prizes[i].item), 0)
    end)
    ShowRecordList = Shop.List(view, "Records/List/Viewport/Content")
    local behaviour = view:GetComponent(LuaBehaviour)
    behaviour:AddClick(Find("Poster/Btn_One"), function() Open(1) end)
    behaviour:AddClick(Find("Poster/Btn_Ten"), function() Open(10) end)
    behaviour:AddClick(Find("Poster/Btn_Last"), function() Turn(-1) end)
    behaviour:AddClick(Find("Poster/Btn_Next"), function() Turn(1) end)
    Write("Prizes/Title", Menu.Text("pier_prizes"))
    Write("Records/Title", Menu.Text("pier_records"))
    Write("Records/List/None", Menu.Text("pier_none"))
end

function PierPanel.OnEnable()
    isShown = true
    Shop.ShowTabs(PierPanel.view, "PierPanel")
    PierPanel.CreatContainerItem()
end

function PierPanel.OnDisable() isShown = false end

function PierPanel.OnAnswer(call, gains)
    if call ~= "RequestPierDraw" then return end
    KeepRecord(gains)
    ShowBox()
    Shop.ShowNewCar(gains)
end

function PierPanel.OnBack() return Shop.Back(PierPanel.view) end

return PierPanel
