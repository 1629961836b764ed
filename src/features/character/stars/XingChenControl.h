#pragma once
#include "base/value.h"
#include "features/character/stars/messages.h"
#include "net/BaseControl.h"
#include "script/session.h"

// Five constellations. Each is a star that the player wears, and that becomes the next one of its chain for points.
class XingChenControl : public BaseControl {
public:
    struct Constellation {
        int32_t part, goal;    // where the star is worn, and the goal that activates it
        const char* resource;  // in the table of where to get more
    };
    static constexpr Constellation all[] = {{15, 10011, "qinglong"},
                                            {17, 10012, "baihu"},
                                            {18, 10016, "xuanwu"},
                                            {16, 10017, "zuque"},
                                            {12, 10020, "qilin"}};

    XingChenControl();
    void start() override { con.Send(101102); }
    void sendUpLevel(int tab);

    static int32_t starOf(int tab);  // 0 before it is activated
    static const Value& rowOf(int32_t star);
    static const Value& goalOf(int tab);
    bool hasPoints(int tab) const;  // for the next star
    bool isWaiting(int tab) const;

    StarPoints points;

private:
    void offer();
};
