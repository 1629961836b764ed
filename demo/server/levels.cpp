// Experience and levels of characters.
#include "Bag.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "OnOrder.h"
#include "Rebirths.h"
#include "Scene.h"
#include "world/replication/messages.h"

namespace demo {

namespace levels {

constexpr int32_t expGained = 5, levelChanged = 20;  // what the message valuesChanged reports

// Tells the player and the players near him his new level. With each new level he gets his full life and mana.
void changedLevel(Role& role) {
    PlayerRecord& record = role.record;
    did(role, Deed::Reached, record.lvl);
    record.hp = record.maxhp;
    record.mp = record.maxmp;
    record.NeiGong = record.maxNeiGongMP;
    role.get<Player>().tell(valuesChanged, record.id, levelChanged, record.lvl, record.exp, record.hp, record.mp,
                            record.NeiGong);
}

}  // namespace levels

// Adds experience. If it is enough, the character rises by one or several levels.
void gainExp(Role& role, int64_t gain, int32_t source) {
    PlayerRecord& record = role.record;
    int32_t oldLevel = record.lvl;
    record.exp += gain;
    int64_t expForNextLevel = neededBeyond(record.lvl);  // 0 at the highest level
    while (expForNextLevel > 0 && record.exp >= expForNextLevel) {
        record.exp -= expForNextLevel;
        ++record.lvl;
        expForNextLevel = neededBeyond(record.lvl);
    }
    if (record.lvl != oldLevel) levels::changedLevel(role);
    if (gain) role.send(valuesChanged, record.id, levels::expGained, gain, record.exp, source);
}

int64_t neededBeyond(int32_t level) { return static_cast<int64_t>(table("title")["level"][level].d("exp")); }
int64_t neededExp(const Role& role) { return neededBeyond(role.record.lvl) - role.record.exp; }

// Numbers above 1000 stand for rebirths: 1002 is the second one.
bool hasReached(const Role& role, int32_t level) {
    constexpr int32_t rebirths = 1000;
    return level > rebirths ? role.get<Rebirths>().level >= level % rebirths : role.record.lvl >= level;
}

// A feature that isn't in the table is always open.
bool isOpen(Role& role, std::string_view feature, int page) {
    for (const Value::Field& field : table("newdialog").fields())
        if (field.value.s("exe") == feature) return hasReached(role, field.value["table_lvl"][page].i());
    return true;
}

void sink(Role& role, int32_t levels) {
    role.record.lvl = std::max(1, role.record.lvl - levels);
    levels::changedLevel(role);
}

namespace levels {

const OnGain experience(5, [](Role& role, int64_t gain) { gainExp(role, gain); });

// Testers type "level 50" to reach this level.
const OnOrder level("level", [](Role& role, const OnOrder::Numbers& numbers) {
    int32_t wantedLevel = numbers[0];
    int64_t needed = -role.record.exp;
    for (int32_t level = role.record.lvl; level < wantedLevel; ++level) needed += neededBeyond(level);
    if (needed > 0) gainExp(role, needed);
});

}  // namespace levels

}  // namespace demo
