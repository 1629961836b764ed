/*
 * Splits the personal bosses of the dungeon table into ordinary and VIP ones, and works out which
 * of them the player sees, in what order, and which he can enter. The server's counts go into
 * FubenDataControl, from which the sorting, the entry check and the red dot read them back.
 */
#include "features/bosses/personal/GeRenfuBenGan.h"

#include "base/lists.h"
#include "features/bosses/personal/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "session/hud/events.h"

namespace {

int32_t vipOf(const GeRenfuBenGan::Boss& boss) { return boss.row->i("vip_level"); }

// A VIP sees the boss of his level and the next one, which he could have.
bool isSeen(const std::vector<GeRenfuBenGan::Boss>& bosses, int32_t wanted) {
    // Clamping treats VIP 0 as VIP 1, and a level above the top as the top. With bosses for 1, 2
    // and 4, VIP 0 sees 1 and 2, while VIP 9 sees only 4.
    int32_t vip = session<UserData>().vipNum(), top = vipOf(bosses.back()), own = std::clamp(vip, 1, top);
    if (wanted == own) return true;
    bool hasOwn = any(bosses, [&](const auto& boss) { return vipOf(boss) == own; });
    auto next = std::ranges::find_if(bosses, [&](const auto& boss) { return vipOf(boss) > own; });
    return hasOwn && next != bosses.end() && vipOf(*next) == wanted;
}

}  // namespace

GeRenfuBenGan::GeRenfuBenGan() {
    for (const Value::Field& row : table("duplicate").fields())
        if (GameStatic::isPersonalBoss(row.key.i()))
            (row.value.i("vip_level") ? vipBossdata_ : all_).push_back({row.key.i(), &row.value});
    // isSeen needs this order: it takes the highest level from the last boss and the next one from
    // the first above the player's.
    sortBy(vipBossdata_, vipOf);
    request(Events::S_GeRenFuBenData, 102113);
    reply(502113, [](const std::vector<PersonalBoss>& counts) {
        // Stored before the event goes out, so that its listeners can read the new counts.
        for (const PersonalBoss& boss : counts) session<FubenDataControl>().count(boss.id, boss.finishNum);
        SendEvent(Events::upgerenfuben_datas);
    });
}

std::vector<GeRenfuBenGan::Boss> GeRenfuBenGan::listArr() const {
    std::vector<Boss> shown = all_;
    for (const Boss& boss : vipBossdata_)
        if (isSeen(vipBossdata_, vipOf(boss))) shown.push_back(boss);
    sortBy(shown, [](const Boss& boss) {
        constexpr int32_t ordinary = 4, done = 5;
        bool isDone = !vipOf(boss) && reachLvl(boss.row->i("level")) && isOver(boss);
        // Smaller keys stand first: tq_level 1 gives 3, 0 gives 4, and a finished boss 5. Ties go
        // by level.
        return std::pair(isDone ? done : ordinary - boss.row->i("tq_level"), boss.row->i("level"));
    });
    return shown;
}

int32_t GeRenfuBenGan::finishNum(int32_t id) {
    const DupInfoVo* today = session<FubenDataControl>().find(id);
    // No record counts as 0, so isOver alone can't tell an unbeaten boss from an unreported one.
    return today ? today->completenum : 0;
}

bool GeRenfuBenGan::isAllowed(const Value& row) {
    return session<UserData>().vipNum() >= row.i("vip_level") && myself().tequanLvl >= row.i("tq_level");
}

bool GeRenfuBenGan::canEnter(const Boss& boss) {
    const Value& row = *boss.row;
    int32_t ticket = row.i("item");
    return reachLvl(row.i("level")) && isAllowed(row) && !isOver(boss) &&
           (!ticket || heldOf(ticket) >= row.i("item_num"));
}

// Of one that the server hasn't told of nobody knows whether it is left.
bool GeRenfuBenGan::isGerenBoo() const {
    return any(listArr(), [](const Boss& boss) { return session<FubenDataControl>().find(boss.id) && canEnter(boss); });
}

static const Controller<GeRenfuBenGan> geRenfuBenGan;
static const RedDot waits(MenuParams::braveRoad, 3, [] { return session<GeRenfuBenGan>().isGerenBoo(); });
