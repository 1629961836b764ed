// Offers the class XinHuoDongGanS to scripts, which tells the state of the server's activities. Scripts have a separate
// function for each activity where the game has one function with the activity's id.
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

// Binds script names to the session's activity data, to Recharges, Offers and other parts of the
// game while the program starts; the bound functions do their work when a script calls them. Rows
// of an activity come from getOtherHDArr() or from one of those classes, may be filtered by group,
// and leave through toRecord() as records. Progress from the server leaves through recordOf() and
// comes back through rowsIn(). Nothing that is read is stored here: the tables in this code are
// constant, and what scripts write goes to the session.
bool waits(int32_t id) { return session<All>().sateByHid(id); }
bool isAnyDue(int32_t id) { return session<All>().isAnyDue(id); }
bool isAllTaken(int32_t id) { return session<All>().isAllTaken(id); }
bool runs(int32_t id) { return session<All>().ActivityHave(id); }
bool isOver(int32_t id) { return !runs(id); }
// hasDot() and isGroupOver() take the page of a group, the functions before them the id of one
// activity. Both are int32_t, so the compiler won't notice when one is passed for the other.
bool hasDot(int32_t panelType) { return session<All>().hasDot(panelType); }
bool isGroupOver(int32_t panelType) { return session<All>().ActByTypeOver(panelType); }

// The script function `name` returns `answer(about)`.
struct ActivityQuestion {
    std::string name;
    bool (*answer)(int32_t);
    int32_t about;  // an activity, or the page of a group of activities
};
// The end of a script name doesn't tell which question it asks: TanBaoOver goes to isOver,
// isLingquOver to isAllTaken and jingJiGameOver to isGroupOver. One activity can stand in several
// rows, as QuanBossId does with isAnyDue for QuanMinGan and with isAllTaken for quanMinOver.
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
    {"jingJiGameOver", isGroupOver, All::Competition},
    {"isHaveHeFu", isGroupOver, All::Merge},
    {"meiChonZOver", runs, All::dayChongzhiId},
    {"TanBaoOver", isOver, All::TanBaoXinId},
    {"NvShenOver", isOver, All::NVShenCiFuId},
    {"YaoQianShuOver", isOver, All::YAOQIANSHUId},
    {"YunHaoOver", isOver, All::YunGouHaoLiId},
    {"isBossShowLieOver", isOver, All::BossShouLieId},
    {"isBossShowLieOver2", isOver, All::BossShouLieId2},
    {"bossShouShaOver", isOver, All::ssBossId},
    {"ShenZhuanOver", isOver, All::ShenZhuangId},
    {"ZhengFuZhiLuOverBoo", isOver, All::ZhengFuZhiLuId},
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
// The lambda runs once, when this constant is initialized, and the bool exists only to make that
// happen. The functions it registers look up the session when they are called, so registering
// needs no session.
const bool questionsAreOffered = [] {
    for (const auto& [name, answer, about] : activityQuestions)
        OfferAs("XinHuoDongGanS." + name, [answer, about] { return answer(about); });
    return true;
}();

// Scripts pass the id of an activity or of a group of activities to these functions.
const Offer<&All::sateByHid, &All::allGan, &All::isActivityOver, &All::ActivityHave, &All::ActByTypeOver,
            &All::isOpenOrHefu, &All::getHDArr>
    activityRegistry;
const OfferAs claims("XinHuoDongGanS.sendDatas", &All::sendDatas, 0, 0);
// Unlike in activityQuestions, the id is passed by the script. tehuiOverBoor asks the game's
// isActivityOver() and not isOver(), which is merely the opposite of ActivityHave().
const OfferAs ofOneActivity[] = {
    {"XinHuoDongGanS.lianxuCZGanboo", isAnyDue},    {"XinHuoDongGanS.ChongZhiZhuanBoo", isAnyDue},
    {"XinHuoDongGanS.FuliLibaoGanBoo", isAnyDue},   {"XinHuoDongGanS.tehuiBoor", waits},
    {"XinHuoDongGanS.lianxuChongOver", isAllTaken}, {"XinHuoDongGanS.ChongZhiZhuanOverBoo", isAllTaken},
    {"XinHuoDongGanS.tolvekOvers", isOver},         {"XinHuoDongGanS.tehuiOverBoor", &All::isActivityOver},
};

// A row of an activity as a record for scripts. The index with which its reward is claimed has three names there,
// because scripts use all of them.
Value toRecord(const All::Row& row) {
    Value record = row.row;
    for (const char* name : {"kindex", "index", "souin"}) record.set(name, row.kindex);
    return record;
}
Value gift(const std::optional<All::Row>& row) { return row ? toRecord(*row) : Value(); }
std::vector<Value> toRecords(const All::Rows& rows) {
    std::vector<Value> records;
    for (const All::Row& row : rows) records.push_back(toRecord(row));
    return records;
}
std::vector<Value> rowsOf(int32_t id) { return toRecords(session<All>().getOtherHDArr(id)); }
// 0 means that there are no rows, but also that the first one has the index 0.
int32_t firstIndex(const All::Rows& rows) { return rows.empty() ? 0 : rows[0].kindex; }

