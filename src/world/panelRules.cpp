// Conditions for opening panels, in addition to the level and the day in the tables. Most conditions are defined by the
// features themselves; these ones depend on the scene.
#include "screens/panels/rules.h"

#include "gamedata/EqConst.h"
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

namespace RuleTexts {
constexpr int32_t notOnSharedMap = 1001400, needsSecondClass = 215266, needsMount = 215474, needsWings = 102080;
constexpr int32_t goNow = 170017, becomeVip = 21138, getPrivilege = 211138;
constexpr int32_t keeperHasWarehouse = 21088, vipCanUseWarehouse = 21089, recyclerRecycles = 210189;
}  // namespace RuleTexts

// Tells the player why he can't open the panel, and returns false.
bool refuse(int text) {
    alertLanguage(text);
    return false;
}

// For panels whose data only the player's own server has, such as its ranking and its auctions. They can't be used in
// scenes that players of several servers share.
bool isOnOwnServer() { return !MapUtil::isKFmap() || refuse(RuleTexts::notOnSharedMap); }

// For panels that change equipment in the bag. In the zombies' siege the player has a separate bag, which these panels
// don't support.
bool hasUsualBag() { return myself().sceneId != Map_SangShi || refuse(RuleTexts::notOnSharedMap); }

// Called when the player can't use a panel here. Asks him whether he wants to be taken to the NPC who offers the same:
// `way` is this question. The other button opens this tab of the window in which he can buy the privilege to use the
// panel anywhere. Returns false.
template <int tab> bool offerWays(Asking (*way)(), const std::string& privilege) {
    auto buy = [] { UIopenManager::Open({"quanli", tab}); };
    MyAlert(way, {.ok = language(RuleTexts::goNow), .no = privilege, .refused = buy});
    return false;
}

void flyTo(int32_t npc) { TaskUtil::flyByauto(RouteTarget{.scene = MAP_CAMP, .thing = npc}.route()); }
bool isNear(int32_t npc) {
    constexpr int cells = 8;
    return Hooks::isInview(npc, cells);
}

// The warehouse can be used by players with VIP3, and by all players near its keeper.
bool canUseWarehouse() {
    static constexpr int32_t vip = 3, keeper = 800500314;
    constexpr int vipTab = 1;
    auto way = []() -> Asking {
        std::string text = language(RuleTexts::keeperHasWarehouse) + language(RuleTexts::vipCanUseWarehouse, vip);
        return {text, [] { flyTo(keeper); }};
    };
    return myself().vip >= vip || isNear(keeper) || offerWays<vipTab>(way, language(RuleTexts::becomeVip));
}

// Equipment can be recycled by players with a privilege, and by all players near the recycler.
bool canRecycle() {
    static constexpr int32_t recycler = 800500323;
    constexpr int privilegeTab = 0;
    auto way = []() -> Asking { return {language(RuleTexts::recyclerRecycles), [] { flyTo(recycler); }}; };
    bool mayRecycle = myself().tequanLvl > 0 || isNear(recycler);
    return mayRecycle || offerWays<privilegeTab>(way, language(RuleTexts::getPrivilege));
}

// Each row has the key of a panel, for some panels the number of a tab, and the condition for opening it.
const OpenRule all[] = {
    {"paihangbang", isOnOwnServer},
    {"haoyou", isOnOwnServer},
    {"paimaihang", isOnOwnServer},
    {"hanghui", isOnOwnServer},
    {"zb_zhuzao", hasUsualBag},
    {"ronglian", hasUsualBag},
    {"xilianchuancheng", hasUsualBag},
    {"beibao", [] { return myself().sceneId != Map_1v1 || refuse(RuleTexts::notOnSharedMap); }},
    {"beibao", 2, canRecycle},
    {"beibao", 3, canUseWarehouse},
    {"rongzhuang", 2, [] { return session<UserData>().funArr.size() >= 2 || refuse(RuleTexts::needsSecondClass); }},
    {"yichu", 3, [] { return session<GameStatic>().mcid || refuse(RuleTexts::needsMount); }},
    {"yichu", 4, [] { return wornAt(EqConst::WING) || refuse(RuleTexts::needsWings); }},
};

}  // namespace
