/*
 * Builds trees of scene objects from parsed JSON in two passes. The first creates the objects,
 * sets their own properties and adds components, noting for each component the map that holds its
 * fields. The second fills those fields, handing the builder itself over as resolver, so that
 * names in a field come back to FindObject and FindAsset. Most mistakes are logged with file and
 * line where they occur, and building goes on with the next item. The noted maps are plain
 * pointers into the parsed value, which must therefore outlive the build.
 */
#include "engine/assets/TemplateReader.h"

#include <set>

#include "engine/assets/Json.h"
#include "engine/classes/Convert.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneStore.h"

namespace engine {

// Outside a template there is no tree to search, so the path is refused; TemplateBuilder overrides
// this with a real search.
Object* AssetResolver::FindObject(const std::string& path, const ClassInfo&) const {
    throw Error("no object can be named here: " + path);
}

// An empty name means no asset and gives null, while a name that can't be found throws.
std::shared_ptr<void> AssetResolver::FindAsset(const std::string& name, const ClassInfo& type) const {
    if (name.empty()) return nullptr;
    size_t colon = name.find(':');
    // "ui:button" splits into bundle "ui" and asset "button". Without a colon, npos + 1 wraps
    // around to 0, so the whole name is the asset and the resolver's own bundle is used.
    std::string from = colon == std::string::npos ? bundle : name.substr(0, colon), asset = name.substr(colon + 1);
    // Thrown, so that whoever reads the file can say where the name stands. A damaged asset has told so itself.
    if (!Assets::Exists(from, asset, type))
        throw Error("there is no " + type.name + " " + asset + " in the bundle " + from);
    return Assets::Load(from, asset, type);
}

namespace {

// Gives null for anything but a map. The pointer is borrowed, good only as long as something else
// holds the container.
const Container* MapOf(const Value& value) {
    auto* container = value.As<std::shared_ptr<Container>>();
    return container && (*container)->IsMap() ? container->get() : nullptr;
}
std::string PlaceOf(const Container& map) {
    auto* data = dynamic_cast<const MapData*>(&map);
    return data && data->line ? "line " + ToText(data->line) + ": " : "";
}

// Serves a single tree: the root, the noted components and the set of copied objects gather during
// one Build and are not cleared afterwards.
class TemplateBuilder final : public AssetResolver {
public:
    TemplateBuilder(const std::string& bundle, std::string file) : AssetResolver(bundle), file(std::move(file)) {}

    // `description` must stay alive until this returns, since the second pass still reads the
    // fields through it.
    SceneObject& Build(const Container& description, Transform* parent) {
        SceneObject& root = BuildObject(description, parent);
        // Must be set before the loop, because FindObject starts from the root for paths that
        // don't begin with ".".
        this->root = &root;
        // Only now does everything stand that a field may refer to.
        for (Due& due : components) {
            // The base for "." and "./a" changes with each component, so it has to be set before
            // its fields are filled.
            current = &due.component->Owner();
            FillComponent(due);
        }
        return root;
    }

    /// "a/b" from the template's root, "./a" from the object that carries the field, "." that object.
    Object* FindObject(const std::string& path, const ClassInfo& type) const override {
        SceneObject* object = nullptr;
        if (path == ".") object = current;
        else if (path == "/") object = root;
        else if (path.starts_with("./")) object = current->Place().Find(std::string_view(path).substr(2)).Get();
        else object = root->Place().Find(path).Get();
        if (!object) throw Error("there is no object " + path);
        // The type of the field decides what the path yields: the object itself, its transform, or
        // its component of that type. A field of the plain Object type gets the scene object.
        if (type.DerivesFrom(ClassInfo::Of<SceneObject>()) || &type == &ClassInfo::Of<Object>()) return object;
        if (type.DerivesFrom(ClassInfo::Of<Transform>())) return &object->Place();
        if (Component* component = object->GetComponent(type)) return component;
        throw Error(path + " has no " + type.name);
    }

private:
    // A component waiting for the second pass. `fields` points into the parsed text and owns
    // nothing.
    struct Due {
        Component* component;
        const Container* fields;
    };

    // Runs one step and turns its exception into a log line that names file and place. Only that
    // step is cut short, so one load can show several mistakes.
    template <class Call>
    void Report(const Container& at, Call&& call) {
        try {
            call();
        } catch (const std::exception& e) {
            Log::Error(file + ", " + PlaceOf(at) + e.what());
        }
    }

