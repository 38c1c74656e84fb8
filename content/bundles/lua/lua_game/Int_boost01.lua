-- A strip on the road that pushes whoever drives over it, then needs a moment to load again.
Int_boost01 = {}

local anyRacer = 1 + 2 + 4  -- one bit per kind of car: the player's, AI cars, other players'
local loadingTime = 3000    -- ms

function Int_boost01.OnInit(id)
    local item = SceneItem.Get(id)
    -- the arrows above it show that it is loaded
    item:SetAttr(anyRacer, loadingTime, "", "Arrows", "", "", "", "event:/Interact_Active02")
    item:SetVisible(true)
    item:EnterReady()
end

function Int_boost01.OnReady(id)
    SceneItem.Get(id):PlayReadyPerform()
end

function Int_boost01.OnActive(id, car)
    local item = SceneItem.Get(id)
    item:PlayActivePerform()
    item:EnterSleep()
    if car then
        car:AddBuff(1, 2.5)  -- a higher top speed,
        car:AddBuff(2, 1)    -- and the push that uses it
        car:AddBuff(3, 0.1)  -- some nitro
    end
end

function Int_boost01.OnSleepOver(id)
    SceneItem.Get(id):EnterReady()
end

function Int_boost01.OnSleep(id) end
function Int_boost01.OnReadyOver(id) end
function Int_boost01.OnActiveOver(id) end

return Int_boost01
