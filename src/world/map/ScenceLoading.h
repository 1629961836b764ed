#pragma once
#include "velm/UIBase3D.h"

class GameClip2D;
class Mloading;
class UILabel;

// Covers the whole screen while a scene is loaded, and says how far it is. What lies below it is out of reach.
class ScenceLoading : public UIBase3D {
public:
    ScenceLoading();

    void Show();
    void showProgress2(int percent, const std::string& text);
    const std::string& getlables() const;
    // The scene can be used.
    void close();
    void updateLayout() override;

private:
    void closed();

    const std::shared_ptr<Mloading> loadprops_;
    UILabel& textlab_;
    std::shared_ptr<GameClip2D> clip_;  // only for the first scene of a run
};
