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

// Loads files from the package, from the storage folder of the device, and from a web server.
struct Loads : OwnFolders, Owner {
    IO io;
    std::vector<std::string> loaded;  // what the callbacks have received, mostly as "key=content"
    std::shared_ptr<TextureSet> texture;
    std::map<std::string, std::string> site;  // the files on the web server, by their paths
    std::atomic<int> requests = 0;            // how many the web server has received
    std::atomic<int> refusals = 0;            // how many of the first requests it refuses, as if it were busy
    WebServer server{[this](const std::string& request) {
        if (++requests <= refusals) return WebServer::reply("later", "503 Busy");
        constexpr size_t pathAt = 4;  // behind "GET "
        auto page = site.find(request.substr(pathAt, request.find(' ', pathAt) - pathAt));
        return page == site.end() ? WebServer::reply("none", "404 Not Found") : WebServer::reply(page->second);
    }};

    // Callbacks for the different kinds of files.
    void take(const std::string& key, const std::string& bytes) { loaded.push_back(key + "=" + bytes); }
    void takeObject(const std::string& key, const Value& value) { loaded.push_back(key + "=" + toJson(value)); }
    void takeTexture(const std::string& key, const std::shared_ptr<TextureSet>& newTexture) {
        loaded.push_back(key);
        texture = newTexture;
    }
    // Writes a file into the package and returns its path.
    std::string addToPackage(const std::string& path, const std::string& bytes) const {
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
    // Runs frames until the callbacks were called so many times in all.
    void wait(size_t count) {
        patiently([&] { return loaded.size() >= count; }, [this] { frame(); });
        EXPECT_EQ(loaded.size(), count);
    }
};

// A file that is requested twice is loaded once. Files with a larger index are loaded later.
TEST_F(Loads, AFileThatIsRequestedTwiceIsLoadedOnce) {
    constexpr int lastIndex = 9, firstIndex = -5;  // files without an index have 0
    io.loadBin(addToPackage("assets/late", "l"), then(&Loads::take), lastIndex);
    for (const char* name : {"assets/a", "assets/b", "assets/c", "assets/d"})
        io.loadBin(addToPackage(name, name), then(&Loads::take));
    io.loadBin("assets/a", then([this](const std::string& key) { loaded.push_back("also " + key); }), firstIndex);
    EXPECT_TRUE(loaded.empty());
    wait(6);
    EXPECT_EQ(loaded.back(), "assets/late=l");
    auto firstAnswer = std::ranges::find(loaded, "assets/a=assets/a");
    EXPECT_EQ(*std::next(firstAnswer), "also assets/a");
}

// All callers that load the same file share one texture.
TEST_F(Loads, OneTextureServesAllWhoAskForItsKey) {
    Pixels red{1, 1, "\xff\1\1\xff"};
    addToPackage("assets/a.atf", writeATF(red));
    io.loadAtfTexture("assets/a.atf", then(&Loads::takeTexture));
    wait(1);
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->data.bytes, red.bytes);
    std::shared_ptr<TextureSet> firstTexture = texture;
    io.loadAtfTexture("assets/a.atf", then(&Loads::takeTexture));
    EXPECT_EQ(loaded.size(), 2u) << "the texture is in memory, so the callback is called at once";
    EXPECT_EQ(texture, firstTexture);

    // The pixels are deleted after their upload to the GPU. They can be loaded again.
    texture->data.bytes.clear();
    texture->reloader->reload(*texture);
    io.loadBmdTexture(addToPackage("assets/b.png", encodePng(red)), then(&Loads::takeTexture));
    wait(3);
    EXPECT_EQ(firstTexture->data.bytes, red.bytes);
    EXPECT_NE(texture, firstTexture);

    // Textures that nobody uses are deleted after a while. The first one is still used by this test.
    texture.reset();
    CacheTimer::stamp(CacheTimer::time + 60000);
    io.sweep(30000);
    EXPECT_TRUE(io.texture("assets/a.atf"));
    EXPECT_FALSE(io.texture("assets/b.png"));
}

