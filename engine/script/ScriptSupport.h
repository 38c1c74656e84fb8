// What scripts have from the start and what is easiest written in their own language.
#pragma once

namespace engine {

/// Gets `TakeEntries` and gives the metatables of the small values, in the order of ScriptCore::ValueTable.
inline constexpr const char* scriptSupport = R"lua(
local TakeEntries = ...
local sqrt, sin, cos, rad, format = math.sqrt, math.sin, math.cos, math.rad, string.format

-- for key, value in each(list or map): over what it holds now, so the loop may change it
function each(container)
    local keys, values, count = TakeEntries(container)
    local at = 0
    return function()
        at = at + 1
        if at <= count then return keys[at], values[at] end
    end
end

-- A small value: a class that is called to make one, with arithmetic field by field.
local function Vector(fields, text)
    local class, meta = {}, {}
    meta.__index = class
    meta.__metatable = false
    local x, y, z, w = fields[1], fields[2], fields[3], fields[4]
    local function Make(a, b, c, d)
        local made = { [x] = a or 0, [y] = b or 0 }
        if z then made[z] = c or 0 end
        if w then made[w] = d or 0 end
        return setmetatable(made, meta)
    end
    local function Each(a, b, call)
        return Make(call(a[x], b[x]), call(a[y], b[y]), z and call(a[z], b[z]), w and call(a[w], b[w]))
    end
    local function Scale(a, s) return Make(a[x] * s, a[y] * s, z and a[z] * s, w and a[w] * s) end
    meta.__add = function(a, b) return Each(a, b, function(p, q) return p + q end) end
    meta.__sub = function(a, b) return Each(a, b, function(p, q) return p - q end) end
    meta.__mul = function(a, b)
        if type(a) == "number" then return Scale(b, a) end
        if type(b) == "number" then return Scale(a, b) end
        return Each(a, b, function(p, q) return p * q end)
    end
    meta.__div = function(a, s) return Scale(a, 1 / s) end
    meta.__unm = function(a) return Scale(a, -1) end
    meta.__eq = function(a, b)
        return a[x] == b[x] and a[y] == b[y] and (not z or a[z] == b[z]) and (not w or a[w] == b[w])
    end
    meta.__tostring = function(a)
        return w and format(text, a[x], a[y], a[z], a[w]) or z and format(text, a[x], a[y], a[z]) or format(text, a[x], a[y])
    end
    function class.Length(a)
        return sqrt(a[x] * a[x] + a[y] * a[y] + (z and a[z] * a[z] or 0) + (w and a[w] * a[w] or 0))
    end
    return class, meta, Make
end

local function Open(class, Make)
    return setmetatable({}, { __index = class, __call = function(_, ...) return Make(...) end, __metatable = false,
                              __newindex = function() error("this class cannot be changed", 2) end })
end

local vector2, meta2, Make2 = Vector({ "x", "y" }, "(%g, %g)")
local vector3, meta3, Make3 = Vector({ "x", "y", "z" }, "(%g, %g, %g)")
local vector4, meta4, Make4 = Vector({ "x", "y", "z", "w" }, "(%g, %g, %g, %g)")
local color, metaColor, MakeColor = Vector({ "r", "g", "b", "a" }, "(%g, %g, %g, %g)")
Vector2, Vector3, Vector4 = Open(vector2, Make2), Open(vector3, Make3), Open(vector4, Make4)
Color = Open(color, function(r, g, b, a) return MakeColor(r, g, b, a or 1) end)

local rect, metaRect, MakeRect = Vector({ "x", "y", "width", "height" }, "(%g, %g, %g, %g)")
metaRect.__add, metaRect.__sub, metaRect.__mul, metaRect.__div, metaRect.__unm, rect.Length = nil
Rect = Open(rect, MakeRect)

-- `a * b` applies b first; a rotation times a Vector3 turns it
local rotation, metaRotation, MakeRotation = Vector({ "x", "y", "z", "w" }, "(%g, %g, %g, %g)")
metaRotation.__add, metaRotation.__sub, metaRotation.__div, metaRotation.__unm, rotation.Length = nil
metaRotation.__mul = function(a, b)
    if getmetatable(b) == nil or b.w then
        return MakeRotation(a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
                            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z)
    end
    local tx, ty, tz = 2 * (a.y * b.z - a.z * b.y), 2 * (a.z * b.x - a.x * b.z), 2 * (a.x * b.y - a.y * b.x)
    return Make3(b.x + a.w * tx + a.y * tz - a.z * ty, b.y + a.w * ty + a.z * tx - a.x * tz,
                 b.z + a.w * tz + a.x * ty - a.y * tx)
end
function rotation.AngleAxis(degrees, axis)
    local length = vector3.Length(axis)
    if length < 1e-5 then return MakeRotation(0, 0, 0, 1) end
    local s = sin(rad(degrees) / 2) / length
    return MakeRotation(axis.x * s, axis.y * s, axis.z * s, cos(rad(degrees) / 2))
end
function rotation.Euler(x, y, z)  -- degrees; turns about z, then x, then y
    return rotation.AngleAxis(y, Make3(0, 1, 0)) * rotation.AngleAxis(x, Make3(1, 0, 0)) *
           rotation.AngleAxis(z, Make3(0, 0, 1))
end
Quaternion = Open(rotation, function(x, y, z, w) return MakeRotation(x, y, z, w or 1) end)

return meta2, meta3, meta4, metaRotation, metaColor, metaRect
)lua";

