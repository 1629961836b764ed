#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Deeds.h"
#include "features/activities/frame/events.h"
#include "features/activities/frame/messages.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Server.h"
#include "Tasks.h"

namespace demo {

namespace activities {

using All = XinHuoDongGanS;
using State = XinHuoDong::State;

constexpr int32_t notYet = -3703;
constexpr int32_t giftCodes = 1021;

// What the player has done for the activities, and what he got for it.
struct Progress {
    static constexpr const char* saved = "activities";
    template <class S> void body(S& s) { s(days, lastDay, firstDay, makeUps, onlineSeconds, lastSeen, taken); }

    int32_t days = 0, lastDay = 0;      // on which he came
    int32_t firstDay = 0, makeUps = 0;  // of the signing in
    int32_t onlineSeconds = 0, lastSeen = 0;
    std::map<int32_t, std::vector<int32_t>> taken;  // rows, by activity
};

int32_t signInDay(const Progress& progress) { return std::max(1, progress.lastDay - progress.firstDay + 1); }

Progress& progressOf(Role& role) {
    auto& progress = role.get<Progress>();
    int32_t now = role.server.seconds(), today = role.server.date();
    if (int32_t before = std::exchange(progress.lastDay, today); before != today) {
        int32_t day = role.server.day() - 1;
        bool isNewWeek = day / 7 != (day - today + before) / 7;
        ++progress.days;
        progress.onlineSeconds = 0;
        progress.lastSeen = Server::startOf(today);
        for (const auto& [id, rule] : OnActivity::all())
            if (rule.isDaily || (rule.isWeekly && isNewWeek)) progress.taken.erase(id);
        // Two days before the first one: that was noted while the machine's clock was ahead. On a single one it may be
        // today's clock that stands back.
        if (std::max(before, today) < progress.firstDay) progress.firstDay = 0;
    }
    for (const auto& [id, rule] : OnActivity::all())
        if (rule.begin) rule.begin(role);
    if (!progress.firstDay || signInDay(progress) > static_cast<int32_t>(All::getQianDaoVo(1).size())) {
        progress.firstDay = today;
        progress.makeUps = 0;
        progress.taken.erase(All::qiandaoId);
    }
    progress.onlineSeconds += std::max(0, now - std::max(progress.lastSeen, role.lastLoginTime));
    progress.lastSeen = now;
    return progress;
}

// His time counts as long as he does something, whenever he leaves.
const OnDeed plays([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Asked && role.gate && role.gate->isReady) progressOf(role);
});

// How many of all players have taken what is only for the first, by activity and row.
struct Race {
    static constexpr const char* saved = "race";
    int32_t& of(int32_t activity, int32_t row) { return taken[activity * 100 + row]; }

