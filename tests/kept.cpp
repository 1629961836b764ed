#include "attack/commands.h"
#include "base/files.h"
#include "fuzz/Target.h"
#include "gamedata/Definitions.h"

#include <gtest/gtest.h>

TEST(PackageAttack, TheServerSurvivesKeptCommands) {
    Definitions::onResCompleteHandlerOBJ(readFile(PACKAGE "/assets/config/res.dat").value_or(""));
    std::string folder = SOURCE_DIR "/tests/fuzz/commands/";
    for (const std::string& file : listFolder(folder)) EXPECT_EQ(attack(*readFile(folder + file)), "") << file;
}

TEST(Fuzz, KeptCasesHold) {
    for (const auto& [name, run] : Target::all()) {
        std::string folder = SOURCE_DIR "/tests/fuzz/" + name;
        std::vector<std::string> files = listFolder(folder);
        EXPECT_FALSE(files.empty()) << folder;
        for (const std::string& file : files)
            EXPECT_EQ(run(*readFile(folder + "/" + file)), "") << folder << "/" << file;
    }
}
