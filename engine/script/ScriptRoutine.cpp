/*
 * Lets a Lua function run as an engine routine that can wait in the middle. RoutineOf puts the
 * function in a ScriptThread, and Run resumes that thread again and again, turning what it yields
 * into something to await, until it ends or throws. The thread shares the ScriptCore and may
 * outlive the Lua state; `main` is null then, and Resume reports the end.
 */
#include "engine/script/ScriptRoutine.h"

#include "engine/assets/Assets.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptCore.h"

namespace engine {

namespace {

/// A Lua coroutine that the program resumes.
class ScriptThread {
public:
    explicit ScriptThread(const ScriptReference& function) : core(function.Core().shared_from_this()) {
        lua_State* L = core->running;
        thread = lua_newthread(L);
        // Nothing in Lua holds the new thread, so this reference keeps it from being collected.
        reference = luaL_ref(L, LUA_REGISTRYINDEX);
        function.PushOn(thread);
        // Asked now, while the function still lies on the thread's stack; each Resume then takes
        // its turn accordingly.
        isStrangers = core->IsStrangers(thread, -1);
    }
    ScriptThread(ScriptThread&& other) = delete;
    ~ScriptThread() {
        if (core->main) luaL_unref(core->running, LUA_REGISTRYINDEX, reference);
    }

    /// False when it has ended; else what it yielded.
    bool Resume(Value& yielded) {
        if (!core->main) return false;
        if (core->callDepth >= ScriptCore::mostCalls) throw Error("script routines nest too deep");
        lua_State* before = core->running;
        ScriptTurn turn(*core, before, isStrangers);
        ++core->callDepth;
        // An error comes back as a status and is not thrown, so the depth is always counted down
        // again.
        int status = lua_resume(thread, 0);
        --core->callDepth;
        core->running = before;
        if (status == LUA_YIELD) {
            // Only the first yielded value counts. The stack is emptied so that index 1 is the
            // first value of the next yield too.
            yielded = lua_gettop(thread) > 0 ? core->Read(thread, 1) : Value();
            lua_settop(thread, 0);
            return true;
        }
        if (status == 0) return false;
        // A failed coroutine keeps its stack, so the traceback can still be read from it.
        luaL_traceback(core->running, thread, lua_tostring(thread, -1), 0);
        std::string message = lua_tostring(core->running, -1);
        lua_pop(core->running, 1);
        throw Error(std::move(message));
    }

private:
    std::shared_ptr<ScriptCore> core;
    lua_State* thread;
    int reference;
    bool isStrangers;
};

template <class T>
T* RecordOf(const Value& value) {
    auto* record = value.As<Record>();
    return record && record->type == &ClassInfo::Of<T>() ? static_cast<T*>(record->object.get()) : nullptr;
}

// Takes the pointer by value: the routine's frame owns the thread while it waits.
Routine Run(std::shared_ptr<ScriptThread> thread) {
    Value wanted;
    while (thread->Resume(wanted)) {
        // yield(0.5) waits half a second; a value of no known kind waits for the next frame, like
        // none.
        if (auto* seconds = wanted.As<double>()) co_await Seconds(float(*seconds));
        else if (auto* started = RecordOf<RoutineHandle>(wanted)) co_await *started;
        else if (auto* routine = RecordOf<Routine>(wanted)) co_await std::move(*routine);
        else if (RecordOf<AssetLoad>(wanted)) co_await std::static_pointer_cast<AssetLoad>(wanted.As<Record>()->object);
        else co_await NextFrame();
    }
}

}  // namespace

Routine RoutineOf(std::shared_ptr<ScriptValue> function) {
    auto* reference = dynamic_cast<ScriptReference*>(function.get());
    if (!reference || reference->IsGone() || !reference->IsFunction()) return {};
    return Run(std::make_shared<ScriptThread>(*reference));
}

Component& ScriptRoutineHost() {
    static Ref<Component> host;
    if (!host) {
        Ref<SceneObject> object = SceneObject::Create("ScriptRoutines");
        object->KeepAcrossScenes();
        host = &object->AddComponent<Component>();
    }
    return *host;
}

}  // namespace engine
