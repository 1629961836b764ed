#pragma once
#include "animations/GameClip2D.h"
#include "jihuo1UI.h"

// Weapons and skills of legend, which one buys or gets for recharging.
class ShenQiJiHuoView : public jihuo1UI {
public:
    ShenQiJiHuoView();

    // The one of this id of the catalogue, or else the one that was chosen last.
    void showItem(int32_t cid);
    void upshenqiData() { showItem(0); }  // it was bought

private:
    void select(int index);
    void press();

    GameClip2D& halo_ = view_clip.add<GameClip2D>();
    const std::string buy_ = btn_gm.label();
    int selected_ = 0;
};
