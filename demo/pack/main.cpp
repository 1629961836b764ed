#include "Step.h"

#include <fcntl.h>
#include <sys/file.h>
#include <cstdio>
#include <filesystem>

// demo-pack OUT: makes the package of the demo world. The folder serves as the client's package and as the root of a
// web server.
int main(int count, char** arguments) {
    if (count != 2) {
        std::fprintf(stderr, "usage: demo-pack FOLDER\n");
        return 2;
    }
    // Two at once, as of a test and of tools/hand, would leave it incomplete: the second waits, and finds all made.
    std::filesystem::create_directories(arguments[1]);
    flock(open(arguments[1], O_RDONLY), LOCK_EX);
    return Step::makeAll(arguments[1]) ? 0 : 1;
}
