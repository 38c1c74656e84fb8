-- after known_player
-- account s/"money": [0-9]*/"money": 8000/
-- with --language en --auto --laps 1
-- Looks into every room of the game in English, and races. The game itself complains of whatever is still in Chinese.
WaitFor("PanelLogin/PanelLoggedIn/ButtonEnterGame", 20)
Press("PanelLogin/PanelLoggedIn/ButtonEnterGame")
WaitFor("PushWindowPanel", 30)
Press("PushWindowPanel/Window/Btn_Close")
Press("SignRewardPanel/Window/Btn_Sign")
Press("TipsOnGetItemsPanel/ButtonOK")
Press("SignRewardPanel/Window/Btn_Close")
assert(Read("MainHallPanel/Btn_Race/Text") == "Start")
local function Back() Press("MainTopPanel/Img_HeadLine/Btn_Back1") end

Press("MainHallPanel/Btn_Garage")
Press("GaragePanel/Btn_Paint")
for page = 1, 6 do Press("CoatingPartPanel/Parts/Tabs/Tab" .. page) end
Back()
Press("GaragePanel/Btn_Refit")
for _, page in ipairs({ "Upgrade", "Sets", "Figures", "Parts" }) do Press("RefitPanel/Panel/Tabs/" .. page) end
Back()
Press("GaragePanel/Btn_Items")
Press("StoragePanel/Store/List/Viewport/Content/Item1")
Back()
Press("GaragePanel/Btn_List")
WaitFor("SelectCarPanel")
Back()
Press("GaragePanel/Btn_Next")
Press("GaragePanel/Btn_Drive")
Press("AccessChannels/Window/Btn_Close")
Back()

Press("MainHallPanel/Btn_Role")
for _, page in ipairs({ "Skins", "Album", "Stories" }) do Press("RolePanel/Panel/Tabs/" .. page) end
Press("RolePanel/Panel/Stories/List/Story1")
Back()
Press("MainHallPanel/Btn_Shop")
Press("DealerPanel/ShopTabs/Tab_Pier")
Press("PierPanel/ShopTabs/Tab_Bank")
WaitFor("BankPanel")
Back()
Press("MainTopPanel/Btn_Player")
WaitFor("InformationMainPanel")
Back()
Press("MainTopPanel/Btn_Setting")
for page = 1, 4 do Press("SettingPanel/Panel/Tabs/Tab" .. page) end
Press("SettingPanel/Panel/Btn_Close")

Press("MainHallPanel/Btn_Race")
Press("RaceSelectionPanel/Btn_Online")
WaitFor("RaceRoomPanel")
Back()
Press("RaceSelectionPanel/Btn_Single")
Press("SelectMapPanel/Race/Btn_OK")
WaitFor("GameResult/RankPanel/ResultRankItem5", 400)
Wait(1)
