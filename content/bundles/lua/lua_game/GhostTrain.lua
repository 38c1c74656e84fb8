-- Ghosts of the ghost training, by the map's id: a list of { record = of the bundle "pvptrain", name = above the car }.
local ghosts = {}

-- The game asks when it sets up the race; it wants every ghost added before this returns.
function GetGhostSpawnInfo(conditionType, mapId)
    for _, ghost in ipairs(ghosts[mapId] or {}) do
        LuaGameInterface.AddGhostSpawnInfo(ghost.record, ghost.name)
    end
end
