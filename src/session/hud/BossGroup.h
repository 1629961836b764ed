#pragma once
#include "base/owner.h"

#include <memory>

class GameClip2D;
class NewbieView;
class youshangUI;

// The button that opens the list of bosses, with a progress bar. The bar is full when the guard of the temple's
// treasure (修罗宝藏) has appeared again. Then an arrow points to the button.
class BossGroup : public Owner {
public:
    explicit BossGroup(youshangUI& bar);
    ~BossGroup() override;

    void show(bool on);
    void opened();  // the player has tapped the button, so the arrow disappears

private:
    double progress() const;
    void updateShenMiData();

    youshangUI& bar_;
    std::shared_ptr<GameClip2D> glow_;
    std::shared_ptr<NewbieView> arrow_;
    int32_t back_ = 0;  // the server's time in seconds when the guard appears again
    bool isShown_ = true, wasFull_ = false;
};
