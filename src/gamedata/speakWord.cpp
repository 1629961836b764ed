/*
 * Goes through the sentences of a table row in turn, split at '|', with counts that last until the
 * program ends.
 */
#include "gamedata/speakWord.h"

#include "base/text.h"
#include "gamedata/Definitions.h"

#include <map>

std::string getSpeakWord(std::string_view thing, bool fights) {
    static std::map<std::pair<std::string, bool>, size_t> saidSentences;  // how many each one has said
    std::string sentences = table("robot")[thing].s(fights ? "awords" : "words");
    if (sentences.empty()) return {};
    auto list = split(sentences, '|');
    // All speakers with the same id share this count. With three sentences, counts 0 to 3 give the
    // first, second, third and first.
    size_t& said = saidSentences[{std::string(thing), fights}];
    std::string next(list[said % list.size()]);
    ++said;
    return next;
}
