#pragma once
#include "features/dungeons/messages.h"
#include "net/BaseControl.h"

// The miner who digs for the player, and the tower of floors that miners are afraid of.
class GuajiControl : public BaseControl {
public:
    GuajiControl();
    void start() override {
        con.Send(askMineFloor);
        s_data();
    }

    void s_data() { con.Send(askMine, int32_t{1}); }
    void sendBuy(int32_t kind) { con.Send(hireMiner, kind); }
    void sendPaiqian(int32_t kind) { con.Send(dispatchMiner, kind); }
    void sendBuyHZC() { con.Send(buyMiningTime); }
    void s_enter() { con.Send(enterMineTower); }
    void s_next() { con.Send(climbMineTower); }
    void s_exit() { con.Send(leaveMineTower); }

    bool TIshi = false;  // goods wait to be collected

private:
    void minerCame(const Miner& miner);
    void nextFloor();
};
