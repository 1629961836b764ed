#include "attack/commands.h"
#include "base/files.h"
#include "clone.h"
#include "fuzz/Target.h"
#include "gamedata/Definitions.h"

#include <gtest/gtest.h>

static int failures() {
    Definitions::onResCompleteHandlerOBJ(readFile(inBuild("package/assets/config/res.dat")).value_or(""));
    std::string folder = inSources("tests/fuzz/commands/");
    int failures = 0;
    for (const std::string& file : listFolder(folder))
        if (std::string wrong = attack(*readFile(folder + file)); !wrong.empty()) {
            ++failures;
            std::fprintf(stderr, "%s: %s\n", file.c_str(), wrong.c_str());
        }
    return failures;
}

// In a process of its own, as the demo world's tables would stay for the other tests.
TEST(PackageAttack, TheServerSurvivesKeptCommands) {
    EXPECT_EXIT(std::_Exit(failures()), testing::ExitedWithCode(0), "");
}

TEST(Fuzz, KeptCasesHold) {
    for (const auto& [name, run] : Target::all()) {
        std::string folder = inSources("tests/fuzz/") + name;
        std::vector<std::string> files = listFolder(folder);
        EXPECT_FALSE(files.empty()) << folder;
        for (const std::string& file : files)
            EXPECT_EQ(run(*readFile(folder + "/" + file)), "") << folder << "/" << file;
    }
}
