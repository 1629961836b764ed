#pragma once
#include "animations/GameClip2D.h"

// A circle in a window, and whoever stands in it: a player, a monster, a mount. The layout says where the circle is;
// without a skin it only keeps the room. Where the feet stand and how large the figure is follows from that.
class Podium : public Image {
protected:
    UIBase3D& feet_ = add<UIBase3D>();

public:
    GameClip2D& figure = feet_.add<GameClip2D>();

    void show(const std::string& model);        // whoever stands there already goes on
    void showOutfit(int32_t cid);               // an item that changes how somebody looks
    void celebrate(const std::string& effect);  // plays once, over the middle

protected:
    void resized() override;

private:
    std::string shown_;
};

// Lets a boss in a window strike when it is tapped.
void BossActionControl(GameClip2D& boss);
