// Updates of the content, from a server that is a folder on this machine.
#include "engine/assets/Assets.h"
#include "engine/platform/Digest.h"
#include "engine/platform/Files.h"
#include "engine/render/Light.h"
#include "game/core/HotUpdateConfig.h"
#include "game/login/HotUpdate.h"
#include "tests/game/GameViews.h"

namespace {

using FilesByName = std::vector<std::pair<std::string, std::string>>;

// Tests chain Publish, Begin and RunUntil or Finish. The server's folder changes between starts,
// while what HotUpdate has stored locally stays for the next Begin.
struct Updates : GameViews {
    Updates() {
        server = Files::DataFolder() + "/server/";
        GameConfig::S_HotUpdateCfg = std::make_shared<HotUpdateConfig>();
        GameConfig::S_HotUpdateCfg->channelCfgSet = {
            {.channelName = "Test", .hotVersionNetLink = "file://" + Files::DataFolder() + "/server"}};
    }
    ~Updates() override {
        update.reset();
        GameConfig::S_HotUpdateCfg = nullptr;
        HotUpdate::QuitAppTag = false;
    }

    // A size of -1 lists each file's true length; any other value is listed in its place, so that
    // a file of one byte can count as megabytes. Files of an earlier call that this one doesn't
    // name stay on the server but leave the list.
    void Publish(const std::string& version, const FilesByName& files, int64_t size = -1) {
        std::string list;
        for (auto& [name, bytes] : files) {
            Files::Write(server + "files/" + name, bytes);
            list += ResourceRecord(name, {ToHex(Md5(bytes)), size < 0 ? int64_t(bytes.size()) : size, ""});
        }
        Files::Write(server + "files/resource_version", list);
        Files::Write(server + GameConfig::S_HotUpdateCfg->GetServerHotResourceRelativePath() + "version.txt",
                     "hotUrl=file://" + server + "files,http://elsewhere.example\r\nversion=" + version + "\r\n");
    }

    /// The next start of the game, up to its first scripts.
    void Begin() {
        // The routine holds a plain pointer to the update, so it has to stop before that object
        // goes.
        running.Stop();
        update.reset();
        update = std::make_unique<HotUpdate>();
        // The pointer is a parameter and not a capture: a coroutine keeps copies of its
        // parameters, while captures would go with the lambda at the end of this statement.
        running = GameManager::Instance()->StartRoutine([](HotUpdate* update) -> Routine {
            co_await update->InitLocalResourcesList();
            co_await update->InitHotUpdate();
        }(update.get()));
    }
    void RunUntil(const std::function<bool()>& isDone) {
        for (int i = 0; i < 600 && !isDone(); ++i) {
            Engine::RunFrame();
            update->Update();
        }
        ASSERT_TRUE(isDone());
    }
    void Finish() {
        RunUntil([&] { return !running.IsRunning(); });
    }
    bool Asks() { return IsShown("UIMessageBox"); }
    // A missing file reads as empty, so the tests take "" for "not there".
    static std::string Local(const std::string& name) {
        return Files::Read(HotUpdate::LocalFolder() + name).value_or("");
    }
    static std::string Version() {
        auto texts = AppVersion::SplitString(Local("version.txt"), HotUpdate::VERSION_SPLIT, HotUpdate::VALUE_SPLIT);
        const std::string* version = texts.Find("version");
        return version ? *version : "";
    }

