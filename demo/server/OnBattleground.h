#pragma once
#include "base/Rows.h"
#include "features/crossserver/battles/messages.h"
#include "Role.h"

namespace demo {

// Battlegrounds and dungeons for teams are spoken of in the same commands, by their scenes. Each feature says in its
// own file what they do for its own, and sends the answers itself; what it leaves out is refused:
//   const OnBattleground duels(Map_1v1, {.state = [](Role& role, int32_t) { ... }, .match = signUp});
struct BattlegroundCommands {
    using Run = void (*)(Role& role, int32_t id);
    using RunWith = void (*)(Role& role, int32_t id, int32_t value);
    Run state = nullptr;                   // askBattleground
    RunWith match = nullptr;               // joinBattleground: 1 to wait for a fight, 0 not to
    Run enter = nullptr, leave = nullptr;  // MobileKuaFuIntoBattleground, leaveBattleground
    RunWith ranking = nullptr;             // askBattleRanking: which one, where there are several
    bool (*waits)(Role& role, int32_t id) = nullptr;
};
struct OnBattleground : Rows<OnBattleground, int32_t, BattlegroundCommands> {
    using Rows::Rows;
};

// Sorts the ranking by points and tells it, with the place of this role.
void tellRanking(Role& role, BattleRanking ranking);
// The same of all characters that have points.
void tellRanking(Role& role, int32_t id, int64_t (*pointsOf)(Role& role));

}  // namespace demo
