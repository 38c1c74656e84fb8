-- A new player chooses a rider and a name.
local CreatePlayerPanel = {}

local chosen = 1

local function Part(name) return UIManager.FindChild(CreatePlayerPanel.view, name) end
local function Rider(id) return ExcelData.Instance.roleBaseDataDic[id] end
local function FirstSkin(id) return tonumber(Rider(id).skins:match("%d+")) end

local function Choose(id)
    chosen = id
    UIManager.SetUIText(Part("Window/Intro"), Rider(id).intro)
end

local function RollName()
    Part("Window/InputFieldPlayerName"):GetComponent(InputField).text = LuaGameInterface.GetRandomPlayerName(GameConfig.S_Language)
end

local function Create()
    local name = Part("Window/InputFieldPlayerName"):GetComponent(InputField).text
    if name == "" then return Menu.Hint("给自己起个名字") end
    if DirtyTextFilter.ContainsDirty(name) then return Menu.Hint("请换一个名字") end
    LoadingMode.instance:SendCreateActor(name, chosen, FirstSkin(chosen))
end

function CreatePlayerPanel.Awake(view)
    CreatePlayerPanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    for id = 1, 3 do
        local card = Part("Window/Riders/Rider" .. id)
        UIManager.SetChildUIText(card, "Label", Rider(id).name)
        UIManager.SetUIImage(UIManager.FindChild(card, "Picture"), "ui/images/role", "role_" .. FirstSkin(id))
        behaviour:AddValueChanged(card, function(_, isOn) if isOn then Choose(id) end end)
    end
    behaviour:AddClick(Part("Window/Btn_Dice"), RollName)
    behaviour:AddClick(Part("Window/Btn_Create"), Create)
    behaviour:AddClick(Part("Window/Btn_Back"), function() LoadingMode.instance:BackToLoginPanelFromCreatePlayerPanel() end)
    LoadingMode.instance:AddCreatePlayerNameLengthLimit()
    Choose(1)
end

return CreatePlayerPanel
