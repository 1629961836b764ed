#include "features/items/bag/messages.h"
#include "features/mall/window/messages.h"
#include "gamedata/ShopVo.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "script/registry.h"

namespace {

constexpr int32_t bought = 10037;

// Buys in the mall, and asks what is left there.
struct ShopControl : BaseControl {
    ShopVo lastBuyvo;

    ShopControl() {
        addEvent("s_shenmilist", [this](int32_t type) { con.Send(102901, type, int32_t{0}); });
        request("s_smshopdate", 101825);
        request<int32_t, int32_t>("s_buxianshi", 101826);
        addEvent("s_buy_shangcheng", [this](const ShopVo& offer) {
            lastBuyvo = offer;
            con.Send(102902, MallPurchase{offer.cid, offer.type, offer.conts, offer.MoneyType, offer.npcid, 0});
        });
        reply<Always>(502901, [](const ShopList& list) { SendEvent("updateBangYuanShangCheng", list); });
        reply<Always>(501825, [](const LimitedList& list) { SendEvent("up_xianshishopdata", list); });
        reply(501826, [] { AlertCode(bought), SendEvent("s_smshopdate"); });
        reply(502902, [this] {
            AlertCode(bought);
            Hooks::playAudio("buy");
            SendEvent(lastBuyvo.type == 7 ? Event("shenmibuyreutrn") : Event("BangYuanShopReturn"), lastBuyvo);
        });
    }
};

const Registered<ShopControl> entered;

}  // namespace
