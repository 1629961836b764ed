#include "features/crossserver/duels/DuelControl.h"

#include "base/lists.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/KuaFuTiShiView.h"
#include "features/crossserver/duels/events.h"
#include "features/crossserver/season/events.h"
#include "features/dungeons/team/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "screens/panels/rules.h"
#include "world/map/MapUtil.h"
#include "world/replication/updates.h"

// Sends the commands for duels, keeps the server's answers, and reads the tasks from the table.
DuelControl::DuelControl() {
    // The ranking, and the result of a duel.
    addEvent(Events::S_1V1paihangList, [this] { con.Send(askBattleRanking, RankingOf{Map_1v1}); });
    reply(battleEnded, [this](const BattleResult& result) {
        if (result.id != Map_1v1) return;
        showResult(result.first, result.second);
        con.Send(Events::S_1v1Task);  // the duel counts for tasks
    });

    // The tasks and their rewards.
    reply(Events::S_1v1Task, *this, &DuelControl::tasksCame);
    // The answer doesn't say for which task the reward was claimed, so all tasks are asked for again.
    reply(Events::S_lvlAward, [this] { con.Send(Events::S_1v1Task); });

    // After buying in the shop, the player's coins of honour have changed.
    reply(Events::S_1V1BuyShop, [this](int32_t coins) {
        money = coins;
        SendEvent(Events::UpDateRONGYAO);
    });

    // While the player waits for an opponent, a countdown runs. At its end the game itself provides an opponent.
    addEvent(Events::MobileKuaFuMateState, [this](int32_t) { waitChanged(); });
    untilRival_.overHandler(then(&DuelControl::callRival));

    // Reads the tasks of the day and those of the season.
    for (size_t list = 0; list < tasks.size(); ++list)
        for (const Value& row : table("kf_config")["task"][static_cast<int>(list) + 1].items())
            tasks[list].push_back({row.i("task_id"), &row});
}

const Value& DuelControl::terms() { return table("kf_battle")[Map_1v1]; }

// The player has begun or ceased to wait for an opponent. If no player is found within a certain time, callRival()
// gives him another opponent. The time runs on while all windows are closed.
void DuelControl::waitChanged() {
    bool isWaiting = session<KuaFuDataControl>().battle(Map_1v1).state;
    if (isWaiting == isWaiting_) return;
    isWaiting_ = isWaiting;
    if (isWaiting) untilRival_.start(terms().i("marry_time"));
    else untilRival_.stop();
}

// No player was found in time. The player fights against an opponent that the game controls, in a dungeon for his
// grade.
void DuelControl::callRival() {
    SendEvent(Events::MobileKuaFuMate, Map_1v1, 0);
    bool isInOpenWorld = MapUtil::getScenceType() == 1;
    if (!isInOpenWorld) return;
    int32_t grade = getIndexByJifen(getJifen());
    KuaFuTiShiView::show(KuaFuTiShiView::Found, terms()["award"][grade].i("fbid"));
}

std::vector<int32_t> DuelControl::jifenArr() {
    std::vector<int32_t> levels;
    for (const Value& grade : terms()["award"].items()) levels.push_back(grade.i("level"));
    std::ranges::sort(levels);
    return levels;
}

int32_t DuelControl::getIndexByJifen(int64_t points) {
    auto gradesReached = std::ranges::count_if(jifenArr(), [&](int32_t needed) { return points >= needed; });
    return static_cast<int32_t>(std::max<int64_t>(gradesReached - 1, 0));
}

std::string DuelControl::getStrByIndex(int32_t grade) {
    constexpr int32_t gradeNames = 215336;
    std::string name = languageList(gradeNames, grade);
    return name.empty() ? "未定义" : name;
}

bool DuelControl::taskTishi(size_t list) const {
    return any(tasks[list], [](const Task& task) { return task.isDue(); });
}

// The server has sent how far the player is with his tasks. Both lists are sorted: first the tasks whose reward can be
// claimed, then the unfinished ones, and last those whose reward was claimed.
void DuelControl::tasksCame(const DuelTasks& answer) {
    mostPointsEver_ = answer.best;
    enum Group { Claimable, Unfinished, Claimed };
    auto groupOf = [](const Task& task) {
        if (task.state) return Claimed;
        return task.isDue() ? Claimable : Unfinished;
    };
    for (auto& list : tasks) {
        for (Task& task : list)
            if (const DuelTask* progress = findIn(answer.tasks, task.id, &DuelTask::id)) {
                task.overnum = progress->num;
                task.state = progress->state;
            }
        // Within a group the tasks keep the order of the table. The rows lie in memory in this order, so their
        // addresses are compared.
        std::ranges::sort(list, {}, [&](const Task& task) { return std::tuple(groupOf(task), task.row); });
    }
    SendEvent(Events::return1v1TaskData);
}

namespace {

// The server has changed the player's coins of honour.
const OnFight honour(25, [](PlayerData&, int32_t change, int32_t, int32_t coins) {
    constexpr int32_t gainedText = 20057, lostText = 20056;
    session<DuelControl>().money = coins;
    tellOfChange(change, gainedText, lostText);
    SendEvent(Events::UpDateRONGYAO);
});
const Answer coins(MoneyUtil::honourCoins, [] {
    auto* duels = session().find<DuelControl>();
    return int64_t{duels ? duels->money : 0};
});

const RedDot tasksWait("sangshi", 1,
                       [] { return session<DuelControl>().taskTishi(0) || session<DuelControl>().taskTishi(1); });
const Controller<DuelControl> duelControl;

}  // namespace
