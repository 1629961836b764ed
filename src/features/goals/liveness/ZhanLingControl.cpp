/*
 * Keeps the battle pass state as the server last sent it and works out which awards are due.
 * Events trigger the requests; a full answer replaces the state, a fight message changes only
 * experience and tier, and both then send r_zhanglingallinfo to listeners.
 */
#include "features/goals/liveness/ZhanLingControl.h"

#include "base/lists.h"
#include "features/goals/liveness/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Period.h"
#include "screens/panels/rules.h"
#include "session/hud/events.h"
#include "world/replication/updates.h"

ZhanLingControl::ZhanLingControl() {
    request(Events::s_zhangling_buytime, 101140);
    addEvent(Events::s_zhanglingallinfo, &ZhanLingControl::ask);
    addEvent(Events::s_zhanlingaward, [this](int32_t type, int32_t level) { claim({type, level}); });
    reply(501136, *this, &ZhanLingControl::cameAll);
    reply(501137, [] { SendEvent(Events::r_zhanlingaward); });
    // This answer's content isn't read; asking again brings the whole state through cameAll().
    reply(501140, [this] { ask(); });
}

const Value& ZhanLingControl::rows() { return Period::rows(table("fighting_exp"), DateUtil::Mydays()); }

// Levels are indexes into rows(), from 0. The claimed list comes first, so a taken award stays
// Claimed whatever the experience. If a level needs 100, 99 gives OutOfReach and 100 Claimable.
// The tier isn't checked here; callers use isUnlocked().
ZhanLingControl::Award ZhanLingControl::award(int level, bool isSecond) const {
    if (has(isSecond ? now.cqarr : now.yzarr, level)) return Claimed;
    return static_cast<double>(now.exp) >= rows()[level].d("exp") ? Claimable : OutOfReach;
}

bool ZhanLingControl::anyDue(bool isSecond) const {
    for (int level = 0; level < static_cast<int>(rows().size()); ++level)
        if (award(level, isSecond) == Claimable) return true;
    return false;
}

void ZhanLingControl::changeExp(int64_t exp, int32_t opstate) {
    now.exp = exp, now.opstate = opstate;
    SendEvent(Events::r_zhanglingallinfo);
}

void ZhanLingControl::cameAll(const PassState& state) {
    now = state;
    SendEvent(Events::r_zhanglingallinfo);
}

namespace {

const OnFight experience(36, [](PlayerData&, int32_t, int32_t, int32_t opstate, int64_t exp) {
    session<ZhanLingControl>().changeExp(exp, opstate);
});

const RedDot waits("huoyuedu", 3, [] {
    auto& control = session<ZhanLingControl>();
    return control.anyDue(false) || control.anyDue(true);
});
const Controller<ZhanLingControl> zhanLingControl;

}  // namespace
