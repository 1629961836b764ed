#pragma once
#include "renwuyindao_yabiaoUI.h"

// Shows the escort at the left edge of the main screen, in the place of the tasks: the time that is left, and buttons
// to follow the cart, to protect it, to call the guild for help, and to give up.
class EscortBlock : public renwuyindao_yabiaoUI {
public:
    EscortBlock();

private:
    void refreshTime();
    void giveUp();
    void buySafety();
    void callForHelp();

    int32_t canCallFrom_ = 0;  // when the player can call for help again, as the server's time in seconds
};
