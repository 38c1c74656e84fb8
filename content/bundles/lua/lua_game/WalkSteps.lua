-- What a walk through the game can do (`play --run FILE.lua`). Each step takes as long as it takes; one in vain ends the program
-- and names the walk's line.
WalkSteps = {}

local walk

local function Until(isDone, seconds, complaint)
    local till = Walk.Now() + seconds
    while not isDone() do
        if Walk.Now() > till then error(complaint(), 3) end
        coroutine.yield()
    end
end

-- Of the game's own time: in a fast run they pass quickly.
function Wait(seconds)
    local till = Walk.Now() + seconds
    repeat coroutine.yield() until Walk.Now() >= till
end

-- A view, or something in it.
function WaitFor(path, seconds)
    Until(function() return Walk.IsShown(path) end, seconds or 10, function() return path .. " didn't come" end)
end

function WaitUntilGone(path, seconds)
    Until(function() return not Walk.IsShown(path) end, seconds or 10, function() return path .. " didn't go" end)
end

-- News and the sign-in greet the player after a login: who wants something below them closes them first.
local greetings = { PushWindowPanel = true, SignRewardPanel = true }

-- As a finger does: only what is in sight, and waits until it is. It stays there until Release.
function Hold(path, seconds)
    Until(function()
        local obstacle = Walk.Obstacle(path)
        local view = obstacle:match("of (%w+)$")
        if greetings[view] then Press(view .. "/Window/Btn_Close") end
        return obstacle == ""
    end, seconds or 5, function() return path .. " " .. Walk.Obstacle(path) end)
    Walk.Touch(path, true)
    coroutine.yield()
    coroutine.yield()
end

function Release(path)
    Walk.Touch(path, false)
    coroutine.yield()
    coroutine.yield()
end

function Press(path, seconds)
    Hold(path, seconds)
    Release(path)
end

-- From the middle of it, by so many pixels.
function Drag(path, x, y)
    local steps = 20
    Walk.Touch(path, true)
    coroutine.yield()
    for _ = 1, steps do
        Walk.MoveTouch(x / steps, y / steps)
        coroutine.yield()
    end
    Walk.Touch(path, false)
    coroutine.yield()
    coroutine.yield()
end

function Type(path, text)
    Press(path)
    Walk.TypeText(path, text)
    coroutine.yield()
    coroutine.yield()
end

-- `Key.Enter`, `Key.Back` ...
function PressKey(key)
    Walk.TouchKey(key, true)
    coroutine.yield()
    Walk.TouchKey(key, false)
    coroutine.yield()
end

-- What a text in a view says, in the language that the game speaks. To compare it: Read(path) == Say("极光").
function Read(path) return Walk.TextOf(path) end
function Say(chinese) return Walk.Say(chinese) end

function Shot(file)
    Walk.TakePicture(file)
    coroutine.yield()
    coroutine.yield()
end

function Tell(text) Walk.Tell(text) end

-- Who came in when, as the server told it after a race against others.
function TellResult(seconds)
    WaitFor("PVPResultPanel/StatDetailPanel/Rank1", seconds)
    for place = 1, 6 do
        local row = "PVPResultPanel/StatDetailPanel/Rank" .. place
        if Walk.IsShown(row) then Tell(place .. "  " .. Read(row .. "/sex/name") .. "  " .. Read(row .. "/Stat/time")) end
    end
end

function Quit()
    Walk.Quit("")
    coroutine.yield()
end

function WalkSteps.Begin(steps) walk = coroutine.create(steps) end

function WalkSteps.Next()
    if not walk then return end
    local isFine, problem = coroutine.resume(walk)
    if not isFine then Walk.Quit(tostring(problem)) end
    if coroutine.status(walk) == "dead" then
        walk = nil
        if isFine then Walk.Quit("") end
    end
end
