#include "attack/commands.h"
#include "base/files.h"
#include "clone.h"
#include "fuzz/Target.h"
#include "gamedata/Definitions.h"

#include <gtest/gtest.h>

// Runs inputs again that the search tools have found: tools/fuzz looks for input that breaks the game or its server,
// and keeps it in a file below tests/fuzz.

// Sends the commands of each kept file to a server. Prints each fault, and returns how many files have caused one.
static int countFaults() {
    Definitions::onResCompleteHandlerOBJ(readFile(inBuild("package/assets/config/res.dat")).value_or(""));
    std::string folder = inSources("tests/fuzz/commands/");
    int faults = 0;
    for (const std::string& file : listFolder(folder))
        if (std::string fault = attack(*readFile(folder + file)); !fault.empty()) {
            ++faults;
            std::fprintf(stderr, "%s: %s\n", file.c_str(), fault.c_str());
        }
    return faults;
}

// This test loads the tables of the demo world, which would stay loaded in all later tests. So it runs in a process of
// its own, with EXPECT_EXIT.
TEST(PackageAttack, TheServerSurvivesKeptCommands) {
    EXPECT_EXIT(std::_Exit(countFaults()), testing::ExitedWithCode(0), "");
}

// Each target is a function that reads bytes from outside the game, such as a file or a message. It returns the fault
// that the bytes have caused, or an empty text.
TEST(Fuzz, KeptCasesHold) {
    for (const auto& [name, run] : Target::all()) {
        std::string folder = inSources("tests/fuzz/") + name;
        std::vector<std::string> files = listFolder(folder);
        EXPECT_FALSE(files.empty()) << folder;
        for (const std::string& file : files)
            EXPECT_EQ(run(*readFile(folder + "/" + file)), "") << folder << "/" << file;
    }
}
