#pragma once
#include "base/value.h"

#include <map>
#include <string>

// The tables, texts and banned words of the demo world, merged from the files of demo/data: rows in *.json5, texts in
// *.txt, and the words in words.txt.
struct World {
    // Throws with all mistakes: in the files, and where the code in src asks for a table or text that isn't there.
    explicit World(const std::string& project);

    Value tables;
    Value fields;  // what the code reads of them
    std::map<std::string, std::string> texts;  // as the client's file has them
    std::string words;
    int64_t time = 0;  // of the latest change
    // What the code reads, but no player of the demo world meets: no row has it, or all have the same.
    std::vector<std::string> unplayed;
};
