-- One car after the other: what it can do, and everything that can be done with it.
local GaragePanel = {}

-- Figures that fill their bar; no car with the best parts reaches them.
local bars = { { "Speed", 1300 }, { "Acceleration", 900 }, { "Handling", 1600 }, { "Nitro", 1100 } }
local ShowWays, watch

local function Find(name) return UIManager.FindChild(GaragePanel.view, name) end
local function Car() return GarageSystem.GetCarPropByType(GarageSystem.CarGarageType) end

local function ShowFigures(car)
    Find("Figures"):SetActive(car ~= nil and not Find("Data").activeSelf)
    if not car then return end
    for i, bar in ipairs(bars) do
        local line = Find("Figures/" .. bar[1])
        local own, parts = car:GetDataOrigin(i - 1), car:GetDataRefit(i - 1)
        UIManager.SetChildUIText(line, "Figure", string.format("%.0f", own + parts))
        UIManager.FindChild(line, "Bar/Fill"):GetComponent(Image).fillAmount = own / bar[2]
        UIManager.FindChild(line, "Bar/More"):GetComponent(Image).fillAmount = (own + parts) / bar[2]
    end
end

local function ShowData(car)
    local data = car.secondLvPerformData
    local function figure(name, text) UIManager.SetChildUIText(Find("Data/" .. name), "Figure", text) end
    figure("Top", string.format("%.0f", data.speedMax))
    figure("Possible", string.format("%.0f", data.possibleSpeedMax))
    figure("Boost", string.format("+%.0f%%", data.boostPercent * 100))
    figure("Steer", string.format("%.1f", data.normalSteer))
    local shares = {}
    for i, bar in ipairs(bars) do shares[i] = (car:GetDataOrigin(i - 1) + car:GetDataRefit(i - 1)) / bar[2] * 100 end
    Find("Data/Radar/Shape"):GetComponent(UIRadar):ResetData(shares)
    Find("Data/Marks"):GetComponent(UISpeedMaxLine):ResetLine(data.speedMax, data.possibleSpeedMax)
end

-- One's own car can be driven; another one says how to get it.
local function ShowDrive(car)
    local isDriven = car ~= nil and car.idCar ~= "" and car.idCar == GarageSystem.CarID
    local isOwned = car ~= nil and not car.locked
    local text = isDriven and "car_driven" or isOwned and "car_drive" or Menu.Exists("AccessChannels") and "car_ways" or "car_not_owned"
    UIManager.SetChildUIText(Find("Btn_Drive"), "Text", Menu.Text(text))
    Find("Btn_Drive"):GetComponent(Button).interactable = text == "car_drive" or text == "car_ways"
    Find("Locked"):SetActive(car ~= nil and not isOwned and GameConfig.Instance.UseNetWork)
    if car then UIManager.SetChildUIText(Find("Locked"), "Text", CarTitle.Source(car.carType)) end
end

local function Show()
    local car = Car()
    CarTitle.Show(Find("Car"), GarageSystem.CarGarageType)
    ShowFigures(car)
    if car and Find("Data").activeSelf then ShowData(car) end
    ShowDrive(car)
    ShowWays()
    Find("Btn_Drive"):SetActive(GameConfig.Instance.UseNetWork)
end

-- The ring turns while a car is on its way; one that can't come is named.
local function Watch()
    local isLoading = GarageSystem.instance:IsCurCarLoading()
    if not isLoading then Find("Loading"):SetActive(false) end
    local isMissing = not isLoading and not GarageSystem.CurCar
    Find("Missing"):SetActive(isMissing)
    if not isMissing then return end
    local row = CarTitle.Row(GarageSystem.CarGarageType)
    UIManager.SetUIText(Find("Missing"), row and string.format(Menu.Text("car_missing"), row.carName) or Menu.Text("car_none"))
end

local function Drive()
    local car = Car()
    if car.locked then
        GarageSystem.instance.LockCarType = car.carType
        return Menu.Open("AccessChannels")
    end
    ServerTimeoutHandler.instance:WaitingServer(10)
    GarageSystem.instance:GetDriveBtn()
end

function GaragePanel.Awake(view)
    GaragePanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    local isOnline = GameConfig.Instance.UseNetWork
    ShowWays = Menu.Ways(view, { { "Btn_Items", "StoragePanel" }, { "Btn_Refit", "RefitPanel" }, { "Btn_Paint", "CoatingPartPanel" },
                                 { "Btn_View", "ViewCarPanel" }, { "Btn_List", "SelectCarPanel" } },
                         function(panel)
                             local car = Car()
                             if panel == "SelectCarPanel" or panel == "ViewCarPanel" then return true end
                             return isOnline and (panel == "StoragePanel" or car ~= nil and not car.locked)
                         end)
    behaviour:AddClick(Find("Btn_Last"), function() GarageSystem.instance:ShowLastCar() Show() end)
    behaviour:AddClick(Find("Btn_Next"), function() GarageSystem.instance:ShowNextCar() Show() end)
    behaviour:AddClick(Find("Btn_Drive"), Drive)
    behaviour:AddClick(Find("Btn_Data"), function() Find("Data"):SetActive(not Find("Data").activeSelf) Show() end)
end

local refreshing = { "MSG_PROP_CREATECARPART_RES", "MSG_ACTION_CHANGEUSECAR_RES", "MSG_ACTION_CARLIST_BASESHOW_RES",
                     "MSG_CAR_SENDBUILDCARDATA_RES", "MSG_CAR_UPDATEPROPERTY_RES" }

function GaragePanel.OnEnable()
    Show()
    watch = LuaManager.instance:StartTimer(0.1, 0, Watch)
    for _, id in ipairs(refreshing) do LuaManager.RegisterLuaFunc(ClientMsgID[id], Show) end
end

function GaragePanel.OnDisable()
    LuaManager.instance:StopTimer(watch)
    for _, id in ipairs(refreshing) do LuaManager.UnRegisterLuaFunc(ClientMsgID[id], Show) end
end

function GaragePanel.OnDestroy() GaragePanel.view = nil end

-- The figures close before the garage is left.
function GaragePanel.OnBack()
    local isOpen = Find("Data").activeSelf
    Find("Data"):SetActive(false)
    if isOpen then Show() end
    return isOpen
end

-- The game tells these also while the view is closed.
function GaragePanel.OpenFX_loading()
    if GaragePanel.view then Find("Loading"):SetActive(true) end
end
function GaragePanel.CloseFX_loading()
    if GaragePanel.view then Find("Loading"):SetActive(false) end
end
function GaragePanel.C_DriveResponse() end  -- the server's answer shows it

function GaragePanel.OnCarClick() Menu.Open("ViewCarPanel") end

-- A way to a car leads into the campaign.
function GaragePanel.OnAccessBtnClick()
    if Menu.Exists("ChapterPanel") then Menu.Open("ChapterPanel") end
end

return GaragePanel
