-- A room before its race: who is in it, with which car, ready or not. Its owner chooses the track, sends members away, hands the
-- room over and starts.
local RoomPlayerPanel = {}

local isGiving = false  -- the next place that is pressed gets the room
local looks = {}        -- by place: of which car there is a picture

local function Find(path) return UIManager.FindChild(RoomPlayerPanel.view, path) end
local function Mate() return PVPHallRoomMate.instance end
local function IsOwner() return Mate():GetRoom().m_owner == PlayerInfo.PDBID() end
local function IsInRoom() return Mate().RoomGo == RoomGoBack.enterTheRoom and Mate():GetRoom() ~= nil end
local function IsReady(member)
    return member.m_player:GetProp(EN_ROOM_PLAYER_PROP.EN_ROOM_PLAYER_CLIENT_PROP_PREPARE) ~= 0
end

-- --- what stands there ------------------------------------------------------------------------------------------------

-- From the side and a little above, as in the pictures of all lists.
local function Photograph(car, place)
    local camera = RoleManager.instance:GetRoomRoleCam()
    camera.cullingMask = 0  -- but for the car
    camera.transform.localPosition = Vector3(-20.5, 6.5, 25)
    camera.transform.localEulerAngles = Vector3(10.4, 140.6, 0)
    car:SetActive(true)
    local picture = UIManager.instance:RenderGameObject(car, "room_car_" .. place, 1120, 560, camera, GameConfig.LayerDeadCollider)
    UIManager.SetUIImage(Find("Places/Place" .. place + 1 .. "/Car"), picture)
end

-- In its owner's paint; until that is there, as every car of its kind.
local function ShowCar(place, car)
    local look = car.m_type .. ":"
    for _, value in each(car.m_paints) do look = look .. value .. "," end
    if looks[place] == look then return end
    looks[place] = look
    UIManager.SetUIImage(Find("Places/Place" .. place + 1 .. "/Car"), "ui/images/car", tostring(car.m_type))
    LuaGameInterface.CreateRoomCar(car, place, function(model)
        if not model then return end
        if looks[place] == look and UIManager.instance:GetUI("RoomPlayerPanel") then Photograph(model, place) end
        SceneObject.Destroy(model)
    end)
end

local function ShowPlace(place, member)
    UIManager.FindChild(place, "Free"):SetActive(member == nil)
    if not member then
        for _, sign in ipairs({ "Ready", "Own" }) do UIManager.FindChild(place, sign):SetActive(false) end
        return
    end
    local player, car = member.m_player, ExcelData.Instance.carDataDic[member.m_car.m_type]
    local isOwner, isSelf = player.m_actorId == Mate():GetRoom().m_owner, player.m_actorId == PlayerInfo.PDBID()
    if car then ShowCar(member.m_index, member.m_car) end
    UIManager.SetUIImage(UIManager.FindChild(place, "Head"), "ui/headicon", "head_" .. (tonumber(player.m_actorId) or 0) % 6 + 1)
    UIManager.SetChildUIText(place, "Name", player.m_name)
    UIManager.SetChildUIText(place, "CarName", Menu.Text("room_level"):format(
        car and car.carName or "", player:GetProp(EN_ROOM_PLAYER_PROP.EN_ROOM_PLAYER_CLIENT_PROP_LEVEL)))
    UIManager.FindChild(place, "Owner"):SetActive(isOwner)
    UIManager.FindChild(place, "Ready"):SetActive(IsReady(member) and not isOwner)
    UIManager.FindChild(place, "Btn_Kick"):SetActive(IsOwner() and not isSelf)
    UIManager.FindChild(place, "Own"):SetActive(isSelf)
end

local function ShowMap()
    local room = Mate():GetRoom()
    local map = PVPCreatMapManager.instance:GetAutodromeInfo(room.m_mapId)
    if not map then return end
    UIManager.SetUIImage(Find("Race/Btn_Map"), "ui/images/level", "map_" .. map.id)
    UIManager.SetUIText(Find("Race/Btn_Map/Map"), map.mapname)
    UIManager.SetUIText(Find("Race/Btn_Map/Mode"), Menu.Text("map_level"):format(room.m_mapLv))
    Find("Race/Btn_Map/Change"):SetActive(IsOwner())
end

local function ShowStart()
    local own, areOthersReady = Mate():GetMember_DBID(PlayerInfo.PDBID()), true
    for place = 0, 5 do
        local member = Mate():GetMember_Index(place)
        if member and own and member.m_index ~= own.m_index then areOthersReady = areOthersReady and IsReady(member) end
    end
    local text = own and IsReady(own) and "room_not_ready" or "room_ready"
    UIManager.SetUIText(Find("Race/Btn_Start/Text"), Menu.Text(IsOwner() and "race_start" or text))
    Find("Race/Btn_Start"):GetComponent(Button).interactable = own ~= nil and (not IsOwner() or areOthersReady)
end

local function Refresh()
    for _, part in ipairs({ "Places", "Race" }) do Find(part):SetActive(IsInRoom()) end
    if not IsInRoom() then return end
    isGiving = isGiving and IsOwner() and Mate():GetMemberCount() > 1
    for place = 0, 5 do ShowPlace(Find("Places/Place" .. place + 1), Mate():GetMember_Index(place)) end
    ShowMap()
    ShowStart()
    UIManager.SetUIText(Find("Race/Number"), Mate():GetRoom().m_id)
    Find("Race/Btn_Owner"):SetActive(IsOwner() and Mate():GetMemberCount() > 1)
    UIManager.SetUIText(Find("Race/Btn_Owner/Text"), Menu.Text(isGiving and "room_owner_choose" or "room_owner_give"))