    std::map<int32_t, int32_t> taken;
};

// A day that he has missed costs something.
void payForLateDay(Role& role, int32_t place, const Value& row) {
    Progress& progress = progressOf(role);
    if (place + 1 >= signInDay(progress)) return;
    int32_t free = privilegeOf(role).i("buqian");
    if (progress.makeUps >= free) role.get<Bag>().spend(row.i("consume_item"), row.i("consume_num"));
    ++progress.makeUps;
}

const OnActivity days(All::denglujl,
                      [](const Role& role, int32_t place, const Value&) { return place < role.get<Progress>().days; });
const OnActivity signIn(All::qiandaoId,
                        {
                            .isDue = [](const Role& role, int32_t place,
                                        const Value&) { return place < signInDay(role.get<Progress>()); },
                            .pay = payForLateDay,
                            .rows = [](const Role&) -> const Value& { return All::getQianDaoVo(1); },
                        });
const OnActivity online(All::zaixian, {
                                          .isDue =
                                              [](const Role& role, int32_t, const Value& row) {
                                                  return role.get<Progress>().onlineSeconds >=
                                                         row.i("get_condition1") * 60;
                                              },
                                          .isDaily = true,
                                      });
const OnActivity levels(All::DengLevelId, [](const Role& role, int32_t, const Value& row) {
    return hasReached(role, row.i("get_condition1"));
});
const OnActivity hints(All::WenXinTishiId, OnActivity::always), guide(All::bianQiangId, OnActivity::always);
const OnActivity retrieval(All::ziyuan, OnActivity::never);
const OnActivity codes(giftCodes, OnActivity::never);
const OnSpecial makeUps(All::MakeUps, [](Role& role) { return role.get<Progress>().makeUps; });
const OnSpecial signedIn(All::SignInDay, [](Role& role) { return signInDay(role.get<Progress>()); });
const OnSpecial seconds(All::OnlineSeconds, [](Role& role) { return progressOf(role).onlineSeconds; });
const OnSpecial cycle(All::SignInCycle, [](Role&) { return 1; });

Race& race(const Role& role) { return role.server.get<Race>(); }

// Of what is limited for all, each may take as many as he likes.
int32_t limitOf(const Value& row) {
    int32_t own = row.i("personal_limit_num");
    return own ? own : row.i("global_limit_num") ? INT32_MAX : 1;
}

// Of those that are lists of rewards.
XinHuoDong stateOf(const Role& role, int32_t id) {
    const ActivityRules& rule = OnActivity::all().at(id);
    XinHuoDong shown{id, {}, {}};
    const std::vector<int32_t>& taken = valueIn(role.get<Progress>().taken, id);
    for (const auto& [row, index] : rowsOf(role, id)) {
        auto place = static_cast<int32_t>(shown.state.size());
        auto own = static_cast<int32_t>(std::ranges::count(taken, index));
        int32_t limit = row.i("global_limit_num"), count = limit ? race(role).of(id, index) : own;
        bool isDue = rule.isDue(role, place, row) && (!limit || count < limit);
        if (int32_t told = rule.count ? rule.count(role, place) : count) shown.anum.push_back({index, told});
        shown.state.push_back({index, own >= limitOf(row) ? State::Taken : isDue ? State::Claimable : State::NotYet});
    }
    return shown;
}

// As the client hears it.
XinHuoDong toldOf(Role& role, int32_t id) {
    const ActivityRules& rule = OnActivity::all().at(id);
    XinHuoDong told = rule.state ? rule.state(role) : stateOf(role, id);
    if (auto* isForSale = rule.isForSale)
        for (XinHuoDong::Row& row : told.state)
            if (row.value == State::Claimable && isForSale(table("other_activity")[id][row.index]))
                row.value = State::NotYet;
    return told;
}

std::vector<XinHuoDong::Row> special(Role& role) {
    std::vector<XinHuoDong::Row> values;
    for (const auto& [key, get] : OnSpecial::all()) values.push_back({key, get(role)});
    return values;
}

ActivityList listOf(Role& role, const ActivityAsk& ask) {
    progressOf(role);
    ActivityList answer{ask.onlyThese, {}, special(role)};
    for (const auto& [id, rule] : OnActivity::all())
        if (isActivityOn(role, id) && (ask.ids.empty() || std::ranges::count(ask.ids, id)))
            answer.activities.push_back(toldOf(role, id));
    return answer;
}

const OnCommand list(listActivities, [](Role& role, const ActivityAsk& ask) { return listOf(role, ask); });

const OnDeed level([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Reached) return;
    for (int32_t id : {All::DengLevelId, All::CaoZhiLiCai, All::shenZhuangId, All::DengjiId}) tellActivity(role, id);
});

bool wants(const All::Rows& rows, int32_t cid) {
    return any(rows, [cid](const All::Row& row) {
        return any(row.row["get_condition1"].items(), [cid](const Value& item) { return item.i() == cid; });
    });
}
// What can be handed in changes with the bag. It is told behind the answer to what changed it.
const OnHeld exchanges([](Role& role, int32_t cid) {
    for (const auto& [id, rule] : OnActivity::all())
        if (rule.isDue == OnActivity::hasItems && isActivityOn(role, id) && wants(rowsOf(role, id), cid))
            role.server.after(1, role, id, tellActivity);
});

struct Records {
    static constexpr const char* saved = "activityrecords";
    std::map<int32_t, std::vector<ActivityRecord>> all;
};
const OnCommand records(Events::send_god_money_alljilu, [](Role& role) {
    std::vector<ActivityRecords> answer;
    for (const auto& [type, records] : role.server.get<Records>().all) answer.push_back({type, records});
    return answer;
});

