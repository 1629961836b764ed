#include "app/MobileMain.h"
#include "base/clock.h"
#include "base/FrameTimer.h"
#include "base/timers.h"
#include "base/value.h"
#include "config/AIRUtils.h"
#include "config/Config.h"
#include "config/DeviceLevel.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "folders.h"
#include "launcher/parameters.h"
#include "log.h"
#include "platform/HTTPServer.h"

#include <thread>

namespace {

struct CallCounter : Owner {
    int calls = 0, ends = 0;
    void call() { ++calls; }
    void end() { ++ends; }
};

struct FrameTimers : testing::Test {
    ~FrameTimers() override {
        FrameTimerManager::dispose();
        buryDead();
    }
    static void passFrames(int count, int milliseconds = 16) {
        for (; count > 0; --count) {
            CacheTimer::stamp(CacheTimer::time + milliseconds);
            TimerManager::pass();
        }
    }
};

// The callback runs in every third frame, twice in all. Then the second callback runs.
TEST_F(FrameTimers, CountTicksAndEnd) {
    CallCounter a;
    FrameTimerManager::getInstance().add(3, 2, a.then(&CallCounter::call), a.then(&CallCounter::end));
    passFrames(5);
    EXPECT_EQ(a.calls, 1);
    passFrames(1);
    EXPECT_EQ(a.calls, 2);
    EXPECT_EQ(a.ends, 1);
    passFrames(10);
    EXPECT_EQ(a.calls, 2);
}

// If a callback is added a second time, the timer counts its frames from 0 again. With 0 repetitions it never ends.
TEST_F(FrameTimers, AddingAgainStartsAnew) {
    CallCounter a;
    auto& timer = FrameTimerManager::getInstance();
    timer.add(3, 0, a.then(&CallCounter::call));
    passFrames(2);
    timer.add(3, 0, a.then(&CallCounter::call));
    passFrames(2);
    EXPECT_EQ(a.calls, 0);
    passFrames(4);
    EXPECT_EQ(a.calls, 2);
}

TEST_F(FrameTimers, ACallbackMayAddItselfAgain) {
    struct Repeating : CallCounter {
        void callAndAddAgain() {
            call();
            FrameTimerManager::getInstance().add(2, 1, then(&Repeating::callAndAddAgain));
        }
    } a;
    a.callAndAddAgain();
    passFrames(6);
    EXPECT_EQ(a.calls, 4);
}

// getInstance() gives a timer that counts frames, getTimer() one that counts seconds.
TEST_F(FrameTimers, PeriodsAreTicksOfAnotherTimer) {
    CallCounter a;
    EXPECT_NE(&FrameTimerManager::getInstance("x"), &FrameTimerManager::getTimer("x"));
    FrameTimerManager::getTimer().add(5, 0, a.then(&CallCounter::call));
    passFrames(10, 1000);
    EXPECT_EQ(a.calls, 2) << "every five seconds";
    FrameTimerManager::dispose();
    passFrames(10, 1000);
    EXPECT_EQ(a.calls, 2) << "not after dispose()";
}

TEST(Config, LaunchParametersOverruleSwitches) {
    Config::apply(Value::object({{"GAME_FPS", "30"}, {"tipFollowMove", "true"}, {"other", 1}}));
    EXPECT_EQ(Config::GAME_FPS, 30);
    EXPECT_TRUE(Config::tipFollowMove);
    Config::GAME_FPS = 60;
    Config::tipFollowMove = false;
}

struct Configuration : OwnFolders {
    const std::string package = Folders::package + "/assets/config/config.txt";
    const std::string storage = AIRUtils::appStoResolvePath("assets/config/config.txt");
    ~Configuration() override { MobileConfig::config = Value::object(); }
};

// The storage folder of the device may have a copy of the package's configuration file, which an update has written.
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
    EXPECT_TRUE(MobileConfig::needloaderOther()) << "this depends on the operator in the package's file, 33";
}

