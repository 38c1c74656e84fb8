-- with --race Race_Ring01
-- A recorded drive is replayed to its end without a player or a server.
WaitFor("SingleRace", 30)
GameConfig.Instance.isAutoTest = true
AutoTest.StartAutoTest()
WaitFor("Loading")
WaitFor("SingleRace", 30)
WaitFor("GameResult", 300)
assert(RaceMode.instance.RaceController.raceType == RaceType.eAutoTestGhostRace)
