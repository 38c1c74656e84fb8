-- The hall: the driving car, and the ways to everything.
local MainHallPanel = {}

local track = 1
local chosen, other = "#ffb23e", "#d7e2f5"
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

local function ShowTracks()
    for i = 1, 3 do
        local map = ExcelData.Instance.AutodromeMapDataDic[i]
        local button = Find("Races/Track" .. i)
        button:SetActive(map ~= nil)
        if map then
            local colour = i == track and chosen or other
            UIManager.SetChildUIText(button, "Text", "<color=" .. colour .. ">" .. map.mapname .. "</color>")
        end
    end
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

-- The first stage on the track names the opponents.
local function StageOf(map)
    for _, id in each(ChapterManager.instance:StageIds()) do
        if ExcelData.Instance.stageDataDic[id].MapId == map then return ChapterManager.GetStageInfo(id) end
    end
end

local function Start()
    -- Against the stage's own drivers; with a server that kind of race would wait for others.
    RaceMode.instance.CurRaceType = GameConfig.Instance.UseNetWork and RaceType.eSingleRace or RaceType.eRacing
    RaceMode.instance.CurStageInfo = StageOf(track)
    LoadingSceneMode.LoadScene(ExcelData.Instance.AutodromeMapDataDic[track].scenename)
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
    behaviour:AddClick(Find("Btn_Race"), function() Find("Races"):SetActive(true) ShowTracks() end)
    behaviour:AddClick(Find("Races/Btn_Start"), Start)
    for i = 1, 3 do
        behaviour:AddClick(Find("Races/Track" .. i), function() track = i ShowTracks() end)
    end
end

function MainHallPanel.OnEnable()
    ChapterManager.instance.CurRaceMode = EnumRaceMode.eNone
    for _, name in ipairs(online) do Find(name):SetActive(GameConfig.Instance.UseNetWork) end
    Find("Races"):SetActive(false)
    ShowCar()
    if GameConfig.Instance.UseNetWork then ShowCampaign() end
end

-- The choice of a track closes before the hall is left.
function MainHallPanel.OnBack()
    local isOpen = Find("Races").activeSelf
    Find("Races"):SetActive(false)
    return isOpen
end

function MainHallPanel.OnCarClick() Menu.Open("GaragePanel") end

return MainHallPanel