// The different values that the field `field` has in the rows of an activity.
template <int32_t id> std::vector<int32_t> groupsOf(const char* field) {
    // Values stay in the order in which they first appear: rows with 2, 1, 2, 3 give 2, 1, 3, and
    // sortedGroups() turns that into 1, 2, 3.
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
    // This is a separate copy of the rows, so erasing from it leaves the session's list as it is.
    All::Rows rows = session<All>().getOtherHDArr(All::MeiRiTehuiId);
    std::erase_if(rows, [group](const All::Row& row) { return row.row.i("special_condition") != group; });
    return rows;
}

const OfferAs activityRows[] = {
    {"XinHuoDongGanS.getOtherHDArr", rowsOf},
    {"XinHuoDongGanS.iszaiStateOver",
     [] {
         auto isClaimable = [](const All::Row& row) {
             return session<All>().stateOf(All::zaixian, row.kindex) == XinHuoDong::Claimable;
         };
         // True at once when the activity isn't running. Otherwise every row must be claimable,
         // which also holds when there are no rows.
         return isOver(All::zaixian) || std::ranges::all_of(session<All>().getOtherHDArr(All::zaixian), isClaimable);
     }},
    {"XinHuoDongGanS.getfulilibaoData", rowsOf},
    {"XinHuoDongGanS.ChangeHeFu",
     [](const std::vector<Value>& given, int32_t merge) {
         All::Rows rows;
         // A row that lacks a kindex gets its position: the size is read before the row is added,
         // so the first gets 0 and the second 1.
         for (const Value& row : given) rows.push_back({row, row.i("kindex", static_cast<int32_t>(rows.size()))});
         return toRecords(All::ChangeHeFu(rows, merge));
     }},
    {"XinHuoDongGanS.getHFLjChonVo",
     [](int32_t merge) { return toRecords(All::ChangeHeFu(session<All>().getOtherHDArr(All::hefuLjCz), merge)); }},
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
    {"XinHuoDongGanS.getMeiriIndex", [](int32_t group) { return firstIndex(dailyOffers(group)); }},
    {"XinHuoDongGanS.getMeiridatas", [](int32_t group) { return toRecords(dailyOffers(group)); }},
};

// The activity with bosses that appear in all scenes. Its rows are divided among the tabs of its page.
All::Rows roamingBossesOf(int32_t tab) {
    All::Rows rows = session<All>().getOtherHDArr(All::QuanBossXiYouId);
    std::erase_if(rows, [tab](const All::Row& row) { return row.row.i("special_condition") != tab; });
    return rows;
}
const OfferAs roamingBosses[] = {
    {"XinHuoDongGanS.getXiyouList",
     [] {
         std::vector<Value> tabs;
         for (int32_t tab : groupsOf<All::QuanBossXiYouId>("special_condition")) {
             // There is at least one row, which back() below needs: the tab's number was just read
             // from the rows of the same activity, and the filter compares the same field.
             All::Rows rows = roamingBossesOf(tab);
             // Scripts find a tab at the position of its number. Tabs 1 and 3 make the list grow
             // to 2 and then to 4 entries, and positions 0 and 2 stay empty. Taking the larger
             // size keeps a low tab that follows a high one from cutting the list. A negative
             // number counts as 0, because as size_t it would become a huge index.
             auto index = static_cast<size_t>(std::max(tab, 0));
             tabs.resize(std::max(tabs.size(), index + 1));
             tabs[index] =
                 Value::object({{"btname", rows.back().row["special_condition_desc"]}, {"list", toRecords(rows)}});
         }
         return tabs;
     }},
    {"XinHuoDongGanS.XiyouBossSingeBoo",
     [](int32_t tab) {
         return any(roamingBossesOf(tab), [](const All::Row& row) {
             return session<All>().stateOf(All::QuanBossXiYouId, row.kindex) == XinHuoDong::Claimable;
         });
     }},
};
// Scripts call these functions to update the data. Here the data is calculated whenever it is read.
const bool updatesAreOffered = [] {
    for (std::string name : {"init", "LianCZInIt", "LianCZInIt2", "keeyTzDates", "MeiriTH_Init", "zhuanShuJu"})
        OfferAs("XinHuoDongGanS." + name, [] {});
    return true;
}();