// The game can't start without a configuration file, unless the launch parameters contain the addresses of the servers.
// The error is shown to the player.
TEST_F(Configuration, WithoutAnyCopyThePlayerIsToldWhatToDo) {
    EXPECT_THROW(MobileConfig::load({}), std::runtime_error);
    MobileConfig::load(Value::object({{"mc_server", "http://s/"}, {"mc_res", "http://r/"}}));
    EXPECT_EQ(MobileConfig::config.s("res"), "http://r/");
}

// GetParams() takes the addresses of the chosen game server from an object into the static fields of ServerConfig.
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

    // A second server is chosen. Fields that its parameters lack get the values of the configuration file.
    const Value config = std::exchange(MobileConfig::config, Value::object({{"res", "http://own/"}, {"flag", "own"}}));
    GetParams(Value::object({{"server", "b"}, {"icon", "http://i/"}, {"map", ""}, {"effect", ""}}));
    MobileConfig::config = config;
    EXPECT_EQ(ServerConfig::chatServer, "b");
    EXPECT_EQ(ServerConfig::port, 57000) << "the usual port";
    EXPECT_EQ(ServerConfig::flag, "own");
    EXPECT_EQ(ServerConfig::map, "http://own/");
    EXPECT_EQ(ServerConfig::icon, "http://i/");
    EXPECT_EQ(ServerConfig::vd, 0);
    EXPECT_EQ(ServerConfig::effect, "effect_x") << "an empty effect doesn't replace the former one";
    EXPECT_EQ(ServerConfig::userID, "me") << "the user stays";
}

TEST(Parameters, ComeFromTheCommandLine) {
    char program[] = "game", port[] = "port=5", text[] = "res=http://a/?b=c", flag[] = "st";
    char* arguments[] = {program, port, text, flag};
    Value read = readLaunchParameters(4, arguments);
    EXPECT_EQ(read.i("port"), 5);
    EXPECT_EQ(read.s("res"), "http://a/?b=c");
    EXPECT_TRUE(read.b("st"));
}

// The speed of a processor is a number from 1 to 60, and -1 if it is unknown. Slow devices get level 1, fast ones
// level 2. It also depends on the memory and the version of Android.
TEST(DeviceLevel, TellsWeakPhonesFromStrongOnes) {
    const std::pair<const char*, int> processors[] = {{"MT6582", 11},
                                                      {"MT6755", 31},
                                                      {"MT6515", 1},
                                                      {"Hisilicon Kirin 970", 54},
                                                      {"Qualcomm Technologies, Inc MSM8920", 30},
                                                      {"exynos 5800", 31},
                                                      {"samsungexynos7870", -1},
                                                      {"AMD EPYC", -1}};
    for (auto [hardware, level] : processors) EXPECT_EQ(DeviceLevel::getHardwareLevel(hardware), level) << hardware;
    // Processor, memory in kilobytes and version of Android, and the expected level.
    const std::pair<DeviceLevel::Facts, int> devices[] = {{{"MT6582", 3915776, 6}, 1}, {{"MT6755", 3915776, 6}, 2},
                                                          {{"", 1900000, 8}, 1},       {{"", 3915776, 8}, 2},
                                                          {{"MT6795", 3915776, 5}, 1}, {{"placeholder", 0, 9}, 1}};
    for (const auto& [facts, level] : devices) EXPECT_EQ(DeviceLevel::level(facts), level) << facts.hardware;
}

// Runs the game's web server, which lets developers read the files of the device in a browser.
struct FileServer : OwnFolders {
    static constexpr size_t largeFile = 20000000;
    HTTPServer server{0};

