#pragma once
#include "velm/UIBase3D.h"

class GameClip2D;
class Mloading;
class UILabel;

// The loading screen of a scene. It shows the progress, and takes all taps, so that nothing below it can be used.
class ScenceLoading : public UIBase3D {
public:
    ScenceLoading();

    void Show();
    void showProgress2(int percent, const std::string& text);
    const std::string& getlables() const;
    // Closes the loading screen. For the first scene after the start of the game, it first shows an animation for a
    // second.
    void close();
    void updateLayout() override;

private:
    void closed();

    const std::shared_ptr<Mloading> loadprops_;
    UILabel& textlab_;
    std::shared_ptr<GameClip2D> clip_;  // the animation for the first scene after the start of the game; later null
};
