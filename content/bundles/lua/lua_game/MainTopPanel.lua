-- The bar over all menus: where one is, the way back, what one owns and who one is.
local MainTopPanel = {}

local shown  -- the panel whose title stands there

local function Part(name) return UIManager.FindChild(MainTopPanel.view, name) end
local function Own(property) return GameManager.Instance:GetMyPlayerInfo():GetPersonPropValue(property) end

local function ShowPlayer()
    local isOnline = GameConfig.Instance.UseNetWork
    for _, name in ipairs({ "Money", "Tickets", "Delay", "Btn_Player/Level" }) do Part(name):SetActive(isOnline) end
    if not isOnline then return UIManager.SetUIText(Part("Btn_Player/Name"), Menu.Text("player_offline")) end
    UIManager.SetUIText(Part("Money/Text"), tostring(Own(Enum_Person_Prop.EN_PERSON_PROP_MONEY)))
    UIManager.SetUIText(Part("Tickets/Text"), tostring(Own(Enum_Person_Prop.EN_PERSON_PROP_TICKET)))
    UIManager.SetUIText(Part("Btn_Player/Level"), tostring(Own(Enum_Person_Prop.EN_PERSON_PROP_LEVEL)))
    UIManager.SetUIText(Part("Btn_Player/Name"), GameManager.Instance:GetMyPlayerInfo():PlayerName())
end

local function ShowTitle(panel)
    shown = panel
    Part("Img_HeadLine"):SetActive(true)
    Part("Img_HeadLine/Btn_Back1"):SetActive(panel ~= "MainHallPanel")
    UIManager.SetUIText(Part("Img_HeadLine/Title"), Menu.Text("title_" .. panel))
end

local signals = { { 100, "signal_good" }, { 200, "signal_normal" }, { math.huge, "signal_bad" } }
local signal

local function ShowDelay()
    local delay = NetMsgService.instance.PingDelay
    for _, step in ipairs(signals) do
        if delay < step[1] then
            if signal ~= step[2] then UIManager.SetUIImage(Part("Delay/Signal"), "ui/singlerace", step[2]) end
            signal = step[2]
            return
        end
    end
end

function MainTopPanel.Awake(view)
    MainTopPanel.view = view
    shown, signal = nil, nil
    Part("Img_HeadLine"):SetActive(false)  -- until there is a panel to name
    local behaviour = view:GetComponent(LuaBehaviour)
    behaviour:AddClick(Part("Img_HeadLine/Btn_Back1"), Menu.Back)
    behaviour:AddClick(Part("Btn_Setting"), function() Menu.Open("SettingPanel") end)
    behaviour:AddClick(Part("Btn_Player"), function() Menu.Open("InformationMainPanel") end)
end

function MainTopPanel.OnEnable()
    ShowPlayer()
    LuaManager.RegisterLuaFunc(ClientMsgID.MSG_PROP_UPDATEPERSON_RES, ShowPlayer)
end

function MainTopPanel.OnDisable() LuaManager.UnRegisterLuaFunc(ClientMsgID.MSG_PROP_UPDATEPERSON_RES, ShowPlayer) end

-- Each frame.
function MainTopPanel.C_UpdateDelay()
    local panel = UIManager.instance:GetCurPanelName()
    if panel ~= shown then  -- others may still show: two are opened at once, or one loads while the player goes back
        Menu.HideOtherPanels(panel)
        ShowTitle(panel)
    end
    if GameConfig.Instance.UseNetWork then ShowDelay() end
end

return MainTopPanel
