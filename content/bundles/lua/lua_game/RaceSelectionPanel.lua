-- Alone against the game's drivers, or against other players.
local RaceSelectionPanel = {}

local function Find(path) return UIManager.FindChild(RaceSelectionPanel.view, path) end

-- The first stage on the track names the opponents.
local function StageOf(map)
    for _, id in each(ChapterManager.instance:StageIds()) do
        if ExcelData.Instance.stageDataDic[id].MapId == map then return ChapterManager.GetStageInfo(id) end
    end
end

local function StartSingleRace(map)
    ChapterManager.instance.CurRaceMode = EnumRaceMode.eNone
    -- Against the stage's own drivers; with a server that kind of race would wait for others.
    RaceMode.instance.CurRaceType = GameConfig.Instance.UseNetWork and RaceType.eSingleRace or RaceType.eRacing
    RaceMode.instance.CurStageInfo = StageOf(map.id)
    LoadingSceneMode.LoadScene(map.scenename)
end

-- The hall goes straight there when there is no server.
function RaceSelectionPanel.ChooseTrack() SelectMapPanel.Ask("race_start", StartSingleRace) end

function RaceSelectionPanel.Awake(view)
    RaceSelectionPanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    behaviour:AddClick(Find("Btn_Single"), RaceSelectionPanel.ChooseTrack)
    behaviour:AddClick(Find("Btn_Online"), function() Menu.Open("RaceRoomPanel") end)
    for part, text in pairs({ Btn_Single = "race_single", Btn_Online = "race_online" }) do
        UIManager.SetUIText(Find(part .. "/Name"), Menu.Text(text))
        UIManager.SetUIText(Find(part .. "/Note"), Menu.Text(text .. "_note"))
    end
end

return RaceSelectionPanel
