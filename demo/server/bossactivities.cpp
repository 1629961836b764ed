// Rewards for bosses: for those that one kills, and for those that fall to all players of the server.
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Deeds.h"
#include "features/bosses/activities/messages.h"
#include "features/opsactivities/bosses/events.h"
#include "features/opsactivities/bosses/messages.h"
#include "features/opsactivities/window/messages.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"

namespace bossactivities {

using namespace demo;

constexpr int32_t notYet = -2222;

struct Hunter {
    static constexpr const char* saved = "hunter";
    int32_t kills = 0;
    std::vector<int32_t> taken, takenOfAll;
};
struct Hunt {
    static constexpr const char* saved = "hunt";
    int32_t kills = 0;
};

BossProgress progressOf(const Value& rows, int32_t kills, const std::vector<int32_t>& taken) {
    BossProgress progress;
    for (int32_t row : taken) progress.taken.push_back({row, 1});
    for (int32_t row = 0; row < static_cast<int32_t>(rows.size()); ++row) progress.kills.push_back({row, kills});
    return progress;
}

void take(Role& role, int32_t type, const Value& rows, int32_t kills, std::vector<int32_t>& taken, int32_t row) {
    if (runningOperationOf(role, type).isNull() || row < 0 || row >= static_cast<int32_t>(rows.size()) ||
        kills < rows[row].i("boss_num"))
        throw Refused{notYet};
    role.get<Bag>().claim(taken, row, rows[row]["award_item"], rows[row]["award_num"]);
}

const Value& rowsFor(const char* whom) { return table("back_boss")[whom][1]; }

BossProgress own(Role& role) {
    return progressOf(rowsFor("player"), role.get<Hunter>().kills, role.get<Hunter>().taken);
}
BossProgress all(Role& role) {
    return progressOf(rowsFor("server"), role.server.get<Hunt>().kills, role.get<Hunter>().takenOfAll);
}
const OnCommand ownInfo(Events::send_geren_boss, [](Role& role) { return own(role); });
const OnCommand allInfo(Events::send_quanfu_boss, [](Role& role) { return all(role); });
const OnCommand takeOwn(claimOwnBossReward, [](Role& role, int32_t row) {
    auto& hunter = role.get<Hunter>();
    take(role, ActivityVO::PlayerBoss, rowsFor("player"), hunter.kills, hunter.taken, row);
});
const OnCommand takeOfAll(claimSharedBossReward, [](Role& role, int32_t row) {
    take(role, ActivityVO::ServerBoss, rowsFor("server"), role.server.get<Hunt>().kills, role.get<Hunter>().takenOfAll,
         row);
});

void listDue(const Role& role, DueList& due, int32_t type, const char* whom, int32_t kills,
             const std::vector<int32_t>& taken) {
    const Value& rows = rowsFor(whom);
    if (runningOperationOf(role, type).isNull()) return;
    for (int32_t row = 0; row < static_cast<int32_t>(rows.size()); ++row)
        if (kills >= rows[row].i("boss_num") && !has(taken, row))
            due.add(type * 100 + row, 0, rows[row]["award_item"], rows[row]["award_num"]);
}
const OnDue earned("首领奖励", {[](const Role& role, DueList& due) {
                       const auto& hunter = role.get<Hunter>();
                       listDue(role, due, ActivityVO::PlayerBoss, "player", hunter.kills, hunter.taken);
                       listDue(role, due, ActivityVO::ServerBoss, "server", role.server.get<Hunt>().kills,
                               hunter.takenOfAll);
                   }});

// Certain bosses that somebody has killed: for each row of an activity how many, or a bit for each of its bosses.
struct Goals {
    static constexpr const char* saved = "bossgoals";
    int32_t& of(int32_t activity, int32_t row) { return kills[activity * 100 + row]; }
    std::map<int32_t, int32_t> kills;
};
template <int32_t activity> int32_t killsFor(const Role& role, int32_t place) {
    int32_t row = rowsOf(role, activity)[static_cast<size_t>(place)].kindex;
    return valueIn(role.get<Goals>().kills, activity * 100 + row);
}

const OnActivity groups(XinHuoDongGanS::QuanBossId,
                        {
                            .isDue =
                                [](const Role& role, int32_t place, const Value& row) {
                                    return killsFor<XinHuoDongGanS::QuanBossId>(role, place) + 1 ==
                                           1 << row["get_condition1"].size();
                                },
                            .count = killsFor<XinHuoDongGanS::QuanBossId>,
                        });
const OnActivity trials(XinHuoDongGanS::QuanBossXiYouId, {
                                                             .isDue =
                                                                 [](const Role& role, int32_t place, const Value& row) {
                                                                     return killsFor<XinHuoDongGanS::QuanBossXiYouId>(
                                                                                role, place) >=
                                                                            row.i("get_condition1_num");
                                                                 },
                                                             .count = killsFor<XinHuoDongGanS::QuanBossXiYouId>,
                                                         });

void countFor(Role& role, int32_t activity, int32_t monster) {
    for (const auto& [row, index] : rowsOf(role, activity)) {
        int32_t &kills = role.get<Goals>().of(activity, index), place = 0;
        for (const Value& boss : row["get_condition1"].items()) {
            if (boss.i() == monster) kills = activity == XinHuoDongGanS::QuanBossId ? kills | 1 << place : kills + 1;
            ++place;
        }
    }
    tellActivity(role, activity);
}

// Who was the first of the server to beat a boss has a letter with his reward.
struct FirstKills {
    static constexpr const char* saved = "firstkills";
    std::vector<FirstKill> all;
};
const OnActivity firstKills(XinHuoDongGanS::ssBossId, OnActivity::never);
const OnCommand firstKillers(listFirstKillers, [](Role& role) { return role.server.get<FirstKills>().all; });

void noteFirst(Role& role, int32_t monster) {
    auto& all = role.server.get<FirstKills>().all;
    if (!isActivityOn(role, XinHuoDongGanS::ssBossId) || std::ranges::count(all, monster, &FirstKill::mid)) return;
    for (const Value& row : table("other_activity")[XinHuoDongGanS::ssBossId].items()) {
        if (row.i("get_condition1") != monster) continue;
        all.push_back({monster, role.record.nickname});
        std::string name = table("robot")[monster].s("name");
        role.get<Mailbox>().reward("首领首杀", "你是全服第一个击败" + name + "的勇士！", row["award_items"],
                                   row["award_num"]);
    }
}

// What bosses leave during a hunt is exchanged for rewards, and that brings points for chests.
struct Trophies {
    static constexpr const char* saved = "trophies";
    XinBosslieVo hunt{.tier = 1};
    int32_t day = 0;
};
XinBosslieVo& huntOf(Role& role) {
    auto& own = role.get<Trophies>();
    if (role.server.updateDay(own.day)) own.hunt.exchanged.clear();
    return own.hunt;
}
const OnActivity trophyHunt(XinHuoDongGanS::BossShouLieId, OnActivity::never);
const OnCommand huntInfo(askBossHunt, [](Role& role) { return huntOf(role); });

int32_t& entryOf(std::vector<BossRow>& rows, int32_t index) {
    auto known = std::ranges::find(rows, index, &BossRow::index);
    return known == rows.end() ? rows.emplace_back(BossRow{index, 0}).value : known->value;
}
int placeOf(const Value& list, int32_t wanted) {
    for (int i = 0; i < static_cast<int>(list.size()); ++i)
        if (list[i].i() == wanted) return i;
    throw Refused{notYet};
}

const OnCommand handIn(handInForHunt, [](Role& role, int32_t item) {
    auto& hunt = huntOf(role);
    const Value& tier = table("exchange_award")[hunt.tier];
    int row = placeOf(tier["item_id"], item);
    int32_t &had = entryOf(hunt.exchanged, item), needed = tier["sub_num"][row].i();
    auto& bag = role.get<Bag>();
    if (!isActivityOn(role, XinHuoDongGanS::BossShouLieId) || had >= tier["day_count"][row].i()) throw Refused{notYet};
    bag.checkRoom(std::vector<Value>{item}, std::vector<Value>{tier["item_num"][row]});
    bag.spend(tier["sub_item"][row].i(), needed);
    bag.give(item, tier["item_num"][row].i(), Came::Reward);
    ++had;
    hunt.allnum += needed;
});
const OnCommand openChest(openHuntChest, [](Role& role, int32_t threshold) {
    auto& hunt = huntOf(role);
    const Value& tier = table("exchange_award")[hunt.tier];
    int chest = placeOf(tier["max_num"], threshold);
    if (!isActivityOn(role, XinHuoDongGanS::BossShouLieId) || hunt.allnum < threshold) throw Refused{notYet};
    role.get<Bag>().claim(entryOf(hunt.boxes, threshold), 1, std::vector{tier["award_item"][chest]},
                          std::vector<Value>{1});
});

const OnDue chests("首领狩猎", {[](const Role& role, DueList& due) {
                       const auto& hunt = role.get<Trophies>().hunt;
                       const Value& tier = table("exchange_award")[hunt.tier];
                       if (!isActivityOn(role, XinHuoDongGanS::BossShouLieId)) return;
                       for (int chest = 0; chest < static_cast<int>(tier["max_num"].size()); ++chest)
                           if (int32_t needs = tier["max_num"][chest].i();
                               hunt.allnum >= needs && !valueOf(hunt.boxes, needs))
                               due.add(needs, 0, {{tier["award_item"][chest].i(), 1}});
                   }});

// Whether the last ones have reached one of the goals.
bool isGoal(const char* whom, int32_t kills, int32_t count) {
    return any(rowsFor(whom).items(), [&](const Value& row) {
        int32_t goal = row.i("boss_num");
        return kills - count < goal && goal <= kills;
    });
}

// The last of all bosses has more for whoever beats him for the first time.
void rewardFinal(Role& role, int32_t monster) {
    std::string told = runningOperationOf(role, ActivityVO::FinalBoss).s("info");
    if (!told.ends_with("|" + std::to_string(monster)) || role.get<Goals>().of(ActivityVO::FinalBoss, 0)++) return;
    Award award = awardFor(role, table("backstage_award_info")[ActivityVO::FinalBoss][0]);
    role.get<Bag>().reward(award.items, award.counts);
}

const OnDeed hunted([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (shared(deed) != Deed::Killed || !table("robot")[monster].i("boss")) return;
    for (int32_t activity : {XinHuoDongGanS::QuanBossId, XinHuoDongGanS::QuanBossXiYouId})
        countFor(role, activity, monster);
});
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t count) {
    constexpr int32_t trophy = 210204113;
    const Value& row = table("robot")[monster];
    if (deed != Deed::Killed || !row.i("boss")) return;
    int32_t own = role.get<Hunter>().kills += count, all = role.server.get<Hunt>().kills += count;
    if (isGoal("player", own, count)) role.send(operationsChanged, int32_t{ActivityVO::PlayerBoss});
    if (isGoal("server", all, count))
        role.server.accounts.eachRole(
            [](Role& other) { other.send(operationsChanged, int32_t{ActivityVO::ServerBoss}); });
    noteFirst(role, monster);
    rewardFinal(role, monster);
    if (isActivityOn(role, XinHuoDongGanS::BossShouLieId)) role.get<Bag>().give(trophy, 1 + row.i("lvl") / 10);
});

}  // namespace bossactivities
