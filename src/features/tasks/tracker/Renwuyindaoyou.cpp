#include "gamedata/DateUtil.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_youUI.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/TaskUtil.h"
#include "script/Offer.h"
#include "velm/UIMouseMgr.h"
#include "world/map/MapUtil.h"

namespace {

// Buttons that open panels in which the player can become stronger. They disappear when he presses anywhere.
struct Renwuyindaoyou : renwuyindao_youUI {
    Renwuyindaoyou() {
        // In the layout the name of this button is the scene and the NPC to whom the player is led.
        listen(escortButton, UIEvent::mouseDown, [this] {
            if (MapUtil::here() != MAP_DABAO_MIN) TaskUtil::exeStr("(" + escortButton.name + ",0,0)");
        });
        // The layout hides this button. Only downloaded packages that have the window "kaifu" show it.
        listen(activitiesButton, UIEvent::mouseDown, [] {
            if (DateUtil::isHeOrOpen()) alertLanguage(Texts::notYetOpen);
            else UIopenManager::Open({"kaifu"});
        });
        listen(bossesButton, UIEvent::mouseDown, [] { UIopenManager::Open({"yongzhezhilu", 2, MenuParams::OPEN}); });
    }
    void addedToStage() override { setClick(true); }
    void removedFromStage() override { setClick(false); }
    // Whether the next press anywhere closes the buttons.
    void setClick(bool closes) {
        if (closes) UIMouseMgr::stage.add(UIEvent::mouseDown, then(&Renwuyindaoyou::close));
        else UIMouseMgr::stage.remove(UIEvent::mouseDown, then(&Renwuyindaoyou::close));
    }
    void close() { removeSelf(); }
};

const Registered<Renwuyindaoyou> renwuyindaoyou;
const Offer<&Renwuyindaoyou::setClick> closing;

}  // namespace