    // Makes the object, then applies its own keys, then adds components, then descends into the
    // children. Each child is therefore built under a parent that already has its properties.
    SceneObject& BuildObject(const Container& map, Transform* parent) {
        std::string name;
        Report(map, [&] { name = TextOf(map, "name"); });
        // A rect is inherited: below a parent that has one, a new object gets one even if its map
        // doesn't mention it.
        bool hasRect = !map.Find("rect").IsNone() || (parent && parent->IsRect());
        SceneObject* object = nullptr;
        if (!map.Find("use").IsNone()) {
            // A failure before the copy is made leaves `object` null, and the plain object created
            // below takes its place.
            Report(map, [&] {
                std::string used = TextOf(map, "use");
                auto original = std::static_pointer_cast<Template>(FindAsset(used, ClassInfo::Of<Template>()));
                if (!original) throw Error("there is no template " + used);
                object = &SceneStore::CopyTree(original->Root());
                if (parent) SceneStore::AttachPrototype(*object, *parent);
                // Without a name of its own, the copy keeps the one from the template.
                if (!name.empty()) object->SetName(name);
                // Marks the copy with all its descendants, so that children and components written
                // here can change what was copied.
                MarkUsed(*object);
            });
        }
        // Also reached when "use" failed, so the components and children in the map still have an
        // object to go to.
        if (!object) object = &SceneStore::CreatePrototype(name, parent, hasRect);
        // Comes after the copying, so the keys given here win over the values from the template.
        FillObject(*object, map);
        ForEach(map, "components", [&](const Container& component) { AddComponent(*object, component); });
        ForEach(map, "children", [&](const Container& child) { BuildChild(*object, child); });
        return *object;
    }

    /// A child of a used template is changed, not doubled.
    void BuildChild(SceneObject& parent, const Container& map) {
        // A name that is no text counts as missing here. The map then goes to BuildObject, which
        // reads the name again and reports a failed conversion.
        Value given = map.Find("name");
        std::string name = given.As<std::string>() ? *given.As<std::string>() : "";
        // A child with "use" is never matched with an existing one; it adds a new copy.
        Ref<SceneObject> known = name.empty() || !map.Find("use").IsNone() ? nullptr : parent.Place().Find(name);
        // Only copied objects are matched by name. Two children called "lamp" below a freshly made
        // parent thus become two objects.
        if (!known || !usedObjects.count(known.Get())) {
            BuildObject(map, &parent.Place());
            return;
        }
        FillObject(*known, map);
        ForEach(map, "components", [&](const Container& component) { AddComponent(*known, component); });
        ForEach(map, "children", [&](const Container& child) { BuildChild(*known, child); });
    }
    void MarkUsed(SceneObject& object) {
        usedObjects.insert(&object);
        for (Transform* child : object.Place().Children()) MarkUsed(child->Owner());
    }

    // Each key is reported separately, so a bad "tag" doesn't keep "position" from being set.
    void FillObject(SceneObject& object, const Container& map) {
        for (size_t i = 0; i < map.Count(); ++i)
            Report(map, [&] { SetValue(object, *map.KeyAt(i).As<std::string>(), map.At(i)); });
    }
    // Keys that BuildObject handles itself pass without effect; any other unknown key throws,
    // which brings spelling mistakes to light.
    static void SetValue(SceneObject& object, const std::string& key, const Value& value) {
        auto vector = [&] { return Convert<Vector3>::From(value, nullptr); };
        // A scale may also be a single number for all axes: 2 becomes (2, 2, 2).
        if (key == "position") object.Place().SetLocalPosition(vector());
        else if (key == "rotation") object.Place().SetLocalEulerAngles(vector());
        else if (key == "scale")
            object.Place().SetLocalScale(
                value.As<std::shared_ptr<Container>>() ? vector() : Vector3::One() * float(NumberOf(value)));
        else if (key == "active") object.SetActive(Convert<bool>::From(value, nullptr));
        else if (key == "tag") object.SetTag(Convert<std::string>::From(value, nullptr));
        else if (key == "layer") object.SetLayer(LayerOf(value));
        else if (key == "rect") FillRect(object.Rect(), value);
        else if (key != "name" && key != "components" && key != "children" && key != "use")
            throw Error("an object has no \"" + key + "\"");
    }

