#include "features/dungeons/abroad/KuaFuTongTianControl.h"

#include "config/GlobalConfig.h"
#include "features/dungeons/abroad/events.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/panels/UIopenManager.h"
#include "script/KeptRecord.h"
#include "script/Offer.h"
#include "script/ScriptDetails.h"
#include "script/ScriptEvents.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"

namespace {

const Refusal towerEnds(Never, {abroadFailed, abroadCleared});
const ScriptEvent<> return_tong_joindatas("return_tong_joindatas");

void open(const char* panel) {
    if (MapUtil::here() == MAP_KFTONGTIAN) UIopenManager::Open({panel, 0, MenuParams::OPEN});
}

}  // namespace

// Connects the commands of the demon tower with their answers: entering, leaving, going to the next floor, sweeping,
// and the ranking.
KuaFuTongTianControl::KuaFuTongTianControl() {
    // The player goes to the next floor. `Aside` isn't transmitted: it tells nextFloor() which floor he has cleared.
    addEvent(Events::send_kuafutongtian_next, [this](int32_t floor) { con.Send(climbAbroad, Aside{floor}); });
    reply(climbAbroad, *this, &KuaFuTongTianControl::nextFloor);

    // The player's progress.
    reply(Events::send_kuafutongtian_info, *this, &KuaFuTongTianControl::stateCame);

    // Entering and leaving the tower. Scripts wait for the event "return_tong_joindatas", also if the server refuses.
    reply(Events::send_kuafutongtian_Join, [] {
        UIopenManager::closeDialog("TongTianTa");
        SendEvent(return_tong_joindatas);
    });
    refused(Events::send_kuafutongtian_Join, [] { SendEvent(return_tong_joindatas); });
    reply(Events::send_kuafutongtian_Exit, [this] { con.Send(Events::send_kuafutongtian_info); });

    // Sweeping the cleared floors.
    reply(Events::send_kuafutongtian_saodang, [this] {
        con.Send(Events::send_kuafutongtian_info);
        SendEvent(Events::kuafu_saodang_updata);
    });

    reply(Events::send_kuafutongtian_RankInfo, *this, &KuaFuTongTianControl::rankingCame);

    // The end of the fight for a floor: a victory or a defeat.
    reply(abroadCleared, [] {
        SendEvent(Events::send_kuatong_tongguan);
        open("kuafutongchenggong");
    });
    reply(abroadFailed, [] { open("kuafutongshibai"); });
}

// The server has sent the player's progress. On the floor that he has just cleared, `dangguan` is still this floor;
// outside the tower it becomes the next one, which he can enter.
void KuaFuTongTianControl::stateCame(const TowerState& state) {
    tongGuan = state;
    tongGuan.dangguan = std::max(state.dangguan, 1);
    bool isInTower = MapUtil::here() == MAP_KFTONGTIAN;
    bool isCleared = tongGuan.dangguan == state.maxGuan;
    if (isCleared && !isInTower) ++tongGuan.dangguan;
    SendEvent(Events::send_tongtianta_taskinfo);
    if (UIopenManager::isOpen("TongTianTa")) SendEvent(Events::upkuafu_tongtian_info);
}

// The player goes to the next floor. He stays in the same scene: only the picture of the ground and the monsters
// change.
void KuaFuTongTianControl::nextFloor(Asked<int32_t> clearedFloor) {
    tongGuan.dangguan = clearedFloor + 1;
    tongGuan.maxGuan = std::max(tongGuan.maxGuan, clearedFloor.value);
    session<MapSprite>().maplayer2.restId(MapUtil::getEnterid());
    tongGuan.jointime = GlobalConfig::serverSeconds();
    const Value& floor = row(tongGuan.dangguan);
    if (floor.isNull()) return con.Send(Events::send_kuafutongtian_info);
    tongGuan.guaiwu = 0;
    for (const Value& count : floor["monster_num"].items()) tongGuan.guaiwu += count.i();
    SendEvent(Events::send_tongtianta_taskinfo);
}

// Sends the ranking to the windows. The second event fills up a short ranking with empty places: it has at least eight,
// and a page of the window shows five of them.
void KuaFuTongTianControl::rankingCame(AbroadRanking ranking, const Asked<AbroadRankingAsk>& asked) {
    constexpr int32_t leastPlaces = 8, rowsOnPage = 5;
    SendEvent(Events::updatakuafu_tongrank_info, ranking.rows, ranking.total, asked);
    bool isEmpty = !ranking.total;
    if (ranking.total < leastPlaces) {
        int32_t lastPlace = ranking.rows.empty() ? asked->from - 1 : ranking.total;
        for (int32_t place = lastPlace + 1; place <= leastPlaces && ranking.rows.size() < rowsOnPage; ++place)
            ranking.rows.push_back({place, 0, "无", "无", myself().faction, place});
        ranking.total = leastPlaces;
    }
    SendEvent(Events::updatakuafu_tongrank_info2, ranking.rows, ranking.total, ranking.own, isEmpty, asked);
}

static const Controller<KuaFuTongTianControl> kuaFuTongTianControl;
static const ScriptDetails types({"updatakuafu_tongrank_info", "updatakuafu_tongrank_info2"},
                                 [](const ScriptArgs& values) {
                                     ScriptValue type = values.back().get("type");
                                     ScriptDetails::each(values[0],
                                                         [&](ScriptObject& row, int) { row.set("type", type); });
                                 });

static const OfferAs forScripts[] = {
    {"KuaFuTongTianControl.maxGuan", Told{&KuaFuTongTianControl::maxGuan}},
    {"KuaFuTongTianControl.tongGuan",
     Told{[] { return kept(demonTower().tongGuan, [](const TowerState& state) { demonTower().tongGuan = state; }); }}},
};
