#include "app/Config.h"
#include "app/FrameTimer.h"
#include "app/MobileConfig.h"
#include "app/MobileMain.h"
#include "app/ServerConfig.h"
#include "base/clock.h"
#include "base/timers.h"
#include "base/value.h"
#include "engine/io/AIRUtils.h"
#include "folders.h"
#include "log.h"

namespace {

struct Called : Owner {
    int calls = 0, ends = 0;
    void call() { ++calls; }
    void end() { ++ends; }
};

struct FrameTimers : testing::Test {
    ~FrameTimers() override { FrameTimerManager::dispose(), buryDead(); }
    static void frames(int n, int milliseconds = 16) {
        for (; n > 0; --n) CacheTimer::stamp(CacheTimer::time + milliseconds), TimerManager::pass();
    }
};

TEST_F(FrameTimers, CountTicksAndEnd) {
    Called a;
    FrameTimerManager::getInstance().add(3, 2, a.then(&Called::call), a.then(&Called::end));
    frames(5);
    EXPECT_EQ(a.calls, 1);
    frames(1);
    EXPECT_EQ(a.calls, 2);
    EXPECT_EQ(a.ends, 1);
    frames(10);
    EXPECT_EQ(a.calls, 2);
}

TEST_F(FrameTimers, AddingAgainStartsAnew) {
    Called a;
    auto& timer = FrameTimerManager::getInstance();
    timer.add(3, 0, a.then(&Called::call));
    frames(2);
    timer.add(3, 0, a.then(&Called::call));
    frames(2);
    EXPECT_EQ(a.calls, 0);
    frames(4);
    EXPECT_EQ(a.calls, 2);
}

TEST_F(FrameTimers, PeriodsAreTicksOfAnotherTimer) {
    Called a;
    EXPECT_NE(&FrameTimerManager::getInstance("x"), &FrameTimerManager::getTimer("x"));
    FrameTimerManager::getTimer().add(5, 0, a.then(&Called::call));
    frames(10, 1000);
    EXPECT_EQ(a.calls, 2);
    FrameTimerManager::dispose();
    frames(10, 1000);
    EXPECT_EQ(a.calls, 2);
}

TEST(Config, LaunchParametersOverruleSwitches) {
    Config::apply(Value::object({{"GAME_FPS", "30"}, {"tipFollowMove", "false"}, {"other", 1}}));
    EXPECT_EQ(Config::GAME_FPS, 30);
    EXPECT_FALSE(Config::tipFollowMove);
    Config::GAME_FPS = 60, Config::tipFollowMove = true;
}

struct Configuration : OwnFolders {
    const std::string package = Folders::package + "/assets/config/config.txt";
    const std::string storage = AIRUtils::appStoResolvePath("assets/config/config.txt");
    ~Configuration() override { MobileConfig::config = Value::object(); }
};

TEST_F(Configuration, TheCopyInStorageGoesFirstAsLongAsItIsSound) {
    const std::string addresses = R"("res": "http://r/", "server": "http://s/")";
    writeFile(package, R"({"pid": 33, "appid": "94", )" + addresses + "}");
    writeFile(storage, R"({"pid": 7, )" + addresses + "}");
    MobileConfig::load({});
    EXPECT_EQ(MobileConfig::basePid, 7);
    writeFile(storage, "{half");
    expectLog(storage + " is not a JSON object");
    MobileConfig::load(Value::object({{"mc_pid", 5}}));
    EXPECT_EQ(MobileConfig::appid(), "94");
    EXPECT_EQ(MobileConfig::config.i("pid"), 5);
    EXPECT_TRUE(MobileConfig::needloaderOther()) << "the file's own operator counts";
}

TEST_F(Configuration, WithoutAnyCopyThePlayerIsToldWhatToDo) {
    EXPECT_THROW(MobileConfig::load({}), std::runtime_error);
    MobileConfig::load(Value::object({{"mc_server", "http://s/"}, {"mc_res", "http://r/"}}));
    EXPECT_EQ(MobileConfig::config.s("res"), "http://r/");
}

TEST(Parameters, ReplaceAllConnectionFields) {
    GetParams(Value::object({{"server", "a"},
                             {"port", "20100"},
                             {"chatport", 5},
                             {"res", "http://r/"},
                             {"flag", "key"},
                             {"vd", 3},
                             {"effect", "effect_x"},
                             {"userid", "me"}}));
    EXPECT_EQ(ServerConfig::port, 20100);
    EXPECT_EQ(ServerConfig::icon, "http://r/");
    GetParams(Value::object({{"server", "b"}, {"icon", "http://i/"}}));
    EXPECT_EQ(ServerConfig::chatServer, "b");
    EXPECT_EQ(ServerConfig::port, 57000);
    EXPECT_EQ(ServerConfig::flag + ServerConfig::res, "");
    EXPECT_EQ(ServerConfig::icon, "http://i/");
    EXPECT_EQ(ServerConfig::vd, 0);
    EXPECT_EQ(ServerConfig::effect + ServerConfig::userID, "effect_xme") << "these two stay";
}

TEST(Parameters, ComeFromTheCommandLine) {
    char program[] = "game", port[] = "port=5", text[] = "res=http://a/?b=c", flag[] = "st";
    char* arguments[] = {program, port, text, flag};
    Value read = readLaunchParameters(4, arguments);
    EXPECT_EQ(read.i("port"), 5);
    EXPECT_EQ(read.s("res"), "http://a/?b=c");
    EXPECT_TRUE(read.b("st"));
}

}  // namespace
