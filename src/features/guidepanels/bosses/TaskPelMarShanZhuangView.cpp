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

enum State : int32_t { Here, Coming, Killed };

const EliteMonster* find(int32_t boss) {
    return findIn(session<MainControl>().JingYingMoster, boss, &EliteMonster::mid);
}

// Until it comes the next time, or tomorrow when it was there the last time today. Of the lord the server says when.
int32_t secondsTo(const EliteMonster& boss) {
    bool isLord = MapUtil::isPelmarboss(boss.mid);
    return secondsToNext(isLord ? Value(std::vector<Value>{boss.refie}) : table("elite")[boss.mid]["interval"]);
}

struct TaskPelmarListItem : renwuyindao_pelmar_listUI {
    int32_t id = 0;

    TaskPelmarListItem() {
        click(btn_name, [this] {
            auto route = RouteTarget{.scene = MapUtil::here(), .thing = id}.route();
            if (!route) return;
            auto* boss = find(id);
            if (boss && boss->mstate == Coming) route->thingId = 0;
            SendEvent(Events::player_automove, *route);
        });
        follow(*this, GlobalConfig::serverSeconds).tell([this](int32_t) { showTime(); });
    }
    void dataSource(const Value& told) override {  // a script's list
        renwuyindao_pelmar_listUI::dataSource(told);
        dataSource(told.i("id"));
    }
    void dataSource(const int32_t& boss) {
        id = boss;
        lab_name.text(table("robot")[id].s("name"));
        showTime();
    }
    void showTime() {
        constexpr int32_t killed = 215462, respawnTimeText = 215471;
        constexpr uint32_t colours[] = {Color::GREEN, Color::YELLOW, Color::RED};
        auto* known = find(id);
        if (!known) return;
        lab_time1.color(colours[std::clamp<int32_t>(known->mstate, Here, Killed)]);
        lab_time1.text(known->mstate >= Killed ? language(killed)
                                               : language(respawnTimeText, DateUtil::getfenMiaoStr(secondsTo(*known))));
    }
};

// Who haunts the villa, and when each comes the next time.
struct TaskPelMarShanZhuangView : renwuyindao_pelmarshanzhuang1UI {
    TaskPelMarShanZhuangView() {
        follow(*this, bossesHere).tell([this](const std::vector<int32_t>& bosses) {
            list_boss.array<TaskPelmarListItem>(bosses);
        });
    }
    static std::vector<int32_t> bossesHere() {
        std::vector<int32_t> bosses;
        for (const EliteMonster& boss : session<MainControl>().listedElites()) bosses.push_back(boss.mid);
        return bosses;
    }
};

const Registered<TaskPelMarShanZhuangView> taskPelMarShanZhuangView;
const OfferMember countByThemselves[] = {{"cleartTimer", [](TaskPelmarListItem&) {}},
                                         {"addTimers", [](TaskPelmarListItem&) {}}};

}  // namespace
