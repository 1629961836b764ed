#pragma once
#include "gamedata/GameStatic.h"
#include "screens/Column.h"
#include "screens/panels/events.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/events.h"
#include "script/session.h"
#include "session/hud/MinMap3d.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingSprite.h"

// The frame with the player's target at the upper edge of the main screen: a boss or another player. While it is shown,
// the buttons of activities are folded, because they need the same place. If the player unfolds them or opens a panel,
// the frame is hidden.
template <class Layout, class Data> class TargetFrame : public Layout {
public:
    TargetFrame() {
        showIfChosen();
        for (EventOf<bool> change : {Events::MObileHideRightUp, Events::mobiletask_show})
            this->addEvent(change, [this](bool) { showIfChosen(); });
        standInColumn(*this, Rank::Target, Anchor::Near, 8);
    }

protected:
    // Shows the present state of the target. It is called five times a second.
    virtual void refresh(Data& data) = 0;

    bool isChosen(const AnData* target) const { return id_ == (target ? target->id : 0); }
    // Changes the target; null removes it. The events of the target are raised for each of its wounds too, so a call
    // with the same target does nothing.
    void choose(const AnData* target) {
        if (isChosen(target)) return;
        bool hadTarget = id_ != 0;
        id_ = target ? target->id : 0;
        bool hasTarget = id_ != 0;
        if (hasTarget && !hadTarget) session<MinMap3d>().showRightView(false, false);
        if (!hasTarget && hadTarget) session<MinMap3d>().autoThis();
        showIfChosen();
        if (!hasTarget) return this->clearTimer(&TargetFrame::follow);
        this->doLoop(200, &TargetFrame::follow);
        follow();
    }
    // The data of the target, or null when it has left the scene.
    Data* target() const {
        auto* thing = dynamic_cast<Animal*>(session<ThingSprite>().getThing({AnKind::T_THING, id_}));
        return thing ? dynamic_cast<Data*>(&thing->anData()) : nullptr;
    }

private:
    void showIfChosen() {
        bool isCovered = session<GameStatic>().isUnfolded || UIopenManager::isOpenModule();
        Layout::visible(id_ && !isCovered);
    }
    void follow() {
        if (Data* data = target()) refresh(*data);
        else choose(nullptr);
    }

    int64_t id_ = 0;  // of the target; 0 for none
};
