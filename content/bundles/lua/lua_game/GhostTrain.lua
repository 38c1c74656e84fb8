-- Ghosts of the ghost training, by the map's id: a list of { record = of the bundle "pvptrain", name = above the car }.
-- tools/record_drives.sh makes the records.
local ghosts = {
    [1] = { { record = "race_ring01_standardGhostRecord", name = "环道之影" } },
    [2] = { { record = "race_cape02_standardGhostRecord", name = "海角之影" } },
    [3] = { { record = "race_ring01_standardGhostRecord", name = "雨中之影" } },
}

-- The game asks when it sets up the race; it wants every ghost added before this returns.
function GetGhostSpawnInfo(conditionType, mapId)
    for _, ghost in ipairs(ghosts[mapId] or {}) do
        LuaGameInterface.AddGhostSpawnInfo(ghost.record, ghost.name)
    end
end