    static int LayerOf(const Value& value) {
        auto* name = value.As<std::string>();
        int layer = name ? SceneObject::LayerByName(*name) : int(WholeNumberOf(value));
        // One test serves both forms: a negative result is refused, whether it came from a name or
        // was written as a number.
        if (layer < 0) throw Error("there is no layer " + (name ? *name : ToText(layer)));
        return layer;
    }

    /// The name of an anchor alone will do.
    static void FillRect(RectTransform& rect, const Value& value) {
        // Turns "rect": "center" into { "anchors": "center" }. It is declared out here because
        // `map` may refer to it until the end.
        MapData nameOnly;
        nameOnly.items.Add("anchors", value);
        const Container& map = value.As<std::string>() ? nameOnly : WantMap(value);
        // Each preset holds the lower left anchor in x and y and the upper right one in z and w.
        // The table is built on the first call and then kept.
        static const OrderedMap<std::string, Vector4> presets = [] {
            OrderedMap<std::string, Vector4> made;
            const char* const rows[] = {"bottom", "middle", "top"};
            const char* const columns[] = {"left", "center", "right"};
            // Makes the nine points from "bottomleft" to "topright": y = 2 and x = 0 give
            // "topleft" with (0, 1, 0, 1), both anchors in one place.
            for (int y = 0; y < 3; ++y)
                for (int x = 0; x < 3; ++x)
                    made.Add(std::string(rows[y]) + columns[x], {x * 0.5f, y * 0.5f, x * 0.5f, y * 0.5f});
            made.Add("center", {0.5f, 0.5f, 0.5f, 0.5f});
            made.Add("stretch", {0, 0, 1, 1});
            // The four edges span the whole side: "top" runs from (0, 1) to (1, 1).
            made.Add("top", {0, 1, 1, 1});
            made.Add("bottom", {0, 0, 1, 0});
            made.Add("left", {0, 0, 0, 1});
            made.Add("right", {1, 0, 1, 1});
            return made;
        }();
        auto vector = [](const Value& value) { return Convert<Vector2>::From(value, nullptr); };
        if (Value anchors = map.Find("anchors"); !anchors.IsNone()) {
            Vector4 shares;
            if (auto* name = anchors.As<std::string>()) {
                const Vector4* found = presets.Find(*name);
                if (!found) throw Error("there are no anchors \"" + *name + "\"");
                shares = *found;
                // A preset that is a single point moves the pivot there too, so "topleft" sets it
                // to (0, 1). Edges, "stretch" and anchors written as numbers leave the pivot
                // alone. A "pivot" key is read later and wins.
                if (shares.x == shares.z && shares.y == shares.w) rect.SetPivot({shares.x, shares.y});
            } else {
                shares = Convert<Vector4>::From(anchors, nullptr);
            }
            rect.SetAnchorMin({shares.x, shares.y});
            rect.SetAnchorMax({shares.z, shares.w});
            bool stretchesX = shares.x != shares.z, stretchesY = shares.y != shares.w;
            // On an axis where the anchors differ the size delta becomes 0; the other axis keeps
            // its own. "top" clears x and leaves y. A "size" key then replaces both.
            rect.SetSizeDelta({stretchesX ? 0 : rect.SizeDelta().x, stretchesY ? 0 : rect.SizeDelta().y});
        }
        if (Value pivot = map.Find("pivot"); !pivot.IsNone()) rect.SetPivot(vector(pivot));
        if (Value size = map.Find("size"); !size.IsNone()) rect.SetSizeDelta(vector(size));
        rect.SetAnchoredPosition(vector(map.Find("position")));
        // Applied after size and position, so the offsets have the last word. [10, 20, 30, 40]
        // gives a minimum of (10, 20) and a maximum of (-30, -40); the signs turn because inwards
        // means down and left from the upper right anchor.
        if (Value offsets = map.Find("offsets"); !offsets.IsNone()) {  // distances from the anchors, inwards
            Vector4 sides = Convert<Vector4>::From(offsets, nullptr);
            rect.SetOffsetMin({sides.x, sides.y});
            rect.SetOffsetMax({-sides.z, -sides.w});
        }
        // The known keys have already taken effect when an unknown one throws here.
        for (size_t i = 0; i < map.Count(); ++i) {
            std::string key = *map.KeyAt(i).As<std::string>();
            if (key != "anchors" && key != "pivot" && key != "size" && key != "position" && key != "offsets")
                throw Error("a rect has no \"" + key + "\"");
        }
    }

