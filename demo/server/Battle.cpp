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

// All kinds of battles, each with the state of its present or last battle.
struct Battles {
    static constexpr const char* saved = "battles";
    explicit Battles(Server& server) {
        for (const Battle::Rules& rules : OnBattle::all()) {
            Battle& battle = all.emplace_back(server, rules);
            if (rules.isOpenAlways) battle.await();
        }
    }
    template <class S> void body(S& s) {
        std::map<int32_t, BattleState> states;  // by the scene
        for (const Battle& battle : all) states[battle.rules.scene] = battle;
        s(states);
        for (Battle& battle : all) static_cast<BattleState&>(battle) = states[battle.rules.scene];
    }
    std::list<Battle> all;
};
// Continues the battles that were running when the previous server ended.
const OnBegin goOn([](Server& server) {
    // A battle begins at most a minute after the first player has come. If it is farther away, the machine's clock was
    // wrong at that time, and the battle is dropped.
    constexpr int32_t longestWait = 60;
    for (Battle& battle : server.get<Battles>().all) {
        if (battle.begins > server.seconds() + longestWait) static_cast<BattleState&>(battle) = {};
        battle.watch();
    }
});

const OnDeed arrived([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Travelled && deed != Deed::Entered) return;
    auto battle = Battle::of(role);
    if (!battle) return;
    if (deed == Deed::Entered) return battle->welcome(role);
    battle->forgetEnd(role);  // the result of an earlier battle
    battle->begin();
});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (auto battle = deed == Deed::Killed ? Battle::of(role) : nullptr)
        battle->fell(role, table("robot")[monster].i("lvl"));
});
const OnFall fell([](Role& role, Living& killer) {
    constexpr int32_t pointsForPlayer = 50;
    auto winner = killer.master();
    auto battle = winner ? Battle::of(role) : nullptr;
    if (!battle) return;
    int32_t camp = battle->fighter(role).camp;
    bool isOfOwnCamp = camp && camp == battle->fighter(winner->role).camp;
    if (!isOfOwnCamp) battle->fell(winner->role, pointsForPlayer);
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
    for (Battle& battle : server.get<battle::Battles>().all) {
        int32_t first = battle.rules.scene, last = std::max(first, battle.rules.last);
        if (first <= scene && scene <= last) return &battle;
    }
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
    // The client's ranking has the same order. Of players with equal points, the one who had them first is ahead.
    auto isAhead = [&](const Fighter& other) {
        return other.points > found->points || (other.points == found->points && &other < &*found);
    };
    return 1 + static_cast<int32_t>(std::ranges::count_if(fighters, isAhead));
}

int32_t Battle::pointsOf(int32_t camp) const {
    int32_t sum = 0;
    for (const Fighter& fighter : fighters)
        if (fighter.camp == camp) sum += fighter.points;
    return sum;
}

// How many seconds the activity still lasts, or 0 if it isn't on. An activity that takes place several times a day has
// a row for each time, with the same value in "open".
static int32_t activitySecondsLeft(const Server& server, int32_t activity) {
    const Value& activities = table("activity");
    int32_t secondsLeft = 0;
    for (const Value::Field& row : activities.fields()) {
        bool isSameActivity = row.value["open"] == activities[activity]["open"];
        if (isSameActivity) secondsLeft = std::max(secondsLeft, activityLeft(server, row.value));
    }
    return secondsLeft;
}

// A battle ends two seconds before its time is over, and none begins in the last two seconds. Otherwise a client whose
// clock is ahead could lead the player out before he gets his reward.
static constexpr int32_t secondsBeforeEnd = 2;

// Throws Refused{} if the player may not enter the scene now. This must not change anything, because it is also called
// for players who leave the scene, to find out whether they could come back.
void Battle::admit(const Role& role) const {
    constexpr int32_t notNow = -3108, tooLate = -3110;
    bool isRunning = server.seconds() < ends;
    bool canBegin = rules.isOpenAlways || activitySecondsLeft(server, rules.activity) > secondsBeforeEnd;
    if (!isRunning && !canBegin) throw Refused{notNow};
    auto isOut = [&](const Fighter& fighter) { return fighter.role == role.record.id && fighter.isOut; };
    if (isRunning && any(fighters, isOut)) throw Refused{tooLate};
}

// Starts a battle, unless one is running or its activity is over.
void Battle::begin() {
    int32_t now = server.seconds(), secondsLeft = activitySecondsLeft(server, rules.activity);
    if (now < ends || secondsLeft <= secondsBeforeEnd) return;
    finish();  // the previous battle may still be open, if the server has ended during it
    fighters.clear();
    results_.clear();
    holder = 0;
    isDecided = false;
    begins = now + std::min(terms().i("ready_time"), secondsLeft);
    ends = std::min(begins + terms().i("fight_time", secondsLeft), now + secondsLeft);
    if (rules.begin) rules.begin(*this);
    watch();
}

void Battle::await() {
    constexpr int32_t day = 86400;
    int32_t seconds = secondsUntil(server, table("activity")[rules.activity]["open_time"][0].i());
    if (seconds <= 0) seconds += day;
    server.after(int64_t{seconds} * 1000, rules.scene, [](Server& server, int32_t scene) {
        Battle& battle = *in(server, scene);
        battle.begin();
        battle.await();
    });
}

void Battle::watch() {
    if (isDecided) return;
    if (server.seconds() + secondsBeforeEnd >= ends) return finish();
    if (isFought() && rules.second) rules.second(*this);
    if (isDecided) return;
    tellAll();
    server.after(1000, rules.scene, [](Server& server, int32_t scene) { in(server, scene)->watch(); });
}

void Battle::tellAll() {
    std::ranges::stable_sort(fighters, std::greater(), &Fighter::points);
    each([this](Role& role) { tell(role); });
}

// In some battles a player with many points gets more for each enemy. `before` are his points until now. The column
// "gongxian" has the thresholds, and "gx_rate" the percentages.
static int32_t withBonus(const Value& terms, int32_t points, int32_t before) {
    const Value& thresholds = terms["gongxian"];
    int step = 0, lastStep = static_cast<int>(thresholds.size()) - 1;
    while (step < lastStep && before >= thresholds[step + 1][0].i()) ++step;
    int32_t percent = terms["gx_rate"][step].i(100);
    return points * percent / 100;
}

void Battle::score(Role& role, int32_t points) {
    if (!isFought()) return;
    Fighter& scorer = fighter(role);
    ++scorer.kills;
    scorer.points += withBonus(terms(), points, scorer.points);
}

void Battle::fell(Role& role, int32_t points) { score(role, rules.worthOf ? rules.worthOf(role, points) : points); }

// The state of the battle as this player's client shows it.
Battlefield::Phase Battle::phaseFor(Role& role) {
    const Fighter& player = fighter(role);
    int32_t phaseEnds = isEarly() ? begins : ends;
    int32_t neededRewards = player.isRewarded ? 0 : 1;
    return {.sha = player.kills,
            .jifen = player.points,
            .type = isEarly(),
            .time = std::max(phaseEnds - server.seconds(), 0),
            .unrewarded = rewardsLeft(role) < neededRewards};
}

// The ranking of all players with points, and the place of this player.
BattleRanks Battle::ranksFor(const Role& role) const {
    BattleRanks ranking{.own = placeOf(role.record.id)};
    for (const Fighter& fighter : fighters)
        if (auto player = fighter.points ? server.accounts.findRole(fighter.role) : nullptr)
            ranking.ranks.push_back({fighter.role, player->record.nickname, fighter.points, fighter.camp});
    shorten(ranking.ranks);
    return ranking;
}

// Sends the state of the battle and the ranking to a player.
void Battle::tell(Role& role) {
    constexpr int32_t secondsToRead = 60;
    Boards& boards = role.get<Boards>();
    // A player who waits for the next battle isn't shown the last one, unless his client is about to show its result.
    bool isLongOver = server.seconds() > ends + secondsToRead;
    if (isLongOver && !results_.contains(role.record.id)) {
        const Battlefield::Phase emptyPhase{.type = 0};
        boards.show(newBattlePhase, emptyPhase);
        return boards.show(newBattleRanks, BattleRanks());
    }
    Battlefield::Phase phase = phaseFor(role);
    BattleRanks ranking = ranksFor(role);
    if (rules.look) rules.look(*this, role, phase, ranking);
    Battlefield::Phase withoutClock = phase;
    withoutClock.time = 0;
    boards.show(newBattlePhase, phase, withoutClock);
    boards.show(newBattleRanks, ranking);
}

void Battle::welcome(Role& role) {
    if (rules.isOpenAlways) begin();  // in case the server was started again during the hours of the activity
    auto result = results_.find(role.record.id);
    bool hasResult = result != results_.end();
    bool isPast = server.seconds() >= ends && !rules.isOpenAlways;
    bool mayStay = hasResult || (!isPast && !fighter(role).isOut);
    if (!mayStay) return bringHome(role);
    tell(role);
    if (hasResult) role.gate->send(Message{{battleIsOver.id}, result->second});
    else tellRewardsLeft(role);
}

// Shows the player how many more battles are rewarded today. That this one isn't rewarded is also written in his chat.
void Battle::tellRewardsLeft(Role& role) {
    constexpr int32_t inChat = 6, onlyShown = 10;  // where the client shows the text
    constexpr int32_t timesLeft = 797, noneLeft = 798;
    if (!role.chat) return;
    if (rewardsLeft(role) <= 0) role.chat->send(chatNoticeCame, inChat, noneLeft);
    else if (terms().i("rewards")) role.chat->send(chatNoticeCame, onlyShown, timesLeft, rewardsLeft(role));
}

// Ends the battle. Players who haven't left the scene after 45 seconds are sent home.
void Battle::finish() {
    constexpr int64_t toLeave = 45000;  // enough to pick up the loot
    if (isDecided) return;
    isDecided = true;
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
    Fighter& winner = fighter(role);
    if (!winner.isRewarded) {
        winner.isRewarded = true;
        ++role.get<BattleRewards>().in(*this);
    }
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
        if (row < 0) return;  // there is no reward for this place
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
