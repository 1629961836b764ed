#include "Pass.h"
#include "screens/texts.h"
#include "world/replication/messages.h"

#include "Bag.h"
#include "base/lists.h"
#include "features/goals/liveness/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Period.h"
#include "OnCommand.h"
#include "Server.h"

namespace demo {

namespace battlepass {

constexpr int32_t notYet = -2809, ingots = 1, passExpChanged = 36;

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
    role.send(valuesChanged, role.record.id, passExpChanged, int32_t{0}, int32_t{0}, int32_t{isUnlocked(role)},
              passOf(role).exp);
}

const OnCommand state(askBattlePass, [](Role& role) {
    const Pass& pass = passOf(role);
    return PassState{pass.exp, isUnlocked(role), pass.taken, pass.takenSecond, pass.bought};
});

// Each award by itself, as far as there is room.
const OnCommand claim(claimFromPass, [](Role& role, const PassClaim& claim) {
    Pass& pass = passOf(role);
    bool isDone = false, isFull = false;
    auto take = [&](std::vector<int32_t>& taken, int32_t level, const Value& items, const Value& counts) {
        if (has(taken, level)) return;
        bool fits = role.get<Bag>().hasRoomFor(items, counts);
        if (fits) role.get<Bag>().claim(taken, level, items, counts);
        (fits ? isDone : isFull) = true;
    };
    for (int32_t level = 0; level < Period::reached(levels(role), pass.exp); ++level) {
        const Value& row = levels(role)[level];
        if (claim.type != PassClaim::All && (claim.type != PassClaim::Row || claim.level != level)) continue;
        take(pass.taken, level, row["brave_award_item"], row["brave_award_item_num"]);
        if (isUnlocked(role)) take(pass.takenSecond, level, row["legend_award_item"], row["legend_award_item_num"]);
    }
    if (!isDone) throw Refused{isFull ? Texts::bagFull : notYet};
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

const OnCommand buy(buyBattlePass, [](Role& role) {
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
