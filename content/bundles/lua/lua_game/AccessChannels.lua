-- How to get a car that one hasn't got: every way with a word, closed ones with the reason.
local AccessChannels = {}

local ShowWays

local function Find(path) return UIManager.FindChild(AccessChannels.view, path) end

local function Take(_, i)
    Menu.Close("AccessChannels")
    AccessItemsModule.instance:GainItem(i - 1)
end

local function ShowWay(row, way)
    local isOpen = way.error == ""
    local words = way.accessDes:gsub("货柜名字%((.-)%)", "（%1）")  -- a box of the pier: its name is enough
    row:GetComponent(Button).interactable = isOpen
    UIManager.SetChildUIText(row, "Name", "<color=" .. (isOpen and "#f2f7ff" or "#9eb0cc") .. ">" .. words .. "</color>")
    UIManager.SetChildUIText(row, "Note", isOpen and Menu.Text("way_open") or way.error)
    UIManager.FindChild(row, "Lock"):SetActive(not isOpen)
    UIManager.FindChild(row, "Go"):SetActive(isOpen)
end

function AccessChannels.Awake(view)
    AccessChannels.view = view
    ShowWays = Menu.List(view, Find("Ways"), ShowWay, Take)
    view:GetComponent(LuaBehaviour):AddClick(Find("Btn_Close"), function() Menu.Close("AccessChannels") end)
end

-- The garage says which car it is.
function AccessChannels.OnEnable()
    local type, ways = GarageSystem.instance.LockCarType, {}
    for _, way in each(AccessItemsModule.instance:GatherCarAccessChannels(type)) do ways[#ways + 1] = way end
    local car = ExcelData.Instance.carDataDic[type]
    if car then
        UIManager.SetUIText(Find("Car/Name"), car.carName)
        UIManager.SetUIImage(Find("Car/Picture"), "ui/images/car", tostring(car.id))
    end
    Find("Car"):SetActive(car ~= nil)
    ShowWays(ways)
    Find("None"):SetActive(#ways == 0)
end

return AccessChannels
