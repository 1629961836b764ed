#include "features/bosses/hub/BossTiaoZhanMangeS.h"

#include "app/GlobalConfig.h"
#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "screens/panels/SystemOpen.h"
#include "script/registry.h"

namespace {

constexpr int32_t firstBoss = 100000000;  // smaller numbers in the table are scenes

}  // namespace

BossTiaoZhanMangeS::BossTiaoZhanMangeS() {
    addEvent("boss_refresh_info",
             [this](std::optional<int32_t> kind) { con.Send(100194, kind.value_or(BossLives::Ordinary)); });
    reply(500194, [this](const BossLives& lives) {
        if (lives.kind != BossLives::Ordinary) return;
        allBossrrd_ = lives.bosses;
        SendEvent("refreshBossTiaoZhanBossData");
    });
}

std::vector<BossTiaoZhanMangeS::Entry> BossTiaoZhanMangeS::getDatarr(Set set) const {
    std::vector<Entry> all;
    for (const auto& [id, row] : table("scene_elite").fields()) {
        if (id.i() <= firstBoss || row.i("type") != set || !bossReachLvl(row["lvl_xianshi"])) continue;
        bool isKilled =
            !any(row["scene"].items(), [&](const Value& scene) { return !getDieTimeNum(id.i(), scene.i()); });
        all.push_back({id.i(), &row, isKilled});
    }
    std::ranges::stable_sort(all, {}, [set](const Entry& entry) {
        return std::pair(set == Classic && entry.isKilled, entry.row->i("sort"));
    });
    return all;
}

int32_t BossTiaoZhanMangeS::getDieTimeNum(int32_t boss, int32_t scene) const {
    for (const BossLife& life : allBossrrd_)
        for (const BossLife::Place& place : life.arr)
            if (life.id == boss && place.mapID == scene && place.lasttime > GlobalConfig::lastServerTime())
                return place.lasttime;
    return 0;
}

bool BossTiaoZhanMangeS::bossReachLvl(const Value& levels) { return levels.isNull() || !reachLvl(levels[1].i() + 1); }
bool BossTiaoZhanMangeS::bossCanlvl(const Value& levels) {
    return levels.isNull() || (reachLvl(levels[0].i()) && bossReachLvl(levels));
}

static const Registered<BossTiaoZhanMangeS> entered;
