-- The garage's view of all cars. So far only what shows that a car is on its way.
local GaragePanel = {}

function GaragePanel.OpenFX_loading() end
function GaragePanel.CloseFX_loading() end

return GaragePanel
