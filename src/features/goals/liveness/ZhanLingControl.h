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
    void ask() { con.Send(101136); }

    static const Value& rows();  // the levels of this season
    Award award(int level, bool isSecond = false) const;
    bool anyDue(bool isSecond) const;
    bool isUnlocked() const { return now.opstate > 0; }
    void changeExp(int64_t exp, int32_t opstate);

    // How much there was room for, the server knows.
    void claim(const PassClaim& claim) { con.Send(101137, claim), ask(); }

    PassState now{};

private:
    void cameAll(const PassState& state);
};
