#pragma once
#include "base/value.h"

#include <map>
#include <string>

// The tables, texts and banned words of the demo world, merged from all files of demo/data.
struct World {
    // Throws with all mistakes: in the files, and where the code asks for a table or text that isn't there.
    World();

    Value tables;
    std::map<std::string, std::string> texts;  // as the client's file has them
    std::string words;
    int64_t time = 0;  // of the latest change
};