    void AddComponent(SceneObject& object, const Container& map) {
        Report(map, [&] {
            std::string name = TextOf(map, "type");
            const ClassInfo* type = ClassInfo::Find(name);
            if (!type) throw Error("there is no component " + (name.empty() ? "without a type" : name));
            Component* component = object.GetComponent(*type);
            // On a copied object an existing component of this type is changed; on any other
            // object each entry adds a new one, even of the same type.
            if (!component || !usedObjects.count(&object)) component = &object.AddComponent(*type);
            // Only noted here, since the fields may name objects that don't exist yet.
            components.push_back({component, &map});
        });
    }

    void FillComponent(const Due& due) {
        const ClassInfo& type = due.component->Class();
        for (size_t i = 0; i < due.fields->Count(); ++i) {
            std::string name = *due.fields->KeyAt(i).As<std::string>();
            if (name == "type") continue;
            Report(*due.fields, [&] {
                const FieldInfo* field = type.FindField(name);
                // Static and read-only fields are refused with the same message as unknown ones.
                if (!field || field->isStatic || field->isReadOnly) throw Error(type.name + " has no field " + name);
                try {
                    field->Set(due.component, due.fields->At(i), this);
                } catch (const std::exception& e) {
                    // Puts type and field before the message; Report then adds file and line in
                    // front of that.
                    throw Error(type.name + "." + name + ": " + e.what());
                }
            });
        }
    }

    // A missing key and an empty text look the same to the caller.
    static std::string TextOf(const Container& map, const char* key) {
        Value value = map.Find(key);
        return value.IsNone() ? "" : Convert<std::string>::From(value, nullptr);
    }
    // A missing key is fine and calls nothing. An item that is no map is logged and skipped, and
    // the rest of the list still runs.
    template <class Call>
    void ForEach(const Container& map, const char* key, Call&& call) {
        Value value = map.Find(key);
        if (value.IsNone()) return;
        auto* list = value.As<std::shared_ptr<Container>>();
        if (!list || (*list)->IsMap()) {
            Log::Error(file + ", " + PlaceOf(map) + "\"" + key + "\" wants a list of maps");
            return;
        }
        for (size_t i = 0; i < (*list)->Count(); ++i) {
            const Container* item = MapOf((*list)->At(i));
            if (item) call(*item);
            else Log::Error(file + ", " + PlaceOf(map) + "\"" + key + "\" wants a list of maps");
        }
    }

    std::string file;
    SceneObject* root = nullptr;
    SceneObject* current = nullptr;
    std::vector<Due> components;
    std::set<SceneObject*> usedObjects;
};

}  // namespace

std::shared_ptr<Template> ReadTemplate(const std::string& bundle, const std::string& name, const std::string& text) {
    Value parsed = ParseJson(text);
    const Container* map = MapOf(parsed);
    // Thrown, not logged, because without a map there is nothing to build.
    if (!map) throw Error("a template is a map");
    auto made = std::make_shared<Template>();
    made->root = &TemplateBuilder(bundle, bundle + "/" + name).Build(*map, nullptr);
    // A root without a name takes the file's, up to the first dot: "lamp.json" gives "lamp".
    if (made->root->Name().empty()) made->root->SetName(name.substr(0, name.find('.')));
    return made;
}

std::shared_ptr<SceneAsset> ReadScene(const std::string& bundle, const std::string& name, const std::string& text) {
    Value parsed = ParseJson(text);
    const Container* map = MapOf(parsed);
    if (!map) throw Error("a scene is a map");
    // The objects of a scene become children of a made-up root, so the template builder serves for
    // scenes too. Without "objects" the root just stays without children.
    auto root = std::make_shared<MapData>();
    root->items.Add("name", std::string("scene"));
    root->items.Add("children", map->Find("objects"));
    auto scene = std::make_shared<SceneAsset>();
    scene->bundle = bundle;
    scene->objects = std::make_shared<Template>();
    scene->objects->root = &TemplateBuilder(bundle, bundle + "/" + name).Build(*root, nullptr);
    Value environment = map->Find("environment");
    // A wrong environment is logged and left null; the scene with its objects is still returned.
    if (MapOf(environment)) scene->environment = *environment.As<std::shared_ptr<Container>>();
    else if (!environment.IsNone()) Log::Error(bundle + "/" + name + ", \"environment\" wants a map");
    return scene;
}

}  // namespace engine
