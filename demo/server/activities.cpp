// The activities (福利活动): lists of rewards that the player claims for logging in, signing in, his level and other
// deeds. This file answers the commands for all of them; the rules of most activities are in the files of their
// features.
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Deeds.h"
#include "features/activities/frame/events.h"
#include "features/activities/frame/messages.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"
#include "Tasks.h"

namespace demo {

namespace activities {

using Activities = XinHuoDongGanS;
using State = XinHuoDong::State;

constexpr int32_t giftCodes = 1021;
constexpr int32_t daysPerWeek = 7;

// The player's progress in the activities, and the rewards that he has claimed. Dates are days since 1970.
struct Progress {
    static constexpr const char* saved = "activities";
    template <class S> void body(S& s) { s(days, lastDay, firstDay, makeUps, onlineSeconds, lastSeen, taken); }

    int32_t days = 0, lastDay = 0;            // on how many days the player has logged in, and the last of these dates
    int32_t firstDay = 0, makeUps = 0;        // the date on which signing in began, and how many missed days he signed
    int32_t onlineSeconds = 0, lastSeen = 0;  // the time that he has played today, and the second until which it counts
    std::map<int32_t, std::vector<int32_t>> taken;  // the rows that he has claimed, by activity
};

// The day of the current cycle of signing in. The first day is 1.
int32_t signInDay(const Progress& progress) { return std::max(1, progress.lastDay - progress.firstDay + 1); }

// Counts the day on the player's first command of a day, and makes daily and weekly rewards claimable again.
void beginDay(const Role& role, Progress& progress) {
    int32_t today = role.server.date(), previousDay = progress.lastDay;
    if (previousDay == today) return;
    int32_t daysSinceOpening = role.server.day() - 1;
    int32_t week = daysSinceOpening / daysPerWeek;
    int32_t daysSinceLastPlayed = today - previousDay;
    int32_t previousWeek = (daysSinceOpening - daysSinceLastPlayed) / daysPerWeek;
    progress.lastDay = today;
    ++progress.days;
    progress.onlineSeconds = 0;
    progress.lastSeen = Server::startOf(today);
    for (const auto& [id, rule] : OnActivity::all())
        if (rule.isDaily || (rule.isWeekly && week != previousWeek)) progress.taken.erase(id);
    // If signing in began on a later date than both today and the player's previous day, the clock of the computer was
    // ahead at that time, and signing in begins again. If the date is later than only one of the two, the clock may be
    // wrong now, so nothing is changed.
    if (std::max(previousDay, today) < progress.firstDay) progress.firstDay = 0;
}

// Begins the cycle of signing in again after its last day.
void beginSignInCycle(const Role& role, Progress& progress) {
    auto cycleLength = static_cast<int32_t>(Activities::getQianDaoVo(1).size());
    if (progress.firstDay && signInDay(progress) <= cycleLength) return;
    progress.firstDay = role.server.date();
    progress.makeUps = 0;
    progress.taken.erase(Activities::qiandaoId);
}

// Returns the player's progress after adding what has changed with the time: days, weeks and his seconds online.
Progress& progressOf(Role& role) {
    auto& progress = role.get<Progress>();
    beginDay(role, progress);
    for (const auto& [id, rule] : OnActivity::all())
        if (rule.begin) rule.begin(role);
    beginSignInCycle(role, progress);
    int32_t now = role.server.seconds(), countedUntil = std::max(progress.lastSeen, role.lastLoginTime);
    progress.onlineSeconds += std::max(0, now - countedUntil);
    progress.lastSeen = now;
    return progress;
}

// Each command of the player updates his time online, because nothing is counted when he disconnects.
const OnDeed plays([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Asked && role.gate && role.gate->isReady) progressOf(role);
});

// Counts how often all players together have claimed the rewards that only the first players get, by activity and row.
struct Race {
    static constexpr const char* saved = "race";
    int32_t& of(int32_t activity, int32_t row) { return taken[activity * 100 + row]; }