end

-- --- what is pressed --------------------------------------------------------------------------------------------------

local function PressPlace(place)
    local member = Mate():GetMember_Index(place)
    if not isGiving or not member or member.m_player.m_actorId == PlayerInfo.PDBID() then return end
    isGiving = false
    Mate():RequestChangeRoomOwner(tonumber(member.m_player.m_actorId))
end

local function Kick(place)
    local member = Mate():GetMember_Index(place)
    if member then Mate():RequestKickingPlayer(tonumber(member.m_player.m_actorId)) end
end

local function ChangeMap()
    if not IsOwner() then return end
    PVPCreatMapManager.instance.CurrentAutodrome = Mate():GetRoom().m_mapId
    SelectMapPanel.Ask("map_choose", function(map)
        Menu.Back()
        Mate():RequestChangeMap(map.id, map.startdiff, Mate():GetRoom().m_method)
    end)
end

-- Owners start, the others say that they are ready. The button comes back with the server's answer, or without one.
local function Start()
    Find("Race/Btn_Start"):GetComponent(Button).interactable = false
    RoomPlayerPanel.view:GetComponent(LuaBehaviour):LuaInvoke(Refresh, 3)
    if IsOwner() then return Mate():RequestStartPVPGame() end
    local own = Mate():GetMember_DBID(PlayerInfo.PDBID())
    Mate():RequestSwitchPrepare(own and IsReady(own) and 0 or 1)
end

function RoomPlayerPanel.Awake(view)
    RoomPlayerPanel.view = view
    looks = {}
    local behaviour = view:GetComponent(LuaBehaviour)
    for place = 0, 5 do
        local object = Find("Places/Place" .. place + 1)
        behaviour:AddClick(object, function() PressPlace(place) end)
        behaviour:AddClick(UIManager.FindChild(object, "Btn_Kick"), function() Kick(place) end)
        UIManager.SetChildUIText(object, "Ready/Text", Menu.Text("room_is_ready"))
        UIManager.SetChildUIText(object, "Free/Text", Menu.Text("room_free"))
    end
    behaviour:AddClick(Find("Race/Btn_Map"), ChangeMap)
    behaviour:AddClick(Find("Race/Btn_Car"), function()
        Mate().RoomCarGo = CarMode.roomSelect
        Menu.Open("SelectCarPanel")
    end)
    behaviour:AddClick(Find("Race/Btn_Owner"), function() isGiving = not isGiving Refresh() end)
    behaviour:AddClick(Find("Race/Btn_Start"), Start)
    UIManager.SetUIText(Find("Race/Title"), Menu.Text("title_RoomPlayerPanel"))
    UIManager.SetUIText(Find("Race/Btn_Map/Change/Text"), Menu.Text("room_map_change"))
    UIManager.SetUIText(Find("Race/Btn_Car/Text"), Menu.Text("room_car_change"))
end

-- --- coming and going -------------------------------------------------------------------------------------------------

local changes = {
    ClientMsgID.MSG_ROOM_PERSON_ENTER_RES, ClientMsgID.MSG_ROOM_PERSON_EXIT_RES, ClientMsgID.MSG_ROOM_CHANGE_OWNER_RES,
    ClientMsgID.MSG_ROOM_CHANGE_MAP_RES, ClientMsgID.MSG_ROOM_SYNC_PLAYER_PROP_RES,
    ClientMsgID.MSG_ROOM_SYNC_PLAYER_CAR_INFO_RES,
}

function RoomPlayerPanel.OnEnable()
    isGiving = false
    for _, id in ipairs(changes) do LuaManager.RegisterLuaFunc(id, Refresh) end
    Refresh()
    -- The game opens this view after every race against others. It still hides the panels below then.
    RoomPlayerPanel.view:GetComponent(LuaBehaviour):LuaInvoke(function()
        if not IsInRoom() and UIManager.instance:GetCurPanelName() == "RoomPlayerPanel" then Menu.Back() end
    end, 0.1)
end

function RoomPlayerPanel.OnDisable()
    for _, id in ipairs(changes) do LuaManager.UnRegisterLuaFunc(id, Refresh) end
end

function RoomPlayerPanel.OnBack()
    if IsInRoom() then Mate():RequestExitRoom() end
    Mate().RoomGo = RoomGoBack.exitTheRoom
end

-- These arrive whether the view is open or not.
LuaManager.RegisterLuaFunc(ClientMsgID.MSG_ROOM_NOTIFY_ENTER_RES, function()
    if UIManager.instance:GetUI("RoomPlayerPanel") then Refresh()
    elseif UIManager.instance:GetUI("MainTopPanel") then Menu.Open("RoomPlayerPanel") end  -- else a race has yet to end
end)

LuaManager.RegisterLuaFunc(ClientMsgID.MSG_ROOM_PERSON_EXIT_RES, function()
    local who = Mate().m_exitMember
    if not IsInRoom() or not who or who.m_player.m_actorId ~= PlayerInfo.PDBID() then return end
    Mate().RoomGo = RoomGoBack.exitTheRoom
    if not UIManager.instance:GetUI("MainTopPanel") then return end
    Menu.Hint(Menu.Text("room_left"))
    if UIManager.instance:GetCurPanelName() == "RoomPlayerPanel" then Menu.Back() end
end)

LuaManager.RegisterLuaFunc(ClientMsgID.MSG_ROOM_START_RES, function()
    Menu.Hint(Menu.Text("room_starting"))
end)

return RoomPlayerPanel
