#pragma once
#include "base/value.h"
#include "features/character/reincarnation/messages.h"
#include "net/BaseControl.h"
#include "script/session.h"

// Reincarnation: the player's last way to grow, with experience of its own and with points against other classes.
struct LunHuiControl : BaseControl {
    LunHuiControl();
    void start() override { con.Send(100110); }
    static const Value& rowOf(int32_t level);
    static bool showBooGan();  // the next level can be had

    std::array<Against, 3> spent{};
};
