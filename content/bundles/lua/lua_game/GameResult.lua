-- The result of a single race: everybody in the order of the finish, and how the player drove. Online races fill
-- their own rows.
local GameResult = {}

-- A record is kept once; the button tells that it is.
local function ShowSaved(isSaved)
    local button = UIManager.FindChild(GameResult.view, "SaveRecord_Btn")
    button:GetComponent(Button).interactable = not isSaved
    UIManager.SetChildUIText(button, "Text", isSaved and "已保存" or "保存录像")
end

function GameResult.Awake(view)
    GameResult.view = view
    local save = UIManager.FindChild(view, "SaveRecord_Btn")
    view:GetComponent(LuaBehaviour):AddClick(save, function() ShowSaved(RecordManager.instance:IsCurrentRecordExist()) end)
end

-- In place of another one, which the player chose.
function GameResult.OnRecordSaved()
    if UIManager.instance:GetUI("GameResult") then ShowSaved(true) end
end

-- The view itself writes the player's row first.
function GameResult.OnEnable()
    GameResult.view:GetComponent(LuaBehaviour):LuaInvoke(GameResult.Show, 0.05)
end

-- The race ends with the player, so whoever is behind has not finished.
local function TimeOf(car, player)
    if car.Rank > player.Rank then return GameResultView.Millisecond2String(0) end
    return GameResultView.Millisecond2String(math.floor(car.CarRacingStatisticInfo.FinishTime * 1000))
end

local function NameOf(car, race)
    if car.Rank == race.localCarScript.Rank then return "你" end
    if car.PlayerName ~= "" then return car.PlayerName end
    local name = race.LevelMgr and race.LevelMgr:GetCarName(car.BornID) or ""
    return name ~= "" and name or "车手 " .. car.Rank
end

local function ShowRows(race)
    for _, car in each(race.carList) do
        local row = UIManager.FindChild(GameResult.view, "RankPanel/ResultRankItem" .. (car.Rank - 1))
        if row then
            row:SetActive(true)
            UIManager.FindChild(row, "Own"):SetActive(car.Rank == race.localCarScript.Rank)
            UIManager.SetChildUIText(row, "RankID", tostring(car.Rank))
            UIManager.SetChildUIText(row, "PlayerName", NameOf(car, race))
            UIManager.SetChildUIText(row, "PlayTime", TimeOf(car, race.localCarScript))
        end
    end
end

local function ShowFigures(player)
    local done = player.CarRacingStatisticInfo
    local figures = UIManager.FindChild(GameResult.view, "Figures")
    figures:SetActive(true)
    local function write(name, text) UIManager.SetChildUIText(figures, name .. "/Text", text) end
    write("Drift", string.format("漂移 %d 米", done.AccumulateDistanceOnDrifting))
    write("Nitro", string.format("氮气 %d 次", done.NitroLV1EjectingCount))
    write("Hits", string.format("碰撞 %d 次", done.HitCount))
    write("Speed", string.format("均速 %d", done.FinishSpeedAverage))
    if player.Rank > 6 then return end
    local rank = UIManager.FindChild(GameResult.view, "OwnRank")
    rank:SetActive(true)
    UIManager.SetUIImage(rank, "ui/singlerace", "sp_singlerace_rank_" .. player.Rank)
end

local function IsOnlineRace()
    return GameConfig.Instance.UseNetWork and RaceMode.instance.CurRaceType >= RaceType.eMultiRace
end

function GameResult.Show()
    local race = RaceMode.instance.RaceController
    if not race or not race.isMatchOver or IsOnlineRace() or not race.localCarScript then return end
    UIManager.FindChild(GameResult.view, "Shadow_Btn"):SetActive(true)
    ShowSaved(false)
    ShowRows(race)
    ShowFigures(race.localCarScript)
end

return GameResult
