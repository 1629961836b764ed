#pragma once
#include "base/Rows.h"
#include "Excursion.h"
#include "features/dungeons/messages.h"
#include "gamedata/DupVo.h"
#include "Server.h"

namespace demo {

struct DungeonRuns {
    int32_t runs = 0, bought = 0;  // visits of today, and additional visits that the player has bought
};
// A character's visits of dungeons today, and the dungeon in which he is.
struct Dungeons : DayRuns<DungeonRuns> {
    static constexpr const char* saved = "dungeons";
    using DayRuns::DayRuns;
    template <class S> void body(S& s) { s(day, today, cleared, yesterday, wasThere, reward); }

    void count(int32_t id);  // counts the present visit
    // At midnight the player keeps the bought visits that he hasn't used. The free visits of a day are used up first.
    DungeonRuns left(int32_t id, const DungeonRuns& last) const override;

    std::map<int32_t, int32_t> cleared;
    // The dungeon in which he is, and a finished one whose reward he hasn't claimed yet. 0 for none.
    int32_t current = 0, reward = 0;
    bool hasLoot = false;  // he has killed a boss but not all monsters, so the visit isn't counted yet
};

// The rules of a dungeon that decides itself when it is finished.
struct DungeonRules {
    // Fills the scene with monsters. Throws Refused{} if the player may not enter.
    void (*begin)(Role& role, Scene& scene);
    Venue venue{};
    // The running dungeon of the player's guild, which he joins. Null if he has to begin a new one.
    std::shared_ptr<Scene> (*join)(Role& role) = nullptr;
};
// Registers the rules for the dungeons with the ids `first`, `first` + 100 and so on, up to `last`.
struct OnDungeon : Rows<OnDungeon, int32_t, DungeonRules> {
    OnDungeon(int32_t first, int32_t last, const DungeonRules& rules,
              std::source_location at = std::source_location::current()) {
        for (int32_t id = first; id <= last; id += 100) enter(id, rules, at);
    }
};

// The state of the dungeon in which the player defends the seal of the demons (封魔).
DungeonState defenceState(Role& role);

// The reward for a visit of this dungeon today. It depends on the player's level and on the day of the server.
DupVo::Award awardOf(Role& role, int32_t id);

}  // namespace demo
