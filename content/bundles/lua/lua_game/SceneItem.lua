-- What all items on a track share. The game tells of each item once at race start; the module of an item, named like its
-- object, finds it here again by the id that every call brings.
SceneItem = { items = {} }

function SceneItem.OnInit(id, item)
    SceneItem.items[id] = item
end

function SceneItem.Get(id)
    return SceneItem.items[id]
end

function SceneItem.ClearList()
    SceneItem.items = {}
end

return SceneItem