// The game remembers that a file doesn't exist, until disposeAsset() is called for it. It never loads files outside the
// package, or from unknown web servers.
TEST_F(Loads, WhatIsMissingIsAskedForOnceAndAfterItsDisposalAgain) {
    for (const char* key : {"assets/none", "../storage/settings", "/etc/hostname", "https://example.org/assets/x"}) {
        expectLog(std::string(key) + ",loadererror,there is no such file");
        io.loadBin(key, then(&Loads::take));
        wait(1);
        EXPECT_EQ(loaded.at(0), std::string(key) + "=");
        io.loadBin(key, then(&Loads::take));
        EXPECT_EQ(loaded.size(), 2u) << "the second time the callback is called at once";
        loaded.clear();
    }
    addToPackage("assets/none", "now");
    io.disposeAsset("assets/none");
    io.loadBin("assets/none", then(&Loads::take));
    wait(1);
    EXPECT_EQ(loaded.at(0), "assets/none=now");
}

// A downloaded file is stored in the cache folder in a form that is fast to read. Later it is read from there, even
// without the version number behind its address.
TEST_F(Loads, DownloadsAreKeptReadyForUse) {
    Value value = Value::object({{"x", 1}});
    site["/up/assets/a.dat?v=1"] = writeOBJ(value);
    std::string url = server.address("/up/assets/a.dat");
    io.loadObj(url + "?v=1", then(&Loads::takeObject));
    wait(1);
    EXPECT_EQ(loaded.at(0), url + "?v=1={\"x\":1}");
    std::string cachedFile = root + "/storage/cache/assets/a.dat";
    EXPECT_EQ(readFile(cachedFile), writeOBJ(value, ObjForm::Plain));
    EXPECT_EQ(Version::add(url), cachedFile) << "the game reads the cached file instead of the address";
    io.loadObj(url, then(&Loads::takeObject));
    wait(2);
    EXPECT_EQ(loaded.at(1), url + "={\"x\":1}");
    EXPECT_EQ(requests, 1);
}

// In a hotel, for example, the network may answer every request with a page for the login. The game must neither use
// nor store such a page in place of the file.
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
    EXPECT_EQ(loaded.size(), 3u) << "no second request within ten seconds";
    CacheTimer::stamp(CacheTimer::time + 10000);
    io.loadAtfTexture(url, then(&Loads::takeTexture));
    wait(4);
    EXPECT_TRUE(texture);
    io.loadAtfTexture(missing, then(&Loads::takeTexture));
    EXPECT_EQ(loaded.size(), 5u) << "the server has said that this file doesn't exist";
}

// The first request for a file fails because the server is busy. It is repeated after ten seconds. The second answer is
// that the file doesn't exist, so there is no third request.
TEST_F(Loads, FiguresComeWhenTheNetworkIsBack) {
    ServerConfig::player = server.address("/");
    UrlManager::init();
    refusals = 1;
    expectLog("loadererror");
    auto figure = make<ActionData>("player", "u1", 0);
    figure->load();
    for (int expectedRequests : {1, 2, 2}) {
        patiently([&] { return requests >= expectedRequests; }, [this] { frame(); });
        for (int i = 0; i < 20; ++i) {
            frame();
            usleep(500);
        }
        CacheTimer::stamp(CacheTimer::time + 10000);
        EXPECT_EQ(requests, expectedRequests);
    }
}

// The server is busy at first. UILoader reports the failure, tries again after ten seconds, and reports the success.
TEST_F(Loads, PicturesComeWhenTheNetworkIsBack) {
    site["/head.png"] = encodePng({2, 2, std::string(16, 'a')});
    refusals = 1;
    expectLog("loadererror");
    auto portrait = make<UILoader>();
    std::vector<bool> results;  // of each request: whether the picture was loaded
    portrait->load(server.address("/head.png"),
                   then([results = &results](bool isLoaded) { results->push_back(isLoaded); }));
    patiently([&] { return results.size() == 1; }, [this] { frame(); });
    CacheTimer::stamp(CacheTimer::time + 10000);
    patiently([&] { return results.size() == 2; }, [this] { frame(); });
    EXPECT_EQ(results, (std::vector{false, true}));
    EXPECT_TRUE(portrait->asset());
}

