#include "animations/ActionData.h"
#include "base/amf.h"
#include "base/clock.h"
#include "base/compress.h"
#include "base/CRC32.h"
#include "base/tasks.h"
#include "base/timers.h"
#include "config/AIRUtils.h"
#include "config/Config.h"
#include "config/ServerConfig.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/ATF.h"
#include "engine/io/IO.h"
#include "engine/io/ReadObj.h"
#include "engine/io/Version.h"
#include "folders.h"
#include "gamedata/UrlManager.h"
#include "log.h"
#include "patiently.h"
#include "platform/Application.h"
#include "platform/Http.h"
#include "platform/KeyValueStore.h"
#include "platform/Socket.h"
#include "velm/MassLoaderManager.h"
#include "velm/ResLoader.h"
#include "velm/UILoader.h"
#include "WebServer.h"

#include <chrono>
#include <filesystem>

namespace {

struct Loads : OwnFolders, Owner {
    IO io;
    std::vector<std::string> came;  // "key=text"
    std::shared_ptr<TextureSet> texture;
    std::map<std::string, std::string> site;  // what the web server has, by its path
    std::atomic<int> asked = 0, refused = 0;  // refused: so many are sent away at first
    WebServer server{[this](const std::string& request) {
        if (++asked <= refused) return WebServer::reply("later", "503 Busy");
        auto page = site.find(request.substr(4, request.find(' ', 4) - 4));
        return page == site.end() ? WebServer::reply("none", "404 Not Found") : WebServer::reply(page->second);
    }};

    void take(const std::string& key, const std::string& bytes) { came.push_back(key + "=" + bytes); }
    void takeObject(const std::string& key, const Value& value) { came.push_back(key + "=" + toJson(value)); }
    void takeTexture(const std::string& key, const std::shared_ptr<TextureSet>& texture) {
        came.push_back(key);
        this->texture = texture;
    }
    std::string package(const std::string& path, const std::string& bytes) const {
        writeFile(root + "/package/" + path, bytes);
        return path;
    }
    void frame() {
        CacheTimer::stamp(CacheTimer::time + 16);
        Http::poll();
        Task::settle();
        Task::poll();
        TimerManager::pass();
        io.update();
        buryDead();
    }
    // Frames until so many have come.
    void wait(size_t count) {
        patiently([&] { return came.size() >= count; }, [this] { frame(); });
        EXPECT_EQ(came.size(), count);
    }
};

TEST_F(Loads, WhoAsksForAKeyThatIsOnItsWayWaitsWithTheOthers) {
    io.loadBin(package("assets/late", "l"), then(&Loads::take), 9);
    for (const char* name : {"assets/a", "assets/b", "assets/c", "assets/d"})
        io.loadBin(package(name, name), then(&Loads::take));
    io.loadBin("assets/a", then([this](const std::string& key) { came.push_back("also " + key); }), -5);
    EXPECT_TRUE(came.empty());
    wait(6);
    EXPECT_EQ(came.back(), "assets/late=l") << "it was asked for first, and has the largest index";
    auto first = std::ranges::find(came, "assets/a=assets/a");
    EXPECT_EQ(*std::next(first), "also assets/a");
}

TEST_F(Loads, OneTextureServesAllWhoAskForItsKey) {
    Pixels red{1, 1, "\xff\1\1\xff"};
    package("assets/a.atf", writeATF(red));
    io.loadAtfTexture("assets/a.atf", then(&Loads::takeTexture));
    wait(1);
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->data.bytes, red.bytes);
    std::shared_ptr<TextureSet> first = texture;
    io.loadAtfTexture("assets/a.atf", then(&Loads::takeTexture));
    EXPECT_EQ(came.size(), 2u) << "it is there, so the answer comes at once";
    EXPECT_EQ(texture, first);

    texture->data.bytes.clear();  // as after its upload
    texture->reloader->reload(*texture);
    io.loadBmdTexture(package("assets/b.png", encodePng(red)), then(&Loads::takeTexture));
    wait(3);
    EXPECT_EQ(first->data.bytes, red.bytes);
    EXPECT_NE(texture, first);

