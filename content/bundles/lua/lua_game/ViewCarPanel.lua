-- The car alone, to turn it, to switch its lights and to take a picture.
local ViewCarPanel = {}

local function Find(name) return UIManager.FindChild(ViewCarPanel.view, name) end

-- In a softer light.
local function Soften(isOn)
    local camera = SceneObject.Find("Main Camera")
    if camera then camera:GetComponent(SoftLight).enabled = isOn end
end

local function Light()
    local car = GarageSystem.CurCar
    if car then car:GetComponent(BaseCar):SwitchCarLight() end
end

local function Photo()
    local file = CameraScreenshot.instance:Capture()
    if file == "" then return Menu.Hint(Menu.Text("view_unsaved")) end
    Menu.Hint(string.format(Menu.Text("view_saved"), file), 4)
end

function ViewCarPanel.Awake(view)
    ViewCarPanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    behaviour:AddClick(Find("Btn_Light"), Light)
    behaviour:AddClick(Find("Btn_Photo"), Photo)
end

function ViewCarPanel.OnEnable()
    CarTitle.Show(Find("Car"), GarageSystem.CarGarageType)
    CarTitle.Aim(0, 0.02)  -- no panel covers the right side here
    Soften(true)
end

function ViewCarPanel.OnDisable()
    CarTitle.Aim()
    Soften(false)
end

return ViewCarPanel
