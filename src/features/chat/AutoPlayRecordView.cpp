/*
 * Ties four check boxes to flags in the shared array FuzhuDatacontrol::arr. The table autoPlay
 * pairs each channel with its flag: reset() copies the flags into the boxes, a click writes one
 * back, and autoPlays() looks a channel up. While the menu is on the stage, it also listens for
 * mouse-ups, so that a tap beside it closes it.
 */
#include "features/chat/AutoPlayRecordView.h"

#include "gamedata/ChatObjVO.h"
#include "screens/widgets/TapAway.h"
#include "script/Offer.h"
#include "velm/UIMouseMgr.h"
#include "world/player/events.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

// The setting of each channel, in the order of the boxes.
struct {
    int32_t channel;
    FuzhuDatacontrol::Setting setting;
} constexpr autoPlay[] = {{ChatObjVO::World, FuzhuDatacontrol::RecordWorld},
                          {ChatObjVO::Guild, FuzhuDatacontrol::RecordFAMILY},
                          {ChatObjVO::Team, FuzhuDatacontrol::RecordTeam},
                          {ChatObjVO::Near, FuzhuDatacontrol::RecordNearby}};

}  // namespace

static const Offer<&AutoPlayRecordView::reset> forScripts;
static const OfferProperty handler("clickCheckHandler", nullptr, [](AutoPlayRecordView& view, Callback handler) {
    view.clickCheckHandler = std::move(handler);
});

bool AutoPlayRecordView::autoPlays(int32_t channel) {
    // A channel without a row, such as Private, gives false.
    return any(autoPlay, [&](const auto& row) { return row.channel == channel && FuzhuDatacontrol::arr[row.setting]; });
}

AutoPlayRecordView::AutoPlayRecordView() {
    for (size_t i = 0; i < boxes_.size(); ++i)
        click(*boxes_[i], [this, i] {
            // Stored first, so that listeners to the event and the callback find the new value.
            FuzhuDatacontrol::arr[autoPlay[i].setting] = boxes_[i]->selected();
            SendEvent(Events::s_savefuzhudata);
            clickCheckHandler(static_cast<int32_t>(autoPlay[i].setting));
        });
    click(closeButton, [this] { removeSelf(); });
}

void AutoPlayRecordView::reset() {
    for (size_t i = 0; i < boxes_.size(); ++i) boxes_[i]->selected(FuzhuDatacontrol::arr[autoPlay[i].setting]);
}

void AutoPlayRecordView::addedToStage() {
    // The flags may have changed since the menu was last shown.
    reset();
    takeTapsBeside(*this);
    UIMouseMgr::stage.add(UIEvent::mouseUp, then(&AutoPlayRecordView::closeOnTapBeside));
}

void AutoPlayRecordView::removedFromStage() {
    // Pairs with the add in addedToStage(), because the stage is shared.
    UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&AutoPlayRecordView::closeOnTapBeside));
}

void AutoPlayRecordView::closeOnTapBeside(const UIMouseEvent& event) {
    if (UIMouseMgr::isTap(event.touchPointID) && !event.isOver(*this)) removeSelf();
}
