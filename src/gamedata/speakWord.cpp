#include "gamedata/speakWord.h"

#include "base/text.h"
#include "gamedata/Definitions.h"

#include <map>

std::string getSpeakWord(std::string_view thing, bool fights) {
    static std::map<std::pair<std::string, bool>, size_t> said;
    std::string all = table("robot")[thing].s(fights ? "awords" : "words");
    if (all.empty()) return {};
    auto lines = split(all, '|');
    return std::string(lines[said[{std::string(thing), fights}]++ % lines.size()]);
}
