#include "gamedata/DateUtil.h"
#include "gamedata/Offers.h"
#include "gamedata/Recharges.h"
#include "screens/panels/ActivityTime.h"
#include "screens/panels/buttons.h"
#include "screens/panels/rules.h"
#include "script/Offer.h"

namespace {

using All = XinHuoDongGanS;

const All& all() { return session<All>(); }
template <int32_t group> bool runs() { return !all().ActByTypeOver(group); }
template <int32_t group> bool waits() { return all().hasDot(group); }
template <int32_t id> bool isOn() { return all().ActivityHave(id); }
template <int32_t id> bool isLeft() { return !all().isAllTaken(id); }
template <int32_t id> bool isDue() { return all().sateByHid(id); }

// Nobody rents a worse one than he has.
bool isBetterLeft() {
    auto weapons = all().getOtherHDArr(All::shenqiZuLinId);
    return !weapons.empty() && all().ActivityHave(All::shenqiZuLinId) &&
           all().stateOf(All::shenqiZuLinId, weapons.back().kindex) < XinHuoDong::Taken;
}

// A button of the main screen that leads to activities, by its key: it is there while something of them is left, and
// has a dot when something can be taken.
struct Entrance {
    Entrance(const char* key, bool (*runs)(), bool (*waits)()) {
        Running(key, runs);
        RedDot(key, waits);
    }
};
const RedDot welfare("fuli", [] { return all().allGan(); });
const RedDot cards("yuekatouzi", Recharges::LicaiTouBoo);
const Entrance entrances[] = {
    {"hefu", [] { return DateUtil::isHeOrOpen() && runs<All::Merge>(); }, waits<All::Merge>},
    {"nvsheng", runs<All::Goddess>, waits<All::Goddess>},
    {"zhuanxiang", runs<All::Exclusive>, waits<All::Exclusive>},
    {"zanzhuchongzhi", runs<All::Sponsor>, waits<All::Sponsor>},
    {"czjijin", [] { return !Recharges::tzYueKaOverBoo(); }, Recharges::tzYueKaBoo},
    {"zhuanpan", [] { return !Offers::YBzhuanOver(); }, Offers::YBzhuanBoo},
    {"choujiang", [] { return !Offers::ZhuanPanOver(); }, Offers::ZhuanBooGan},
    {"lianxuchongzhi2", isLeft<All::leijiCZId>, isDue<All::leijiCZId>},
    {"shengqizulin", isBetterLeft, isDue<All::shenqiZuLinId>},
    {"shengqijihuo", isLeft<All::shenqiZuLing2Id>, isDue<All::shenqiZuLing2Id>},
    {"shoucangsh", isOn<All::ShenZhuangId>, isDue<All::ShenZhuangId>},
    {"mianfeisz", isOn<All::MianFeiShiZhuangId>, isDue<All::MianFeiShiZhuangId>},
    {"bossshousha", isOn<All::ssBossId>, isDue<All::ssBossId>},
    {"quanminboss", [] { return isLeft<All::QuanBossId>() || isLeft<All::QuanBossXiYouId>(); },
     [] { return all().isAnyDue(All::QuanBossId) || all().isAnyDue(All::QuanBossXiYouId); }},
    {"xinshouchong", [] { return Recharges::shouchon() != Recharges::Over; },
     [] { return Recharges::shouchon() == Recharges::Due; }},
    {"meirichongzhi", [] { return Recharges::shouchon() == Recharges::Over && all().ActivityHave(All::dayChongzhiId); },
     Recharges::meiczBoo},
};

const OfferAs rentalOver("XinHuoDongGanS.shenqiZuLinOverBoo", [] { return !isBetterLeft(); });

template <int32_t id> std::string timeLeft() { return ButtonCaption::timeLeft(activityLeft(id)); }
const ButtonCaption times[] = {
    {"suffer", timeLeft<All::lianzhi>},
    {"zhuanpan", timeLeft<All::ybZhuan>},
    {"czjijin", [] { return ButtonCaption::timeLeft(Recharges::timeToInvest()); }},
    {"choujiang", [] { return ButtonCaption::timeLeft(activityLeft(Offers::runningWheel())); }},
};

}  // namespace
