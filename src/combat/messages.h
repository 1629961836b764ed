#pragma once
#include "base/bytes.h"
#include "gamedata/ItemCount.h"
#include "gamedata/OwnSlot.h"
#include "net/Message.h"
#include "world/replication/messages.h"

// Messages about fighting, states, gathering and the player's skills.

// The level of one skill that the player knows.
struct SkillLevel {
    int32_t id = 0, lvl = 0, exp = 0;
    int32_t cool = 0;  // milliseconds until the skill can be used again
};

// A slot of the skill bar (`index`) and the skill in it (`id`). Slots 1 to 12 hold skills, four for each of the three
// classes.
struct Hotkey {
    int32_t index = 0, id = 0;
};
inline constexpr Command<std::vector<Hotkey>()> listHotkeys{100011};
inline constexpr Command<void(Hotkey)> saveHotkey{100012};

// A blow: the skill, the cells of the attacker and of the target, and everybody whom the blow hits.
struct AttackGo {
    int32_t skillId = 0;
    int8_t skillLvl = 0;
    Place targetPoint, selfPostion;
    int8_t dir = 0;
    ShortList<int64_t> targets;
};
inline constexpr Command<void(AttackGo)> beginBlow{100103};
inline constexpr Command<int64_t(AttackGo)> landBlow{100104};

// A state of the player's own role, such as a buff. The state has ended when `value` is 0.
struct OwnState {
    int32_t id = 0, value = 0, value1 = 0, value2 = 0;
    int32_t left = 0;  // seconds until the state ends
};
inline constexpr Push<void(OwnState)> ownStateChanged{800305};

// The complete list of states that a player, pet or monster is in. States that are missing in the list have ended.
struct StatesOf {
    int64_t id = 0;
    std::vector<OwnState> states;
};
inline constexpr Push<void(StatesOf)> itemStatesChanged{800306};
inline constexpr Push<void(StatesOf)> fightStatesChanged{800308};

// The place and the values of the player's role after its revival.
struct Revived {
    ScenePlace place;
    int64_t hp = 0;
    int32_t mp = 0, NeiGong = 0;
};

struct UseItem {
    OwnSlot seq;
    int32_t count = 0, fromTemporary = 0, index = 0;
};
inline constexpr Command<ItemCount(UseItem)> useItem{100304};

struct NpcPurchase {
    int32_t npcid = 0, cid = 0, count = 0, toTemporary = 0;
};
inline constexpr Command<void(NpcPurchase)> buyFromNpc{100307};

// The player's progress in one of the conditions for breaking through to a skill's secret book.
struct BreakDone {
    int32_t condition = 0;
    int64_t progress = 0;  // -1 when the condition is fulfilled
};
// The player's progress in all conditions for the secret book of one skill.
struct BreakGroup {
    int32_t skill = 0;
    std::vector<BreakDone> done;
};

inline constexpr Command<int32_t(int32_t id)> useBuff{100113};
inline constexpr Command<Undeclared(DigRequest)> digOut{101815};
inline constexpr Command<void(GatherRequest)> beginGathering{102313};
inline constexpr Command<void(int64_t id)> finishGathering{102314};
inline constexpr Push<void(int32_t skill, int32_t exp)> skillRose{800311};
inline constexpr Push<void(int32_t skill, int32_t condition, int32_t progress)> skillConditionMet{800910};
inline constexpr Push<void(int32_t left)> freeRevivalsChanged{801306};
