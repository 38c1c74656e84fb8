-- The dealer: cars, parts and presents on shelves, one of which has new goods every day.
local DealerPanel = {}

local isShown = false
local shelves, shelf = {}, 1    -- all of them, and which one is open
local goods = {}                -- on it
local posters, poster = {}, 1
local ShowShelfTabs, ShowGoodsList, ShowDots
local clock

local function Find(path) return UIManager.FindChild(DealerPanel.view, path) end
local function Write(path, text) UIManager.SetUIText(Find(path), text) end

local function MakeGood(data, key, commodity)
    local row = commodity._commodityData
    local good = { item = commodity._propItemData, count = math.max(1, row.numByOnce), price = Shop.Price(row.sellType),
                   left = commodity._remainNum, sign = row.sellLabel, tag = row.details, hasPoster = row.showType == 1 }
    good.locked = Shop.Closed(good, { isLimited = data._levelLimit, min = data._minLevel, max = data._maxLevel },
                              { isLimited = commodity._timeLimit, start = commodity._startTime, stop = commodity._stopTime })
    function good.Buy(count) Menu.Request("RequestDealerBuy", data._id, key, count) end
    return good
end

local function GoodsOf(data)
    local list = {}
    for key, commodity in each(data._dealerCommodityDic) do list[#list + 1] = MakeGood(data, key, commodity) end
    return list
end

-- --- posters ---------------------------------------------------------------------------------------------------------------

local function ShowPoster()
    local good = posters[poster]
    Find("Poster"):SetActive(good ~= nil)
    if not good then return end
    Write("Poster/Tag", Menu.Text(good.tag))
    Write("Poster/Name", good.item.name)
    Write("Poster/About", Shop.Describe(good.item))
    Shop.ShowPicture(good.item, Find("Poster/Thing"), Find("Poster/Car"))
    Shop.ShowPrice(Find("Poster/Btn_Buy/Price"), good.locked or Menu.Text("shop_buy"), not good.locked and good.price or nil, 1)
    Find("Poster/Btn_Buy"):GetComponent(Button).interactable = not good.locked
    ShowDots(posters, function(dot, _, i) UIManager.FindChild(dot, "Chosen"):SetActive(i == poster) end)
end

local function Turn(by)
    if #posters == 0 then return end
    poster = (poster - 1 + by) % #posters + 1
    ShowPoster()
end
function DealerPanel.PosterToRight() if isShown then Turn(1) end end
function DealerPanel.PosterToLeft() if isShown then Turn(-1) end end

-- --- what the game calls when the server has told something --------------------------------------------------------------------

function DealerPanel.SetRefreshTime()
    if not isShown or not shelves[shelf] then return end
    local left = DealerModule.instance:GetRefreshTime(shelves[shelf])
    Write("Refresh/Time/Text", string.format("%02d:%02d:%02d", left / 3600, left / 60 % 60, left % 60))
end

function DealerPanel.SetRefreshData()
    if isShown then Find("Refresh"):SetActive(shelves[shelf] ~= nil and shelves[shelf]._canRefresh == 1) end
end

function DealerPanel.AgainInitPanel()
    if not isShown then return end
    shelves, posters = Shop.Shelves("DealerPanel", DealerModule.instance:GetAllDealerShelfData()), {}
    local offered = 0
    for _, data in ipairs(shelves) do
        for _, good in ipairs(GoodsOf(data)) do
            if good.hasPoster and good.item then  -- those that the player can't buy come last
                offered = offered + (good.locked and 0 or 1)
                table.insert(posters, good.locked and #posters + 1 or offered, good)
            end
        end
    end
    shelf, poster = math.min(shelf, math.max(1, #shelves)), math.min(poster, math.max(1, #posters))
    ShowShelfTabs(shelves, function(tab, data, i)
        UIManager.SetChildUIText(tab, "Label", ShopModule.GetShelfName(data._name))
        if i == shelf then tab:GetComponent(Toggle).isOn = true end
    end)
    ShowPoster()
end

function DealerPanel.CreateContent()
    if not isShown then return end
    goods = shelves[shelf] and GoodsOf(shelves[shelf]) or {}
    ShowGoodsList(goods, Shop.ShowGood)
    Shop.ShowNothing(DealerPanel.view, #goods == 0)
    DealerPanel.SetRefreshData()
    DealerPanel.SetRefreshTime()
end

function DealerPanel.UpdateCurrentProp()
    DealerPanel.AgainInitPanel()
    DealerPanel.CreateContent()
end

-- The place of the shelf, from 1.
function DealerPanel.EnterAssignShelf(place)
    shelf = place
    if isShown then DealerPanel.UpdateCurrentProp() else Menu.Open("DealerPanel") end
end

-- --- the view --------------------------------------------------------------------------------------------------------------

local function AskToRefresh()
    local data = shelves[shelf]
    local question, noMore = 601, 602
    if data._remainRefreshNum <= 0 then return MessageBox.ShowMsgBoxLua(noMore) end
    local price = ""
    for kind, amount in each(data._resetConditionDic) do
        price = price .. amount .. " " .. ExcelData.Instance.propItemDataDic[kind == ConditionType.Coupon and 2 or 1].name
    end
    MessageBox.ShowMsgBoxLua(question, nil, { price, tostring(data._remainRefreshNum) }, function()
        Menu.Request("RequestDealerRefresh", data._id)
    end, nil, 0)
end

function DealerPanel.Awake(view)
    DealerPanel.view = view
    Shop.AddTabs(view)
    Shop.AddWindow(view)
    Shop.AddNothing(view)
    ShowShelfTabs = Shop.List(view, "Shelves/Tabs", function(i)
        if i == shelf then return end
        shelf = i
        DealerPanel.CreateContent()
    end)
    ShowGoodsList = Shop.List(view, "Shelves/Goods/Viewport/Content", function(i) Shop.OpenWindow(view, goods[i]) end)
    ShowDots = Shop.List(view, "Poster/Dots")
    local behaviour = view:GetComponent(LuaBehaviour)
    behaviour:AddClick(Find("Refresh/Btn_Refresh"), AskToRefresh)
    behaviour:AddClick(Find("Poster/Btn_Buy"), function() Shop.OpenWindow(view, posters[poster]) end)
    behaviour:AddClick(Find("Poster/Btn_Last"), function() Turn(-1) end)
    behaviour:AddClick(Find("Poster/Btn_Next"), function() Turn(1) end)
    for _, row in each(ExcelData.Instance.saleDataDic) do Find("News"):GetComponent(SaleView):Parse(row) end
end

function DealerPanel.OnEnable()
    isShown = true
    Shop.CloseWindow(DealerPanel.view)
    Shop.ShowTabs(DealerPanel.view, "DealerPanel")
    DealerPanel.UpdateCurrentProp()
    clock = LuaManager.instance:StartTimer(1, 0, DealerPanel.SetRefreshTime)
end

function DealerPanel.OnDisable()
    isShown = false
    LuaManager.instance:StopTimer(clock)
end

function DealerPanel.OnAnswer(_, gains)
    Shop.CloseWindow(DealerPanel.view)
    Shop.ShowNewCar(gains)
end
function DealerPanel.OnBack() return Shop.Back(DealerPanel.view) end

return DealerPanel
