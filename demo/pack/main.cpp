#include "Step.h"

#include <cstdio>

// demo-pack OUT: makes the package of the demo world. The folder serves as the client's package and as the root of a
// web server.
int main(int count, char** arguments) {
    if (count != 2) {
        std::fprintf(stderr, "usage: demo-pack FOLDER\n");
        return 2;
    }
    return Step::makeAll(arguments[1]) ? 0 : 1;
}
