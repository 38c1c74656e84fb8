-- The hall: the driving car, and the ways to everything.
local MainHallPanel = {}

local track = 1
local chosen, other = "#ffb23e", "#d7e2f5"
local ShowWays

local function Find(name) return UIManager.FindChild(MainHallPanel.view, name) end
local function IsOnline() return GameConfig.Instance.UseNetWork end

local function ShowCar()
    CarTitle.Show(Find("Car"), GarageSystem.CarType)
    for _, name in ipairs({ "Btn_Last", "Btn_Next" }) do Find(name):SetActive(not IsOnline()) end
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
    local isOpen = IsOnline() and Menu.Exists("ChapterPanel")
    Find("Btn_Chapter"):SetActive(isOpen)
    if not isOpen then return end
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
    RaceMode.instance.CurRaceType = IsOnline() and RaceType.eSingleRace or RaceType.eRacing
    RaceMode.instance.CurStageInfo = StageOf(track)
    LoadingSceneMode.LoadScene(ExcelData.Instance.AutodromeMapDataDic[track].scenename)
end

-- Until there is a view for all kinds of races, one chooses a track here.
local function Race()
    if Menu.Exists("RaceSelectionPanel") then return Menu.Open("RaceSelectionPanel") end
    Find("Races"):SetActive(true)
    ShowTracks()
end

function MainHallPanel.Awake(view)
    MainHallPanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    ShowWays = Menu.Ways(view, { { "Btn_Garage", "GaragePanel" }, { "Btn_Role", "RolePanel" }, { "Btn_Shop", "DealerPanel" },
                                 { "Btn_Sign", "SignRewardPanel" } },
                         function(panel) return IsOnline() or panel == "GaragePanel" end)
    behaviour:AddClick(Find("Btn_Chapter"), function() Menu.Open("ChapterPanel") end)
    behaviour:AddClick(Find("Btn_Last"), function() GarageSystem.instance:ShowLastCar() ShowCar() end)
    behaviour:AddClick(Find("Btn_Next"), function() GarageSystem.instance:ShowNextCar() ShowCar() end)
    behaviour:AddClick(Find("Btn_Race"), Race)
    behaviour:AddClick(Find("Races/Btn_Start"), Start)
    for i = 1, 3 do
        behaviour:AddClick(Find("Races/Track" .. i), function() track = i ShowTracks() end)
    end
end

local refreshing = { "MSG_PROP_CREATECARPART_RES", "MSG_ACTION_CHANGEUSECAR_RES" }

function MainHallPanel.OnEnable()
    ChapterManager.instance.CurRaceMode = EnumRaceMode.eNone
    Find("Races"):SetActive(false)
    ShowWays()
    MainHallPanel.OnAnswer()
    ShowCar()
    ShowCampaign()
    if GarageSystem.CurCar and GarageSystem.CarGarageType ~= GarageSystem.CarType then GarageSystem.instance:ShowHarvestCar() end
    for _, id in ipairs(refreshing) do LuaManager.RegisterLuaFunc(ClientMsgID[id], ShowCar) end
end

function MainHallPanel.OnDisable()
    for _, id in ipairs(refreshing) do LuaManager.UnRegisterLuaFunc(ClientMsgID[id], ShowCar) end
end

-- Also when the player has signed in before it.
function MainHallPanel.OnAnswer() Find("Btn_Sign/New"):SetActive(GarageSystem.NeedAutoShowSignRewardUI()) end

-- The choice of a track closes before the hall is left.
function MainHallPanel.OnBack()
    local isOpen = Find("Races").activeSelf
    Find("Races"):SetActive(false)
    return isOpen
end

function MainHallPanel.OnCarClick() Menu.Open("GaragePanel") end

return MainHallPanel
