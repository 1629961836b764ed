// Gives scripts the activities that the operator runs, under the names that scripts use.
#include "base/lists.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "velm/UIButton.h"
#include "world/replication/events.h"

namespace {

ActivityControlS& control() { return session<ActivityControlS>(); }

// A list with one field of all rows.
template <class Row, class T> ScriptValue column(const std::vector<Row>& rows, T Row::*field) {
    // The values keep the order of the rows, so lists made from the same rows match by index:
    // items with cid 7, count 2 and cid 9, count 1 become [7, 9] and [2, 1].
    std::vector<T> values;
    for (const Row& row : rows) values.push_back(row.*field);
    return toScript(values);
}

// Adds the fields that a reward has only for scripts. Scripts get the ids, counts and prices of items as separate
// lists.
void addScriptFields(ScriptObject& record, const ActivityVO& activity, const ActivityItemOV& row) {
    // The state is worked out while the record is made, so a record that a script keeps doesn't
    // follow later changes. `award` is a single value, but goes out as a list of one element.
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
    for (const auto& [name, value] : fields) record.set(name, value);
}

// The number of rewards that the player can claim. An activity with its own rule for the red dot counts as one.
int32_t claimableIn(const ActivityVO& activity) {
    // The bool becomes 0 or 1, however many rows could be claimed.
    if (ActivityTabs::of(activity.type).hasDot) return ActivityUtil::isClaimable(activity);
    return static_cast<int32_t>(std::ranges::count_if(activity.itemObjArr, [&](const ActivityItemOV& row) {
        return ActivityUtil::getState(activity, row) == ActivityUtil::Claimable;
    }));
}
// The window is a template parameter, so that each instance is a function without parameters, as
// the table below needs it.
template <bool isFestive> int32_t claimableInWindow() {
    int32_t sum = 0;
    for (const ActivityVO& activity : control().shown(isFestive)) sum += claimableIn(activity);
    return sum;
}

// `list` is a pointer to the member of the control that holds the activities, so one function
// serves several lists.
template <auto list> std::vector<ScriptValue> recordsIn() {
    std::vector<ScriptValue> records;
    for (const ActivityVO& activity : control().*list) records.push_back(scriptRecordOf(activity));
    return records;
}
// Gives scripts null when no activity of the type is found.
template <int32_t type> ScriptValue recordOfType() {
    const ActivityVO* activity = control().find(type);
    return activity ? scriptRecordOf(*activity) : nullptr;
}
template <int32_t type> bool runs() { return control().find(type); }
// The place counts from 0 in the control's list `activities`, and is negative when the type isn't
// there. ishaveAct() relies on that, while "ishaveActSuoIndex" turns it into 0, so there a missing
// type looks like the first place.
int32_t placeOfType(int32_t type) { return indexOf(control().activities, type, &ActivityVO::type); }
bool ishaveAct(int32_t type) { return placeOfType(type) >= 0; }

const OfferAs activityStatics[] = {
    {"ActivityControl.getInstance", [] { return Script::getDef("ActivityControlS"); }},
    {"ActivityControl.ishaveAct", ishaveAct},
    {"ActivityControl.onceArr", Told{[] {
         // Starts with all types that are to be seen and drops those already seen, so what remains
         // is the unseen ones.
         std::vector<int32_t> unseen(std::begin(ActivityUtil::typesToSee), std::end(ActivityUtil::typesToSee));
         drop(unseen, [](int32_t type) { return control().isSeen(type); });
         return unseen;
     }}},
    {"ActivityControl.onceArr=",
     [](const std::vector<int32_t>& unseen) {
         // A type counts as seen when the script has left it out of the list. If the types to see
         // were 1, 2 and 3, writing [2] would mark 1 and 3. Types that remain in the list are
         // skipped, so writing a seen type back doesn't make it unseen, and types outside
         // `typesToSee` have no effect.
         for (int32_t type : ActivityUtil::typesToSee)
             if (!has(unseen, type)) control().see(type);
     }},
    {"ActivityControl.BtnSkin", &ActivityControlS::buttonSkin},
    {"ActivityControl.titleSkin", &ActivityControlS::titleSkin},
    {"ActivityControlS.s_Data", [] { SendEvent(Events::houtaihuodong_duanxian); }},
    {"ActivityControlS.s_getaward",
     [](int32_t id, int32_t row, int32_t count) { SendEvent(Events::GETACTIVITY_AWARD, id, row, count); }, 0},
    {"ActivityControlS.ishaveAct", ishaveAct},
    {"ActivityControlS.ishaveActSuoIndex", [](int32_t type) { return std::max(0, placeOfType(type)); }},
    {"ActivityControlS.activiArrData", Told{recordsIn<&ActivityControlS::activities>}},
    {"ActivityControlS.bossData", Told{recordsIn<&ActivityControlS::bossActivities>}},
    {"ActivityControlS.isNULL", Told{[] { return control().shown(false).empty(); }}},
    {"ActivityControlS.tishinum", Told{claimableInWindow<false>}},
    {"ActivityControlS.jieRitishinum", Told{claimableInWindow<true>}},
    {"ActivityControlS.isRonglian", Told{runs<ActivityVO::Smelting>}},
    {"ActivityControlS.ronglianObj", Told{recordOfType<ActivityVO::Smelting>}},
    {"ActivityControlS.isChuanCheng", Told{runs<ActivityVO::Inheritance>}},
    {"ActivityControlS.chuanChenObj", Told{recordOfType<ActivityVO::Inheritance>}},
    {"ActivityControlS.haveDuihuan", Told{runs<ActivityVO::Equipment>}},
    {"ActivityView.getAwardType",
     [](int32_t id) {
         // Scripts get 0 for an id that isn't found, the same value that ActivityView uses for no
         // type.
         const ActivityVO* activity = control().withId(id);
         return activity ? activity->type : 0;
     }},
};

// Converts a record that a script passes to the game back into a row. If the activity is over, the row gets a goal that
// the player can't reach.
const ScriptShape<ActivityRow> rowShape(nullptr, [](const ScriptValue& given) -> ActivityRow {
    // Only the id and the index are read from the script's record. The row itself is built anew
    // from the current activity, so outdated or changed fields in the record have no influence.
    Value record = toValue(given);
    const ActivityVO* activity = control().withId(record.i("id"));
    // A negative index becomes a huge number in the conversion, so the one comparison with the
    // size below rejects it too.
    auto index = static_cast<size_t>(record.i("index"));
    if (activity && index < activity->itemObjArr.size()) return rowsOf(*activity)[index];
    // The members not named here keep their defaults, among them an empty activity, so state() can
    // still dereference the pointer.
    return {.row = {.info1 = INT32_MAX}};
});
// Whether the button of a reward shows the reward's state, such as 领取. The buttons for purchases, exchanges, repeated
// rewards and hints have labels of their own.
bool showsStateOnButton(const ActivityVO& activity) {
    constexpr int32_t typesWithOwnLabels[] = {ActivityVO::GiftPerRecharge, ActivityVO::GiftPerSpending,
                                              ActivityVO::Exchange, ActivityVO::Words, ActivityVO::Equipment};
    return !has(typesWithOwnLabels, activity.type) && !activity.isSale() && !activity.isHint();
}
const OfferAs rowStatics[] = {
    {"ActivityUtil.getState",
     [](ActivityRow row, UIButton* button) {
         // The state is returned in any case; the button is optional and changes only for types
         // whose buttons show the state.
         auto state = row.state();
         if (button && showsStateOnButton(*row.activity)) showClaim(*button, state);
         return int{state};
     },
     nullptr},
    {"ActivityUtil.jiziDuiHuan", [](ActivityRow row) { return ActivityUtil::canExchange(row.row); }},
    {"ActivityUtil.jiziCanShow",
     [](Value record) {
         // The record is that of a whole activity here, so it is taken as a Value and only its id
         // is used. One row that can be exchanged is enough.
         const ActivityVO* activity = control().withId(record.i("id"));
         return activity && any(activity->itemObjArr, ActivityUtil::canExchange);
     }},
};

}  // namespace

ScriptValue ActivityRow::make() const {
    // The row's own fields come first, then those added for scripts. "id" and "index" must stay in
    // the record, because `rowShape` finds the row by them when a script hands it back.
    ScriptValue record = toScript(row);
    addScriptFields(*record.object(), *activity, row);
    record.object()->set("index", index);
    return record;
}

ScriptValue scriptRecordOf(const ActivityVO& activity) {
    ScriptValue record = toScript(activity);
    // Sets the rewards as rows from rowsOf(), which know their activity and index, so that a
    // script can pass a single one back to the game.
    record.object()->set("itemObjArr", toScript(rowsOf(activity)));
    record.object()->set("tishiNum", claimableIn(activity));
    // back() needs at least one element. Records of activities without rewards therefore lack the
    // three fields set below.
    if (activity.itemObjArr.empty()) return record;
    const ActivityItemOV& last = activity.itemObjArr.back();  // has the player's own rank and sum of a ranking
    record.object()->set("myIndex", last.myInfo1);
    record.object()->set("myrecharge", last.myInfo2);
    record.object()->set("mycondition", last.info2);
    return record;
}