    FileServer() {
        server.webroot = root + "/files";
        server.addFile("app", root + "/package");
        writeFile(server.webroot + "/a b.txt", "0123456789");
        writeFile(server.webroot + "/sub/<x>", std::string(largeFile, 'x'));
        writeFile(root + "/secret", "secret");
    }
    // Sends a request as a browser would, and returns all that the server sends until it has been silent for 50 steps.
    std::string ask(const std::string& target, const std::string& fields = "", const std::string& method = "GET") {
        constexpr size_t mostAtOnce = 100000;  // so that a large file needs many steps
        Socket socket;
        socket.connect("127.0.0.1", server.port(), std::chrono::seconds(5));
        std::string request = method + " " + target + " HTTP/1.1\r\n" + fields + "\r\n", answer;
        for (int silentSteps = 0; silentSteps < 50;) {
            if (socket.state() == Socket::Connected && !request.empty()) {
                socket.send(request);
                request.clear();
            }
            server.step();
            socket.poll();
            std::string_view received = socket.received().substr(0, mostAtOnce);
            answer += received;
            socket.take(received.size());
            bool isSilent = request.empty() && received.empty();
            silentSteps = isSilent ? silentSteps + 1 : 0;
            std::this_thread::sleep_for(std::chrono::microseconds(isSilent ? 200 : 1000));
        }
        return answer;
    }
};

// Each case is a request, and what the answer must begin with and contain. Files outside the two folders can't be
// read.
TEST_F(FileServer, ShowsItsFoldersAndNothingElse) {
    struct Case {
        const char *target, *requestFields;
        const char *answerBegins, *answerContains;
    };
    const Case cases[] = {
        {"/a%20b.txt", "", "HTTP/1.1 200", "text/plain"},
        {"/a%20b.txt", "Range: bytes=7-\r\n", "HTTP/1.1 206 Partial Content", "\r\n\r\n789"},
        {"/a%20b.txt", "Range: bytes=0-0\r\n", "HTTP/1.1 206 Partial Content", "Content-Range: bytes 0-0/10"},
        {"/a%20b.txt", "Range: bytes=50-\r\n", "HTTP/1.1 200", "0123456789"},
        {"/a%20b.txt", "\n", "HTTP/1.1 200", "0123456789"},  // line ends without "\r"
        {"/", "", "HTTP/1.1 200", "[app]"},
        {"/sub?x=1", "", "HTTP/1.1 302", "Location: /sub/?x=1"},
        {"/sub/", "", "HTTP/1.1 200", "&lt;x&gt;"},
        {"/app/application.json", "", "HTTP/1.1 200", "1.2.3"},
        {"/../secret", "", "HTTP/1.1 404", "404"},
        {"/%2e%2e/secret", "", "HTTP/1.1 404", "404"},
        {"/app/../../secret", "", "HTTP/1.1 404", "404"},
        {"/sub%0d%0aX:1", "", "HTTP/1.1 404", "404"},
    };
    for (const Case& c : cases) {
        std::string answer = ask(c.target, c.requestFields);
        EXPECT_TRUE(answer.starts_with(c.answerBegins)) << c.target << "\n" << answer.substr(0, 200);
        EXPECT_NE(answer.find(c.answerContains), answer.npos) << c.target << "\n" << answer.substr(0, 400);
    }
    EXPECT_TRUE(ask("/a%20b.txt", "", "POST").starts_with("HTTP/1.1 404"));
}

// A slow browser gets the whole file, however long that takes. A browser that reads nothing for the time `patience` is
// disconnected.
TEST_F(FileServer, DisconnectsOnlyBrowsersThatReadNothing) {
    server.patience = std::chrono::milliseconds(100);
    EXPECT_GT(ask("/sub/%3Cx%3E").size(), largeFile);

    Socket idleBrowser;
    idleBrowser.connect("127.0.0.1", server.port(), std::chrono::seconds(5));
    while (idleBrowser.state() == Socket::Connecting) idleBrowser.poll();
    idleBrowser.send("GET /sub/%3Cx%3E HTTP/1.1\r\n\r\n");
    for (int step = 0; step < 300; ++step) {
        server.step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    // Read what the server had sent before it closed the connection. That is only a part of the file.
    size_t received = 0;
    while (idleBrowser.state() == Socket::Connected) {
        idleBrowser.poll();
        received += idleBrowser.received().size();
        idleBrowser.take(idleBrowser.received().size());
    }
    EXPECT_LT(received, largeFile);
}

}  // namespace
