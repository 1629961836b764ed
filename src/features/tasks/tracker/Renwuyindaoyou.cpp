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

// Ways to become stronger, until the next press anywhere.
struct Renwuyindaoyou : renwuyindao_youUI {
    Renwuyindaoyou() {
        listen(but_1, UIEvent::mouseDown, [this] {
            if (MapUtil::here() != MAP_DABAO_MIN) TaskUtil::exeStr("(" + but_1.name + ",0,0)");
        });
        listen(but_2, UIEvent::mouseDown, [] {  // for a package that has such a window, and shows it
            if (DateUtil::isHeOrOpen()) alertLanguage(Texts::notYetOpen);
            else UIopenManager::Open({"kaifu"});
        });
        listen(but_3, UIEvent::mouseDown, [] { UIopenManager::Open({"yongzhezhilu", 2, MenuParams::OPEN}); });
    }
    void addedToStage() override { setClick(true); }
    void removedFromStage() override { setClick(false); }
    void setClick(bool closes) {
        if (closes) UIMouseMgr::stage.add(UIEvent::mouseDown, then(&Renwuyindaoyou::close));
        else UIMouseMgr::stage.remove(UIEvent::mouseDown, then(&Renwuyindaoyou::close));
    }
    void close() { removeSelf(); }
};

const Registered<Renwuyindaoyou> renwuyindaoyou;
const Offer<&Renwuyindaoyou::setClick> closing;

}  // namespace
