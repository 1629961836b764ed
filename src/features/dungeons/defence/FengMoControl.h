#pragma once
#include "features/dungeons/defence/messages.h"
#include "gamedata/Definitions.h"
#include "net/BaseControl.h"
#include "screens/panels/Here.h"

// The seal of the demons: they come in waves, and the more of them are killed, the more it brings.
class FengMoControl : public BaseControl {
public:
    FengMoControl();
    void s_Start() { con.Send(startDefence); }
    void finishAtOnce();
    static bool isOver();  // and he is led out

    static const Value& terms() { return table("new_tafang")["other"]; }
    // What is earned, by the rate of the day.
    static int64_t scaled(int64_t amount);
    static int32_t getAwardNum(int32_t kills);  // before that
    static int64_t fragmentsFor(int32_t kills, int32_t rate = 1);
    static int64_t maxExp();        // of a whole run
    static bool isShowFengmoExp();  // whoever is too young for fragments gets experience alone
    static bool isGuided();         // the main line has sent the player here
    static bool isThanked();        // and its guard waits to thank him

    Here<int32_t> zhaoHuanShuliang;  // demons called
    Here<bool> wanMei;               // the player has paid for a perfect run
};
