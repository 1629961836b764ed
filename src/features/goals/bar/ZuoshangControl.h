#pragma once
#include "base/value.h"
#include "features/goals/bar/messages.h"
#include "net/BaseControl.h"
#include "script/session.h"

// Which goals the player has reached and taken. Some of them open a feature.
class ZuoshangControl : public BaseControl {
public:
    ZuoshangControl();
    void start() override { con.Send(102951); }

    // Nothing before the server has told.
    const ReachedGoal* getZuoshang(int32_t id) const;
    // The player has reached it and not taken it yet.
    bool OverState(int32_t id) const;
    // The first goal that is left, as its row of the table "goal"; null when all are taken.
    const Value& next() const;

private:
    std::vector<ReachedGoal> goals_;
};
