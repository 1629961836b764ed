#include "Battle.h"

#include "Asked.h"
#include "base/lists.h"
#include "Boards.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "Excursion.h"
#include "features/chat/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "Hours.h"
#include "Mailbox.h"
#include "OnBegin.h"
#include "OnCommand.h"
#include "OnGate.h"
#include "world/notices/messages.h"

namespace demo {

namespace battle {

struct Battles {
    static constexpr const char* saved = "battles";
    explicit Battles(Server& server) {
        for (const Battle::Rules& rules : OnBattle::all())
            if (Battle& battle = all.emplace_back(server, rules); rules.isOpenAlways) battle.await();
    }
    template <class S> void body(S& s) {
        std::map<int32_t, BattleState> states;  // by the scene
        for (const Battle& battle : all) states[battle.rules.scene] = battle;
        s(states);
        for (Battle& battle : all) static_cast<BattleState&>(battle) = states[battle.rules.scene];
    }
    std::list<Battle> all;
};
const OnBegin goOn([](Server& server) {
    constexpr int32_t longest = 60;  // until one begins, or the clock was wrong when somebody came
    for (Battle& battle : server.get<Battles>().all) {
        if (battle.begins > server.seconds() + longest) static_cast<BattleState&>(battle) = {};
        battle.watch();
    }
});

const OnDeed arrived([](Role& role, Deed deed, int32_t, int32_t) {
    auto battle = deed == Deed::Travelled || deed == Deed::Entered ? Battle::of(role) : nullptr;
    if (!battle) return;
    if (deed == Deed::Travelled) {
        battle->forgetEnd(role);
        battle->begin();
    }  // that was another time
    else
        battle->welcome(role);
});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (auto battle = deed == Deed::Killed ? Battle::of(role) : nullptr)
        battle->fell(role, table("robot")[monster].i("lvl"));
});
const OnFall fell([](Role& role, Living& killer) {
    constexpr int32_t forPlayer = 50;
    auto winner = killer.master();
    auto battle = winner ? Battle::of(role) : nullptr;
    if (!battle) return;
    int32_t camp = battle->fighter(role).camp;
    if (!camp || camp != battle->fighter(winner->role).camp) battle->fell(winner->role, forPlayer);
});
const OnBlow early([](Role& role, Damage& damage) {
    if (auto battle = Battle::of(role); battle && battle->isEarly()) damage.amount = 0;
});

}  // namespace battle

OnBattle::OnBattle(const Battle::Rules& rules, std::source_location at) : ManyRows(rules) {
    for (int32_t scene = rules.scene; scene <= std::max(rules.scene, rules.last); ++scene)
        OnGate(
            scene, [](Role& role, int32_t scene) { Battle::in(role.server, scene)->admit(role); }, at);
}

Maybe<Battle> Battle::in(Server& server, int32_t scene) {
    for (Battle& battle : server.get<battle::Battles>().all)
        if (scene == battle.rules.scene || (scene > battle.rules.scene && scene <= battle.rules.last)) return &battle;
    return nullptr;
}

const Value& Battle::terms() const { return table("battle")[rules.scene]; }

Battle::Fighter& Battle::fighter(Role& role) {
    auto found = std::ranges::find(fighters, role.record.id, &Fighter::role);
    if (found != fighters.end()) return *found;
    return fighters.emplace_back(Fighter{role.record.id, rules.campOf ? rules.campOf(*this, role) : 0});
}

int32_t Battle::placeOf(int64_t role) const {
    auto found = std::ranges::find(fighters, role, &Fighter::role);
    if (found == fighters.end() || !found->points) return 0;
    // As the ranking lists them: of equal ones, who had his points first.
    auto isAhead = [&](const Fighter& one) {
        return one.points > found->points || (one.points == found->points && &one < &*found);
    };
    return 1 + static_cast<int32_t>(std::ranges::count_if(fighters, isAhead));
}

int32_t Battle::pointsOf(int32_t camp) const {
    int32_t sum = 0;
    for (const Fighter& one : fighters) sum += one.camp == camp ? one.points : 0;
    return sum;
}

// An event may have further rows, for other hours of the day.
static int32_t hoursLeft(const Server& server, int32_t activity) {
    const Value& all = table("activity");
    int32_t left = 0;
    for (const Value::Field& row : all.fields())
        if (row.value["open"] == all[activity]["open"]) left = std::max(left, activityLeft(server, row.value));
    return left;
}

// Clients lead out by their own clocks, and nobody is to miss his reward: so it ends some seconds early, and none
// begins in these.
static constexpr int32_t reserve = 2;

// Who leaves is asked this as well: whether he could come back. So it changes nothing.
void Battle::admit(const Role& role) const {
    constexpr int32_t notNow = -3108, tooLate = -3110;
    bool isOn = server.seconds() < ends;
    if (!isOn && !rules.isOpenAlways && hoursLeft(server, rules.activity) <= reserve) throw Refused{notNow};
    if (isOn && any(fighters, [&](const Fighter& one) { return one.role == role.record.id && one.isOut; }))
        throw Refused{tooLate};
}

void Battle::begin() {
    int32_t now = server.seconds(), left = hoursLeft(server, rules.activity);
    if (now < ends || left <= reserve) return;
    finish();  // the server may have begun anew since the last one
    fighters.clear();
    results_.clear();
    holder = 0;
    isDecided = false;
    begins = now + std::min(terms().i("ready_time"), left);
    ends = std::min(begins + terms().i("fight_time", left), now + left);
    if (rules.begin) rules.begin(*this);
    watch();
}

