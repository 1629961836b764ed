#pragma once
#include "base/value.h"
#include "net/BaseControl.h"
#include "script/session.h"

// Talents, which the player raises with the points that he wins in fights.
struct NewTianFuControl : BaseControl {
    NewTianFuControl();
    void start() override { con.Send(103114); }
    static const Value& rowOf(int32_t level);
    bool canRise() const;

    int32_t level = -1;  // -1 before the server has told
};
