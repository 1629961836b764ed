/*
 * Keeps one list of replacements and one conversion switch for the whole program, which hexie()
 * reads on each call. Setting a list discards the former one. clear() resets both.
 */
#include "velm/HeXie.h"

#include "base/Pattern.h"
#include "velm/TS.h"

namespace {

struct Pair {
    Pattern pattern;
    std::string source, replacement;
};
std::vector<Pair> pairs;
bool traditional = false;

}  // namespace

void HeXie::hexieArr(const std::vector<std::string_view>& list) {
    pairs.clear();
    // A last entry without a partner is ignored: five entries give two pairs.
    for (size_t i = 0; i + 1 < list.size(); i += 2)
        pairs.push_back({Pattern(list[i]), std::string(list[i]), std::string(list[i + 1])});
}

std::vector<std::string> HeXie::hexieArr() {
    std::vector<std::string> list;
    for (const Pair& pair : pairs) list.insert(list.end(), {pair.source, pair.replacement});
    return list;
}

bool HeXie::ts() { return traditional; }
void HeXie::ts(bool on) { traditional = on; }

bool HeXie::active() { return traditional || !pairs.empty(); }

// Changes only the text between markup tags: the tags contain colours and the targets of links.
std::string HeXie::hexie(std::string_view text) {
    // A tag matches first and is skipped whole, so in "<b>hi</b>" only "hi" is changed.
    static const Pattern betweenTags("</?[a-z]+( [^<>]*)?/?>(*SKIP)(*F)|[^<]+");
    return betweenTags.replace(text, [](std::string_view part) {
        std::string changed(part);
        // Each pair sees the result of those before it: with a→b and b→c, "a" becomes "c".
        for (const Pair& pair : pairs)
            changed = pair.pattern.replace(changed, [&](std::string_view) { return pair.replacement; });
        // Converted last, so the patterns are matched against the unconverted text.
        return traditional ? TS::st(changed) : changed;
    });
}

void HeXie::clear() {
    pairs.clear();
    traditional = false;
}