void Battle::await() {
    constexpr int32_t day = 86400;
    int32_t opens = secondsUntil(server, table("activity")[rules.activity]["open_time"][0].i());
    server.after((opens > 0 ? opens : opens + day) * int64_t{1000}, rules.scene, [](Server& server, int32_t scene) {
        Battle& battle = *in(server, scene);
        battle.begin();
        battle.await();
    });
}

void Battle::watch() {
    if (isDecided) return;
    if (server.seconds() + reserve >= ends) return finish();
    if (isFought() && rules.second) rules.second(*this);
    if (isDecided) return;
    tellAll();
    server.after(1000, rules.scene, [](Server& server, int32_t scene) { in(server, scene)->watch(); });
}

void Battle::tellAll() {
    std::ranges::stable_sort(fighters, std::greater(), &Fighter::points);
    each([this](Role& role) { tell(role); });
}

// In some battles whoever has done much gets more for each enemy.
static int32_t withBonus(const Value& terms, int32_t points, int32_t before) {
    const Value& thresholds = terms["gongxian"];
    int reached = 0;
    while (reached + 1 < static_cast<int>(thresholds.size()) && before >= thresholds[reached + 1][0].i()) ++reached;
    return points * terms["gx_rate"][reached].i(100) / 100;
}

void Battle::score(Role& role, int32_t points) {
    if (!isFought()) return;
    Fighter& own = fighter(role);
    ++own.kills;
    own.points += withBonus(terms(), points, own.points);
}

void Battle::fell(Role& role, int32_t points) { score(role, rules.worthOf ? rules.worthOf(role, points) : points); }

void Battle::tell(Role& role) {
    constexpr int32_t toRead = 60;
    int32_t now = server.seconds();
    // A player who waits for the next battle hears nothing of the last one, unless its result is about to be shown.
    if (now > ends + toRead && !results_.contains(role.record.id)) {
        role.get<Boards>().show(newBattlePhase, Battlefield::Phase{.type = 0});
        return role.get<Boards>().show(newBattleRanks, BattleRanks());
    }
    const Fighter& own = fighter(role);
    Battlefield::Phase phase{.sha = own.kills,
                             .jifen = own.points,
                             .type = isEarly(),
                             .time = std::max((isEarly() ? begins : ends) - now, 0),
                             .unrewarded = rewardsLeft(role) < !own.isRewarded};
    BattleRanks ranking{.own = placeOf(own.role)};
    for (const Fighter& one : fighters)
        if (auto player = one.points ? server.accounts.findRole(one.role) : nullptr)
            ranking.ranks.push_back({one.role, player->record.nickname, one.points, one.camp});
    shorten(ranking.ranks);
    if (rules.look) rules.look(*this, role, phase, ranking);
    Battlefield::Phase seen = phase;
    seen.time = 0;
    role.get<Boards>().show(newBattlePhase, phase, seen);
    role.get<Boards>().show(newBattleRanks, ranking);
}

void Battle::welcome(Role& role) {
    constexpr int32_t inChat = 6, onlyShown = 10, timesLeft = 797, noneLeft = 798;
    if (rules.isOpenAlways) begin();  // the server may have begun anew
    auto result = results_.find(role.record.id);
    bool isPast = server.seconds() >= ends && !rules.isOpenAlways;
    if (result == results_.end() && (isPast || fighter(role).isOut)) return bringHome(role);
    tell(role);
    if (result != results_.end()) role.gate->send(Message{{battleIsOver.id}, result->second});
    else if (role.chat && rewardsLeft(role) <= 0) role.chat->send(chatNoticeCame, inChat, noneLeft);
    else if (role.chat && terms().i("rewards"))
        role.chat->send(chatNoticeCame, onlyShown, timesLeft, rewardsLeft(role));
}

// Whoever doesn't leave by himself is led out.
void Battle::finish() {
    constexpr int64_t toLeave = 45000;  // with all that he picks up
    if (std::exchange(isDecided, true)) return;
    ends = std::min(ends, server.seconds());
    tellAll();
    if (rules.end) rules.end(*this);
    if (!rules.isOpenAlways)
        server.after(toLeave, rules.scene, [](Server& server, int32_t scene) { in(server, scene)->leadOut(); });
}

void Battle::leadOut() {
    if (isDecided) each([](Role& role) { bringHome(role); });
}

int32_t Battle::rewardsLeft(Role& role) const {
    int32_t most = terms().i("rewards");
    return most ? most - role.get<BattleRewards>().in(*this) : INT32_MAX;
}

void Battle::reward(Role& role, const Value& items, const Value& counts, const std::string& text) {
    if (!std::exchange(fighter(role).isRewarded, true)) ++role.get<BattleRewards>().in(*this);
    if (rewardsLeft(role) < 0) return;
    Mailbox::Letter letter{.title = table("activity")[rules.activity].s("name"), .text = text};
    for (int64_t i = 0; i < static_cast<int64_t>(items.size()); ++i)
        letter.items.push_back({items[i].i(), counts[i].i(1)});
    role.get<Mailbox>().send(letter);
}

void Battle::rewardPlaces() {
    eachWinner([this](Role& role) {
        int32_t place = placeOf(role.record.id);
        int row = MoreUtil::rankOf(terms()["award_rank"], place);
        if (row < 0) return;
        reward(role, terms()["award_item"][row], terms()["award_num"][row],
               "你在战斗中获得第" + std::to_string(place) + "名，这是你的奖励。");
    });
}

void Battle::clear() {
    auto scene = server.world.scene(rules.scene);
    for (const auto& thing : std::vector(scene->things))
        if (auto* monster = thing->as<Monster>()) scene->leave(*monster);
}

}  // namespace demo
