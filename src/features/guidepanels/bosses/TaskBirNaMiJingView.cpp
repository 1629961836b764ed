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

// A door on the island, with a realm behind it. Scripts know these names.
struct Door {
    int32_t npctype, npcid, mapid;  // the row in the table "post", the NPC at the door, and the scene of the realm
    std::vector<int32_t> moster;    // the bosses of the realm
};

// The three doors of the island with the bosses behind each of them.
std::vector<Door> getListArr() {
    // The ids of the rows and of the NPCs at the doors are consecutive.
    constexpr int32_t doorCount = 3, firstStation = 446, firstKeeper = 800500829;
    std::vector<Door> doors;
    for (int32_t i = 0; i < doorCount; ++i) {
        int32_t realm = table("post")[firstStation + i]["scene"][0].i();  // the scene behind the door
        Door door{firstStation + i, firstKeeper + i, realm, {}};
        for (const Value::Field& row : table("scene_elite").fields()) {
            bool isOnIsland = BossTiaoZhanMangeS::isIn(row, BossTiaoZhanMangeS::Island);
            bool isInRealm = realm && row.value["scene"][0].i() == realm;
            if (isOnIsland && isInRealm) door.moster.push_back(row.key.i());
        }
        doors.push_back(door);
    }
    return doors;
}

// Counts the bosses behind a door that are alive: those for which no time is left until they come back.
int64_t livingBosses(const Door& door) {
    auto& bosses = session<BossTiaoZhanMangeS>();
    return std::ranges::count_if(door.moster, [&](int32_t boss) { return !bosses.getDieTimeNum(boss, door.mapid); });
}

std::optional<AutoRouteVO> routeTo(const Door& door) {
    return RouteTarget{.scene = Map_BIRNAL, .thing = door.npcid}.route();
}

// A door with the number of living bosses behind it. A tap leads the player there.
struct TaskBirNalBossListItem : renwuyindao_pelmar_listUI {
    std::optional<AutoRouteVO> route;

    TaskBirNalBossListItem() {
        click(backgroundImage, [this] {
            if (route) SendEvent(Events::player_automove, *route);
        });
    }
    void dataSource(const Door& door) {
        route = routeTo(door);
        int64_t living = livingBosses(door);
        nameLabel.text(table("robot")[door.npcid].s("name"));
        stateLabel.text("剩余" + std::to_string(living) + "只");
        stateLabel.color(living ? Color::GREEN : Color::RED);
    }
};

// The panel at the left edge of the screen that lists the doors of the island.
struct TaskBirNaMiJingView : renwuyindao_birnalbossUI {
    TaskBirNaMiJingView() {
        doorList.array<TaskBirNalBossListItem>(getListArr());
        follow(*this, GlobalConfig::serverSeconds).tell([this](int32_t) { doorList.refresh(); });
    }
    // Asks the server which bosses of the island are alive.
    void dataSource(const Value&) override { SendEvent(Events::boss_refresh_info, int32_t{BossLives::Island}); }
};

const Registered<TaskBirNaMiJingView> taskBirNaMiJingView;
const RedDot bosses("birnalmijing", [] { return any(getListArr(), livingBosses); });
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
    {"BirNalMiJing.isHaveBoo", [] { return any(getListArr(), livingBosses); }},
    // Whether a boss of a realm is dead: then some time is left until it comes back.
    {"BirNalMiJing.MosterBoo",
     [](int32_t boss) {
         return any(getListArr(), [boss](const Door& door) {
             return has(door.moster, boss) && session<BossTiaoZhanMangeS>().getDieTimeNum(boss, door.mapid);
         });
     }},
};

}  // namespace