// A file in the storage folder is used instead of that in the package. If it turns out to be empty or damaged, it is
// deleted. Otherwise the game would never use the intact one again.
TEST_F(Loads, DownloadsGoBeforeThePackageUnlessTheyAreEmpty) {
    addToPackage("assets/a", "package");
    EXPECT_EQ(AIRUtils::readString(AIRUtils::appStoOrDirResolvePath("assets/a")), "package");
    std::string storedFile = AIRUtils::appStoResolvePath("assets/a");
    writeFile(storedFile, "");
    expectLog("文件体积为0");
    io.loadBin(storedFile, then(&Loads::take));
    wait(1);
    EXPECT_FALSE(fileExists(storedFile));

    io.disposeAsset(storedFile);
    writeFile(storedFile, "damaged");
    expectLog("not a picture");
    io.loadBmdTexture(storedFile, then(&Loads::takeTexture));
    io.loadBin(addToPackage("assets/b", "b"), then(&Loads::take));
    wait(3);
    EXPECT_FALSE(fileExists(storedFile));
}

// Some servers have a storage folder of their own, which `domain` and `swf` name. A test server has none.
TEST_F(Loads, AServerCanHaveAStorageFolderOfItsOwn) {
    addToPackage("assets/a", "package");
    std::string usualPath = AIRUtils::appStoResolvePath("assets/a");
    AIRUtils::domain = "s2";
    AIRUtils::swf = "Test";
    EXPECT_EQ(AIRUtils::appStoResolvePath("assets/a"), root + "/storage/cache/s2Test/assets/a");
    AIRUtils::domain = "../..";
    AIRUtils::swf = "";
    EXPECT_EQ(AIRUtils::appStoResolvePath("assets/a"), usualPath) << "a path isn't a valid name";
    AIRUtils::domain = "";
    AIRUtils::isTest = true;
    EXPECT_EQ(AIRUtils::appStoOrDirResolvePath("assets/a"), "");
    AIRUtils::isTest = false;
}

// A new version of the application can have a list of outdated files in the storage folder. They are deleted at its
// first start only.
TEST_F(Loads, ANewVersionRemovesWhatItsListNamesOnce) {
    std::string storage = root + "/older";
    Folders::storage = storage;
    for (const char* path : {"assets/icon/a", "assets/icon/b", "assets/keep"}) writeFile(storage + "/old/" + path, "x");
    addToPackage("assets/config/del.txt", R"(["../settings", "assets/none", "assets/icon/"])");
    expectLog("may not delete:,../settings");
    EXPECT_EQ(AIRUtils::appStoResolvePath(), storage + "/old") << "the folder of an earlier version is still used";
    EXPECT_FALSE(std::filesystem::exists(storage + "/old/assets/icon"));
    EXPECT_TRUE(fileExists(storage + "/old/assets/keep"));
    EXPECT_EQ(KeyValueStore::get("__cachepath_ver").s("delver"), Application::version);

    // At the second start the files in the list aren't deleted. The storage folder gets a new path here, which makes
    // the game look for it as it does at a start.
    writeFile(storage + "/old/assets/icon/a", "new");
    std::filesystem::rename(storage, root + "/again");
    Folders::storage = root + "/again";
    EXPECT_TRUE(fileExists(AIRUtils::appStoResolvePath("assets/icon/a")));
}

