#pragma once
#include "fangchenmitishiUI.h"

class BaseBoxpanel;

// A message that tells the player how long he may still play. Some channels limit the playing time of players whose
// real name they don't know. The button leads to the page on which he gives his name, or takes the reward for having
// done so.
//   session<WallowAlert>().alertText(text, isAsked);
class WallowAlert : public fangchenmitishiUI {
public:
    WallowAlert();
    // Shows a text. With `isAsked` the player has asked for it, and it is shown at once. Otherwise the game waits for a
    // suitable moment.
    void alertText(const std::string& text, bool isAsked = false);
    // Updates the button, because the channel has told something new about the player's real name.
    void updateState();
    void close(const std::string& type = {}) override;

private:
    enum Action { Verify, TakeAward, Close };  // what the button does

    void showWhenFree();
    void act();

    BaseBoxpanel& awards_;
    Action action_ = Close;
};
