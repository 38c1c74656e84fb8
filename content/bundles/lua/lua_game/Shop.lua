-- What the three shops share: their tabs, prices, cards of goods, and the window in which one buys.
Shop = {}

local panels = { Tab_Dealer = "DealerPanel", Tab_Pier = "PierPanel", Tab_Bank = "BankPanel" }
local worldRows = { DealerPanel = 1, PierPanel = 2, BankPanel = 3 }
local tabTexts = { Tab_Dealer = "shop_tab_dealer", Tab_Pier = "shop_tab_pier", Tab_Bank = "shop_tab_bank" }

local function Find(object, path) return UIManager.FindChild(object, path) end
local function Write(object, path, text) UIManager.SetUIText(Find(object, path), text) end

-- --- lists ---------------------------------------------------------------------------------------------------------------

-- As Menu.List, but who fills the list says how: `show(cell, thing, i)` writes each thing. `pick(i)` is called when one is chosen.
function Shop.List(view, path, pick)
    local write
    local fill = Menu.List(view, Find(view, path), function(...) write(...) end, pick and function(_, i) pick(i) end)
    return function(things, show)
        write = show
        fill(things)
    end
end

-- --- the three shops as tabs of one ---------------------------------------------------------------------------------------

local function IsOpen(panel) return ShopModule.instance:GetOpenWorldDic()[worldRows[panel]] ~= false end

function Shop.AddTabs(view)
    local behaviour = view:GetComponent(LuaBehaviour)
    for name, panel in pairs(panels) do
        local tab = Find(view, "ShopTabs/" .. name)
        Write(tab, "Label", Menu.Text(tabTexts[name]))
        behaviour:AddValueChanged(tab, function(_, isOn)
            if isOn and panel ~= UIManager.instance:GetCurPanelName() then Menu.Open(panel) end
        end)
    end
end

-- A world may keep shops closed. The view's own tab is the one that is on, also when one comes back to it.
function Shop.ShowTabs(view, own)
    ShopModule.instance:SetOpenWorldDic()
    for name, panel in pairs(panels) do
        local tab = Find(view, "ShopTabs/" .. name)
        tab:SetActive(panel == own or IsOpen(panel))
        tab:GetComponent(Toggle).isOn = panel == own
    end
end

