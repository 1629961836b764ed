#pragma once
#include "features/goals/liveness/messages.h"
#include "net/BaseControl.h"
#include "script/session.h"

class Value;

// The battle pass: levels that come with its own experience, each with an award for all and one for those who have
// the second tier.
class ZhanLingControl : public BaseControl {
public:
    enum Award { Claimable = 1, OutOfReach, Claimed };

    ZhanLingControl();
    void start() override { ask(); }
    // What is awaited still is in the answer.
    void ask() {
        asked_.reset();
        con.Send(101136);
    }

    static const Value& rows();  // the levels of this season
    Award award(int level, bool isSecond = false) const;
    bool anyDue(bool isSecond) const;
    bool isUnlocked() const { return now.opstate > 0; }
    void changeExp(int64_t exp, int32_t opstate);

    // Does nothing while the answer to the last claim is awaited: answers don't say what they are about.
    void claim(const PassClaim& claim);

    PassState now{};

private:
    void cameAll(const PassState& state);
    void claimed();
    void redraw();

    std::optional<PassClaim> asked_;
};
