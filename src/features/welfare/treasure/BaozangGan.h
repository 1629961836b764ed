#pragma once
#include "base/value.h"
#include "features/welfare/treasure/events.h"
#include "features/welfare/treasure/messages.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <optional>

// What the hunt for treasures has for the player, for its window and for the dots on the buttons that lead there.
class BaozangGan : public BaseControl {
public:
    static constexpr int32_t token = 210200113;

    BaozangGan();
    void start() override { con.Send(Events::send_baozangmibao_info); }

    static int64_t tokens();
    // Without a privilege no draw is, however many the server counts.
    static bool isFree(int32_t draws);
    static bool isCangBoo();      // something lies in the warehouse
    static bool baozangGanBoo();  // he can have something for nothing
    static bool isbaozanGan() { return baozangGanBoo() || tokens() > 0; }

    // What a page of the exchange has for the player, in its order; he may lack the points.
    static std::vector<Value> rowsOf(int page);
    static bool canExchange(const Value& row);
    static bool duihuanGan(int page);
    static bool isduiHuanBoo();
    static std::vector<std::string> pages();

    int32_t weekNum = 0;  // draws of this week
    std::optional<MiBaoVo> mibaoOBJ;
};

// The rules of the secret treasure: points turn its wheel, and bring rewards of their own.
struct MibaoMangeMain {
    static const Value& zhuanData() { return tier("info"); }  // a row for each turn
    static const Value& xunbData() { return tier("award"); }
    static std::string picture(size_t place);  // of the button that leads there, and of the page
    static int32_t cnums();                    // turns that are left
    // What he can have now, and not when he has spent so many points.
    struct Lapse {
        int32_t turns = 0, rewards = 0;
    };
    static Lapse lapsing(int32_t points);
    static bool iszuidaMax() { return mibao() && mibao()->awarAll.size() >= zhuanData().size(); }  // one for each turn
    static bool isgou(int32_t cid);
    static bool singleOver(int32_t count);
    static bool singleBoogan(int32_t count);
    static bool duihuanBoo();
    static bool isBooGan() { return mibao() && !iszuidaMax() && (cnums() > 0 || duihuanBoo()); }
    static std::optional<MiBaoVo>& mibao() { return session<BaozangGan>().mibaoOBJ; }
    static int32_t day();
    static int64_t secondsLeft();  // of its week

    // The tiers of the day; 0 when none is for it.
    static int32_t zhundang() { return today("info"); }
    static int32_t xunbdang() { return today("award"); }

private:
    static int32_t turnsWith(int32_t points);
    static int32_t today(const char* part);
    static const Value& tier(const char* part);
};
