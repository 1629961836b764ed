// What packages fill themselves, and read again: the game only keeps it.
#include "base/Log.h"
#include "gamedata/JionPanel.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "session/hud/events.h"

namespace {

// The settings of activities, by their slots, and those of NPCs by their types.
struct ActivityTexts : Owner {
    // Two maps, so that a slot and an NPC type with the same number don't overwrite each other.
    // They belong to the session.
    std::map<int32_t, Value> slots, npcs;
};
// The slots that functions below read by a fixed number. Packages choose the number when they call
// `setJsonObjecte`, so a value changed here would no longer find what they stored.
enum Slot : int32_t {
    Awards = 1000,
    Opening = 1111,
    OfOpening = 2000,
    OfMerge = 3000,
    Offers = 8000,
    MergeOffers = 8100,
    Holidays = 9999,
    Ingots = 29999
};

// An empty or unreadable text is logged and leaves the earlier value in place. A readable one
// replaces the whole value, it isn't merged.
void keep(std::map<int32_t, Value>& in, int32_t id, const std::string& json) {
    if (json.empty()) return Log::log("JSON文件为空", id);
    auto read = parseJson(json);
    if (!read) return Log::log("解析JSON文件出錯", id, json);
    in[id] = *read;
}
Value inSlot(int32_t slot) { return valueIn(session<ActivityTexts>().slots, slot); }
// The slot is a template argument, so each instance is a function without parameters that can be
// offered as it is. In the same way `memberOf` leaves only the id for the script to give.
template <Slot slot> Value whole() { return inSlot(slot); }
template <Slot slot> Value memberOf(const std::string& id) { return inSlot(slot)[id]; }
// Returns -1 as long as the slot Opening holds nothing, so scripts can tell that from a real time.
int32_t moment(std::string_view field) {
    Value opening = inSlot(Opening);
    return opening.isNull() ? -1 : opening.i(field);
}

const OfferAs activityTexts[] = {
    {"JionPanel.setJsonObjecte",
     [](int32_t slot, std::string json) { keep(session<ActivityTexts>().slots, slot, json); }},
    {"JionPanel.setNpcJion", [](int32_t type, std::string json) { keep(session<ActivityTexts>().npcs, type, json); }},
    {"JionPanel.getNpcJion", [](int32_t type) { return valueIn(session<ActivityTexts>().npcs, type); }},
    {"JionPanel.getOpenFunction", inSlot},
    {"JionPanel.getAwardObj", memberOf<Awards>},
    {"JionPanel.setMeirichong",
     [](std::string id, Value record) {
         // The lookup adds an empty entry if the awards haven't been set yet. The record is then
         // dropped, so `setMeirichong` works only after slot 1000 has been filled, and filling
         // that slot again discards what was added. Of the record, only its member "1008" is kept.
         Value& awards = session<ActivityTexts>().slots[Awards];
         if (!awards.isNull()) awards.set(id, record["1008"]);
     }},
    {"JionPanel.getOpenKaifu", memberOf<OfOpening>},
    {"JionPanel.getHeFuDate", memberOf<OfMerge>},
    {"JionPanel.getTeHui", whole<Offers>},
    {"JionPanel.getHeFu", whole<MergeOffers>},
    {"JionPanel.getJieRi", whole<Holidays>},
    {"JionPanel.getYuanbao", whole<Ingots>},
    {"JionPanel.getKaifuTime", whole<Opening>},
    {"JionPanel.getOpenSeverTime", [] { return moment("opensv_time"); }},
    {"JionPanel.getHefuTime", [] { return moment("mergesv_time"); }},
    {"JionPanel.getZuoshang",
     [](int32_t id) -> std::optional<JionPanel::Feature> {
         // An unlocked feature gives its id with true, and one that is still locked but left gives
         // its id with false. For anything else the script gets nothing.
         const auto& features = session<JionPanel>();
         bool isUnlocked = features.isUnlocked(id);
         if (!isUnlocked && !features.isLeft(id)) return {};
         return JionPanel::Feature{id, isUnlocked};
     }},
};

// The days of the first recharge, as a script has put them into FirstRechargeVo.S_stateArr: 0 not yet, 1 to claim,
// 2 claimed. The last entry is no day.
std::vector<int32_t> rechargeDays() {
    // Read anew at each call, since a script owns the list and may change it at any time.
    ScriptValue states = Script::getDef("FirstRechargeVo").get("S_stateArr");
    auto all = states.isNothing() ? std::vector<int32_t>() : fromScript<std::vector<int32_t>>(states);
    // For [2, 1, 0, 5] the days are [2, 1, 0]. An empty list has no last entry to remove, and
    // pop_back on it would be undefined.
    if (!all.empty()) all.pop_back();
    return all;
}
// Returns the position of the first day with this state, counted from 0, or `otherwise`. With the
// days [2, 1, 0], isAward gives 1 and isJinri gives 2. If no day is at 0, isJinri gives 0 as well,
// the same as for the first day.
template <int32_t state, int32_t otherwise> int32_t firstDay() {
    auto days = rechargeDays();
    auto found = std::ranges::find(days, state);
    return found == days.end() ? otherwise : static_cast<int32_t>(found - days.begin());
}
// Without the test for an empty list, 0 claimed of 0 days would count as all claimed.
bool areAllClaimed() {
    auto days = rechargeDays();
    return !days.empty() && std::ranges::count(days, 2) == std::ssize(days);
}
const OfferAs firstRecharge[] = {
    {"FirstRechargeVo.isJinri", firstDay<0, 0>},
    {"FirstRechargeVo.isAward", firstDay<1, -1>},
    {"FirstRechargeVo.isArrLeng",
     [] {
         // Looks at the script's list itself, with its last entry. A list of one entry is
         // therefore not empty here, although it holds no day.
         ScriptList* states = shapes::listOf(Script::getDef("FirstRechargeVo").get("S_stateArr"));
         return !states || states->items.empty();
     }},
    {"FirstRechargeVo.OverAward", areAllClaimed},
    {"FirstRechargeVo.isremover",
     [] {
         if (areAllClaimed()) SendEvent(Events::removeyoushangbut, "btn_jinrichongzhi");
     }},
};

}  // namespace
