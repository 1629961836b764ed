#pragma once
#include "features/dungeons/defence/messages.h"
#include "gamedata/Definitions.h"
#include "net/BaseControl.h"
#include "screens/panels/Here.h"

// The seal of the demons. The player defends it against waves of demons. The more of them he kills, the larger is his
// reward, which consists of experience and fragments.
class FengMoControl : public BaseControl {
public:
    FengMoControl();
    void s_Start() { con.Send(startDefence); }
    void finishAtOnce();
    static bool isOver();  // the fight is over, and the player is about to be led out

    static const Value& terms() { return table("new_tafang")["other"]; }
    // Multiplies a reward by today's rate.
    static int64_t scaled(int64_t amount);
    static int32_t getAwardNum(int32_t kills);  // the fragments for so many kills, without today's rate
    static int64_t fragmentsFor(int32_t kills, int32_t rate = 1);
    static int64_t maxExp();  // the experience for killing all demons
    static bool
    isShowFengmoExp();        // whether the player gets only experience, because his level is too low for fragments
    static bool isGuided();   // whether the main task sends the player here
    static bool isThanked();  // whether he has done this task, and can hand it in to the guard of the seal

    Here<int32_t> zhaoHuanShuliang;  // how many demons the player has summoned
    Here<bool> wanMei;               // whether he has paid for a perfect result
};
