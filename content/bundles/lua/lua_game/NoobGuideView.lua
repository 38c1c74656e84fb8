-- The first lessons. The settings lead out of them, too: the next login begins them anew.
local NoobGuideView = {}

function NoobGuideView.Awake(view)
    local behaviour = view:GetComponent(LuaBehaviour)
    local settings = UIManager.FindChild(view, "Settings_LeaveButton")
    behaviour:AddClick(settings, function() UIManager.instance:ShowUI("SettingPanel", "ui/setting", GameLayer.MASK, true) end)
    -- The garage comes anyway then.
    behaviour:AddClick(UIManager.FindChild(view, "Choose_Camera/Btn_Confirm"), function() settings:SetActive(false) end)
end

return NoobGuideView
