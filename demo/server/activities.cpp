#include "Bag.h"
#include "Deeds.h"
#include "features/activities/frame/messages.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Server.h"

using namespace demo;

namespace {

using All = XinHuoDongGanS;
using State = XinHuoDong::State;

constexpr int32_t notYet = -3703, bagFull = -1406, noMoney = -1407;
constexpr int32_t giftCodes = 1021;
constexpr int32_t daySeconds = 86400, zone = 8 * 3600;

// What the player has done for the activities, and what he got for it.
struct Progress {
    static constexpr const char* saved = "activities";
    explicit Progress(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(days, lastDay, firstDay, makeUps, onlineSeconds, lastSeen, taken); }

    Role& role;
    int32_t days = 0, lastDay = 0;      // on which he came
    int32_t firstDay = 0, makeUps = 0;  // of the signing in
    int32_t onlineSeconds = 0, lastSeen = 0;
    std::map<int32_t, std::vector<int32_t>> taken;  // rows, by activity
};

int32_t signInDay(const Progress& progress) { return progress.lastDay - progress.firstDay + 1; }

Progress& progressOf(Role& role) {
    auto& progress = role.get<Progress>();
    int32_t now = role.server.seconds(), today = (now + zone) / daySeconds;
    if (std::exchange(progress.lastDay, today) != today) {
        ++progress.days;
        progress.onlineSeconds = 0, progress.lastSeen = today * daySeconds - zone;
        progress.taken.erase(All::zaixian);
    }
    if (!progress.firstDay || signInDay(progress) > static_cast<int32_t>(All::getQianDaoVo(1).size())) {
        progress.firstDay = today, progress.makeUps = 0;
        progress.taken.erase(All::qiandaoId);
    }
    progress.onlineSeconds += std::max(0, now - std::max(progress.lastSeen, role.lastLoginTime));
    progress.lastSeen = now;
    return progress;
}

template <int32_t id> const Value& rowsOf() { return table("other_activity")[id]; }

// How many of all players have taken what is only for the first, by activity and row.
struct Race {
    static constexpr const char* saved = "race";
    explicit Race(Server&) {}
    template <class S> void body(S& s) { s(taken); }
    int32_t& of(int32_t activity, int32_t row) { return taken[activity * 100 + row]; }

    std::map<int32_t, int32_t> taken;
};

const Value& rowsOf(int32_t id) { return id == All::qiandaoId ? All::getQianDaoVo(1) : table("other_activity")[id]; }

const OnActivity days(All::denglujl,
                      [](Role& role, int32_t index, const Value&) { return index < role.get<Progress>().days; });
const OnActivity signIn(All::qiandaoId, [](Role& role, int32_t index, const Value&) {
    return index < signInDay(role.get<Progress>());
});
const OnActivity online(All::zaixian, [](Role& role, int32_t, const Value& row) {
    return role.get<Progress>().onlineSeconds >= row.i("get_condition1") * 60;
});
const OnActivity levels(All::DengLevelId, [](Role& role, int32_t, const Value& row) {
    return role.record.lvl >= row.i("get_condition1");
});
const OnActivity hints(All::WenXinTishiId, [](Role&, int32_t, const Value&) { return true; });
// Pages that are there, and whose gifts come on other ways.
const OnActivity retrieval(All::ziyuan, [](Role&, int32_t, const Value&) { return false; });
const OnActivity codes(giftCodes, [](Role&, int32_t, const Value&) { return false; });

Race& race(const Role& role) { return role.server.get<Race>(); }

bool isRunning(const Role& role, int32_t id) {
    int32_t last = table("activity_info")[id].i("time_end");
    return OnActivity::all().contains(id) && (!last || role.server.day <= last);
}

XinHuoDong stateOf(Progress& progress, int32_t id) {
    XinHuoDong shown{id, {}, {}};
    const std::vector<int32_t>& taken = progress.taken[id];
    for (const Value& row : rowsOf(id).items()) {
        auto index = static_cast<int32_t>(shown.state.size());
        bool isTaken = std::ranges::count(taken, index);
        int32_t limit = row.i("global_limit_num"), count = limit ? race(progress.role).of(id, index) : isTaken;
        bool isDue = OnActivity::all().at(id)(progress.role, index, row) && (!limit || count < limit);
        if (count) shown.anum.push_back({index, count});
        shown.state.push_back({index, isTaken ? State::Taken : isDue ? State::Claimable : State::NotYet});
    }
    return shown;
}

std::vector<XinHuoDong::Row> special(const Progress& progress) {
    return {{All::MakeUps, progress.makeUps},
            {All::SignInDay, signInDay(progress)},
            {All::OnlineSeconds, std::max(progress.onlineSeconds, 1)},
            {All::SignInCycle, 1}};
}

const OnCommand list(103501, [](Role& role, const ActivityAsk& ask) {
    Progress& progress = progressOf(role);
    ActivityList answer{ask.onlyThese, {}, special(progress)};
    for (const auto& [id, isDue] : OnActivity::all())
        if (isRunning(role, id) && (!ask.onlyThese || std::ranges::count(ask.ids, id)))
            answer.activities.push_back(stateOf(progress, id));
    return answer;
});

const OnDeed level([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Reached) tellActivity(role, All::DengLevelId);
});

// A day that he has missed costs something.
void payForLateDay(Role& role, Progress& progress, int32_t index, const Value& row) {
    if (index + 1 >= signInDay(progress)) return;
    if (!role.get<Bag>().remove(row.i("consume_item"), row.i("consume_num"))) throw Refused{noMoney};
    ++progress.makeUps;
}

void give(Role& role, const Value& row) {
    auto& bag = role.get<Bag>();
    const Value& items = row["award_items"];
    if (!bag.hasRoom(static_cast<int32_t>(items.size()))) throw Refused{bagFull};
    int i = 0;
    for (const Value& item : items.items()) {
        int32_t count = row["award_num"][i++].i(), job = table("item")[item.i()].i("job");
        if (!job || job == role.record.faction) bag.add(item.i(), count, Came::Reward);
    }
}

const OnCommand claim(103502, [](Role& role, const ActivityClaim& wanted) {
    Progress& progress = progressOf(role);
    if (!isRunning(role, wanted.hid) || stateOf(progress, wanted.hid).stateOf(wanted.row) != State::Claimable)
        throw Refused{notYet};
    const Value& row = rowsOf(wanted.hid)[wanted.row];
    if (wanted.hid == All::qiandaoId) payForLateDay(role, progress, wanted.row, row);
    give(role, row);
    progress.taken[wanted.hid].push_back(wanted.row);
    if (row.i("global_limit_num")) ++race(role).of(wanted.hid, wanted.row);
    return ActivityClaimed{0, stateOf(progress, wanted.hid), special(progress)};
});

}  // namespace

void demo::tellActivity(Role& role, int32_t id) {
    Progress& progress = progressOf(role);
    if (isRunning(role, id)) role.send(503501, ActivityList{1, {stateOf(progress, id)}, special(progress)});
}