    texture.reset();
    CacheTimer::stamp(CacheTimer::time + 60000);
    io.sweep(30000);
    EXPECT_TRUE(io.texture("assets/a.atf")) << "the test holds it";
    EXPECT_FALSE(io.texture("assets/b.png"));
}

TEST_F(Loads, WhatIsMissingIsAskedForOnceAndAfterItsDisposalAgain) {
    for (const char* key : {"assets/none", "../storage/settings", "/etc/hostname", "https://example.org/assets/x"}) {
        expectLog(std::string(key) + ",loadererror,there is no such file");
        io.loadBin(key, then(&Loads::take));
        wait(1);
        EXPECT_EQ(came.at(0), std::string(key) + "=");
        io.loadBin(key, then(&Loads::take));
        EXPECT_EQ(came.size(), 2u) << "refused at once";
        came.clear();
    }
    package("assets/none", "now");
    io.disposeAsset("assets/none");
    io.loadBin("assets/none", then(&Loads::take));
    wait(1);
    EXPECT_EQ(came.at(0), "assets/none=now");
}

TEST_F(Loads, DownloadsAreKeptReadyForUse) {
    Value value = Value::object({{"x", 1}});
    site["/up/assets/a.dat?v=1"] = writeOBJ(value);
    std::string url = server.address("/up/assets/a.dat");
    io.loadObj(url + "?v=1", then(&Loads::takeObject));
    wait(1);
    EXPECT_EQ(came.at(0), url + "?v=1={\"x\":1}");
    std::string kept = root + "/storage/cache/assets/a.dat";
    EXPECT_EQ(readFile(kept), writeOBJ(value, ObjForm::Plain));
    EXPECT_EQ(Version::add(url), kept);
    io.loadObj(url, then(&Loads::takeObject));
    wait(2);
    EXPECT_EQ(came.at(1), url + "={\"x\":1}");
    EXPECT_EQ(asked, 1);
}

TEST_F(Loads, PagesOfErrorsAreNeitherUsedNorKept) {
    site["/assets/a.atf"] = "<html>Log in to this network</html>";
    std::string url = server.address("/assets/a.atf"), missing = server.address("/assets/none.atf");
    expectLog("a web page came");
    expectLog("status 404");
    for (const std::string& key : {url, missing}) io.loadAtfTexture(key, then(&Loads::takeTexture));
    wait(2);
    EXPECT_FALSE(texture);
    EXPECT_EQ(Version::add(url), url);
    site["/assets/a.atf"] = OnCompFuns::unDoAtf(writeATF({1, 1, "rgba"}));
    io.loadAtfTexture(url, then(&Loads::takeTexture));
    EXPECT_EQ(came.size(), 3u) << "not again so soon";
    CacheTimer::stamp(CacheTimer::time + 10000);
    io.loadAtfTexture(url, then(&Loads::takeTexture));
    wait(4);
    EXPECT_TRUE(texture);
    io.loadAtfTexture(missing, then(&Loads::takeTexture));
    EXPECT_EQ(came.size(), 5u) << "what doesn't exist isn't asked for again";
}

TEST_F(Loads, FiguresComeWhenTheNetworkIsBack) {
    ServerConfig::player = server.address("/");
    UrlManager::init();
    refused = 1;
    expectLog("loadererror");
    auto figure = make<ActionData>("player", "u1", 0);
    figure->load();
    for (int expected : {1, 2, 2}) {
        patiently([&] { return asked >= expected; }, [this] { frame(); });
        for (int i = 0; i < 20; ++i) {
            frame();
            usleep(500);
        }
        CacheTimer::stamp(CacheTimer::time + 10000);
        EXPECT_EQ(asked, expected) << "what doesn't exist isn't asked for again";
    }
}