    std::map<int32_t, int32_t> taken;
};

// Signing in for a missed day costs items, unless the player's privilege allows another free one. `place` is the index
// of the day.
void payForLateDay(Role& role, int32_t place, const Value& row) {
    Progress& progress = progressOf(role);
    bool isMissedDay = place + 1 < signInDay(progress);
    if (!isMissedDay) return;
    int32_t freeMakeUps = privilegeOf(role).i("buqian");
    if (progress.makeUps >= freeMakeUps) role.get<Bag>().spend(row.i("consume_item"), row.i("consume_num"));
    ++progress.makeUps;
}

bool hasSignInDay(const Role& role, int32_t place, const Value&) { return place < signInDay(role.get<Progress>()); }
const Value& signInRows(const Role&) { return Activities::getQianDaoVo(1); }
bool wasOnlineLongEnough(const Role& role, int32_t, const Value& row) {
    int32_t minutes = row.i("get_condition1");
    return role.get<Progress>().onlineSeconds >= minutes * 60;
}

const OnActivity days(Activities::denglujl,
                      [](const Role& role, int32_t place, const Value&) { return place < role.get<Progress>().days; });
const OnActivity signIn(Activities::qiandaoId, {.isDue = hasSignInDay, .pay = payForLateDay, .rows = signInRows});
const OnActivity online(Activities::zaixian, {.isDue = wasOnlineLongEnough, .isDaily = true});
const OnActivity levels(Activities::DengLevelId, [](const Role& role, int32_t, const Value& row) {
    return hasReached(role, row.i("get_condition1"));
});
const OnActivity hints(Activities::WenXinTishiId, OnActivity::always),
    guide(Activities::bianQiangId, OnActivity::always);
const OnActivity retrieval(Activities::ziyuan, OnActivity::never);
const OnActivity codes(giftCodes, OnActivity::never);
const OnSpecial makeUps(Activities::MakeUps, [](Role& role) { return role.get<Progress>().makeUps; });
const OnSpecial signedIn(Activities::SignInDay, [](Role& role) { return signInDay(role.get<Progress>()); });
const OnSpecial seconds(Activities::OnlineSeconds, [](Role& role) { return progressOf(role).onlineSeconds; });
const OnSpecial cycle(Activities::SignInCycle, [](Role&) { return 1; });

Race& race(const Role& role) { return role.server.get<Race>(); }

// Returns how often a player can claim the row. If only the number for all players is limited, he can claim it again
// and again.
int32_t limitOf(const Value& row) {
    int32_t personalLimit = row.i("personal_limit_num");
    if (personalLimit) return personalLimit;
    return row.i("global_limit_num") ? INT32_MAX : 1;
}

// Returns what the client shows of an activity that is a list of rewards: whether each reward can be claimed, and how
// often it was claimed. The client identifies a reward by its `index` in the whole table. The functions of `rule`
// expect its `place` among the rewards that are offered today.
XinHuoDong stateOf(const Role& role, int32_t id) {
    const ActivityRules& rule = OnActivity::all().at(id);
    XinHuoDong activity{id, {}, {}};
    const std::vector<int32_t>& claimedRows = valueIn(role.get<Progress>().taken, id);
    for (const auto& [row, index] : rowsOf(role, id)) {
        auto place = static_cast<int32_t>(activity.state.size());
        auto claims = static_cast<int32_t>(std::ranges::count(claimedRows, index));
        int32_t limitForAll = row.i("global_limit_num");
        // Some rewards are only for the first players who claim them, so the claims of all players are counted.
        int32_t countedClaims = limitForAll ? race(role).of(id, index) : claims;
        bool isAnyLeft = !limitForAll || countedClaims < limitForAll;
        bool isClaimable = rule.isDue(role, place, row) && isAnyLeft;
        int32_t state = isClaimable ? State::Claimable : State::NotYet;
        if (claims >= limitOf(row)) state = State::Taken;
        int32_t shownCount = rule.count ? rule.count(role, place) : countedClaims;
        if (shownCount) activity.anum.push_back({index, shownCount});
        activity.state.push_back({index, state});
    }
    return activity;
}

// The state that is sent to the client. Rows that are for sale aren't reported as claimable, because the client would
// show a red dot for them.
XinHuoDong shownStateOf(Role& role, int32_t id) {
    const ActivityRules& rule = OnActivity::all().at(id);
    XinHuoDong activity = rule.state ? rule.state(role) : stateOf(role, id);
    if (!rule.isForSale) return activity;
    for (XinHuoDong::Row& row : activity.state)
        if (row.value == State::Claimable && rule.isForSale(table("other_activity")[id][row.index]))
            row.value = State::NotYet;
    return activity;
}

// Values that don't belong to a single activity, such as the seconds online.
std::vector<XinHuoDong::Row> specialValues(Role& role) {
    std::vector<XinHuoDong::Row> values;
    for (const auto& [key, get] : OnSpecial::all()) values.push_back({key, get(role)});
    return values;
}

ActivityList listOf(Role& role, const ActivityAsk& ask) {
    progressOf(role);
    ActivityList answer{ask.onlyThese, {}, specialValues(role)};
    for (const auto& [id, rule] : OnActivity::all())
        if (bool isWanted = ask.ids.empty() || has(ask.ids, id); isWanted && isActivityOn(role, id))
            answer.activities.push_back(shownStateOf(role, id));
    return answer;
}

const OnCommand list(listActivities, [](Role& role, const ActivityAsk& ask) { return listOf(role, ask); });

const OnDeed level([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Reached) return;
    for (int32_t id :
         {Activities::DengLevelId, Activities::CaoZhiLiCai, Activities::shenZhuangId, Activities::DengjiId})
        tellActivity(role, id);
});

