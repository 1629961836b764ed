#include "world/notices/WayOut.h"

#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "script/registry.h"
#include "velm/Dialog.h"
#include "velm/UILabel.h"
#include "world/map/MapUtil.h"

WayOut::WayOut() {
    left_.overHandler(then(&WayOut::take));
    closesWithScene(*this);
}

void WayOut::open(Dialog& window, int seconds, Order way, UILabel* shown, Turn turn) {
    if (window_.lock().get() != &window) close();
    window_ = std::static_pointer_cast<Dialog>(window.self()), turn_ = turn;
    label_ = shown, way_ = std::move(way);
    show();
    left_.start(seconds);
}

// Who has fallen uses nothing, and reads it over the window of the fallen.
void WayOut::show() {
    auto window = window_.lock();
    if (!window || window->isPopup()) return;
    if (myself().hp <= 0 || isTurn(turn_, then(&WayOut::show))) window->popup();
}

// Until he has gone it is open: he isn't asked whether he means it.
void WayOut::takeAnother(Order way) {
    way();
    close();
}

void WayOut::close() {
    left_.stop(), way_ = {};
    leaveTurn(then(&WayOut::show));
    if (auto window = window_.lock(); window && window->isPopup()) window->close(over);
}

void WayOut::showLeft(int64_t seconds) {
    if (label_ && window_.lock()) label_->fillIn(seconds);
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
