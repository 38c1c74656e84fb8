-- The garage's first view: choose a car and a track, and go.
local MainHallPanel = {}

local track = 1
local chosen, other = "#ffb23e", "#d7e2f5"

local function Find(name) return UIManager.FindChild(MainHallPanel.view, name) end

local function ShowCar()
    local car = ExcelData.Instance.carDataDic[GarageSystem.CarGarageType]
    if not car then return end
    local about = { "灵巧：弯道里不掉速", "均衡：什么赛道都能跑", "厚重：直道上无人能及" }
    UIManager.SetChildUIText(MainHallPanel.view, "CarName", car.carName)
    UIManager.SetChildUIText(MainHallPanel.view, "CarAbout", about[car.carType] or "")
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

-- The first stage on the track names the opponents.
local function StageOf(map)
    for _, id in each(ChapterManager.instance:StageIds()) do
        if ExcelData.Instance.stageDataDic[id].MapId == map then return ChapterManager.GetStageInfo(id) end
    end
end

local function Start()
    RaceMode.instance.CurRaceType = RaceType.eRacing
    RaceMode.instance.CurStageInfo = StageOf(track)
    LoadingSceneMode.LoadScene(ExcelData.Instance.AutodromeMapDataDic[track].scenename)
end

function MainHallPanel.Awake(view)
    MainHallPanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    behaviour:AddClick(Find("Btn_Last"), function() GarageSystem.instance:ShowLastCar() ShowCar() end)
    behaviour:AddClick(Find("Btn_Next"), function() GarageSystem.instance:ShowNextCar() ShowCar() end)
    behaviour:AddClick(Find("Races/Btn_Start"), Start)
    for i = 1, 3 do
        behaviour:AddClick(Find("Races/Track" .. i), function() track = i ShowTracks() end)
    end
end

function MainHallPanel.OnEnable()
    ShowCar()
    ShowTracks()
end

function MainHallPanel.OnCarClick() end

return MainHallPanel
