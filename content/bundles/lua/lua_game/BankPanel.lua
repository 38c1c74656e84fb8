-- The bank: tickets for coins, gifts, and welfare that everybody gets once.
local BankPanel = {}
BackPanel = BankPanel  -- the game calls it by both names

local isShown = false
local shelves, shelf = {}, 1
local goods = {}
local ShowShelfTabs, ShowGoodsList

local function MakeGood(data, id, commodity)
    local row, alreadyBought = commodity.m_commodityData, 1
    local good = { item = commodity.m_propData, count = math.max(1, row.goodsNum), price = Shop.Price(row.sellTypeID), sign = row.sign }
    if row.commodityNum > 0 then good.left = row.commodityNum - commodity:GetUpdateBankCommodityByID(alreadyBought) end
    good.locked = Shop.Closed(good, { isLimited = data.m_levelLimit, min = data.m_minLevel, max = data.m_maxLevel },
                              { isLimited = commodity.m_timeLimit, start = commodity.m_startTime, stop = commodity.m_stopTime })
    function good.Buy(count) Menu.Request("RequestBankBuy", data.m_shelfData.id, id, count) end
    return good
end

local function ShowGoods()
    local data = shelves[shelf]
    goods = {}
    if data then
        for id, commodity in each(data.m_bankCommodityDic) do goods[#goods + 1] = MakeGood(data, id, commodity) end
    end
    ShowGoodsList(goods, function(card, good)
        Shop.ShowGood(card, good)
        UIManager.SetChildUIText(card, "About", good.item and Shop.Describe(good.item) or "")
    end)
    Shop.ShowNothing(BankPanel.view, #goods == 0)
end

-- The server has told what the player has bought.
function BankPanel.CreatItem()
    if not isShown then return end
    shelves = Shop.Shelves("BankPanel", BankModule.instance:GetAllBankShelfData())
    shelf = math.min(shelf, math.max(1, #shelves))
    ShowShelfTabs(shelves, function(tab, data, i)
        UIManager.SetChildUIText(tab, "Label", data.m_shelfData.name)
        if i == shelf then tab:GetComponent(Toggle).isOn = true end
    end)
    ShowGoods()
end

-- The place of the shelf, from 1.
function BankPanel.EnterAssignShelf(place)
    shelf = place
    if not isShown then return Menu.Open("BankPanel") end
    Shop.CloseWindow(BankPanel.view)
    BankPanel.CreatItem()
end

function BankPanel.Awake(view)
    BankPanel.view = view
    Shop.AddTabs(view)
    Shop.AddWindow(view)
    Shop.AddNothing(view)
    ShowShelfTabs = Shop.List(view, "Shelves/Tabs", function(i)
        if i == shelf then return end
        shelf = i
        ShowGoods()
    end)
    ShowGoodsList = Shop.List(view, "Shelves/Row", function(i) Shop.OpenWindow(view, goods[i]) end)
end

function BankPanel.OnEnable()
    isShown = true
    Shop.CloseWindow(BankPanel.view)
    Shop.ShowTabs(BankPanel.view, "BankPanel")
    BankPanel.CreatItem()
end

function BankPanel.OnDisable() isShown = false end
function BankPanel.OnAnswer() Shop.CloseWindow(BankPanel.view) end
function BankPanel.OnBack() return Shop.Back(BankPanel.view) end

return BankPanel
