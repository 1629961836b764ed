// Data about the operator's activities that only scripts store and read: the configurations of the activities, and
// which rewards the player has claimed.
#include "base/lists.h"
#include "base/Log.h"
#include "base/maps.h"
#include "features/welfare/relay/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/JionPanel.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "script/Script.h"
#include "session/hud/events.h"
#include "world/entities/events.h"

namespace {

// The ids under which scripts store the configurations.
enum Slot : int32_t { Pages = 1000, Buttons = 1111, Festival = 9999, Goals = 10999, Ingots = 29999 };
// SignIn and Online continue the count as 1003 and 1004, so a name inserted between them would
// change the ids of those after it.
enum Page : int32_t { SevenDays = 1002, SignIn, Online, Levels = 1006, DailyRecharge = 1008 };
// `theme` is both the key of the goals in the configuration and the id under which the states of
// the daily logins are kept.
constexpr int32_t theme = 11010, goalDays = 7;

// The states of the rewards on a page: `claimable`, `claimed`, or 0 if the player hasn't reached the reward yet. On
// some pages the first or last number has another meaning.
using States = std::vector<int32_t>;
constexpr int32_t claimable = 1, claimed = 2;

// The states of all pages by their ids. Scripts read and write the same table.
struct Lists {
    // Scripts receive this very pointer, for example as FuliVo.dic. The map must therefore be
    // changed and not replaced, or scripts would go on with the old one.
    std::shared_ptr<ScriptMap> dic = std::make_shared<ScriptMap>();
    States of(int32_t page) const {
        // The keys are the ids as texts, in `keep` as well. A page that nobody has stored yet
        // gives an empty list, on which no reward is claimable.
        ScriptValue list = dic->get(std::to_string(page));
        return list.isNothing() ? States() : fromScript<States>(list);
    }
    void keep(int32_t page, const States& states) { dic->set(std::to_string(page), toScript(states)); }
};

// Everything that the functions of this file remember is here, and they reach it through stores().
// The configurations say which rewards exist, and the lists say how far the player has got with
// them. Both are filled by scripts, independently of each other, so either can be missing when the
// other is read.
struct Stores : Owner {
    // The keys are the numbers that scripts pass to setJsonObjecte and setNpcJion.
    // JionPanel.dispose empties both maps but leaves the states of the rewards.
    std::map<int32_t, Value> slots, npcs;
    Lists pages, goals, festival;
    // Whether each activity of the festival has a claimable reward, by the id of the activity.
    std::shared_ptr<ScriptMap> due = std::make_shared<ScriptMap>();
    ScriptValue lvlAwardArr = std::make_shared<ScriptList>();  // the states of the rewards for levels
    // Scripts store these values here. The game itself doesn't use them.
    ScriptValue lvlAwadObj = std::make_shared<ScriptList>(), onliTimer = 0, onlineAward = nullptr;

