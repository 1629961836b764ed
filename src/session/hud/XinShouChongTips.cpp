#include "session/hud/XinShouChongTips.h"

#include "gamedata/modelOf.h"
#include "gamedata/Recharges.h"
#include "gamedata/UserData.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"

XinShouChongTips::XinShouChongTips() {
    click(but_guanbi, &XinShouChongTips::close_Click);
    click(*this, [this] {
        if (isOpen) openClicUI();  // or the tap was on the X, which hears it first
    });
}

void XinShouChongTips::openClicUI() {
    close_Click();
    UIopenManager::Open({"xinshouchong"});
}

void XinShouChongTips::place(UIBase3D* button, const Value& levels) {
    int32_t now = myself().lvl;
    bool isDue = any(levels.items(), [&](const Value& level) { return level.i() == now; });
    if (isDue && level_ != now) {
        level_ = now;
        isOpen = true;
    }
    if (!button || !isOpen || Recharges::shouchon() == Recharges::Over) return void(removeSelf());
    view_clip.setSourcedata("neiguan", modelOf(myself().faction, myself().gender), true);
    button->parent()->addChild(self());
}

static const Offer<&XinShouChongTips::close_Click, &XinShouChongTips::openClicUI> tip;
static const OfferAs isTipOpen[] = {
    {"XinShouChongTips.isOpen", &XinShouChongTips::isOpen},
    {"XinShouChongTips.isOpen=", [](bool on) { session<XinShouChongTips>().isOpen = on; }},
};
