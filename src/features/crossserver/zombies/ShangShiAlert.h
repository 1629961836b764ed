#pragma once
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "sangshi_1UI.h"
#include "sangshi_2UI.h"
#include "sangshi_3UI.h"
#include "sangshi_tishiUI.h"
#include "screens/widgets/Countdown.h"

class BaseBoxpanel;
class ClipText;

// What one sees of a siege of the dead besides the scene: countdowns before they come, and how it ended.
class ShangShiAlert : public sangshi_tishiUI {
public:
    enum Kind { None, DaoJiShi, DU, OVER = 4, DIYI, DIED };  // until they come, until there are more; results

    ShangShiAlert();
    void setData(Kind kind = DaoJiShi);
    void clearAlert();
    void close(const std::string& type = {}) override;

private:
    void showTime(int64_t left);
    void ended();
    void showResult();
    void showRewarded();
    void showWave();
    static void place(UIBase3D& banner);

    const std::shared_ptr<sangshi_1UI> first_ = make<sangshi_1UI>();
    const std::shared_ptr<sangshi_2UI> more_ = make<sangshi_2UI>();
    const std::shared_ptr<sangshi_3UI> wave_ = make<sangshi_3UI>();
    ClipText &untilFirst_, &untilMore_;
    BaseBoxpanel& awards_;
    Kind alertType_ = None;
    Countdown time_{then(&ShangShiAlert::showTime)};
};
