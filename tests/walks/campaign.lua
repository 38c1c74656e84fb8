-- with --auto
-- A newcomer drives the first stage, gets his stars and prizes, drives on, and comes back to the chapters.
WaitFor("PanelLogin/PanelHasNotLoggedIn")
Press("PanelLogin/PanelHasNotLoggedIn/ButtonGuestLogin")
WaitFor("CreatePlayerPanel", 20)
Type("CreatePlayerPanel/Window/InputFieldPlayerName", "Eve")
Press("CreatePlayerPanel/Window/Btn_Create")
WaitFor("MainHallPanel", 30)
Press("MainHallPanel/Btn_Chapter")
WaitFor("ChapterPanel/Stages/Stage2/Lock")
Press("ChapterPanel/Stages/Stage1")
Press("ChapterPanel/StageDetailPanel/Btn_Start")
WaitFor("PVEDialogPanel", 60)
WaitUntilGone("PVEDialogPanel", 60)  -- read to the end, without a click
WaitFor("StageResultPanel", 400)
