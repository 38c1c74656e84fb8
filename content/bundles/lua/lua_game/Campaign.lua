-- The campaign between its views: the way into a stage and out of it, and what the server tells that no message of its own
-- carries.
Campaign = {}

local result  -- of the last race; nil until the server has judged it

-- The server: which tasks of a stage the player has ever done, as bits: "101#5;102#3".
function Campaign.SetTasks(list)
    for id, bits in string.gmatch(list, "(%d+)#(%d+)") do
        local stage = ChapterManager.GetStageInfo(tonumber(id))
        if stage then
            stage.task1Star, stage.task2Star, stage.task3Star = bit.band(bits, 1) > 0, bit.band(bits, 2) > 0, bit.band(bits, 4) > 0
        end
    end
end

-- The server: how the race ended, the tasks done in it, and what the player got: "item#count;...".
function Campaign.SetResult(stage, isWon, tasks, gains, experience)
    result = { stage = stage, isWon = isWon, tasks = tasks, gains = gains, experience = experience }
end

function Campaign.Result() return result end

function Campaign.HasTask(stage, i) return stage["task" .. i .. "Star"] end

function Campaign.TaskText(stage, i)
    return TaskModule.StrReplace(stage.taskData[i - 1].TaskDesc, i - 1, stage.StageId)
end

-- "1-2 title"
function Campaign.Title(stage) return stage.stageData.LevelName end

-- The stage that opens when this one is won; nil after the last.
function Campaign.Next(stage)
    local row = stage.stagePVEData
    return row and ChapterManager.GetStageInfo(row.NextId)
end

-- Into the race. The server may refuse.
function Campaign.Start(stage)
    result = nil
    ChapterManager.instance.CurRaceMode = EnumRaceMode.ePVE
    ChapterManager.instance.PVECompleteState = PVECompleteState.ePVEStart
    ChapterManager.CurrentStage, ChapterManager.StageId = stage.StageId, stage.StageId
    RaceMode.instance.CurRaceType = RaceType.ePVERace
    RaceMode.instance.CurStageInfo = stage
    TaskModule.instance:ResetBool()
    Menu.Request("RequestEnterStage", stage.StageId)
end

-- A prize in a control of the kind ui/controls:Item. `items` as Menu.Items gives them; without an i-th one it is hidden.
function Campaign.ShowItem(control, items, i)
    local item = items[i]
    control:SetActive(item ~= nil)
    if not item then return end
    Menu.ShowItem(control, item.row, tostring(item.count))
end

-- The game calls this when the finish has been announced: the closing words, then the result.
function StartPVEDialogEnd()
    LuaGameInterface.StartPVEDialogEnd("ShowStageResult", result ~= nil and result.isWon)
end

function ShowStageResult()
    UIManager.instance:HideUI("SingleRace")
    UIManager.instance:ShowUI("StageResultPanel", "ui/singlerace", GameLayer.PANEL, true)
end

-- Won or lost: the race waits for the server's word.
LuaManager.RegisterLuaFunc(ClientMsgID.MSG_CHAPTER_SYNC_STAGE_INFO_RES, function() LuaGameInterface.OnPVERecvPrize(true) end)
