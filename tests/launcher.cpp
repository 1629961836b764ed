#include "base/CRC32.h"
#include "base/tasks.h"
#include "clone.h"
#include "config/AIRUtils.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "engine/core/OS.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/ATF.h"
#include "engine/io/IO.h"
#include "engine/io/UiPack.h"
#include "folders.h"
#include "interface.h"
#include "launcher/GameLoader.h"
#include "launcher/PatchArchive.h"
#include "launcher/UIAssetLoader.h"
#include "log.h"
#include "patiently.h"
#include "platform/Application.h"
#include "platform/Http.h"
#include "velm/PackMgr.h"
#include "velm/UILabel.h"
#include "velm/ViewBuilder.h"
#include "WebServer.h"

#include <sys/resource.h>

#include <chrono>
#include <csignal>

namespace {

std::string checksum(const std::string& bytes) {
    char text[9];
    std::snprintf(text, sizeof text, "%X", CRC32(bytes));
    return text;
}

// An installed game that looks for updates on a web server when it starts. New files are downloaded to the storage
// folder of the device, and used instead of those in the package.
struct Launcher : Interface, GameFolders, Owner {
    IO io;
    std::map<std::string, std::string> site;  // the replies of the web server, by their paths
    std::vector<std::string> requests;        // the addresses that the game has requested
    std::mutex mutex;                         // the web server has threads of its own
    WebServer server{[this](const std::string& request) {
        std::lock_guard lock(mutex);
        constexpr size_t addressAt = 4;  // behind "GET "
        std::string address = request.substr(addressAt, request.find(' ', addressAt) - addressAt);
        requests.push_back(address);
        auto page = site.find(address.substr(0, address.find('?')));
        return page == site.end() ? WebServer::reply("none", "404 Not Found") : page->second;
    }};
    std::shared_ptr<GameLoader> loader;
    bool complete = false;

    Launcher() {
        PackMgr::init();
        MobileConfig::config = Value::object({{"server", server.address("/")}, {"pid", 7}, {"appid", "a b"}});
        // The pictures of the loading screen.
        for (const char* name : {"loadbg3.jpg", "loading/jd.wdp", "loading/lan.wdp", "loading/gonggao/bg.wdp",
                                 "loading/gonggao/qd.wdp", "loading/gonggao/qx.wdp"})
            addToPackage(std::string("assets/") + name, encodePng({147, 51, std::string(147 * 51 * 4, '\x80')}));
        // The update replaces a.dat and b.dat, leaves c.dat as it is, and deletes the folder "old".
        addToPackage("assets/a.dat", "old a");
        addToPackage("assets/b.dat", "old b");
        addToPackage("assets/c.dat", "c");
        writeFile(storagePath("assets/old/x"), "x");
    }
    ~Launcher() override {
        MobileConfig::config = Value::object();
        ServerConfig::res.clear();
        AIRUtils::isTest = Application::exiting = false;
    }

    void addToPackage(const std::string& path, const std::string& bytes) {
        writeFile(root + "/package/" + path, bytes);
    }
    std::string storagePath(const std::string& path) { return AIRUtils::appStoResolvePath(path); }
    // The content of a file as the game reads it: from the storage folder if it is there, or else from the package.
    std::string contentOf(const std::string& path) {
        return AIRUtils::readString(AIRUtils::appStoOrDirResolvePath(path));
    }
    void answer(const std::string& path, const std::string& body) { site[path] = WebServer::reply(body); }
    // Sets the reply with which the web server tells the game about the newest version.
    void answerVersion(Value reply) {
        reply.set("paturl", server.address("/patches/"));
        reply.set("baseurl", server.address("/files/"));
        answer("/servertool/Version_upd2.aspx", toJson(reply));
    }

