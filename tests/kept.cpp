#include "base/files.h"
#include "fuzz/Target.h"

#include <gtest/gtest.h>

TEST(Fuzz, KeptCasesHold) {
    for (const auto& [name, run] : Target::all()) {
        std::string folder = SOURCE_DIR "/tests/fuzz/" + name;
        std::vector<std::string> files = listFolder(folder);
        EXPECT_FALSE(files.empty()) << folder;
        for (const std::string& file : files)
            EXPECT_EQ(run(*readFile(folder + "/" + file)), "") << folder << "/" << file;
    }
}
