#include "world/notices/WayOut.h"

#include "base/clock.h"
#include "config/ServerConfig.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/texts.h"
#include "script/registry.h"
#include "velm/Dialog.h"
#include "velm/UILabel.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/notices/NpcPkdaojishi.h"
#include "world/player/events.h"
#include "world/player/Player.h"

static constexpr int watchPause = 100;       // milliseconds after which it looks again for items to be picked up
static constexpr int toRead = 8;             // seconds that the player has at least to read the result
static constexpr int longestPickingUp = 30;  // seconds, in addition to those of the countdown

// Whether the player is in the open world again.
static bool isOut() { return MapUtil::isBaseScene() && mayBeLedTo(MAP_CAMP); }

// Listens to the answers to all commands that take the player to the next floor or out of the scene. If the connection
// was lost before the answer came, `unknown` is called when the player is connected again.
WayOut::WayOut() {
    countdown_.overHandler(then(&WayOut::countdownEnded));
    closesWithScene(*this);
    for (Command<void()> nextFloor : {climbMineTower, climbTower, climbAbroad}) {
        reply(nextFloor, [this] { hasGone(); });
        unknown(nextFloor, [this] { hasGone(); });
        refused(nextFloor, [this] { wasRefused(); });
    }
    static constexpr Command<void()> exits[] = {Events::bigactivity_exit, leaveDungeon,     leaveBattlefield,
                                                leaveMineTower,           leaveAbroadTower, Events::s_tongtiantuichu};
    for (const Command<void()>& exit : exits) {
        refused(exit, [this] { wasRefused(); });
        unknown(exit, [this, exit = &exit] {
            if (!isOut()) con.Send(*exit);  // the command was lost: sends it again
        });
    }
    refused(leaveBattleground, [this] { wasRefused(); });
    unknown(leaveBattleground, [this](Asked<int32_t> battle) {
        if (!isOut()) con.Send(leaveBattleground, battle.value);
    });
}

void WayOut::hasGone() {
    if (isOpen() && state_ == Goes) close();
}

// The server hasn't let the player go. If he is still in the scene of the fight, everything begins again.
void WayOut::wasRefused() {
    if (!isOpen() || state_ != Goes) return;
    if (isOut()) close();
    else begin();
}

void WayOut::open(Dialog& window, int seconds, Order way, UILabel& shown, Turn turn) {
    if (window_.lock().get() != &window) close();
    window_ = std::static_pointer_cast<Dialog>(window.self());
    turn_ = turn;
    begin(seconds, std::move(way), shown);
}

void WayOut::open(int seconds, Order way, UILabel& shown) {
    close();
    window_.reset();
    begin(seconds, std::move(way), shown);
}

void WayOut::leave(Order way, UILabel& shown) {
    constexpr int toTryAgain = 10;
    open(toTryAgain, std::move(way), shown);
    take();
}

void WayOut::begin(int seconds, Order way, UILabel& shown) {
    seconds_ = seconds;
    way_ = std::move(way);
    label_ = std::static_pointer_cast<UILabel>(shown.self());
    begin();
}

void WayOut::begin() {
    since_ = CacheTimer::time;
    pickUp();
}

void WayOut::pickUp() {
    state_ = PicksUp;
    countdown_.stop();
    session<NpcPkdaojishi>().close();  // it may still show the time of the fight
    if (auto label = label_.lock(); label && window_.expired()) label->text(language(Texts::ended));
    doLoop(watchPause, &WayOut::watchPickingUp);
}

// Lets the character pick up the items whenever he does nothing else, and starts the countdown when nothing is left.
// This goes on during the countdown, because items can still appear.
void WayOut::watchPickingUp() {
    if (ServerConfig::serverErr) return;
    if (!hasToPickUp()) {
        if (state_ == PicksUp) startCountdown();
        return;
    }
    if (avatar().isAtRest()) SendEvent(Events::s_pickallthing);
}

// Whether items still have to be picked up before the player leaves. After a time limit he doesn't wait for them any
// more, because he may go on fighting or walk about instead.
bool WayOut::hasToPickUp() const {
    double limit = (seconds_ + longestPickingUp) * 1000;
    return hasSpoils() && CacheTimer::time - since_ < limit;
}

// The time for picking up is a part of the countdown, but the player has at least eight seconds to read the result.
void WayOut::startCountdown() {
    auto waited = static_cast<int>((CacheTimer::time - since_) / 1000);
    state_ = Reads;
    countdown_.start(std::max(seconds_ - waited, std::min(seconds_, toRead)));
    showWindow();
}

// Shows the result window as soon as there is room for it. If the player is dead, it covers the window that asks him
// how to revive.
void WayOut::showWindow() {
    auto window = window_.lock();
    if (!window || window->isPopup()) return;
    bool isDead = myself().hp <= 0;
    if (isDead || takeTurn(turn_, then(&WayOut::showWindow))) {
        window->popup();
        showLeft(countdown_.left());
    }
}

// Lets the player leave. If more items have appeared, he picks them up first.
void WayOut::countdownEnded() {
    if (!hasToPickUp()) return take();
    hide();
    pickUp();
}

void WayOut::takeAnother(Order way) {
    hide();
    state_ = Goes;
    way();
}

void WayOut::close() {
    hide();
    way_ = {};
}

void WayOut::hide() {
    countdown_.stop();
    clearTimer(&WayOut::watchPickingUp);
    leaveTurn(then(&WayOut::showWindow));
    session<NpcPkdaojishi>().close();
    if (auto window = window_.lock(); window && window->isPopup()) window->close(over);
}

// Shows how many seconds are left: in the label of the result window or of the panel, and with the large clock while
// the window isn't shown.
void WayOut::showLeft(int64_t seconds) {
    auto window = window_.lock();
    auto label = label_.lock();
    if (label && window) label->fillIn(seconds);
    if (label && !window) label->text(language(Texts::leavesIn, seconds));
    auto& clock = session<NpcPkdaojishi>();
    if (window && window->isPopup()) clock.close();
    else if (!clock.parent()) clock.updatetime(static_cast<int>(seconds), NpcPkdaojishi::Clock);
}

static const Controller<WayOut> wayOut;
