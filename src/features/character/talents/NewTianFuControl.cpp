#include "features/character/talents/NewTianFuControl.h"

#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "screens/panels/rules.h"

NewTianFuControl::NewTianFuControl() {
    request("snewtianfudata", 103114);
    request("snewtianfu_uplvl", 103115);
    reply(503114, [this](int32_t now, int32_t points) {
        level = now, myself().tf = points;
        SendEvent("rnewtianfudata");
        SendEvent("uptianfu_gan");
    });
    reply(503115, [] {
        SendEvent("rnewtianfu_uplvl");
        SendEvent("snewtianfudata");  // the answer doesn't say what the level is now
    });
    addEvent("upnewtianfujifen", [] { SendEvent("uptianfu_gan"); });
    con.Send(103114);
}

const Value& NewTianFuControl::rowOf(int32_t level) { return table("new_talent")[level]; }

bool NewTianFuControl::canRise() const {
    const Value& next = rowOf(level + 1);
    return level >= 0 && !next.isNull() && myself().tf >= next.i("sub_value");
}

namespace {

const RedDot waiting("juese", 4, [] { return session<NewTianFuControl>().canRise(); });
const PowerSource talents(ZhanDouLi::Talents, [] {
    return ZhanDouLi::eqZhanli(NewTianFuControl::rowOf(session<NewTianFuControl>().level)["property"]);
});
const Registered<NewTianFuControl> entered;

}  // namespace
