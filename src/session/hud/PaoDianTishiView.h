#pragma once
#include "diaoxiangUI.h"
#include "screens/panels/Here.h"

// The window that shows how much experience the player gets by worshipping the statue (膜拜) in the throne hall. It
// appears with the first gain, until the player closes it.
class PaoDianTishiView : public diaoxiangUI {
public:
    PaoDianTishiView();

    int32_t beishu = 1;     // the factor by which the usual experience is multiplied
    Here<int64_t> isMobai;  // the experience that the player has got in this scene
    void upDateText();

private:
    const std::string rateText_ = rateLabel.text(), factorText_ = factorLabel.text(), gainedText_ = gainedLabel.text();
    Here<bool> isClosed_;  // the player has closed the window in this scene
};