int32_t periodOf(const Role& role, int32_t id) {
    const ActivityRules& rule = OnActivity::all().at(id);
    return rule.isDaily ? role.server.date() : rule.isWeekly ? (role.server.day() - 1) / 7 : 0;
}
// What is only for the first ones is nobody's before he has it.
void listDue(const Role& role, DueList& due) {
    for (const auto& [id, rule] : OnActivity::all()) {
        bool isEarned = rule.isDue && !rule.pay && rule.isDue != OnActivity::always;
        if (!isEarned || !isActivityOn(role, id)) continue;
        XinHuoDong now = stateOf(role, id);
        for (const auto& [row, index] : rowsOf(role, id)) {
            if (now.stateOf(index) != State::Claimable || row.i("global_limit_num")) continue;
            Award award = awardFor(role, row);
            due.add(id * 100 + index, periodOf(role, id), award.items, award.counts).title =
                table("activity_info")[id].s("name");
        }
    }
}
void bookSent(Role& role, const Due& due) {
    int32_t id = due.row / 100;
    if (due.period == periodOf(role, id)) role.get<Progress>().taken[id].push_back(due.row % 100);
}
const OnDue earned("福利", {listDue, bookSent, [](Role& role) { progressOf(role); }});

void take(Role& role, Progress& progress, int32_t id, int32_t index) {
    if (stateOf(role, id).stateOf(index) != State::Claimable) throw Refused{notYet};
    All::Rows rows = rowsOf(role, id);
    auto found = std::ranges::find(rows, index, &All::Row::kindex);
    const Value& row = found->row;
    Award award = awardFor(role, row);
    role.get<Bag>().checkRoom(award.items, award.counts);
    if (auto* pay = OnActivity::all().at(id).pay) pay(role, static_cast<int32_t>(found - rows.begin()), row);
    takeDue(role, [&] { progress.taken[id].push_back(index); });
    if (row.i("global_limit_num")) ++race(role).of(id, index);
    role.get<Bag>().reward(award.items, award.counts);
}

const OnCommand claim(claimActivity, [](Role& role, const ActivityClaim& wanted) {
    Progress& progress = progressOf(role);
    if (!isActivityOn(role, wanted.hid)) throw Refused{notYet};
    if (auto* claim = OnActivity::all().at(wanted.hid).claim) claim(role, wanted.row);
    else take(role, progress, wanted.hid, wanted.row);
    return ActivityClaimed{0, toldOf(role, wanted.hid), special(role)};
});

}  // namespace activities

// The days of some are counted from the merge.
bool isActivityOn(const Role& role, int32_t id) {
    const Value& row = table("activity_info")[id];
    int32_t day = row.i("time_type") == activities::All::SinceMerge ? role.server.mergeDay() : role.server.day();
    int32_t last = row.i("time_end");
    return OnActivity::find(id) && day >= row.i("time_begin") && (!last || day <= last);
}

Award awardFor(const Role& role, const Value& row) {
    Award award;
    int32_t vip = row.i("vip_lvl"), times = vip && vipOf(role) >= vip ? 2 : 1;
    int i = 0;
    for (const Value& item : row["award_items"].items()) {
        int32_t count = row["award_num"][i++].i(1);
        if (isFor(role, item.i())) {
            award.items.push_back(item);
            award.counts.push_back(count * times);
        }
    }
    return award;
}

void tellActivity(Role& role, int32_t id) { role.send(listActivities, activities::listOf(role, {1, {id}})); }
void tellActivities(Role& role) { role.send(listActivities, activities::listOf(role, {0, {}})); }
void tellActivitiesLater(Role& role, int32_t seconds) {
    role.server.after(seconds * int64_t{1000}, role, seconds, [](Role& role, int32_t /*each span by itself*/) {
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
    constexpr size_t kept = 50;
    auto& records = role.server.get<activities::Records>().all[activity];
    records.insert(records.begin(), {role.record.nickname, cid, count});
    records.resize(std::min(records.size(), kept));
}

activities::All::Rows rowsOf(const Role& role, int32_t activity) {
    auto own = OnActivity::all().at(activity).rows;
    activities::All::Rows rows;
    int32_t index = 0, today = role.server.day();
    for (const Value& row : (own ? own(role) : table("other_activity")[activity]).items()) {
        const Value& days = row["kf_day"];
        if (days.isNull() || (days[0].i() <= today && today <= days[1].i())) rows.push_back({row, index});
        ++index;
    }
    return rows;
}
Value activityRow(const Role& role, int32_t activity, int32_t place) {
    activities::All::Rows rows = rowsOf(role, activity);
    return place >= 0 && place < std::ssize(rows) ? rows[static_cast<size_t>(place)].row : Value();
}
int32_t takenOf(const Role& role, int32_t activity, int32_t place) {
    activities::All::Rows rows = rowsOf(role, activity);
    if (place < 0 || place >= std::ssize(rows)) return 0;
    int32_t row = rows[static_cast<size_t>(place)].kindex;
    return static_cast<int32_t>(std::ranges::count(valueIn(role.get<activities::Progress>().taken, activity), row));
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
