-- Races against others: join a room, open one, let the server find opponents, or chase ghosts.
local RaceRoomPanel = {}

local behindPassword = 100  -- the server adds it to the race method of rooms with a password
local shown = {}            -- the rooms of the list
local locked                -- the one whose password is asked for
local ShowRows
local refreshing

local function Find(path) return UIManager.FindChild(RaceRoomPanel.view, path) end
local function Filter() return Find("Rooms/Search"):GetComponent(InputField).text end

local function Search()
    PVPHallRoomMate.instance:RequestSearchRoom(EN_MATCH_TYPE.EN_MATCH_TYPE_RACING, 1, 5, false, 0, 100)
end

local function Enter(room, password)
    ServerTimeoutHandler.instance:WaitingServer(10)
    PVPHallRoomMate.instance:RequestEnterRoom(room, password)
end

local function AskPassword(room)
    local field, isAnother = Find("Rooms/Key/Field"):GetComponent(InputField), room ~= locked
    if isAnother then field.text = "" end
    locked = room
    Find("Rooms/Key"):SetActive(room ~= nil)
    if room and isAnother then field:ActivateInputField() end
    Find("Rooms/Hint"):SetActive(room == nil)
    if room then UIManager.SetUIText(Find("Rooms/Key/Label"), Menu.Text("room_key_of"):format(room)) end
    ShowRows(shown)
end

local function Press(room)
    if room.m_type >= behindPassword then return AskPassword(room.m_id) end
    AskPassword(nil)
    Enter(room.m_id, "")
end

local function ShowRoom(row, room)
    local map = PVPCreatMapManager.instance:GetAutodromeInfo(room.m_mapId)
    UIManager.SetUIImage(UIManager.FindChild(row, "Icon"), "ui/images/level", "map_" .. room.m_mapId)
    UIManager.SetChildUIText(row, "Name", Menu.Text("room_name"):format(room.m_id))
    UIManager.SetChildUIText(row, "Note", Menu.Text("room_kind"):format(map and map.mapname or ""))
    UIManager.SetChildUIText(row, "Figure", room.m_playerCount .. "/" .. room.m_capacity)
    UIManager.FindChild(row, "Lock"):SetActive(room.m_type >= behindPassword)
    UIManager.FindChild(row, "Chosen"):SetActive(room.m_id == locked)
end

local function ShowRooms()
    local mate, filter = PVPHallRoomMate.instance, Filter()
    shown = {}
    local isLockedThere = false
    for i = 0, mate:GetRaceRoomCount() - 1 do
        local room = mate:GetRaceRoom_Index(i)
        if room.m_id:sub(1, #filter) == filter then
            shown[#shown + 1] = room
            isLockedThere = isLockedThere or room.m_id == locked
        end
    end
    AskPassword(isLockedThere and locked or nil)
    Find("Rooms/Empty"):SetActive(#shown == 0)
    UIManager.SetUIText(Find("Rooms/Empty/Text"), Menu.Text(filter == "" and "room_none" or "room_none_such"))
end

local function CreateRoom()
    SelectMapPanel.Ask("room_create", function(map, password)
        Menu.Back()
        ServerTimeoutHandler.instance:WaitingServer(10)
        PVPHallRoomMate.instance:RequestCreateRoom(map.id, map.startdiff, 1, password)
    end, true)
end

local function ShowCar()
    local car = ExcelData.Instance.carDataDic[GarageSystem.CarType]
    if not car then return end
    CarTitle.ShowPicture(Find("Ways/Car/Picture"), car.id)
    UIManager.SetUIText(Find("Ways/Car/Name"), car.carName)
end

local function StartGhostRace(map)
    LuaGameInterface.GhostTrainMapID = map.id
    RaceMode.instance.CurRaceType = RaceType.eGhostTrainRace
    LoadingSceneMode.LoadScene(map.scenename)
end

local function ChangeCar()
    PVPHallRoomMate.instance.RoomCarGo = CarMode.roomSelect
    Menu.Open("SelectCarPanel")
end

function RaceRoomPanel.Awake(view)
    RaceRoomPanel.view = view
    shown, locked = {}, nil
    ShowRows = Menu.List(view, Find("Rooms/List/Viewport/Content"), ShowRoom, Press)
    local behaviour = view:GetComponent(LuaBehaviour)
    behaviour:AddClick(Find("Rooms/Btn_Refresh"), Search)
    behaviour:AddInputOnValueChanged(Find("Rooms/Search"), ShowRooms)
    behaviour:AddClick(Find("Rooms/Key/Btn_Enter"), function()
        Enter(locked, Find("Rooms/Key/Field"):GetComponent(InputField).text)
    end)
    behaviour:AddClick(Find("Rooms/Empty/Btn_Go"), CreateRoom)
    behaviour:AddClick(Find("Ways/Btn_Create"), CreateRoom)
    behaviour:AddClick(Find("Ways/Btn_Match"), function() Menu.Open("MatchPanel") end)
    behaviour:AddClick(Find("Ways/Car/Btn_Car"), ChangeCar)
    behaviour:AddClick(Find("Ways/Btn_Ghost"), function() SelectMapPanel.Ask("race_start", StartGhostRace) end)
    local texts = {
        ["Rooms/Title"] = "room_list", ["Rooms/Search/Placeholder"] = "room_number", ["Rooms/Hint"] = "room_hint",
        ["Rooms/Key/Field/Placeholder"] = "room_key", ["Rooms/Key/Btn_Enter/Text"] = "room_enter",
        ["Rooms/Empty/Btn_Go/Text"] = "room_create", ["Ways/Btn_Create/Text"] = "room_create",
        ["Ways/Btn_Create/Note"] = "room_create_note", ["Ways/Btn_Ghost/Text"] = "ghost_race",
        ["Ways/Btn_Ghost/Note"] = "ghost_race_note", ["Ways/Car/Btn_Car/Text"] = "car_change",
        ["Ways/Btn_Match/Text"] = "match_start",
    }
    for path, text in pairs(texts) do UIManager.SetUIText(Find(path), Menu.Text(text)) end
end

function RaceRoomPanel.OnEnable()
    ChapterManager.instance.CurRaceMode = EnumRaceMode.ePVP  -- the way back from a race
    RaceMode.instance.CurStageInfo = nil
    LuaManager.RegisterLuaFunc(ClientMsgID.MSG_ROOM_SEARCH_ROOM_RES, ShowRooms)
    LuaManager.RegisterLuaFunc(ClientMsgID.MSG_ACTION_CHANGEUSECAR_RES, ShowCar)
    ShowRooms()
    ShowCar()
    Search()
    refreshing = LuaManager.instance:StartTimer(3, 0, Search)
end

function RaceRoomPanel.OnDisable()
    LuaManager.UnRegisterLuaFunc(ClientMsgID.MSG_ROOM_SEARCH_ROOM_RES, ShowRooms)
    LuaManager.UnRegisterLuaFunc(ClientMsgID.MSG_ACTION_CHANGEUSECAR_RES, ShowCar)
    LuaManager.instance:StopTimer(refreshing)
end

return RaceRoomPanel