    std::string server;
    std::unique_ptr<HotUpdate> update;
    RoutineHandle running;
};

const FilesByName five = {
    {"car/one", "1"}, {"car/two", "22"}, {"three", "333"}, {"four", "4444"}, {"lua/lua_game", "5"}};

TEST_F(Updates, GoOnWhereTheyWereCut) {
    Publish("1.0.7", five);
    Begin();
    // Files arrive as .new beside their final names and take those names only once the whole
    // update is there.
    RunUntil([] { return Local("three.new") == "333"; });
    running.Stop();
    EXPECT_EQ(Local("car/one") + Local("version.txt"), "") << "old until all is there";
    for (const char* name : {"car/one", "car/two"})
        Files::Delete(server + "files/" + name);  // nobody asks for them again

    Begin();
    Finish();
    EXPECT_FALSE(Asks());
    for (auto& [name, bytes] : five) EXPECT_EQ(Local(name), bytes);
    EXPECT_EQ(Version(), "1.0.7");
    EXPECT_EQ(Assets::folderOf("lua/lua_game"), HotUpdate::LocalFolder()) << "the new scripts run in this start";
    EXPECT_EQ(Assets::folderOf("car/10001"), "") << "as installed";

    // The folder also holds resource_version, so a start that fetched even the list would fail
    // here.
    Files::Delete(server + "files");  // up to date: nothing but the version is looked at
    Begin();
    Finish();
    EXPECT_FALSE(Asks());
}

TEST_F(Updates, ADamagedFileNeverTakesThePlaceOfASoundOne) {
    Publish("1.0.7", five);
    Begin();
    Finish();
    Publish("1.0.8", {});
    Begin();
    Finish();
    EXPECT_EQ(Version(), "1.0.7") << "without a list nothing has come, and the next start asks again";

    FilesByName next = five;
    next[2].second = "new";
    Publish("1.0.8", next);
    // It is as long as the listed "new", so only the digest gives it away.
    Files::Write(server + "files/three", "nex");
    Begin();
    RunUntil([&] { return Asks(); });  // three times in vain
    EXPECT_EQ(Local("three"), "333");
    EXPECT_EQ(Version(), "1.0.7");
    Files::Write(server + "files/three", "new");
    Press("UIMessageBox", "btn2");
    Finish();
    EXPECT_EQ(Local("three"), "new");
    EXPECT_EQ(Version(), "1.0.8");

    // The local version is already the published one, so only a look at the files themselves can
    // find this.
    Files::Write(HotUpdate::LocalFolder() + "four", "44");  // as the disk may do
    Begin();
    Finish();
    EXPECT_EQ(Local("four"), "4444");

    std::string old = ReplaceAll(Local("version.txt"), "1.0.8", "0.0.1");
    Files::Write(HotUpdate::LocalFolder() + "version.txt", old);
    Begin();
    // No frame has run since Begin, so the old files must be out of the way in its very first
    // step.
    EXPECT_EQ(Local("four"), "") << "a newer application doesn't even read its tables from an older one's updates";
    Finish();
    EXPECT_EQ(Local("four"), "4444");

    // Records end with \r, and a line feed before a name is skipped. Turned down are paths that
    // climb, start with a slash or hold a backslash, a negative size and a missing field. Without
    // the extension .z, "...z" would leave ".." and ".z" nothing. That leaves fine.z.
    ResourceList strange =
        ReadResourceList("../a,0,1\r...z,0,1\r.z,0,1\r/b,0,1\rc/../d,0,1\re\\f,0,1\rg,0,-1\rh,0\r\nfine.z,0,1\r");
    ASSERT_EQ(strange.Count(), 1);
    EXPECT_EQ(strange.Find("fine")->extension, ".z");
}

TEST_F(Updates, AsksBeforeALargeOneAndForANewApplication) {
    // 2 << 20 is 2,097,152 bytes, which still comes without a question; one byte more, as below,
    // and the player is asked. What counts is the listed size, since the file itself has one byte.
    Publish("1.0.1", {{"small", "x"}}, 2 << 20);
    Begin();
    Finish();
    EXPECT_EQ(Local("small"), "x");
    Publish("1.0.2", {{"large", "x"}}, (2 << 20) + 1);
    Begin();
    RunUntil([&] { return Asks(); });
    EXPECT_EQ(Local("large"), "");
    Press("UIMessageBox", "btn2");
    Finish();
    EXPECT_EQ(Local("large"), "x");

    // Here the middle number changes, which calls for a new application: btn3 sets QuitAppTag, and
    // no file is taken over.
    Publish("1.1.0", five);
    Begin();
    RunUntil([&] { return Asks(); });
    Press("UIMessageBox", "btn3");
    for (int i = 0; i < 5; ++i) Engine::RunFrame();
    EXPECT_TRUE(HotUpdate::QuitAppTag);
    EXPECT_EQ(Local("four"), "");
}

}  // namespace
