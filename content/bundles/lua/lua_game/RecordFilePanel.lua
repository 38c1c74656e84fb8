-- The races that the player keeps: to watch, to delete, and, when a new record finds no free place, to replace one of them.
local RecordFilePanel = {}

local isReplacing = false  -- the player chooses what the current record takes the place of

local function Find(path) return UIManager.FindChild(RecordFilePanel.view, path) end

local function MapOf(scene)
    for id, map in each(ExcelData.Instance.AutodromeMapDataDic) do
        if map.scenename == scene then return id, map.mapname end
    end
    return 1, scene
end

local function ShowSlot(index, record)
    local slot = Find("Slots/Slot" .. index)
    UIManager.FindChild(slot, "Free"):SetActive(record == nil)
    if not record then return end
    local id, name = MapOf(record.sceneName)
    UIManager.SetUIImage(UIManager.FindChild(slot, "Picture"), "ui/images/level", "map_" .. id)
    UIManager.SetChildUIText(slot, "Name", name)
    UIManager.SetChildUIText(slot, "Date", record:GetRecordDateString())
    UIManager.SetChildUIText(slot, "Btn_Use/Text", Menu.Text(isReplacing and "record_replace" or "record_watch"))
    UIManager.FindChild(slot, "Btn_Delete"):SetActive(not isReplacing)
end

local function Refresh()
    local records = RecordManager.instance
    local isEmpty = records:RecordFilesNum() == 0
    UIManager.SetChildUIText(Find("Window"), "Title", Menu.Text(isReplacing and "record_choose" or "record_title"))
    Find("Slots"):SetActive(not isEmpty)
    Find("Nothing"):SetActive(isEmpty)
    for index = 0, RecordManager.MAX_RECORD_FILE - 1 do ShowSlot(index, records:GetRecordFileData(index)) end
end

-- A replay has ended by then and shows nothing any more; under a race's result the result is still there.
local function Close()
    local isAfterReplay = isReplacing and RaceMode.instance.CurRaceType == RaceType.eRecordRace
    Menu.Close("RecordFilePanel")
    if isAfterReplay then LuaGameInterface.EnterGarageMode() end
end

local function Replace(index)
    local saved, failed = 131, 132
    local isSaved = RecordManager.instance:SaveRecordFile(index)
    MessageBox.ShowMsgBoxLua(isSaved and saved or failed)
    if not isSaved then return end
    GameResult.OnRecordSaved()
    Close()
end

local function Use(index)
    if isReplacing then return Replace(index) end
    Menu.Close("RecordFilePanel")
    LuaGameInterface.PlayerRecord(index)
end

function RecordFilePanel.Awake(view)
    RecordFilePanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    behaviour:AddClick(Find("Btn_Close"), Close)
    behaviour:AddClick(Find("Nothing/Btn_Go"), Close)
    UIManager.SetChildUIText(Find("Nothing"), "Text", Menu.Text("record_none"))
    UIManager.SetChildUIText(Find("Nothing"), "Btn_Go/Text", Menu.Text("common_ok"))
    for index = 0, RecordManager.MAX_RECORD_FILE - 1 do
        local slot = Find("Slots/Slot" .. index)
        UIManager.SetChildUIText(slot, "Free/Text", Menu.Text("record_free"))
        behaviour:AddClick(UIManager.FindChild(slot, "Btn_Use"), function() Use(index) end)
        behaviour:AddClick(UIManager.FindChild(slot, "Btn_Delete"), function()
            MessageBox.ShowMsgBoxLua(134, nil, nil, function() RecordManager.instance:DeleteRecord(index) Refresh() end, nil, 0)
        end)
    end
end

function RecordFilePanel.OnEnable() Refresh() end
function RecordFilePanel.OnDisable() isReplacing = false end  -- also when the connection is lost

-- All places are taken: the game asks which record the current one replaces.
function RecordFilePanel.OnSaveRecord()
    isReplacing = true
    Menu.Open("RecordFilePanel")
end

return RecordFilePanel
