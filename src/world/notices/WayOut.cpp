#include "world/notices/WayOut.h"

#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "script/registry.h"
#include "velm/Dialog.h"
#include "velm/UILabel.h"
#include "world/map/MapUtil.h"
#include "world/notices/NpcPkdaojishi.h"
#include "world/player/events.h"
#include "world/player/Player.h"

static constexpr int toRead = 8, lootFalls = 1000;  // seconds, and milliseconds

WayOut::WayOut() {
    left_.overHandler(then(&WayOut::ended));
    closesWithScene(*this);
}

void WayOut::open(Dialog& window, int seconds, Order way, UILabel* shown, Turn turn) {
    if (window_.lock().get() != &window) close();
    window_ = std::static_pointer_cast<Dialog>(window.self()), turn_ = turn;
    label_ = shown;
    begin(seconds, std::move(way));
    doOnce(seconds > toRead ? lootFalls : 0, &WayOut::show);
}

void WayOut::open(int seconds, Order way) {
    close();
    window_.reset();
    begin(seconds, std::move(way));
}

void WayOut::begin(int seconds, Order way) {
    way_ = std::move(way);
    session<NpcPkdaojishi>().close();  // of the fight
    left_.start(seconds);
    doLoop(lootFalls, &WayOut::pickUp);
}

// What he does by hand he goes on with.
void WayOut::pickUp() {
    if (isOpen() && session<ThingSprite>().player() && avatar().isAtRest()) SendEvent(Events::s_pickallthing);
}

// Who has fallen uses nothing, and reads it over the window of the fallen.
void WayOut::show() {
    auto window = window_.lock();
    if (!window || window->isPopup()) return;
    bool waits = left_.left() > toRead && spoilsHere() != Spoils::None;
    if (myself().hp <= 0 || isTurn(turn_, then(&WayOut::show), nullptr, !waits))
        window->popup(), showLeft(left_.left());
}

void WayOut::ended() { spoilsHere() == Spoils::Taken ? left_.start(1) : take(); }

// Until he has gone it is open: he isn't asked whether he means it.
void WayOut::takeAnother(Order way) {
    way();
    close();
}

void WayOut::close() {
    left_.stop(), clearTimer(&WayOut::pickUp), clearTimer(&WayOut::show), way_ = {};
    leaveTurn(then(&WayOut::show));
    session<NpcPkdaojishi>().close();
    if (auto window = window_.lock(); window && window->isPopup()) window->close(over);
}

void WayOut::showLeft(int64_t seconds) {
    auto window = window_.lock();
    if (label_ && window) label_->fillIn(seconds);
    auto& clock = session<NpcPkdaojishi>();
    if (label_ && window && window->isPopup()) clock.close();
    else if (!clock.parent()) clock.updatetime(static_cast<int>(seconds), NpcPkdaojishi::Clock);
}

namespace {

bool isOut() { return MapUtil::isBaseScene() && mayBeLedTo(MAP_CAMP); }

// Who lost the line on his way out is led out when he is back.
struct LostExits : BaseControl {
    LostExits() {
        for (int64_t answer : {500134, 502104, 502205, 503104, 503107, 503110})
            unknown(static_cast<int32_t>(answer), [this, answer] {
                if (!isOut()) con.Send(static_cast<int32_t>(answer) - 400000);
            });
        unknown(502254, [this](Asked<int32_t> battle) {
            if (!isOut()) con.Send(102254, battle.value);
        });
    }
};
const Controller<LostExits> lostExits;

}  // namespace
