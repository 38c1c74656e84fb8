-- Seven days with a reward each; the last one is a car.
local SignRewardPanel = {}

local numerals = { "一", "二", "三", "四", "五", "六", "七" }

local function Find(name) return UIManager.FindChild(SignRewardPanel.view, "Window/" .. name) end
local function IsTaken(day) return math.floor(GarageSystem.CurDateSign / 2 ^ (day - 1)) % 2 == 1 end

local function ShowDay(day)
    local reward = ExcelData.Instance.dailyLoginDataDic[day]
    local item = reward and ExcelData.Instance.propItemDataDic[reward.itemid]
    local box = Find("Day" .. day)
    local isCN = Menu.Text("sign_day"):find("第") ~= nil
    UIManager.SetChildUIText(box, "Day", string.format(Menu.Text("sign_day"), isCN and numerals[day] or tostring(day)))
    UIManager.FindChild(box, "Got"):SetActive(IsTaken(day))
    if not item then return end
    UIManager.SetChildUIText(box, "Name", reward.itemname)
    if day == 7 then return UIManager.SetUIImage(UIManager.FindChild(box, "Picture"), "ui/images/car", tostring(item.tableId)) end
    UIManager.FindChild(box, "Today"):SetActive(day == GarageSystem.CurSignState)
    Menu.ShowItem(UIManager.FindChild(box, "Item"), item, tostring(reward.itemnumcl))
end

-- The game calls it when the server has told the day.
function SignRewardPanel.Init()
    for day = 1, 7 do ShowDay(day) end
    local isDone = IsTaken(GarageSystem.CurSignState)
    UIManager.SetChildUIText(Find("Btn_Sign"), "Text", Menu.Text(isDone and "sign_done" or "sign_now"))
    Find("Btn_Sign"):GetComponent(Button).interactable = not isDone
end

-- The server has given today's reward.
function SignRewardPanel.OnRecvSignResult()
    GarageSystem.ShowTipsOnSign()
    if UIManager.instance:GetUI("SignRewardPanel") then SignRewardPanel.Init() end
end

function SignRewardPanel.Awake(view)
    SignRewardPanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    UIManager.SetUIText(Find("Title"), Menu.Text("sign_title"))
    behaviour:AddClick(Find("Btn_Close"), function() Menu.Close("SignRewardPanel") end)
    behaviour:AddClick(Find("Btn_Sign"), function() Menu.Request("RequestSignIn") end)
end

function SignRewardPanel.OnEnable()
    LuaGameInterface.SetUIGuideNeed2SignWnd(true)
    Menu.Blur(true)
    SignRewardPanel.Init()
end

function SignRewardPanel.OnDisable()
    LuaGameInterface.SetUIGuideNeed2SignWnd(false)
    Menu.Blur(false)
end

return SignRewardPanel
