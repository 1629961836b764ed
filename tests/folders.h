#pragma once
#include "base/files.h"
#include "platform/Folders.h"

#include <gtest/gtest.h>
#include <unistd.h>

// A package and a storage folder of the test's own, gone when it ends.
struct GameFolders {
    const std::string root = testing::TempDir() + "game" + std::to_string(getpid());
    GameFolders() {
        writeFile(root + "/package/application.json", R"({"id": "demo", "name": "Demo", "version": "1.2.3"})");
        Folders::find(root + "/package", root + "/storage");
    }
    ~GameFolders() { removeTree(root); }
};
struct OwnFolders : testing::Test, GameFolders {};
