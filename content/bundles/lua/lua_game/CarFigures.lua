-- A car's four figures in a view's "CarFigures", with what a part would change. Numbers run to their new value.
CarFigures = {}

local lines = { "Speed", "Acceleration", "Handling", "Nitro" }
local full = { 1300, 900, 1800, 1100 }  -- no car with the best parts reaches them
local more, less = "#4fd06a", "#ff5c4d"

local function Write(bar, full, has, change)
    local function fill(name, share) UIManager.FindChild(bar, name):GetComponent(Image).fillAmount = share / full end
    fill("Bar/Fill", math.min(has, has + change))
    fill("Bar/More", math.max(has, has + change))
    UIManager.FindChild(bar, "Bar/More"):GetComponent(Image).color = change < 0 and less or more
    UIManager.SetChildUIText(bar, "Figure", string.format("%.0f", has))
    UIManager.SetChildUIText(bar, "Change", change == 0 and "" or string.format("%+.0f", change))
    UIManager.FindChild(bar, "Change"):GetComponent(Text).color = change < 0 and less or more
end

local function Figure(car, i) return car:GetDataOrigin(i - 1) + car:GetDataRefit(i - 1) end

-- Percent of the bars, for charts.
function CarFigures.Shares(car)
    local shares = {}
    for i = 1, #lines do shares[i] = Figure(car, i) / full[i] * 100 end
    return shares
end

-- Gives the function that shows a car (a CarProp) and, when given, the four changes.
function CarFigures.For(view)
    local behaviour, steps = view:GetComponent(LuaBehaviour), 12
    local shown, wanted, changes, left, car

    local function Step()
        for i, name in ipairs(lines) do
            shown[i] = shown[i] + (wanted[i] - shown[i]) / left
            Write(UIManager.FindChild(view, "CarFigures/" .. name), full[i], shown[i], changes[i])
        end
        left = left - 1
        if left > 0 then behaviour:LuaInvoke(Step, 0.03) end
    end

    return function(newCar, newChanges)
        wanted, changes = {}, newChanges or { 0, 0, 0, 0 }
        for i = 1, #lines do wanted[i] = Figure(newCar, i) end
        if car ~= newCar.carType then car, shown = newCar.carType, { unpack(wanted) } end
        left = steps
        for i = 1, #lines do if shown[i] ~= wanted[i] then return Step() end end
        left = 1
        Step()
    end
end