bool isWantedBy(const Activities::Rows& rows, int32_t cid) {
    return any(rows, [cid](const Activities::Row& row) {
        return any(row.row["get_condition1"].items(), [cid](const Value& item) { return item.i() == cid; });
    });
}
// When the player gets or loses an item that he could hand in for an activity, his client gets the new state of the
// activity. The timer sends it after the answer to the command that has changed the bag.
const OnHeld exchanges([](Role& role, int32_t cid) {
    for (const auto& [id, rule] : OnActivity::all()) {
        bool isExchange = rule.isDue == OnActivity::hasItems;
        if (isExchange && isActivityOn(role, id) && isWantedBy(rowsOf(role, id), cid))
            role.server.after(1, role, id, tellActivity);
    }
});

// The latest prizes of the players, by activity.
struct Records {
    static constexpr const char* saved = "activityrecords";
    std::map<int32_t, std::vector<ActivityRecord>> all;
};
const OnCommand records(Events::send_god_money_alljilu, [](Role& role) {
    std::vector<ActivityRecords> answer;
    for (const auto& [type, records] : role.server.get<Records>().all) answer.push_back({type, records});
    return answer;
});

// The number of the day or week for which a reward is claimed, or 0 if it can be claimed only once.
int32_t periodOf(const Role& role, int32_t id) {
    const ActivityRules& rule = OnActivity::all().at(id);
    if (rule.isDaily) return role.server.date();
    return rule.isWeekly ? (role.server.day() - 1) / daysPerWeek : 0;
}
// Lists the rewards that the player has earned and not claimed. Rewards for the first players aren't among them,
// because they belong to nobody before they are claimed.
void listDue(const Role& role, DueList& due) {
    for (const auto& [id, rule] : OnActivity::all()) {
        bool isFree = !rule.pay, mustBeEarned = rule.isDue && rule.isDue != OnActivity::always;
        if (!isFree || !mustBeEarned || !isActivityOn(role, id)) continue;
        XinHuoDong activity = stateOf(role, id);
        for (const auto& [row, index] : rowsOf(role, id)) {
            bool isForFirstPlayers = row.i("global_limit_num") > 0;
            if (activity.stateOf(index) != State::Claimable || isForFirstPlayers) continue;
            Award award = awardFor(role, row);
            Due& reward = due.add(id * 100 + index, periodOf(role, id), award.items, award.counts);
            reward.title = table("activity_info")[id].s("name");
        }
    }
}
// Stores that a reward was sent by mail, so that the player can't claim it again. A reward of an earlier day or week
// can't be claimed any more and needn't be stored. `due.row` consists of the activity and the row, see listDue().
void bookSent(Role& role, const Due& due) {
    int32_t id = due.row / 100, row = due.row % 100;
    if (due.period == periodOf(role, id)) role.get<Progress>().taken[id].push_back(row);
}
const OnDue earned("福利", {listDue, bookSent, [](Role& role) { progressOf(role); }});

// Gives the player a reward of an activity that is a list of rewards, and takes its price if it has one. `index` is the
// position of the reward in the whole table, `place` that among the rewards which are offered today.
void claimRow(Role& role, Progress& progress, int32_t id, int32_t index) {
    if (stateOf(role, id).stateOf(index) != State::Claimable) throw Refused{Texts::notClaimable};
    Activities::Rows rows = rowsOf(role, id);
    auto found = std::ranges::find(rows, index, &Activities::Row::kindex);
    auto place = static_cast<int32_t>(found - rows.begin());
    const Value& row = found->row;
    Award award = awardFor(role, row);
    role.get<Bag>().checkRoom(award.items, award.counts);
    if (auto* pay = OnActivity::all().at(id).pay) pay(role, place, row);
    // Stores the claim. Without takeDue() the reward would also be sent by mail, as one that has expired.
    takeDue(role, [&] { progress.taken[id].push_back(index); });
    if (row.i("global_limit_num")) ++race(role).of(id, index);
    role.get<Bag>().reward(award.items, award.counts);
}

const OnCommand claim(claimActivity, [](Role& role, const ActivityClaim& wanted) {
    Progress& progress = progressOf(role);
    if (!isActivityOn(role, wanted.hid)) throw Refused{Texts::notClaimable};
    if (auto* claim = OnActivity::all().at(wanted.hid).claim) claim(role, wanted.row);
    else claimRow(role, progress, wanted.hid, wanted.row);
    return ActivityClaimed{0, shownStateOf(role, wanted.hid), specialValues(role)};
});

}  // namespace activities