    Stores() {
        // Scripts can start both handlers directly too, with JieRiVo.keepKaifu and
        // MainSprite.changeLvlAward.
        addEvent(Events::s_jierihuodong, &Stores::festivalChanged);
        addEvent(Events::playerlvlup, &Stores::changeLvlAward);
    }
    void changeLvlAward();
    // Starts the festival's flags afresh and announces whether its button is to be shown. All
    // flags become false here, so JieRiVo.KeepAwardData has to come afterwards to set those of
    // claimable rewards. Without a configuration nothing changes and no event is sent.
    void festivalChanged() {
        const Value& activities = valueIn(slots, Festival);
        if (activities.isNull()) return;
        bool isAnyOpen = false;
        for (const Value::Field& activity : activities.fields()) {
            due->set(std::to_string(activity.key.i()), false);
            // One number other than 0 in the list "open" of one activity is enough to show the
            // button.
            for (const Value& day : activity.value["open"].items()) isAnyOpen = isAnyOpen || day.i() != 0;
        }
        SendEvent(Events::upjieri_buttonshow, isAnyOpen);
    }
};
Stores& stores() { return session<Stores>(); }
// Returns a stored configuration, or null if there is none.
const Value& slot(int32_t id) { return valueIn(stores().slots, id); }
// The id is a template argument here and in the next two functions, so that each instance takes
// just the arguments of the script's function and can stand in the tables below by itself.
template <int32_t id> Value whole() { return slot(id); }
template <int32_t id> Value oneOf(int32_t index) { return slot(id)[index]; }
template <int32_t id> std::vector<int32_t> keysOf() {
    std::vector<int32_t> keys;
    for (const Value::Field& row : slot(id).fields()) keys.push_back(row.key.i());
    return keys;
}

// The new configuration replaces the old one only if the text can be parsed. An empty or broken
// text is logged, and what was stored under the id stays.
void parse(std::map<int32_t, Value>& configurations, int32_t id, const std::string& text) {
    if (text.empty()) return Log::log("JSON文件为空", id);
    if (auto value = parseJson(text)) configurations[id] = *value;
    else Log::log("解析JSON文件出錯", id, text);
}
// -1 tells scripts that the configuration with the times hasn't been stored yet.
int32_t timeOf(const char* name) { return slot(Buttons).isNull() ? -1 : slot(Buttons).i(name); }
// Unlike `parse` this stores nothing. An empty text gives null without an entry in the log, and a
// broken one gives null with an entry.
Value getJSON(std::string text) {
    auto value = parseJson(text);
    if (!value && !text.empty()) Log::log("解析JSON文件出錯", text);
    return value.value_or(Value());
}
const OfferAs configurations[] = {
    {"JionPanel.jiexiJion", getJSON},
    {"JionPanel.getJSON", getJSON},
    {"JionPanel.setZuoShang", &JionPanel::setZuoShang},
    {"JionPanel.setJsonObjecte", [](int32_t id, std::string text) { parse(stores().slots, id, text); }},
    {"JionPanel.setNpcJion", [](int32_t type, std::string text) { parse(stores().npcs, type, text); }},
    {"JionPanel.getNpcJion", [](int32_t type) -> Value { return valueIn(stores().npcs, type); }},
    {"JionPanel.getOpenFunction", [](int32_t id) -> Value { return slot(id); }},
    {"JionPanel.getAwardObj", oneOf<Pages>},
    {"JionPanel.setMeirichong",
     [](int32_t page, Value row) {
         // Puts the part of `row` for the daily recharge into the stored pages under the given id.
         // The check comes first because operator[] of the map would otherwise create an empty
         // slot.
         if (!slot(Pages).isNull()) stores().slots[Pages].set(std::to_string(page), row[DailyRecharge]);
     }},
    {"JionPanel.getOpenSeverTime", [] { return timeOf("opensv_time"); }},
    {"JionPanel.getHefuTime", [] { return timeOf("mergesv_time"); }},
    {"JionPanel.getKaifuTime", whole<Buttons>},
    {"JionPanel.getOpenKaifu", oneOf<2000>},
    {"JionPanel.getHeFuDate", oneOf<3000>},
    {"JionPanel.getTeHui", whole<8000>},
    {"JionPanel.getHeFu", whole<8100>},
    {"JionPanel.getJieRi", whole<Festival>},
    {"JionPanel.getYuanbao", whole<Ingots>},
    {"YuanBao.awardId", Told{keysOf<Ingots>}},
    {"JionPanel.dispose",
     [] {
         stores().slots.clear();
         stores().npcs.clear();
         session<JionPanel>().dispose();
     }},
};

// Whether a reward is claimable among those from the index `from` up to, but without `end`.
bool waits(const States& states, size_t from = 0, size_t end = SIZE_MAX) {
    // `end` is limited to the size, so callers can pass a day or a count beyond the list. If
    // `from` lies beyond it, the answer is false. With the states 1, 2, 0 the whole list waits,
    // but from index 1 on nothing does.
    for (size_t i = from; i < std::min(states.size(), end); ++i)
        if (states[i] == claimable) return true;
    return false;
}
// For pages whose last number isn't the state of a reward. The states 0, 2, 1 give false, because
// the 1 at the end isn't looked at.
bool waitsButLast(const States& states) { return !states.empty() && waits(states, 0, states.size() - 1); }
// An empty list counts as over. Callers for which missing states mean something else, such as
// areAllClaimed, test for that first.
bool isOver(const States& states) {
    return std::ranges::all_of(states, [](int32_t state) { return state == claimed; });
}
// openday() is 0 on the first day, so this covers the days 1 to 7 of a server that hasn't been
// merged.
bool isNew() { return !DateUtil::isHeOrOpen() && DateUtil::openday() < goalDays; }
// A negative day is raised to 0 before the cast, which would otherwise make a huge index of it.
size_t today() { return static_cast<size_t>(std::max(0, DateUtil::openday())); }

States statesOf(int32_t id) { return stores().pages.of(id); }
// Looks at the rewards up to and including today's. On the third day today() is 2 and the indexes
// 0 to 2 are tested, so a missed day still counts.
bool sevenDaysWait() { return isNew() && waits(statesOf(SevenDays), 0, today() + 1); }
// The first two entries are left out here.
bool signInWaits() { return waits(statesOf(SignIn), 2); }
bool onlineWaits() { return waitsButLast(statesOf(Online)); }
bool rechargeWaits() { return waitsButLast(statesOf(DailyRecharge)); }
// Whether a reward is claimable on a page that is open at the player's level.
bool anyWaits() {
    // The order has to be that of the list "level" in the configuration, because the same index
    // selects the page and the level it needs. FuliVo.awarID gives scripts the pages in this order
    // too.
    bool (*const pageWaits[])() = {sevenDaysWait, rechargeWaits, signInWaits, onlineWaits};
    const Value& open = slot(Buttons)["welfare_open"];
    if (open.isNull()) return false;
    for (int page = 0; page < std::ssize(pageWaits); ++page) {
        bool isOpen = myself().lvl >= open["level"][page].i();
        if (isOpen && pageWaits[page]()) return true;
    }
    return false;
}
const OfferAs welfarePages[] = {
    {"FuliVo.awarID", Told{[] {
         return std::vector<int32_t>{SevenDays, DailyRecharge, SignIn, Online};
     }}},
    {"FuliVo.dic", Told{[]() -> ScriptValue { return stores().pages.dic; }}},
    {"FuliVo.KeepAwardData", [](int32_t id, States states) { stores().pages.keep(id, states); }},
    {"FuliVo.getAwardData", [](int32_t id) { return stores().pages.dic->get(std::to_string(id)); }},
    {"FuliVo.isAwardbool", anyWaits},
    {"FuliVo.isAwardQiRi", sevenDaysWait},
    {"FuliVo.qiriOver", [] { return !isNew() || isOver(statesOf(SevenDays)); }},
    {"FuliVo.qiriAwardDay",
     [] {
         // The index counts from 0: the states 2, 1, 0 give 1. The result is also 0 if nothing is
         // claimable, so only FuliVo.isAwardQiRi tells whether there is a reward.
         States days = statesOf(SevenDays);
         auto due = std::ranges::find(days, claimable);
         return due == days.end() ? 0 : static_cast<int32_t>(due - days.begin());
     }},
    {"FuliVo.qiandaoBool", signInWaits},
    {"FuliVo.isZaiXian", onlineWaits},
    {"FuliVo.meirichong", rechargeWaits},
    {"FuliVo.meirichonOver",
     [] {
         States states = statesOf(DailyRecharge);
         // pop_back needs at least one entry, and without states the page isn't finished. The
         // entry it removes is the last one, which rechargeWaits leaves out as well: 2, 2, 0
         // counts as over.
         if (states.empty()) return false;
         states.pop_back();
         return isOver(states);
     }},
    {"FuliVo.islixian", [] { return waits(statesOf(DailyRecharge), 0, 1); }},
    {"FuliVo.isJiziOver", [] { return false; }},
    {"FuliVo.wanzhenbao", [] { return true; }},
    {"FuliVo.zaixianjianli", []() -> Value { return slot(Pages)[Online]["online"]; }},
};

// Each of the server's first seven days has a goal with rewards.
const Value& goal(int32_t id) { return slot(Goals)[theme][id]; }
// Only today's entry is tested, so unlike in sevenDaysWait a reward of an earlier day doesn't
// count.
bool loginWaits() { return isNew() && waits(stores().goals.of(theme), today(), today() + 1); }
// The list "id" names the goal of each day, and all rewards of today's goal are tested. isNew()
// comes first, so the index stays below seven.
bool goalWaits() { return isNew() && waits(stores().goals.of(slot(Goals)[theme]["show"]["id"][int64_t(today())].i())); }
const OfferAs openingGoals[] = {
    {"KaiFuMubiao.zt_Id", Told{[] { return theme; }}},
    {"KaiFuMubiao.maxDay", Told{[] { return goalDays; }}},
    {"KaiFuMubiao.z_awardId", Told{[]() -> Value { return slot(Goals)[theme]["show"]["id"]; }}},
    {"KaiFuMubiao.awardId", Told{keysOf<Goals>}},
    {"KaiFuMubiao.dic", Told{[]() -> ScriptValue { return stores().goals.dic; }}},
    {"KaiFuMubiao.kaiDic", Told{[]() -> Value { return slot(Goals)[theme]; }}},
    {"KaiFuMubiao.limitDic", Told{[] {
         // Collects the limits of the goals in the list by their ids, and leaves out goals that
         // have none. The object is built at each reading, so it always fits the stored
         // configuration.
         Value limits = Value::object();
         for (const Value& id : slot(Goals)[theme]["show"]["id"].items())
             if (const Value& some = goal(id.i())["limits"]; !some.isNull()) limits.set(std::to_string(id.i()), some);
         return limits;
     }}},
    {"KaiFuMubiao.keepKaifu", [] {}},  // the goals are read from the configuration, so nothing has to be updated
    {"KaiFuMubiao.getKaifuVO", [](int32_t id) -> Value { return goal(id); }},
    {"KaiFuMubiao.getLimit", [](int32_t id) -> Value { return goal(id)["limits"]; }},
    {"KaiFuMubiao.isLoginDay", loginWaits},
    {"KaiFuMubiao.isZhuTi", goalWaits},
    {"KaiFuMubiao.isKMboo", [] { return loginWaits() || goalWaits(); }},
    {"KaiFuMubiao.awardSate", [] { return 0; }},
};

// Opens a window with the first reward for a level that the player has reached and not claimed yet.
void Stores::changeLvlAward() {
    // Without the configuration of this page the levels are unknown, so nothing is opened.
    const Value& page = slot(Pages)[Levels];
    if (page.isNull()) return;
    // The result of listOf is used without a test, which relies on lvlAwardArr holding a list. It
    // starts as an empty one, and its setter below converts what scripts give into one.
    const ScriptArgs& states = shapes::listOf(lvlAwardArr)->items;
    for (int32_t i = 0; i < std::ssize(states); ++i) {
        // The level is compared here instead of looking for `claimable`, so a reward is due even
        // if its stored state is still 0 after the level has risen.
        bool isDue = states[i].whole() != claimed && hasReached(page["level"][i].i());
        if (!isDue) continue;
        ScriptValue window = toScript(session().getInstanceScript("LvlUpView"));
        ScriptArgs args{i, fromValue(page)};
        // A window that is already open is left as it is. The function returns after the first due
        // reward in either case, so the list isn't read any more once the script has run.
        if (!window.get("isPopup").truthy()) window.get("Show").object()->call({}, args);
        return;
    }
}
const Offer<&Stores::lvlAwardArr, &Stores::lvlAwadObj, &Stores::onliTimer, &Stores::onlineAward> welfare(
    "FuliDataControl");
template <auto member> void keepForScripts(ScriptValue value) { stores().*member = value; }
// The first three setters store the value as it comes. lvlAwardArr goes through States, because
// changeLvlAward reads it as a list of numbers.
const OfferAs levelRewards[] = {
    {"FuliDataControl.lvlAwadObj=", keepForScripts<&Stores::lvlAwadObj>},
    {"FuliDataControl.onliTimer=", keepForScripts<&Stores::onliTimer>},
    {"FuliDataControl.onlineAward=", keepForScripts<&Stores::onlineAward>},
    {"FuliDataControl.lvlAwardArr=", [](States states) { stores().lvlAwardArr = toScript(states); }},
    {"MainSprite.changeLvlAward", [] { stores().changeLvlAward(); }},
};

States festival(int32_t id) { return stores().festival.of(id); }
// Only as many entries as the activity has limits are states of rewards here. With three limits
// the indexes 0 to 2 are tested, and what follows is ignored.
bool wishWaits(int32_t id) { return waits(festival(id), 0, slot(Festival)[id]["limits"].size()); }
bool bossWaits(int32_t id) { return waits(festival(id)); }
bool spendingWaits(int32_t id) { return waitsButLast(festival(id)); }
const OfferAs festivals[] = {
    {"JieRiVo.awardId", Told{keysOf<Festival>}},
    {"JieRiVo.dic", Told{[]() -> ScriptValue { return stores().festival.dic; }}},
    {"JieRiVo.keepKaifu", [] { stores().festivalChanged(); }},
    {"JieRiVo.KeepAwardData",
     [](int32_t id, States states) {
         stores().festival.keep(id, states);
         // isGan and awdic read this flag and not the states, so it has to change along with them.
         stores().due->set(std::to_string(id), waits(states));
     }},
    {"JieRiVo.awdic", Told{[]() -> ScriptValue { return stores().due; }}},
    {"JieRiVo.isGan", [](int32_t id) { return stores().due->get(std::to_string(id)).truthy(); }},
    {"JieRiVo.isAwardbool",
     [] {
         // An activity that isn't in the configuration is skipped even if states of it are stored.
         // Each of the three ids has its own rule for which entries count.
         auto runs = [](int32_t id) { return !slot(Festival)[id].isNull(); };
         return (runs(10000) && wishWaits(10000)) || (runs(10004) && bossWaits(10004)) ||
                (runs(10007) && spendingWaits(10007));
     }},
    {"JieRiVo.zhufuzhiboo", wishWaits},
    {"JieRiVo.jieriboss", bossWaits},
    {"JieRiVo.jieriLeiChong", spendingWaits},
};

// The states of the daily rewards for the first recharge. A script stores them in FirstRechargeVo.S_stateArr. The last
// entry there doesn't belong to a day.
States rechargeDays() {
    // The script owns this list, so it is read again at each call and no copy is kept. The states
    // 2, 1, 0, 5 give the days 2, 1, 0.
    ScriptValue stored = Script::getDef("FirstRechargeVo").get("S_stateArr");
    States days = stored.isNothing() ? States() : fromScript<States>(stored);
    if (!days.empty()) days.pop_back();
    return days;
}
// The index of the first day with this state, or `otherwise` if there is none.
template <int32_t state, int32_t otherwise> int32_t firstDay() {
    // With the days 2, 1, 0, FirstRechargeVo.isJinri gives index 2, the first 0, and isAward gives
    // index 1. If nothing fits, isJinri gives 0 and isAward -1.
    States days = rechargeDays();
    auto found = std::ranges::find(days, state);
    return found == days.end() ? otherwise : static_cast<int32_t>(found - days.begin());
}
bool areAllClaimed() {
    States days = rechargeDays();
    // Missing states don't count as claimed. Otherwise isremover would send its event before the
    // script has stored any.
    return !days.empty() && isOver(days);
}
const OfferAs firstRecharge[] = {
    {"FirstRechargeVo.getVO", [] { return Script::getDef("FirstRechargeVo"); }},
    {"FirstRechargeVo.isJinri", firstDay<0, 0>},
    {"FirstRechargeVo.isAward", firstDay<claimable, -1>},
    {"FirstRechargeVo.isArrLeng",
     [] {
         // Looks at the stored list itself, including the last entry that rechargeDays drops. A
         // value that isn't a list counts as empty.
         ScriptList* states = shapes::listOf(Script::getDef("FirstRechargeVo").get("S_stateArr"));
         return !states || states->items.empty();
     }},
    {"FirstRechargeVo.OverAward", areAllClaimed},
    {"FirstRechargeVo.isremover",
     [] {
         if (areAllClaimed()) SendEvent(Events::removeyoushangbut, "btn_jinrichongzhi");
     }},
};

const Controller<Stores> controller;

}  // namespace
