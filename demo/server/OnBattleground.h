#pragma once
#include "base/Rows.h"
#include "features/crossserver/battles/messages.h"
#include "Role.h"

namespace demo {

// Battlegrounds and dungeons for teams use the same commands, whose first value is the scene. Each of these features
// registers in its own file what the commands do in its scenes, and its functions send the answers. A command without a
// function is refused:
//   const OnBattleground duels(Map_1v1, {.state = [](Role& role, int32_t) { ... }, .match = signUp});
struct BattlegroundCommands {
    using Run = void (*)(Role& role, int32_t id);
    using RunWith = void (*)(Role& role, int32_t id, int32_t value);
    Run state = nullptr;  // answers askBattleground
    RunWith match =
        nullptr;          // answers joinBattleground: with the value 1 the player waits for a fight, with 0 he stops
    Run enter = nullptr;  // answers MobileKuaFuIntoBattleground
    Run leave = nullptr;  // answers leaveBattleground
    RunWith ranking = nullptr;  // answers askBattleRanking. The value chooses one of several rankings
    bool (*waits)(Role& role, int32_t id) = nullptr;  // whether the player is waiting for a fight
};
struct OnBattleground : Rows<OnBattleground, int32_t, BattlegroundCommands> {
    using Rows::Rows;
};

// Sorts the ranking by points and sends it to the player, with his own place.
void tellRanking(Role& role, BattleRanking ranking);
// Sends a ranking of all characters for which `pointsOf` isn't 0.
void tellRanking(Role& role, int32_t id, int64_t (*pointsOf)(Role& role));

}  // namespace demo