TEST_F(Loads, PicturesComeWhenTheNetworkIsBack) {
    site["/head.png"] = encodePng({2, 2, std::string(16, 'a')});
    refused = 1;
    expectLog("loadererror");
    auto head = make<UILoader>();
    std::string told;
    auto tells = [t = &told](bool isThere) { *t += isThere ? "there" : "lost "; };
    head->load(server.address("/head.png"), then(tells));
    patiently([&] { return !told.empty(); }, [this] { frame(); });
    CacheTimer::stamp(CacheTimer::time + 10000);
    patiently([&] { return told.size() > 5; }, [this] { frame(); });
    EXPECT_EQ(told, "lost there");
    EXPECT_TRUE(head->asset());
}

TEST_F(Loads, DownloadsGoBeforeThePackageUnlessTheyAreEmpty) {
    package("assets/a", "package");
    EXPECT_EQ(AIRUtils::readString(AIRUtils::appStoOrDirResolvePath("assets/a")), "package");
    std::string kept = AIRUtils::appStoResolvePath("assets/a");
    writeFile(kept, "");
    expectLog("文件体积为0");
    io.loadBin(kept, then(&Loads::take));
    wait(1);
    EXPECT_FALSE(fileExists(kept)) << "it would hide the other one for ever";
    io.disposeAsset(kept);
    writeFile(kept, "damaged");
    expectLog("not a picture");
    io.loadBmdTexture(kept, then(&Loads::takeTexture));
    io.loadBin(package("assets/b", "b"), then(&Loads::take));
    wait(3);
    EXPECT_FALSE(fileExists(kept));
    AIRUtils::domain = "s2";
    AIRUtils::swf = "Test";
    EXPECT_EQ(AIRUtils::appStoResolvePath("assets/a"), root + "/storage/cache/s2Test/assets/a");
    AIRUtils::domain = "../..";
    AIRUtils::swf = "";
    EXPECT_EQ(AIRUtils::appStoResolvePath("assets/a"), kept);
    AIRUtils::domain = "";
    AIRUtils::isTest = true;
    EXPECT_EQ(AIRUtils::appStoOrDirResolvePath("assets/a"), "");
    AIRUtils::isTest = false;
}

TEST_F(Loads, ANewVersionRemovesWhatItsListNamesOnce) {
    std::string storage = Folders::storage = root + "/older";
    for (const char* path : {"assets/icon/a", "assets/icon/b", "assets/keep"}) writeFile(storage + "/old/" + path, "x");
    package("assets/config/del.txt", R"(["../settings", "assets/none", "assets/icon/"])");
    expectLog("may not delete:,../settings");
    EXPECT_EQ(AIRUtils::appStoResolvePath(), storage + "/old") << "players keep the folder that they have";
    EXPECT_FALSE(std::filesystem::exists(storage + "/old/assets/icon"));
    EXPECT_TRUE(fileExists(storage + "/old/assets/keep"));
    EXPECT_EQ(KeyValueStore::get("__cachepath_ver").s("delver"), Application::version);

    writeFile(storage + "/old/assets/icon/a", "new");
    std::filesystem::rename(storage, root + "/again");  // the next start
    Folders::storage = root + "/again";
    EXPECT_TRUE(fileExists(AIRUtils::appStoResolvePath("assets/icon/a")));
}

TEST_F(Loads, AStirredPackageReadsLikeAPlainOne) {
    ObscurePath path(Application::id);
    for (size_t size = 0; size < 20; ++size) {
        std::string bytes = std::string("0123456789abcdefghij").substr(0, size);
        EXPECT_EQ(Obscure().decode(path.ob.encode(bytes)), bytes) << "the file says how it was stirred";
        EXPECT_EQ(path.ob.decode(bytes), bytes) << "a plain one stays as it is";
    }
    package(path.getKeyPath(), "");
    package(path.getPath("assets/a"), path.ob.encode("secret of the picture"));
    AIRUtils::initOpath();
    EXPECT_EQ(AIRUtils::readString(AIRUtils::appDirResolvePath("assets/a")), "secret of the picture");
    io.loadBin("assets/a", then(&Loads::take));
    wait(1);
    EXPECT_EQ(came.at(0), "assets/a=secret of the picture");
    AIRUtils::opath.reset();
    EXPECT_EQ(CRC32("6789", CRC32("12345")), 0xCBF43926);
}

