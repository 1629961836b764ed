#pragma once
#include "base/Hook.h"
#include "screens/panels/Here.h"
#include "script/session.h"

#include <cstdint>
#include <optional>

class Thing;
struct UsData;

// Whether the player may strike it with a skill, or with his plain blow. The server has the last word. `safety` asks as
// well whether one of them stands where nobody is struck.
bool canAttack(const Thing* target, int32_t skill = 0, bool safety = false);
// Some scenes leave nobody the choice whom he fights.
std::optional<int32_t> imposedMode();
// The boss of a dungeon, until the team wakes him. Whether he can be struck by then is the server's business.
bool isAsleep(const Thing& boss);
// Of his team or his guild.
bool isOfHisOwn(const UsData& other);
// The text that tells why he can't.
int32_t whyNot(const Thing& target);
// Whether players may fight each other here. A pet stands for its owner.
bool getDPK(const Thing& other);

// What other features know of friends and enemies; they enter themselves.
struct Sides {
    static inline Hook<bool(int64_t guild)> isLeague{"isLeague"};  // an ally of the own guild
    static inline Hook<bool(int64_t guild)> isAttack{"isAttack"};  // at war with it
};

// The clock of a battle or a duel that is about to begin still runs.
inline Hook<bool()> isToBegin{"isToBegin"};

// Battles have times in which nobody may fight yet.
struct BattlePhases {
    static BattlePhases& here() { return *session<Here<BattlePhases>>(); }

    bool isMult = false, isWu = false, isZhen = false;  // in MAP_DUOBAO, MAP_ZHENGFENG and battles of camps
    bool pkstate = false;                               // in Map_1v1 and Map_Saiji
    bool fubenJihuo = false;                            // a team has woken the boss of its dungeon
};
