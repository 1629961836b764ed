/*
 * Keeps the player's reincarnation state in step with the server. Each 500110 answer overwrites
 * level, experience, points and class totals, then raises up_lunhui_gantan so that listeners can
 * redraw. After a points request is answered, the totals are first raised locally and then
 * replaced by a freshly requested answer.
 */
#include "features/character/reincarnation/LunHuiControl.h"

#include "features/character/reincarnation/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/rules.h"
#include "session/hud/events.h"
#include "world/replication/events.h"

LunHuiControl::LunHuiControl() {
    request(Events::send_lunhui_infos, 100110);
    request(Events::send_lunhui_uplevel, 100111);
    request(Events::send_lunhui_fenpei, 100112);
    reply(500110, [this](const Reincarnation& now) {
        PlayerData& me = myself();
        me.lunlvl = now.level, me.lunexp = now.exp, me.lunpoin = now.points;
        spent = now.classes;
        // Without clearing, each answer would append three more entries.
        me.zhiyz.clear(), me.zhidk.clear();
        for (const Against& job : now.classes) me.zhiyz.push_back(job.strikes), me.zhidk.push_back(job.takes);
        SendEvent(Events::up_lunhui_gantan);
    });
    reply(500111, [] {});
    reply(500112, [this](const Asked<PointsRequest>& wish) {
        // A reset carries zeros, so the old totals stay until the new infos arrive.
        for (size_t i = 0; i < spent.size(); ++i)
            spent[i].strikes += wish->strikes[i], spent[i].takes += wish->takes[i];
        SendEvent(Events::up_lunhui_gantan);
        if (wish->kind == PointsRequest::Spend) AlertCode(10036);
        SendEvent(Events::send_lunhui_infos);  // the answer doesn't say how they are spent now
    });
    addEvent(Events::updataVitalityValue, [] { SendEvent(Events::up_lunhui_gantan); });
}

const Value& LunHuiControl::rowOf(int32_t level) { return table("lunhui")["base"][level]; }

// At level 4, row 5 must exist and the experience must reach the exp of row 4.
bool LunHuiControl::showBooGan() {
    const PlayerData& me = myself();
    return !rowOf(me.lunlvl + 1).isNull() && me.lunexp >= rowOf(me.lunlvl).i("exp");
}

namespace {

const RedDot reincarnationWaits("juese", 6, LunHuiControl::showBooGan);
const Controller<LunHuiControl> lunHuiControl;

}  // namespace
