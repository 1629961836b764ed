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

DuelControl::DuelControl() {
    addEvent(Events::S_1V1paihangList, [this] { con.Send(askBattleRanking, RankingOf{Map_1v1}); });
    reply(battleEnded, [this](const BattleResult& result) {
        if (result.id != Map_1v1) return;
        showResult(result.first, result.second);
        con.Send(Events::S_1v1Task);  // it counts for tasks, whose reward may wait now
    });
    reply(Events::S_1v1Task, *this, &DuelControl::tasksCame);
    reply(Events::S_lvlAward, [this] { con.Send(Events::S_1v1Task); });  // it doesn't say for which task
    reply(Events::S_1V1BuyShop, [this](int32_t coins) {
        money = coins;
        SendEvent(Events::UpDateRONGYAO);
    });
    addEvent(Events::MobileKuaFuMateState, [this](int32_t) { waitChanged(); });
    untilRival_.overHandler(then(&DuelControl::callRival));

    for (size_t list = 0; list < tasks.size(); ++list)
        for (const Value& row : table("kf_config")["task"][static_cast<int>(list) + 1].items())
            tasks[list].push_back({row.i("task_id"), &row});
}

const Value& DuelControl::terms() { return table("kf_battle")[Map_1v1]; }

// He waits on with all windows closed, and whatever ends that is heard there, too.
void DuelControl::waitChanged() {
    bool waits = session<KuaFuDataControl>().battle(Map_1v1).state;
    if (isWaiting_ == waits) return;
    isWaiting_ = waits;
    if (waits) untilRival_.start(terms().i("marry_time"));
    else untilRival_.stop();
}

// No player has come in time: the server has an opponent of its own for each grade.
void DuelControl::callRival() {
    SendEvent(Events::MobileKuaFuMate, Map_1v1, 0);
    if (MapUtil::getScenceType() != 1) return;  // whoever is busy elsewhere isn't torn away
    KuaFuTiShiView::show(KuaFuTiShiView::Found, terms()["award"][getIndexByJifen(getJifen())].i("fbid"));
}

std::vector<int32_t> DuelControl::jifenArr() {
    std::vector<int32_t> levels;
    for (const Value& grade : terms()["award"].items()) levels.push_back(grade.i("level"));
    std::ranges::sort(levels);
    return levels;
}

int32_t DuelControl::getIndexByJifen(int64_t points) {
    auto reached = std::ranges::count_if(jifenArr(), [&](int32_t level) { return points >= level; });
    return static_cast<int32_t>(std::max<int64_t>(reached - 1, 0));
}

std::string DuelControl::getStrByIndex(int32_t grade) {
    std::string name = languageList(215336, grade);
    return name.empty() ? "未定义" : name;
}

bool DuelControl::taskTishi(size_t list) const {
    return any(tasks[list], [](const Task& task) { return task.isDue(); });
}

void DuelControl::tasksCame(const DuelTasks& came) {
    best_ = came.best;
    for (auto& list : tasks) {
        for (Task& task : list)
            for (const DuelTask& now : came.tasks)
                if (now.id == task.id) {
                    task.overnum = now.num;
                    task.state = now.state;
                }
        std::ranges::sort(list, {}, [](const Task& task) {
            return std::tuple(task.state ? 2 : task.isDue() ? 0 : 1, task.row);  // rows lie in the table's order
        });
    }
    SendEvent(Events::return1v1TaskData);
}

namespace {

const OnFight honour(25, [](PlayerData&, int32_t change, int32_t, int32_t now) {
    session<DuelControl>().money = now;
    tellOfChange(change, 20057, 20056);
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
