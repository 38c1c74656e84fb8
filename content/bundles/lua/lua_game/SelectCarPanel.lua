-- All cars, six a page: a press shows a car, the button takes it. A locked one says where it comes from.
local SelectCarPanel = {}

local perPage = 6
local page = 1

local function Find(name) return UIManager.FindChild(SelectCarPanel.view, name) end
local function Cars() return GarageSystem.instance:GetAllCanUseCarPropList() end
local function Pages() return math.max(1, math.ceil(Cars().Count / perPage)) end
local function Shown() return GarageSystem.GetCarPropByType(GarageSystem.CarGarageType) end

-- Who comes from a room or a stage, and has said so, wants to drive what he takes.
local isForRace = false

local function TakeNoteOfRace()
    local rooms, usual = PVPHallRoomMate.instance, CarMode.mainSelect
    isForRace = rooms.RoomCarGo ~= usual
    rooms.RoomCarGo = usual
end

local function ShowCard(card, car)
    card:SetActive(car ~= nil)
    if not car then return end
    local isLocked = car.locked and GameConfig.Instance.UseNetWork
    CarTitle.ShowPicture(UIManager.FindChild(card, "Picture"), car.carType)
    UIManager.SetChildUIText(card, "Name", CarTitle.Row(car.carType).carName)
    UIManager.FindChild(card, "Locked"):SetActive(isLocked)
    if isLocked then UIManager.SetChildUIText(card, "Locked/Text", CarTitle.Source(car.carType)) end
    UIManager.FindChild(card, "Chosen"):SetActive(car.carType == GarageSystem.CarGarageType)
    UIManager.FindChild(card, "Badge"):SetActive(car.carType == GarageSystem.CarType)
    UIManager.SetChildUIText(card, "Badge/Text", Menu.Text("car_driven"))
end

local function Show()
    local cars, owned = Cars(), 0
    for _, car in each(cars) do owned = owned + (car.locked and 0 or 1) end
    page = math.min(page, Pages())
    for i = 1, perPage do
        local index = (page - 1) * perPage + i - 1
        ShowCard(Find("Cars/Car" .. i), index < cars.Count and cars[index] or nil)
    end
    UIManager.SetUIText(Find("List/Count"), GameConfig.Instance.UseNetWork and owned .. "/" .. cars.Count or tostring(cars.Count))
    UIManager.SetUIText(Find("List/Page"), page .. "/" .. Pages())
    for _, name in ipairs({ "Btn_LastPage", "Page", "Btn_NextPage" }) do Find("List/" .. name):SetActive(Pages() > 1) end
    CarTitle.Show(Find("Car"), GarageSystem.CarGarageType)
    local car = Shown()
    local isWrong = isForRace and car ~= nil and car.locked
    UIManager.SetChildUIText(Find("List/Btn_OK"), "Text", Menu.Text(isWrong and "car_not_owned" or "car_choose"))
    Find("List/Btn_OK"):GetComponent(Button).interactable = car ~= nil and not isWrong
end

local function Turn(by)
    page = (page - 1 + by) % Pages() + 1
    Show()
end

local function Choose(i)
    local index = (page - 1) * perPage + i - 1
    GarageSystem.instance:ShowCar(Cars()[index].carType)
    Show()
end

-- One's own car is driven from then on; another one is looked at in the garage.
local function Take()
    if Shown().locked or Shown().idCar == GarageSystem.CarID then return Menu.Back() end
    ServerTimeoutHandler.instance:WaitingServer(10)
    GarageSystem.instance:GetDriveBtn()
end

function SelectCarPanel.Awake(view)
    SelectCarPanel.view = view
    TakeNoteOfRace()
    page = math.floor(math.max(0, GarageSystem.CurShowCarIndex) / perPage) + 1
    local behaviour = view:GetComponent(LuaBehaviour)
    for i = 1, perPage do behaviour:AddClick(Find("Cars/Car" .. i), function() Choose(i) end) end
    behaviour:AddClick(Find("List/Btn_LastPage"), SelectCarPanel.ShowLastPage)
    behaviour:AddClick(Find("List/Btn_NextPage"), SelectCarPanel.ShowNextPage)
    behaviour:AddClick(Find("List/Btn_OK"), Take)
end

local refreshing = { "MSG_PROP_CREATECARPART_RES", "MSG_ACTION_CARLIST_BASESHOW_RES" }

function SelectCarPanel.OnEnable()
    Show()
    CarTitle.Aim(-0.19, 0.06)
    for _, id in ipairs(refreshing) do LuaManager.RegisterLuaFunc(ClientMsgID[id], Show) end
    LuaManager.RegisterLuaFunc(ClientMsgID.MSG_ACTION_CHANGEUSECAR_RES, Menu.Back)
end

function SelectCarPanel.OnDisable()
    CarTitle.Aim()
    for _, id in ipairs(refreshing) do LuaManager.UnRegisterLuaFunc(ClientMsgID[id], Show) end
    LuaManager.UnRegisterLuaFunc(ClientMsgID.MSG_ACTION_CHANGEUSECAR_RES, Menu.Back)
end

function SelectCarPanel.ShowNextPage() Turn(1) end
function SelectCarPanel.ShowLastPage() Turn(-1) end
SelectCarPanel.OnNextCarsPanel = SelectCarPanel.ShowNextPage
SelectCarPanel.OnLastCarsPanel = SelectCarPanel.ShowLastPage

return SelectCarPanel
