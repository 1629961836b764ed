#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/SceneHours.h"
#include "renwuyindao_pelmar_listUI.h"
#include "renwuyindao_pelmarshanzhuang1UI.h"
#include "screens/Watcher.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"
#include "session/MainControl.h"
#include "world/map/MapUtil.h"

namespace {

// The states of a boss in EliteMonster::mstate.
enum State : int32_t { Alive, Coming, Killed };

const EliteMonster* find(int32_t boss) {
    return findIn(session<MainControl>().JingYingMoster, boss, &EliteMonster::mid);
}

// The seconds until the boss comes the next time, which may be tomorrow. The table has the hours of each boss, except
// for the lord of the villa, whose time the server sends.
int32_t secondsTo(const EliteMonster& boss) {
    bool isLord = MapUtil::isPelmarboss(boss.mid);
    const Value times = isLord ? Value(std::vector<Value>{boss.refie}) : table("elite")[boss.mid]["interval"];
    return secondsToNext(times);
}

// A boss of the villa with its state. A tap leads the player there.
struct TaskPelmarListItem : renwuyindao_pelmar_listUI {
    int32_t id = 0;

    TaskPelmarListItem() {
        click(backgroundImage, [this] {
            auto route = RouteTarget{.scene = MapUtil::here(), .thing = id}.route();
            if (!route) return;
            auto* boss = find(id);
            // A boss that hasn't come yet can't be the goal, so the player only goes to its place.
            if (boss && boss->mstate == Coming) route->thingId = 0;
            SendEvent(Events::player_automove, *route);
        });
        follow(*this, GlobalConfig::serverSeconds).tell([this](int32_t) { showTime(); });
    }
    // Scripts fill the row with a record of their own.
    void dataSource(const Value& record) override {
        renwuyindao_pelmar_listUI::dataSource(record);
        dataSource(record.i("id"));
    }
    void dataSource(const int32_t& boss) {
        id = boss;
        nameLabel.text(table("robot")[id].s("name"));
        showTime();
    }
    void showTime() {
        constexpr int32_t isDefeated = 215462, comesIn = 215471;
        constexpr uint32_t colours[] = {Color::GREEN, Color::YELLOW, Color::RED};  // by the State
        auto* boss = find(id);
        if (!boss) return;
        stateLabel.color(colours[std::clamp<int32_t>(boss->mstate, Alive, Killed)]);
        if (boss->mstate >= Killed) stateLabel.text(language(isDefeated));
        else stateLabel.text(language(comesIn, DateUtil::getfenMiaoStr(secondsTo(*boss))));
    }
};

// The panel at the left edge of the screen that lists the bosses of the villa.
struct TaskPelMarShanZhuangView : renwuyindao_pelmarshanzhuang1UI {
    TaskPelMarShanZhuangView() {
        follow(*this, bossesHere).tell([this](const std::vector<int32_t>& bosses) {
            bossList.array<TaskPelmarListItem>(bosses);
        });
    }
    static std::vector<int32_t> bossesHere() {
        std::vector<int32_t> bosses;
        for (const EliteMonster& boss : session<MainControl>().listedElites()) bosses.push_back(boss.mid);
        return bosses;
    }
};

const Registered<TaskPelMarShanZhuangView> taskPelMarShanZhuangView;
// Scripts call these functions to stop and start the countdown in a row of the list. They do nothing, because each row
// updates its countdown without them.
const OfferMember countByThemselves[] = {{"cleartTimer", [](TaskPelmarListItem&) {}},
                                         {"addTimers", [](TaskPelmarListItem&) {}}};

}  // namespace