/// Gives what text from outside has for globals, which of ours it doesn't see, and its string library. Gets a function
/// that calls one of ours with our rights, one that bounds the work of a pattern, and one that knows classes and small
/// values.
inline constexpr const char* strangersSupport = R"lua(
local CallOurs, MakeMatcher, IsOfProgram = ...
local globals, next, type, select, unpack, getmetatable = _G, next, type, select, unpack, getmetatable
local pcall, print, tostring, setfenv = pcall, print, tostring, setfenv
local views, ours = setmetatable({}, { __mode = "kv" }), setmetatable({}, { __mode = "k" })
local Show, ShowAll

-- What goes to a script of ours is data: a function would run there without limits.
local function Give(value)
    local kind = type(value)
    if kind == "function" or kind == "thread" then error("a script of the game takes no functions from outside", 0) end
    if kind ~= "table" or ours[value] or IsOfProgram(value) then return ours[value] or value end
    local copy = {}
    for key, item in next, value do copy[Give(key)] = Give(item) end
    return copy
end

local function Callable(f)
    return function(...)
        local count, given = select("#", ...), { ... }
        for i = 1, count do given[i] = Give(given[i]) end
        return ShowAll(CallOurs(f, unpack(given, 1, count)))
    end
end

-- Our tables can be read, and our functions called. Classes and small values protect themselves.
function Show(value)
    local kind = type(value)
    if kind ~= "function" and (kind ~= "table" or getmetatable(value) == false) then return value end
    local view = views[value]
    if view then return view end
    view = kind == "function" and Callable(value) or setmetatable({}, {
        __index = function(_, key) return Show(value[key]) end,
        __newindex = function() error("this table cannot be changed from outside", 2) end,
        __len = function() return #value end,
        __metatable = false,
    })
    views[value], ours[view] = view, value
    return view
end

function ShowAll(first, ...)
    if select("#", ...) == 0 then return Show(first) end
    return Show(first), ShowAll(...)
end

local space, hidden = {}, {}
for _, name in ipairs({ "_G", "require", "package", "load", "loadstring", "getfenv", "setfenv", "rawset", "collectgarbage" }) do
    hidden[name] = true
end
for _, name in ipairs({ "assert", "error", "getmetatable", "ipairs", "next", "pairs", "pcall", "rawequal", "rawget",
                        "select", "setmetatable", "tonumber", "tostring", "type", "unpack",
                        "each", "isnil", "List", "Dictionary" }) do
    space[name] = globals[name]
end
for _, name in ipairs({ "table", "string", "math", "bit", "coroutine", "os" }) do
    space[name] = {}
    for key, value in pairs(globals[name]) do space[name][key] = value end
end
for _, name in ipairs({ "find", "match", "gmatch", "gsub" }) do space.string[name] = MakeMatcher(string[name]) end
-- What the program resumes or calls later must still be known as theirs.
local wrap = coroutine.wrap
function space.coroutine.wrap(f)
    local run = wrap(f)
    return setfenv(function(...) return run(...) end, space)
end

-- Nobody counts the steps of a function of theirs that runs in our turn, or while the end of their steps is an error on its
-- way: so texts are made before they are printed, and a handler runs after its error.
space.print = setfenv(function(...)
    local count, texts = select("#", ...), { ... }
    for i = 1, count do
        local text = tostring(texts[i])
        texts[i] = type(text) == "string" and text or type(texts[i])
    end
    print(unpack(texts, 1, count))
end, space)
local function Handle(handler, isGood, ...)
    if isGood then return true, ... end
    return false, handler(...)
end
space.xpcall = setfenv(function(f, handler, ...) return Handle(handler, pcall(f, ...)) end, space)

setmetatable(space, {
    __index = function(_, name) return not hidden[name] and Show(globals[name]) or nil end,
    __metatable = false,
})
return space, hidden, space.string
)lua";

}  // namespace engine
