#include "config/GlobalConfig.h"
#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "features/bosses/hub/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_birnalbossUI.h"
#include "renwuyindao_pelmar_listUI.h"
#include "screens/panels/rules.h"
#include "screens/Watcher.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"

namespace {

// A door of the island's realm, by its station, who keeps it, and the bosses behind it.
struct Door {
    int32_t npctype, npcid, mapid;
    std::vector<int32_t> moster;
};

std::vector<Door> getListArr() {
    constexpr int32_t firstStation = 446, firstKeeper = 800500829;
    std::vector<Door> doors;
    for (int32_t i = 0; i < 3; ++i) {
        int32_t realm = table("post")[firstStation + i]["scene"][0].i();
        Door door{firstStation + i, firstKeeper + i, realm, {}};
        for (const Value::Field& row : table("scene_elite").fields())
            if (realm && BossTiaoZhanMangeS::isIn(row, BossTiaoZhanMangeS::Island) &&
                row.value["scene"][0].i() == realm)
                door.moster.push_back(row.key.i());
        doors.push_back(door);
    }
    return doors;
}

int64_t livingBehind(const Door& door) {
    auto& bosses = session<BossTiaoZhanMangeS>();
    return std::ranges::count_if(door.moster, [&](int32_t boss) { return !bosses.getDieTimeNum(boss, door.mapid); });
}

std::optional<AutoRouteVO> routeTo(const Door& door) {
    return RouteTarget{.scene = Map_BIRNAL, .thing = door.npcid}.route();
}

struct TaskBirNalBossListItem : renwuyindao_pelmar_listUI {
    std::optional<AutoRouteVO> route;

    TaskBirNalBossListItem() {
        click(btn_name, [this] {
            if (route) SendEvent(Events::player_automove, *route);
        });
    }
    void dataSource(const Door& door) {
        route = routeTo(door);
        int64_t left = livingBehind(door);
        lab_name.text(table("robot")[door.npcid].s("name"));
        lab_time1.text("剩余" + std::to_string(left) + "只");
        lab_time1.color(left ? Color::GREEN : Color::RED);
    }
};

// How many bosses are left behind each door of the island.
struct TaskBirNaMiJingView : renwuyindao_birnalbossUI {
    TaskBirNaMiJingView() {
        list_boss.array<TaskBirNalBossListItem>(getListArr());
        follow(*this, GlobalConfig::serverSeconds).tell([this](int32_t) { list_boss.refresh(); });
    }
    void dataSource(const Value&) override { SendEvent(Events::boss_refresh_info, int32_t{BossLives::Island}); }
};

const Registered<TaskBirNaMiJingView> taskBirNaMiJingView;
const RedDot bosses("birnalmijing", [] { return any(getListArr(), livingBehind); });
const OfferRow<TaskBirNalBossListItem, Door> doorRow;
const OfferAs realm[] = {
    {"BirNalMiJing.getListArr",
     [] {
         std::vector<ScriptValue> doors;
         for (const Door& door : getListArr()) {
             doors.push_back(toScript(door));
             doors.back().object()->set("auto", toScript(routeTo(door)));
         }
         return doors;
     }},
    {"BirNalMiJing.isHaveBoo", [] { return any(getListArr(), livingBehind); }},
    {"BirNalMiJing.MosterBoo",
     [](int32_t boss) {
         return any(getListArr(), [boss](const Door& door) {
             return has(door.moster, boss) && session<BossTiaoZhanMangeS>().getDieTimeNum(boss, door.mapid);
         });
     }},
};

}  // namespace
