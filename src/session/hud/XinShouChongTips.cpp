#include "session/hud/XinShouChongTips.h"

#include "gamedata/modelOf.h"
#include "gamedata/Recharges.h"
#include "gamedata/UserData.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"

XinShouChongTips::XinShouChongTips() {
    click(closeButton, &XinShouChongTips::close_Click);
    // A tap on the closing button is also a tap on the view, but then `isOpen` is already false.
    click(*this, [this] {
        if (isOpen) openClicUI();
    });
}

void XinShouChongTips::openClicUI() {
    close_Click();
    UIopenManager::Open({"xinshouchong"});
}

// Shows the reminder below its button if the player has reached one of the levels. `button` is null while it isn't
// visible.
void XinShouChongTips::place(UIBase3D* button, const Value& levels) {
    int32_t level = myself().lvl;
    bool isReminderLevel = any(levels.items(), [&](const Value& row) { return row.i() == level; });
    if (isReminderLevel && level_ != level) {
        level_ = level;
        isOpen = true;
    }
    bool hasGift = Recharges::shouchon() != Recharges::Over;
    if (!button || !isOpen || !hasGift) {
        removeSelf();
        return;
    }
    figureClip.setSourcedata("neiguan", modelOf(myself().faction, myself().gender), true);
    button->parent()->addChild(self());
}

static const Offer<&XinShouChongTips::close_Click, &XinShouChongTips::openClicUI> reminder;
static const OfferAs isReminderOpen[] = {
    {"XinShouChongTips.isOpen", &XinShouChongTips::isOpen},
    {"XinShouChongTips.isOpen=", [](bool on) { session<XinShouChongTips>().isOpen = on; }},
};
