/*
 * Checks the bridge between Lua and the program: described members, overloads, containers,
 * callbacks, errors, destroyed objects, routines and components written in Lua, and the limits on
 * text from outside. The fixture starts the engine, registers a few classes and enums, and makes a
 * script state; a test then runs Lua text and compares the results, turned into text, with what it
 * expects. Run is for the game's own scripts, RunOutside for a stranger's text in the same state,
 * which is held to stricter rules. Cases in a table run in order on one state and one shared
 * Workshop, so later ones can depend on what earlier ones changed.
 */
#include <gtest/gtest.h>

#include <array>
#include <thread>

#include "engine/Engine.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptComponent.h"
#include "engine/script/ScriptModules.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/Text.h"

namespace engine {
namespace {

// Workshop holds this class both by value (best) and through shared pointers (lift, parts), so
// scripts meet both kinds of ownership with one type.
struct Part {
    int size = 1;
    Vector3 place;
    static void Describe(ClassDescription<Part>& about) {
        about.ForScripts();
        about.Field("size", &Part::size);
        about.Field("place", &Part::place);
    }
};

// The numbers are neither consecutive nor start at zero, so a script that reads 7 for Blue has the
// value and not the position.
enum class Paint { Red = 3, Blue = 7 };
enum class Tool { Jack = 1 };

/// Everything that crosses between scripts and the program, in one class.
class Workshop {
public:
    static void Describe(ClassDescription<Workshop>& about) {
        about.ForScripts();
        about.Constructor<>();
        about.StaticProperty("instance", &Workshop::Instance);
        about.StaticVariable("openHours", &openHours);
        about.Field("name", &Workshop::name);
        about.Field("best", &Workshop::best);
        about.Field("lift", &Workshop::lift);
        // Applies to the field described just before it, lift: assigning nil to it raises an error
        // and leaves the old part in place.
        about.Needed();
        about.Field("parts", &Workshop::parts);
        about.Field("sizes", &Workshop::sizes);
        about.Field("shifts", &Workshop::shifts);
        about.Field("byName", &Workshop::byName);
        about.Field("shelves", &Workshop::shelves);
        // The getter must return a reference, or scripts would change a copy. It also makes the
        // shelf when there is none, so a script that took topShelf and then cleared shelves can
        // still write: the write goes to a new "top" entry.
        about.Property("topShelf", [](Workshop& self) -> auto& { return self.shelves["top"]; });
        about.StaticVariable("holidays", &Workshop::holidays);
        about.Field("onSold", &Workshop::onSold);
        about.Field("paint", &Workshop::paint);
        // One above 2^60 needs more digits than a double has, so a trip through a plain Lua number
        // would lose the last 1. Scripts must get it as a 64-bit integer and hand it back
        // unchanged to IsSameId.
        about.Property("id", [](Workshop&) { return (int64_t(1) << 60) + 1; });
        about.Operation("Show", [](Workshop&, std::string, Delegate<int>) { return "text, function"; });
        about.Operation("Show", [](Workshop&, std::string, int) { return "text, number"; });
        about.Operation("Show", [](Workshop&, Ref<SceneObject>, std::string, int, bool) { return "object"; });
        about.Operation("Move", [](Workshop&, double, double, double, double) { return "numbers"; });
        // The delegate at the end may be left out: w:Move(Vector3(1, 2, 3), 4) has two arguments
        // and still lands here.
        about.Operation("Move", [](Workshop&, Vector3, double, Delegate<>) { return "vector"; });
        about.Operation("Fill", [](Workshop&, std::string, std::string) { return "text"; });
        about.Operation("Fill", [](Workshop&, std::string, std::shared_ptr<ScriptValue>) { return "table"; });
        about.Operation("IsSameId", [](Workshop& self, int64_t id) { return id == self.Id(); });
        // The list is taken by reference and changed, so a Lua table passed in must receive the
        // changes: {150, 20} comes back as {110, 20, 1}.
        about.Operation("Cap", [](Workshop&, std::vector<int>& marks) {
            for (int& mark : marks) mark = std::min(mark, 110);
            marks.push_back(1);
        });
        about.Operation("Fail", [](Workshop&) { throw Error("the press is broken"); });
        about.Operation("CallBack", [](Workshop&, std::shared_ptr<ScriptValue> f) { return f->Call({}); });
        // Spends time in the program instead of in Lua, for the test that text from outside cannot
        // go on by waiting out here.
        about.Operation("Wait", [](Workshop&) { std::this_thread::sleep_for(std::chrono::milliseconds(50)); });
        about.Operation("Keep", [](Workshop& self, std::shared_ptr<ScriptValue> f) { self.kept.push_back(f); });
        // Shows how a fraction reaches an int parameter: it is cut toward zero, so -2.7 gives -2
        // and not -3.
        about.Operation("Truncate", [](Workshop&, int number) { return number; });
        about.StaticOperation("Twice", [](int number) { return number * 2; });
        // Shares its name with the operations above, so one set of overloads holds both kinds. It
        // can be called on the class or, with a colon, on an instance.
        about.StaticOperation("Show", [](Vector3) { return "class"; });
        // Takes one text and however many arguments follow, each turned into text: Join('a', 1,
        // 'b', 2.5) gives "a,1,b,2.5", and Join('a') gives "a".
        about.StaticOperation("Join", [](std::string first, MoreArguments more) {
            for (auto& text : more.Texts()) first += "," + text;
            return first;
        });
    }
    // One object for the whole process, so it outlives every engine and script state. The fixture
    // assigns a new Workshop to it before and after a test to drop changed fields and kept script
    // values.
    static Workshop* Instance() {
        static Workshop instance;
        return &instance;
    }
    int64_t Id() const { return (int64_t(1) << 60) + 1; }

