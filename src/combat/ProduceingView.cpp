/*
 * Shows and removes the gathering bar, for ProduceControl and for scripts; removing it can also
 * cancel the gathering itself.
 */
#include "combat/ProduceingView.h"

#include "combat/Gathering.h"
#include "gamedata/Scenes.h"
#include "screens/Column.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "world/map/MapUtil.h"

void ProduceingView::show(Kind kind) {
    type_ = kind;
    // The view is reused, so without this the bar would start where the last gathering left it.
    upDate(0);
    standInColumn(*this, Rank::Bar, Anchor::Middle, 100);
    App::getBottom().addChild(*this);
    if (MapUtil::here() == MAP_WAKUANG) UIopenManager::Open({.type = "wakuang", .action = MenuParams::OPEN});
}

void ProduceingView::close() {
    if (!isShown()) return;
    removeSelf();
    // This sets the wanted id to 0, so a running ProduceControl::goOn ends at its next tick, where
    // close() returns early.
    if (type_ == Node) session<Gathering>().stop();
    for (const char* panel : {"vipwakuang", "wakuang"})
        if (UIopenManager::isOpen(panel)) UIopenManager::closeDialog(panel);
}
void ProduceingView::clearWashi() {
    if (type_ == BeastSoul) close();
}
static const Offer<&ProduceingView::upDate, &ProduceingView::close, &ProduceingView::clearWashi> gatheringBar;
static const OfferAs shownBar(
    "ProduceingView.show", [](ProduceingView::Kind kind) { session<ProduceingView>().show(kind); },
    ProduceingView::Node);
