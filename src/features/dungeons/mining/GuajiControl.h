#pragma once
#include "features/dungeons/messages.h"
#include "net/BaseControl.h"

// The player's miner, and the miners' tower. The miner digs while the player does other things. Each floor of the tower
// that the player clears makes him better.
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

    bool TIshi = false;  // whether the miner has found something that the player can collect

private:
    void minerCame(const Miner& miner);
    void nextFloor();
};
