// The rewards of duels (荣耀1v1): each duel changes the player's points, which give him a grade. There are also tasks,
// a shop for honour coins, and rewards at the end of a season, which lasts a week.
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

enum Refusal { notDone = -3111, tooFewCoins = -3112, gradeTooLow = -3113 };
constexpr int32_t honour = 31;        // the number of the coins in lists of items
constexpr int32_t coinsChanged = 25;  // the kind of value in the message

constexpr int dailyTasks = 1, seasonTasks = 2;  // the two lists of tasks in the table

const Value& terms() { return table("kf_battle")[Map_1v1]; }

// Sends the rewards at the end of the season by mail: one for the player's grade, and one for his place if it is high
// enough. The best players also get a title.
void sendSeasonRewards(Role& role, int32_t place) {
    const std::string title = "荣耀1v1赛季奖励";
    const Value& grade = terms()["award"][role.get<Duellist>().grade()];
    role.get<Mailbox>().reward(title, "这是你的段位奖励。", grade["last_item"], grade["last_num"]);
    const Value& placeRewards = terms()["last_award"];
    int row = MoreUtil::rankOf(placeRewards["rank"], place);
    if (row < 0) return;
    std::string text = "你在本赛季名列第" + std::to_string(place) + "。";
    role.get<Mailbox>().reward(title, text, placeRewards["award_item"][row], placeRewards["award_num"][row]);
    int32_t earnedTitle = terms()["showchenghao"][row].i();
    if (earnedTitle) entitle(role, earnedTitle);
}

// Ends the season: all players who have fought in it are rewarded, and begin the next one without points.
const OnWeek endSeason([](Server& server) {
    std::vector<Duellist*> duellists;
    server.accounts.eachRole([&](Role& role) { duellists.push_back(&role.get<Duellist>()); });
    std::ranges::stable_sort(duellists, std::greater(), &Duellist::points);
    int32_t place = 0;
    for (Duellist* duellist : duellists) {
        if (duellist->season.fights) {
            ++place;
            sendSeasonRewards(duellist->role, place);
        }
        duellist->bestOfAll = duellist->bestEver();
        duellist->points = 0;
        duellist->best = 0;
        duellist->season = {};
        duellist->taken.clear();
    }
});

// The player's progress in a task. Depending on the task this is the number of his victories, the number of his fights,
// or the highest number of points that he has had.
int32_t progressOf(const Duellist& duellist, const Value& task, bool isDaily) {
    const Duellist::Count& count = isDaily ? duellist.today : duellist.season;
    std::string kind = task.s("kind");
    if (kind == "win") return count.wins;
    return kind == "points" ? duellist.best : count.fights;
}
// Calls f(task, isDaily) for the daily tasks and those of the season.
template <class F> void eachTask(F f) {
    for (int list : {dailyTasks, seasonTasks})
        for (const Value& task : table("kf_config")["task"][list].items()) f(task, list == dailyTasks);
}

const OnCommand tasks(Events::S_1v1Task, [](Role& role) {
    auto& duellist = role.get<Duellist>();
    duellist.newDay();
    DuelTasks answer{{}, duellist.bestEver()};
    eachTask([&](const Value& task, bool isDaily) {
        int32_t id = task.i("task_id");
        answer.tasks.push_back({id, progressOf(duellist, task, isDaily), duellist.taken[id]});
    });
    return answer;
});

const OnCommand claim(Events::S_lvlAward, [](Role& role, int32_t id) {
    auto& duellist = role.get<Duellist>();
    duellist.newDay();
    bool isClaimed = false;
    eachTask([&](const Value& task, bool isDaily) {
        bool isDone = progressOf(duellist, task, isDaily) >= task.i("num");
        if (task.i("task_id") != id || !isDone) return;
        role.get<Bag>().claim(duellist.taken[id], 1, task["award_item"], task["award_num"]);
        isClaimed = true;
    });
    if (!isClaimed) throw Refused{notDone};
});

void listDue(const Role& role, DueList& due) {
    const auto& duellist = role.get<Duellist>();
    eachTask([&](const Value& task, bool isDaily) {
        int32_t id = task.i("task_id");
        bool isDone = progressOf(duellist, task, isDaily) >= task.i("num");
        if (!isDone || valueIn(duellist.taken, id)) return;
        int32_t period = isDaily ? role.server.date() : weekOf(role.server);
        due.add(id, period, task["award_item"], task["award_num"]).title = "荣耀1v1任务";
    });
}
// This name is in the file of accounts, so it can't change.
const OnDue unclaimedTasks("跨服1v1任务",
                           {.list = listDue, .begin = [](Role& role) { role.get<Duellist>().newDay(); }});

// Buys an item for honour coins, and returns how many coins the player has then. Each grade has its own items. A client
// that only asks for the coins sends 0.
const OnCommand buy(Events::S_1V1BuyShop, [](Role& role, int32_t item) {
    auto& duellist = role.get<Duellist>();
    if (!item) return duellist.coins;
    const Value& shop = table("kf_config")["shop"];
    auto gradeCount = static_cast<int32_t>(shop.fields().size());
    for (int32_t grade = 0; grade < gradeCount; ++grade)
        for (const Value& ware : shop[grade + 1].items()) {  // the shop's table counts the grades from 1
            if (ware.i("item_id") != item) continue;
            int32_t price = ware.i("sub_num");
            if (Duellist::gradeOf(duellist.bestEver()) < grade) throw Refused{gradeTooLow};
            if (duellist.coins < price) throw Refused{tooFewCoins};
            role.get<Bag>().pack(item);
            duellist.gainCoins(-price);
            return duellist.coins;
        }
    throw Refused{notDone};
});

const OnGain coins(honour,
                   [](Role& role, int64_t count) { role.get<Duellist>().gainCoins(static_cast<int32_t>(count)); });

}  // namespace duelprizes

int32_t Duellist::gradeOf(int32_t points) {
    const Value& grades = duelprizes::terms()["award"];
    int32_t reached = 0;
    for (int grade = 0; grade < static_cast<int>(grades.size()); ++grade)
        if (points >= grades[grade].i("level")) reached = grade;
    return reached;
}

void Duellist::gainCoins(int32_t gain) {
    coins += gain;
    role.send(valuesChanged, role.record.id, duelprizes::coinsChanged, gain, 0, coins);
}

void Duellist::newDay() {
    beginWeek(role.server);
    if (!role.server.updateDay(day)) return;
    today = {};
    for (const Value& task : table("kf_config")["task"][duelprizes::dailyTasks].items()) taken.erase(task.i("task_id"));
}

// Changes the player's points after a duel. The first duels of a day also bring a reward.
void Duellist::finish(Verdict verdict) {
    newDay();
    auto column = static_cast<int>(verdict);  // the table has a column for victories, for draws and for defeats
    const Value& award = duelprizes::terms()["award"][grade()];
    bool hasFought = role.get<Excursion>().place() != nullptr;  // false if the player hasn't come to the arena
    bool isRewarded = hasFought && today.fights < duelprizes::terms().i("times");
    if (isRewarded) role.get<Bag>().reward(award["award_item"][column], award["award_num"][column]);
    for (Count* count : {&today, &season}) {
        if (hasFought) ++count->fights;
        if (verdict == Verdict::Won) ++count->wins;
    }
    int32_t change = award["point"][column].i();
    if (!hasFought) change = std::min(change, 0);  // a player who didn't come can only lose points
    points = std::max(0, points + change);
    best = std::max(best, points);
    role.get<Excursion>().finish(battleEnded, BattleResult{Map_1v1, column, season.wins});
}

}  // namespace demo
