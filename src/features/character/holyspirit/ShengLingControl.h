#pragma once
#include "base/value.h"
#include "net/BaseControl.h"
#include "session/session.h"

// The holy spirits: each place where equipment is worn has a level, which adds a share to what is worn there.
struct ShengLingControl : BaseControl {
    static constexpr int places = 11, without = 10;  // the medal has none

    ShengLingControl();
    void req_ShengLingUpgrade(int32_t place) { con.Send(101147, place); }

    int32_t levelOf(int32_t place) const { return levels_[static_cast<size_t>(place)]; }
    static const Value& rowOf(int32_t level);
    bool canRise(int32_t place) const;
    bool checkShengLingCanUpgrade() const;
    int32_t share() const;  // all places together, in per cent

private:
    std::array<int32_t, places + 1> levels_{};
};
