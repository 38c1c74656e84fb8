-- The hall: the driving car, and the ways to everything.
local MainHallPanel = {}

local ShowWays

local function Find(name) return UIManager.FindChild(MainHallPanel.view, name) end
local function IsOnline() return GameConfig.Instance.UseNetWork end

local function ShowCar()
    CarTitle.Show(Find("Car"), GarageSystem.CarType)
    for _, name in ipairs({ "Btn_Last", "Btn_Next" }) do Find(name):SetActive(not IsOnline()) end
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
        if chapter.unlock == 1 then name = row.name .. " · " .. row.chapterDesc end
        for _, stage in each(chapter.levelId) do
            stars, most = stars + ChapterManager.GetStageInfo(stage).star, most + 3
        end
    end
    UIManager.SetUIText(Find("Btn_Chapter/Chapter"), name)
    UIManager.SetUIText(Find("Btn_Chapter/Stars/Text"), stars .. "/" .. most)
end

function MainHallPanel.Awake(view)
    MainHallPanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    ShowWays = Menu.Ways(view, { { "Btn_Garage", "GaragePanel" }, { "Btn_Role", "RolePanel" }, { "Btn_Shop", "DealerPanel" },
                                 { "Btn_Sign", "SignRewardPanel" } },
                         function(panel) return IsOnline() or panel == "GaragePanel" end)
    UIManager.SetUIText(Find("Btn_Role/Text"), Menu.Text("title_RolePanel"))
    behaviour:AddClick(Find("Btn_Chapter"), function() Menu.Open("ChapterPanel") end)
    behaviour:AddClick(Find("Btn_Last"), function() GarageSystem.instance:ShowLastCar() ShowCar() end)
    behaviour:AddClick(Find("Btn_Next"), function() GarageSystem.instance:ShowNextCar() ShowCar() end)
    behaviour:AddClick(Find("Btn_Race"), function()
        if GameConfig.Instance.UseNetWork then Menu.Open("RaceSelectionPanel") else RaceSelectionPanel.ChooseTrack() end
    end)
end

local refreshing = { "MSG_PROP_CREATECARPART_RES", "MSG_ACTION_CHANGEUSECAR_RES" }

function MainHallPanel.OnEnable()
    ChapterManager.instance.CurRaceMode = EnumRaceMode.eNone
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

function MainHallPanel.OnCarClick() Menu.Open("GaragePanel") end

return MainHallPanel
