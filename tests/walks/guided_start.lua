-- after first_start
-- Who has driven the newbie race and seen the menus is led nowhere again, but may drive it again, and leave it.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("MainHallPanel", 30)
Wait(2)
assert(not Walk.IsShown("UIGuidePanel"))
Press("MainHallPanel/Btn_Chapter")
Press("ChapterPanel/Btn_StandAlone")
Press("StandAloneChapterPanel/Stage/Btn_Start")
Press("NoobGuideView/LeaveButton", 60)
Press("MainHallPanel/Btn_Garage", 60)
