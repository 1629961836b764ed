#pragma once
#include "base/Rows.h"
#include "Role.h"

namespace demo {

// Actions of a player that tasks, achievements and activities count. The code that carries out an action reports it
// with did(role, Deed::Killed, 500910001). The comments below say what the parameter `what` of did() is.
enum class Deed : uint8_t {
    Killed,     // a monster: the id of its row
    Gathered,   // a plant or ore in a scene: the id of its row
    Used,       // an item: its id
    Learned,    // a skill: the id of its row
    Reached,    // a level
    Entered,    // a scene: the client has loaded it
    Asked,      // a command was carried out: its id
    Picked,     // an item from the ground: its id
    Charged,    // bought ingots with real money
    Spent,      // ingots
    Escorted,   // a cart, through a scene
    Dug,        // treasures
    Returned,   // the player is in the game: his client has loaded the first scene, and needs all data
    Travelled,  // the server has moved him to another scene, which his client still has to load
    Deleted,    // the character was deleted. Features remove it from their lists
    Lost,       // the player has lost his connection or left the game
    LeftGuild,  // of his own will, or he was expelled
    Helped,     // another member of his team has killed a monster: the id of its row
};

// For features that count a team's kills for all members: turns Helped into Killed.
inline Deed shared(Deed deed) { return deed == Deed::Helped ? Deed::Killed : deed; }

// Whether the deed is the one that tables call by this name.
inline bool isCalled(Deed deed, std::string_view name) {
    constexpr std::pair<std::string_view, Deed> names[] = {
        {"kill", Deed::Killed}, {"gather", Deed::Gathered}, {"use", Deed::Used}, {"enter", Deed::Travelled}};
    for (const auto& [known, named] : names)
        if (shared(deed) == named && name == known) return true;
    return false;
}

// Adds a deed to the number `counted` if the row of the table counts it, and returns whether it does. The column "deed"
// has the number of the Deed, and "what" the id of the monster, item and so on. 0 counts all of them. For Deed::Reached
// the highest level is stored instead of a sum.
inline bool counts(const Value& row, Deed deed, int32_t what, int32_t times, int64_t& counted) {
    bool isCountedDeed = row.i("deed") == static_cast<int32_t>(shared(deed));
    int32_t wanted = row.i("what");
    if (!isCountedDeed || (wanted && wanted != what)) return false;
    if (deed == Deed::Reached) counted = std::max<int64_t>(counted, what);
    else counted += times;
    return true;
}

// Called for each deed of a player. A feature that counts deeds registers a function.
struct OnDeed : ManyRows<OnDeed, void (*)(Role& role, Deed deed, int32_t what, int32_t count)> {
    using ManyRows::ManyRows;
};

// Reports a deed to all functions in OnDeed.
void did(Role& role, Deed deed, int32_t what, int32_t count = 1);

// Bonuses for the experience that monsters bring. The functions return a bonus in percent, and raise() adds all of them
// to `exp`.
struct OnExpRate : ManyRows<OnExpRate, int32_t (*)(Role& role)> {
    using ManyRows::ManyRows;
    static int64_t raise(Role& role, int64_t exp) {
        int32_t percent = 100;
        for (auto rate : all()) percent += rate(role);
        return exp * percent / 100;
    }
};

// Gives the player experience, which may raise his level. `source` tells the client where the experience comes from. 0
// is a monster.
void gainExp(Role& role, int64_t gain, int32_t source = 0);
int64_t neededBeyond(int32_t level);  // the experience from this level to the next one. 0 for the highest level
int64_t neededExp(const Role& role);  // what the player still needs for the next level
// Whether the player has reached a level as tables write it. Numbers above 1000 are rebirths: 1002 means two rebirths.
bool hasReached(const Role& role, int32_t level);
// Whether the player's level is high enough for a page of a feature. `feature` is the key under which the client opens
// its window.
bool isOpen(Role& role, std::string_view feature, int page = 0);
// Lowers the player's level. He keeps the experience that he has gained since the last level.
void sink(Role& role, int32_t levels);

}  // namespace demo
