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

static constexpr int glance = 100;              // milliseconds
static constexpr int toRead = 8, longest = 30;  // seconds

static bool isOut() { return MapUtil::isBaseScene() && mayBeLedTo(MAP_CAMP); }

WayOut::WayOut() {
    left_.overHandler(then(&WayOut::ended));
    closesWithScene(*this);
    auto settled = [this] {
        if (isOpen() && state_ == Goes) close();
    };
    auto stays = [this] {
        if (isOpen() && state_ == Goes) isOut() ? close() : begin();
    };
    for (Command<void()> nextFloor : {climbMineTower, climbTower, climbAbroad}) {
        reply(nextFloor, settled);
        unknown(nextFloor, settled);
        refused(nextFloor, stays);
    }
    // A player who lost the connection on his way out is led out when he is back.
    static constexpr Command<void()> exits[] = {Events::bigactivity_exit, leaveDungeon,     leaveBattlefield,
                                                leaveMineTower,           leaveAbroadTower, Events::s_tongtiantuichu};
    for (const Command<void()>& exit : exits) {
        refused(exit, stays);
        unknown(exit, [this, exit = &exit] {
            if (!isOut()) con.Send(*exit);
        });
    }
    refused(leaveBattleground, stays);
    unknown(leaveBattleground, [this](Asked<int32_t> battle) {
        if (!isOut()) con.Send(leaveBattleground, battle.value);
    });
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
    left_.stop();
    session<NpcPkdaojishi>().close();  // of the fight
    if (auto label = label_.lock(); label && window_.expired()) label->text(language(Texts::ended));
    doLoop(glance, &WayOut::watch);
}

// What he does by hand he goes on with.
void WayOut::watch() {
    if (ServerConfig::serverErr) return;
    if (!hasToPickUp()) return state_ == PicksUp ? count() : void();
    if (avatar().isAtRest()) SendEvent(Events::s_pickallthing);
}

// He may fight on by himself, or walk about, and must get away all the same.
bool WayOut::hasToPickUp() const { return hasSpoils() && CacheTimer::time - since_ < (seconds_ + longest) * 1000; }

// Long times are there for picking up as well.
void WayOut::count() {
    auto waited = static_cast<int>((CacheTimer::time - since_) / 1000);
    state_ = Reads;
    left_.start(std::max(seconds_ - waited, std::min(seconds_, toRead)));
    show();
}

// Who has fallen reads it over the window of the fallen.
void WayOut::show() {
    auto window = window_.lock();
    if (!window || window->isPopup()) return;
    if (myself().hp <= 0 || takeTurn(turn_, then(&WayOut::show))) {
        window->popup();
        showLeft(left_.left());
    }
}

void WayOut::ended() {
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
    left_.stop();
    clearTimer(&WayOut::watch);
    leaveTurn(then(&WayOut::show));
    session<NpcPkdaojishi>().close();
    if (auto window = window_.lock(); window && window->isPopup()) window->close(over);
}

void WayOut::showLeft(int64_t seconds) {
    auto window = window_.lock();
    if (auto label = label_.lock()) window ? label->fillIn(seconds) : label->text(language(Texts::leavesIn, seconds));
    auto& clock = session<NpcPkdaojishi>();
    if (window && window->isPopup()) clock.close();
    else if (!clock.parent()) clock.updatetime(static_cast<int>(seconds), NpcPkdaojishi::Clock);
}

static const Controller<WayOut> wayOut;
