-- How to get a car that one hasn't got: every way with a word, closed ones with the reason.
local AccessChannels = {}

local rows = {}

local function Find(path) return UIManager.FindChild(AccessChannels.view, path) end

local function Take(i)
    Menu.Close("AccessChannels")
    AccessItemsModule.instance:GainItem(i - 1)
end

local function Row(i)
    if not rows[i] then
        rows[i] = Find("Ways/Way" .. i) or SceneObject.Instantiate(rows[1], rows[1].transform.parent)
        rows[i].name = "Way" .. i
        AccessChannels.view:GetComponent(LuaBehaviour):AddClick(rows[i], function() Take(i) end)
    end
    return rows[i]
end

local function ShowWay(row, way)
    local isOpen = way.error == ""
    row:SetActive(true)
    row:GetComponent(Button).interactable = isOpen
    UIManager.SetChildUIText(row, "Name", "<color=" .. (isOpen and "#f2f7ff" or "#9eb0cc") .. ">" .. way.accessDes .. "</color>")
    UIManager.SetChildUIText(row, "Note", isOpen and Menu.Text("way_open") or way.error)
    UIManager.FindChild(row, "Lock"):SetActive(not isOpen)
    UIManager.FindChild(row, "Go"):SetActive(isOpen)
end

function AccessChannels.Awake(view)
    AccessChannels.view, rows = view, {}
    view:GetComponent(LuaBehaviour):AddClick(Find("Btn_Close"), function() Menu.Close("AccessChannels") end)
end

-- The garage says which car it is.
function AccessChannels.OnEnable()
    local type = GarageSystem.instance.LockCarType
    local car, ways = ExcelData.Instance.carDataDic[type], AccessItemsModule.instance:GatherCarAccessChannels(type)
    if car then
        UIManager.SetUIText(Find("Car/Name"), car.carName)
        UIManager.SetUIImage(Find("Car/Picture"), "ui/images/car", tostring(car.id))
    end
    Find("Car"):SetActive(car ~= nil)
    for i, way in each(ways) do ShowWay(Row(i + 1), way) end
    for i = ways.Count + 1, #rows do rows[i]:SetActive(false) end
    Find("None"):SetActive(ways.Count == 0)
end

return AccessChannels
