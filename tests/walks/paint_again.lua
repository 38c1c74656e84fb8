-- after paint
-- account s#^##
-- The next start of game and server finds the look again, the earned colour, and the photo in the list.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("PushWindowPanel", 30)
Press("PushWindowPanel/Window/Btn_Close")
Press("SignRewardPanel/Window/Btn_Close")
Press("MainHallPanel/Btn_Garage")
assert(ShotPhoto.GetTexture(10001))
Press("GaragePanel/Btn_List")
WaitFor("SelectCarPanel/List/Cars/Car1")
Press("MainTopPanel/Img_HeadLine/Btn_Back1")
Press("GaragePanel/Btn_Paint")
for tab = 3, 6 do
    Press("CoatingPartPanel/Parts/Tabs/Tab" .. tab)
    WaitFor("CoatingPartPanel/Parts/Choices/Choice2/Chosen")
end
Press("CoatingPartPanel/Parts/Tabs/Tab1")
Press("CoatingPartPanel/Parts/Choices/Choice2")
WaitFor("ColourPartPanel/ColorSildeArea/Colours/Choice2/Chosen")
assert(Read("ColourPartPanel/ColorSildeArea/Btn_OK/Text") == Say("使用"))
