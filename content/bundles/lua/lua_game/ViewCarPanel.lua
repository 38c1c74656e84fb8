-- The car alone, to turn it, to switch its lights and to take a picture.
local ViewCarPanel = {}

local function Find(name) return UIManager.FindChild(ViewCarPanel.view, name) end

-- No panel covers the right side here: the car moves into the middle, in a softer light.
local usual
local function Look(isAlone)
    local camera = SceneObject.Find("Main Camera")
    if not camera then return end
    local view = camera:GetComponent(Camera)
    if isAlone then usual = view.lensShift end
    view.lensShift = isAlone and Vector2(0, 0.02) or usual
    camera:GetComponent(SoftLight).enabled = isAlone
end

local function Light()
    local car = GarageSystem.CurCar
    if car then car:GetComponent(BaseCar):SwitchCarLight() end
end

local function Photo()
    CameraScreenshot.instance:Capture()
    UIManager.instance:InteractiveHint(Menu.Text("view_saved"))
end

function ViewCarPanel.Awake(view)
    ViewCarPanel.view = view
    local behaviour = view:GetComponent(LuaBehaviour)
    behaviour:AddClick(Find("Btn_Light"), Light)
    behaviour:AddClick(Find("Btn_Photo"), Photo)
end

function ViewCarPanel.OnEnable()
    CarTitle.Show(Find("Car"), GarageSystem.CarGarageType)
    Look(true)
end

function ViewCarPanel.OnDisable() Look(false) end

return ViewCarPanel
