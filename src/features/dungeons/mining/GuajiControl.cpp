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

// Connects the commands and messages of the miner and of the miners' tower.
GuajiControl::GuajiControl() {
    // The player has hired his miner or sent him out, so the miner's state is asked for again.
    reply({hireMiner, dispatchMiner}, [this] { s_data(); });
    reply(askMine, *this, &GuajiControl::minerCame);

    // The server has sent the highest floor of the tower that the player has cleared.
    reply(askMineFloor, [this](int32_t clearedFloor) {
        bool hasChanged = session<GameStatic>().currTTT != clearedFloor;
        session<GameStatic>().currTTT = clearedFloor;
        // If the connection was lost while the player cleared a floor, the client learns of it only here.
        bool isInTower = MapUtil::here() == Map_WKTTT && session<MapData>().sceneReady;
        if (hasChanged && isInTower) nextFloor();
    });

    // The player goes to the next floor.
    reply(climbMineTower, *this, &GuajiControl::nextFloor);
    // The connection was lost before the answer came, so the command is sent again.
    unknown(climbMineTower, [this] {
        if (MapUtil::here() == Map_WKTTT) s_next();
    });

    // The end of the fight for a floor: a victory or a defeat.
    reply(mineTowerCleared, [] {
        SendEvent(Events::upwkttt_killok);
        ++session<GameStatic>().currTTT;
    });
    reply(mineTowerFailed, [] {
        fight().stophook();
        UIopenManager::Open({"TongTianTaShiBai", 0, MenuParams::OPEN});
    });
}

// The server doesn't report new finds of the miner, so the client asks again when the next one is due, or when the
// miner has finished.
void GuajiControl::minerCame(const Miner& miner) {
    TIshi = !miner.goods.empty();
    SendEvent(Events::rNpcGuajiData, 1, miner.lvl, miner);
    const Value& terms = table("hook_wk")[1];
    int32_t duration = terms["kg_time"][miner.lvl - 1].i();
    int32_t secondsForFind = std::max(terms["time_rate"][miner.lvl - 1].i(), 1);
    int32_t secondsDug = -GlobalConfig::daojishi(miner.time);
    if (secondsDug >= duration) return;
    int32_t toNextFind = secondsForFind - secondsDug % secondsForFind, toEnd = duration - secondsDug;
    doOnce(std::min(toNextFind, toEnd) * 1000, &GuajiControl::s_data);
}

// The player goes to the next floor of the miners' tower. He stays in the same scene, whose ground is drawn anew.
void GuajiControl::nextFloor() {
    session<MapSprite>().maplayer2.restId(MapUtil::getEnterid());
    session<MapData>().since = GlobalConfig::serverSeconds();
    SendEvent(Events::update_wkttt);
}

static const Controller<GuajiControl> guajiControl;
static const RedDot goods("TongTianTa", 0, [] { return session<GuajiControl>().TIshi; });

// For scripts, which expect the finds as a list of items and a list of their counts.
static const ScriptDetails found({"rNpcGuajiData"}, [](const ScriptArgs& values) {
    auto items = std::make_shared<ScriptList>(), counts = std::make_shared<ScriptList>();
    ScriptObject& miner = *values[2].object();
    ScriptDetails::each(miner.get("goods"), [&](ScriptObject& find, int) {
        items->items.push_back(find.get("item"));
        counts->items.push_back(find.get("num"));
    });
    miner.set("item", items);
    miner.set("item_num", counts);
});
static const Offer<&GuajiControl::s_data, &GuajiControl::sendBuy, &GuajiControl::sendPaiqian, &GuajiControl::s_enter,
                   &GuajiControl::s_next, &GuajiControl::s_exit, &GuajiControl::TIshi>
    forScripts;
