-- The bar over the garage's views.
local MainTopPanel = {}

function MainTopPanel.C_UpdateDelay() end

return MainTopPanel
