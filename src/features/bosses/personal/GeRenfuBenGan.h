#pragma once
#include "base/value.h"
#include "features/bosses/messages.h"
#include "net/BaseControl.h"

// Bosses that one fights alone, each a few times a day. They are dungeons: rows of the table "duplicate".
class GeRenfuBenGan : public BaseControl {
public:
    GeRenfuBenGan();
    void start() override { con.Send(102113); }

    struct Boss {
        int32_t id;
        const Value* row;
    };
    // Those that are for the player, the ones for his privileges first and what is done last.
    std::vector<Boss> listArr() const;

    static int32_t finishNum(int32_t id);  // times that he has beaten it today
    static bool isOver(const Boss& boss) { return finishNum(boss.id) >= boss.row->i("times"); }
    // His privileges are enough; and all else that he needs is there.
    static bool isAllowed(const Value& row);
    static bool canEnter(const Boss& boss);
    bool isGerenBoo() const;

private:
    std::vector<Boss> all_, vipBossdata_;  // the second only for VIPs, from the lowest level
};
