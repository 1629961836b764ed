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

// Where a treasure lies, and the way there. Its needle turns while the player is under way. There is room for it,
// for all activities or for the players nearby.
struct XinCangBaoTuView : cangbaotu_zhinanUI {
    CangbaotuControl& control = session<CangbaotuControl>();

    XinCangBaoTuView() {
        visible(false);
        keepClearOf(*this, Rank::List);
        zhen.mouseEnabled = false;
        zhen.setSourcedata("effect", "zhinanzhen", true);
        click(btn_wabao, &XinCangBaoTuView::dig);
        click(but_guanbi, [] { SendEvent(Events::show_changbaopanel, false); });
        addEvent(Events::show_changbaopanel, &XinCangBaoTuView::showMap);
        addEvent(Events::MObileHideRightUp, [this](bool unfolded) {
            if (unfolded && visible()) SendEvent(Events::show_changbaopanel, false);
        });
        follow(*this, [this] { return visible() && isNearbyShown(); }).tell([](bool areBoth) {
            if (areBoth) SendEvent(Events::show_changbaopanel, false);
        });
        addEvent(Events::player_cancemove, [this] {
            if (visible() && control.isThere()) {
                rest(true);
                SendEvent(Events::send_cangbaotu_wabao);
            }
        });
    }
    void showMap(bool on) {
        auto goal = control.place();
        visible(on && goal);
        if (visible()) {
            session<MinMap3d>().showRightView(false);
            hideNearby();
        }
        rest(false);
        if (goal)
            lab_10.text(MapUtil::getScene(goal->sceneId).s("name") + "(" + std::to_string(goal->cell->x) + "," +
                        std::to_string(goal->cell->y) + ")");
    }
    void dig() {
        auto goal = control.place();
        if (!goal || control.isThere()) return control.dig();
        zhen.play();
        SendEvent(Events::player_automove, *goal, false, true);
    }
    void rest(bool isThere) {
        zhen.stop();
        ObjFilterUtil::showEffect(btn_wabao, isThere);
    }
};

// Stands in for the map while that is folded.
struct YinCangBaoBtn : yccangbaotuUI {
    YinCangBaoBtn() {
        visible(false);
        click(yccangbaotu, [] {  // the same one again; a script may show the button before one was read
            if (session<CangbaotuControl>().place()) {
                SendEvent(Events::up_cangbaotubtn_show, false);
                SendEvent(Events::show_changbaopanel, true);
            } else ItemUses::useTreasureMap();
        });
        addEvent(Events::up_cangbaotubtn_show, [this](bool on) { visible(on); });
        addEvent(Events::show_changbaopanel, [this](bool on) { visible(!on && session<CangbaotuControl>().place()); });
    }
};

const Registered<XinCangBaoTuView> map;
const Registered<YinCangBaoBtn> folded;

}  // namespace
