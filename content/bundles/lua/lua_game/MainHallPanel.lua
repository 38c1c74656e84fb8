-- The hall: the driving car, and the ways to everything.
local MainHallPanel = {}

local online = { "Btn_Role", "Btn_Shop", "Btn_Sign", "Btn_Chapter" }

local function Find(name) return UIManager.FindChild(MainHallPanel.view, name) end

local function ShowCar()
    local car = ExcelData.Instance.carDataDic[GarageSystem.CarGarageType]
    if not car then return end
    UIManager.SetUIText(Find("Car/Line/CarName"), car.carName)
    UIManager.SetUIText(Find("Car/CarAbout"), Menu.Text("car_kind_" .. car.carType))
    local figures = GarageSystem.GetCarPropByType(car.id)
    local score = figures and math.floor(figures:GetDataOrigin(4) + figures:GetDataRefit(4)) or 0
    Find("Car/Line/Score"):SetActive(score > 0)
    UIManager.SetUIText(Find("Car/Line/Score"), tostring(score))
end

-- The campaign stage that waits next, and the stars won so far.
local function ShowCampaign()
    local campaign = ChapterManager.instance
    local stars, most, name = 0, 0, ""
    for _, id in each(campaign:ChapterIds()) do
        local chapter = ChapterManager.GetChapterInfo(id)
        local row = ExcelData.Instance.chapterDataDic[id]
        if chapter.unlock == 1 then name = row.name .. " " .. row.chapterDesc end
        for _, stage in each(chapter.levelId) do
            stars, most = stars + ChapterManager.GetStageInfo(stage).star, most + 3
        end
    end
    UIManager.SetUIText(Find("Btn_Chapter/Chapter"), name)
    UIManager.SetUIText(Find("Btn_Chapter/Stars/Text"), stars .. "/" .. most)
end

function MainHallPanel.Awake(view)
    MainHallPanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    local ways = { Btn_Garage = "GaragePanel", Btn_Role = "RolePanel", Btn_Shop = "DealerPanel", Btn_Sign = "SignRewardPanel",
                   Btn_Chapter = "ChapterPanel" }
    for button, panel in pairs(ways) do
        behaviour:AddClick(Find(button), function() Menu.Open(panel) end)
    end
    behaviour:AddClick(Find("Btn_Last"), function() GarageSystem.instance:ShowLastCar() ShowCar() end)
    behaviour:AddClick(Find("Btn_Next"), function() GarageSystem.instance:ShowNextCar() ShowCar() end)
    behaviour:AddClick(Find("Btn_Race"), function()
        if GameConfig.Instance.UseNetWork then Menu.Open("RaceSelectionPanel") else RaceSelectionPanel.ChooseTrack() end
    end)
end

function MainHallPanel.OnEnable()
    ChapterManager.instance.CurRaceMode = EnumRaceMode.eNone
    for _, name in ipairs(online) do Find(name):SetActive(GameConfig.Instance.UseNetWork) end
    ShowCar()
    if GameConfig.Instance.UseNetWork then ShowCampaign() end
end

function MainHallPanel.OnCarClick() Menu.Open("GaragePanel") end

return MainHallPanel
