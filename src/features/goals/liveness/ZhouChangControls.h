#pragma once
#include "features/goals/liveness/messages.h"
#include "net/BaseControl.h"
#include "script/session.h"

class Value;

// The challenges of the week: each has a few tasks, and an award that can be taken at several steps.
class ZhouChangControls : public BaseControl {
public:
    enum Step { OutOfReach = -1, Reached, Taken };

    ZhouChangControls();
    void start() override { sendZhouInfo(); }
    void sendZhouInfo() { con.Send(102507); }
    void sendZhouAward(int32_t entry, int32_t step) { con.Send(102508, entry, step); }
    void sendTijiao(int32_t entry, int32_t task, const std::vector<int32_t>& slots) {
        con.Send(102509, entry, task, slots);
    }

    static const Value& getData();  // this week's challenges
    int32_t done(int32_t entry, int32_t task) const;
    int32_t step(int32_t entry, int32_t step) const;
    // The step that can be taken, or nothing.
    const Value* due(int32_t entry) const;

    bool zhouTishi = false;
    int32_t wanums = 0, maxnums = 0;  // tasks that are done, and all

private:
    void came(const WeekState& state);
    void count();

    WeekState ZhouData{};
};
