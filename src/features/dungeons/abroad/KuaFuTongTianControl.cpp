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

KuaFuTongTianControl::KuaFuTongTianControl() {
    addEvent(Events::send_kuafutongtian_next, [this](int32_t floor) { con.Send(climbAbroad, Aside{floor}); });

    reply(Events::send_kuafutongtian_info, *this, &KuaFuTongTianControl::stateCame);
    reply(Events::send_kuafutongtian_Join, [] {
        UIopenManager::closeDialog("TongTianTa");
        SendEvent(return_tong_joindatas);
    });
    refused(Events::send_kuafutongtian_Join, [] { SendEvent(return_tong_joindatas); });
    reply(Events::send_kuafutongtian_Exit, [this] { con.Send(Events::send_kuafutongtian_info); });
    reply(Events::send_kuafutongtian_saodang, [this] {
        con.Send(Events::send_kuafutongtian_info);
        SendEvent(Events::kuafu_saodang_updata);
    });
    reply(climbAbroad, *this, &KuaFuTongTianControl::nextFloor);
    reply(Events::send_kuafutongtian_RankInfo, *this, &KuaFuTongTianControl::rankingCame);
    reply(abroadCleared, [] {
        SendEvent(Events::send_kuatong_tongguan);
        open("kuafutongchenggong");
    });
    reply(abroadFailed, [] { open("kuafutongshibai"); });
}

void KuaFuTongTianControl::stateCame(const TowerState& state) {
    tongGuan = state;
    tongGuan.dangguan = std::max(state.dangguan, 1);
    bool isThere = MapUtil::here() == MAP_KFTONGTIAN;  // and fights for that very floor
    if (tongGuan.dangguan == state.maxGuan && !isThere) ++tongGuan.dangguan;
    SendEvent(Events::send_tongtianta_taskinfo);
    if (UIopenManager::isOpen("TongTianTa")) SendEvent(Events::upkuafu_tongtian_info);
}

// The ground changes under him, and all else stays.
void KuaFuTongTianControl::nextFloor(Asked<int32_t> cleared) {
    tongGuan.dangguan = cleared + 1;
    tongGuan.maxGuan = std::max(tongGuan.maxGuan, cleared.value);
    session<MapSprite>().maplayer2.restId(MapUtil::getEnterid());
    tongGuan.jointime = GlobalConfig::serverSeconds();
    if (row(tongGuan.dangguan).isNull()) return con.Send(Events::send_kuafutongtian_info);
    tongGuan.guaiwu = 0;
    for (const Value& count : row(tongGuan.dangguan)["monster_num"].items()) tongGuan.guaiwu += count.i();
    SendEvent(Events::send_tongtianta_taskinfo);
}

// The ranking has eight places at least, of which five are seen at once.
void KuaFuTongTianControl::rankingCame(AbroadRanking ranking, const Asked<AbroadRankingAsk>& asked) {
    constexpr int32_t least = 8, page = 5;
    SendEvent(Events::updatakuafu_tongrank_info, ranking.rows, ranking.total, asked);
    bool isEmpty = !ranking.total;
    if (ranking.total < least) {
        for (int32_t i = ranking.rows.empty() ? asked->from - 1 : ranking.total; i < least; ++i)
            if (ranking.rows.size() < page) ranking.rows.push_back({i + 1, 0, "无", "无", myself().faction, i + 1});
        ranking.total = least;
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
