#include "features/tasks/npc/events.h"
#include "features/tasks/npc/TalkNpcVo.h"
#include "features/welfare/treasuremaps/events.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/panels/NpcPage.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "script/Offer.h"
#include "script/PackageRule.h"
#include "world/map/MapUtil.h"

namespace {

using Task = TaskTrackItemVO;

// The `type` of an NPC in his table decides what he does for the player.
enum NpcType : int32_t {
    TypeTask = 0,  // he only gives and takes tasks
    TypeForge = 3,
    TypeWorldMap = 4,
    TypeRichang = 6,  // daily tasks
    TypeAuction = 8,
    TypeCangku = 10,      // the warehouse
    TypeChargeDart = 11,  // the escort of a single player
    TypeRoast = 22,       // the feast at the bonfire
    TypeCastleLord = 29,
    TypeHuiShou = 30,  // recycling
    TypeCityTreasurer = 62,
    TypeTaLou = 64,  // the towers of the dragon city
    TypeCityGuards = 65,
    TypePrestige = 364,
    TypeWakuang = 366,     // mining
    TypeHangYabiao = 372,  // the escort of a guild
    TypeCityShop = 700,
};

// The panel that an NPC of this type opens.
struct PanelOfType {
    int32_t type;
    const char* key;
    int tab;
    MenuParams::Action action;
};
constexpr PanelOfType panelsOfTypes[] = {
    {TypeForge, "zb_zhuzao", 1, MenuParams::OPEN},
    {TypeWorldMap, "worldmap", 1, MenuParams::OPEN},
    {TypeAuction, "paimaihang", 0, MenuParams::OPEN},
    {TypeCangku, "beibao", 3, MenuParams::ACTION_AUTO},
    {TypeCastleLord, "mobaichengzhu", 0, MenuParams::OPEN},
    {TypeHuiShou, "beibao", 2, MenuParams::ACTION_AUTO},
    {TypeCityTreasurer, "lczhangfang", 0, MenuParams::ACTION_AUTO},
    {TypeCityGuards, "lchuwei", 0, MenuParams::ACTION_AUTO},
    {TypeCityShop, "lcshop", 0, MenuParams::ACTION_AUTO},
};

// The level that the player needs for the services of an NPC. With 0 the NPC serves every player. Without a value the
// table has no row for the services, and the NPC serves no player.
std::optional<int32_t> neededLevel(int32_t type, int32_t npc) {
    auto levelIn = [](const Value& row, const char* column = "level") {
        return row.isNull() ? std::nullopt : std::optional(row.i(column));
    };
    switch (type) {
        case TypeRoast: return levelIn(table("toast")[std::to_string(npc)]);
        case TypeChargeDart: return levelIn(table("escort")["single"]);
        case TypeHangYabiao: return levelIn(table("escort")["league"]);
        case TypeRichang: return levelIn(table("entrust"));
        case TypeWakuang: return levelIn(table("loop_award"), "open_level");
        case TypePrestige: return levelIn(table("active_info"), "npc_open");
        default: return 0;
    }
}

// Whether the player has reached the level that he needs for an NPC of this type. If not, a text tells him the level.
// The number of this text is the type of the NPC.
bool isOpenUI(int32_t level, int32_t type) {
    if (myself().lvl >= level) return true;
    Alert(language(type, level));
    return false;
}

bool isInDragonCity(int32_t type) { return type >= 600 && type <= TypeCityShop; }
// Whether an NPC of the dragon city belongs to another side than the player. The last digit of the NPC's id is the
// number of his side. The towers are open to all sides.
bool isOfOtherSide(int32_t type, int32_t npc) {
    if (!isInDragonCity(type) || type / 10 == TypeTaLou) return false;
    int32_t ownSide = myself().getLongChengIndex() - 1;
    return npc % 10 != ownSide;
}

// Offers the player the services of an NPC: runs the function of a feature, or opens a panel.
void serve(int32_t type, int32_t npc) {
    if (isOfOtherSide(type, npc)) return;
    // In the dragon city the last digit of the type only numbers the NPCs of one kind.
    if (isInDragonCity(type) && type != TypeCityShop) type /= 10;
    if (type == TypeTaLou) return UIopenManager::Open({.type = "lctalou", .tag = npc});
    auto level = neededLevel(type, npc);
    if (!level || !isOpenUI(*level, type)) return;  // isOpenUI() tells the player which level he needs
    if (NpcService::serve(type, npc, MapUtil::here())) return;
    for (const PanelOfType& panel : panelsOfTypes)
        if (panel.type == type) return UIopenManager::Open({panel.key, panel.tab, panel.action});
    bool hasPage = NpcPages::has(type) || !table("npc_show")[npc].isNull();
    if (hasPage) UIopenManager::Open({"renwu", type, MenuParams::OPEN, NpcTag{type, npc}});
}

struct NpcTalkUtil : Owner {
    int32_t NpcID = 0;  // the NPC with whom the player has talked last
};

// Calls the function checkNpc() of a downloaded script, which can serve the player instead of the game. Then it returns
// true.
const PackageRule serves("ScriptViewUtil", "checkNpc");

// Starts the conversation with an NPC whom the player has reached. If the player can hand in a task to the NPC, this
// comes before all other services.
void checkNpc(int32_t npc) {
    UIopenManager::closeDialog("renwu");
    session<NpcTalkUtil>().NpcID = npc;
    const Value& row = table("robot")[std::to_string(npc)];
    if (row.isNull()) return;
    int32_t type = row.i("type");
    const Task* task = session<TaskDataManager>().getTaskByNpcID(npc);
    bool isServedByScript = serves(type, task != nullptr, npc).truthy();
    if (isServedByScript) return;
    if (task) {
        auto talk = TalkNpcVo::about(*task, npc);
        UIopenManager::Open({"npc", 0, MenuParams::OPEN, talk});
        SendEvent(Events::talknpc, talk);
    } else if (type != TypeTask) serve(type, npc);
}

const Answer talks(Hooks::checkNpc, checkNpc);

// For scripts.
const Offer<checkNpc, isOpenUI, &NpcTalkUtil::NpcID> dispatch("NpcTalkUtil");
// Opens a chest if the player can pay its price, which is a currency and an amount.
void openBoxByMoney(Value reward, int32_t npc) {
    const Value& price = reward["price"];
    if (price.size() != 2) return;
    int32_t currency = price[0].i();
    if (MoneyUtil::haveMoenyByType(price[1].d(), currency, Aloud)) SendEvent(Events::S_OpenBox, 1, npc);
}
const OfferAs services[] = {
    {"TalkView.showCom", serve},
    {"ScriptViewUtil.openBoxByMoney", openBoxByMoney},
    {"NpcTalkUtil.openBoxByMoney", [](Value reward) { openBoxByMoney(reward, session<NpcTalkUtil>().NpcID); }},
    // Offers the player what a chest, the ruins or the NPC of the teams have for him. Other NPCs are ignored. Returns
    // true for a chest, because it has no other services.
    {"ScriptViewUtil.checkNpc",
     [](int32_t type, bool, int32_t npc) {
         constexpr int32_t chest = 298, ruins = 399, teams = 760;
         if (type == chest || type == ruins || type == teams) serve(type, npc);
         return type == chest;
     }},
};

}  // namespace
