// What panels ask for besides their level and day, as long as their features don't say it themselves.
#include "screens/panels/rules.h"

#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "screens/screen.h"
#include "screens/widgets/TaskUtil.h"
#include "world/map/MapUtil.h"

namespace {

bool refuse(int text) {
    alertLanguage(text);
    return false;
}

// What the player's own server keeps can't be seen from a map that several servers share.
bool checkAtHome() { return !MapUtil::isKFmap() || refuse(1001400); }

// They take things by their places in the bag, and in the siege other things lie there.
bool checkThings() { return myself().sceneId != Map_SangShi || refuse(1001400); }

// The player may go to somebody who does the same, or buy the privilege that it takes here.
template <int tab> bool offerWays(Asking (*way)(), const std::string& privilege) {
    auto buy = [] { UIopenManager::Open({"quanli", tab}); };
    MyAlert(way, {.ok = language(170017), .no = privilege, .refused = buy});
    return false;
}

void flyTo(int32_t npc) { TaskUtil::flyByauto(RouteTarget{.scene = MAP_CAMP, .thing = npc}.route()); }
bool isWith(int32_t npc) { return Hooks::isInview(npc, 8); }

bool checkWarehouse() {
    static constexpr int32_t vip = 3, keeper = 800500314;
    auto way = []() -> Asking { return {language(21088) + language(21089, vip), [] { flyTo(keeper); }}; };
    return myself().vip >= vip || isWith(keeper) || offerWays<1>(way, language(21138));
}

bool checkRecycling() {
    static constexpr int32_t recycler = 800500323;
    auto way = []() -> Asking { return {language(210189), [] { flyTo(recycler); }}; };
    return myself().tequanLvl > 0 || isWith(recycler) || offerWays<0>(way, language(211138));
}

const OpenRule all[] = {
    {"paihangbang", checkAtHome},
    {"haoyou", checkAtHome},
    {"paimaihang", checkAtHome},
    {"hanghui", checkAtHome},
    {"zb_zhuzao", checkThings},
    {"ronglian", checkThings},
    {"xilianchuancheng", checkThings},
    {"beibao", [] { return myself().sceneId != Map_1v1 || refuse(1001400); }},
    {"beibao", 2, checkRecycling},
    {"beibao", 3, checkWarehouse},
    {"rongzhuang", 2, [] { return session<UserData>().funArr.size() >= 2 || refuse(215266); }},
    {"yichu", 3, [] { return session<GameStatic>().mcid || refuse(215474); }},
    {"yichu", 4, [] { return wornAt(14) || refuse(102080); }},  // wings
};

}  // namespace
