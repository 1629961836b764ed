#include "gamedata/DateUtil.h"
#include "gamedata/Offers.h"
#include "gamedata/Recharges.h"
#include "screens/panels/ActivityTime.h"
#include "screens/panels/buttons.h"
#include "screens/panels/rules.h"
#include "script/Offer.h"

namespace {

using All = XinHuoDongGanS;

// Conditions for the buttons. The first two are for a group of activities, the others for a single activity.
const All& all() { return session<All>(); }
template <int32_t group> bool isGroupRunning() { return !all().ActByTypeOver(group); }
template <int32_t group> bool hasGroupDot() { return all().hasDot(group); }
template <int32_t id> bool isRunning() { return all().ActivityHave(id); }
template <int32_t id> bool hasRewardsLeft() { return !all().isAllTaken(id); }
template <int32_t id> bool hasDot() { return all().sateByHid(id); }

// Whether the player can still rent an artifact that is better than his. The last one in the list is the best.
bool isBetterArtifactLeft() {
    auto artifacts = all().getOtherHDArr(All::shenqiZuLinId);
    if (artifacts.empty() || !all().ActivityHave(All::shenqiZuLinId)) return false;
    return all().stateOf(All::shenqiZuLinId, artifacts.back().kindex) < XinHuoDong::Taken;
}

// A button of the main screen that opens activities, by the key of its panel: when it is shown, and when it has a red
// dot.
struct Entrance {
    Entrance(const char* key, bool (*isShown)(), bool (*hasDot)()) {
        Running(key, isShown);
        RedDot(key, hasDot);
    }
};
const RedDot welfare("fuli", [] { return all().allGan(); });
const RedDot cards("yuekatouzi", Recharges::LicaiTouBoo);
const Entrance entrances[] = {
    {"hefu", [] { return DateUtil::isHeOrOpen() && isGroupRunning<All::Merge>(); }, hasGroupDot<All::Merge>},
    {"nvsheng", isGroupRunning<All::Goddess>, hasGroupDot<All::Goddess>},
    {"zhuanxiang", isGroupRunning<All::Exclusive>, hasGroupDot<All::Exclusive>},
    {"zanzhuchongzhi", isGroupRunning<All::Sponsor>, hasGroupDot<All::Sponsor>},
    {"czjijin", [] { return !Recharges::tzYueKaOverBoo(); }, Recharges::tzYueKaBoo},
    {"zhuanpan", [] { return !Offers::YBzhuanOver(); }, Offers::YBzhuanBoo},
    {"choujiang", [] { return !Offers::ZhuanPanOver(); }, Offers::ZhuanBooGan},
    {"lianxuchongzhi2", hasRewardsLeft<All::leijiCZId>, hasDot<All::leijiCZId>},
    {"shengqizulin", isBetterArtifactLeft, hasDot<All::shenqiZuLinId>},
    {"shengqijihuo", hasRewardsLeft<All::shenqiZuLing2Id>, hasDot<All::shenqiZuLing2Id>},
    {"shoucangsh", isRunning<All::ShenZhuangId>, hasDot<All::ShenZhuangId>},
    {"mianfeisz", isRunning<All::MianFeiShiZhuangId>, hasDot<All::MianFeiShiZhuangId>},
    {"bossshousha", isRunning<All::ssBossId>, hasDot<All::ssBossId>},
    {"quanminboss", [] { return hasRewardsLeft<All::QuanBossId>() || hasRewardsLeft<All::QuanBossXiYouId>(); },
     [] { return all().isAnyDue(All::QuanBossId) || all().isAnyDue(All::QuanBossXiYouId); }},
    {"xinshouchong", [] { return Recharges::shouchon() != Recharges::Over; },
     [] { return Recharges::shouchon() == Recharges::Due; }},
    {"meirichongzhi", [] { return Recharges::shouchon() == Recharges::Over && all().ActivityHave(All::dayChongzhiId); },
     Recharges::meiczBoo},
};

const OfferAs rentalOver("XinHuoDongGanS.shenqiZuLinOverBoo", [] { return !isBetterArtifactLeft(); });

template <int32_t id> std::string timeLeft() { return ButtonCaption::timeLeft(activityLeft(id)); }
const ButtonCaption timesLeft[] = {
    {"suffer", timeLeft<All::lianzhi>},
    {"zhuanpan", timeLeft<All::ybZhuan>},
    {"czjijin", [] { return ButtonCaption::timeLeft(Recharges::timeToInvest()); }},
    {"choujiang", [] { return ButtonCaption::timeLeft(activityLeft(Offers::runningWheel())); }},
};

}  // namespace
