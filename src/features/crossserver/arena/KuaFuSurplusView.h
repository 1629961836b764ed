#pragma once
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "kuafu_shengyuUI.h"

// At the right edge during a battle: how long it lasts, how many are left, and who leads.
class KuaFuSurplusView : public kuafu_shengyuUI {
public:
    KuaFuSurplusView();
    void data(const BattlegroundEntry& battle);
    void surplusPeople(int32_t count) { describe_num.text(std::to_string(count)); }
    void shaRenMaxUserName(const std::string& name);
    // It stays as long as the player is there, unless the type is "type".
    void close(const std::string& type = {}) override;
    void updateLayout() override;

private:
    void showTime();
    void tick();
    void showLeader(bool on);

    BattlegroundEntry battle_{};
};
