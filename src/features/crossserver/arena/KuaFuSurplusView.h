#pragma once
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "gamedata/DateUtil.h"
#include "kuafu_shengyuUI.h"
#include "screens/widgets/Countdown.h"

// At the right edge during a battle: how long it lasts, how many are left, and who leads.
class KuaFuSurplusView : public kuafu_shengyuUI {
public:
    KuaFuSurplusView();
    void data(const BattlegroundEntry& battle);
    void surplusPeople(int32_t count) { describe_num.text(std::to_string(count)); }
    void shaRenMaxUserName(const std::string& name);
    // It stays as long as the player is there, unless the type is "type".
    void close(const std::string& type = {}) override;

private:
    void showPhase();
    void over();
    void showLeader(bool on);

    int32_t battle_ = 0, begins_ = 0, ends_ = 0;  // in seconds of the server
    Countdown left_{time_num, DateUtil::getPeriodTimes4};
};
