-- after goods
-- account s/"map": 0/"map": 2/;s/"place": 0/"place": 3/;s/"created": 0/"created": 1700000000/;s/"time": 0/"time": 83456/
-- On a server that has started anew, too, everything that the player did to his car and his riders is still there.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("MainHallPanel", 30)
Press("MainHallPanel/Btn_Role")
WaitFor("RolePanel/Riders/Viewport/Content/Rider1/InUse")
WaitUntilGone("RolePanel/Riders/Viewport/Content/Rider2/Locked")  -- the first one is still in the team
Press("RolePanel/Panel/Tabs/Skins")
WaitFor("RolePanel/Panel/Skins/List/Skin2/Badge")
Press("MainTopPanel/Img_HeadLine/Btn_Back1")

Press("MainHallPanel/Btn_Garage")
Press("GaragePanel/Btn_Refit")
Press("RefitPanel/Panel/Slots/Viewport/Content/Slot3")
assert(Read("RefitPanel/Panel/Slots/Viewport/Content/Slot3/Level") == "2")
Press("RefitPanel/Panel/Tabs/Sets")
WaitFor("RefitPanel/Panel/Sets/Set2/Parts/Part1")
Press("MainTopPanel/Img_HeadLine/Btn_Back1")
Press("MainTopPanel/Img_HeadLine/Btn_Back1")

-- an online race that he drove meanwhile
Press("MainTopPanel/Btn_Player")
WaitFor("InformationMainPanel/Last/Match")
assert(Read("InformationMainPanel/Last/Match/Facts/Rank/Figure") == "3")
