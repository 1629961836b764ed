#include "Bag.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "OnOrder.h"
#include "Rebirths.h"
#include "Scene.h"
#include "world/replication/messages.h"

namespace demo {

namespace levels {

constexpr int32_t gained = 5, levelUp = 20;  // what the push valuesChanged is about

// Whoever has another level is whole again.
void tellLevel(Role& role) {
    PlayerRecord& record = role.record;
    did(role, Deed::Reached, record.lvl);
    record.hp = record.maxhp;
    record.mp = record.maxmp;
    record.NeiGong = record.maxNeiGongMP;
    role.get<Player>().tell(valuesChanged, record.id, levelUp, record.lvl, record.exp, record.hp, record.mp,
                            record.NeiGong);
}

}  // namespace levels

void gainExp(Role& role, int64_t gain, int32_t source) {
    PlayerRecord& record = role.record;
    int32_t before = record.lvl;
    record.exp += gain;
    while (true) {
        int64_t needed = neededBeyond(record.lvl);
        if (needed <= 0 || record.exp < needed) break;
        record.exp -= needed;
        ++record.lvl;
    }
    if (record.lvl != before) levels::tellLevel(role);
    if (gain) role.send(valuesChanged, record.id, levels::gained, gain, record.exp, source);
}

int64_t neededBeyond(int32_t level) { return static_cast<int64_t>(table("title")["level"][level].d("exp")); }
int64_t neededExp(const Role& role) { return neededBeyond(role.record.lvl) - role.record.exp; }

bool hasReached(const Role& role, int32_t level) {
    constexpr int32_t rebirths = 1000;
    return level > rebirths ? role.get<Rebirths>().level >= level % rebirths : role.record.lvl >= level;
}

bool isOpen(Role& role, std::string_view feature, int page) {
    for (const Value::Field& field : table("newdialog").fields())
        if (field.value.s("exe") == feature) return hasReached(role, field.value["table_lvl"][page].i());
    return true;
}

void sink(Role& role, int32_t levels) {
    role.record.lvl = std::max(1, role.record.lvl - levels);
    levels::tellLevel(role);
}

namespace levels {

const OnGain experience(5, [](Role& role, int64_t gain) { gainExp(role, gain); });

const OnOrder level("level", [](Role& role, const OnOrder::Numbers& numbers) {
    int64_t needed = -role.record.exp;
    for (int32_t level = role.record.lvl; level < numbers[0]; ++level) needed += neededBeyond(level);
    if (needed > 0) gainExp(role, needed);
});

}  // namespace levels

}  // namespace demo
