#pragma once
#include "net/BaseControl.h"

#include <map>

// The ruins and their bosses, and the bloodline that what they drop makes stronger.
class TesKelYiJiControls : public BaseControl {
public:
    TesKelYiJiControls();
    void start() override { con.Send(102111); }

    int32_t xuemailvl = 0;
    std::vector<int32_t> skillId;                      // as one meets them on the way up
    std::map<int32_t, std::vector<int32_t>> skillDic;  // the levels of the bloodline that make each stronger

    bool xuemaiBoo() const;  // the next level can be paid

private:
    void levelCame(int32_t level);
};
