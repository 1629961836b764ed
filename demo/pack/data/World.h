#pragma once
#include "base/value.h"

#include <map>
#include <string>

// All data of the demo world, merged from the files in demo/data: the rows of tables from *.json5, the texts from
// *.txt, and the words that are banned in the chat from words.txt.
struct World {
    // Throws an error that lists all mistakes in the files. It also lists where the code in src asks for a table or a
    // text that doesn't exist.
    explicit World(const std::string& project);

    Value tables;
    Value fields;                              // which fields of the tables the code reads, as Shape::toValue()
    std::map<std::string, std::string> texts;  // by their ids
    std::string words;                         // banned words
    int64_t time = 0;                          // when a file was last changed, in milliseconds since 1970
    // Fields that the code reads, but that are absent in all rows, or the same in all rows. So the demo world never
    // shows what they change.
    std::vector<std::string> unplayed;
};
