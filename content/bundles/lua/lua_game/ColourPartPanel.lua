-- The colours of one paint. What is chosen goes on to the paint shop, which keeps it.
local ColourPartPanel = {}

local look     -- that of the paint shop
local paint    -- the choice there
local colour
local ShowColours

local function Find(path) return UIManager.FindChild(ColourPartPanel.view, path) end
local function Lock() return CarLook.Lock(CarLook.colour, colour.value, paint.value) end

-- A decal brings colours of its own: who chooses one takes it off.
local function Wear(to)
    to[CarLook.material], to[CarLook.colour], to[CarLook.decal] = paint.value, colour.value, 0
    return to
end

local function Show()
    ShowColours(CarLook.Choices(CarLook.colour, paint.value))
    UIManager.SetUIText(Find("Paint"), paint.name)
    UIManager.SetUIText(Find("ColorSildeArea/Colour"), colour.name)
    local lock = Lock()
    Find("Condition"):SetActive(lock ~= nil)
    if lock then UIManager.SetChildUIText(Find("Condition"), "Text", CarLook.Condition(lock)) end
    UIManager.SetChildUIText(Find("Btn_OK"), "Text", Menu.Text(lock and "paint_unlock" or "paint_use"))
end

local function Choose(choice)
    colour = choice
    local tried = {}
    for slot, value in pairs(look) do tried[slot] = value end
    CarLook.TryOn(Wear(tried))
    Show()
end

local function Take()
    if Lock() then return CarLook.Unlock(CarLook.colour, colour.value, paint.value) end
    Wear(look)
    Menu.Back()
end

function ColourPartPanel.Open(worn, chosenPaint)
    look, paint = worn, chosenPaint
    Menu.Open("ColourPartPanel")
end

function ColourPartPanel.Awake(view)
    ColourPartPanel.view = view
    ShowColours = Menu.List(view, Find("Colours"), function(cell, choice)
        CarLook.Fill(cell, choice, choice.value == colour.value, CarLook.Lock(CarLook.colour, choice.value, paint.value) ~= nil)
    end, Choose)
    view:GetComponent(LuaBehaviour):AddClick(Find("Btn_OK"), Take)
end

function ColourPartPanel.OnEnable()
    local colours = CarLook.Choices(CarLook.colour, paint.value)
    local isWorn = look[CarLook.material] == paint.value
    for _, choice in ipairs(colours) do
        if choice.value == (isWorn and look[CarLook.colour] or 0) then return Choose(choice) end
    end
    Choose(colours[1])
end

function ColourPartPanel.OnAnswer() Show() end

return ColourPartPanel
