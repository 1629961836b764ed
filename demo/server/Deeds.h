#pragma once
#include "base/Rows.h"
#include "Role.h"

namespace demo {

// What characters do and tasks count. Whoever lets it happen tells of it: did(role, Deed::Killed, 500910001).
enum class Deed : uint8_t {
    Killed,     // a monster, by its row
    Gathered,   // a thing of the scene, by its row
    Used,       // an item of the catalogue
    Learned,    // a skill, by its row
    Reached,    // a level
    Entered,    // a scene
    Asked,      // for something, by the command
    Picked,     // an item of the catalogue, from the ground
    Charged,    // ingots, with money
    Spent,      // ingots
    Escorted,   // a cart, through a scene
    Dug,        // for treasures
    Returned,   // into the game: his client has loaded its first scene, and knows nothing yet
    Travelled,  // from one scene into another
    Deleted,    // himself: whoever lists him forgets him
    Lost,       // his line, or he has left the game
    LeftGuild,  // by himself or not
    Helped,     // to kill a monster, by its row: somebody of his team has struck last
};

// Where all of a team have done it, whoever has struck last.
inline Deed shared(Deed deed) { return deed == Deed::Helped ? Deed::Killed : deed; }

// The names that tables have for deeds.
inline bool isCalled(Deed deed, std::string_view name) {
    constexpr std::pair<std::string_view, Deed> names[] = {
        {"kill", Deed::Killed}, {"gather", Deed::Gathered}, {"use", Deed::Used}, {"enter", Deed::Travelled}};
    for (const auto& [known, named] : names)
        if (shared(deed) == named && name == known) return true;
    return false;
}

// Rows of tables say in "deed" what they count, by its number, and in "what" of which thing; 0 is any. False when this
// isn't it.
inline bool counts(const Value& row, Deed deed, int32_t what, int32_t times, int64_t& counted) {
    if (row.i("deed") != static_cast<int32_t>(shared(deed)) || (row.i("what") && row.i("what") != what)) return false;
    counted = deed == Deed::Reached ? std::max<int64_t>(counted, what) : counted + times;
    return true;
}

// Who counts enters himself at the end of his file.
struct OnDeed : ManyRows<OnDeed, void (*)(Role& role, Deed deed, int32_t what, int32_t count)> {
    using ManyRows::ManyRows;
};

void did(Role& role, Deed deed, int32_t what, int32_t count = 1);

// What adds to the experience that monsters bring, in percent.
struct OnExpRate : ManyRows<OnExpRate, int32_t (*)(Role& role)> {
    using ManyRows::ManyRows;
    static int64_t raise(Role& role, int64_t exp) {
        int32_t percent = 100;
        for (auto rate : all()) percent += rate(role);
        return exp * percent / 100;
    }
};

// Experience, and the levels that it brings. `source` tells the client where it comes from; 0 is a monster.
void gainExp(Role& role, int64_t gain, int32_t source = 0);
int64_t neededBeyond(int32_t level);  // all that the next one takes; 0 beyond the last one
int64_t neededExp(const Role& role);  // until the next level
// As tables write what they ask for: those of rebirths begin at 1000.
bool hasReached(const Role& role, int32_t level);
// A page of a feature, by the name that the client knows it by.
bool isOpen(Role& role, std::string_view feature, int page = 0);
// Gives up levels, and nothing of the experience that he has besides.
void sink(Role& role, int32_t levels);

}  // namespace demo
