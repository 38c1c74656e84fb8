-- The campaign's chapters, each a map with stages and three boxes that open with enough stars.
local ChapterPanel = {}

local blue, orange, grey, dark = Color(0.18, 0.44, 0.88, 1), Color(1, 0.62, 0.11, 1), Color(0.35, 0.39, 0.49, 1), Color(0.23, 0.29, 0.45, 1)

local shown     -- the chapter
local selected  -- the stage whose details are open
local stages, pattern = {}  -- a copy takes over its pattern's clicks: this one has none

local function Find(path) return UIManager.FindChild(ChapterPanel.view, path) end
local function Campaigns() return ChapterManager.instance end
local function Paint(control, colour) control:GetComponent(Image).color = colour end
local function Coloured(text, colour) return "<color=" .. colour .. ">" .. text .. "</color>" end

local function PlaceOf(id)
    return Campaigns():GetChapterOrder(shown.chapterData.id) .. "-" .. Campaigns():GetStageOrder(shown.chapterData.id, id)
end

-- --- a stage's details ----------------------------------------------------------------------------------------------

-- What the stage still gives: money each time, the rest once. Who has won it may enter the next one.
local function Prizes(stage)
    local order, counts = {}, {}
    local function Add(item, count)
        if item <= 0 then return end
        if not counts[item] then order[#order + 1] = item end
        counts[item] = (counts[item] or 0) + count
    end
    local row = stage.stagePVEData
    if row then Add(row.LevelRewardCurrType, row.LevelRewardCurrValue) end
    local next = Campaign.Next(stage)
    if stage.star == 0 and not (next and next.unlock == 1) then
        for _, entry in each(stage.lootGlobalPoolList) do Add(entry[0], entry[1]) end
    end
    for i, reward in each(stage.taskRewardData) do
        if not Campaign.HasTask(stage, i + 1) then
            Add(reward.TaskRewardCurrType, reward.TaskRewardCurrValue)
            Add(reward.TaskRewardItemId01, reward.TaskRewardItemNum01)
        end
    end
    for i, item in ipairs(order) do order[i] = item .. "#" .. counts[item] end
    return Menu.Items(table.concat(order, ";"))
end

local function ShowDetail(stage)
    selected = stage
    Find("StageDetailPanel"):SetActive(stage ~= nil)
    Find("Btn_Next"):SetActive(stage == nil and Campaigns():GetChapterOrder(shown.chapterData.id) < Campaigns():ChapterIds().Count)
    if not stage then return end
    local panel = Find("StageDetailPanel")
    UIManager.SetChildUIText(panel, "Title", Campaign.Title(stage))
    UIManager.SetUIImage(Find("StageDetailPanel/Picture"), "ui/images/level", "map_" .. stage.stageData.MapId)
    UIManager.SetChildUIText(panel, "Picture/Track", stage.autodromeMapData and stage.autodromeMapData.mapname or "")
    UIManager.SetChildUIText(panel, "Picture/About", stage.stageData.LevelDesc)
    for i = 1, 3 do
        local line = Find("StageDetailPanel/Task" .. i)
        line:SetActive(i <= stage.taskData.Count)
        if i <= stage.taskData.Count then
            UIManager.SetChildUIText(line, "Text", Campaign.TaskText(stage, i))
            UIManager.FindChild(line, "Star/On"):SetActive(Campaign.HasTask(stage, i))
        end
    end
    local prizes = Prizes(stage)
    for i = 1, 4 do Campaign.ShowItem(Find("StageDetailPanel/Prizes/Prize" .. i), prizes, i) end
end

local function PressStage(id)
    local stage = ChapterManager.GetStageInfo(id)
    if stage.unlock == 1 then return ShowDetail(stage) end
    for place, other in each(shown.levelId) do
        if other == id and place > 0 then return Menu.Hint(Menu.Text("stage_needs"):format(PlaceOf(shown.levelId[place - 1]))) end
    end
    Menu.Hint(Menu.Text("chapter_closed"))
end

-- --- the map --------------------------------------------------------------------------------------------------------

local function Stage(i)
    if not stages[i] then
        stages[i] = Find("Stages/Stage" .. i) or SceneObject.Instantiate(pattern, pattern.transform.parent)
        stages[i].name = "Stage" .. i
        ChapterPanel.view:GetComponent(LuaBehaviour):AddClick(stages[i], function() PressStage(shown.levelId[i - 1]) end)
    end
    return stages[i]
end

-- Blue once it was won, orange when it is next, grey while it is closed.
local function ShowStage(i, id)
    local control, stage = Stage(i), ChapterManager.GetStageInfo(id)
    control:SetActive(stage ~= nil)
    if not stage then return end
    if i <= shown.coordinate.Count then control.transform.anchoredPosition = shown.coordinate[i - 1] end
    local isOpen, isNext = stage.unlock == 1, stage.unlock == 1 and stage.star == 0
    Paint(UIManager.FindChild(control, "Disc"), isNext and orange or isOpen and blue or grey)
    UIManager.FindChild(control, "Number"):SetActive(isOpen)
    UIManager.SetChildUIText(control, "Number", Coloured(PlaceOf(id), isNext and "#211203" or "#ffffff"))
    UIManager.FindChild(control, "Lock"):SetActive(not isOpen)
    UIManager.FindChild(control, "Stars"):SetActive(isOpen)
    for star = 1, 3 do UIManager.FindChild(control, "Stars/Star" .. star .. "/On"):SetActive(stage.star >= star) end
end

local function Stars()
    local stars, most = 0, 0
    for _, id in each(shown.levelId) do
        local stage = ChapterManager.GetStageInfo(id)
        if stage then stars, most = stars + stage.star, most + 3 end
    end
    return stars, most
end

local function BoxPrice(i) return shown.chapterPVEData and shown.chapterPVEData["chapterLootNumLV" .. i] or 0 end

local function BoxText(i)
    local list = {}
    for _, entry in each(shown.lootGlobalPoolList[i - 1]) do
        local row = ExcelData.Instance.propItemDataDic[entry[0]]
        if row then list[#list + 1] = row.name .. " ×" .. entry[1] end
    end
    return table.concat(list, "、")
end

local function ShowBoxes(stars, most)
    UIManager.SetUIText(Find("Boxes/Count"), stars .. "/" .. most)
    Find("Boxes/Progress"):GetComponent(Slider).value = most > 0 and stars / most or 0
    for i = 1, 3 do
        local box, waits, isTaken = Find("Boxes/Box" .. i), not Campaigns():IsCanotGetPrize(i), not Campaigns():IsCanotGetPrize(i + 3)
        box:SetActive(BoxPrice(i) > 0)
        UIManager.SetChildUIText(box, "Count", tostring(BoxPrice(i)))
        Paint(box, waits and orange or dark)
        Paint(UIManager.FindChild(box, "Icon"), waits and Color(0.13, 0.07, 0.01, 1) or Color(0.95, 0.97, 1, 1))
        UIManager.FindChild(box, "New"):SetActive(waits)
        UIManager.FindChild(box, "Opened"):SetActive(isTaken)
    end
end

local function PressBox(i)
    if not Campaigns():IsCanotGetPrize(i) then return Menu.Request("RequestChapterBox", shown.chapterData.id, i) end
    if not Campaigns():IsCanotGetPrize(i + 3) then return Menu.Hint(Menu.Text("box_taken"):format(BoxText(i))) end
    Menu.Hint(Menu.Text("box_needs"):format(BoxPrice(i), BoxText(i)))
end

local function Show(id)
    shown = ChapterManager.GetChapterInfo(id)
    ChapterManager.CurrentChapter = id
    local row = shown.chapterData
    UIManager.SetUIImage(Find("Map"), "ui/chapter", row.resName)
    UIManager.SetUIText(Find("Head/Chapter"), row.name)
    UIManager.SetUIText(Find("Head/Name"), row.chapterDesc)
    for i, stage in each(shown.levelId) do ShowStage(i + 1, stage) end
    for i = shown.levelId.Count + 1, #stages do stages[i]:SetActive(false) end
    ShowBoxes(Stars())
    Find("Btn_Last"):SetActive(Campaigns():GetChapterOrder(id) > 1)
    ShowDetail(nil)
end

local function Turn(by)
    local ids = Campaigns():ChapterIds()
    local place = Campaigns():GetChapterOrder(shown.chapterData.id) - 1 + by
    if place >= 0 and place < ids.Count then Show(ids[place]) end
end

local function Refresh() Show(shown.chapterData.id) end

-- Where somebody wanted to go, or where the player was last.
local function First()
    local campaign = Campaigns()
    local wanted = campaign.ChapterId
    campaign.ChapterId = 0
    if ChapterManager.GetChapterInfo(wanted) then return wanted end
    wanted = campaign:GetChapterIdByStageId(ChapterManager.CurrentStage)
    return wanted > 0 and wanted or campaign:ChapterIds()[0]
end

-- --- the view's life ------------------------------------------------------------------------------------------------

function ChapterPanel.Awake(view)
    ChapterPanel.view, stages = view, {}
    local behaviour = view:GetComponent(LuaBehaviour)
    local first = Find("Stages/Stage1")
    pattern = SceneObject.Instantiate(first, first.transform.parent)
    pattern:SetActive(false)
    for i = 1, 3 do
        Stage(i)
        behaviour:AddClick(Find("Boxes/Box" .. i), function() PressBox(i) end)
    end
    behaviour:AddClick(Find("Btn_StandAlone"), function() Menu.Open("StandAloneChapterPanel") end)
    UIManager.SetUIText(Find("Btn_StandAlone/Text"), Menu.Text("title_StandAloneChapterPanel"))
    behaviour:AddClick(Find("Btn_Last"), ChapterPanel.OnLastChapter)
    behaviour:AddClick(Find("Btn_Next"), ChapterPanel.OnNextChapter)
    behaviour:AddClick(Find("StageDetailPanel/Btn_Start"), function() Campaign.Start(selected) end)
end

function ChapterPanel.OnEnable()
    Show(First())
    LuaManager.RegisterLuaFunc(ClientMsgID.MSG_CHAPTER_SYNC_STAGE_INFO_RES, Refresh)
end

function ChapterPanel.OnDisable() LuaManager.UnRegisterLuaFunc(ClientMsgID.MSG_CHAPTER_SYNC_STAGE_INFO_RES, Refresh) end

function ChapterPanel.OnAnswer(call, gains)
    if call ~= "RequestChapterBox" then return end
    Refresh()
    Shop.ShowNewCar(gains)
end

-- The details close before the chapters are left.
function ChapterPanel.OnBack()
    local isOpen = selected ~= nil
    ShowDetail(nil)
    return isOpen
end

function ChapterPanel.OnNextChapter() Turn(1) end
function ChapterPanel.OnLastChapter() Turn(-1) end

return ChapterPanel
