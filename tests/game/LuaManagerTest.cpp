/*
 * Checks LuaManager from both sides: C++ calls script functions, passes messages and runs timers,
 * while scripts use the manager, the tables and the car callbacks. Several tests end or replace
 * the manager from inside a script that it is running, which is why it may have to finish its work
 * in a later Update. The functions A, B and C of the fixture write their letter and arguments into
 * `heard`, so the order of calls can be read from one text. Tests that touch shared tables or
 * static callbacks have to empty them again.
 */
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/tables/ExcelData.h"
#include "game/tables/Multilanguage.h"
#include "game/tables/TableRows.h"
#include "tests/game/LuaGame.h"

namespace {

class LuaManagerTest : public LuaGame {
protected:
    LuaManagerTest() {
        // The arguments follow the letter, joined with commas, so B called with 42 writes B42. A,
        // B and C are globals because a function has to be the same value again to be recognized
        // when it is registered twice or removed.
        Run("heard = '' function Note(what) return function(...) heard = heard .. what .. table.concat({...}, ',') .. "
            "' ' end end "
            "A, B, C = Note('A'), Note('B'), Note('C')");
    }
};

TEST_F(LuaManagerTest, ShippedModulesGiveWhatTheGameReads) {
    LuaManager::Require("game/LoadingConfig");
    LuaManager::Require("game/DirtyTextFilter");
    LuaManager::Require("game/SceneItem");
    // The expected text is four parts joined: the type of IntervalTime, the stored item, nil after
    // ClearList, and the type of GetGhostSpawnInfo.
    EXPECT_EQ(Run("local list = LoadingInfoList for _, entry in ipairs(list) do "
                  "  assert(#entry >= 1 and type(entry.sceneName) == 'string' and #entry.tips > 0) end "
                  "assert(#DirtyTextFilters > 0) SceneItem.OnInit(7, 'crate') local item = SceneItem.Get(7) "
                  "SceneItem.ClearList() "
                  "return type(list.IntervalTime) .. item .. tostring(SceneItem.Get(7)) .. type(GetGhostSpawnInfo)"),
              "stringcratenilfunction");
    EXPECT_EQ(log.find("failed"), std::string::npos) << log;
}

TEST_F(LuaManagerTest, CallsByName) {
    Run("Panel = { Open = function(a, b) return a + b, 'done' end } function Broken() error('no') end");
    auto results = LuaManager::CallMethod("Panel", "Open", {2, 3});
    ASSERT_EQ(results.size(), 2u);
    EXPECT_EQ(results[0], Value(5));
    // A function that does not exist gives no results and a line in the log, while an error raised
    // inside an existing one reaches the caller as an exception.
    EXPECT_TRUE(Manager().CallFunction("Panel.Close").empty());
    EXPECT_NE(log.find("Lua function Panel.Close not exists"), std::string::npos);
    EXPECT_THROW(Manager().CallFunction("Broken"), Error);
    EXPECT_THROW(LuaManager::Require("game/Nothing"), Error);
    EXPECT_NE(log.find("lua file:game/Nothing load failed!"), std::string::npos);
    // Require throws for a file it cannot find, but DoFile only returns nothing.
    EXPECT_TRUE(Manager().DoFile("lua/lua_game", "Nothing").empty());
    // Scripts get the results as an array that counts from 0, and nil where the function is
    // missing.
    EXPECT_EQ(Run("local L = LuaManager return L.CallMethod('Panel', 'Open', {2, 3})[0] .. "
                  "  tostring(L.CallMethod('Panel', 'Close')) .. tostring(L.instance:CallFunction('Panel.Close'))"),
              "5nilnil");

    Run("LuaManager.instance:Close()");  // by the script that it ends
    // A closed manager answers calls with nothing until Init starts it again. The new scripts know
    // none of the old globals, so `heard` has to be set anew.
    EXPECT_TRUE(Manager().CallFunction("Panel.Open").empty());
    Manager().Update();
    Manager().Init();
    Run("heard = ''");
}

TEST_F(LuaManagerTest, MessagesReachThoseWhoRegistered) {
    // A is registered twice for message 5 but called once, in its first place.
    Run("local L = LuaManager L.RegisterLuaFunc(5, A) L.RegisterLuaFunc(5, B) L.RegisterLuaFunc(5, A)");
    Manager().OnReceiveMsg(5);
    Manager().OnReceiveMsg(6);
    Manager().OnReceiveMsg(5, {42});
    EXPECT_EQ(Heard(), "A B A42 B42 ");

    // leaving while the message is told, coming back before the next frame
    Run("function Once() heard = heard .. 'once ' LuaManager.UnRegisterLuaFunc(8, Once) LuaManager.RegisterLuaFunc(8, "
        "B) end "
        "LuaManager.RegisterLuaFunc(8, Once) LuaManager.RegisterLuaFunc(8, C)");
    // The first round calls Once and C, but not B, which was added during it. The second calls C
    // and B, as Once has left.
    Manager().OnReceiveMsg(8);
    Manager().OnReceiveMsg(8);
    EXPECT_EQ(Heard(), "once C C B ");
    Manager().Update();
    // C leaves and returns between two updates and keeps its place before B.
    Run("LuaManager.UnRegisterLuaFunc(8, C) LuaManager.RegisterLuaFunc(8, C)");
    Manager().Update();
    Manager().OnReceiveMsg(8);
    EXPECT_EQ(Heard(), "C B ");
}

TEST_F(LuaManagerTest, CarsTakeCallbacksThatScriptsNameByKind) {
    // Remove needs the very value that was added, so the wrapped function is kept in `done`. The
    // callback list is static and would otherwise keep a function of scripts that have ended.
    Run("local done = BaseCar.BaseCarAction(function(car) heard = heard .. car.name end) "
        "BaseCar.CarLoadComplete:Add(done) function Forget() BaseCar.CarLoadComplete:Remove(done) end");
    BaseCar::CarLoadComplete(SceneObject::Create("first"));
    Run("Forget()");
    BaseCar::CarLoadComplete(SceneObject::Create("second"));
    EXPECT_EQ(Heard(), "first");
}

TEST_F(LuaManagerTest, ScriptsReplaceTablesAndFillTexts) {
    // With 5 and 'km' the text %1/%2 becomes 5/km. AssembleLanguage fills six places from whole
    // numbers, a text and a fraction.
    EXPECT_EQ(Run("store = ExcelData.Instance local rows = Dictionary() "
                  "for id = 1, 2 do rows[id] = stringUIData() rows[id].id = id rows[id].CN = '%1/%2' end "
                  "store.stringUIDataDic = rows Multilanguage.ClearData() "
                  "return store.stringUIDataDic.Count .. ' ' .. "
                  "  Multilanguage.GetLanguageString(Multilanguage.StringDataType.eStringUI, 2, 5, 'km') .. ' ' .. "
                  "  Multilanguage.AssembleLanguage('%1%2%3%4%5%6', 1, 2, 3, 4, 'x', 6.5)"),
              "2 5/km 1234x6.5");
    // one wrong row, and all stays as it was
    EXPECT_EQ(Run("local rows = Dictionary() rows[3] = stringUIData() rows[4] = carData() "
                  "return tostring(pcall(function() store.stringUIDataDic = rows end)) .. store.stringUIDataDic.Count"),
              "false2");
    ExcelData::Instance()->stringUIDataDic = {};
    Multilanguage::ClearData();
}

TEST_F(LuaManagerTest, TimersRunFromScripts) {
    // An interval of 0 fires at each Update, and a count of 0 means without end. The timer passes
    // its id, here 1, so two updates write "1 1 ".
    Run("id = LuaManager.instance:StartTimer(0, 0, function(id) heard = heard .. id .. ' ' end)");
    Manager().Update();
    Manager().Update();
    Run("LuaManager.instance:StopTimer(id)");
    Manager().Update();
    EXPECT_EQ(Heard(), "1 1 ");

    // The script goes on using its reference after Destory, so the manager has to bear calls until
    // the timer function returns.
    Run("manager = LuaManager.instance "
        "manager:StartTimer(0, 1, function() LuaManager.Destory() manager:StopTimer(id) end)");
    Manager().Update();  // ends the manager that runs the timer
    EXPECT_FALSE(Manager().GetLuaState());
}

TEST_F(LuaManagerTest, ScriptsStartAnewBelowThoseThatEnd) {
    // The script puts a new manager in place while its own code is still running. It leaves behind
    // a timer and a registration for message 5 from the old scripts, and the Update and the
    // message below have to cope with both.
    Run("local manager = LuaManager.instance manager:StartTimer(0, 0, A) LuaManager.RegisterLuaFunc(5, A) "
        "LuaManager.Destory() LuaManager.instance:Init() "
        "manager:DoString('function Know(manager) last = manager end') manager:CallFunction('Know', {manager})");
    Manager().Update();  // here the old ones are gone
    Manager().OnReceiveMsg(5);
    EXPECT_EQ(Run("LuaManager.RegisterLuaFunc(5, print) return tostring(last:CallFunction('print'))"), "nil");
}

TEST_F(LuaManagerTest, ServerTextReachesTheGameButNotTheMachine) {
    // The first result is taken unchecked, so each text has to return something. It sees game
    // globals such as Panel, while LuaManager, Walk, require, io and load are nil to it.
    auto run = [](const char* text) { return Manager().DoServerString(text).front(); };
    Run("Panel = { Title = function() return 'Garage' end }");
    EXPECT_EQ(run("return Panel.Title()"), Value("Garage"));
    EXPECT_EQ(run("return LuaManager == nil and Walk == nil and require == nil and io == nil and load == nil"),
              Value(true));
}

}  // namespace
