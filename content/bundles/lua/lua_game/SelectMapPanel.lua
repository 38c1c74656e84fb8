-- The choice of a track, for everybody who needs one:
--     SelectMapPanel.Ask("race_start", function(map) LoadingSceneMode.LoadScene(map.scenename) end)
local SelectMapPanel = {}

local action, onChosen, isForRoom
local cards = {}

local function Find(path) return UIManager.FindChild(SelectMapPanel.view, path) end

-- `text` names what the button does. For a new room the function also gets the password.
function SelectMapPanel.Ask(text, chosen, forRoom)
    action, onChosen, isForRoom = text, chosen, forRoom or false
    Menu.Open("SelectMapPanel")
end

local function Chosen()
    local maps = PVPCreatMapManager.instance
    return maps:GetAutodromeInfo(maps.CurrentAutodrome) or maps:GetAutodromeInfo(1)
end

local function Choose(map)
    PVPCreatMapManager.instance.CurrentAutodrome = map.id
    for id, card in pairs(cards) do UIManager.FindChild(card, "Chosen"):SetActive(id == map.id) end
    UIManager.SetUIText(Find("Race/Title"), map.mapname)
    UIManager.SetUIImage(Find("Race/Picture"), "ui/images/level", "map_" .. map.id)
    UIManager.SetUIText(Find("Race/Level"), Menu.Text("map_level"):format(map.startdiff))
end

local function AddCard(map)
    local card = SceneObject.Instantiate(Find("Pattern"), Find("Pattern").transform.parent)
    card.name = "Map" .. map.id
    card:SetActive(true)
    cards[map.id] = card
    UIManager.SetChildUIText(card, "Name", map.mapname)
    UIManager.SetUIImage(UIManager.FindChild(card, "Picture"), "ui/images/level", "map_" .. map.id)
    UIManager.SetChildUIText(card, "Level/Text", tostring(map.startdiff))
    SelectMapPanel.view:GetComponent(LuaBehaviour):AddClick(card, function() Choose(map) end)
end

function SelectMapPanel.Awake(view)
    SelectMapPanel.view = view
    cards = {}
    for difficulty = 1, 5 do
        for _, id in each(PVPCreatMapManager.instance:GetAutodMapdiff(difficulty)) do
            AddCard(PVPCreatMapManager.instance:GetAutodromeInfo(id))
        end
    end
    UIManager.SetUIText(Find("Race/Key/Label"), Menu.Text("room_key"))
    UIManager.SetUIText(Find("Race/Key/Field/Placeholder"), Menu.Text("room_key_none"))
    view:GetComponent(LuaBehaviour):AddClick(Find("Race/Btn_OK"), function()
        onChosen(Chosen(), Find("Race/Key/Field"):GetComponent(InputField).text)
    end)
end

function SelectMapPanel.OnEnable()
    Find("Race/Key"):SetActive(isForRoom)
    UIManager.SetUIText(Find("Race/Btn_OK/Text"), Menu.Text(action))
    Choose(Chosen())
end

return SelectMapPanel
