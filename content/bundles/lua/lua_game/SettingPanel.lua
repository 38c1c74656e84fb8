-- The settings. A race without other people stands still until they are closed.
local SettingPanel = {}

function SettingPanel.OnEnable()
    local race = RaceMode.instance.RaceController
    if race and not race:IsNetworkControlRace() then Time.SetPaused(true) end
end

function SettingPanel.OnDisable() Time.SetPaused(false) end

return SettingPanel
