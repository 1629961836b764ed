#pragma once
#include "base/files.h"
#include "platform/Folders.h"

#include <gtest/gtest.h>
#include <stdlib.h>

// Creates an empty folder for temporary files and returns its path. The name is different each time.
inline std::string newFolder(const std::string& name) {
    std::string path = testing::TempDir() + name + "XXXXXX";
    if (!mkdtemp(path.data())) throw std::runtime_error("can't make " + path);
    return path;
}

// Gives the game a folder for its package and one for its storage. The package contains only the file that describes
// the application, and the storage folder is empty. Both folders are deleted after the test.
struct GameFolders {
    const std::string root = newFolder("game");
    GameFolders() {
        writeFile(root + "/package/application.json", R"({"id": "demo", "name": "Demo", "version": "1.2.3"})");
        Folders::find(root + "/package", root + "/storage");
    }
    ~GameFolders() { removeTree(root); }
};
struct OwnFolders : testing::Test, GameFolders {};
