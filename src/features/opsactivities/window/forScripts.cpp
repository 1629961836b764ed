// What scripts read of the activities that the operator runs, by their own names.
#include "base/lists.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "velm/UIButton.h"
#include "world/replication/events.h"

namespace {

ActivityControlS& activities() { return session<ActivityControlS>(); }

template <class Row, class T> ScriptValue column(const std::vector<Row>& rows, T Row::*field) {
    std::vector<T> all;
    for (const Row& row : rows) all.push_back(row.*field);
    return toScript(all);
}

// Besides what a row has itself: things, counts and prices in lists side by side.
void fillRow(ScriptObject& told, const ActivityVO& activity, const ActivityItemOV& row) {
    const std::pair<const char*, ScriptValue> fields[] = {
        {"id", activity.id},
        {"type", activity.type},
        {"desc", activity.info},
        {"overTime", activity.overTime},
        {"state", int{ActivityUtil::getState(activity, row)}},
        {"cz_money3", toScript(std::vector{activity.award})},
        {"item_arr", column(row.items, &ItemCount::cid)},
        {"item_conts", column(row.items, &ItemCount::count)},
        {"item_arr1", column(row.costs, &ActivityCost::cid)},
        {"item_conts1", column(row.costs, &ActivityCost::count)},
        {"item_price", column(row.costs, &ActivityCost::price)},
        {"buy_item", toScript(row.bought)},
        {"tiaojian1", column(row.conditions, &ActivityCost::cid)},
        {"tiaojian2", column(row.conditions, &ActivityCost::count)},
        {"tiaojian3", column(row.conditions, &ActivityCost::price)},
    };
    for (const auto& [name, value] : fields) told.set(name, value);
}

// How much of it can be had; some count as one.
int32_t waitingIn(const ActivityVO& activity) {
    if (ActivityTabs::of(activity.type).hasDot) return ActivityUtil::isClaimable(activity);
    return static_cast<int32_t>(std::ranges::count_if(activity.itemObjArr, [&](const ActivityItemOV& row) {
        return ActivityUtil::getState(activity, row) == ActivityUtil::Claimable;
    }));
}
template <bool isFestive> int32_t waiting() {
    int32_t all = 0;
    for (const ActivityVO& activity : activities().shown(isFestive)) all += waitingIn(activity);
    return all;
}

template <auto list> std::vector<ScriptValue> allOf() {
    std::vector<ScriptValue> all;
    for (const ActivityVO& activity : activities().*list) all.push_back(toldOf(activity));
    return all;
}
template <int32_t type> ScriptValue oneOf() {
    const ActivityVO* activity = activities().find(type);
    return activity ? toldOf(*activity) : nullptr;
}
template <int32_t type> bool runs() { return activities().find(type); }
int32_t placeOfType(int32_t type) { return indexOf(activities().arr, type, &ActivityVO::type); }
bool ishaveAct(int32_t type) { return placeOfType(type) >= 0; }

const OfferAs ofOperator[] = {
    {"ActivityControl.getInstance", [] { return Script::getDef("ActivityControlS"); }},
    {"ActivityControl.ishaveAct", ishaveAct},
    {"ActivityControl.onceArr", Told{[] {
         std::vector<int32_t> unseen(std::begin(ActivityUtil::once), std::end(ActivityUtil::once));
         drop(unseen, [](int32_t type) { return activities().isSeen(type); });
         return unseen;
     }}},
    {"ActivityControl.onceArr=",
     [](const std::vector<int32_t>& unseen) {
         for (int32_t type : ActivityUtil::once)
             if (!has(unseen, type)) activities().see(type);
     }},
    {"ActivityControl.BtnSkin", &ActivityControlS::buttonSkin},
    {"ActivityControl.titleSkin", &ActivityControlS::titleSkin},
    {"ActivityControlS.s_Data", [] { SendEvent(Events::houtaihuodong_duanxian); }},
    {"ActivityControlS.s_getaward",
     [](int32_t id, int32_t row, int32_t count) { SendEvent(Events::GETACTIVITY_AWARD, id, row, count); }, 0},
    {"ActivityControlS.ishaveAct", ishaveAct},
    {"ActivityControlS.ishaveActSuoIndex", [](int32_t type) { return std::max(0, placeOfType(type)); }},
    {"ActivityControlS.activiArrData", Told{allOf<&ActivityControlS::arr>}},
    {"ActivityControlS.bossData", Told{allOf<&ActivityControlS::bossData>}},
    {"ActivityControlS.isNULL", Told{[] { return activities().shown(false).empty(); }}},
    {"ActivityControlS.tishinum", Told{waiting<false>}},
    {"ActivityControlS.jieRitishinum", Told{waiting<true>}},
    {"ActivityControlS.isRonglian", Told{runs<ActivityVO::Smelting>}},
    {"ActivityControlS.ronglianObj", Told{oneOf<ActivityVO::Smelting>}},
    {"ActivityControlS.isChuanCheng", Told{runs<ActivityVO::Inheritance>}},
    {"ActivityControlS.chuanChenObj", Told{oneOf<ActivityVO::Inheritance>}},
    {"ActivityControlS.haveDuihuan", Told{runs<ActivityVO::Equipment>}},
    {"ActivityView.getAwardType",
     [](int32_t id) {
         const ActivityVO* activity = activities().withId(id);
         return activity ? activity->type : 0;
     }},
};

// They give the records back. What doesn't run any more can't be reached.
const ScriptShape<ActivityRow> rowShape(nullptr, [](const ScriptValue& given) -> ActivityRow {
    Value record = toValue(given);
    const ActivityVO* activity = activities().withId(record.i("id"));
    auto place = static_cast<size_t>(record.i("index"));
    if (activity && place < activity->itemObjArr.size()) return rowsOf(*activity)[place];
    return {.row = {.info1 = INT32_MAX}};
});
// What is bought, exchanged, earned again and again or only seen has a button that says something else.
bool isClaimedOnce(int32_t type) {
    constexpr int32_t others[] = {ActivityVO::GiftPerRecharge, ActivityVO::GiftPerSpending, ActivityVO::Exchange,
                                  ActivityVO::Words, ActivityVO::Equipment};
    bool isBought = type >= ActivityVO::Offers && type <= ActivityVO::Shop;
    bool isSeen = type >= ActivityVO::Hints && type <= ActivityVO::LastHint;
    return !has(others, type) && !isBought && !isSeen;
}
const OfferAs ofRows[] = {
    {"ActivityUtil.getState",
     [](ActivityRow row, UIButton* claims) {
         auto state = row.state();
         if (claims && isClaimedOnce(row.activity->type)) showClaim(*claims, state);
         return int{state};
     },
     nullptr},
    {"ActivityUtil.jiziDuiHuan", [](ActivityRow row) { return ActivityUtil::jiziDuiHuan(row.row); }},
    {"ActivityUtil.jiziCanShow",
     [](Value record) {
         const ActivityVO* activity = activities().withId(record.i("id"));
         return activity && any(activity->itemObjArr, ActivityUtil::jiziDuiHuan);
     }},
};

}  // namespace

ScriptValue ActivityRow::make() const {
    ScriptValue told = toScript(row);
    fillRow(*told.object(), *activity, row);
    told.object()->set("index", index);
    return told;
}

ScriptValue toldOf(const ActivityVO& activity) {
    ScriptValue told = toScript(activity);
    told.object()->set("itemObjArr", toScript(rowsOf(activity)));
    told.object()->set("tishiNum", waitingIn(activity));
    if (activity.itemObjArr.empty()) return told;
    const ActivityItemOV& last = activity.itemObjArr.back();  // it tells of the player himself
    told.object()->set("myIndex", last.myInfo1);
    told.object()->set("myrecharge", last.myInfo2);
    told.object()->set("mycondition", last.info2);
    return told;
}
