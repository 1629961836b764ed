#include "folders.h"
#include "log.h"
#include "platform/Application.h"
#include "platform/KeyValueStore.h"

#include <cstdlib>
#include <filesystem>

namespace {

std::string messageOf(const std::function<void()>& f) {
    try {
        f();
    } catch (const std::exception& error) { return error.what(); }
    return "";
}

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

TEST_F(OwnFolders, KeepSettingsByName) {
    EXPECT_TRUE(KeyValueStore::get("__domain").isNull());
    EXPECT_TRUE(KeyValueStore::set("__domain", Value::object({{"value", "s1"}, {"level", 2.5}})));
    EXPECT_EQ(KeyValueStore::get("__domain").s("value"), "s1");
    EXPECT_EQ(KeyValueStore::get("__domain").d("level"), 2.5);
    writeFile(root + "/storage/settings/__domain.json", "{");
    expectLog("settings start anew");
    EXPECT_TRUE(KeyValueStore::get("__domain").isNull());
}

}  // namespace