-- As a list; a closed shop has none.
function Shop.Shelves(own, all)
    local shelves = {}
    if IsOpen(own) then
        for _, data in each(all) do shelves[#shelves + 1] = data end
    end
    return shelves
end

-- Leaves the shop, whatever tabs one has been through.
function Shop.Back(view)
    local window = Find(view, "BuyWindow")
    if window and window.activeSelf then
        window:SetActive(false)
        return true
    end
    for _ = 1, 3 do
        UIManager.instance:BackToLastPanel("MainHallPanel", "ui/garage")
        if not worldRows[UIManager.instance:GetCurPanelName()] then break end
    end
    return true
end

-- An empty shelf says so and leads out.
function Shop.ShowNothing(view, isEmpty) Find(view, "Shelves/Nothing"):SetActive(isEmpty) end

function Shop.AddNothing(view)
    Write(view, "Shelves/Nothing/Text", Menu.Text("shop_empty"))
    Write(view, "Shelves/Nothing/Btn_Go/Text", Menu.Text("shop_hall"))
    view:GetComponent(LuaBehaviour):AddClick(Find(view, "Shelves/Nothing/Btn_Go"), Menu.Back)
end

-- --- prices --------------------------------------------------------------------------------------------------------------

-- The sale condition that counts: { kind, amount, condition }; nil when there is none that can be paid.
function Shop.Price(id)
    local data = SellConditionModule.instance:GetSellConditionData(id)
    local group = data and data._ConditionDic[data._IsPriority and data._PriorityID or 1]
    if not group then return end
    for _, kind in ipairs({ ConditionType.Gold, ConditionType.Coupon, ConditionType.Free }) do
        local condition = group[kind]
        if condition then return { kind = kind, amount = condition._consumeDataList[0], condition = condition } end
    end
end

-- In a line made from ui/shop:Price.
function Shop.ShowPrice(line, word, price, count)
    local isFree = not price or price.kind == ConditionType.Free
    Write(line, "Word", word)
    Find(line, "Coin"):SetActive(not isFree and price.kind == ConditionType.Gold)
    Find(line, "Ticket"):SetActive(not isFree and price.kind == ConditionType.Coupon)
    Find(line, "Figure"):SetActive(not isFree)
    if not isFree then Write(line, "Figure", string.format("%d", price.amount * count)) end
end

-- Buys, or asks whether to get the tickets that are missing. Coins are won in races.
function Shop.Pay(price, count, buy)
    local question, missing = 604, -price.condition:IsSatisfy(count)
    if price.kind ~= ConditionType.Coupon or missing <= 0 then return buy() end
    MessageBox.ShowMsgBoxLua(question, tostring(missing), nil, function() BankPanel.EnterAssignShelf(1) end, nil, 0)
end

-- --- goods ---------------------------------------------------------------------------------------------------------------

-- Cars, riders and clothes, which nobody wants twice; also when they still wait in the store.
local function HasAlready(item)
    local givesClothes, bringsRider = 4, 5
    if item.type == PropType.Car then return GarageSystem.instance:JudgeIsHaveByCarType(item.tableId) end
    if item.fncId ~= givesClothes and item.fncId ~= bringsRider then return false end
    if item.bindId > 0 and ShopModule.GetPropCurrentNum(item.id) > 0 then return true end
    if item.fncId == givesClothes then return RoleManager.instance.roleSkinInfoDic[item.bindId] ~= nil end
    return item.fncId == bringsRider and RoleManager.instance:PossessRole(item.bindId)
end

-- Each shop describes its goods alike: `item` (a row), `count` (how many at once), `price`, `left` (nil: without end), `sign`,
-- `locked` (why one can't buy it) and `Buy(count)`. This gives `locked`; shelf and period are { isLimited, ... }.
function Shop.Closed(good, shelf, period)
    local level = ShopModule.GetPlayerInfo(Enum_Person_Prop.EN_PERSON_PROP_LEVEL)
    local now = ShopModule.GetCurrentTime()
    if not good.item or not good.price then return Menu.Text("shop_unpriced") end
    if shelf.isLimited and level < shelf.min then return string.format(Menu.Text("shop_level"), shelf.min) end
    if shelf.isLimited and level > shelf.max then return Menu.Text("shop_unpriced") end
    if period.isLimited and (now < period.start or now > period.stop) then return Menu.Text("shop_over") end
    if HasAlready(good.item) then return Menu.Text("shop_owned") end
    if good.left and good.left <= 0 then return Menu.Text(good.price.kind == ConditionType.Free and "shop_taken" or "shop_sold") end
end

function Shop.Describe(item)
    local text = Multilanguage.GetLanguageString(Multilanguage.StringDataType.eStringProp, item.id)
    return text ~= "" and text or item.des
end

local signs = { "shop_new", "shop_sale" }
local signColours = { "#2f7de0", "#e5483c" }

-- Cars have larger pictures than other things; `thing` and `car` are where either goes.
function Shop.ShowPicture(item, thing, car, bundle)
    local isCar = item.type == PropType.Car
    thing:SetActive(not isCar)
    car:SetActive(isCar)
    if isCar then UIManager.SetUIImage(car, "ui/images/car", tostring(item.tableId))
    else UIManager.SetUIImage(thing, bundle or "ui/items", item.icon) end
end

-- In a card made from ui/shop:Goods.
function Shop.ShowGood(card, good)
    local item, price = good.item, good.price
    Write(card, "Name", item and item.name or "?")
    Find(card, "Picture"):SetActive(false)
    if item then Shop.ShowPicture(item, Find(card, "Picture"), Find(card, "Glow/Car"), good.bundle) end
    Find(card, "Count"):SetActive(good.count > 1 and not good.locked)
    Write(card, "Count", "x" .. good.count)
    Find(card, "Left"):SetActive(good.left ~= nil and good.left < 99 and not good.locked)
    Write(card, "Left", string.format(Menu.Text("shop_left"), good.left or 0))
    Find(card, "Locked"):SetActive(good.locked ~= nil)
    Write(card, "Locked/Text", good.locked or "")

    local sign = signs[good.sign]
    Find(card, "Badge"):SetActive(sign ~= nil)
    if sign then
        Write(card, "Badge/Text", Menu.Text(sign))
        Find(card, "Badge"):GetComponent(Image).color = signColours[good.sign]
    end
    local isFree = price ~= nil and price.kind == ConditionType.Free
    Find(card, "Price"):SetActive(price ~= nil)
    Find(card, "Price/Icon"):SetActive(price ~= nil and price.kind == ConditionType.Gold)
    Find(card, "Price/Ticket"):SetActive(price ~= nil and price.kind == ConditionType.Coupon)
    Find(card, "Price/Text"):SetActive(not isFree)
    Find(card, "Price/Word"):SetActive(isFree)
    Write(card, "Price/Word", Menu.Text("shop_free"))
    if price then Write(card, "Price/Text", string.format("%d", price.amount)) end
end

-- --- buying --------------------------------------------------------------------------------------------------------------

local chosen, number

local function ShowChosen(view)
    local window, price = Find(view, "BuyWindow/Window"), chosen.price
    Write(window, "Number/Figure", tostring(number))
    Find(window, "Count"):SetActive(chosen.count * number > 1)
    Write(window, "Count", "x" .. chosen.count * number)
    Shop.ShowPrice(Find(window, "Btn_Buy/Price"), Menu.Text(price.kind == ConditionType.Free and "shop_take" or "shop_buy"), price, number)
    local missing, isTickets = -price.condition:IsSatisfy(number), price.kind == ConditionType.Coupon
    Find(window, "Missing"):SetActive(missing > 0)
    Write(window, "Missing", string.format(Menu.Text(isTickets and "shop_missing_tickets" or "shop_missing_money"), missing))
end

function Shop.AddWindow(view)
    local behaviour, window = view:GetComponent(LuaBehaviour), Find(view, "BuyWindow")
    local function Change(by)
        number = math.max(1, math.min(number + by, chosen.left or 99))
        ShowChosen(view)
    end
    behaviour:AddClick(Find(window, "Window/Number/Btn_Less"), function() Change(-1) end)
    behaviour:AddClick(Find(window, "Window/Number/Btn_More"), function() Change(1) end)
    behaviour:AddClick(Find(window, "Window/Btn_Buy"), function()
        Shop.Pay(chosen.price, number, function() chosen.Buy(number) end)
    end)
    behaviour:AddClick(Find(window, "Window/Btn_Close"), function() window:SetActive(false) end)
end

function Shop.OpenWindow(view, good)
    if good.locked then return end
    chosen, number = good, 1
    local window = Find(view, "BuyWindow/Window")
    Shop.ShowPicture(good.item, Find(window, "Picture"), Find(window, "Car"))
    Write(window, "Name", good.item.name)
    Write(window, "About", Shop.Describe(good.item))
    Write(window, "Have", string.format(Menu.Text("shop_have"), ShopModule.GetPropCurrentNum(good.item.id)))
    Find(window, "Have"):SetActive(good.item.type ~= PropType.None and good.item.type ~= PropType.Car)
    Find(window, "Number"):SetActive(good.left == nil or good.left > 1)
    Find(view, "BuyWindow"):SetActive(true)
    ShowChosen(view)
end

-- A new car is looked at as soon as the player has read its name.
function Shop.ShowNewCar(gains)
    for _, gain in ipairs(Menu.Items(gains)) do
        if gain.row.type == PropType.Car then return Menu.Open("GainCarPanel") end
    end
end

function Shop.CloseWindow(view) Find(view, "BuyWindow"):SetActive(false) end
