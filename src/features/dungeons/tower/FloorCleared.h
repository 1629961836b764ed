#pragma once
#include "screens/widgets/BaseBoxpanel.h"
#include "tongtianta_guoguanUI.h"

// The end of a fight for a floor, for the window FloorCleared.
struct FloorOver {
    std::string lvl;  // the name of the floor
    Value brought;    // the row with the reward
    int seconds = 10;
    Order next, exit;  // how the player goes to the next floor and out. `next` is empty after the last floor
};

// The window after a floor of a tower is cleared: its reward, and buttons for the next floor and for leaving. After
// some seconds the player goes on by himself. Other features open the panel "daojishi" with a FloorOver as its tag.
class FloorCleared : public tongtianta_guoguanUI {
public:
    // Until the seconds are over, only the buttons close the window.
    void close(const std::string& type = {}) override;

protected:
    explicit FloorCleared(std::string_view document = "tongtianta_guoguan");

    void begin(const FloorOver& over);

private:
    FloorOver over_;
    const std::string textForNext_ = timeLabel.text();
    const double leaveX_ = leaveButton.x();
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 3, 1, SlotLook{.big = true});
};
