#pragma once
#include "diaoxiangUI.h"
#include "screens/panels/Here.h"

// What it brings to worship the statue. It comes up when "r_paodianchongzhi" tells of a gain, until the player closes
// it.
class PaoDianTishiView : public diaoxiangUI {
public:
    PaoDianTishiView();

    int32_t beishu = 1;     // the gain counts so many times
    Here<int64_t> isMobai;  // gained since he came
    void upDateText();

private:
    const std::string rate_ = lab_nl.text(), times_ = lab_sj.text(), gained_ = lab_jysx.text();
    Here<bool> isClosed_;  // the next time it comes up again
};
