#pragma once
#include "features/dungeons/messages.h"
#include "net/BaseControl.h"

// The miner who digs for the player, and the tower of floors that miners are afraid of.
class GuajiControl : public BaseControl {
public:
    GuajiControl();
    void start() override {
        con.Send(103101);
        s_data();
    }

    void s_data() { con.Send(102311, int32_t{1}); }
    void sendBuy(int32_t kind) { con.Send(102312, kind); }
    void sendPaiqian(int32_t kind) { con.Send(102315, kind); }
    void sendBuyHZC() { con.Send(102301); }
    void s_enter() { con.Send(103102); }
    void s_next() { con.Send(103103); }
    void s_exit() { con.Send(103104); }

    bool TIshi = false;  // goods wait to be collected

private:
    void minerCame(const Miner& miner);
    void nextFloor();
};
