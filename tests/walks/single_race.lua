-- after known_player
-- with --auto --laps 1
-- A race against the game's own drivers: the result names all six, and the replay starts from it.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("MainHallPanel", 30)
Press("MainHallPanel/Btn_Race")
Press("RaceSelectionPanel/Btn_Single")
Press("SelectMapPanel/Race/Btn_OK")
WaitFor("SingleRace", 60)
assert(RaceMode.instance.RaceController.localCarScript.Rank == 6, "the last one on the grid isn't the last one in the race")
WaitFor("GameResult/RankPanel/ResultRankItem5", 400)
Wait(1)
for place = 0, 5 do assert(Read("GameResult/RankPanel/ResultRankItem" .. place .. "/PlayerName") ~= "") end
Press("GameResult/Shadow_Btn")
WaitFor("RecordRaceView", 30)
