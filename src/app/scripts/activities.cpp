// What scripts ask about the server's activities: for many of them each question has a name of its own.
#include "gamedata/Offers.h"
#include "script/Offer.h"
#include "script/session.h"

namespace {

using All = XinHuoDongGanS;

// Each of these helpers calls session<All>() at the moment a script asks, so nothing of a session
// is kept in the tables below, which are built when the program starts.
bool waits(int32_t id) { return session<All>().sateByHid(id); }
bool isAnyDue(int32_t id) { return session<All>().isAnyDue(id); }
bool isAllTaken(int32_t id) { return session<All>().isAllTaken(id); }
// The only negated answer: true for an id that ActivityHave denies.
bool isGone(int32_t id) { return !session<All>().ActivityHave(id); }
bool hasDot(int32_t panelType) { return session<All>().hasDot(panelType); }
bool isGroupGone(int32_t panelType) { return session<All>().ActByTypeOver(panelType); }

// The type of `about` doesn't show whether it is an activity or a group. That must match `answer`:
// hasDot and isGroupGone take a group, the other four functions take an activity.
struct ActivityQuestion {
    std::string name;
    bool (*answer)(int32_t);
    int32_t about;  // an activity, or a group of them
};
// The ending of a name doesn't tell which function answers: YunHaoOver uses isGone, but
// quanMinOver uses isAllTaken. An activity can also have several rows, such as QuanBossId with
// isAnyDue and with isAllTaken.
const ActivityQuestion activityQuestions[] = {
    {"fuliGan", hasDot, All::Welfare},
    {"kaifuGan", hasDot, All::Opening},
    {"hefuGan", hasDot, All::Merge},
    {"jingjiGan", hasDot, All::Competition},
    {"XinNvShenAllGan", hasDot, All::Goddess},
    {"ZhuanXiangAllGan", hasDot, All::Exclusive},
    {"ZanZhuChongAllGan", hasDot, All::Sponsor},
    {"QuanMinGan", isAnyDue, All::QuanBossId},
    {"QuanMinXiYouGan", isAnyDue, All::QuanBossXiYouId},
    {"rongyaoGanBoo", isAnyDue, All::shenZhuangId},
    {"XiaoHaoZhuanBoo", isAnyDue, All::XiaoHaoZhuanId},
    {"CaoZhiLiCaiBoo", isAnyDue, All::CaoZhiLiCai},
    {"shenQiZhuLinBoo_2", isAnyDue, All::shenqiZuLing2Id},
    {"ShouShaGan", waits, All::ssBossId},
    {"QifuGan", waits, All::qifuId},
    {"wenxinTishiGan", waits, All::WenXinTishiId},
    {"BianQianTishi", waits, All::bianQiangId},
    {"meiriTehuiBoo", waits, All::MeiRiTehuiId},
    {"XianshiGanBoo", waits, All::XianShiId},
    {"DengJiGanBoo", waits, All::DengjiId},
    {"shenmiShangBoor", waits, All::ShenMiShangId},
    {"YunHaoLiBoo", waits, All::YunGouHaoLiId},
    {"XingYunZhuanPanBoo", waits, All::XingYunZPid},
    {"ZouMigongBoo", waits, All::ZouMiGongId},
    {"jingJiGameOver", isGroupGone, All::Competition},
    {"isHaveHeFu", isGroupGone, All::Merge},
    {"TanBaoOver", isGone, All::TanBaoXinId},
    {"NvShenOver", isGone, All::NVShenCiFuId},
    {"YaoQianShuOver", isGone, All::YAOQIANSHUId},
    {"YunHaoOver", isGone, All::YunGouHaoLiId},
    {"isBossShowLieOver", isGone, All::BossShouLieId},
    {"isBossShowLieOver2", isGone, All::BossShouLieId2},
    {"bossShouShaOver", isGone, All::ssBossId},
    {"ShenZhuanOver", isGone, All::ShenZhuangId},
    {"ZhengFuZhiLuOverBoo", isGone, All::ZhengFuZhiLuId},
    {"dengluJianLiOver", isAllTaken, All::denglujl},
    {"isLingquOver", isAllTaken, All::shenZhuangId},
    {"ChongZhiQianDaoOver", isAllTaken, All::ChongZhiQianDaoId},
    {"iszaixianOver", isAllTaken, All::zaixian},
    {"quanMinOver", isAllTaken, All::QuanBossId},
    {"quanMinXiYouOver", isAllTaken, All::QuanBossXiYouId},
    {"shenqiZuLinOverBoo_2", isAllTaken, All::shenqiZuLing2Id},
    {"XiaoHaoZhuanOverBoo", isAllTaken, All::XiaoHaoZhuanId},
    {"ShiZhuanOverBoo", isAllTaken, All::ShiZhuanGouId},
    {"ExpFaZhenOverBoo", isAllTaken, All::expfaZhengId},
};
// The constant exists for the loop in its initializer, which runs at the start of the program. It
// has to stand below activityQuestions, because globals of one file are initialized from top to
// bottom.
const bool areAnswered = [] {
    // The row {"fuliGan", hasDot, All::Welfare} becomes XinHuoDongGanS.fuliGan(), which needs no
    // argument and returns hasDot(All::Welfare). The inner function copies `answer` and `about`,
    // so it doesn't depend on the loop's variables later.
    for (const auto& [name, answer, about] : activityQuestions)
        OfferAs("XinHuoDongGanS." + name, [answer, about] { return answer(about); });
    return true;
}();

// They name the activity or the group themselves.
const Offer<&All::sateByHid, &All::allGan, &All::isActivityOver, &All::ActivityHave, &All::ActByTypeOver,
            &All::isOpenOrHefu, &All::getHDArr, &All::sendDatas>
    activityRegistry;
// These use the same functions as the table above, but here the script passes the id. The names
// are written with their prefix, since no loop adds it.
const OfferAs ofOneActivity[] = {
    {"XinHuoDongGanS.lianxuCZGanboo", isAnyDue},    {"XinHuoDongGanS.ChongZhiZhuanBoo", isAnyDue},
    {"XinHuoDongGanS.FuliLibaoGanBoo", isAnyDue},   {"XinHuoDongGanS.tehuiBoor", waits},
    {"XinHuoDongGanS.lianxuChongOver", isAllTaken}, {"XinHuoDongGanS.ChongZhiZhuanOverBoo", isAllTaken},
    {"XinHuoDongGanS.tolvekOvers", isGone},
};

// A row tells its place, by which it is claimed.
Value placed(const All::Row& row, const char* place) {
    // The place is added to `told`, because `row` is const. Its key depends on the caller: "souin"
    // for a gift, "index" for a box.
    Value told = row.row;
    told.set(place, row.kindex);
    return told;
}
// Without a row the script gets a default Value that has no "souin".
Value gift(const std::optional<All::Row>& row) { return row ? placed(*row, "souin") : Value(); }
const OfferAs activityRows[] = {
    {"XinHuoDongGanS.XianShiData", [] { return gift(Offers::XianShiData()); }},
    {"XinHuoDongGanS.dengjiGift", [] { return gift(Offers::dengjiGift()); }},
    {"XinHuoDongGanS.getfulilibaoData",
     [](int32_t id) {
         // Without matching rows the script gets an empty list.
         std::vector<Value> boxes;
         // The index comes from kindex and not from the position in this list, so the two may
         // differ.
         for (const All::Row& row : session<All>().getOtherHDArr(id)) boxes.push_back(placed(row, "index"));
         return boxes;
     }},
};
// The functions belong to the class Offers, so the prefix under which scripts call them is given
// here.
const Offer<&Offers::YBzhuanBoo, &Offers::YBzhuanOver, &Offers::ZhuanBooGan, &Offers::ZhuanPanOver> activityWheels(
    "XinHuoDongGanS");

}  // namespace
