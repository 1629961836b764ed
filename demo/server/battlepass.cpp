#include "Pass.h"

#include "Bag.h"
#include "base/lists.h"
#include "features/goals/liveness/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Period.h"
#include "OnCommand.h"
#include "Server.h"

namespace demo {

namespace battlepass {

constexpr int32_t notYet = -2809, bagFull = -1406, ingots = 1, passExpChanged = 36;

const Value& levels(const Role& role) { return Period::rows(table("fighting_exp"), role.server.day()); }

struct Pass {
    static constexpr const char* saved = "battlepass";
    int32_t season = -1;
    int64_t exp = 0;
    std::vector<int32_t> taken, takenSecond;
    int32_t bought = 0;
};

Pass& passOf(Role& role) {
    auto& pass = role.get<Pass>();
    int32_t season = (role.server.day() - 1) / Period::length(levels(role));
    if (pass.season != season) pass = {.season = season};
    return pass;
}

// Whoever has a privilege gets the second awards too.
bool isUnlocked(const Role& role) { return role.record.tequanLvl > 0; }

void tellExp(Role& role) {
    role.send(800309, role.record.id, passExpChanged, int32_t{0}, int32_t{0}, int32_t{isUnlocked(role)},
              passOf(role).exp);
}

const OnCommand state(101136, [](Role& role) {
    const Pass& pass = passOf(role);
    return PassState{pass.exp, isUnlocked(role), pass.taken, pass.takenSecond, pass.bought};
});

int32_t slotsOf(const Value& items) {
    constexpr int32_t firstItem = 100;  // below are money and points
    return static_cast<int32_t>(
        std::ranges::count_if(items.items(), [](const Value& item) { return item.i() >= firstItem; }));
}

// False when there is nothing to take.
bool take(Role& role, int32_t level) {
    Pass& pass = passOf(role);
    const Value& row = levels(role)[level];
    if (level < 0 || level >= Period::reached(levels(role), pass.exp)) return false;
    bool isFirst = !has(pass.taken, level), isSecond = isUnlocked(role) && !has(pass.takenSecond, level);
    if (!isFirst && !isSecond) return false;
    auto& bag = role.get<Bag>();
    int32_t slots = isFirst * slotsOf(row["brave_award_item"]) + isSecond * slotsOf(row["legend_award_item"]);
    if (slots && !bag.hasRoom(slots)) throw Refused{bagFull};
    if (isFirst) bag.claim(pass.taken, level, row["brave_award_item"], row["brave_award_item_num"]);
    if (isSecond) bag.claim(pass.takenSecond, level, row["legend_award_item"], row["legend_award_item_num"]);
    return true;
}

const OnCommand claim(101137, [](Role& role, const PassClaim& claim) {
    bool isDone = false;
    if (claim.type == PassClaim::Row) isDone = take(role, claim.level);
    if (claim.type == PassClaim::All) try {
            for (int32_t i = 0; i < static_cast<int32_t>(levels(role).size()); ++i) isDone |= take(role, i);
        } catch (const Refused&) {
            if (!isDone) throw;  // else he has as much as there was room for
        }
    if (!isDone) throw Refused{notYet};
});

void listDue(const Role& role, DueList& due) {
    constexpr int32_t second = 1000;
    const auto& pass = role.get<Pass>();
    for (int32_t level = 0; level < Period::reached(levels(role), pass.exp); ++level) {
        const Value& row = levels(role)[level];
        if (!has(pass.taken, level)) due.add(level, pass.season, row["brave_award_item"], row["brave_award_item_num"]);
        if (isUnlocked(role) && !has(pass.takenSecond, level))
            due.add(level + second, pass.season, row["legend_award_item"], row["legend_award_item_num"]);
    }
}
const OnDue awards("战令", {.list = listDue, .begin = [](Role& role) { passOf(role); }});

const OnCommand buy(101140, [](Role& role) {
    Pass& pass = passOf(role);
    const Value& rows = levels(role);
    int32_t level = Period::reached(rows, pass.exp), most = static_cast<int32_t>(rows.size());
    if (level >= most) throw Refused{notYet};
    const Value& row = rows[level];
    role.get<Bag>().spend(ingots, Period::price(row["buygold"], pass.bought));
    ++pass.bought;
    auto begins = [&](int32_t level) { return level ? rows[level - 1].i("exp") : 0; };
    pass.exp += begins(std::min(level + row.i("buylvl"), most)) - begins(level);
    tellExp(role);
});

}  // namespace battlepass

void gainPassExp(Role& role, int32_t gain) {
    battlepass::passOf(role).exp += gain;
    battlepass::tellExp(role);
}

}  // namespace demo
