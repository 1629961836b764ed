#pragma once
#include "features/crossserver/castle/messages.h"
#include "net/BaseControl.h"

#include <optional>

// The war of leagues, whose servers share ten maps (MapUtil::isGuoZhan) and another castle of this name.
class GuoZhanControl : public BaseControl {
public:
    GuoZhanControl();

    // Only scripts ask.
    void s_tolvekBazhu() { con.Send(102270); }
    void send_exitTolVeK() { con.Send(100529); }
    void send_dengjidata() { con.Send(102272); }
    void send_GuoZhanRefreshShangCheng() { con.Send(100957); }
    void send_GuoZhanBuyShangCheng(int32_t offer) { con.Send(100955, offer); }
    void send_GuoZhanJiFen() { con.Send(100958); }
    void send_ShengWangData() { con.Send(100953); }

    int32_t openTime = 0, lianFuTime = 0;
    std::vector<int32_t> servers;
    std::optional<GuoZhanTVKVO> tolvekvo;  // who holds the castle
};
