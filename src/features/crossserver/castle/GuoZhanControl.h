#pragma once
#include "features/crossserver/castle/messages.h"
#include "features/guild/city/messages.h"
#include "net/BaseControl.h"

#include <optional>

// The war of the leagues: the servers of a league fight on ten shared maps (MapUtil::isGuoZhan) for a castle of their
// own. The game has no such war yet, but scripts can send its commands and read its data.
class GuoZhanControl : public BaseControl {
public:
    GuoZhanControl();

    // Commands for scripts.
    void s_tolvekBazhu() { con.Send(askCastleLord); }
    void send_exitTolVeK() { con.Send(leaveCastle); }
    void send_dengjidata() { con.Send(askCastleEntries); }
    void send_GuoZhanRefreshShangCheng() { con.Send(refreshLeagueShop); }
    void send_GuoZhanBuyShangCheng(int32_t offer) { con.Send(buyInLeagueShop, offer); }
    void send_GuoZhanJiFen() { con.Send(claimCitySalary); }
    void send_ShengWangData() { con.Send(raiseCity); }

    int32_t openTime = 0, lianFuTime = 0;
    std::vector<int32_t> servers;
    std::optional<GuoZhanTVKVO> tolvekvo;  // the guild that holds the league's castle; empty until the server tells it
};
