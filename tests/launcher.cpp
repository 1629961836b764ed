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

// An installed game, and the web server from which it brings itself up to date.
struct Launcher : Interface, GameFolders, Owner {
    IO io;
    std::map<std::string, std::string> site;  // replies by path
    std::vector<std::string> asked;
    std::mutex mutex;
    WebServer server{[this](const std::string& request) {
        std::lock_guard lock(mutex);
        std::string address = request.substr(4, request.find(' ', 4) - 4);
        asked.push_back(address);
        auto page = site.find(address.substr(0, address.find('?')));
        return page == site.end() ? WebServer::reply("none", "404 Not Found") : page->second;
    }};
    std::shared_ptr<GameLoader> loader;
    bool complete = false;

    Launcher() {
        PackMgr::init();
        MobileConfig::config = Value::object({{"server", server.address("/")}, {"pid", 7}, {"appid", "a b"}});
        for (const char* name : {"loadbg3.jpg", "loading/jd.wdp", "loading/lan.wdp", "loading/gonggao/bg.wdp",
                                 "loading/gonggao/qd.wdp", "loading/gonggao/qx.wdp"})
            package(std::string("assets/") + name, encodePng({147, 51, std::string(147 * 51 * 4, '\x80')}));
        package("assets/a.dat", "old a");
        package("assets/b.dat", "old b");
        package("assets/c.dat", "c");
        writeFile(stored("assets/old/x"), "x");
    }
    ~Launcher() override {
        MobileConfig::config = Value::object();
        ServerConfig::res.clear();
        AIRUtils::isTest = Application::exiting = false;
    }

    void package(const std::string& path, const std::string& bytes) { writeFile(root + "/package/" + path, bytes); }
    std::string stored(const std::string& path) { return AIRUtils::appStoResolvePath(path); }
    std::string used(const std::string& path) { return AIRUtils::readString(AIRUtils::appStoOrDirResolvePath(path)); }
    void answer(const std::string& path, const std::string& body) { site[path] = WebServer::reply(body); }
    void answerVersion(Value reply) {
        reply.set("paturl", server.address("/patches/"));
        reply.set("baseurl", server.address("/files/"));
        answer("/servertool/Version_upd2.aspx", toJson(reply));
    }

    void load() {
        complete = false;
        asked.clear();
        loader = make<GameLoader>(then([this] { complete = true; }));
        screen.add(loader);
    }
    template <class F> bool waitFor(F holds) {
        return patiently(holds, [this] {
            Http::poll();
            Task::settle();
            Task::poll();
            io.update();
            frame();
        });
    }
    // A text on the screen. That of a button is hidden once its picture has come.
    UIBase3D* find(const std::string& text, const Node3D& below) {
        for (const auto& child : below.children()) {
            auto* label = dynamic_cast<UILabel*>(child.get());
            if (label && label->text().find(text) != std::string::npos) return label;
            if (auto* found = find(text, *child)) return found;
        }
        return nullptr;
    }
    bool shows(const std::string& text) { return find(text, screen); }
    void tapOn(const std::string& button) { tap(dynamic_cast<UIBase3D&>(*find(button, screen)->parent())); }
};

const Value update = Value::object(
    {{"patv", 7},
     {"patchver", "set 3"},
     {"assets", std::vector<Value>{
                    Value::object({{"path", "assets/b.dat"}, {"link", "b"}, {"md5", checksum("new b")}, {"size", 5}}),
                    Value::object({{"path", "assets/c.dat"}, {"link", "c"}, {"md5", checksum("c")}, {"size", 1}})}}});

TEST_F(Launcher, EndsOnTheNewVersionAndRecoversFromACutLink) {
    answerVersion(update);
    std::string archive = PatchArchive::write({{"info.txt", "新地图"}, {"assets/a.dat", "new a"}, {"assets/old", ""}});
    std::string reply = WebServer::reply(archive);
    reply.replace(reply.find("\r\n\r\n"), 0, "\r\nConnection: close");
    site["/patches/assets/patch/pak/1_7.zip"] = reply.substr(0, reply.size() - 20);
    expectLog("left for the next start");
    expectLog("app下载错误,assets/b.dat");
    load();
    ASSERT_TRUE(waitFor([this] { return complete; }));
    EXPECT_EQ(used("assets/a.dat"), "old a");
    EXPECT_EQ(loader->verStr, "\tV1.2.3 - A0");

    site["/patches/assets/patch/pak/1_7.zip"] = reply;
    answer("/files/b", "new b");
    load();
    ASSERT_TRUE(waitFor([this] { return shows("新地图"); })) << "what is new";
    tapOn("确定");
    ASSERT_TRUE(waitFor([this] { return complete; }));
    EXPECT_EQ(used("assets/a.dat"), "new a");
    EXPECT_EQ(used("assets/b.dat"), "new b");
    EXPECT_FALSE(fileExists(stored("assets/old/x")));
    EXPECT_EQ(loader->verStr, "\tV1.2.3 - A7 - Pset 3");
    EXPECT_FALSE(std::ranges::count(asked, "/files/c")) << "the package has it";

    load();
    ASSERT_TRUE(waitFor([this] { return complete; }));
    EXPECT_EQ(asked.size(), 1u) << "nothing but the question for the version";
    EXPECT_TRUE(asked[0].starts_with("/servertool/Version_upd2.aspx?agentName=7&appid=a%20b&ver=1.2.3&aid=demo&r="));
}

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
    EXPECT_EQ(used("assets/a.dat"), "old a") << "nothing of such an archive is used";
    EXPECT_EQ(used("assets/b.dat"), "old b");
    EXPECT_EQ(listFolder(root).size(), 2u);
}

