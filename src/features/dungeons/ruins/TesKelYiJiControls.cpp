/*
 * Keeps the bloodline's level as the server reports it, and works out once, in the constructor,
 * which levels belong to which skill. Entry counts go into FubenDataControl and finds are passed
 * on unstored; an event then tells the page of the ruins. Levels pass through levelCame, and
 * xuemaiBoo reads the stored one for the red dot.
 */
#include "features/dungeons/ruins/TesKelYiJiControls.h"

#include "base/lists.h"
#include "features/dungeons/FubenDataControl.h"
#include "features/dungeons/ruins/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "screens/panels/rules.h"

namespace {

const Refusal bloodlines(Silent, {501148, 501149});

}  // namespace

TesKelYiJiControls::TesKelYiJiControls() {
    request(Events::send_teskelyijifuben_info, 102111);
    request(Events::send_teskelyiji_jiluinfo, 102618);
    request(Events::send_teskelxueji_lvl, 101148);
    request(Events::send_teskelxueji_shengji, 101149);
    reply(502111, [](const std::vector<DungeonCount>& runs) {
        for (auto [id, completenum] : runs) session<FubenDataControl>().count(id, completenum);
        SendEvent(Events::updata_teskelyijifuben_info);
    });
    reply(502618, [](const std::vector<RuinsFind>& finds) { SendEvent(Events::updata_teskelyiji_jiluinfo, finds); });
    reply(501148, *this, &TesKelYiJiControls::levelCame);
    reply(501149, *this, &TesKelYiJiControls::levelCame);
    // The level stays as it was; announcing it again lets the listeners react to a refusal too.
    refused(501149, [this](int32_t) { levelCame(xuemailvl); });  // one may try again

    std::vector<int32_t> levels;
    for (const Value::Field& row : table("xuemai").fields()) levels.push_back(row.key.i());
    // Ascending order makes skillId follow the first level of each skill and keeps the lists in
    // skillDic sorted.
    std::ranges::sort(levels);
    for (int32_t level : levels) {
        int32_t skill = table("xuemai")[level].i("skill_id");
        if (skill <= 0) continue;
        if (!has(skillId, skill)) skillId.push_back(skill);
        skillDic[skill].push_back(level);
    }
}

bool TesKelYiJiControls::xuemaiBoo() const {
    // Above the last level there is no row, so the result is false whatever the player holds.
    const Value& next = table("xuemai")[xuemailvl + 1];
    return !next.isNull() && heldOf(next.i("item_id")) >= next.i("item_num");
}

void TesKelYiJiControls::levelCame(int32_t level) {
    xuemailvl = level;
    SendEvent(Events::updata_teskelxue_level, level);
}

static const Controller<TesKelYiJiControls> tesKelYiJiControls;
static const RedDot bloodline("teskelyiji", 1, [] { return session<TesKelYiJiControls>().xuemaiBoo(); });
