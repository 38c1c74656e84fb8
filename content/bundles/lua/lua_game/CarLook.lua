-- What the car on show can wear: the choices of its look file, which of them are locked, and what unlocks those. A look is a table
-- of seven numbers from key 0, in the order in which servers keep them.
CarLook = { material = 0, colour = 1, decal = 2, glass = 3, cover = 4, spoiler = 5, wheels = 6 }

local lists = { [0] = "materials", [2] = "ainttexture", [3] = "glass", [4] = "covers", [5] = "spoilers", [6] = "wheels" }
local grey, light = "#5d6b88", "#9aabcb"  -- of what has no colour of its own

-- As the player has it.
function CarLook.Stored()
    local look = {}
    for slot = 0, 6 do look[slot] = GarageSystem.instance:GetSkinPart(slot) end
    return look
end

-- On the model only.
function CarLook.TryOn(look)
    local car = GarageSystem.CurCar
    if car then car:GetComponent(BaseCar):SetCarOutlook(unpack(look, 0, 6)) end
end

local function File()
    local car = GarageSystem.GetCarPropByType(GarageSystem.CarGarageType)
    local model = car and car:GetCarPrefab() or ""
    local results = LuaManager.instance:DoFile("car/" .. model, "CarPaint_" .. model)
    return results.Count > 0 and results[0] or {}
end

local function Hex(r, g, b) return r and string.format("#%02x%02x%02x", r, g, b) end

-- For a list of swatches; of the colours those of `material`.
function CarLook.Choices(slot, material)
    local file, choices = File(), {}
    local paint = slot == CarLook.colour and file.materials and file.materials[material]
    local list = paint and paint.colors or file[lists[slot]] or {}
    for value = 0, #list do
        local entry = list[value]
        if type(entry) == "number" then  -- parts are only counted
            local name = value == 0 and Menu.Text("paint_part_own") or string.format(Menu.Text("paint_part"), value + 1)
            choices[#choices + 1] = { value = value, name = name, number = value + 1 }
        elseif entry then
            local shown = entry.colors and entry.colors[0] or entry
            choices[#choices + 1] = { value = value, name = entry.name, first = Hex(shown.R, shown.G, shown.B),
                                      second = Hex(shown.FR, shown.FG, shown.FB) }
        end
    end
    return choices
end

function CarLook.Fill(cell, choice, isChosen, isLocked)
    UIManager.FindChild(cell, "Color"):GetComponent(Image).color = choice.first or grey
    UIManager.FindChild(cell, "Color/Light"):GetComponent(Image).color = choice.second or choice.first or light
    UIManager.SetChildUIText(cell, "Name", choice.name)
    UIManager.FindChild(cell, "Chosen"):SetActive(isChosen)
    UIManager.FindChild(cell, "Lock"):SetActive(isLocked)
end

-- --- locks -----------------------------------------------------------------------------------------------------------------------

-- How the server numbers what it unlocks: a colour goes with its paint.
local function Module(slot, value, material)
    if slot == CarLook.colour then return 0, material, value end
    return slot - 1, value, 0
end

-- The number of the condition; nothing when the player may wear it. Bonnets, spoilers and wheels are for everybody.
function CarLook.Lock(slot, value, material)
    if slot == CarLook.material or slot > CarLook.glass then return end
    local garage, module, entry, colour = GarageSystem.instance, Module(slot, value, material)
    local state = module == 0 and garage:GetMultipleUnlockInfo(module, entry, colour) or garage:GetUnLockInfo(module, entry)
    if state ~= 1 then return garage:GetPaintLockId(slot == CarLook.colour and 0 or slot, entry, colour) end
end

function CarLook.Unlock(slot, value, material)
    Menu.Request("RequestUnlockCarPaint", GarageSystem.CarGarageType, Module(slot, value, material))
end

-- "Level 5 and 1000 coins".
function CarLook.Condition(lock)
    local condition = SellConditionModule.instance:GetSellConditionData(lock)
    if not condition then return Menu.Text("paint_never") end
    local parts = {}
    for kind, part in each(condition._ConditionDic[1]) do
        parts[#parts + 1] = string.format(Menu.Text("paint_need_" .. kind), part._consumeDataList[0])
    end
    return table.concat(parts, Menu.Text("paint_and"))
end