TEST_F(Loads, WholeFilesComeDecodedAndTogether) {
    Value value = Value::object({{"x", 1}});
    package("assets/layouts.dat", deflate(writeAmf(value), Deflate::Zlib));
    package("assets/text.txt", "text");
    std::vector<double> shares;
    LoaderManager::load("assets/layouts.dat", LoaderManager::DB,
                        then([this](const Value& v) { came.push_back(toJson(v)); }));
    LoaderManager::loadAssets({{"assets/text.txt", LoaderManager::TXT}, {"assets/none", LoaderManager::BMD}},
                              then([this] { came.push_back("all"); }),
                              then([shares = &shares](double share) { shares->push_back(share); }));
    expectLog("assets/none,loadererror");
    wait(2);
    std::ranges::sort(came);
    EXPECT_EQ(came, (std::vector<std::string>{"all", "{\"x\":1}"}));
    EXPECT_EQ(shares, (std::vector<double>{0.5, 1}));

    site["/late"] = "late";
    refused = 2;
    expectLog("503");
    LoaderManager::load(server.address("/late"), LoaderManager::TXT,
                        then([this](const std::string& text) { came.push_back(text); }));
    wait(3);
    EXPECT_EQ(came.back() + std::to_string(asked), "late3");

    Config::resPath = server.address("/assets/");
    site["/assets/" + Config::pngPathName + "/denglu/dengdai.jpg"] = "by its name";
    LoaderManager::load("png.denglu.dengdai", LoaderManager::TXT,
                        then([this](const std::string& text) { came.push_back(text); }));
    wait(4);
    EXPECT_EQ(came.back(), "by its name");
}

TEST_F(Loads, TheMostUrgentComeFirstAndEachOnlyOnce) {
    for (const char* name : {"1", "2", "3"}) site[std::string("/") + name] = name;
    MassLoaderManager::maxLoader = 1;
    auto load = [&](const char* name, int priority) {
        MassLoaderManager::load(server.address(std::string("/") + name), LoaderManager::TXT, priority,
                                then([this](const std::string& text) { came.push_back(text); }));
    };
    load("1", 4);
    load("2", 4);
    load("3", 0);
    load("3", 4);
    wait(4);
    MassLoaderManager::maxLoader = 5;
    EXPECT_EQ(came, (std::vector<std::string>{"1", "3", "3", "2"}));
    EXPECT_EQ(asked, 3);
}

TEST_F(Loads, WhatIsThereNeedntBeLoaded) {
    io.pushByte("assets/handed", "in");
    io.loadBin("assets/handed", then(&Loads::take));
    wait(1);
    io.loadBin(package("assets/kept", "1"), then(&Loads::take), 0, true);
    wait(2);
    package("assets/kept", "2");
    io.loadBin("assets/kept", then(&Loads::take));
    wait(3);
    io.disposeAsset("assets/kept");
    io.loadBin("assets/kept", then(&Loads::take));
    wait(4);
    EXPECT_EQ(came, (std::vector<std::string>{"assets/handed=in", "assets/kept=1", "assets/kept=1", "assets/kept=2"}));

    ResLoader::setResLoaded("assets/text", std::string("known"));
    auto tell = [this](const std::string& text) { came.push_back(text); };
    LoaderManager::load("assets/text", LoaderManager::TXT, then(tell));
    ResLoader::clearResLoaded("assets/text");
    EXPECT_EQ(came.back(), "known");
    ResLoader::setbytesLoaded("assets/picture", "none");
    LoaderManager::load("assets/picture", LoaderManager::BMD, then([this](const std::shared_ptr<Pixels>& none) {
                            came.push_back(none ? "?" : "no picture");
                        }));
    ResLoader::clearbytesLoaded("assets/picture");
    EXPECT_EQ(came.back(), "no picture");
}

