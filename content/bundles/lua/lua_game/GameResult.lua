-- The result of a race without a server: everybody in the order of the finish. Online races fill their own rows.
local GameResult = {}

function GameResult.Awake(view)
    GameResult.view = view
end

-- The view itself writes the player's row first.
function GameResult.OnEnable()
    GameResult.view:GetComponent(LuaBehaviour):LuaInvoke(GameResult.ShowRanks, 0.05)
end

-- The race ends with the player, so whoever is behind has not finished.
local function TimeOf(car, player)
    if car.Rank > player.Rank then return GameResultView.Millisecond2String(0) end
    return GameResultView.Millisecond2String(math.floor(car.CarRacingStatisticInfo.FinishTime * 1000))
end

local function NameOf(car, player, race)
    if car.Rank == player.Rank then return "<color=#ffc531>你</color>" end
    if car.PlayerName ~= "" then return car.PlayerName end
    local name = race.LevelMgr and race.LevelMgr:GetCarName(car.BornID) or ""
    return name ~= "" and name or "车手 " .. car.Rank
end

function GameResult.ShowRanks()
    local race = RaceMode.instance.RaceController
    if not race or not race.isMatchOver or GameConfig.Instance.UseNetWork or not race.localCarScript then return end
    UIManager.FindChild(GameResult.view, "Shadow_Btn"):SetActive(true)
    for _, car in each(race.carList) do
        local row = UIManager.FindChild(GameResult.view, "RankPanel/ResultRankItem" .. (car.Rank - 1))
        if row then
            row:SetActive(true)
            UIManager.SetChildUIText(row, "RankID", tostring(car.Rank))
            UIManager.SetChildUIText(row, "PlayerName", NameOf(car, race.localCarScript, race))
            UIManager.SetChildUIText(row, "PlayTime", TimeOf(car, race.localCarScript))
        end
    end
end

return GameResult
