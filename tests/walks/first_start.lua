-- guided
-- A newcomer plays as a guest, learns driving by driving, gets a car for it, and is led through the menus.
WaitFor("PanelLogin/PanelHasNotLoggedIn")
local guest, login = "PanelLogin/PanelHasNotLoggedIn/ButtonGuestLogin", "PanelLogin/PanelLogin/ButtonLoginNew"
Press(guest)
repeat
    local isShown = Walk.IsShown(login)
    assert(Walk.Obstacle(isShown and login or guest) ~= "", "a guest could log in twice")
    coroutine.yield()
until Walk.IsShown("CreatePlayerPanel")
Press("CreatePlayerPanel/Window/Riders/Rider2")
Type("CreatePlayerPanel/Window/InputFieldPlayerName", "Ada")
Press("CreatePlayerPanel/Window/Btn_Create")

local guide, buttons = "NoobGuideView/", "SingleRace/ControlPanel3/"
local left, right = buttons .. "LeftSteer/LeftBtnCP3", buttons .. "RightSteer/RightBtnCP3"
local function Speed() return RaceMode.instance.RaceController.RacePlaySpeedScale end
local function Continue() Press(guide .. "ClickNFinishGuide", 20) end
local function Nitro()
    WaitFor(guide .. "OperationHint_OSmall", 20)
    Press(buttons .. "RightNitrogenBtn1")
end
local function Count(task) return Read(guide .. "NoobGuide_Task/Task_" .. task .. "/Content") end

WaitFor(guide .. "Choose_Operation", 60)
Wait(1)
assert(Speed() == 0, "the race begins before the buttons are chosen")
Press(guide .. "Choose_Operation/Btn_Confirm")
Continue()
Continue()
Nitro()
Nitro()
assert(string.find(Count(1), "(2/3)", 1, true))

Continue()
WaitFor(guide .. "OperationHint_OBig")
Hold(right)
assert(Speed() == 1)
Release(right)
assert(Speed() == 0, "the race goes on without the button that shall be held")
Hold(right)
WaitFor(guide .. "OperationHint_OSmall", 20)
Release(right)
Nitro()
assert(string.find(Count(1), "#FFBD03.*%(3/3%)"))
WaitFor(guide .. "OperationHint_OBig", 20)
Hold(left)

Continue()
for bend = 1, 3 do
    WaitFor(guide .. "OperationHint_OBig", 30)
    Press(right)
    Press(buttons .. "RightBrakeBtnCP3")
end
Continue()
Press(guide .. "Choose_Camera/Btn_Confirm")
Press("TipsOnGetItemsPanel/ButtonOK")

-- A dialogue takes no press before its text is out.
local function Listen(dialog)
    WaitFor("UIGuidePanel/" .. dialog, 20)
    while Walk.IsShown("UIGuidePanel/" .. dialog) do Press("UIGuidePanel/" .. dialog) end
end
local function Follow(control)
    WaitFor("UIGuidePanel/fx_click", 20)
    Press(control)
end
Press("GainCarPanel/Btn_Next", 60)  -- first his car, then news of others
Press("PushWindowPanel/Window/Btn_Close")
Press("SignRewardPanel/Window/Btn_Close")
Follow("MainHallPanel/Btn_Garage")
Listen("Guide_CenterDialog")
Follow("MainTopPanel/Img_HeadLine/Btn_Back1")
Listen("Guide_BottomDialog")
Follow("MainHallPanel/Btn_Chapter")
Follow("ChapterPanel/Stages/Stage1")
Follow("ChapterPanel/StageDetailPanel/Btn_Start")
WaitFor("SingleRace", 60)
assert(not Walk.IsShown("UIGuidePanel"))