    // Starts the game. `complete` becomes true when the update has ended.
    void load() {
        complete = false;
        requests.clear();
        loader = make<GameLoader>(then([this] { complete = true; }));
        screen.add(loader);
    }
    // Runs frames until the condition holds. False if it still doesn't after a minute.
    template <class F> bool waitFor(F holds) {
        return patiently(holds, [this] {
            Http::poll();
            Task::settle();
            Task::poll();
            io.update();
            frame();
        });
    }
    // The label below this node that contains the text, or null. It may be invisible: a button hides its text when its
    // picture is loaded.
    UIBase3D* find(const std::string& text, const Node3D& node) {
        for (const auto& child : node.children()) {
            auto* label = dynamic_cast<UILabel*>(child.get());
            if (label && label->text().find(text) != std::string::npos) return label;
            if (auto* found = find(text, *child)) return found;
        }
        return nullptr;
    }
    bool shows(const std::string& text) { return find(text, screen); }
    void tapOn(const std::string& button) { tap(dynamic_cast<UIBase3D&>(*find(button, screen)->parent())); }
};

// The reply of the version service when there is an update: the patch 7, an archive with changed files, and two single
// files. The package contains one of them already.
const Value update = Value::object(
    {{"patv", 7},
     {"patchver", "set 3"},
     {"assets", std::vector<Value>{
                    Value::object({{"path", "assets/b.dat"}, {"link", "b"}, {"md5", checksum("new b")}, {"size", 5}}),
                    Value::object({{"path", "assets/c.dat"}, {"link", "c"}, {"md5", checksum("c")}, {"size", 1}})}}});

TEST_F(Launcher, EndsOnTheNewVersionAndRecoversFromACutLink) {
    // The connection is lost during the download of the patch, so the game starts with its old files.
    answerVersion(update);
    const std::string news = "新地图";
    std::string archive = PatchArchive::write({{"info.txt", news}, {"assets/a.dat", "new a"}, {"assets/old", ""}});
    std::string reply = WebServer::reply(archive);
    reply.replace(reply.find("\r\n\r\n"), 0, "\r\nConnection: close");
    site["/patches/assets/patch/pak/1_7.zip"] = reply.substr(0, reply.size() - 20);
    expectLog("left for the next start");
    expectLog("app下载错误,assets/b.dat");
    load();
    ASSERT_TRUE(waitFor([this] { return complete; }));
    EXPECT_EQ(contentOf("assets/a.dat"), "old a");
    EXPECT_EQ(loader->verStr, "\tV1.2.3 - A0");

    // At the next start the download succeeds. The player reads what is new, and taps OK.
    site["/patches/assets/patch/pak/1_7.zip"] = reply;
    answer("/files/b", "new b");
    load();
    ASSERT_TRUE(waitFor([&] { return shows(news); }));
    tapOn("确定");
    ASSERT_TRUE(waitFor([this] { return complete; }));
    EXPECT_EQ(contentOf("assets/a.dat"), "new a");
    EXPECT_EQ(contentOf("assets/b.dat"), "new b");
    EXPECT_FALSE(fileExists(storagePath("assets/old/x")));
    EXPECT_EQ(loader->verStr, "\tV1.2.3 - A7 - Pset 3");
    EXPECT_FALSE(std::ranges::count(requests, "/files/c")) << "the package contains this file already";

    // Afterwards the game only asks for the version.
    load();
    ASSERT_TRUE(waitFor([this] { return complete; }));
    EXPECT_EQ(requests.size(), 1u);
    EXPECT_TRUE(requests[0].starts_with("/servertool/Version_upd2.aspx?agentName=7&appid=a%20b&ver=1.2.3&aid=demo&r="));
}

// An update must not write outside the storage folder, and files with a wrong checksum are ignored.
TEST_F(Launcher, TakesNothingThatIsDamagedOrReachesOutOfItsFolder) {
    Value reply = update;
    reply.set("assets",
              std::vector<Value>{Value::object({{"path", "../../out"}, {"link", "b"}, {"md5", checksum("x")}}),
                                 Value::object({{"path", "assets/b.dat"}, {"link", "b"}, {"md5", "1"}})});
    answerVersion(reply);
    answer("/files/b", "x");
    answer("/patches/assets/patch/pak/1_7.zip", PatchArchive::write({{"assets/a.dat", "new a"}, {"../../out", "x"}}));
    expectLog("it may not write to ../../out");
    expectLog("app下载错误,../../out");
    expectLog("app下载错误,assets/b.dat");
    load();
    ASSERT_TRUE(waitFor([this] { return complete; }));
    EXPECT_EQ(contentOf("assets/a.dat"), "old a") << "an archive with a forbidden path isn't used at all";
    EXPECT_EQ(contentOf("assets/b.dat"), "old b");
    constexpr size_t packageAndStorage = 2;
    EXPECT_EQ(listFolder(root).size(), packageAndStorage);
}

// An archive is unpacked into a temporary folder first, and its files are moved to their places at the end.
TEST_F(Launcher, APatchIsThereAsAWholeOrNotAtAll) {
    std::string file = root + "/patch.zip";
    writeFile(file, PatchArchive::write({{"assets/a.dat", "new a"}, {"assets/b.dat", std::string(100'000, 'b')}}));

    // A limit for the size of files has the same effect as a full disk: the second file can't be written.
    rlimit limitBefore{};
    getrlimit(RLIMIT_FSIZE, &limitBefore);
    auto handlerBefore = std::signal(SIGXFSZ, SIG_IGN);
    rlimit lowLimit{50'000, limitBefore.rlim_max};
    setrlimit(RLIMIT_FSIZE, &lowLimit);
    EXPECT_NE(PatchArchive::unpack(file, storagePath("")), "") << "an error is reported";
    setrlimit(RLIMIT_FSIZE, &limitBefore);
    std::signal(SIGXFSZ, handlerBefore);
    EXPECT_EQ(contentOf("assets/a.dat"), "old a");

    // The game was ended while it moved the unpacked files to their places. At the next start it moves the remaining
    // ones.
    writeFile(storagePath("unpacked/1"), "new b");
    writeFile(storagePath("unpacked/2"), "");
    writeFile(storagePath("unpacked/names"), "assets/a.dat\nassets/b.dat\nassets/old\n");
    expectLog("the version service didn't answer");
    load();
    ASSERT_TRUE(waitFor([this] { return complete; }));
    EXPECT_EQ(contentOf("assets/b.dat"), "new b") << "this needs no network";
    EXPECT_FALSE(fileExists(storagePath("assets/old/x")));
    EXPECT_FALSE(fileExists(storagePath("unpacked/names")));
}

// The version 1.2.3 of the application is installed. For a newer one a window with a link to the download is shown. If
// only the last number has changed, the player can cancel it and play with the old application. Otherwise he can't.
TEST_F(Launcher, AsksWhereThereIsANewerApplication) {
    const std::string ok = "确定", cancel = "取消", notice = "新版本", link = "javascript:no";
    struct Case {
        const char* newestVersion;
        std::string button;  // that the player taps; empty if there is no window
    };
    for (const Case& c :
         {Case{"1.2.3", ""}, {"1.2.2", ""}, {"0.9.9", ""}, {"1.2.4", cancel}, {"1.3.0", ok}, {"2", ok}}) {
        Value application = Value::object({{"v", c.newestVersion}, {"link", link}, {"info", notice}});
        answerVersion(Value::object({{"verobj", toJson(application)}}));
        load();
        ASSERT_TRUE(waitFor([&] { return complete || shows(notice); }));
        EXPECT_EQ(complete, c.button.empty()) << c.newestVersion;
        if (complete) continue;
        EXPECT_EQ(shows(cancel), c.button == cancel) << c.newestVersion;
        tapOn(c.button);
        EXPECT_EQ(complete, c.button == cancel) << c.newestVersion;
        EXPECT_EQ(shows(notice + "\n" + link), !complete) << "the link can't be opened, so the player can read it";
        EXPECT_FALSE(Application::exiting);
        loader->removeSelf();
    }
}

// The game must start even if it can't or needn't be updated.
TEST_F(Launcher, StartsWithoutANetworkOrWithUpdatesOff) {
    MobileConfig::config.set("server", "http://127.0.0.1:1/");  // nobody answers there
    expectLog("the version service didn't answer");
    load();
    EXPECT_TRUE(waitFor([this] { return complete; }));
    MobileConfig::config.set("server", server.address("/"));

    // With a very high version in this file developers turn the updates off.
    writeFile(storagePath("assets/patch/v.txt"), "10000");
    load();
    EXPECT_TRUE(waitFor([this] { return complete; }));
    EXPECT_TRUE(requests.empty());

    // If this file is damaged, the game ignores it and asks the web server for the newest version. The reply makes the
    // game use the addresses of a test server.
    writeFile(storagePath("assets/patch/v.txt"), "\x01garbage");
    answerVersion(Value::object({{"test", Value::object({{"res", "http://test/"}})}, {"patv", 9}}));
    load();
    EXPECT_TRUE(waitFor([this] { return complete; }));
    EXPECT_EQ(requests.size(), 1u);
    EXPECT_TRUE(AIRUtils::isTest);
    EXPECT_EQ(ServerConfig::test.s("res"), "http://test/");
}

// At the first connection an iPhone asks the player whether the game may use the network. Until he agrees no request
// gets an answer. So the game waits for the answer to a first request, and remembers that in a file.
TEST_F(Launcher, ANewPhoneWaitsForTheNetworkOnce) {
    OS::isIphone = true;
    answerVersion(Value::object());
    for (bool isTest : {false, true}) {
        AIRUtils::isTest = isTest;  // in this mode the game has no folder for that file
        load();
        EXPECT_TRUE(waitFor([this] { return complete; }));
        EXPECT_EQ(std::ranges::count(requests, "/"), 1) << isTest;
    }
    OS::isIphone = false;
}

// A package can have a film for the start. The sample is red and takes half a second.
TEST_F(Launcher, AFilmGoesBeforeAllElseUntilItEndsOrIsTapped) {
    const std::string checkingVersion = "正在检测版本";
    addToPackage("film.ogv", readFile(inSources("tests/samples/film.ogv")).value());
    addToPackage("assets/splash_screen_video.txt", "film.ogv");
    answerVersion(Value::object());
    auto isFilmShown = [] {
        Pixels drawn = drawnPixels();
        size_t middle = 4 * (size_t(drawn.height / 2) * drawn.width + drawn.width / 2);
        uint8_t red = drawn.bytes[middle], green = drawn.bytes[middle + 1];
        return red > 200 && green < 60;
    };
    load();
    ASSERT_TRUE(waitFor(isFilmShown));
    EXPECT_FALSE(shows(checkingVersion));
    ASSERT_TRUE(waitFor([this] { return complete; }));

    loader->reload();
    ASSERT_TRUE(waitFor(isFilmShown));
    tap(3, 3);
    EXPECT_TRUE(shows(checkingVersion)) << "a tap ends the film";

    addToPackage("film.ogv", "OggS and nothing else");
    load();
    EXPECT_TRUE(waitFor([this] { return complete; })) << "a damaged film is skipped";
}

// UIAssetLoader loads three files for the interface. One of them can't be downloaded, and the player is asked whether
// to try again. He does, and now it works.
TEST_F(Launcher, FilesThatTheInterfaceNeedsComeOrThePlayerIsAsked) {
    UiPack pack{{{"main", {writeATF({1, 1, "rgba"})}}}, {{"comp/new.png", {"main", 0, 0, 1, 1}}}};
    writeFile(storagePath("assets/ui_android.dat"), "<html>not a pack</html>");  // so that of the package is used
    addToPackage("assets/ui_android.dat", writeUiPack(pack));
    addToPackage("assets/unpack/unpack.json", R"({"icon/a.png":[80,80,128,128]})");
    ServerConfig::res = server.address("/");
    expectLog("assets/ui_xml.dat can't be used:,status 404");
    int percent = 0;
    auto loader = make<UIAssetLoader>();
    loader->start(then([this] { complete = true; }), then([percent = &percent](int done) { *percent = done; }));
    const char* checkYourNetwork = "请检查网络";
    ASSERT_TRUE(waitFor([&] { return find(checkYourNetwork, UI3D::main()); }));
    EXPECT_TRUE(PackMgr::getAsset("comp/new.png"));
    EXPECT_GE(percent, 33);

    answer("/assets/ui_xml.dat", writeLayoutPack({{"test/neu.xml", "<View/>"}}));
    tap(dynamic_cast<UIBase3D&>(*find("确定", UI3D::main())->parent()));
    ASSERT_TRUE(waitFor([this] { return complete; }));
    EXPECT_TRUE(Layouts::getUIXML("test/neu.xml"));
    EXPECT_EQ(PackMgr::getAsset("icon/a.png")->k, "assets/unpack/android/icon/a.atf");
    EXPECT_EQ(percent, 100);
}

}  // namespace
