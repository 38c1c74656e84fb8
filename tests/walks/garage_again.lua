-- after garage
-- account s/"money": [0-9]*/"money": 4321/
-- The next start knows which car he drives, and that he has signed in.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("PushWindowPanel", 30)
Press("PushWindowPanel/Window/Btn_Close")
WaitFor("MainHallPanel")
Wait(1)
assert(Read("MainTopPanel/Money/Text") == "4321")
assert(not Walk.IsShown("SignRewardPanel"))
assert(Read("MainHallPanel/Car/Line/CarName") == Say("极光"))
Press("MainHallPanel/Btn_Sign")
assert(Read("SignRewardPanel/Window/Btn_Sign/Text") == Say("明天再来"))
Press("SignRewardPanel/Window/Btn_Close")
