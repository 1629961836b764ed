#pragma once
#include "animations/GameClip2D.h"

// Shows a figure in a window, such as a player, a monster or a mount. The figure stands in a circle, which is the
// picture of this component. Its position and size depend on those of the circle. Without a skin the circle is
// invisible.
class Podium : public Image {
protected:
    UIBase3D& feet_ = add<UIBase3D>();

public:
    GameClip2D& figure = feet_.add<GameClip2D>();

    void show(const std::string& model);        // if this model is shown already, its animation goes on
    void showOutfit(int32_t cid);               // the model of an outfit, by its catalogue id
    void celebrate(const std::string& effect);  // plays an effect once above the figure

protected:
    void resized() override;

private:
    std::string shown_;
};

// Lets a boss in a window play its attack when the player taps it.
void BossActionControl(GameClip2D& boss);