// True if the activity runs today. The table counts the days from the opening of the server, or from its merge.
bool isActivityOn(const Role& role, int32_t id) {
    const Value& row = table("activity_info")[id];
    bool isSinceMerge = row.i("time_type") == activities::Activities::SinceMerge;
    int32_t day = isSinceMerge ? role.server.mergeDay() : role.server.day();
    int32_t firstDay = row.i("time_begin"), lastDay = row.i("time_end");
    bool hasEnded = lastDay && day > lastDay;
    return OnActivity::find(id) && day >= firstDay && !hasEnded;
}

// The items of a row that are made for the player's class and gender. Players with the VIP level of the row get twice
// as many.
Award awardFor(const Role& role, const Value& row) {
    Award award;
    int32_t vipLevel = row.i("vip_lvl");
    int32_t factor = vipLevel && vipOf(role) >= vipLevel ? 2 : 1;
    const Value &items = row["award_items"], &counts = row["award_num"];
    for (int i = 0; i < static_cast<int>(items.size()); ++i) {
        if (!isFor(role, items[i].i())) continue;
        award.items.push_back(items[i]);
        award.counts.push_back(counts[i].i(1) * factor);
    }
    return award;
}

void tellActivity(Role& role, int32_t id) { role.send(listActivities, activities::listOf(role, {1, {id}})); }
void tellActivities(Role& role) { role.send(listActivities, activities::listOf(role, {0, {}})); }
void tellActivitiesLater(Role& role, int32_t seconds) {
    // A timer replaces an earlier one with the same function and arguments. `seconds` is passed as an argument, so that
    // timers with different delays don't replace each other.
    role.server.after(seconds * int64_t{1000}, role, seconds, [](Role& role, int32_t /*seconds*/) {
        if (role.gate) tellActivities(role);
    });
}
void checkStillThere(Role& role, int32_t until) {
    constexpr int32_t offersChanged = -3705;
    if (role.server.seconds() < until) return;
    tellActivities(role);
    throw Refused{offersChanged};
}

void record(Role& role, int32_t activity, int32_t cid, int32_t count) {
    constexpr size_t recordsKept = 50;
    auto& records = role.server.get<activities::Records>().all[activity];
    records.insert(records.begin(), {role.record.nickname, cid, count});
    records.resize(std::min(records.size(), recordsKept));
}

// Returns the rewards that are offered today, each with its index in the whole table.
XinHuoDongGanS::Rows rowsOf(const Role& role, int32_t activity) {
    auto ownRows = OnActivity::all().at(activity).rows;
    const Value& allRows = ownRows ? ownRows(role) : table("other_activity")[activity];
    XinHuoDongGanS::Rows rowsOfToday;
    int32_t index = 0, today = role.server.day();
    for (const Value& row : allRows.items()) {
        const Value& period = row["kf_day"];
        bool isOffered = period.isNull() || (period[0].i() <= today && today <= period[1].i());
        if (isOffered) rowsOfToday.push_back({row, index});
        ++index;
    }
    return rowsOfToday;
}
Value activityRow(const Role& role, int32_t activity, int32_t place) {
    XinHuoDongGanS::Rows rows = rowsOf(role, activity);
    return place >= 0 && place < std::ssize(rows) ? rows[static_cast<size_t>(place)].row : Value();
}
int32_t takenOf(const Role& role, int32_t activity, int32_t place) {
    XinHuoDongGanS::Rows rows = rowsOf(role, activity);
    if (place < 0 || place >= std::ssize(rows)) return 0;
    int32_t index = rows[static_cast<size_t>(place)].kindex;
    const std::vector<int32_t>& claimedRows = valueIn(role.get<activities::Progress>().taken, activity);
    return static_cast<int32_t>(std::ranges::count(claimedRows, index));
}

void OnActivity::payIngots(Role& role, int32_t, const Value& row) {
    role.get<Bag>().spendIngots(row["consume_num"][0].i());
}

bool OnActivity::hasItems(const Role& role, int32_t, const Value& row) {
    const Value &items = row["get_condition1"], &counts = row["get_condition1_num"];
    for (int i = 0; i < static_cast<int>(items.size()); ++i)
        if (role.get<Bag>().count(items[i].i()) < counts[i].i()) return false;
    return true;
}

void OnActivity::handIn(Role& role, int32_t, const Value& row) {
    const Value &items = row["get_condition1"], &counts = row["get_condition1_num"];
    for (int i = 0; i < static_cast<int>(items.size()); ++i) role.get<Bag>().spend(items[i].i(), counts[i].i());
}

}  // namespace demo
