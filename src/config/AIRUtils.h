#pragma once
#include "config/Obscure.h"

// Finds the game's files on the device. Some were installed with the game, in its package, and others were downloaded.
// If a file exists in both places, the downloaded one is used. The first three functions take a path like
// "assets/config/config.txt" and return the full path. It is "" when the given path is unsafe, such as "../settings".
struct AIRUtils {
    // Returns the path of a file that was installed with the game.
    static std::string appDirResolvePath(const std::string& path);
    // Returns the path of a downloaded file, or the path at which it would be if it isn't downloaded yet. Without
    // `path` the result is the folder of all downloads.
    static std::string appStoResolvePath(const std::string& path = {});
    // Returns the path of the file that the game uses: the downloaded one if it exists, or else the one that was
    // installed with the game. "" when both are missing.
    static std::string appStoOrDirResolvePath(const std::string& path);

    // The content of a file, unscrambled; "" when it doesn't exist.
    static std::string readString(const std::string& file);

    // Sets `opath` if the files of the package are scrambled and renamed (see Obscure.h).
    static void initOpath();
    static inline std::optional<ObscurePath> opath;

    static inline bool isTest = false;  // no file on the device is used, because all come from a test server
    static inline std::string domain;   // the group of servers that the player has chosen. Each has its own downloads
    static inline std::string swf;      // the variant of the game. Each has its own downloads
};
