// What duels bring: points and coins of honour, tasks, a shop, and letters at the end of a season, which is a week.
#include "Bag.h"
#include "base/maps.h"
#include "Duels.h"
#include "Excursion.h"
#include "features/crossserver/duels/events.h"
#include "features/dungeons/team/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "Mailbox.h"
#include "OnCommand.h"
#include "OnWeek.h"
#include "Wardrobe.h"
#include "world/replication/messages.h"

namespace demo {

namespace duelprizes {

enum Refusal { notDone = -3111, tooPoor = -3112, tooLow = -3113 };
constexpr int32_t honour = 31, coinsChanged = 25;

const Value& terms() { return table("kf_battle")[Map_1v1]; }

// By the grade, and for the best also by the place.
void reward(Role& role, int32_t place) {
    const Value &grade = terms()["award"][role.get<Duellist>().grade()], &last = terms()["last_award"];
    const std::string title = "荣耀1v1赛季奖励";
    role.get<Mailbox>().reward(title, "这是你的段位奖励。", grade["last_item"], grade["last_num"]);
    int row = MoreUtil::rankOf(last["rank"], place);
    if (row < 0) return;
    role.get<Mailbox>().reward(title, "你在本赛季名列第" + std::to_string(place) + "。", last["award_item"][row],
                               last["award_num"][row]);
    if (int32_t earned = terms()["showchenghao"][row].i()) entitle(role, earned);
}

const OnWeek closeSeason([](Server& server) {
    std::vector<Duellist*> all;
    server.accounts.eachRole([&](Role& role) { all.push_back(&role.get<Duellist>()); });
    std::ranges::stable_sort(all, std::greater(), &Duellist::points);
    int32_t place = 0;
    for (Duellist* one : all) {
        if (one->season.fights) reward(one->role, ++place);
        one->bestOfAll = one->bestEver();
        one->points = one->best = 0;
        one->season = {};
        one->taken.clear();
    }
});

// What a task counts.
int32_t progress(const Duellist& own, const Value& task, bool isDaily) {
    const Duellist::Count& count = isDaily ? own.today : own.season;
    std::string kind = task.s("kind");
    return kind == "win" ? count.wins : kind == "points" ? own.best : count.fights;
}
template <class F> void eachTask(F f) {
    for (int list : {1, 2})
        for (const Value& task : table("kf_config")["task"][list].items()) f(task, list == 1);
}

const OnCommand tasks(Events::S_1v1Task, [](Role& role) {
    auto& own = role.get<Duellist>();
    own.newDay();
    DuelTasks all{{}, own.bestEver()};
    eachTask([&](const Value& task, bool isDaily) {
        int32_t id = task.i("task_id");
        all.tasks.push_back({id, progress(own, task, isDaily), own.taken[id]});
    });
    return all;
});

const OnCommand claim(Events::S_lvlAward, [](Role& role, int32_t id) {
    auto& own = role.get<Duellist>();
    own.newDay();
    bool isDone = false;
    eachTask([&](const Value& task, bool isDaily) {
        if (task.i("task_id") != id || progress(own, task, isDaily) < task.i("num")) return;
        role.get<Bag>().claim(own.taken[id], 1, task["award_item"], task["award_num"]);
        isDone = true;
    });
    if (!isDone) throw Refused{notDone};
});

void listDue(const Role& role, DueList& due) {
    const auto& own = role.get<Duellist>();
    eachTask([&](const Value& task, bool isDaily) {
        int32_t id = task.i("task_id");
        if (progress(own, task, isDaily) >= task.i("num") && !valueIn(own.taken, id))
            due.add(id, isDaily ? role.server.date() : weekOf(role.server), task["award_item"], task["award_num"])
                .title = "荣耀1v1任务";
    });
}
// The accounts' file knows them by this name.
const OnDue done("跨服1v1任务", {.list = listDue, .begin = [](Role& role) { role.get<Duellist>().newDay(); }});

const OnCommand buy(Events::S_1V1BuyShop, [](Role& role, int32_t item) {
    auto& own = role.get<Duellist>();
    if (!item) return own.coins;
    const Value& shop = table("kf_config")["shop"];
    for (int32_t grade = 0; grade < static_cast<int32_t>(shop.fields().size()); ++grade)
        for (const Value& ware : shop[grade + 1].items()) {
            if (ware.i("item_id") != item) continue;
            if (Duellist::gradeOf(own.bestEver()) < grade) throw Refused{tooLow};
            if (own.coins < ware.i("sub_num")) throw Refused{tooPoor};
            role.get<Bag>().pack(item);
            own.gainCoins(-ware.i("sub_num"));
            return own.coins;
        }
    throw Refused{notDone};
});

const OnGain coins(honour,
                   [](Role& role, int64_t count) { role.get<Duellist>().gainCoins(static_cast<int32_t>(count)); });

}  // namespace duelprizes

int32_t Duellist::gradeOf(int32_t points) {
    int32_t grade = 0;
    for (int i = 0; i < static_cast<int>(duelprizes::terms()["award"].size()); ++i)
        if (points >= duelprizes::terms()["award"][i].i("level")) grade = i;
    return grade;
}

void Duellist::gainCoins(int32_t gain) {
    coins += gain;
    role.send(valuesChanged, role.record.id, duelprizes::coinsChanged, gain, 0, coins);
}

void Duellist::newDay() {
    beginWeek(role.server);
    if (!role.server.updateDay(day)) return;
    today = {};
    for (const Value& task : table("kf_config")["task"][1].items()) taken.erase(task.i("task_id"));
}

void Duellist::finish(Verdict verdict) {
    newDay();
    auto which = static_cast<int>(verdict);
    const Value& award = duelprizes::terms()["award"][grade()];
    int32_t change = award["point"][which].i();
    bool hasFought = role.get<Excursion>().place() != nullptr;  // who didn't come can only lose
    if (hasFought && today.fights < duelprizes::terms().i("times"))
        role.get<Bag>().reward(award["award_item"][which], award["award_num"][which]);
    for (Count* count : {&today, &season}) {
        count->fights += hasFought;
        count->wins += verdict == Verdict::Won;
    }
    points = std::max(0, points + (hasFought ? change : std::min(change, 0)));
    best = std::max(best, points);
    role.get<Excursion>().finish(battleEnded, BattleResult{Map_1v1, which, season.wins});
}

}  // namespace demo
