#pragma once
#include "config/Obscure.h"

// Where the game's files are: those that came with it, and those that it downloaded, which go before them. Each takes
// a path like "assets/config/config.txt" and gives the whole one; "" when there is none, or when the path is unsafe.
struct AIRUtils {
    static std::string appDirResolvePath(const std::string& path);
    // Where the file lies or will lie; without a path the folder of all downloads.
    static std::string appStoResolvePath(const std::string& path = {});
    // The copy that counts.
    static std::string appStoOrDirResolvePath(const std::string& path);

    // A whole file, "" when there is none.
    static std::string readString(const std::string& file);

    // Finds out whether the files of the package are stirred.
    static void initOpath();
    static inline std::optional<ObscurePath> opath;

    static inline bool isTest = false;  // no local file is used: everything comes from the test server
    static inline std::string domain;   // of the chosen servers, which have downloads of their own
    static inline std::string swf;      // variant of the program, which has them as well
};
