#pragma once
#include "renwuyindao_yabiaoUI.h"

// In the place of the tasks while the player escorts a cart: the time that is left, and what he can do.
class EscortBlock : public renwuyindao_yabiaoUI {
public:
    EscortBlock();
    void isXian();  // it has begun, or the server has told something new

private:
    void refreshTime();
    void giveUp();
    void buySafety();
    void callForHelp();

    const std::string strTime_ = time.text();
    int helpPause_ = 0;  // seconds until he may call again
};
