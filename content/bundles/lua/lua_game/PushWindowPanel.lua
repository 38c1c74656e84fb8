-- News, once after each login; behind them waits the daily sign-in.
local PushWindowPanel = {}

local car = 10012  -- what there is to tell

local function Find(name) return UIManager.FindChild(PushWindowPanel.view, "Window/" .. name) end

local function Close()
    Menu.Close("PushWindowPanel")
    if GarageSystem.NeedAutoShowSignRewardUI() then GarageSystem.instance:ShowSignRewardUI(true) end
    LuaGameInterface.SetUIGuideNeed2PushWnd(false)
end

local function Go()
    Close()
    GarageSystem.instance:ShowCar(car)
    Menu.Open("GaragePanel")
end

function PushWindowPanel.Awake(view)
    PushWindowPanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    UIManager.SetUIText(Find("Title"), Menu.Text("news_title"))
    UIManager.SetUIText(Find("Text"), Menu.Text("news_text"))
    UIManager.SetUIImage(Find("Picture"), "ui/images/car", tostring(car))
    UIManager.SetChildUIText(Find("Btn_Go"), "Text", Menu.Text("news_go"))
    behaviour:AddClick(Find("Btn_Close"), Close)
    behaviour:AddClick(Find("Btn_Go"), Go)
end

function PushWindowPanel.OnEnable() Menu.Blur(true) end
function PushWindowPanel.OnDisable() Menu.Blur(false) end

return PushWindowPanel