// In some packages the names and contents of the files are encoded, so that they can't be opened by other programs.
TEST_F(Loads, AnEncodedPackageReadsLikeAPlainOne) {
    ObscurePath path(Application::id);
    for (size_t size = 0; size < 20; ++size) {
        std::string bytes = std::string("0123456789abcdefghij").substr(0, size);
        EXPECT_EQ(Obscure().decode(path.ob.encode(bytes)), bytes) << "an encoded file contains its key";
        EXPECT_EQ(path.ob.decode(bytes), bytes) << "a file that isn't encoded stays as it is";
    }
    addToPackage(path.getKeyPath(), "");
    addToPackage(path.getPath("assets/a"), path.ob.encode("secret of the picture"));
    AIRUtils::initOpath();
    EXPECT_EQ(AIRUtils::readString(AIRUtils::appDirResolvePath("assets/a")), "secret of the picture");
    io.loadBin("assets/a", then(&Loads::take));
    wait(1);
    EXPECT_EQ(loaded.at(0), "assets/a=secret of the picture");
    AIRUtils::opath.reset();
    EXPECT_EQ(CRC32("6789", CRC32("12345")), 0xCBF43926) << "the known checksum of \"123456789\"";
}

// LoaderManager decodes files by their kind: DB for tables, TXT for texts, BMD for pictures. It can also load several
// files and report the progress.
TEST_F(Loads, WholeFilesComeDecodedAndTogether) {
    Value value = Value::object({{"x", 1}});
    addToPackage("assets/layouts.dat", deflate(writeAmf(value), Deflate::Zlib));
    addToPackage("assets/text.txt", "text");
    std::vector<double> progress;
    LoaderManager::load("assets/layouts.dat", LoaderManager::DB,
                        then([this](const Value& v) { loaded.push_back(toJson(v)); }));
    LoaderManager::loadAssets({{"assets/text.txt", LoaderManager::TXT}, {"assets/none", LoaderManager::BMD}},
                              then([this] { loaded.push_back("all"); }),
                              then([progress = &progress](double share) { progress->push_back(share); }));
    expectLog("assets/none,loadererror");
    wait(2);
    std::ranges::sort(loaded);
    EXPECT_EQ(loaded, (std::vector<std::string>{"all", "{\"x\":1}"}));
    EXPECT_EQ(progress, (std::vector<double>{0.5, 1}));
}

// LoaderManager repeats a request that has failed. Here the server refuses the first two.
TEST_F(Loads, LoaderManagerRepeatsRequestsAndKnowsNamesOfSkins) {
    auto takeText = [this](const std::string& text) { loaded.push_back(text); };
    site["/late"] = "late";
    refusals = 2;
    expectLog("503");
    LoaderManager::load(server.address("/late"), LoaderManager::TXT, then(takeText));
    wait(1);
    EXPECT_EQ(loaded.back(), "late");
    EXPECT_EQ(requests, 3);

    // The name of a skin stands for the address of its picture.
    Config::resPath = server.address("/assets/");
    site["/assets/" + Config::pngPathName + "/denglu/dengdai.jpg"] = "by its name";
    LoaderManager::load("png.denglu.dengdai", LoaderManager::TXT, then(takeText));
    wait(2);
    EXPECT_EQ(loaded.back(), "by its name");
}

// MassLoaderManager loads files with a smaller number for the priority first. But a file whose loading has begun is
// finished before them. A file that is requested twice is loaded once.
TEST_F(Loads, TheMostUrgentComeFirstAndEachOnlyOnce) {
    constexpr int urgent = 0, usual = 4;
    for (const char* name : {"1", "2", "3"}) site[std::string("/") + name] = name;
    MassLoaderManager::maxLoader = 1;
    auto load = [&](const char* name, int priority) {
        MassLoaderManager::load(server.address(std::string("/") + name), LoaderManager::TXT, priority,
                                then([this](const std::string& text) { loaded.push_back(text); }));
    };
    load("1", usual);
    load("2", usual);
    load("3", urgent);
    load("3", usual);
    wait(4);
    MassLoaderManager::maxLoader = 5;
    EXPECT_EQ(loaded, (std::vector<std::string>{"1", "3", "3", "2"}));
    EXPECT_EQ(requests, 3);
}

