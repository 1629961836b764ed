#pragma once
#include "renwuyindao_yabiaoUI.h"

// In the place of the tasks while the player escorts a cart: the time that is left, and what he can do.
class EscortBlock : public renwuyindao_yabiaoUI {
public:
    EscortBlock();

private:
    void refreshTime();
    void giveUp();
    void buySafety();
    void callForHelp();

    int32_t helpFrom_ = 0;  // the second of the server from which on he may call again
};
