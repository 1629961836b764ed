#pragma once
#include "gamedata/DateUtil.h"
#include "screens/widgets/Countdown.h"
#include "velm/UILabel.h"

// A countdown on a label: how much time is left until a place opens. `day` is the day on which the place opens. It is
// counted from the server's opening, which is on day 1. When that day has come, the label is hidden. There is only one
// countdown of this kind: a new one replaces the last.
class JieFengTimeFuc : public Owner {
public:
    void setInit(UILabel& label, int32_t day) {
        constexpr int64_t secondsPerDay = 24 * 60 * 60;
        count_ = make<Countdown>(label.then([shown = &label](int64_t left) {
            shown->visible(left > 0);
            shown->fillIn(DateUtil::getPeriodTimes(left));
        }));
        count_->start((day - 1) * secondsPerDay - DateUtil::opedDayNum());
    }
    void clearFuct() { count_.reset(); }

private:
    std::shared_ptr<Countdown> count_;
};
