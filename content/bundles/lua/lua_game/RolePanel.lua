-- The riders: who drives for the player, what they can do, wear and tell, and the photos of them.
local RolePanel = {}

local page = "Info"
local rider       -- a RoleInfo; that of one who isn't in the team holds what the table says
local skin        -- position of the skin that is looked at, from 1
local story       -- a RoleStoryInfo
local album = 3   -- which photos: 1 missing, 2 owned, 3 all
local isShown, isStale, hasPicture = false, false, false
local ShowRiders, ShowSkins, ShowStories, ShowPhotos

local function Find(path) return UIManager.FindChild(RolePanel.view, path) end
local function Riders() return RoleManager.instance end
local function IsInUse() return rider.possess and rider.id == Riders().curUseRoleId end

-- --- the picture ---------------------------------------------------------------------------------------------------

local function ShowPicture(isOn)
    if hasPicture == isOn then return end
    hasPicture = isOn
    Find("Backdrop/Rider"):SetActive(isOn)
    if isOn then Riders():InitRoleViewCam(Find("Backdrop/Rider")) else Riders():Clear() end
end

local function WidthOnScreen(picture)
    local camera, middle = UIManager.instance.uiCamera:GetComponent(Camera), picture.transform.position
    local half = picture.transform.rect.width / 2 * UIManager.instance.canvas.transform.localScale.x
    local function x(side) return camera:WorldToScreen(Vector3(middle.x + side * half, middle.y, middle.z)).x end
    return x(1) - x(-1)
end

local function ShowModel()
    if skin <= rider.skinInfos.Count then Riders():ChangeRoleObjBySkinId(rider.id, rider.skinInfos[skin - 1].id) end
end

-- --- pages ---------------------------------------------------------------------------------------------------------

local function ShowInfoPage()
    local row = ExcelData.Instance.roleBaseDataDic[rider.id]
    Find("Info/Experience"):GetComponent(Slider).value = rider.curExperience / math.max(1, rider.maxExperience)
    UIManager.SetUIText(Find("Info/Figure"), rider.curExperience .. "/" .. rider.maxExperience)
    for i = 1, 3 do
        local line, attribute = Find("Info/Attribute" .. i), i <= rider.attrs.Count and rider.attrs[i - 1] or RoleAttributeInfo()
        UIManager.FindChild(line, "Bar/Fill"):GetComponent(Image).fillAmount = attribute.curValue / 100
        UIManager.FindChild(line, "Bar/More"):GetComponent(Image).fillAmount = attribute.maxValue / 100
        UIManager.SetChildUIText(line, "Figure", string.format("%.0f/%.0f", attribute.curValue, attribute.maxValue))
    end
    UIManager.SetUIText(Find("Info/Intro"), row.intro)
    UIManager.SetUIText(Find("Info/Like"), Menu.Text("role_like") .. row.like)
    UIManager.SetUIText(Find("Info/Hate"), Menu.Text("role_hate") .. row.hate)
    Find("Info/Btn_Gift"):SetActive(IsInUse())
    Find("Info/Btn_Use"):GetComponent(Button).interactable = not IsInUse()
    UIManager.SetUIText(Find("Info/Btn_Use/Text"),
        Menu.Text(not rider.possess and "role_missing" or IsInUse() and "role_used" or "role_use"))
end

local function FillSkin(card, info, i)
    local isWorn = rider.possess and info.id == rider.curSkinId
    UIManager.SetUIImage(UIManager.FindChild(card, "Picture"), "ui/images/role", info.data.assetName)
    UIManager.SetChildUIText(card, "Name", info.data.name)
    UIManager.FindChild(card, "Locked"):SetActive(info.locked)
    UIManager.FindChild(card, "Badge"):SetActive(isWorn)
    UIManager.FindChild(card, "Chosen"):SetActive(i == skin)
end

