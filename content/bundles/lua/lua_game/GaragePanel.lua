-- One car after the other: what it can do, and everything that can be done with it.
local GaragePanel = {}

local ShowWays, ShowFigures, watch

local function Find(name) return UIManager.FindChild(GaragePanel.view, name) end
local function Car() return GarageSystem.GetCarPropByType(GarageSystem.CarGarageType) end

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
    Find("CarFigures"):SetActive(car ~= nil)
    if car then ShowFigures(car) end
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
    ShowFigures = CarFigures.For(view)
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
