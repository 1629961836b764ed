#pragma once
#include "gamedata/DateUtil.h"
#include "screens/widgets/Countdown.h"
#include "velm/UILabel.h"

// How long until a day after the server's opening begins: on one label at a time, which is hidden from then on.
class JieFengTimeFuc : public Owner {
public:
    void setInit(UILabel& label, int32_t day) {
        count_ = make<Countdown>(label.then([shown = &label](int64_t left) {
            shown->visible(left > 0);
            shown->fillIn(DateUtil::getPeriodTimes(left));
        }));
        count_->start((day - 1) * int64_t{24 * 60 * 60} - DateUtil::opedDayNum());
    }
    void clearFuct() { count_.reset(); }

private:
    std::shared_ptr<Countdown> count_;
};
