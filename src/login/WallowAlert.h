#pragma once
#include "fangchenmitishiUI.h"

class BaseBoxpanel;

// Tells the player about the limits of his time in the game, and leads him to where he gives his real name.
//   session<WallowAlert>().alertText(text, isAsked);
class WallowAlert : public fangchenmitishiUI {
public:
    WallowAlert();
    void alertText(const std::string& text, bool isAsked = false);  // at once for who has asked, else when he has time
    void updateState();
    void close(const std::string& type = {}) override;

private:
    void comeBack();
    enum Action { Verify, TakeAward, Close };
    void act();

    BaseBoxpanel& awards_;
    Action action_ = Close;
};
