/*
 * Keeps the star points that the server last sent, and works out from them, the worn items and the
 * tables whether a star can be activated or raised. An answer with points replaces the old ones
 * before the change is announced, so listeners read the new values. The red dots and the window
 * that opens by itself rely on the same test, isWaiting.
 */
#include "features/character/stars/XingChenControl.h"

#include "features/character/stars/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/room.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "world/entities/events.h"
#include "world/replication/events.h"

namespace {

constexpr int grace = 300;

}  // namespace

XingChenControl::XingChenControl() {
    reply(501102, [this](const StarPoints& now) {
        points = now;
        SendEvent(Events::updatexingchen);
    });
    request(Events::S_shenluUpLevel, 101103);
    reply(501103, [] {});
    addEvent(Events::updatexingchenjifen, [this] { con.Send(101102); });
    // Points don't lead to an offer, because activating a first star depends on the level and not
    // on points.
    addEvent({Events::playerlvlup, Events::up_nchangetranlvl}, [this] { doOnce(grace, &XingChenControl::offer); });
}

void XingChenControl::sendUpLevel(int tab) { SendEvent(Events::S_shenluUpLevel, starOf(tab), tab); }

int32_t XingChenControl::starOf(int tab) {
    auto star = wornAt(all[tab].part);
    return star ? star->cid : 0;
}
const Value& XingChenControl::rowOf(int32_t star) { return table("shenlu")[star]; }
const Value& XingChenControl::goalOf(int tab) { return table("goal")[all[tab].goal]; }

bool XingChenControl::hasPoints(int tab) const {
    const Value& row = rowOf(starOf(tab));
    auto place = static_cast<size_t>(tab);
    // Both kinds must suffice, and an exact match is enough: with costs of 50 and 20, 50 and 20
    // points pass, but 50 and 19 don't. A `next_id` of 0 ends the chain, whatever the points.
    return row.i("next_id") && points.first[place] >= row.i("point") && points.second[place] >= row.i("point2");
}

bool XingChenControl::isWaiting(int tab) const {
    if (!SystemOpen::PageOpen(MenuParams::XingChen, tab, false)) return false;
    int32_t star = starOf(tab);
    return star ? hasPoints(tab) && hasReached(rowOf(star).i("lvl")) : hasReached(goalOf(tab).i("level"));
}

// As long as one could be activated, its window comes by itself. The player may be in a fight or in a battle, or just
// have taken what made him rise in another window.
void XingChenControl::offer() {
    if (UIopenManager::isOpen(MenuParams::XingChen)) return;
    // The retry runs the whole function again, so a window opened meanwhile ends the offer.
    if (!isAtLeisure()) return doOnce(untilNextTurn, &XingChenControl::offer);
    // Opens the first match only. A worn star that could rise is skipped here and just gets its
    // red dot.
    for (int tab = 0; tab < static_cast<int>(std::size(all)); ++tab)
        if (!starOf(tab) && isWaiting(tab)) return UIopenManager::Open({MenuParams::XingChen, tab});
}

namespace {

template <int tab> bool isWaiting() { return session<XingChenControl>().isWaiting(tab); }
const RedDot dots[] = {{"xingchen", 0, isWaiting<0>},
                       {"xingchen", 1, isWaiting<1>},
                       {"xingchen", 2, isWaiting<2>},
                       {"xingchen", 3, isWaiting<3>},
                       {"xingchen", 4, isWaiting<4>}};
const Controller<XingChenControl> xingChenControl;

}  // namespace
