#include "tools/pack/Check.h"

#include <lua.hpp>
#include <memory>
#include <set>

#include "engine/Engine.h"
#include "engine/EngineClasses.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Json.h"
#include "engine/base/Text.h"
#include "engine/platform/Digest.h"
#include "game/core/GameClasses.h"

using namespace engine;

namespace {

/// Plain data shares the extension of templates; whoever reads it checks what it says.
bool IsPlainData(const std::string& text) {
    Value data = ParseJson(text);
    auto* map = data.As<std::shared_ptr<Container>>();
    if (!map || !(*map)->IsMap()) return true;
    for (const char* key : {"components", "children", "rect", "use"})
        if (!(*map)->Find(key).IsNone()) return false;
    return true;
}

void Compile(const std::string& path, const std::string& script) {
    std::unique_ptr<lua_State, decltype(&lua_close)> state(luaL_newstate(), lua_close);
    if (luaL_loadbufferx(state.get(), script.data(), script.size(), "=", "t") == 0) return;
    std::string problem = lua_tostring(state.get(), -1);  // ":12: what is wrong"
    Log::Error(path + ", line " + problem.substr(problem.find_first_not_of(':')));
}

void CheckFile(const std::string& bundle, const std::string& name) {
    const std::string path = bundle + "/" + name;
    const ClassInfo* type = Assets::TypeOf(name);
    if (type == &ClassInfo::Of<Template>() || name.ends_with(".lua")) {
        auto text = Assets::Load<TextAsset>(bundle, name);
        if (!text) return;
        try {
            if (name.ends_with(".lua")) Compile(path, text->bytes);
            else if (IsPlainData(text->bytes)) return;
        } catch (const std::exception& e) {
            Log::Error(path + ", " + e.what());
            return;
        }
    }
    if (type) Assets::Load(bundle, name, *type);
}

}  // namespace

std::vector<int> CheckBundles(const std::string& contentFolder, const std::vector<std::string>& bundles) {
    EngineSettings settings;
    settings.contentFolder = contentFolder;
    settings.isHeadless = settings.isConstantStep = true;
    settings.hasGraphics = false;
    settings.seed = 1;
    Engine::Start(settings);
    RegisterGameClasses();
    Assets::AddRecordReaders();
    std::set<std::string> told;  // one that several files share counts once
    int listener = Log::AddListener([&](const std::string& text, const std::string&, LogKind kind) {
        if (kind != LogKind::Info) told.insert(text);
    });
    std::vector<int> problems;
    for (const std::string& bundle : bundles) {
        size_t before = told.size();
        for (const std::string& name : Assets::NamesIn(bundle)) CheckFile(bundle, name);
        problems.push_back(int(told.size() - before));
    }
    Log::RemoveListener(listener);
    Engine::Stop();
    return problems;
}

std::string ClassFingerprint() {
    RegisterEngineClasses();
    RegisterGameClasses();
    std::string all;
    for (const ClassInfo* type : ClassInfo::All()) {
        all += "\n" + type->name + " " + (type->base ? type->base->name : "") + ":";
        for (auto& field : type->fields) all += field->name + (field->isReadOnly ? " fixed," : ",");
        for (auto& operation : type->operations)
            all += operation->name + "(" + ToText(uint64_t(operation->ArgumentCount())) + ")";
        for (auto& [name, value] : type->constants) all += name + ",";
    }
    return ToHex(Md5(all));
}