// The server's values for the rows of an activity, as a table by the indexes of the rows.
Value byRow(const std::vector<XinHuoDong::Row>& rows) {
    Value values = Value::object();
    // The indexes become text keys, so a row with index 2 and value 5 is stored as 5 under "2". If
    // an index occurs twice, the later row wins.
    for (const XinHuoDong::Row& row : rows) values.set(std::to_string(row.index), row.value);
    return values;
}
// Returns the values of one field in all rows, in the order in which the server has sent the rows.
Value fieldsOf(const std::vector<XinHuoDong::Row>& rows, int32_t XinHuoDong::Row::*field) {
    Value values = Value::list();
    for (const XinHuoDong::Row& row : rows) values.push(row.*field);
    return values;
}
Value recordOf(const XinHuoDong* activity) {
    using Row = XinHuoDong::Row;
    if (!activity) return {};
    // For state rows with the indexes 7 and 2 and the values 1 and 0, state holds 1 under "7" and
    // 0 under "2", itemSoun is [7, 2] and itemState is [1, 0]. Entries of these two lists at the
    // same position belong to one row, so both must be made from the same rows.
    return Value::object({{"hdId", activity->hdId},
                          {"anum", byRow(activity->anum)},
                          {"anumSour", fieldsOf(activity->anum, &Row::index)},
                          {"state", byRow(activity->state)},
                          {"itemSoun", fieldsOf(activity->state, &Row::index)},
                          {"itemState", fieldsOf(activity->state, &Row::value)}});
}
// Converts a table that byRow() has made back to a list of rows.
std::vector<XinHuoDong::Row> rowsIn(const Value& values) {
    std::vector<XinHuoDong::Row> rows;
    // The key is turned back from text into a number, so 5 under "2" becomes the row with index 2
    // and value 5. The rows come in the order of the table's fields; the order kept in anumSour
    // and itemSoun isn't used.
    for (const Value::Field& row : values.fields()) rows.push_back({row.key.i(), row.value.i()});
    return rows;
}
// Numbers of the activities by their keys. A value that a script writes there is stored in the game.
struct SpecialValues : ScriptMap {
    void set(const std::string& key, const ScriptValue& value) override {
        // The game gets key and value as integers, so that "12" becomes the number 12, while the
        // script's own table keeps the value just as it was written.
        session<All>().teshu[toInt(toNumber(key))] = fromScript<int32_t>(value);
        ScriptMap::set(key, value);
    }
};
const OfferAs activityStates[] = {
    {"XinHuoDongGanS.getAwartdBySounInd", [](int32_t id) { return recordOf(session<All>().getAwartdBySounInd(id)); }},
    {"XinHuoDongGanS.keeyAwardDic",
     [](int32_t id, const Value& activity) {
         session<All>().keeyAwardDic({id, rowsIn(activity["anum"]), rowsIn(activity["state"])});
     }},
    {"XinHuoDongGanS.getRanks",
     [](int32_t id) {
         // The session may answer with a null pointer, which becomes an empty optional. Otherwise
         // the ranks are copied, so the script's value doesn't point into the session.
         auto* ranks = session<All>().getRanks(id);
         return ranks ? std::optional(*ranks) : std::nullopt;
     }},
    {"XinHuoDong.teshu", Told{[] {
         auto values = std::make_shared<SpecialValues>();
         // The base class's set() is named on purpose: the override would write each number back
         // into teshu while this loop goes through it. The table is a snapshot, so numbers that
         // the game changes later show only in a newly read one, whereas a script's write reaches
         // the game at once.
         for (auto [key, value] : session<All>().teshu) values->ScriptMap::set(std::to_string(key), toScript(value));
         return ScriptValue(std::move(values));
     }}},
    {"XinHuoDong.new",
     [] {
         // The object is needed only while recordOf() reads it. Passing it instead of a null
         // pointer gives scripts a full record whose tables are empty.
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

// The ids of the activities. The ids of single goals aren't offered, because no script uses their names.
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
// activityIds lacks QuanBossXiYouId, so scripts get that name from here. Hrlianzhi is a second
// name for the id that is also offered as MeiRiTehuiId.
const OfferAs sharedIds[] = {{"XinHuoDongGanS.QuanBossXiYouId", All::QuanBossXiYouId},
                             {"XinHuoDongGanS.Hrlianzhi", All::MeiRiTehuiId}};

// Some activities have a red dot only until the player has looked at them. Scripts read and write whether he has.
struct SeenFlag {
    std::string name;
    std::vector<int32_t> activities;
};
const bool seenFlagsAreOffered = [] {
    for (const auto& [name, activities] : {SeenFlag{"ziyuBoo", {All::ziyuan}},
                                           {"tehuibo", {All::tehuiId, All::tehuiId2}},
                                           {"dunpaiBo", {All::yxtouzi}},
                                           {"sqzulinBo2", {All::shenqiZuLing2Id}}}) {
        // The list of flags is gone after the loop but the registered functions remain, so they
        // hold copies of the ids. Reading tehuibo asks only about tehuiId, which is enough as long
        // as both its activities are marked together, as the setter does.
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
         // These are the ids of all the seen flags above. An activity added there must be added
         // here too, or its flag survives this call.
         for (int32_t id : {All::ziyuan, All::tehuiId, All::tehuiId2, All::yxtouzi, All::shenqiZuLing2Id})
             session<All>().see(id, false);
     }}};

const Offer<&Recharges::getCzLength, &Recharges::meiczBoo, &Recharges::dayChongZhi, &Recharges::shouchon,
            &Recharges::LicaiTouBoo, &Recharges::tzYueKaBoo, &Recharges::tzYueKaOverBoo>
    activityRecharges("XinHuoDongGanS");
bool hasAllCards() {
    // Put as "no card is without a day", so it fails as soon as dayOf() is zero or empty for one
    // card. Two script names share it, czConShow and isAllJiHuo_yueka.
    return !any(Recharges::cards, [](Recharges::Card card) { return !Recharges::dayOf(card); });
}
// All tiers count, so one without istouziBoo() makes this false. TzYueTimeOver needs false here
// and TzYueAwarOver true, so the two never hold together.
bool hasInvested() {
    return !any(Recharges::tzYueKa, [](int32_t tier) { return !Recharges::istouziBoo(tier); });
}
// Each id but leijiCZId is answered with leijiCZId2, so the functions below get one of these two
// whatever a script passes.
int32_t trackedBy(int32_t id) { return id == All::leijiCZId ? id : All::leijiCZId2; }
const OfferAs rechargeRows[] = {
    {"XinHuoDongGanS.getChongHDVo",
     [](int32_t kind) {
         std::map<std::string, Value> rowsByDay;
         // Rows with the days 1, 1 and 3 give a list of two under "1" and a list of one under "3".
         // The map sorts its keys as text, so day 10 is added to the record before day 2.
         for (const Value& row : table("recharge_everyday")[kind].items()) rowsByDay[row.s("days")].push(row);
         Value record = Value::object();
         for (const auto& [day, rows] : rowsByDay) record.set(day, rows);
         return record;
     }},
    {"XinHuoDongGanS.getLianxuCZArr",
     [](int32_t track, int32_t id) { return toRecords(Recharges::getLianxuCZArr(track, trackedBy(id))); }},
    {"XinHuoDongGanS.getLianIndex",
     [](int32_t track, int32_t id) { return firstIndex(Recharges::getLianxuCZArr(track, trackedBy(id))); }},
    {"XinHuoDongGanS.getLicaiTouData",
     [] {
         std::vector<std::vector<Value>> lines;
         // A card without rows still adds an empty list, so a line's position is that of its card
         // in Recharges::cards.
         for (Recharges::Card card : Recharges::cards) lines.push_back(toRecords(Recharges::getLicaiTouData(card)));
         return lines;
     }},
    {"XinHuoDongGanS.czConShow", hasAllCards},
    {"XinHuoDongGanS.isAllJiHuo_yueka", hasAllCards},
    {"XinHuoDongGanS.LicaiZmBoo", [] { return Recharges::isCardDue(Recharges::Weekly); }},
    {"XinHuoDongGanS.LicaiYkBoo", [] { return Recharges::isCardDue(Recharges::Monthly); }},
    {"XinHuoDongGanS.getTzDates", [](int32_t, int32_t tier) { return toRecords(Recharges::getTzDates(tier)); }},
    {"XinHuoDongGanS.getTzSouIndex", [](int32_t tier) { return firstIndex(Recharges::getTzDates(tier)); }},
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
    // The reference next points into wheel, which has to live until the record is complete. The
    // fields itemId and itemNum come from that row, the times from the row in activity_info, found
    // by the wheel's id and not by the argument.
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
// The first takes the id from the hdId of a record such as recordOf() makes; the second has no
// argument and depends on which wheel Offers names as running.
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

// Requests the news about all players for the activities that have them. With `ofMerged` only for the activities of
// merged servers, otherwise only for the others.
const OfferAs requestNews(
    "XinHuoDongGanS.sendseverData",
    [](bool ofMerged) {
        constexpr std::pair<int32_t, const char*> events[] = {{All::TanBaoXinId, "send_tanbao_huanxinfo"},
                                                              {All::YunGouHaoLiId, "send_yunhaoli_info"}};
        // Each running activity is asked about in exactly one of the two cases. If isOpenOrHefu()
        // is false for it, a call without an argument sends its event and a call with true
        // doesn't, so news about all of them can take two calls.
        for (auto [id, event] : events)
            if (runs(id) && All::isOpenOrHefu(id) == ofMerged) SendEvent(EventOf<>{{event}});
    },
    false);

}  // namespace
