-- The paint shop: every choice is tried on at once, and kept by saving. Who leaves without that finds his car as it was.
local CoatingPartPanel = {}

local tabs = { CarLook.material, CarLook.decal, CarLook.glass, CarLook.cover, CarLook.spoiler, CarLook.wheels }
local slot = tabs[1]
local look  -- what the model wears now; nothing while the view is closed
local ShowChoices

local function Find(path) return UIManager.FindChild(CoatingPartPanel.view, path) end

local function IsChanged()
    local stored = CarLook.Stored()
    for i = 0, 6 do if stored[i] ~= look[i] then return true end end
    return false
end

-- Which worn thing isn't the player's yet, and its condition.
local function Locked()
    for _, worn in ipairs({ CarLook.decal, CarLook.glass }) do
        local lock = CarLook.Lock(worn, look[worn])
        if lock then return worn, lock end
    end
end

local function Show()
    ShowChoices(CarLook.Choices(slot))
    local locked, lock = Locked()
    Find("Condition"):SetActive(locked ~= nil)
    if locked then
        local name = CarLook.Choices(locked)[look[locked] + 1].name
        UIManager.SetUIText(Find("Condition"), name .. "：" .. CarLook.Condition(lock))
    end
    UIManager.SetChildUIText(Find("Btn_Save"), "Text", Menu.Text(locked and "paint_unlock" or "paint_save"))
    Find("Btn_Save"):GetComponent(Button).interactable = locked ~= nil or IsChanged()
    Find("Btn_Reset"):GetComponent(Button).interactable = IsChanged()
end

local function Wear(newLook)
    look = newLook
    CarLook.TryOn(look)
    Show()
end

local function FillChoice(cell, choice)
    CarLook.Fill(cell, choice, look[slot] == choice.value, CarLook.Lock(slot, choice.value) ~= nil)
    UIManager.FindChild(cell, "Color/Number"):SetActive(choice.number ~= nil)
    if choice.number then UIManager.SetChildUIText(cell, "Color/Number", tostring(choice.number)) end
end

local function Choose(choice)
    if slot == CarLook.material then return ColourPartPanel.Open(look, choice) end
    look[slot] = choice.value
    Wear(look)
end

local function Save()
    local locked = Locked()
    if locked then return CarLook.Unlock(locked, look[locked]) end
    Menu.Request("RequestSelectCarPaint", GarageSystem.CarGarageType, unpack(look, 0, 6))
end

function CoatingPartPanel.Awake(view)
    CoatingPartPanel.view = view
    look, slot = nil, tabs[1]
    ShowChoices = Menu.List(view, Find("Choices"), FillChoice, Choose)
    local behaviour = view:GetComponent(LuaBehaviour)
    for i, tab in ipairs(tabs) do
        behaviour:AddValueChanged(Find("Tabs/Tab" .. i), function(_, isOn)
            if not isOn or not look then return end
            slot = tab
            Show()
        end)
    end
    behaviour:AddClick(Find("Btn_Save"), Save)
    behaviour:AddClick(Find("Btn_Reset"), function() Wear(CarLook.Stored()) end)
end

function CoatingPartPanel.OnEnable()
    CarTitle.Show(Find("Car"), GarageSystem.CarGarageType)
    Wear(look or CarLook.Stored())
end

function CoatingPartPanel.OnBack()
    GarageSystem.instance:SetCurCarOutlook()
    look = nil
end

function CoatingPartPanel.OnAnswer(call)
    if call == "RequestSelectCarPaint" then Menu.Hint(Menu.Text("paint_saved")) end
    Show()
end

function CoatingPartPanel.OnCarClick() end  -- the car is looked at already

return CoatingPartPanel
