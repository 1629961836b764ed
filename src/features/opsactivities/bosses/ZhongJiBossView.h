#pragma once
#include "animations/GameClip2D.h"
#include "features/opsactivities/window/messages.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "session/messages.h"
#include "zhongjibossUI.h"

// The last of all bosses: what it asks of whoever wants to meet it, what it leaves, and whether it is there. The
// activity's text says so: "level|station|monster".
class ZhongJiBossView : public zhongjibossUI {
public:
    ZhongJiBossView();
    void show(const ActivityVO& activity);

private:
    const Value& station() const;
    bool hasItems() const;
    void showNeeds();
    void showLife(int32_t where, const std::vector<EliteMonster>& monsters);
    void go();

    int32_t level_ = 0, station_ = 0, boss_ = 0;
    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(item0, 8, 1, SlotLook{.offx = 3});
};
