// Offers the class ShieldDataControl to scripts, which use it for the stock of shops and the rewards of VIPs. Features
// offer further members of this class in their own files.
#include "base/maps.h"
#include "features/mall/privileges/Privileges.h"
#include "gamedata/Mall.h"
#include "gamedata/ShopVo.h"
#include "screens/panels/events.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "world/replication/events.h"

namespace {

// Returns how many items `cid` a page of the shop has left. -1 if the number isn't limited.
int32_t leftIn(int32_t page, int32_t cid) {
    for (const auto& [key, left] : valueIn(session<Mall>().stock, page))
        if (key.first == cid && left >= 0) return left;
    return -1;
}
// Returns how many items of this kind the shop has left, on the first page that limits their number. -1 if no page
// does.
int32_t leftAnywhere(const ShopVo& offer) {
    for (const auto& [page, offers] : session<Mall>().stock)
        if (int32_t left = leftIn(page, offer.cid); left >= 0) return left;
    return -1;
}
// Returns how many items the page will have left after the player has bought the offer. -1 if the number isn't limited.
int32_t leftAfterBuying(const ShopVo& offer, int32_t page) {
    int32_t left = leftIn(page, offer.cid);
    return left < 0 ? left : left - offer.conts;
}

const OfferAs services[] = {
    {"ShieldDataControl.getShieldData", [] { return Script::getDef("ShieldDataControl"); }},
    {"ShieldDataControl.getTypeShangChengCnt", leftAfterBuying},
    {"ShieldDataControl.UpShangChengDatasArrCnt", leftAnywhere},
    {"ShieldDataControl.UPbuyShangChenCnt", [](ShopVo bought) { SendEvent(Events::s_shenmilist, bought.type); }},
    {"ShieldDataControl.bossObj", Told{[] { return session<Privileges>().bossObj(); }}},
    {"ShieldDataControl.getVipTishi", [] { return session<Privileges>().hasVipReward(); }},
    {"ShieldDataControl.upDateVIPgan", [] { SendEvent(Events::zuoshangvip1); }},
};

}  // namespace