TEST_F(Loads, WhoLoadsWholeFilesIsToldHowItGoes) {
    LoaderManager::complete.add(then([this] { came.push_back("all"); }));
    expectLog("assets/none,loadererror");
    LoaderManager::load("assets/none", LoaderManager::TXT, {}, {},
                        then([this](const std::string& url) { came.push_back("no " + url); }));
    wait(2);
    EXPECT_EQ(came, (std::vector<std::string>{"no assets/none", "all"}));
    site["/long"] = std::string(100000, 'x');
    auto share = [this](double all) { came.push_back(all == 1 ? "whole" : "part"); };
    LoaderManager::load(server.address("/long"), LoaderManager::TXT, {}, then(share));
    patiently([&] { return std::ranges::count(came, "all") == 2; }, [this] { frame(); });
    EXPECT_EQ(std::ranges::count(came, "whole"), 1);

    expectLog("Try to close load:");
    LoaderManager::load(server.address("/long"), LoaderManager::TXT, then([this] { came.push_back("closed"); }));
    LoaderManager::tryToCloseLoad(server.address("/long"));
    MassLoaderManager::loadAssets({{package("assets/a", "a"), LoaderManager::TXT, 1, 4}},
                                  then([this] { came.push_back("last"); }));
    patiently([&] { return came.back() == "last"; }, [this] { frame(); });
    EXPECT_EQ(std::ranges::count(came, "closed"), 0);
    LoaderManager::complete.clear();

    ServerSocket silent(0);
    ResLoader::minBytePre5Second = 1;
    expectLog("it is too slow");
    LoaderManager::load("http://127.0.0.1:" + std::to_string(silent.port()) + "/", LoaderManager::TXT, {}, {},
                        then([this] { came.push_back("given up"); }));
    EXPECT_TRUE(patiently([&] { return came.back() == "given up"; },
                          [this] {
                              CacheTimer::stamp(CacheTimer::time + 500);
                              frame();
                          }));
    ResLoader::minBytePre5Second = 0;
}

TEST(Addresses, FollowTheRootsAndTheDevice) {
    ServerConfig::res = "http://res/";
    ServerConfig::icon = "http://icon/";
    ServerConfig::map = "http://map/";
    ServerConfig::player = "http://player/";
    UrlManager::init();
    struct {
        std::string address, expected;
    } cases[] = {
        {UrlManager::getIcon("12"), "http://icon/assets/icon/icon/android/12.atf"},
        {UrlManager::getItemicon("blade", 410001), "http://icon/assets/icon/skill/android/blade.atf"},
        {UrlManager::getItemicon("sword", 110001), "http://icon/assets/icon/icon/android/sword.atf"},
        {UrlManager::getItemicon("lock", 4), "http://icon/assets/icon/icon/android/lock.atf"},
        {UrlManager::getMaxmapurl(5), "http://map/assets/map_android_hd/android/s5_s.atf"},
        {UrlManager::getDescHeadImg("elder"), "http://res/assets/img/android/renwu/elder.jpg"},
        {UrlManager::getModuleSkin("a"), "http://icon/assets/icon/chengjiu/android/a.atf"},
        {UrlManager::getOtherImg("tan"), "http://res/assets/img/android/other/tan.atf"},
        {UrlManager::getAudioMusic("a"), "http://res/assets/sound/audio/a.mp3"},
        {UrlManager::mapURL, "http://map/assets/map_android_hd/"},
        {UrlManager::getURL("player", "u1", 0), "http://player/assets/player/android/u1/idle.dat"},
        {UrlManager::getURL("npc", "wolf", 14, "wdp"), "http://icon/assets/icon/npc/android/wolf/run_m.wdp"},
        {UrlManager::getURL(UrlManager::getOtherDat(), "a", -1), "http://player/assets/img/android/other/a.dat"},
        {UrlManager::getURL("npc", "wolf", 99), "http://icon/assets/icon/npc/android/wolf/.dat"},
    };
    for (const auto& c : cases) EXPECT_EQ(c.address, c.expected);
    for (std::string* root : {&ServerConfig::res, &ServerConfig::icon, &ServerConfig::map, &ServerConfig::player})
        root->clear();
}

}  // namespace
