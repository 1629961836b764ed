#pragma once
#include "base/value.h"
#include "features/welfare/treasure/events.h"
#include "features/welfare/treasure/messages.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <optional>

// Keeps the player's state in the treasure hunt (寻宝), and decides about the red dots of its window. The player draws
// items with tokens, and each draw brings points, which he exchanges for other items.
class BaozangGan : public BaseControl {
public:
    static constexpr int32_t token = 210200113;  // the item id of 寻宝令

    BaozangGan();
    void start() override { con.Send(Events::send_baozangmibao_info); }

    static int64_t tokens();
    // Whether the player has so many free draws. Only players with a privilege can use them.
    static bool isFree(int32_t draws);
    static bool isCangBoo();  // whether there are items in the warehouse
    // Whether the player can get something for free, and whether he can do that or draw.
    static bool baozangGanBoo();
    static bool isbaozanGan() { return baozangGanBoo() || tokens() > 0; }

    // The offers on a page of the exchange that are for the player, also when he has too few points.
    static std::vector<Value> rowsOf(int page);
    static bool canExchange(const Value& row);
    static bool duihuanGan(int page);         // whether the player can get an item of this page that he can use
    static bool isduiHuanBoo();               // the same for all pages
    static std::vector<std::string> pages();  // the names of the pages

    int32_t weekNum = 0;              // how often the player has drawn this week
    std::optional<MiBaoVo> mibaoOBJ;  // the secret treasure; nothing until the server has sent it
};

// The rules of the secret treasure (秘宝). The points of the treasure hunt turn its wheel, and there are rewards for a
// number of points.
struct MibaoMangeMain {
    static const Value& zhuanData() { return tier("info"); }  // a row for each turn of the wheel
    static const Value& xunbData() { return tier("award"); }  // a row for each reward
    // The pictures of the grand prize for the button on the main screen and for the page. Empty if there is none.
    enum Picture : size_t { OnButton, OnPage };
    static std::string picture(Picture where);
    static int32_t cnums();  // the number of turns that are left
    // The turns and rewards that the player can have now, but not any more when he has spent so many points.
    struct Lost {
        int32_t turns = 0, rewards = 0;
    };
    static Lost lostBySpending(int32_t points);
    // Whether the player has won all prizes. Each turn brings one.
    static bool iszuidaMax() { return mibao() && mibao()->awarAll.size() >= zhuanData().size(); }
    static bool isgou(int32_t cid);            // whether the player has won this prize
    static bool singleOver(int32_t points);    // whether he has claimed the reward for so many points
    static bool singleBoogan(int32_t points);  // whether he has enough points for this reward
    static bool duihuanBoo();                  // whether he can claim any reward
    static bool isBooGan() { return mibao() && !iszuidaMax() && (cnums() > 0 || duihuanBoo()); }  // the red dot
    static std::optional<MiBaoVo>& mibao() { return session<BaozangGan>().mibaoOBJ; }
    static int32_t day();          // the days since the secret treasure began, from 1
    static int64_t secondsLeft();  // until its week ends

    // The tiers of prizes and of rewards for today, or 0 if there is none.
    static int32_t zhundang() { return todaysTier("info"); }
    static int32_t xunbdang() { return todaysTier("award"); }

private:
    static int32_t turnsWith(int32_t points);
    static int32_t todaysTier(const char* part);
    static const Value& tier(const char* part);
};
