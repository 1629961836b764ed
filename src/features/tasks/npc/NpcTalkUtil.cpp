#include "features/tasks/npc/NpcPage.h"
#include "features/tasks/npc/TalkNpcVo.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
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
};
constexpr Opens panelsOfTypes[] = {
    {3, "zb_zhuzao", 1},       {4, "worldmap", 1},       {8, "paimaihang", 0},
    {TypeCangku, "beibao", 3}, {29, "mobaichengzhu", 0}, {TypeHuiShou, "beibao", 2},
    {62, "lczhangfang", 0},    {65, "lchuwei", 0},       {700, "lcshop", 0},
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
    if (type == TypeTaLou) return UIopenManager::Open({.type = MenuParams::LCtaLou, .tag = npc});
    auto level = levelOf(type, npc);
    if (!level || !isOpenUI(*level, type)) return;
    if (NpcService::serve(type, npc, MapUtil::here())) return;
    for (const Opens& panel : panelsOfTypes)
        if (panel.type == type) return UIopenManager::Open({panel.key, panel.tab, MenuParams::OPEN});
    if (NpcPages::has(type) || !table("npc_show")[npc].isNull())
        UIopenManager::Open({MenuParams::NPCTALK, type, MenuParams::OPEN, NpcTag{type, npc}});
}

// A task that is done goes before whatever else is offered.
void talkTo(int32_t npc) {
    const Value& row = table("robot")[std::to_string(npc)];
    if (row.isNull()) return;
    const Task* task = session<TaskDataManager>().getTaskByNpcID(npc);
    if (task && (task->typeindex() == Task::T_truck || task->typeindex() == Task::T_zhixian))
        return UIopenManager::Open({MenuParams::NPCVIEW, 0, MenuParams::OPEN, TalkNpcVo{npc, *task}});
    int32_t type = row.i("type");
    if (type != TypeTask) serve(type, npc);
}

// The player has come to an NPC. A window that he has opened on his way isn't taken from him, but for the map that has
// shown it: the NPC has time until it is closed, and the player may have gone on by then.
struct Encounter : Owner {
    void begin(int32_t with) {
        for (const char* key : {MenuParams::NPCTALK, MenuParams::Maxmap}) UIopenManager::closeDialog(key);
        npc = with;
        if (UIopenManager::isOpenModule()) doOnce(untilNextTurn, &Encounter::wait);
        else clearTimer(&Encounter::wait), talkTo(npc);
    }
    void wait() {
        constexpr int near = 8;
        if (Hooks::isInview(npc, near)) begin(npc);
    }

    int32_t npc = 0;
};
const Answer talks(Hooks::checkNpc, [](int32_t npc) { session<Encounter>().begin(npc); });

}  // namespace