    std::string name = "Pit";
    Part best;
    std::shared_ptr<Part> lift = std::make_shared<Part>();
    std::vector<std::shared_ptr<Part>> parts;
    std::vector<int> sizes{5, 6};
    std::array<int, 2> shifts{6, 14};
    OrderedMap<std::string, int> byName;
    OrderedMap<std::string, OrderedMap<int, int>> shelves;
    // Static members are not touched when the fixture assigns a new Workshop; they keep what a
    // test wrote.
    static inline std::vector<int> holidays;
    Delegate<int> onSold;
    Paint paint = Paint::Red;
    std::vector<std::shared_ptr<ScriptValue>> kept;
    static inline int openHours = 8;
};

class ScriptTest : public testing::Test {
protected:
    // The engine starts first, then classes and enums are registered, and the script state is made
    // last, when all the names are known.
    ScriptTest() {
        EngineSettings settings;
        settings.isConstantStep = true;
        settings.seed = 1;
        Engine::Start(settings);
        RegisterClass<Part>("Part");
        RegisterClass<Workshop>("Workshop");
        RegisterEnum<Paint>("Paint", {{"Red", Paint::Red}, {"Blue", Paint::Blue}});
        RegisterEnum<Tool>("Workshop.Tool", {{"Jack", Tool::Jack}});
        *Workshop::Instance() = Workshop();
        scripts = std::make_unique<ScriptState>();
    }
    // The shop is emptied while the script state is normally still there, so its callbacks and
    // kept functions go first. The engine stops next, and the state that scene components may
    // refer to goes last.
    ~ScriptTest() override {
        *Workshop::Instance() = Workshop();
        Engine::Stop();
        scripts.reset();
    }
    /// What the text returns, as text; an error as "error: ..." without its traceback.
    std::string Run(const std::string& text) {
        try {
            auto results = scripts->Run(text, "test");
            std::string joined;
            for (auto& result : results) joined += (joined.empty() ? "" : " ") + TextOf(result);
            return joined;
        } catch (const Error& error) {
            return "error: " + error.text.substr(0, error.text.find('\n'));
        }
    }
    /// The first result of somebody else's text.
    std::string RunOutside(const std::string& text) {
        try {
            auto results = scripts->RunStrangersText(text, "outside");
            // Text that returns nothing gives an empty string, which differs from "nil" for a text
            // that returns nil.
            return results.empty() ? "" : TextOf(results[0]);
        } catch (const Error& error) {
            return "error: " + error.text.substr(0, error.text.find('\n'));
        }
    }
    static std::string TextOf(const Value& v) {
        // Truth values and nil are handled here; numbers and texts go through the same conversion
        // that a string parameter would use.
        if (auto* truth = v.As<bool>()) return *truth ? "true" : "false";
        if (v.IsNone()) return "nil";
        return Convert<std::string>::From(v, nullptr);
    }
    std::unique_ptr<ScriptState> scripts;
};

TEST_F(ScriptTest, ReachesDescribedMembers) {
    auto object = SceneObject::Create("Door");
    scripts->SetGlobal("door", Ref<Object>(object.Get()));
    // The order matters: the second case renames the shared shop to "Box", and the case that makes
    // a Workshop of its own expects that name to be unchanged. Assigning 9.9 to the int openHours
    // stores 9. The door used as a table key must be found again through its transform, so both
    // ways to reach one object have to give equal keys.
    const std::pair<const char*, const char*> cases[] = {
        {"return Workshop.instance.name", "Pit"},
        {"Workshop.instance.name = 'Box' return Workshop.instance.name", "Box"},
        {"Workshop.openHours = 9.9 return Workshop.openHours, Workshop.Twice(4)", "9 8"},
        {"return Paint.Blue, Workshop.instance.paint == Paint.Red, Workshop.Tool.Jack", "7 true 1"},
        {"Time.scale = 0.5 local scale = Time.scale Time.scale = 1 return scale", "0.5"},
        {"Workshop.instance.best.size = 4 return Workshop.instance.best.size", "4"},
        {"local w = Workshop() w.name = 'Own' return w.name, Workshop.instance.name", "Own Box"},
        {"return Workshop.instance == Workshop.instance, Workshop() == Workshop.instance", "true false"},
        {"return Workshop.instance:Truncate(-2.7)", "-2"},
        {"return Workshop.instance:Twice(4), Workshop.instance:Show(Vector3()), Workshop.Show(Vector3())",
         "8 class class"},
        {"return Workshop.Join('a'), Workshop.Join('a', 1, 'b', 2.5), Workshop.Join(1,2,3,4,5,6,7,8,9,10,11,12,13)",
         "a a,1,b,2.5 1,2,3,4,5,6,7,8,9,10,11,12,13"},
        {"local id = Workshop.instance.id return Workshop.instance:IsSameId(id), id == Workshop.instance.id, "
         "tostring(id)",
         "true true 1152921504606846977LL"},
        {"door.transform.localPosition = Vector3(1, 2, 3) * 2 return tostring(door.transform.localPosition)",
         "(2, 4, 6)"},
        {"door.transform.localRotation = Quaternion.Euler(10, 20, 30) local e = door.transform.localEulerAngles "
         "return math.floor(e.x + 0.5), math.floor(e.y + 0.5), math.floor(e.z + 0.5)",
         "10 20 30"},
        {"return door:GetComponent(ScriptComponent) == nil, door.name", "true Door"},
        {"local t = {} t[door] = 5 return t[door.transform.object]", "5"},
        {"return pcall(function() return Workshop.instance.nothing end)",
         "false test:1: Workshop has no member nothing"},
        {"local w = Workshop() return pcall(function() w.lift = nil end), w.lift ~= nil", "false true"},
    };
    for (auto& [text, expected] : cases) EXPECT_EQ(Run(text), expected) << text;
}

TEST_F(ScriptTest, ChoosesOverloadsByCountAndKind) {
    scripts->SetGlobal("door", Ref<Object>(SceneObject::Create("Door").Get()));
    // The number of arguments and their kinds decide together, and nil for the second argument of
    // Fill picks the text overload. With one overload and the right count, the error names the
    // wrong argument; otherwise it lists the kinds that were given. Calling with a dot puts a
    // number where the object belongs, and the error points to the colon.
    const std::pair<const char*, const char*> cases[] = {
        {"return w:Show('A', function() end)", "text, function"},
        {"return w:Show('A', 2)", "text, number"},
        {"return w:Show(door, 'A', 1, true)", "object"},
        {"return w:Move(1, 2, 3, 4)", "numbers"},
        {"return w:Move(Vector3(1, 2, 3), 4)", "vector"},
        {"return w:Fill('%1', {'a'})", "table"},
        {"return w:Fill('%1', 'a')", "text"},
        {"return w:Fill('%1', nil)", "text"},
        {"w:Show(1, 2)", "error: test:1: Workshop.Show takes no (number, number)"},
        {"w:Truncate('a')", "error: test:1: Workshop.Truncate, argument 1: wanted number, got text"},
        {"w:Truncate(1, 2)", "error: test:1: Workshop.Truncate takes no (number, number)"},
        {"w.Truncate(1)", "error: test:1: Workshop.Truncate wants its object first: call it with a colon"},
    };
    for (auto& [text, expected] : cases)
        EXPECT_EQ(Run("local w = Workshop.instance " + std::string(text)), expected) << text;
}

TEST_F(ScriptTest, ContainersCrossByReference) {
    // Lists count from 0 and are shared with the program, not copied. The loop with each walks
    // over what was there at its start: Remove empties the list on the way, yet 1, 6 and 7 are all
    // visited. A map keeps the order of first insertion, so setting 'b' again gives "b3a2";
    // assigning nil removes an entry. The keys 7 and '7' are different. The sizes stay empty after
    // the second case, which is why a later one reports a list of 0.
    const std::pair<const char*, const char*> cases[] = {
        {"w.sizes:Add(7) w.sizes[0] = 1 return w.sizes.Count, w.sizes[0], w.sizes[2]", "3 1 7"},
        {"local s = '' for i, x in each(w.sizes) do s = s .. i .. '=' .. x .. ' ' w.sizes:Remove(x) end return s, "
         "w.sizes.Count",
         "0=1 1=6 2=7  0"},
        {"w.byName['b'] = 1 w.byName['a'] = 2 w.byName['b'] = 3 local s = '' for k, v in each(w.byName) do s = s .. k "
         ".. v end "
         "w.byName['a'] = nil return s, w.byName.Count, w.byName['a']",
         "b3a2 1 nil"},
        {"w.parts:Add(Part and w.best) return w.parts[0].size", "1"},
        {"return pcall(function() w.parts[0] = nil end), pcall(function() w.parts = List(nil) end), "
         "pcall(function() w.parts:Add(Dictionary()) end), w.parts[0].size, w.parts.Count",
         "false false false 1 1"},
        {"local marks = {150, 20} w:Cap(marks) return marks[1], marks[2], marks[3]", "110 20 1"},
        {"local marks = List(150) w:Cap(marks) return marks.Count, marks[0]", "2 110"},
        {"local none = coroutine.create(print) w:Cap(none) return coroutine.status(none)", "suspended"},
        {"local d = Dictionary() d[7] = 'a' d['7'] = 'b' d[8] = 'c' d[8] = nil local s = '' "
         "for k, v in each(d) do s = s .. type(k) .. k .. v end return s, d.Count",
         "number7astring7b 2"},
        {"return w.sizes[5]", "error: test:1: no such place in a list of 0"},
        {"w.shifts[1] = 15 return w.shifts.Count, w.shifts[0], w.shifts[1]", "2 6 15"},
        {"w.shifts:Add(22)", "error: test:1: the length of this list is fixed"},
        {"w.shelves['a'] = Dictionary() local shelf = w.shelves['a'] shelf[1] = 5 local s = w.shelves['a'][1] "
         "w.shelves['a'] = nil return s, pcall(function() return shelf[1] end)",
         "5 false test:1: what held this list has dropped it"},
        {"local shelf = w.topShelf w.shelves:Clear() shelf[1] = 5 return w.shelves['top'][1]", "5"},
        {"local chain = List() for i = 1, 200000 do chain = List(chain) end collectgarbage() chain = nil "
         "collectgarbage() return 'longer than the stack'",
         "longer than the stack"},
        {"Workshop.holidays:Add(24) return Workshop.holidays.Count, Workshop.holidays[0]", "1 24"},
        {"local made = Workshop() local sizes = made.sizes made = nil collectgarbage() collectgarbage() return "
         "sizes[1]",
         "6"},
    };
    // The last cases are about lifetime. A shelf taken from a map raises an error once its entry
    // is removed, while a list taken from a Workshop keeps that Workshop alive after the script
    // lets go of it. Freeing 200000 nested lists must not recurse once per level, or the native
    // stack would run out.
    for (auto& [text, expected] : cases)
        EXPECT_EQ(Run("local w = Workshop.instance " + std::string(text)), expected) << text;
}

TEST_F(ScriptTest, FunctionsServeAsCallbacks) {
    Workshop& shop = *Workshop::Instance();
    // A delegate calls its functions in the order they were added and keeps duplicates, so one
    // call with 1 gives "A1B1A1". Removing B leaves both entries of A.
    Run("heard = '' function A(n) heard = heard .. 'A' .. n end function B(n) heard = heard .. 'B' .. n end "
        "local sold = Workshop.instance.onSold sold:Add(A) sold:Add(B) sold:Add(A)");
    shop.onSold(1);
    EXPECT_EQ(Run("return heard"), "A1B1A1");
    Run("heard = '' Workshop.instance.onSold:Remove(B) Workshop.instance.onSold(2)");
    EXPECT_EQ(Run("return heard"), "A2A2");

    // each crossing has a reference of its own; releasing one leaves the others alive
    Run("Workshop.instance:Keep(A) Workshop.instance:Keep(A) Workshop.instance:Keep(B)");
    // The same function handed over twice gives two values that are equal and share one identity,
    // though each is released separately.
    EXPECT_TRUE(shop.kept[0]->Equals(*shop.kept[1]));
    EXPECT_EQ(shop.kept[0]->Identity(), shop.kept[1]->Identity());
    EXPECT_FALSE(shop.kept[0]->Equals(*shop.kept[2]));
    shop.kept[0]->Release();
    Run("heard = ''");
    // Calling a released value does nothing and raises no error, so "A3" is missing from the text
    // below.
    shop.kept[0]->Call({Value(3)});
    shop.kept[1]->Call({Value(4)});
    EXPECT_EQ(Run("return heard"), "A4");

    scripts.reset();  // references that outlive the state are empty
    EXPECT_TRUE(shop.kept[1]->IsGone());
    // The delegate still holds functions of the state that is gone; calling it must pass over them
    // quietly.
    shop.onSold(5);
}

TEST_F(ScriptTest, ErrorsCrossBothWays) {
    EXPECT_EQ(Run("return pcall(function() Workshop.instance:Fail() end)"), "false test:1: the press is broken");
    try {
        // Calls the state directly because Run cuts the error at its first line, and the traceback
        // with the function's name comes after that.
        scripts->Run("function Deep() error('too deep') end  Deep()", "chunk");
        FAIL();
    } catch (const Error& error) {
        EXPECT_NE(error.text.find("chunk:1: too deep"), std::string::npos);
        EXPECT_NE(error.text.find("in function 'Deep'"), std::string::npos) << error.text;
    }
    // a coroutine that calls out, is called back, and fails inside
    EXPECT_EQ(
        Run("local shop = Workshop.instance shop.onSold:Add(function(n) got = n Workshop.instance:Truncate(n) end) "
            "local co = coroutine.wrap(function() shop.onSold(5) coroutine.yield(got) shop:Fail() end) "
            "return co(), select(2, pcall(co))"),
        "5 test:1: the press is broken");
}

TEST_F(ScriptTest, DestroyedObjectsRaiseErrors) {
    auto door = SceneObject::Create("Door");
    scripts->SetGlobal("door", Ref<Object>(door.Get()));
    EXPECT_EQ(Run("place = door.transform return isnil(door), isnil(nil), isnil(3)"), "false true false");
    // The padding is a part inside the layout group, not an object of its own, so it is lost
    // together with the door that holds the group.
    Run("edge = door:AddComponent('HorizontalLayoutGroup').padding");
    door->DestroyAtOnce();
    EXPECT_EQ(Run("return isnil(door), isnil(place)"), "true true");
    EXPECT_EQ(Run("door:SetActive(true)"), "error: test:1: SceneObject.SetActive: the object was destroyed");
    EXPECT_EQ(Run("return place.localPosition"), "error: test:1: Transform.localPosition: the object was destroyed");

    scripts->SetGlobal("gate", Ref<Object>(SceneObject::Create("Gate").Get()));
    EXPECT_EQ(Run("gate:AddComponent('HorizontalLayoutGroup').padding = edge"),
              "error: test:1: what this Padding was a part of is gone");
}

TEST_F(ScriptTest, PartsOfViewsOnPlainObjectsCutNoFrameShort) {
    scripts->SetGlobal("plain", Ref<Object>(SceneObject::Create("Plain").Get()));
    int unfinished = 0;
    // Counts log entries that name "part of a frame" as their place, which this test takes as the
    // sign that a step of the frame was cut short.
    int listener = Log::AddListener(
        [&](const std::string&, const std::string& where, LogKind) { unfinished += where == "part of a frame"; });
    for (const char* text : {"plain:AddComponent('Canvas')", "plain:AddComponent('HorizontalLayoutGroup')"}) {
        Run(text);
        Engine::RunFrame();
        EXPECT_EQ(unfinished, 0) << text;
    }
    // The listener refers to a local variable, so it has to be removed before the test returns.
    Log::RemoveListener(listener);
}

TEST_F(ScriptTest, NothingLeadsOutOfTheSandbox) {
    AddScriptModules(*scripts);
    // The modules offered through require do work, and cjson.safe answers broken input with nil
    // instead of an error.
    EXPECT_EQ(Run("return require('cjson').encode({1, 2}), require('cjson.safe').decode('{')== nil, "
                  "require('lpeg').match(require('lpeg').P'a', 'a'), type(require('socket.core').tcp), "
                  "require('bit').bor(1, 2)"),
              "[1,2] true 2 function 3");
    for (const char* text :
         {"io", "debug", "ffi", "jit", "dofile", "loadfile", "os.execute", "os.remove", "os.getenv", "os.exit",
          "string.dump", "package.loadlib", "package.loaders", "getmetatable('').__index"}) {
        // A name may be absent, false or raise an error when reached; the wrapper turns all three
        // into false, so any other result fails the check.
        EXPECT_EQ(Run("local ok, found = pcall(function() return " + std::string(text) +
                      " end) return ok and found ~= nil and found ~= false"),
                  "false")
            << text;
    }
    // The 64-bit literal is there because such numbers belong to the same machinery as ffi; using
    // one must not make that module available to require.
    for (const char* module : {"io", "debug", "ffi", "jit", "jit.util", "package", "os.execute"})
        EXPECT_EQ(Run("local long = 1LL return pcall(require, '" + std::string(module) + "')").substr(0, 5), "false")
            << module;
    // load accepts source text but returns nil for a chunk that starts like LuaJIT bytecode.
    EXPECT_EQ(Run("return load('\\27LJ\\2\\0') == nil, load('return 5')()"), "true 5");
    // Scripts get false in place of the real metatable, for an instance as well as for a class.
    EXPECT_EQ(Run("return getmetatable(Workshop.instance), getmetatable(Workshop)"), "false false");
}

TEST_F(ScriptTest, CallsWithoutEndAreErrors) {
    // Each text recurses without end by another way: a gsub callback, coroutine.wrap,
    // coroutine.resume, a call through the program, and plain Lua. The first four can use up the
    // native stack as well as Lua's own. In the last, the "+ 1" keeps the call from being a tail
    // call, which would loop forever without growing the stack.
    const char* cases[] = {
        "function f(s) return (s:gsub('.', f)) end f('a')",
        "function f() return coroutine.wrap(f)() end f()",
        "function f() return assert(coroutine.resume(coroutine.create(f))) end f()",
        "function f() Workshop.instance:CallBack(f) end f()",
        "function f() return f() + 1 end f()",
    };
    for (const char* text : cases) EXPECT_EQ(Run(text).substr(0, 6), "error:") << text;
    // Ordinary coroutines and string calls must still work after those errors.
    EXPECT_EQ(Run("return coroutine.wrap(function(a) return a + 1 end)(2), ('abc'):gsub('b', 'x')"), "3 axc 1");
}

TEST_F(ScriptTest, TextFromOutsideSeesTheGameAndNothingBehindIt) {
    AddScriptModules(*scripts);
    Run("Panel = { Open = function(...) return 'open' .. select('#', ...) end, items = { 4 } } secret = 1 "
        "function Panel.Take(given) taken = given.list[2] return { given } end");
    scripts->HideFromStrangers("secret");
    // The nil counts as an argument, so Open gives "open2"; the shop's name, the list's length 2
    // and the item 4 follow.
    EXPECT_EQ(RunOutside("return Panel.Open(1, nil) .. Workshop.instance.name .. #List(1, 2) .. Panel.items[1]"),
              "open2Pit24");
    // The table goes into the game's function and comes back inside another, still readable at
    // both levels. Concatenation keeps just the first result of gsub, so its count does not
    // appear.
    EXPECT_EQ(RunOutside("return Panel.Take({ list = { 7, 8 } })[1].list[1] .. ('a,b'):gsub(',', ';')"), "7a;b");
    EXPECT_EQ(RunOutside("return select(2, xpcall(error, function(text) return text .. '!' end, 'no'))"), "no!");
    EXPECT_EQ(Run("return taken"), "8");
    // Names withheld from outside text read as nil, just like one that was never there, so reading
    // them raises no error.
    for (const char* name : {"secret", "require", "load", "loadstring", "_G", "getfenv", "setfenv", "package", "lpeg",
                             "cjson", "rawset", "Panel.Hidden"})
        EXPECT_EQ(RunOutside("return " + std::string(name)), "nil") << name;

    // Outside text may read the game's classes and tables but not write to them. Nor may it pass a
    // function into a game function, whether directly or nested in a table, or a table whose
    // metatable would run code of its own.
    for (const char* text :
         {"Workshop.Twice = print", "Workshop.Tool.Jack = 2", "Vector3.Length = print", "Panel.Open = print",
          "Panel.items[1] = 5", "Panel.Open(print)", "Panel.Take({ list = { 1, print } })",
          "Panel.Take(setmetatable({}, { __metatable = false, __index = function() while true do end end }))"})
        EXPECT_EQ(RunOutside(text).substr(0, 6), "error:") << text;
    RunOutside("string.format = nil  print = nil  own = 1  table.insert(Panel.items, 6)");
    // Whatever the outside text did to its globals and to the item list, the game's own scripts
    // find everything as before.
    EXPECT_EQ(Run("return Workshop.Twice(2), Vector3(0, 3, 4):Length(), Panel.Open(), #Panel.items, "
                  "string.format ~= nil, print ~= nil, rawget(_G, 'own')"),
              "4 5 open0 1 true true nil");
}

TEST_F(ScriptTest, TextFromOutsideEndsInTime) {
    // One copy of this text takes a mebibyte held by the program, so the last case grows memory
    // outside Lua's own values.
    SceneObject::CreateRect("Notice")->AddComponent<Text>().SetText(std::string(1 << 20, 'x'));
    // The loops try to swallow the error with pcall, to hide in a coroutine, an error handler or
    // __tostring, or to run inside a callback. Others grow memory instead. The two find calls
    // spend their time within a single library call: forty optional letters before forty required
    // ones can be tried in about 2^40 ways, and the plain search has some two million starting
    // places with long partial matches.
    const char* cases[] = {
        "while true do end",
        "while true do pcall(function() while true do end end) end",
        "coroutine.wrap(function() while true do end end)()",
        "local s = 'x' while true do s = s .. s end",
        "local t = {} for i = 1, 1e9 do t[i] = ('x'):rep(1e6) .. i end",
        "return ('a'):rep(40):find(('a?'):rep(40) .. ('a'):rep(40))",
        "return ('a'):rep(4e6):find(('a'):rep(2e6) .. 'b', 1, true)",
        "local function forever() while true do end end xpcall(forever, forever)",
        "print(setmetatable({}, { __tostring = function() while true do end end }))",
        "local s, l = ('x'):rep(1e7), List() while true do l:Add(s) end",
        "while true do pcall(Workshop.instance.Wait, Workshop.instance) end",
        "Workshop.instance:CallBack(function() while true do end end)",
        "Workshop.instance:CallBack(coroutine.wrap(function() while true do end end))",
        "for i = 1, 500 do SceneObject.Instantiate(SceneObject.Find('Notice')) end",  // half a gigabyte in all
    };
    for (const char* text : cases) EXPECT_EQ(RunOutside(text).substr(0, 6), "error:") << text;

    // what it leaves behind is bounded as well, and our own scripts are not
    RunOutside("Workshop.instance:Keep(function() while true do end end)");
    // The limit belongs to the function and not just to the run that made it: called later by the
    // program, it still ends with an error.
    EXPECT_THROW(Workshop::Instance()->kept[0]->Call({}), Error);
    EXPECT_EQ(Run("local n = 0 for i = 1, 1e8 do n = n + 1 end return n"), "100000000");
    // The limits hit above do not carry over; a new outside text gets its own allowance.
    EXPECT_EQ(RunOutside("return 1"), "1");
}

TEST_F(ScriptTest, TextFromOutsideWritesNoEndlessLog) {
    size_t written = 0;
    int listener = Log::AddListener([&](const std::string& text, auto&, LogKind) { written += text.size(); });
    Log::SetEnabled(false);
    // Asks for 20 × 5000 × 100, or ten million characters. Between a hundred thousand and a
    // million may arrive, so some output gets through but the bulk is dropped. The listener still
    // hears it while the log is switched off.
    for (int i = 0; i < 20; ++i) RunOutside("for i = 1, 5000 do print(('x'):rep(100)) end");
    Log::SetEnabled(true);
    EXPECT_GT(written, 100'000u);
    EXPECT_LT(written, 1'000'000u);
    written = 0;
    Run("print('ours')");
    // The game's own print is not held back by what strangers used up, and the listener gets the
    // four letters without a line end.
    EXPECT_EQ(written, 4u);
    Log::RemoveListener(listener);
}

TEST_F(ScriptTest, RoutinesInLuaWait) {
    auto host = SceneObject::Create("Host");
    Component& component = host->AddComponent<Component>();
    scripts->SetGlobal("host", Ref<Object>(&component));
    // A yield without a value waits one frame, a number waits that many seconds, and a routine's
    // handle waits until that routine has ended. The function runs at once up to its first yield.
    Run("steps = 0 handle = host:StartCoroutine(function() steps = 1 coroutine.yield() steps = 2 coroutine.yield(0.5) "
        "steps = 3 "
        "  coroutine.yield(host:StartCoroutine(function() coroutine.yield() coroutine.yield() end)) steps = 4 end)");
    EXPECT_EQ(Run("return steps"), "1");
    component.StopAllRoutines();  // scripts have a host of their own
    Engine::RunFrame();
    EXPECT_EQ(Run("return steps"), "2");
    // At sixty frames a second, 25 frames are about 0.42 seconds, still short of the half second;
    // six more pass it.
    for (int i = 0; i < 25; ++i) Engine::RunFrame();
    EXPECT_EQ(Run("return steps"), "2");
    for (int i = 0; i < 6; ++i) Engine::RunFrame();
    EXPECT_EQ(Run("return steps"), "3");
    // The inner routine needs two frames of its own; four leave room for the outer one to go on
    // and finish.
    for (int i = 0; i < 4; ++i) Engine::RunFrame();
    EXPECT_EQ(Run("return steps, handle:IsRunning()"), "4 false");
}

TEST_F(ScriptTest, AComponentInLuaMovesItsObject) {
    // The loader gives a module's source by name and returns nothing for a name it does not know.
    // The module returns a table whose functions are called with the component as self.
    scripts->loader = [](const std::string& name) -> std::optional<std::string> {
        if (name != "Lift") return std::nullopt;
        return "local Lift = { speed = 6 } "
               "function Lift:OnCreate() self.from = self.transform.localPosition end "
               "function Lift:OnFrame(seconds) "
               "  self.transform.localPosition = self.transform.localPosition + Vector3(0, self.speed * seconds, 0) "
               "end "
               "return Lift";
    };
    auto object = SceneObject::Create("Lift");
    // The object is inactive while the component is added, so the module's name is set before the
    // component is created. Added to an active object, it would be created before it had a name.
    object->SetActive(false);
    object->AddComponent<ScriptComponent>().module = "Lift";
    object->SetActive(true);
    for (int i = 0; i < 60; ++i) Engine::RunFrame();
    // Sixty frames make one second at speed 6. The tolerance covers rounding from sixty small
    // additions.
    EXPECT_NEAR(object->Place().LocalPosition().y, 6, 0.01f);
}

}  // namespace
}  // namespace engine
