-- Who the player is, how the last match went, and the way to the kept replays.
local InformationMainPanel = {}

local function Find(path) return UIManager.FindChild(InformationMainPanel.view, path) end

local function ShowFigure(path, caption, text)
    local line = Find(path)
    UIManager.SetChildUIText(line, "Caption", Menu.Text(caption))
    UIManager.SetChildUIText(line, "Figure", text)
end

local function ShowPlayer()
    local isOnline = GameConfig.Instance.UseNetWork
    UIManager.SetUIText(Find("Player/Name"), isOnline and PlayerInfo.PlayerName() or Menu.Text("player_offline"))
    Find("Player/Figures"):SetActive(isOnline)
    if not isOnline then return end
    local function own(property) return tostring(PlayerInfo.GetPersonPropValue(property)) end
    ShowFigure("Player/Figures/Level", "info_level", own(Enum_Person_Prop.EN_PERSON_PROP_LEVEL))
    ShowFigure("Player/Figures/Races", "info_races", own(Enum_Person_Prop.EN_PERSON_PROP_TOTAL_GAME_PLAYED))
    ShowFigure("Player/Figures/Score", "info_score", own(Enum_Person_Prop.EN_PERSON_PROP_RANK_SCORE))
end

local function ShowLastMatch()
    local player = PlayerInfo.GetPlayerInfoFromDic()
    local match = player and player.matchRecordData
    local map = match and ExcelData.Instance.AutodromeMapDataDic[match.mapID]
    local own = match and match.matchRecordPlayerData
    local isKnown = map ~= nil and own ~= nil
    Find("Last/Match"):SetActive(isKnown)
    Find("Last/Nothing"):SetActive(not isKnown)
    if not isKnown then return end
    UIManager.SetUIImage(Find("Last/Match/Picture"), "ui/images/level", "map_" .. match.mapID)
    UIManager.SetUIText(Find("Last/Match/Facts/Track"), map.mapname)
    ShowFigure("Last/Match/Facts/Rank", "race_rank", tostring(own.ranking))
    ShowFigure("Last/Match/Facts/Time", "race_time", PVPResultView.Millisecond2String(own.useTickCount))
    UIManager.SetUIText(Find("Last/Match/Facts/Date"), os.date("%Y/%m/%d %H:%M", match.createTime))
    Find("Last/Match/Facts/Best"):SetActive(own.isNewRecord)
end

function InformationMainPanel.Awake(view)
    InformationMainPanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    behaviour:AddClick(Find("Btn_Records"), function() Menu.Open("RecordFilePanel") end)
    behaviour:AddClick(Find("Last/Nothing/Btn_Go"), function()
        if GameConfig.Instance.UseNetWork then Menu.Open("RaceRoomPanel") else Menu.Back() end
    end)
    UIManager.SetUIText(Find("Btn_Records/Text"), Menu.Text("record_title"))
    UIManager.SetUIText(Find("Last/Title"), Menu.Text("info_last"))
    UIManager.SetUIText(Find("Last/Nothing/Text"), Menu.Text("info_none"))
    UIManager.SetUIText(Find("Last/Nothing/Btn_Go/Text"), Menu.Text("info_race"))
    UIManager.SetUIText(Find("Last/Match/Facts/Best/Text"), Menu.Text("info_best"))
end

function InformationMainPanel.OnEnable()
    ShowPlayer()
    ShowLastMatch()
end

return InformationMainPanel
