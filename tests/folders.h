#pragma once
#include "base/files.h"
#include "platform/Folders.h"

#include <gtest/gtest.h>
#include <stdlib.h>

// A folder that nothing had before, whatever an earlier run left behind.
inline std::string newFolder(const std::string& name) {
    std::string path = testing::TempDir() + name + "XXXXXX";
    if (!mkdtemp(path.data())) throw std::runtime_error("can't make " + path);
    return path;
}

// A package and a storage folder of the test's own, gone when it ends.
struct GameFolders {
    const std::string root = newFolder("game");
    GameFolders() {
        writeFile(root + "/package/application.json", R"({"id": "demo", "name": "Demo", "version": "1.2.3"})");
        Folders::find(root + "/package", root + "/storage");
    }
    ~GameFolders() { removeTree(root); }
};
struct OwnFolders : testing::Test, GameFolders {};
