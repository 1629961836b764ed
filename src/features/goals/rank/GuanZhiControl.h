#pragma once
#include "base/value.h"
#include "net/BaseControl.h"
#include "script/session.h"

// The official ranks, which one climbs with merits. Each pays a salary a day.
struct GuanZhiContrl : BaseControl {
    enum Award { Waiting, Taken, None };

    GuanZhiContrl();
    void start() override;

    // What the next rank takes; 0 at the top.
    static int32_t needed();
    static bool canRise();
    static const Value& rankRow(int32_t rank);

    int32_t gongxunType = None;
};