local function ShowSkinsPage()
    local skins = {}
    for _, info in each(rider.skinInfos) do skins[#skins + 1] = info end
    ShowSkins(skins)
    local info = skins[skin]
    local isWorn = info ~= nil and rider.possess and info.id == rider.curSkinId
    Find("Skins/Btn_Wear"):GetComponent(Button).interactable = info ~= nil and rider.possess and not info.locked and not isWorn
    UIManager.SetUIText(Find("Skins/Btn_Wear/Text"), Menu.Text(info and info.locked and "role_locked" or isWorn and "role_worn" or "role_wear"))
end

local function FillStory(row, info)
    local isRead = story ~= nil and story.id == info.id
    UIManager.FindChild(row, "Lock"):SetActive(info.locked)
    UIManager.FindChild(row, "Heart"):SetActive(not info.locked)
    UIManager.SetChildUIText(row, "Name", info.data.name)
    UIManager.SetChildUIText(row, "Note", info.locked and info.data.lockDes or Menu.Text("role_story_open"))
    UIManager.FindChild(row, "Chosen"):SetActive(isRead)
end

local function ShowStoriesPage()
    local stories = {}
    for _, info in each(rider.storyInfos) do stories[#stories + 1] = info end
    ShowStories(stories)
    local text = story and not story.locked and story.data.unlockDes or story and story.data.lockDes or Menu.Text("role_no_story")
    local label = Find("Stories/Page/Viewport/Content/Text"):GetComponent(TextRich)
    label.text = text
    label.transform.sizeDelta = Vector2(label.transform.sizeDelta.x, label.preferredHeight)
end

local function FillPhoto(card, photo)
    UIManager.SetUIImage(UIManager.FindChild(card, "Picture"), "ui/role", photo.assetName)
    UIManager.SetChildUIText(card, "Name", Riders():PossessPhoto(photo.id) and photo.name or "")
    UIManager.FindChild(card, "Locked"):SetActive(not Riders():PossessPhoto(photo.id))
    UIManager.SetChildUIText(card, "Locked/Text", photo.lockDes)
end

local function ShowAlbumPage()
    local photos = {}
    for _, photo in each(Riders():GetAlbumList(album)) do photos[#photos + 1] = photo end
    ShowPhotos(photos)
    Find("Album/Nothing"):SetActive(#photos == 0)
    UIManager.SetUIText(Find("Album/Figure"), Riders():GetAlbumList(2).Count .. "/" .. Riders():GetAlbumList(3).Count)
end

local function OpenPhoto(photo)
    if not Riders():PossessPhoto(photo.id) then return Menu.Hint(photo.lockDes) end
    Find("Photo"):SetActive(true)
    UIManager.SetUIImage(Find("Photo/Picture"), "ui/role", photo.assetName)
    UIManager.SetUIText(Find("Photo/Name"), photo.name)
end

-- --- the view ------------------------------------------------------------------------------------------------------

local show = { Info = ShowInfoPage, Skins = ShowSkinsPage, Stories = ShowStoriesPage, Album = ShowAlbumPage }

local function FillRider(card, info)
    UIManager.SetUIImage(UIManager.FindChild(card, "Window/Picture"), "ui/images/role", info:GetPrefabName(info.curSkinIdx))
    UIManager.SetChildUIText(card, "Name", info.name)
    UIManager.FindChild(card, "Locked"):SetActive(not info.possess)
    UIManager.FindChild(card, "InUse"):SetActive(info.possess and info.id == Riders().curUseRoleId)
    UIManager.FindChild(card, "Chosen"):SetActive(info.id == rider.id)
end

local function ShowName()
    UIManager.SetUIText(Find("Name/Name"), rider.name)
    Find("Name/Grade").transform.anchoredPosition = Vector2(Find("Name/Name"):GetComponent(Text).preferredWidth + 36, -10)
    UIManager.SetUIText(Find("Name/Grade"), rider.possess and rider.lvString .. rider.lvNum or "")
    Find("Name/Hearts"):SetActive(rider.possess)
    for i = 1, 3 do UIManager.FindChild(Find("Name/Hearts/Heart" .. i), "On"):GetComponent(Image).fillAmount = rider:HeartState(i) / 2 end
end

-- One who could still join, as he would begin.
local function Newcomer(id)
    local info = RoleInfo(id)
    info:UpgradeLevelLimitInfo(1)
    return info
end

-- All riders of the table; those in the team as the server describes them.
local function AllRiders()
    local riders = {}
    for id in each(ExcelData.Instance.roleBaseDataDic) do riders[#riders + 1] = Riders().roleInfoDic[id] or Newcomer(id) end
    return riders
end

-- Riders come with a letter: it lies in the store, or can be had in the shop.
local function LookForLetter()
    local letter = 5
    for id, item in each(ExcelData.Instance.propItemDataDic) do
        if item.fncId == letter and GameManager.Instance:GetPropStorageModule():GetEntityCountByCfgId(id) > 0 then
            return Menu.Open("StoragePanel")
        end
    end
    if Menu.Exists("DealerPanel") then Menu.Open("DealerPanel") else Menu.Hint(Menu.Text("role_missing")) end
end

local function Refresh()
    isStale = false
    if not isShown then return end
    rider = Riders().roleInfoDic[rider.id] or rider
    ShowName()
    ShowRiders(AllRiders())
    for name in pairs(show) do Find("Panel/" .. name):SetActive(name == page) end
    show[page]()
end

function RolePanel.RefreshSoon()
    if not isStale then LuaManager.instance:StartTimer(0, 1, Refresh) end
    isStale = true
end

local function ChooseRider(info)
    rider, skin, story = info, info.curSkinIdx + 1, nil
    ShowModel()
    Refresh()
end

-- The album's photos lie where the rider stands.
local function ChoosePage(name)
    page = name
    if page == "Album" then RoleManager.SendRequestPhotoList() end
    Refresh()
end

local function OnPhotos(message)
    Riders():OnReceivePhotoList(message)
    RolePanel.RefreshSoon()
end

function RolePanel.Awake(view)
    RolePanel.view = view
    page, album, hasPicture = "Info", 3, false
    local behaviour = view:GetComponent(LuaBehaviour)
    ShowRiders = Menu.List(view, Find("Riders/Viewport/Content"), FillRider, ChooseRider)
    ShowSkins = Menu.List(view, Find("Skins/List"), FillSkin, function(_, i) skin = i ShowModel() Refresh() end)
    ShowStories = Menu.List(view, Find("Stories/List"), FillStory, function(info) story = info Refresh() end)
    ShowPhotos = Menu.List(view, Find("Album/List"), FillPhoto, OpenPhoto)
    for name in pairs(show) do
        behaviour:AddValueChanged(Find("Tabs/" .. name), function(_, isOn) if isOn then ChoosePage(name) end end)
    end
    behaviour:AddClick(Find("Info/Btn_Use"), function()
        if rider.possess then Menu.Request("RequestUseRider", rider.id) else LookForLetter() end
    end)
    behaviour:AddClick(Find("Info/Btn_Gift"), function() Menu.Open("StoragePanel") end)
    behaviour:AddClick(Find("Skins/Btn_Wear"), function()
        Menu.Request("RequestRiderSkin", rider.id, rider.skinInfos[skin - 1].id)
    end)
    behaviour:AddClick(Find("Photo"), function() Find("Photo"):SetActive(false) end)
    Find("Stories/Page/Viewport/Content/Text"):GetComponent(TextRich).onHrefClick:Add(function(name)
        if Menu.Exists(name) then Menu.Open(name) end
    end)
    Find("Album/Which"):GetComponent(Dropdown).options =
        { Menu.Text("album_all"), Menu.Text("album_owned"), Menu.Text("album_missing") }
    behaviour:AddDropdownValueChanged(Find("Album/Which"), function(_, i) album = 3 - i Refresh() end)
    UIManager.SetUIText(Find("Album/Nothing/Text"), Menu.Text("album_none"))

    local picture, last = Find("Backdrop/Rider"), nil
    local units = picture.transform.rect.width / WidthOnScreen(picture)
    behaviour:AddClick(picture, function() Riders():PlayRandomAni() end)
    behaviour:AddBeginDrag(picture, function(_, position) last = position end)
    behaviour:AddDrag(picture, function(_, position)
        Riders():RotateRoleObj((position.x - last.x) * units)
        last = position
    end)
end

local messages = { ClientMsgID.MSG_RIDER_GETPERSONRIDERLIST_RES, ClientMsgID.MSG_RIDER_GETPERSONRIDERSKINLIST_RES,
                   ClientMsgID.MSG_RIDER_GETPERSONRIDERINFO_RES, ClientMsgID.MSG_RIDER_ADDRIDER_RES,
                   ClientMsgID.MSG_RIDER_ADDSKIN_RES, ClientMsgID.MSG_RIDER_UPDATEPLAYRIDER_RES,
                   ClientMsgID.MSG_RIDER_UPDATERIDERSKIN_RES, ClientMsgID.MSG_RIDER_ADDRIDERSTORY_RES,
                   ClientMsgID.MSG_RIDER_UPATERIDERPROPERTY_RES }

function RolePanel.OnEnable()
    isShown = true
    for _, id in ipairs(messages) do LuaManager.RegisterLuaFunc(id, RolePanel.RefreshSoon) end
    NetMsgService.instance:RegisterHandler(ClientMsgID.MSG_RIDER_GETPEROSNRIDERPHOTOLIST_RES, OnPhotos)
    RoleManager.SendRequestRoleList()  -- at the login only the one in use is known
    ShowPicture(true)
    ChooseRider(Riders().roleInfoDic[Riders().curUseRoleId] or Riders():GetRoleInfo(0) or AllRiders()[1])
end

-- The hall shows the one who drives.
function RolePanel.OnDisable()
    isShown = false
    for _, id in ipairs(messages) do LuaManager.UnRegisterLuaFunc(id, RolePanel.RefreshSoon) end
    NetMsgService.instance:UnRegisterHandler(ClientMsgID.MSG_RIDER_GETPEROSNRIDERPHOTOLIST_RES, OnPhotos)
    ShowPicture(false)
    local driver = Riders().roleInfoDic[Riders().curUseRoleId]
    if driver then Riders():ChangeRoleObj(driver.id, driver.curSkinIdx) end
end

-- A photo closes first.
function RolePanel.OnBack()
    local isOpen = Find("Photo").activeSelf
    Find("Photo"):SetActive(false)
    return isOpen
end

return RolePanel
