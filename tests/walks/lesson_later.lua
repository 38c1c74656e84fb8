-- guided
-- A newcomer leaves the newbie race through the settings. All is open to him, without a guide; the next login begins the race
-- anew.
WaitFor("PanelLogin/PanelHasNotLoggedIn")
Press("PanelLogin/PanelHasNotLoggedIn/ButtonGuestLogin")
WaitFor("CreatePlayerPanel", 20)
Type("CreatePlayerPanel/Window/InputFieldPlayerName", "Ida")
Press("CreatePlayerPanel/Window/Btn_Create")
Press("NoobGuideView/Choose_Operation/Btn_Confirm", 60)
Press("NoobGuideView/Settings_LeaveButton")
Press("SettingPanel/Panel/GameBG/LeaveGame")

Press("MainHallPanel/Btn_Chapter", 60)
Press("ChapterPanel/Stages/Stage1")
Press("ChapterPanel/StageDetailPanel/Btn_Start")
Press("PVEDialogPanel/Btn_Ignore", 60)
Press("SingleRace/PanelSetting/ButtonSetting", 20)
Press("SettingPanel/Panel/GameBG/LeaveGame")

WaitFor("ChapterPanel", 60)
Press("MainTopPanel/Btn_Setting")
Press("SettingPanel/Panel/Tabs/Tab4")
Press("SettingPanel/Panel/OtherBG/Btn_BackToLogin")
Press("PanelLogin/PanelHasNotLoggedIn/ButtonGuestLogin", 20)
WaitFor("NoobGuideView/Choose_Operation", 60)
