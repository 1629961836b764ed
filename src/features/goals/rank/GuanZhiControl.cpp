/*
 * Keeps the state of the daily salary for the official ranks and works out whether the player can
 * climb. The answer to a claim, 503205, doesn't touch gongxunType but sends s_gongxunxinxi; the
 * field changes when 503206 brings a state, and up_gongxundata follows.
 */
#include "features/goals/rank/GuanZhiControl.h"

#include "features/goals/rank/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "session/events.h"
#include "session/hud/events.h"
#include "world/replication/events.h"

GuanZhiContrl::GuanZhiContrl() {
    request(Events::s_gongxunaward, 103205);
    reply(503205, [] { SendEvent(Events::s_gongxunxinxi); });
    reply(503206, [this](int32_t state) {
        gongxunType = state;
        SendEvent(Events::up_gongxundata);
    });
    addEvent(Events::r_gongxun, &GuanZhiContrl::start);
}

void GuanZhiContrl::start() { SendEvent(Events::s_gongxunxinxi); }

// The row is that of the present rank, not of the next one.
int32_t GuanZhiContrl::needed() { return table("title_point")["level_up"][myself().chenghao].i("need_gx"); }
// At the top needed() is 0, so the second test alone would hold there.
bool GuanZhiContrl::canRise() { return needed() > 0 && myself().gongxunzhi >= needed(); }
const Value& GuanZhiContrl::rankRow(int32_t rank) { return table("title_point")["title"][rank]; }

namespace {

// Whoever stands at the top isn't reminded of his salary.
const RedDot officeWaits("guanzhi", [] {
    bool isPaid = myself().chenghao > 0 && session<GuanZhiContrl>().gongxunType == GuanZhiContrl::Waiting;
    return GuanZhiContrl::canRise() || (isPaid && GuanZhiContrl::needed() > 0);
});

const Controller<GuanZhiContrl> guanZhiContrl;

}  // namespace
