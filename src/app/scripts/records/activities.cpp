// What scripts ask about the server's activities: for many of them each question has a name of its own.
#include "base/lists.h"
#include "base/number.h"
#include "features/companions/hero/XinheroMange.h"
#include "features/mall/privileges/Privileges.h"
#include "gamedata/Definitions.h"
#include "gamedata/DupVo.h"
#include "gamedata/Offers.h"
#include "gamedata/Recharges.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "script/session.h"

namespace {

using All = XinHuoDongGanS;

bool waits(int32_t id) { return session<All>().sateByHid(id); }
bool isAnyDue(int32_t id) { return session<All>().isAnyDue(id); }
bool isAllTaken(int32_t id) { return session<All>().isAllTaken(id); }
bool runs(int32_t id) { return session<All>().ActivityHave(id); }
bool isGone(int32_t id) { return !runs(id); }
bool hasDot(int32_t panelType) { return session<All>().hasDot(panelType); }
bool isGroupGone(int32_t panelType) { return session<All>().ActByTypeOver(panelType); }

struct ActivityQuestion {
    std::string name;
    bool (*answer)(int32_t);
    int32_t about;  // an activity, or a group of them
};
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
    {"meiriTehuiBoo", waits, All::MeiRiTehuiId},
    {"XianshiGanBoo", waits, All::XianShiId},
    {"DengJiGanBoo", waits, All::DengjiId},
    {"shenmiShangBoor", waits, All::ShenMiShangId},
    {"YunHaoLiBoo", waits, All::YunGouHaoLiId},
    {"qiandaoBoor", waits, All::qiandaoId},
    {"heFULeiJiChongBoo", waits, All::hefuLjCz},
    {"HefuJiziDuiBoor", waits, All::HeFuDuiHuanId},
    {"HefuBuyTimeBoor", waits, All::HeFuTimeId},
    {"HefuDengluBoor", waits, All::HeFuDengluId},
    {"kfJiDouBoo", waits, All::kfJidou},
    {"hfJiDouBoo", waits, All::hfJidou},
    {"shenQiZhuLinBoo", waits, All::shenqiZuLinId},
    {"chengHaoGanTan", waits, All::ChengHaoId},
    {"XingYunZhuanPanBoo", waits, All::XingYunZPid},
    {"ZouMigongBoo", waits, All::ZouMiGongId},
    {"jingJiGameOver", isGroupGone, All::Competition},
    {"isHaveHeFu", isGroupGone, All::Merge},
    {"meiChonZOver", runs, All::dayChongzhiId},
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
const bool areAnswered = [] {
    for (const auto& [name, answer, about] : activityQuestions)
        OfferAs("XinHuoDongGanS." + name, [answer, about] { return answer(about); });
    return true;
}();

// They name the activity or the group themselves.
const Offer<&All::sateByHid, &All::allGan, &All::isActivityOver, &All::ActivityHave, &All::ActByTypeOver,
            &All::isOpenOrHefu, &All::getHDArr>
    activityRegistry;
const OfferAs claims("XinHuoDongGanS.sendDatas", &All::sendDatas, 0, 0);
const OfferAs ofOneActivity[] = {
    {"XinHuoDongGanS.lianxuCZGanboo", isAnyDue},    {"XinHuoDongGanS.ChongZhiZhuanBoo", isAnyDue},
    {"XinHuoDongGanS.FuliLibaoGanBoo", isAnyDue},   {"XinHuoDongGanS.tehuiBoor", waits},
    {"XinHuoDongGanS.lianxuChongOver", isAllTaken}, {"XinHuoDongGanS.ChongZhiZhuanOverBoo", isAllTaken},
    {"XinHuoDongGanS.tolvekOvers", isGone},         {"XinHuoDongGanS.tehuiOverBoor", &All::isActivityOver},
};

// A row tells its place, by which it is claimed, under several names.
Value told(const All::Row& row) {
    Value told = row.row;
    for (const char* place : {"kindex", "index", "souin"}) told.set(place, row.kindex);
    return told;
}
Value gift(const std::optional<All::Row>& row) { return row ? told(*row) : Value(); }
std::vector<Value> told(const All::Rows& rows) {
    std::vector<Value> all;
    for (const All::Row& row : rows) all.push_back(told(row));
    return all;
}
std::vector<Value> rowsOf(int32_t id) { return told(session<All>().getOtherHDArr(id)); }
int32_t placeOf(const All::Rows& rows) { return rows.empty() ? 0 : rows[0].kindex; }

// The groups that an activity's rows form, by one of their fields.
template <int32_t id> std::vector<int32_t> groupsOf(const char* field) {
    std::vector<int32_t> groups;
    for (const All::Row& row : session<All>().getOtherHDArr(id))
        if (!has(groups, row.row.i(field))) groups.push_back(row.row.i(field));
    return groups;
}
template <int32_t id> std::vector<int32_t> sortedGroups(const char* field) {
    auto groups = groupsOf<id>(field);
    std::ranges::sort(groups);
    return groups;
}
All::Rows dailyOffers(int32_t group) {
    All::Rows rows = session<All>().getOtherHDArr(All::MeiRiTehuiId);
    std::erase_if(rows, [group](const All::Row& row) { return row.row.i("special_condition") != group; });
    return rows;
}

const OfferAs activityRows[] = {
    {"XinHuoDongGanS.getOtherHDArr", rowsOf},
    {"XinHuoDongGanS.iszaiStateOver",
     [] {
         return isGone(All::zaixian) || !any(session<All>().getOtherHDArr(All::zaixian), [](const All::Row& row) {
                    return session<All>().stateOf(All::zaixian, row.kindex) != XinHuoDong::Claimable;
                });
     }},
    {"XinHuoDongGanS.getfulilibaoData", rowsOf},
    {"XinHuoDongGanS.ChangeHeFu",
     [](const std::vector<Value>& given, int32_t merge) {
         All::Rows rows;
         for (const Value& row : given) rows.push_back({row, row.i("kindex", static_cast<int32_t>(rows.size()))});
         return told(All::ChangeHeFu(rows, merge));
     }},
    {"XinHuoDongGanS.getHFLjChonVo",
     [](int32_t merge) { return told(All::ChangeHeFu(session<All>().getOtherHDArr(All::hefuLjCz), merge)); }},
    {"XinHuoDongGanS.hefuczNumArr", Told{[] { return sortedGroups<All::hefuLjCz>("special_condition"); }}},
    {"XinHuoDongGanS.LxChongZ", Told{[] { return sortedGroups<All::leijiCZId>("get_condition1_num"); }}},
    {"XinHuoDongGanS.LxChongZ2", Told{[] { return sortedGroups<All::leijiCZId2>("get_condition1_num"); }}},
    {"XinHuoDongGanS.meiriTehuiType", Told{[] { return groupsOf<All::MeiRiTehuiId>("special_condition"); }}},
    {"XinHuoDongGanS.XianShiData", [] { return gift(Offers::XianShiData()); }},
    {"XinHuoDongGanS.dengjiGift", [] { return gift(Offers::dengjiGift()); }},
    {"XinHuoDongGanS.getMeiriType",
     [] {
         auto today = Offers::getMeiridatas();
         return today.empty() ? 0 : today[0].row.i("special_condition");
     }},
    {"XinHuoDongGanS.getMeiriIndex", [](int32_t group) { return placeOf(dailyOffers(group)); }},
    {"XinHuoDongGanS.getMeiridatas", [](int32_t group) { return told(dailyOffers(group)); }},
};

// The bosses that roam, by the tabs of their page.
All::Rows roaming(int32_t tab) {
    All::Rows rows = session<All>().getOtherHDArr(All::QuanBossXiYouId);
    std::erase_if(rows, [tab](const All::Row& row) { return row.row.i("special_condition") != tab; });
    return rows;
}
const OfferAs roamingBosses[] = {
    {"XinHuoDongGanS.getXiyouList",
     [] {
         std::vector<Value> tabs;
         for (int32_t tab : groupsOf<All::QuanBossXiYouId>("special_condition")) {
             All::Rows rows = roaming(tab);
             auto place = static_cast<size_t>(std::max(tab, 0));
             tabs.resize(std::max(tabs.size(), place + 1));
             tabs[place] = Value::object({{"btname", rows.back().row["special_condition_desc"]}, {"list", told(rows)}});
         }
         return tabs;
     }},
    {"XinHuoDongGanS.XiyouBossSingeBoo",
     [](int32_t tab) {
         return any(roaming(tab), [](const All::Row& row) {
             return session<All>().stateOf(All::QuanBossXiYouId, row.kindex) == XinHuoDong::Claimable;
         });
     }},
};
// They are worked out whenever somebody asks.
const bool areFresh = [] {
    for (std::string name : {"init", "LianCZInIt", "LianCZInIt2", "keeyTzDates", "MeiriTH_Init", "zhuanShuJu"})
        OfferAs("XinHuoDongGanS." + name, [] {});
    return true;
}();

// What the server has told, by the row, and beside that the rows in its order.
Value byRow(const std::vector<XinHuoDong::Row>& rows) {
    Value told = Value::object();
    for (const XinHuoDong::Row& row : rows) told.set(std::to_string(row.index), row.value);
    return told;
}
Value fieldsOf(const std::vector<XinHuoDong::Row>& rows, int32_t XinHuoDong::Row::*field) {
    Value told = Value::list();
    for (const XinHuoDong::Row& row : rows) told.push(row.*field);
    return told;
}
Value recordOf(const XinHuoDong* activity) {
    using Row = XinHuoDong::Row;
    if (!activity) return {};
    return Value::object({{"hdId", activity->hdId},
                          {"anum", byRow(activity->anum)},
                          {"anumSour", fieldsOf(activity->anum, &Row::index)},
                          {"state", byRow(activity->state)},
                          {"itemSoun", fieldsOf(activity->state, &Row::index)},
                          {"itemState", fieldsOf(activity->state, &Row::value)}});
}
std::vector<XinHuoDong::Row> rowsIn(const Value& told) {
    std::vector<XinHuoDong::Row> rows;
    for (const Value::Field& row : told.fields()) rows.push_back({row.key.i(), row.value.i()});
    return rows;
}
// What a script writes there counts for the game as well.
struct SpecialValues : ScriptMap {
    void set(const std::string& key, const ScriptValue& value) override {
        session<All>().teshu[toInt(toNumber(key))] = fromScript<int32_t>(value);
        ScriptMap::set(key, value);
    }
};
const OfferAs activityStates[] = {
    {"XinHuoDongGanS.getAwartdBySounInd", [](int32_t id) { return recordOf(session<All>().getAwartdBySounInd(id)); }},
    {"XinHuoDongGanS.keeyAwardDic",
     [](int32_t id, const Value& told) {
         session<All>().keeyAwardDic({id, rowsIn(told["anum"]), rowsIn(told["state"])});
     }},
    {"XinHuoDongGanS.getRanks",
     [](int32_t id) {
         auto* ranks = session<All>().getRanks(id);
         return ranks ? std::optional(*ranks) : std::nullopt;
     }},
    {"XinHuoDong.teshu", Told{[] {
         auto told = std::make_shared<SpecialValues>();
         for (auto [key, value] : session<All>().teshu) told->ScriptMap::set(std::to_string(key), toScript(value));
         return ScriptValue(std::move(told));
     }}},
    {"XinHuoDong.new",
     [] {
         XinHuoDong none;
         return recordOf(&none);
     }},
    {"XinHuoDong.getLineDay", [] { return session<All>().special(All::SignInDay); }},
    {"XinHuoDong.cleartd", [] { session<All>().teshu.clear(); }},
};
const Offer<&All::keepRank, &All::isDispose, &All::getQianDaoVo> activityStore;

const OfferAs activityTables[] = {
    {"XinHuoDongGanS.getJIchuObj", [] { return table("activity_info"); }},
    {"XinHuoDongGanS.getOtherObj", [] { return table("other_activity"); }},
    {"XinHuoDongGanS.getChongZObj", [] { return table("recharge_everyday"); }},
    {"XinHuoDongGanS.getQianDaoObj", [] { return table("sign_in"); }},
    {"XinHuoDongGanS.getLuckAward", [] { return table("lucky_award"); }},
};

// Without the numbers of goals, which nobody names.
const Offer<All::ShenZhuangId, All::denglujl, All::qiandaoId, All::zaixian, All::ziyuan, All::XinShouChongId,
            All::dayChongzhiId, All::ChongZhiZhuanId, All::qifuId, All::XiaoHaoZhuanId, All::lianzhi, All::MeiRiTehuiId,
            All::XianShiId, All::DengjiId, All::ChongZhiGiftId, All::ChongZhiQianDaoId, All::WenXinTishiId,
            All::bianQiangId, All::tehuiId, All::QuanBossId, All::DengLevelId, All::TolVekId, All::ZhengFuZhiLuId,
            All::ybZhuan, All::CaoZhiLiCai, All::ssBossId, All::YunGouHaoLiId, All::BossShouLieId, All::tzilc,
            All::ShiZhuanGouId, All::ZouMiGongId, All::leijiCZId, All::FuLiLibaoId, All::yxtouzi, All::shenqiZuLinId,
            All::shenZhuangId, All::shenqiZuLing2Id, All::expfaZhengId, All::kfJiziDuiId, All::ChengHaoId, All::tjhongb,
            All::ShenMiShangId, All::NVShenCiFuId, All::YAOQIANSHUId, All::TeJieDaMoId, All::BossShouLieId2,
            All::ChongZhiZhuanId2, All::XingYunZPid, All::leijiCZId2, All::YiJieBaoId, All::tehuiId2, All::FuLiLibaoId2,
            All::tzYueKaId, All::kfJidou, All::hefuLjCz, All::HeFuTimeId, All::HeFuDengluId, All::HeFuDuiHuanId,
            All::hfJidou, All::TanBaoXinId, All::HfTolVekId>
    activityIds;
const OfferAs sharedIds[] = {{"XinHuoDongGanS.QuanBossXiYouId", All::QuanBossXiYouId},
                             {"XinHuoDongGanS.Hrlianzhi", All::MeiRiTehuiId}};

// Some call only until the player has had a look.
struct SeenFlag {
    std::string name;
    std::vector<int32_t> activities;
};
const bool areSeen = [] {
    for (const auto& [name, activities] : {SeenFlag{"ziyuBoo", {All::ziyuan}},
                                           {"tehuibo", {All::tehuiId, All::tehuiId2}},
                                           {"dunpaiBo", {All::yxtouzi}},
                                           {"sqzulinBo2", {All::shenqiZuLing2Id}}}) {
        OfferAs("XinHuoDongGan." + name, Told{[id = activities[0]] { return session<All>().isSeen(id); }});
        OfferAs("XinHuoDongGan." + name + "=", [activities](bool on) {
            for (int32_t id : activities) session<All>().see(id, on);
        });
    }
    return true;
}();
const OfferAs activityFacade[] = {
    {"XinHuoDongGan.Instance", Told{[] { return Script::getDef("XinHuoDongGanS"); }}},
    {"XinHuoDongGan.dispose", [] {
         for (int32_t id : {All::ziyuan, All::tehuiId, All::tehuiId2, All::yxtouzi, All::shenqiZuLing2Id})
             session<All>().see(id, false);
     }}};

const Offer<&Recharges::getCzLength, &Recharges::meiczBoo, &Recharges::dayChongZhi, &Recharges::shouchon,
            &Recharges::LicaiTouBoo, &Recharges::tzYueKaBoo, &Recharges::tzYueKaOverBoo>
    activityRecharges("XinHuoDongGanS");
bool hasAllCards() {
    return !any(Recharges::cards, [](Recharges::Card card) { return !Recharges::dayOf(card); });
}
bool hasInvested() {
    return !any(Recharges::tzYueKa, [](int32_t tier) { return !Recharges::istouziBoo(tier); });
}
int32_t trackedBy(int32_t id) { return id == All::leijiCZId ? id : All::leijiCZId2; }
const OfferAs rechargeRows[] = {
    {"XinHuoDongGanS.getChongHDVo",
     [](int32_t kind) {
         std::map<std::string, Value> days;
         for (const Value& row : table("recharge_everyday")[kind].items()) days[row.s("days")].push(row);
         Value told = Value::object();
         for (const auto& [day, rows] : days) told.set(day, rows);
         return told;
     }},
    {"XinHuoDongGanS.getLianxuCZArr",
     [](int32_t track, int32_t id) { return told(Recharges::getLianxuCZArr(track, trackedBy(id))); }},
    {"XinHuoDongGanS.getLianIndex",
     [](int32_t track, int32_t id) { return placeOf(Recharges::getLianxuCZArr(track, trackedBy(id))); }},
    {"XinHuoDongGanS.getLicaiTouData",
     [] {
         std::vector<std::vector<Value>> lines;
         for (Recharges::Card card : Recharges::cards) lines.push_back(told(Recharges::getLicaiTouData(card)));
         return lines;
     }},
    {"XinHuoDongGanS.czConShow", hasAllCards},
    {"XinHuoDongGanS.isAllJiHuo_yueka", hasAllCards},
    {"XinHuoDongGanS.LicaiZmBoo", [] { return Recharges::isCardDue(Recharges::Weekly); }},
    {"XinHuoDongGanS.LicaiYkBoo", [] { return Recharges::isCardDue(Recharges::Monthly); }},
    {"XinHuoDongGanS.getTzDates", [](int32_t, int32_t tier) { return told(Recharges::getTzDates(tier)); }},
    {"XinHuoDongGanS.getTzSouIndex", [](int32_t tier) { return placeOf(Recharges::getTzDates(tier)); }},
    {"XinHuoDongGanS.istouziBoo", hasInvested},
    {"XinHuoDongGanS.TzYueTimeOver", [] { return !hasInvested() && !Recharges::timeToInvest(); }},
    {"XinHuoDongGanS.TzYueAwarOver", [] { return hasInvested() && Recharges::tzYueKaOverBoo(); }},
};

const Offer<&Offers::YBzhuanBoo, &Offers::YBzhuanOver, &Offers::ZhuanBooGan, &Offers::ZhuanPanArrId,
            &Offers::ZhuanPanOver>
    activityWheels("XinHuoDongGanS");
Value wheelOf(int32_t id) {
    auto wheel = Offers::zhuanChangeData(id);
    if (!wheel) return {};
    const Value &next = wheel->next.row, &info = table("activity_info")[wheel->id];
    return Value::object({{"id", wheel->id},
                          {"jifen", wheel->points},
                          {"xiaohao", wheel->price},
                          {"ptype", int32_t{All::Wheels}},
                          {"itemId", next["award_items"]},
                          {"itemNum", next["award_num"]},
                          {"alljf", wheel->total},
                          {"itemArr", std::vector<Value>(wheel->won.begin(), wheel->won.end())},
                          {"index", wheel->due},
                          {"begin", info["time_begin"]},
                          {"end", info["time_end"]}});
}
const OfferAs wheelData[] = {
    {"XinHuoDongGanS.zhuanChangeData", [](const Value& activity) { return wheelOf(activity.i("hdId")); }},
    {"ZhuanPanControl.obj", Told{[] { return wheelOf(Offers::runningWheel()); }}},
};

const Offer<&XinheroMange::ChengHaoBoo, &XinheroMange::ChengHaoIsOpen> titles("XinHuoDongGanS");
const OfferAs dungeonRewards[] = {
    {"XinHuoDongGanS.cailiaoIndex",
     [](const Value& bands) { return DupVo::cailiaoIndex(bands, myself().lvl, myself().trangeLvl); }},
    {"XinHuoDongGanS.cailaifuben",
     [](const Value& dungeon) {
         DupVo::Award award = DupVo(dungeon.i("id")).cailaifuben();
         return Value::object({{"award", award.items}, {"awardnum", award.counts}});
     }},
};

const OfferAs vipGifts[] = {
    {"XinHuoDongCotrol.viplibaoTishi", &Privileges::hasGift},
    {"XinHuoDongCotrol.fristLi", Told{[] { return *session<Privileges>().fristLi; }}},
    {"XinHuoDongCotrol.fristLi=", [](bool on) { *session<Privileges>().fristLi = on; }},
};

// What all players have of it: a merged server shows that in a window of its own.
const OfferAs asksForAll(
    "XinHuoDongGanS.sendseverData",
    [](bool ofMerged) {
        constexpr std::pair<int32_t, const char*> events[] = {{All::TanBaoXinId, "send_tanbao_huanxinfo"},
                                                              {All::YunGouHaoLiId, "send_yunhaoli_info"}};
        for (auto [id, event] : events)
            if (!isGone(id) && All::isOpenOrHefu(id) == ofMerged) SendEvent(EventOf<>{{event}});
    },
    false);

}  // namespace
