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

// What an NPC does for the player is the `type` of his row.
enum NpcType : int32_t {
    TypeTask = 0,
    TypeRichang = 6,
    TypeCangku = 10,
    TypeChargeDart = 11,
    TypeRoast = 22,
    TypeHuiShou = 30,
    TypeTaLou = 64,
    TypeWakuang = 366,
    TypePrestige = 364,
    TypeHangYabiao = 372,
};

struct Opens {
    int32_t type;
    const char* key;
    int tab;
    MenuParams::Action action;
};
constexpr Opens panelsOfTypes[] = {
    {3, "zb_zhuzao", 1, MenuParams::OPEN},           {4, "worldmap", 1, MenuParams::OPEN},
    {8, "paimaihang", 0, MenuParams::OPEN},          {TypeCangku, "beibao", 3, MenuParams::ACTION_AUTO},
    {29, "mobaichengzhu", 0, MenuParams::OPEN},      {TypeHuiShou, "beibao", 2, MenuParams::ACTION_AUTO},
    {62, "lczhangfang", 0, MenuParams::ACTION_AUTO}, {65, "lchuwei", 0, MenuParams::ACTION_AUTO},
    {700, "lcshop", 0, MenuParams::ACTION_AUTO},
};

// The level from which on he serves the player; nothing when he serves nobody.
std::optional<int32_t> levelOf(int32_t type, int32_t npc) {
    auto of = [](const Value& row, const char* field = "level") {
        return row.isNull() ? std::nullopt : std::optional(row.i(field));
    };
    switch (type) {
        case TypeRoast: return of(table("toast")[std::to_string(npc)]);
        case TypeChargeDart: return of(table("escort")["single"]);
        case TypeHangYabiao: return of(table("escort")["league"]);
        case TypeRichang: return of(table("entrust"));
        case TypeWakuang: return of(table("loop_award"), "open_level");
        case TypePrestige: return of(table("active_info"), "npc_open");
        default: return 0;
    }
}

// The texts of the refusals go by the types.
bool isOpenUI(int32_t level, int32_t type) {
    if (myself().lvl >= level) return true;
    Alert(language(type, level));
    return false;
}

// Each side of the dragon city has NPCs of its own, told by the last digit of their ids.
bool isOfCity(int32_t type) { return type >= 600 && type <= 700; }
bool isForeign(int32_t type, int32_t npc) {
    return isOfCity(type) && type / 10 != TypeTaLou && npc % 10 != myself().getLongChengIndex() - 1;
}

void serve(int32_t type, int32_t npc) {
    if (isForeign(type, npc)) return;
    if (isOfCity(type) && type != 700) type /= 10;
    if (type == TypeTaLou) return UIopenManager::Open({.type = "lctalou", .tag = npc});
    auto level = levelOf(type, npc);
    if (!level || !isOpenUI(*level, type)) return;
    if (NpcService::serve(type, npc, MapUtil::here())) return;
    for (const Opens& panel : panelsOfTypes)
        if (panel.type == type) return UIopenManager::Open({panel.key, panel.tab, panel.action});
    if (NpcPages::has(type) || !table("npc_show")[npc].isNull())
        UIopenManager::Open({"renwu", type, MenuParams::OPEN, NpcTag{type, npc}});
}

// With whom the player has talked last.
struct NpcTalkUtil : Owner {
    int32_t NpcID = 0;
};

const PackageRule serves("ScriptViewUtil", "checkNpc");

// The player stands before an NPC: a task that is done goes before whatever else is offered.
void checkNpc(int32_t npc) {
    UIopenManager::closeDialog("renwu");
    session<NpcTalkUtil>().NpcID = npc;
    const Value& row = table("robot")[std::to_string(npc)];
    if (row.isNull()) return;
    const Task* task = session<TaskDataManager>().getTaskByNpcID(npc);
    if (serves(row.i("type"), task != nullptr, npc).truthy()) return;
    if (task) {
        auto talk = TalkNpcVo::about(*task, npc);
        UIopenManager::Open({"npc", 0, MenuParams::OPEN, talk});
        return SendEvent(Events::talknpc, talk);
    }
    int32_t type = row.i("type");
    if (type != TypeTask) serve(type, npc);
}

const Answer talks(Hooks::checkNpc, checkNpc);

// For scripts.
const Offer<checkNpc, isOpenUI, &NpcTalkUtil::NpcID> dispatch("NpcTalkUtil");
void openBoxByMoney(Value reward, int32_t npc) {
    const Value& price = reward["price"];
    if (price.size() == 2 && MoneyUtil::haveMoenyByType(price[1].d(), price[0].i(), Aloud))
        SendEvent(Events::S_OpenBox, 1, npc);
}
const OfferAs services[] = {
    {"TalkView.showCom", serve},
    {"ScriptViewUtil.openBoxByMoney", openBoxByMoney},
    {"NpcTalkUtil.openBoxByMoney", [](Value reward) { openBoxByMoney(reward, session<NpcTalkUtil>().NpcID); }},
    {"ScriptViewUtil.checkNpc",  // whether that is all
     [](int32_t type, bool, int32_t npc) {
         constexpr int32_t chest = 298, ruins = 399, teams = 760;
         if (type == chest || type == ruins || type == teams) serve(type, npc);
         return type == chest;
     }},
};

}  // namespace
