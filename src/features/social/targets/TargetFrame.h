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

// The frame of whom the player has chosen, in the middle above. The buttons of activities make room for it as long as
// it is there, and who unfolds them hides it, as a window does.
template <class Layout, class Data> class TargetFrame : public Layout {
public:
    TargetFrame() {
        showIfChosen();
        for (EventOf<bool> change : {Events::MObileHideRightUp, Events::mobiletask_show})
            this->addEvent(change, [this](bool) { showIfChosen(); });
        standInColumn(*this, Rank::Target, Anchor::Near, 8);
    }

protected:
    virtual void refresh(Data& data) = 0;

    bool isChosen(const AnData* one) const { return id_ == (one ? one->id : 0); }
    // Each wound of his is told as well: those it follows by itself.
    void choose(const AnData* chosen) {
        if (isChosen(chosen)) return;
        int64_t id = chosen ? chosen->id : 0;
        bool had = std::exchange(id_, id);
        if (id && !had) session<MinMap3d>().showRightView(false, false);
        if (!id && had) session<MinMap3d>().autoThis();
        showIfChosen();
        if (!id) return this->clearTimer(&TargetFrame::follow);
        this->doLoop(200, &TargetFrame::follow);
        follow();
    }
    // Nothing when it is gone.
    Data* target() const {
        auto* thing = dynamic_cast<Animal*>(session<ThingSprite>().getThing({AnKind::T_THING, id_}));
        return thing ? dynamic_cast<Data*>(&thing->anData()) : nullptr;
    }

private:
    void showIfChosen() { Layout::visible(id_ && !session<GameStatic>().isUnfolded && !UIopenManager::isOpenModule()); }
    void follow() {
        if (Data* data = target()) refresh(*data);
        else choose(nullptr);
    }

    int64_t id_ = 0;
};
