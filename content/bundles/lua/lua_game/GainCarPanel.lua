-- New cars, one after the other, where they will stand from now on. News about others come after them.
local GainCarPanel = {}

local patience = 5  -- s until the server must have told of the car
local shown, waited, wait
local heldNews, isSeen  -- the news waits below; all cars were seen, and only the news keeps the player here

local function Find(name) return UIManager.FindChild(GainCarPanel.view, name) end

local function Show(car)
    shown = car.carType
    GarageSystem.instance:ShowCar(shown)
    CarTitle.Show(Find("Car"), shown)
    Find("Banner"):SetActive(true)
    Find("Btn_Next"):SetActive(true)
end

-- The reward may be told before the car.
local function Wait()
    local cars = GarageSystem.instance:GetNewGainCars()
    waited = waited + 0.1
    if cars.Count == 0 and waited < patience then return end
    LuaManager.instance:StopTimer(wait)
    if cars.Count > 0 then Show(cars[0]) else Menu.Back() end
end

local function IsOpen(window) return UIManager.instance:GetUI(window) ~= nil end

-- The first steps through the menus begin in the hall: whoever goes there has read everything else.
local function WaitForNews()
    if IsOpen("PushWindowPanel") or IsOpen("SignRewardPanel") then return end
    LuaManager.instance:StopTimer(wait)
    Menu.Back()
end

local function Leave()
    Find("Btn_Next"):SetActive(false)
    if not heldNews then return Menu.Back() end
    heldNews, isSeen = false, true
    Menu.Open("PushWindowPanel")
    wait = LuaManager.instance:StartTimer(0.1, 0, WaitForNews)
end

local function Next()
    GarageSystem.ShowGainCarFinished(shown)
    local cars = GarageSystem.instance:GetNewGainCars()
    if cars.Count > 0 then Show(cars[0]) else Leave() end
end

function GainCarPanel.Awake(view)
    GainCarPanel.view = view
    heldNews, isSeen = false, false
    UIManager.SetChildUIText(Find("Banner"), "Text", Menu.Text("gain_title"))
    UIManager.SetChildUIText(Find("Btn_Next"), "Text", Menu.Text("gain_next"))
    view:GetComponent(LuaBehaviour):AddClick(Find("Btn_Next"), Next)
end

function GainCarPanel.OnEnable()
    if isSeen and GarageSystem.instance:GetNewGainCars().Count == 0 then
        wait = LuaManager.instance:StartTimer(0.1, 0, WaitForNews)
        return
    end
    isSeen, heldNews = false, IsOpen("PushWindowPanel")
    UIManager.instance:HideUI("PushWindowPanel")
    for _, name in ipairs({ "Car", "Banner", "Btn_Next" }) do Find(name):SetActive(false) end
    waited = 0
    wait = LuaManager.instance:StartTimer(0.1, 0, Wait)
end

function GainCarPanel.OnDisable() LuaManager.instance:StopTimer(wait) end

-- Whoever goes back has seen it as well.
function GainCarPanel.OnBack()
    if not Find("Btn_Next").activeSelf then return false end
    Next()
    return true
end

return GainCarPanel
