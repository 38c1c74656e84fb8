-- with --auto --race Race_Cape02 --laps 1
-- Races are kept, replaced by a newer one when all places are taken, watched and deleted.
WaitFor("GameResult/RankPanel/ResultRankItem0", 400)
Wait(1)
Press("GameResult/SaveRecord_Btn")
for place = 2, 6 do RecordManager.instance:AppendRecordFile() end
Press("GameResult/TryAgain_Btn")
WaitUntilGone("GameResult")
Wait(0.5)
assert(Read("SingleRace/LapPanel/Time") == "00:00:00", "the clock goes on from the last race")
WaitFor("GameResult/RankPanel/ResultRankItem0", 400)
Wait(1)
Press("GameResult/SaveRecord_Btn")
Press("RecordFilePanel/Window/Slots/Slot3/Btn_Use")
WaitUntilGone("RecordFilePanel")

Press("GameResult/Shadow_Btn")
Wait(2)
Press("RecordRaceView/BtnRestart")
Press("RecordRaceView/BtnRestart")
Wait(8)
Press("RecordRaceView/BtnExit")  -- without a question: it is kept already
WaitFor("MainHallPanel", 60)

RecordFilePanel.OnSaveRecord()
WaitFor("RecordFilePanel")
UIManager.instance:DestroyUI("RecordFilePanel")  -- as when the line is lost before he has chosen what to replace
Press("MainTopPanel/Btn_Player")
Press("InformationMainPanel/Player/Btn_Records")
WaitFor("RecordFilePanel")
Press("RecordFilePanel/Window/Slots/Slot5/Btn_Delete")
Press("MessageBoxPanel/Btn_Confirm")
WaitFor("RecordFilePanel/Window/Slots/Slot5/Free")
Press("RecordFilePanel/Window/Slots/Slot0/Btn_Use")
WaitFor("RecordRaceView", 60)
Wait(8)
Press("RecordRaceView/BtnExit")
WaitFor("MainHallPanel", 60)
