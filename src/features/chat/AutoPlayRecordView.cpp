#include "features/chat/AutoPlayRecordView.h"

#include "gamedata/ChatObjVO.h"
#include "velm/UIMouseMgr.h"
#include "world/player/events.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

struct {
    int32_t channel;
    FuzhuDatacontrol::Setting setting;
} constexpr autoPlay[] = {{ChatObjVO::World, FuzhuDatacontrol::RecordWorld},
                          {ChatObjVO::Guild, FuzhuDatacontrol::RecordFAMILY},
                          {ChatObjVO::Team, FuzhuDatacontrol::RecordTeam},
                          {ChatObjVO::Near, FuzhuDatacontrol::RecordNearby}};

}  // namespace

bool AutoPlayRecordView::autoPlays(int32_t channel) {
    return any(autoPlay, [&](const auto& row) { return row.channel == channel && FuzhuDatacontrol::arr[row.setting]; });
}

AutoPlayRecordView::AutoPlayRecordView(const UIBase3D& opener) : opener_(opener) {
    for (size_t i = 0; i < boxes_.size(); ++i)
        click(*boxes_[i], [this, i] {
            FuzhuDatacontrol::arr[autoPlay[i].setting] = boxes_[i]->selected();
            SendEvent(Events::s_savefuzhudata);
        });
    click(btn_you, [this] { removeSelf(); });
}

void AutoPlayRecordView::addedToStage() {
    for (size_t i = 0; i < boxes_.size(); ++i) boxes_[i]->selected(FuzhuDatacontrol::arr[autoPlay[i].setting]);
    UIMouseMgr::stage.add(UIEvent::mouseUp, then(&AutoPlayRecordView::tapped));
}

void AutoPlayRecordView::removedFromStage() {
    UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&AutoPlayRecordView::tapped));
}

// A tap beside it closes it; its button does that by itself.
void AutoPlayRecordView::tapped(const UIMouseEvent& event) {
    if (!event.isOver(*this) && !event.isOver(opener_)) removeSelf();
}
