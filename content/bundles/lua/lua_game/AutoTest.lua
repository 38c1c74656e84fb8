-- The automatic test replays the recorded drives of a track. Without a server, and with GameConfig.isAutoTest, it begins instead of
-- the login; tests/walks/auto_test.lua begins it, too.
AutoTest = { track = "Race_Ring01" }

function AutoTest.StartAutoTest()
    AutoTestManager.IsAutoTestRunning = true
    AutoTestManager.ProcessInfo = " " .. AutoTest.track
    RaceMode.instance.CurRaceType = RaceType.eAutoTestGhostRace
    LoadingSceneMode.LoadScene(AutoTest.track)
end

TaskAnalyse = {}

-- The race asks which drives it shall replay.
function TaskAnalyse.AddSpawnInfo()
    GhostSpawnInfoManager.Instance:AddSpawnInfo(AutoTest.track:lower() .. "_standardGhostRecord", "")
end
