#include "cangbaotu_zhinanUI.h"
#include "combat/MSkill3D.h"
#include "features/welfare/treasuremaps/CangbaotuControl.h"
#include "features/welfare/treasuremaps/events.h"
#include "gamedata/events.h"
#include "gamedata/ItemUses.h"
#include "screens/Column.h"
#include "screens/Watcher.h"
#include "screens/widgets/events.h"
#include "session/hud/MinMap3d.h"
#include "velm/ObjFilterUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/events.h"
#include "yccangbaotuUI.h"

namespace {

// The panel with the place to which the used treasure map leads. Its button sends the player there, and then digs. The
// panel shares its place on the main screen with the buttons of the activities and with the list of players nearby, so
// only one of the three is open.
struct XinCangBaoTuView : cangbaotu_zhinanUI {
    CangbaotuControl& control = session<CangbaotuControl>();

    XinCangBaoTuView() {
        visible(false);
        keepClearOf(*this, Rank::List);
        needleClip.mouseEnabled = false;
        needleClip.setSourcedata("effect", "zhinanzhen", true);
        click(digButton, &XinCangBaoTuView::walkOrDig);
        click(closeButton, [] { SendEvent(Events::show_changbaopanel, false); });
        addEvent(Events::show_changbaopanel, &XinCangBaoTuView::showMap);
        // Closes when the player opens the buttons of the activities or the list of players nearby.
        addEvent(Events::MObileHideRightUp, [this](bool areButtonsOpen) {
            if (areButtonsOpen && visible()) SendEvent(Events::show_changbaopanel, false);
        });
        follow(*this, [this] { return visible() && isNearbyShown(); }).tell([](bool areBothOpen) {
            if (areBothOpen) SendEvent(Events::show_changbaopanel, false);
        });
        addEvent(Events::player_cancemove, [this] {  // the player has stopped walking
            if (!visible() || !control.isThere()) return;
            stopNeedle(true);
            SendEvent(Events::send_cangbaotu_wabao);
        });
    }
    void showMap(bool on) {
        auto spot = control.place();
        visible(on && spot);
        if (visible()) {
            session<MinMap3d>().showRightView(false);
            hideNearby();
        }
        stopNeedle(false);
        if (spot)
            placeLabel.text(MapUtil::getScene(spot->sceneId).s("name") + "(" + std::to_string(spot->cell->x) + "," +
                            std::to_string(spot->cell->y) + ")");
    }
    void walkOrDig() {
        auto spot = control.place();
        if (!spot || control.isThere()) return control.dig();
        needleClip.play();  // the needle turns while the player is walking
        SendEvent(Events::player_automove, *spot, false, true);
    }
    // The button glows when the player has arrived.
    void stopNeedle(bool hasArrived) {
        needleClip.stop();
        ObjFilterUtil::showEffect(digButton, hasArrived);
    }
};

// The button that opens the panel again when it was closed.
struct YinCangBaoBtn : yccangbaotuUI {
    YinCangBaoBtn() {
        visible(false);
        click(mapButton, [] {
            bool hasUsedMap = session<CangbaotuControl>().place().has_value();
            if (hasUsedMap) {
                SendEvent(Events::up_cangbaotubtn_show, false);
                SendEvent(Events::show_changbaopanel, true);
            } else {  // a script has shown the button
                ItemUses::useTreasureMap();
            }
        });
        addEvent(Events::up_cangbaotubtn_show, [this](bool on) { visible(on); });
        // Visible while the panel is closed and a map is in use.
        addEvent(Events::show_changbaopanel, [this](bool on) { visible(!on && session<CangbaotuControl>().place()); });
    }
};

const Registered<XinCangBaoTuView> mapPanel;
const Registered<YinCangBaoBtn> mapPanelButton;

}  // namespace
