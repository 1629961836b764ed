#include "Step.h"

#include <fcntl.h>
#include <sys/file.h>
#include <cstdio>
#include <filesystem>

// "demo-pack FOLDER" makes the package of the demo world in that folder. The client reads the folder as its installed
// files, and the local web server offers the same folder for downloads.
int main(int count, char** arguments) {
    if (count != 2) {
        std::fprintf(stderr, "usage: demo-pack FOLDER\n");
        return 2;
    }
    // When two of these programs run at the same time, for example for a test and for tools/hand, the second one waits
    // for the first, and then finds everything made.
    std::filesystem::create_directories(arguments[1]);
    flock(open(arguments[1], O_RDONLY), LOCK_EX);
    return Step::makeAll(arguments[1]) ? 0 : 1;
}
