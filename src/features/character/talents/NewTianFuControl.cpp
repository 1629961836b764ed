/*
 * Keeps the talent level here and the talent points in the player's data, and replaces both when
 * the server answers. After a rise the level stays the old one until a second request has brought
 * the new one. The red dot and the combat power are worked out from this stored level.
 */
#include "features/character/talents/NewTianFuControl.h"

#include "features/character/talents/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "screens/panels/rules.h"
#include "session/hud/events.h"
#include "world/replication/events.h"

NewTianFuControl::NewTianFuControl() {
    request(Events::snewtianfudata, 103114);
    request(Events::snewtianfu_uplvl, 103115);
    reply(503114, [this](int32_t now, int32_t points) {
        // Both values are stored before the events go out, because canRise reads them.
        level = now, myself().tf = points;
        SendEvent(Events::rnewtianfudata);
        SendEvent(Events::uptianfu_gan);
    });
    reply(503115, [] {
        SendEvent(Events::rnewtianfu_uplvl);
        SendEvent(Events::snewtianfudata);  // the answer doesn't say what the level is now
    });
    addEvent(Events::upnewtianfujifen, [] { SendEvent(Events::uptianfu_gan); });
}

const Value& NewTianFuControl::rowOf(int32_t level) { return table("new_talent")[level]; }

bool NewTianFuControl::canRise() const {
    const Value& next = rowOf(level + 1);
    // While the level is still -1, `next` is row 0, so the check of `level` is what prevents a
    // rise.
    return level >= 0 && !next.isNull() && myself().tf >= next.i("sub_value");
}

namespace {

const RedDot talentsWait("juese", 4, [] { return session<NewTianFuControl>().canRise(); });
const PowerSource talents(ZhanDouLi::Talents, [] {
    return ZhanDouLi::eqZhanli(NewTianFuControl::rowOf(session<NewTianFuControl>().level)["property"]);
});
const Controller<NewTianFuControl> newTianFuControl;

}  // namespace
