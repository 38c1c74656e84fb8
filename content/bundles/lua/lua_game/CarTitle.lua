-- The name of a car with its kind and score, as the template CarTitle shows it, and what all views of cars say about them.
CarTitle = {}

function CarTitle.Row(type) return ExcelData.Instance.carDataDic[type] end

-- How to get a car that one doesn't have: the easiest of its ways.
function CarTitle.Source(type)
    for _, from in ipairs({ 2, 16, 4, 8 }) do
        if math.floor(CarTitle.Row(type).gainType / from) % 2 == 1 then return Menu.Text("car_from_" .. from) end
    end
    return Menu.Text("car_from_32")
end

function CarTitle.Show(title, type)
    local row = CarTitle.Row(type)
    title:SetActive(row ~= nil)
    if not row then return end
    UIManager.SetChildUIText(title, "Line/CarName", row.carName)
    UIManager.SetChildUIText(title, "CarAbout", Menu.Text("car_kind_" .. row.carType))
    local car = GarageSystem.GetCarPropByType(type)
    local score = car and math.floor(car:GetDataOrigin(4) + car:GetDataRefit(4)) or 0
    UIManager.FindChild(title, "Line/Score"):SetActive(score > 0)
    UIManager.SetChildUIText(title, "Line/Score", tostring(score))
end

-- In the player's paint, once it has been photographed.
function CarTitle.ShowPicture(picture, type)
    local photo = ShotPhoto.GetTexture(type)
    if photo then UIManager.SetUIImage(picture, photo) else UIManager.SetUIImage(picture, "ui/images/car", tostring(type)) end
end

local usual

-- Where the car stands in the picture: so many shares of it beside the middle. Without numbers where it usually does.
function CarTitle.Aim(x, y)
    local camera = SceneObject.Find("Main Camera")
    if not camera then return end
    local view = camera:GetComponent(Camera)
    usual = usual or view.lensShift
    view.lensShift = x and Vector2(x, y) or usual
end

return CarTitle