// Code can put content into memory under the key of a file. Then the file isn't loaded.
TEST_F(Loads, WhatIsThereNeedntBeLoaded) {
    io.pushByte("assets/handed", "in");
    io.loadBin("assets/handed", then(&Loads::take));
    wait(1);

    // With `true` the content of a loaded file stays in memory, until disposeAsset() is called.
    io.loadBin(addToPackage("assets/kept", "1"), then(&Loads::take), 0, true);
    wait(2);
    addToPackage("assets/kept", "2");
    io.loadBin("assets/kept", then(&Loads::take));
    wait(3);
    io.disposeAsset("assets/kept");
    io.loadBin("assets/kept", then(&Loads::take));
    wait(4);
    EXPECT_EQ(loaded,
              (std::vector<std::string>{"assets/handed=in", "assets/kept=1", "assets/kept=1", "assets/kept=2"}));
}

// LoaderManager doesn't load a file if its content is in memory already. The content can be decoded, or consist of
// bytes that LoaderManager still has to decode.
TEST_F(Loads, LoaderManagerUsesContentThatIsInMemory) {
    ResLoader::setResLoaded("assets/text", std::string("known"));
    LoaderManager::load("assets/text", LoaderManager::TXT,
                        then([this](const std::string& text) { loaded.push_back(text); }));
    ResLoader::clearResLoaded("assets/text");
    EXPECT_EQ(loaded.back(), "known");
    ResLoader::setbytesLoaded("assets/picture", "not a picture");
    LoaderManager::load("assets/picture", LoaderManager::BMD, then([this](const std::shared_ptr<Pixels>& picture) {
                            loaded.push_back(picture ? "?" : "no picture");
                        }));
    ResLoader::clearbytesLoaded("assets/picture");
    EXPECT_EQ(loaded.back(), "no picture");
}

// LoaderManager calls one callback for a failure, one for the progress, and `complete` when no file is left to load.
TEST_F(Loads, LoaderManagerReportsFailuresAndProgress) {
    LoaderManager::complete.add(then([this] { loaded.push_back("all"); }));
    expectLog("assets/none,loadererror");
    LoaderManager::load("assets/none", LoaderManager::TXT, {}, {},
                        then([this](const std::string& url) { loaded.push_back("no " + url); }));
    wait(2);
    EXPECT_EQ(loaded, (std::vector<std::string>{"no assets/none", "all"}));

    site["/long"] = std::string(100000, 'x');
    auto takeProgress = [this](double share) { loaded.push_back(share == 1 ? "whole" : "part"); };
    LoaderManager::load(server.address("/long"), LoaderManager::TXT, {}, then(takeProgress));
    patiently([&] { return std::ranges::count(loaded, "all") == 2; }, [this] { frame(); });
    EXPECT_EQ(std::ranges::count(loaded, "whole"), 1);
    LoaderManager::complete.clear();
}

TEST_F(Loads, ACancelledFileIsntDelivered) {
    site["/long"] = std::string(100000, 'x');
    expectLog("Try to close load:");
    LoaderManager::load(server.address("/long"), LoaderManager::TXT, then([this] { loaded.push_back("cancelled"); }));
    LoaderManager::tryToCloseLoad(server.address("/long"));
    MassLoaderManager::loadAssets({{addToPackage("assets/a", "a"), LoaderManager::TXT, 1, 4}},
                                  then([this] { loaded.push_back("next"); }));
    wait(1);
    EXPECT_EQ(loaded, std::vector<std::string>{"next"});
}

// With `minBytePre5Second` a download fails if it gets fewer bytes in five seconds. This server sends nothing.
TEST_F(Loads, ADownloadThatIsTooSlowFails) {
    ServerSocket silentServer(0);
    ResLoader::minBytePre5Second = 1;
    expectLog("it is too slow");
    LoaderManager::load("http://127.0.0.1:" + std::to_string(silentServer.port()) + "/", LoaderManager::TXT, {}, {},
                        then([this] { loaded.push_back("failed"); }));
    auto passTime = [this] {
        CacheTimer::stamp(CacheTimer::time + 500);
        frame();
    };
    EXPECT_TRUE(patiently([&] { return !loaded.empty(); }, passTime));
    ResLoader::minBytePre5Second = 0;
}

// UrlManager returns the addresses of pictures, sounds and animations. Each kind has a folder, and there are four
// servers.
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
