// Which servers the login goes to: the directory and the list of worlds, as they come from outside.
#include <set>

#include "game/login/LoadingMode.h"
#include "tests/game/GameViews.h"

namespace {

struct Worlds : GameViews {
    Worlds() { SceneObject::Create("GameMain")->AddComponent<GameConfig>().useInternalNetwork = true; }
    ~Worlds() override { LoadingMode::Destory(); }
    static LoadingMode& Login() { return *LoadingMode::instance(); }
};

const char* const directory =
    R"(<scheme><in id="7"><area id="7"><endPoint ip="a" port="1"/><endPoint ip="b" port="2"/><endPoint ip="c" port="3"/>
       <list http="https://x"/><list http="https://y"/></area></in><out id="1"/></scheme>)";
const char* const worlds =
    R"(<scheme><in><area id="7"><w serverLogicId="3" name="Harbour" listName="East" recommand="1"/>
       <w serverLogicId="1" name="Cape" listName="East" recommand="0"/><w serverLogicId="7" name="Ring" listName="West"
       recommand="0"/></area></in><out/></scheme>)";

TEST_F(Worlds, EachEndpointAndAddressGetsItsTurn) {
    std::set<std::string> hosts, links;
    for (int i = 0; i < 200; ++i) {
        std::string link;
        ASSERT_TRUE(Login().InitServerDirFile(directory, link));
        hosts.insert(GameConfig::Instance()->host + std::to_string(GameConfig::Instance()->port));
        links.insert(link);
    }
    EXPECT_EQ(hosts, (std::set<std::string>{"a1", "b2", "c3"}));
    EXPECT_EQ(links, (std::set<std::string>{"https://x", "https://y"}));
}

TEST_F(Worlds, DamagedListsAreNone) {
    std::string link;
    for (std::string text : {directory, worlds}) {
        bool isDirectory = text == directory;
        for (size_t length = 0; length < text.size(); ++length) {
            std::string cut = text.substr(0, length);
            EXPECT_FALSE(isDirectory ? Login().InitServerDirFile(cut, link) : Login().InitServerListFromConfigXml(cut));
        }
    }
    ASSERT_TRUE(Login().InitServerDirFile(directory, link));
    ASSERT_TRUE(Login().InitServerListFromConfigXml(worlds));
    EXPECT_EQ(Login().GetServerInfo(7)->name, "Ring");
    std::string twice = worlds;
    twice.replace(twice.find("\"1\" name"), 3, "\"3\"");
    EXPECT_FALSE(Login().InitServerListFromConfigXml(twice));
}

TEST_F(Worlds, AGatesAddressIsReadWholeOrNotAtAll) {
    auto gate = LoadingMode::GetServerInfoByEndpoint("-h 10.0.0.1 -p 4000 -w 12");
    ASSERT_TRUE(gate);
    EXPECT_EQ(gate->ip + ":" + std::to_string(gate->port) + ":" + std::to_string(gate->wight), "10.0.0.1:4000:12");
    for (const char* text : {"", "-h", "-p 1 -h a -w 1", "a:1"})
        EXPECT_FALSE(LoadingMode::GetServerInfoByEndpoint(text));
}

TEST_F(Worlds, WhoLosesTheLineInTheQueueCanLogInAgain) {
    Login().InitPanelLogin();
    Login().ChangeToOrderPanel(12, 60);
    ASSERT_TRUE(IsShown("UIMessageBox"));
    Login().ChangeToUnLoggedInState();
    EXPECT_FALSE(IsShown("UIMessageBox"));
    EXPECT_FALSE(Part("PanelLogin", "PanelMask")->IsActive()) << "it covers the buttons";
}

}  // namespace
