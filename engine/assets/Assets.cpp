/*
 * Finds assets by name and type, turns bundle files into objects and shares them between callers.
 * A request goes through Find, which opens the bundle and picks a file with its reader, and then
 * Read, which hands back the living instance or runs the reader. Readers may ask for further
 * assets, so Read can be entered again before it returns. Everything hangs on one State that Start
 * makes and Stop deletes; outside that span Store throws. Deferred requests wait in a queue that
 * AdvanceLoads works off.
 */
#include "engine/assets/Assets.h"

#include <chrono>
#include <deque>
#include <map>

#include "engine/Engine.h"
#include "engine/animation/AnimationClip.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/Json.h"
#include "engine/assets/ShapeFile.h"
#include "engine/assets/TemplateReader.h"
#include "engine/base/Language.h"
#include "engine/classes/Convert.h"
#include "engine/render/Material.h"
#include "engine/render/MeshFile.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneStore.h"

namespace engine {

std::function<std::string(const std::string&)> Assets::folderOf;

namespace {

constexpr const char* builtInBundle = "builtin";  ///< lies beside the folder of the others

struct ReaderEntry {
    std::string extension;
    const ClassInfo* type;
    Assets::Reader read;
};
struct QueuedLoad {
    std::shared_ptr<AssetLoad> load;
    std::function<std::shared_ptr<Asset>()> run;
    std::function<void(std::shared_ptr<Asset>)> done;
    int frame;
};
struct State {
    std::string folder;
    std::map<std::string, std::unique_ptr<Bundle>> bundles;
    std::vector<ReaderEntry> readers;
    std::deque<QueuedLoad> queue;
    int frame = 0;
    /// What somebody still uses keeps its identity, whether its bundle is open or not; what an open bundle has given out
    /// once stays at hand.
    std::map<std::string, std::weak_ptr<Asset>> known;
    std::map<std::string, std::vector<std::shared_ptr<Asset>>> held;
};
State* state = nullptr;

State& Store() {
    if (!state) throw Error("the engine is not running");
    return *state;
}

// With the folder "content", "maps/town" gives "content/bundles/maps/town", or "mods/maps/town"
// when folderOf answers "mods". The built-in bundle gives "content/builtin" without asking
// folderOf.
std::string FileOf(const std::string& bundle) {
    if (bundle == builtInBundle) return Store().folder + "/" + builtInBundle;
    std::string other = Assets::folderOf ? Assets::folderOf(bundle) : "";
    return (other.empty() ? Store().folder + "/bundles" : other) + "/" + bundle;
}

// A bundle that fails to open is not remembered, so the next request tries the disk again. The
// pointer stays good until the bundle is unloaded, since the map owns each bundle through its own
// unique_ptr.
Bundle* Open(const std::string& bundle) {
    auto& open = Store().bundles;
    auto found = open.find(bundle);
    if (found != open.end()) return found->second.get();
    if (!Assets::IsSafeName(bundle)) return nullptr;
    auto opened = Bundle::Open(FileOf(bundle));
    if (!opened) return nullptr;
    return (open[bundle] = std::move(opened)).get();
}

// Cuts at the first dot after the last slash: "ui/hero.mat.json" gives "ui/hero", while
// "v1.2/hero" stays whole because no dot follows the slash. The result points into the argument
// and must not outlive it.
std::string_view WithoutExtension(std::string_view name) {
    size_t slash = name.rfind('/'), dot = name.find('.', slash == std::string_view::npos ? 0 : slash);
    return name.substr(0, dot);
}

/// Of the readers with the longest extension that fits, the first that makes the wanted type: a picture can become a
/// texture and a sprite. Text assets take any file.
const ReaderEntry* ReaderOf(const std::string& file, const ClassInfo& type) {
    size_t longest = 0;
    const ReaderEntry* best = nullptr;
    for (const ReaderEntry& entry : Store().readers) {
        if (!file.ends_with(entry.extension) || entry.extension.size() < longest) continue;
        // A longer extension throws out a shorter match even if its own type does not fit. So
        // "town.scene.json" asked for as a Template gives null instead of going to the reader for
        // ".json".
        if (entry.extension.size() > longest) best = nullptr;
        longest = entry.extension.size();
        if (!best && entry.type->DerivesFrom(type)) best = &entry;
    }
    return best;
}

struct Found {
    Bundle* bundle = nullptr;
    size_t position = 0;
    const ReaderEntry* reader = nullptr;  ///< null for plain bytes
};
Found Find(const std::string& bundle, const std::string& asset, const ClassInfo& type) {
    Found found;
    Bundle* open = Assets::IsSafeName(asset) ? Open(bundle) : nullptr;
    if (!open) return found;
    // Only TextAsset itself counts here. It takes a file even when no reader fits and drops a
    // reader that does, so a picture asked for as text arrives as bytes.
    bool isText = &type == &ClassInfo::Of<TextAsset>();
    for (int round = 0; round < 2; ++round)  // the whole file name first, then the name without extension
        for (size_t i = 0; i < open->Names().size(); ++i) {
            const std::string& file = open->Names()[i];
            if (round == 0 ? file != asset
                           : WithoutExtension(file) != asset && WithoutExtension(file) != WithoutExtension(asset))
                continue;
            const ReaderEntry* reader = ReaderOf(file, type);
            if (reader || isText) return {open, i, isText ? nullptr : reader};
        }
    return found;
}

std::shared_ptr<Asset> Read(const std::string& bundle, const Found& found) {
    const std::string& file = found.bundle->Names()[found.position];
    // The type is part of the key because one file can become several kinds of assets. Plain bytes
    // leave it empty, as in "pics:hero.png:".
    std::string key = bundle + ":" + file + ":" + (found.reader ? found.reader->type->name : "");
    if (auto alive = Store().known[key].lock()) return alive;
    std::string bytes;
    if (!found.bundle->Read(found.position, bytes)) return nullptr;
    std::shared_ptr<Asset> asset;
    if (found.reader) {
        // Keys of the reads now on the stack. A reader that reached its own file again through
        // other assets would never end, so a key already listed throws.
        static std::vector<std::string> underWay;
        if (std::find(underWay.begin(), underWay.end(), key) != underWay.end())
            throw Error(file + " is made of itself");
        underWay.push_back(key);
        try {
            asset = found.reader->read(bundle, file, std::move(bytes));
        } catch (const std::exception& e) {
            Log::Error(bundle + "/" + file + ", " + e.what());
        }
        underWay.pop_back();
    } else {
        auto text = std::make_shared<TextAsset>();
        text->bytes = std::move(bytes);
        asset = text;
    }
    if (!asset) return nullptr;
    if (asset->name.empty()) asset->name = WithoutExtension(file);
    // The weak entry finds the asset as long as anyone uses it; the strong one in held keeps it
    // alive until Unload even when nobody does.
    Store().known[key] = asset;
    Store().held[bundle].push_back(asset);
    return asset;
}

/// { "shader": "World", "keywords": [], "queue": 2000, "values": { "_Color": "#ffffff", "_MainTex": "picture" } }
std::shared_ptr<Material> ReadMaterial(const std::string& bundle, const std::string& file, const std::string& text) {
    Value parsed = ParseJson(text);
    const Container& map = WantMap(parsed);
    AssetResolver resolver(bundle);
    std::string shader = Convert<std::string>::From(map.Find("shader"), nullptr);
    // A missing shader still yields a material. From here on the name is the replacement's, so the
    // property messages below speak of "Unlit/Texture".
    if (!Shader::Find(shader)) {
        Log::Error(bundle + "/" + file + ", there is no shader " + shader);
        shader = "Unlit/Texture";
    }
    auto material = Material::Make(shader);
    for (const std::string& keyword : Convert<std::vector<std::string>>::From(map.Find("keywords"), nullptr))
        material->EnableKeyword(keyword);
    if (Value queue = map.Find("queue"); !queue.IsNone()) material->SetRenderQueue(int(WholeNumberOf(queue)));
    Value given = map.Find("values");
    static const MapData nothing;
    const Container& values = given.IsNone() ? nothing : WantMap(given);
    for (size_t i = 0; i < values.Count(); ++i) {
        std::string name = *values.KeyAt(i).As<std::string>();
        Value value = values.At(i);
        if (!material->HasProperty(name))
            Log::Error(bundle + "/" + file + ", the shader " + shader + " has no " + name);
        // The form of the value picks the setter: "picture" names a texture, "#ffffff" or a list
        // is a colour, and what remains must be a number. A property the shader lacks is logged
        // above but set all the same.
        auto* word = value.As<std::string>();
        if (word && !word->starts_with('#'))
            material->SetTexture(
                name, std::static_pointer_cast<Texture>(resolver.FindAsset(*word, ClassInfo::Of<Texture>())));
        else if (word || value.As<std::shared_ptr<Container>>()) material->SetColor(name, ColorOf(value));
        else material->SetFloat(name, float(NumberOf(value)));
    }
    return material;
}

void AddUsualReaders() {
    using Name = const std::string&;
    auto picture = [](Name, Name file, std::string bytes) -> std::shared_ptr<Asset> {
        auto texture = Texture::FromPicture(bytes);
        if (!texture) throw Error("no picture");
        texture->name = WithoutExtension(file);
        return texture;
    };
    for (const char* extension : {".png", ".jpg", ".tga"})
        Assets::AddReader(extension, ClassInfo::Of<Texture>(), picture);
    Assets::AddReader(".json", ClassInfo::Of<Template>(),
                      [](Name bundle, Name file, std::string bytes) { return ReadTemplate(bundle, file, bytes); });
    Assets::AddReader(".scene.json", ClassInfo::Of<SceneAsset>(),
                      [](Name bundle, Name file, std::string bytes) { return ReadScene(bundle, file, bytes); });
    Assets::AddReader(".mat.json", ClassInfo::Of<Material>(),
                      [](Name bundle, Name file, std::string bytes) { return ReadMaterial(bundle, file, bytes); });
    Assets::AddReader(".clip.json", ClassInfo::Of<AnimationClip>(), [](Name, Name file, std::string bytes) {
        return AnimationClip::Read(std::string(WithoutExtension(file)), bytes);
    });
    Assets::AddReader(".shader", ClassInfo::Of<Shader>(), [](Name, Name file, std::string bytes) {
        return Shader::FromText(std::string(WithoutExtension(file)), bytes);
    });
    Assets::AddReader(".shape.json", ClassInfo::Of<Mesh>(),
                      [](Name, Name, std::string bytes) { return ReadShape(bytes); });
    Assets::AddReader(".mesh", ClassInfo::Of<Mesh>(), [](Name, Name, std::string bytes) { return ReadMesh(bytes); });
}

/// Assets that are nothing but fields: NAME.TYPE.json.
std::shared_ptr<Asset> ReadRecord(const std::string& bundle, const std::string& text, const ClassInfo& type) {
    Value parsed = ParseJson(text);
    // AddRecordReaders registers only types that have makeRecord and derive from Asset; this call
    // and the cast below rely on both.
    auto made = type.makeRecord();
    AssetResolver resolver(bundle);
    FillFields(type, made.get(), WantMap(parsed), &resolver);
    return std::static_pointer_cast<Asset>(made);
}

}  // namespace

int Asset::NextId() {
    static int last = 0;
    return ++last;
}

// --- loading --------------------------------------------------------------------------------------------------------

bool Assets::Exists(const std::string& bundle, const std::string& asset, const ClassInfo& type) {
    return Find(bundle, asset, type).bundle != nullptr;
}

std::shared_ptr<Asset> Assets::Load(const std::string& bundle, const std::string& asset, const ClassInfo& type) {
    Found found;
    // With an ending "_de", "signs.png" is first sought as "signs_de", which also finds
    // "signs_de.png". The plain name is the fallback. Exists and LoadBuiltIn do not look at the
    // ending.
    if (!Language::ending.empty()) found = Find(bundle, std::string(WithoutExtension(asset)) + Language::ending, type);
    if (!found.bundle) found = Find(bundle, asset, type);
    if (found.bundle) return Read(bundle, found);
    Log::Warning("there is no " + type.name + " " + asset + " in the bundle " + bundle);
    return nullptr;
}

std::shared_ptr<Asset> Assets::LoadBuiltIn(const std::string& path, const ClassInfo& type) {
    Found found = Find(builtInBundle, path, type);
    if (found.bundle) return Read(builtInBundle, found);
    return nullptr;
}

std::shared_ptr<AssetLoad> Assets::LoadLater(const std::string& bundle, const std::string& asset, const ClassInfo& type,
                                             std::function<void(std::shared_ptr<Asset>)> done) {
    // Only the bundle is checked now. A missing asset shows when the load is due, as a null result
    // and a null passed to done.
    if (!Open(bundle)) {
        Log::Warning("there is no bundle " + bundle);
        if (done) Guarded("loaded asset", [&] { done(nullptr); });
        return nullptr;
    }
    auto load = std::make_shared<AssetLoad>();
    // The names are copied into the closure, but type is held by reference and must live until the
    // load has run.
    Store().queue.push_back({load, [=, &type] { return Load(bundle, asset, type); }, std::move(done), Store().frame});
    return load;
}

std::shared_ptr<AssetLoad> Assets::LoadBuiltInLater(const std::string& path, const ClassInfo& type,
                                                    std::function<void(std::shared_ptr<Asset>)> done) {
    auto load = std::make_shared<AssetLoad>();
    Store().queue.push_back({load, [=, &type] { return LoadBuiltIn(path, type); }, std::move(done), Store().frame});
    return load;
}

void Assets::AdvanceLoads() {
    State& store = Store();
    // Counted up before the loop, so that requests from earlier frames are due, while those a
    // callback adds during this call carry the new number and wait for the next one.
    ++store.frame;
    auto start = std::chrono::steady_clock::now();
    auto isTimeLeft = [&] {  // a long queue is spread over frames, but for runs that must repeat exactly
        return Engine::Settings().isConstantStep ||
               std::chrono::steady_clock::now() - start < std::chrono::milliseconds(8);
    };
    while (!store.queue.empty() && store.queue.front().frame < store.frame && isTimeLeft()) {
        // Taken off the queue before it runs, because run and done may add requests. These go to
        // the back, so the front stays the oldest and the loop can stop at the first one not yet
        // due.
        QueuedLoad due = std::move(store.queue.front());
        store.queue.pop_front();
        Guarded("loading", [&] { due.load->result = due.run(); });
        // Set before the callback, so that done already sees a finished load. A load that failed
        // is done too, with a null result.
        due.load->isDone = true;
        if (due.done) Guarded("loaded asset", [&] { due.done(due.load->result); });
    }
}

// --- bundles --------------------------------------------------------------------------------------------------------

bool Assets::HasBundle(const std::string& bundle) { return Open(bundle) != nullptr; }
std::vector<std::string> Assets::NamesIn(const std::string& bundle) {
    Bundle* open = Open(bundle);
    return open ? open->Names() : std::vector<std::string>();
}

void Assets::Unload(const std::string& bundle) {
    // Does not go through Store, which would throw after Stop. The built-in bundle stays open
    // until then.
    if (!state || bundle == builtInBundle) return;
    state->bundles.erase(bundle);
    // Moved out first, so that the assets are released at the end of the function, when both maps
    // are settled. Destroying one can run other code, as ~Template does. Those still used
    // elsewhere live on and are found through known.
    auto released = std::move(state->held[bundle]);
    state->held.erase(bundle);
}

void Assets::UnloadAll() {
    std::vector<std::string> open;
    for (auto& [name, bundle] : Store().bundles) open.push_back(name);
    for (auto& name : open) Unload(name);
}

bool Assets::IsSafeName(std::string_view name) {
    if (name.empty() || name.size() > 200) return false;
    // Unsigned, because UTF-8 bytes above 0x7F would be negative in a signed char and count as
    // control characters.
    for (unsigned char c : name)
        if (c < 0x20 || c == '\\' || c == ':' || c == 0x7F) return false;
    // An empty part stands for a leading, trailing or double slash, as in "/a", "a/" and "a//b".
    for (const std::string& part : Split(name, '/'))
        if (part.empty() || part == "." || part == "..") return false;
    return true;
}

void Assets::AddReader(const std::string& extension, const ClassInfo& type, Reader reader) {
    auto& readers = Store().readers;
    // Replaces the same pair of extension and type, so AddRecordReaders can run again without
    // doubling entries. The replacement moves to the end, which matters to ReaderOf when several
    // types share an extension.
    std::erase_if(readers,
                  [&](const ReaderEntry& entry) { return entry.extension == extension && entry.type == &type; });
    readers.push_back({extension, &type, std::move(reader)});
}

void Assets::Start(std::string contentFolder) {
    state = new State;
    state->folder = std::move(contentFolder);
    AddUsualReaders();
    AddRecordReaders();
}

void Assets::AddRecordReaders() {
    // A class Weapon takes files such as "sword.Weapon.json", and its longer extension wins over
    // the plain ".json" of templates.
    for (const ClassInfo* type : ClassInfo::All())
        if (type->makeRecord && type->DerivesFrom(ClassInfo::Of<Asset>()))
            AddReader("." + type->name + ".json", *type,
                      [type](const std::string& bundle, const std::string&, std::string bytes) {
                          return ReadRecord(bundle, bytes, *type);
                      });
}

const ClassInfo* Assets::TypeOf(const std::string& file) {
    const ReaderEntry* reader = ReaderOf(file, ClassInfo::Of<Asset>());
    return reader ? reader->type : nullptr;
}

void Assets::Stop() {
    if (!state) return;
    // Cleared before the deletion, so that an asset whose destructor calls Unload finds no state
    // and returns at once instead of touching maps that are being destroyed.
    State* old = std::exchange(state, nullptr);
    delete old;
    folderOf = nullptr;
}

// --- templates ------------------------------------------------------------------------------------------------------

Template::~Template() {
    if (root) root->DestroyAtOnce();
}
// The root must be set and alive; neither this nor Instantiate checks it.
SceneObject& Template::Root() const { return *root; }
Ref<SceneObject> Template::Instantiate(Transform* parent) const { return SceneObject::Instantiate(*root, parent); }
Ref<SceneObject> Template::Instantiate(Vector3 position, Quaternion rotation) const {
    return SceneObject::Instantiate(*root, position, rotation);
}

}  // namespace engine
