-- after campaign
-- The next day everything is still there.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
Press("PushWindowPanel/Window/Btn_Close", 30)
Press("SignRewardPanel/Window/Btn_Close")
Press("MainHallPanel/Btn_Chapter")
WaitFor("ChapterPanel/Stages/Stage3/Number")
WaitFor("ChapterPanel/Stages/Stage1/Stars/Star2/On")
WaitFor("ChapterPanel/Boxes/Box1/Opened")
