-- The newbie race again. It leads back to the hall.
local StandAloneChapterPanel = {}

local newbieStage = 18001

function StandAloneChapterPanel.Awake(view)
    local function Find(path) return UIManager.FindChild(view, path) end
    view:GetComponent(LuaBehaviour):AddClick(Find("Stage/Btn_Start"), function()
        ChapterManager.instance.CurRaceMode = EnumRaceMode.eNone
        LuaGameInterface.EnterNoobGuide()
    end)
    UIManager.SetUIText(Find("Stage/Btn_Start/Text"), Menu.Text("newbie_again"))
    local stage = ExcelData.Instance.stageDataDic[newbieStage]
    if not stage then return end
    local map = ExcelData.Instance.AutodromeMapDataDic[stage.MapId]
    UIManager.SetUIText(Find("Stage/Name"), string.match(stage.LevelName, " (.*)") or stage.LevelName)
    UIManager.SetUIText(Find("Stage/Track"), map and map.mapname or "")
    UIManager.SetUIText(Find("Stage/About"), stage.LevelDesc)
end

return StandAloneChapterPanel
