#pragma once
#include "base/Hook.h"
#include "screens/panels/Here.h"
#include "script/session.h"

#include <cstdint>
#include <optional>

class Thing;
struct UsData;

// True if the player can attack the target with a skill. For skill 0 his basic attack counts. The server decides in the
// end. With `safety` the answer is also false while one of the two stands in a safe zone.
bool canAttack(const Thing* target, int32_t skill = 0, bool safety = false);
// The fight mode (PK mode) that the scene imposes on all players; empty where they choose it themselves.
std::optional<int32_t> imposedMode();
// True for the boss of a dungeon until the team has woken it up. It can't be attacked before.
bool isAsleep(const Thing& boss);
// True if the other player is in the own player's team or guild.
bool isOfHisOwn(const UsData& other);
// The id of the text that says why the player can't attack the target.
int32_t whyNot(const Thing& target);
// True if the own player can fight this other player here. For a pet its owner counts.
bool getDPK(const Thing& other);

// Questions about guilds, which the feature of the guilds answers.
struct Sides {
    static inline Hook<bool(int64_t guild)> isLeague{"isLeague"};  // an ally of the player's guild
    static inline Hook<bool(int64_t guild)> isAttack{"isAttack"};  // at war with the player's guild
};

// True while the countdown before a battle or a duel is running.
inline Hook<bool()> isToBegin{"isToBegin"};

// The phases of battles and duels in the present scene. In some phases the players can't fight yet. All flags are reset
// when the player leaves the scene.
struct BattlePhases {
    static BattlePhases& here() { return *session<Here<BattlePhases>>(); }

    bool isMult = false;      // fighting is allowed in MAP_DUOBAO
    bool isWu = false;        // the same in MAP_ZHENGFENG
    bool isZhen = false;      // the same in the battles of the camps
    bool pkstate = false;     // the same in the duels of Map_1v1 and Map_Saiji
    bool fubenJihuo = false;  // the team has woken the boss of its dungeon
};