TEST_F(Launcher, APatchIsThereAsAWholeOrNotAtAll) {
    std::string file = root + "/patch.zip";
    writeFile(file, PatchArchive::write({{"assets/a.dat", "new a"}, {"assets/b.dat", std::string(100'000, 'b')}}));
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    auto ignored = std::signal(SIGXFSZ, SIG_IGN);
    rlimit full{50'000, before.rlim_max};  // as a full disk: the second file doesn't fit
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_NE(PatchArchive::unpack(file, stored("")), "");
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, ignored);
    EXPECT_EQ(used("assets/a.dat"), "old a");

    // As it lies there when the game is ended behind the first file.
    writeFile(stored("unpacked/1"), "new b");
    writeFile(stored("unpacked/2"), "");
    writeFile(stored("unpacked/names"), "assets/a.dat\nassets/b.dat\nassets/old\n");
    expectLog("the version service didn't answer");
    load();
    ASSERT_TRUE(waitFor([this] { return complete; }));
    EXPECT_EQ(used("assets/b.dat"), "new b") << "also without a network";
    EXPECT_FALSE(fileExists(stored("assets/old/x")));
    EXPECT_FALSE(fileExists(stored("unpacked/names")));
}

TEST_F(Launcher, AsksWhereThereIsANewerApplication) {
    struct Case {
        const char *newest, *notice;
    };
    for (const Case& c :
         {Case{"1.2.3", ""}, {"1.2.2", ""}, {"0.9.9", ""}, {"1.2.4", "取消"}, {"1.3.0", "确定"}, {"2", "确定"}}) {
        Value verobj = Value::object({{"v", c.newest}, {"link", "javascript:no"}, {"info", "新版本"}});
        answerVersion(Value::object({{"verobj", toJson(verobj)}}));
        load();
        ASSERT_TRUE(waitFor([&] { return complete || shows("新版本"); }));
        EXPECT_EQ(complete, !*c.notice) << c.newest;
        if (complete) continue;
        EXPECT_EQ(shows("取消"), c.notice == std::string("取消")) << c.newest;
        tapOn(c.notice);
        EXPECT_EQ(complete, c.notice == std::string("取消")) << c.newest;
        EXPECT_EQ(shows("新版本\njavascript:no"), !complete) << "the link can't be opened";
        EXPECT_FALSE(Application::exiting);
        loader->removeSelf();
    }
}

TEST_F(Launcher, StartsWithoutANetworkOrWithUpdatesOff) {
    MobileConfig::config.set("server", "http://127.0.0.1:1/");
    expectLog("the version service didn't answer");
    load();
    EXPECT_TRUE(waitFor([this] { return complete; }));
    MobileConfig::config.set("server", server.address("/"));
    writeFile(stored("assets/patch/v.txt"), "10000");
    load();
    EXPECT_TRUE(waitFor([this] { return complete; }));
    EXPECT_TRUE(asked.empty());
    writeFile(stored("assets/patch/v.txt"), "\x01garbage");
    answerVersion(Value::object({{"test", Value::object({{"res", "http://test/"}})}, {"patv", 9}}));
    load();
    EXPECT_TRUE(waitFor([this] { return complete; }));
    EXPECT_EQ(asked.size(), 1u);
    EXPECT_TRUE(AIRUtils::isTest);
    EXPECT_EQ(ServerConfig::test.s("res"), "http://test/");
}

TEST_F(Launcher, ANewPhoneWaitsForTheNetworkOnce) {
    OS::isIphone = true;
    answerVersion(Value::object());
    for (bool isTest : {false, true}) {
        AIRUtils::isTest = isTest;  // then there is no place for the file that remembers it
        load();
        EXPECT_TRUE(waitFor([this] { return complete; }));
        EXPECT_EQ(std::ranges::count(asked, "/"), 1) << isTest;
    }
    OS::isIphone = false;
}

TEST_F(Launcher, AFilmGoesBeforeAllElseUntilItEndsOrIsTapped) {
    package("film.ogv", readFile(inSources("tests/samples/film.ogv")).value());  // half a second, red, with a tone
    package("assets/splash_screen_video.txt", "film.ogv");
    answerVersion(Value::object());
    auto isRed = [] {
        Pixels drawn = drawnPixels();
        size_t middle = 4 * (size_t(drawn.height / 2) * drawn.width + drawn.width / 2);
        return uint8_t(drawn.bytes[middle]) > 200 && uint8_t(drawn.bytes[middle + 1]) < 60;
    };
    load();
    ASSERT_TRUE(waitFor(isRed));
    EXPECT_FALSE(shows("正在检测版本"));
    ASSERT_TRUE(waitFor([this] { return complete; }));
    loader->reload();
    ASSERT_TRUE(waitFor(isRed));
    tap(3, 3);
    EXPECT_TRUE(shows("正在检测版本"));

    package("film.ogv", "OggS and nothing else");
    load();
    EXPECT_TRUE(waitFor([this] { return complete; }));
}

TEST_F(Launcher, FilesThatTheInterfaceNeedsComeOrThePlayerIsAsked) {
    UiPack pack{{{"main", {writeATF({1, 1, "rgba"})}}}, {{"comp/new.png", {"main", 0, 0, 1, 1}}}};
    writeFile(stored("assets/ui_android.dat"), "<html>an old cache held this</html>");
    package("assets/ui_android.dat", writeUiPack(pack));
    package("assets/unpack/unpack.json", R"({"icon/a.png":[80,80,128,128]})");
    ServerConfig::res = server.address("/");
    expectLog("assets/ui_xml.dat can't be used:,status 404");
    int percent = 0;
    auto loader = make<UIAssetLoader>();
    loader->start(then([this] { complete = true; }), then([percent = &percent](int done) { *percent = done; }));
    ASSERT_TRUE(waitFor([this] { return find("请检查网络", UI3D::main()); }));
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
