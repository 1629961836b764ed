#pragma once
#include "base/Rows.h"
#include "Excursion.h"
#include "features/dungeons/messages.h"
#include "gamedata/DupVo.h"
#include "Server.h"

namespace demo {

struct DungeonRuns {
    int32_t runs = 0, bought = 0;
};
// What a character has done in dungeons today, and the one that he is in.
struct Dungeons : DayRuns<DungeonRuns> {
    static constexpr const char* saved = "dungeons";
    using DayRuns::DayRuns;
    template <class S> void body(S& s) { s(day, today, cleared, yesterday, wasThere, reward); }

    void count(int32_t id);  // the run that he is in
    // Entries that he has bought and not used: they are used up behind those of the day.
    DungeonRuns left(int32_t id, const DungeonRuns& last) const override;

    std::map<int32_t, int32_t> cleared;
    int32_t current = 0, reward = 0;  // the one that he is in, and one that he was through
    bool hasLoot = false;             // its boss has fallen to him already, and the run doesn't count yet
};

// Dungeons that know by themselves when they are over: `begin` makes what is in them, and throws Refused for who may
// not come in.
struct DungeonRules {
    void (*begin)(Role& role, Scene& scene);
    Venue venue{};
    // One that others of his have begun, where he meets them.
    std::shared_ptr<Scene> (*join)(Role& role) = nullptr;
};
struct OnDungeon : Rows<OnDungeon, int32_t, DungeonRules> {
    OnDungeon(int32_t first, int32_t last, const DungeonRules& rules,
              std::source_location at = std::source_location::current()) {
        for (int32_t id = first; id <= last; id += 100) enter(id, rules, at);
    }
};

DungeonState defenceState(Role& role);  // of the seal of the demons

// What a run brings him today.
DupVo::Award awardOf(Role& role, int32_t id);

}  // namespace demo
