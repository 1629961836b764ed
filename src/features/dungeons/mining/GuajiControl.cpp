#include "features/dungeons/mining/GuajiControl.h"

#include "config/GlobalConfig.h"
#include "features/dungeons/mining/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Scenes.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "script/ScriptDetails.h"
#include "world/map/MapData.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

const Refusal mining(ByCode, {buyMiningTime, hireMiner, dispatchMiner, askMineFloor, enterMineTower, climbMineTower});
const Refusal miningNews(Never, {askMine, mineTowerFailed, mineTowerCleared});

}  // namespace

GuajiControl::GuajiControl() {
    reply({hireMiner, dispatchMiner}, [this] { s_data(); });  // hired, or sent out
    reply(askMineFloor, [this](int32_t cleared) {
        bool isNews = session<GameStatic>().currTTT != cleared;
        session<GameStatic>().currTTT = cleared;
        bool isThere = MapUtil::here() == Map_WKTTT && session<MapData>().sceneReady;
        if (isNews && isThere) nextFloor();  // the line was lost when he cleared the last one
    });
    reply(askMine, *this, &GuajiControl::minerCame);
    reply(climbMineTower, *this, &GuajiControl::nextFloor);
    unknown(climbMineTower, [this] {
        if (MapUtil::here() == Map_WKTTT) s_next();  // the answer tells which floor he is on
    });
    reply(mineTowerCleared, [] {
        SendEvent(Events::upwkttt_killok);
        ++session<GameStatic>().currTTT;
    });
    reply(mineTowerFailed, [] {
        fight().stophook();
        UIopenManager::Open({"TongTianTaShiBai", 0, MenuParams::OPEN});
    });
}

// Nobody tells when he has found something more.
void GuajiControl::minerCame(const Miner& miner) {
    TIshi = !miner.goods.empty();
    SendEvent(Events::rNpcGuajiData, 1, miner.lvl, miner);
    const Value& terms = table("hook_wk")[1];
    int32_t whole = terms["kg_time"][miner.lvl - 1].i(), find = std::max(terms["time_rate"][miner.lvl - 1].i(), 1);
    int32_t digs = -GlobalConfig::daojishi(miner.time);
    if (digs < whole) doOnce(std::min(find - digs % find, whole - digs) * 1000, &GuajiControl::s_data);
}

void GuajiControl::nextFloor() {
    session<MapSprite>().maplayer2.restId(MapUtil::getEnterid());
    session<MapData>().since = GlobalConfig::serverSeconds();
    SendEvent(Events::update_wkttt);
}

static const Controller<GuajiControl> guajiControl;
static const RedDot goods("TongTianTa", 0, [] { return session<GuajiControl>().TIshi; });

// For scripts.
static const ScriptDetails found({"rNpcGuajiData"}, [](const ScriptArgs& values) {
    auto items = std::make_shared<ScriptList>(), counts = std::make_shared<ScriptList>();
    ScriptObject& miner = *values[2].object();
    ScriptDetails::each(miner.get("goods"), [&](ScriptObject& one, int) {
        items->items.push_back(one.get("item"));
        counts->items.push_back(one.get("num"));
    });
    miner.set("item", items);
    miner.set("item_num", counts);
});
static const Offer<&GuajiControl::s_data, &GuajiControl::sendBuy, &GuajiControl::sendPaiqian, &GuajiControl::s_enter,
                   &GuajiControl::s_next, &GuajiControl::s_exit, &GuajiControl::TIshi>
    forScripts;
