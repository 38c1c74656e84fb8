-- The server looks for opponents; when it has found some, everybody says whether he comes.
local MatchPanel = {}

local step = 0.25  -- s
local isFound, isComing, isStarting = false, false, false
local time = 0  -- s: how long it has been searched, or what is left to confirm
local timer

local function Find(path) return UIManager.FindChild(MatchPanel.view, path) end
local function Clock(seconds) return ("%d:%02d"):format(math.floor(seconds / 60), math.floor(seconds % 60)) end

local function Close(hint)
    if hint then Menu.Hint(Menu.Text(hint)) end
    Menu.Close("MatchPanel")
end

local function ShowMembers()
    local count = PVPMatch.instance:GetMatchMembersNum()
    for i = 1, 6 do
        local member, place = PVPMatch.instance:GetMemberInfo(i - 1), Find("Found/Members/Member" .. i)
        place:SetActive(member ~= nil)
        if member then
            UIManager.SetChildUIText(place, "Name", member.name)
            UIManager.FindChild(place, "Coming"):SetActive(member.bConfirm)
        end
    end
    Find("Found/Note"):SetActive(count < 6)
    UIManager.SetUIText(Find("Title"), Menu.Text(count > 1 and "match_found" or "match_alone"))
end

local function Refresh()
    Find("Waiting"):SetActive(not isFound)
    Find("Found"):SetActive(isFound)
    UIManager.SetUIText(Find("Title"), Menu.Text("match_searching"))
    UIManager.SetUIText(Find("Btn_Cancel/Text"), Menu.Text(isFound and "match_decline" or "common_cancel"))
    UIManager.SetUIText(Find("Btn_OK/Text"), Menu.Text(isStarting and "room_starting" or isComing and "match_joined" or "match_join"))
    Find("Btn_OK"):SetActive(isFound)
    Find("Btn_Cancel"):SetActive(not isStarting)
    Find("Btn_OK"):GetComponent(Button).interactable = not isComing
    UIManager.SetUIText(Find("Time"), Clock(math.max(time, 0)))
    if isFound then return ShowMembers() end
    local estimate = PVPMatch.instance:GetCurrentMatchQueue().estimateTime
    UIManager.SetUIText(Find("Waiting/Note"), PVPMatch.instance.IsMatching and Menu.Text("match_estimate"):format(estimate) or "")
end

-- A server that says nothing more doesn't keep the player waiting for ever.
local function Tick()
    time = time + (isFound and -step or step)
    UIManager.SetUIText(Find("Time"), Clock(math.max(time, 0)))
    if time < -5 then Close("match_over") end
end

function MatchPanel.Awake(view)
    MatchPanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    UIManager.SetUIText(Find("Found/Note"), Menu.Text("match_robots"))
    behaviour:AddClick(Find("Btn_OK"), function()
        isComing = true
        PVPMatch.instance:RequestStartPVPRace()
        Refresh()
    end)
    behaviour:AddClick(Find("Btn_Cancel"), function()
        if isFound then PVPMatch.instance:RequestMatchConfirm(false) else PVPMatch.instance:RequestCancelMatching() end
        Close()
    end)
end

function MatchPanel.OnEnable()
    PVPHallRoomMate.instance.RoomGo = RoomGoBack.initial
    timer = LuaManager.instance:StartTimer(step, 0, Tick)
    if not isFound then
        time = 0
        PVPMatch.instance:RequestMatchJoin()
    end
    Refresh()
end

function MatchPanel.OnDisable()
    isFound, isComing, isStarting = false, false, false
    LuaManager.instance:StopTimer(timer)
end

local function IsOpen() return UIManager.instance:GetUI("MatchPanel") ~= nil end

-- Comes again with each answer.
LuaManager.RegisterLuaFunc(ClientMsgID.MSG_MATCH_NOTIFY_CONFIRM_RES, function()
    isFound, time = true, PVPMatch.instance.EnterRoomRemainTime
    if IsOpen() then Refresh() else Menu.Open("MatchPanel") end
end)
LuaManager.RegisterLuaFunc(ClientMsgID.MSG_MATCH_JOIN_RES, function() if IsOpen() then Refresh() end end)
LuaManager.RegisterLuaFunc(ClientMsgID.MSG_MATCH_NOTIFY_CONFIRM_STATUS_RES, function()
    isStarting = IsOpen()
    if isStarting then Refresh() end
end)
LuaManager.RegisterLuaFunc(ClientMsgID.MSG_MATCH_CONFIRM_FAIL_RES, function() if IsOpen() then Close("match_over") end end)

return MatchPanel
