#include "base/clock.h"
#include "base/owner.h"
#include "folders.h"
#include "log.h"
#include "patiently.h"
#include "platform/Application.h"
#include "platform/ChannelSdk.h"
#include "platform/DeviceUtils.h"
#include "platform/KeyValueStore.h"

#include <sys/stat.h>

#include <cstdlib>
#include <filesystem>

namespace {

// The message of the exception that the function throws. Empty if it throws none.
std::string messageOf(const std::function<void()>& f) {
    try {
        f();
    } catch (const std::exception& error) { return error.what(); }
    return "";
}

// The game finds its storage by itself. A missing or damaged package is reported with an exception that names the file.
TEST_F(OwnFolders, AreFoundByDefaultAndExplainedWhenMissing) {
    EXPECT_EQ(Application::version, "1.2.3");
    setenv("XDG_DATA_HOME", (root + "/home").c_str(), 1);
    Folders::find(root + "/package");
    EXPECT_EQ(Folders::storage, root + "/home/demo");
    EXPECT_TRUE(std::filesystem::is_directory(Folders::storage));

    std::string missing = messageOf([&] { Folders::find(root + "/nothing"); });
    EXPECT_NE(missing.find(root + "/nothing/application.json"), missing.npos) << missing;
    EXPECT_NE(missing.find("package="), missing.npos) << missing;
    writeFile(root + "/broken/application.json", R"({"id": "../..")");
    EXPECT_NE(messageOf([&] { Folders::find(root + "/broken"); }), "");
    EXPECT_NE(messageOf([&] { Folders::find(root + "/package", root + "/package/application.json"); }), "");
}

// A damaged file of settings is logged, and the setting is empty then.
TEST_F(OwnFolders, KeepSettingsByName) {
    EXPECT_TRUE(KeyValueStore::get("__domain").isNull());
    EXPECT_TRUE(KeyValueStore::set("__domain", Value::object({{"value", "s1"}, {"level", 2.5}})));
    EXPECT_EQ(KeyValueStore::get("__domain").s("value"), "s1");
    EXPECT_EQ(KeyValueStore::get("__domain").d("level"), 2.5);
    writeFile(root + "/storage/settings/__domain.json", "{");
    expectLog("settings start anew");
    EXPECT_TRUE(KeyValueStore::get("__domain").isNull());
}

// The device's id stays the same until the game is installed again.
TEST_F(OwnFolders, DeviceKnowsItself) {
    std::string id = DeviceUtils::getUDID();
    EXPECT_EQ(id.size(), 32u);
    EXPECT_EQ(DeviceUtils::getUDID(), id) << "it stays";
    removeTree(Folders::storage);
    EXPECT_NE(DeviceUtils::getUDID(), id) << "another installation";
    EXPECT_GT(DeviceUtils::getMemTotal(), 100000);
    EXPECT_FALSE(DeviceUtils::getHardware().empty());
    EXPECT_EQ(DeviceUtils::getOsVersion().find('"'), std::string::npos);
    EXPECT_GT(DeviceUtils::getCores(), 0);
    EXPECT_EQ(readFile(DeviceUtils::saveFile("scene_effect7.json", "{}")), "{}");
    EXPECT_EQ(DeviceUtils::saveFile("../outside", ""), "");
}

// A script takes the place of the browser and writes down the address that it gets. Only addresses of web pages may
// reach it, and unchanged.
TEST_F(OwnFolders, OnlyWebPagesOpenInTheBrowser) {
    std::string browser = root + "/xdg-open", path = getenv("PATH");
    writeFile(browser,
              "#!/bin/sh\necho \"$@\" > " + root + "/opened.new; mv " + root + "/opened.new " + root + "/opened\n");
    chmod(browser.c_str(), 0755);
    setenv("PATH", (root + ":" + path).c_str(), 1);
    for (const char* refused : {"file:///etc/passwd", "--help", "javascript:1", ""})
        EXPECT_FALSE(DeviceUtils::openURL(refused)) << refused;
    const std::string page = "https://example.com/?a=$(id)&b='\"";
    EXPECT_TRUE(DeviceUtils::openURL(page));
    patiently([this] { return fileExists(root + "/opened"); }, [] {});
    EXPECT_EQ(readFile(root + "/opened"), page + "\n");
    setenv("PATH", path.c_str(), 1);
}

// Records the answers of the channel, which is the publisher's part of the app.
struct ChannelListener : Owner {
    std::vector<std::string> heard;
    void hear(const std::string& name, const std::string& level) {
        heard.push_back(name + " " + parseJson(level)->s("code"));
    }
};

// The channel's answers to a login can be set for tests: their codes, a delay, or no answer at all.
TEST(Channel, AnswersLateRefusesOrStaysSilent) {
    ChannelListener game;
    ChannelSdk::listen(game.then(&ChannelListener::hear));
    const Value usual = ChannelSdk::answers;
    auto login = [&](int milliseconds) {
        game.heard.clear();
        ChannelSdk::call("ANEUtils", R"({"action": "pay_function_login", "params": {"login_type": null}})");
        EXPECT_TRUE(game.heard.empty()) << "not before the next frame";
        CacheTimer::stamp(CacheTimer::time + milliseconds);
        ChannelSdk::poll();
        return game.heard;
    };
    EXPECT_EQ(login(0), (std::vector<std::string>{"PayLogin 1", "PAY_Client 1", "PAY_RenZheng 1"}));
    ChannelSdk::answers.set("PayLogin", Value::object({{"code", "0"}}));
    EXPECT_EQ(login(0), std::vector<std::string>{"PayLogin 0"});
    ChannelSdk::delay = 500;
    EXPECT_TRUE(login(499).empty());
    EXPECT_EQ(login(1), std::vector<std::string>{"PayLogin 0"});
    ChannelSdk::answers = Value::object();
    EXPECT_EQ(login(500), std::vector<std::string>{"PayLogin 0"})
        << "the answer of the login before, which was still waiting";
    EXPECT_TRUE(login(10000).empty());
    ChannelSdk::answers = usual;
    ChannelSdk::delay = 0;
}

}  // namespace
