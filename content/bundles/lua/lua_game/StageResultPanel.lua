-- After a stage: its stars, what they were for, what was won, and the ways on.
local StageResultPanel = {}

local stage  -- that was driven

local function Find(path) return UIManager.FindChild(StageResultPanel.view, path) end
local function Own(property) return GameManager.Instance:GetMyPlayerInfo():GetPersonPropValue(property) end

local function ShowTasks(tasks)
    UIManager.SetUIText(Find("Tasks/Title"), Campaign.Title(stage))
    for i = 1, 3 do
        local isDone, line = bit.band(tasks, 2 ^ (i - 1)) > 0, Find("Tasks/Task" .. i)
        Find("Stars/Star" .. i .. "/On"):SetActive(isDone)
        line:SetActive(i <= stage.taskData.Count)
        if i <= stage.taskData.Count then
            UIManager.FindChild(line, "Star/On"):SetActive(isDone)
            UIManager.SetChildUIText(line, "Text", "<color=" .. (isDone and "#f2f7ff" or "#9eb0cc") .. ">" .. Campaign.TaskText(stage, i) .. "</color>")
        end
    end
end

-- "P4  01:36:78"
local function ShowPlace(isWon)
    local race = RaceMode.instance.RaceController
    local car = isWon and race and race.localCarScript
    UIManager.SetUIText(Find("Tasks/Place"), car and string.format(Menu.Text("stage_place"), car.Rank,
        TaskModule.ResultTime(math.floor(car.CarRacingStatisticInfo.FinishTime * 1000))) or "")
end

local function ShowPrizes(gains, experience)
    local items = Menu.Items(gains)
    for i = 1, 4 do Campaign.ShowItem(Find("Prizes/Items/Item" .. i), items, i) end
    Find("Prizes/None"):SetActive(#items == 0)
    UIManager.SetUIText(Find("Prizes/Gain"), "+" .. experience)
    local row = ExcelData.Instance.UpgradeDataDic[Own(Enum_Person_Prop.EN_PERSON_PROP_LEVEL)]
    local share = row and row.nextExper > 0 and Own(Enum_Person_Prop.EN_PERSON_PROP_EXPER) / row.nextExper or 1
    Find("Prizes/Experience"):GetComponent(Slider).value = share
end

local function Leave()
    local result = Campaign.Result()
    ChapterManager.instance.PVECompleteState = result and result.isWon and PVECompleteState.ePVESuccess or PVECompleteState.ePVEFail
    ChapterManager.ReturnChapter()
end

function StageResultPanel.GameAgain() Campaign.Start(stage) end

function StageResultPanel.Awake(view)
    StageResultPanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    behaviour:AddClick(Find("Buttons/Btn_Chapter"), Leave)
    behaviour:AddClick(Find("Buttons/Btn_Again"), StageResultPanel.GameAgain)
    behaviour:AddClick(Find("Buttons/Btn_Next"), function() Campaign.Start(Campaign.Next(stage)) end)
end

function StageResultPanel.OnEnable()
    stage = ChapterManager.GetStageInfo(ChapterManager.StageId)
    local result = Campaign.Result() or { isWon = false, tasks = 0, gains = "", experience = 0 }
    UIManager.SetUIImage(Find("Lettering"), "ui/singlerace", result.isWon and "end_finish" or "end_over")
    UIManager.SetUIText(Find("Prizes/None"), Menu.Text(Campaign.Result() and "stage_lost" or "stage_unjudged"))
    ShowTasks(result.tasks)
    ShowPlace(result.isWon)
    ShowPrizes(result.gains, result.experience)
    local next = Campaign.Next(stage)
    Find("Buttons/Btn_Next"):SetActive(result.isWon and next ~= nil and next.unlock == 1)
end

return StageResultPanel
