// Behind ShieldDataControl.getShieldData() scripts find shops and what VIPs have. More of it stands with its features.
#include "base/maps.h"
#include "features/mall/privileges/Privileges.h"
#include "gamedata/Mall.h"
#include "gamedata/ShopVo.h"
#include "screens/panels/events.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "world/replication/events.h"

namespace {

// Of what there isn't without end; else -1.
int32_t leftIn(int32_t page, int32_t cid) {
    for (const auto& [key, left] : valueIn(session<Mall>().stock, page))
        if (key.first == cid && left >= 0) return left;
    return -1;
}
int32_t leftAnywhere(const ShopVo& offer) {
    for (const auto& [page, offers] : session<Mall>().stock)
        if (int32_t left = leftIn(page, offer.cid); left >= 0) return left;
    return -1;
}
int32_t leftBeside(const ShopVo& offer, int32_t page) {  // when he has bought it
    int32_t left = leftIn(page, offer.cid);
    return left < 0 ? left : left - offer.conts;
}

const OfferAs services[] = {
    {"ShieldDataControl.getShieldData", [] { return Script::getDef("ShieldDataControl"); }},
    {"ShieldDataControl.getTypeShangChengCnt", leftBeside},
    {"ShieldDataControl.UpShangChengDatasArrCnt", leftAnywhere},
    {"ShieldDataControl.UPbuyShangChenCnt", [](ShopVo bought) { SendEvent(Events::s_shenmilist, bought.type); }},
    {"ShieldDataControl.bossObj", Told{[] { return session<Privileges>().bossObj(); }}},
    {"ShieldDataControl.getVipTishi", [] { return session<Privileges>().hasVipReward(); }},
    {"ShieldDataControl.upDateVIPgan", [] { SendEvent(Events::zuoshangvip1); }},
};

}  // namespace
