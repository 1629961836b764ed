#pragma once
#include "gamedata/DateUtil.h"
#include "screens/widgets/Countdown.h"
#include "velm/UILabel.h"

// How long until a day after the server's opening begins: on one label at a time, which is hidden from then on.
class JieFengTimeFuc : public Owner {
public:
    void setInit(UILabel& label, int32_t day) {
        int64_t left = (day - 1) * int64_t{24 * 60 * 60} - DateUtil::opedDayNum();
        clearFuct();
        label.visible(left > 0), label.fillIn();
        if (left <= 0) return;
        count_ = make<Countdown>(label, DateUtil::getPeriodTimes);
        count_->overHandler(then([shown = &label] { shown->visible(false); }));
        count_->start(left);
    }
    void clearFuct() { count_.reset(); }

private:
    std::shared_ptr<Countdown> count_;
};
