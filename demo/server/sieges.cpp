// The siege of the undead (丧尸): players defend themselves on a field of their own against waves of monsters. Each is
// rewarded by his place: who falls later has a better one. Teams can sign up together.
#include "Asked.h"
#include "Bag.h"
#include "base/lists.h"
#include "Boards.h"
#include "Deeds.h"
#include "Excursion.h"
#include "features/crossserver/arena/messages.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/messages.h"
#include "features/dungeons/team/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnBattleground.h"
#include "OnEnd.h"
#include "Team.h"
#include "world/map/messages.h"
#include "world/notices/messages.h"

namespace sieges {

using namespace demo;

enum Refusal { notOpenNow = -3108, fightsElsewhere = -3107, hasBegun = -3110 };
enum Outcome : int32_t { First, Lasted, Died };  // as the client shows them

const Value& terms() { return table("kf_battle")[Map_SangShi]; }

struct Defender {
    int64_t role = 0;
    int64_t points = 0;
    bool isOut = false;
    int64_t team = 0;  // the leader of the player's team if other members take part, else 0
};
// A siege, which exists from the moment at which its players were called together.
struct Siege : std::enable_shared_from_this<Siege> {
    // Whether two roles have come with the same team.
    bool isTeam(int64_t role, int64_t otherRole) const {
        auto teamOf = [&](int64_t role) {
            auto defender = std::ranges::find(defenders, role, &Defender::role);
            return defender == defenders.end() ? 0 : defender->team;
        };
        return teamOf(role) && teamOf(role) == teamOf(otherRole);
    }

    std::shared_ptr<Scene> scene;
    std::vector<Defender> defenders;
    int32_t closes = 0;                  // the second until which called players may still enter
    int32_t ends = 0;                    // the second in which the siege ends at the latest
    int32_t wave = 0;                    // how many waves have come
    int32_t lastWave = 0, nextWave = 0;  // in seconds; nextWave is 0 until the next wave is announced
};
struct Sieges {
    static constexpr bool passes = true;
    std::vector<int64_t> waiting;  // roles that have signed up for the next siege
    std::vector<std::shared_ptr<Siege>> all;

    // The siege in which a role still fights, or null.
    Maybe<Siege> of(int64_t role) const {
        auto isFighting = [&](const Defender& defender) { return defender.role == role && !defender.isOut; };
        for (const auto& siege : all)
            if (any(siege->defenders, isFighting)) return siege.get();
        return nullptr;
    }
};

// The highest points that a player has reached, and how often he was rewarded today.
struct Survivor {
    static constexpr const char* saved = "sieges";
    explicit Survivor(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(best, day, rewards); }
    // The number of rewards today.
    int32_t& today() {
        if (role.server.updateDay(day)) rewards = 0;
        return rewards;
    }
    Role& role;
    int64_t best = 0;
    int32_t day = 0, rewards = 0;
};

// The role of a defender, or null if he has left the field. A player who has lost his connection is still there.
Maybe<Role> find(const Scene& scene, const Defender& defender) {
    auto role = scene.server.accounts.findRole(defender.role);
    return role && role->get<Excursion>().isIn(scene) ? role : nullptr;
}

// Sends the list of points, and the number of players who still fight, to everybody on the field.
void tellScores(const Siege& siege) {
    std::vector<BattleScore> scores;
    auto stillFighting = static_cast<int32_t>(std::ranges::count(siege.defenders, false, &Defender::isOut));
    for (const Defender& defender : siege.defenders)
        if (auto role = siege.scene->server.accounts.findRole(defender.role))
            scores.push_back({defender.role, role->record.nickname, defender.points});
    std::ranges::stable_sort(scores, std::greater(), &BattleScore::jifen);
    for (const Defender& defender : siege.defenders) {
        auto role = find(*siege.scene, defender);
        if (!role) continue;
        BattleScores shown{shortened(scores, &BattleScore::id, *role), stillFighting};
        role->get<Boards>().show(newBattleScores, shown);
    }
}

bool waits(Role& role, int32_t) { return has(role.server.get<Sieges>().waiting, role.record.id); }
void tellState(Role& role, int32_t id) {
    role.send(askBattleground,
              BattlegroundState{.id = id, .awardnum = role.get<Survivor>().today(), .state = waits(role, id)});
}

// Gives the player a row of the rewards, unless he has already had the highest number of rewards for a day.
void reward(Role& role, const Value& awards, int row, bool isBound = false) {
    int32_t& rewardsToday = role.get<Survivor>().today();
    ++rewardsToday;
    if (rewardsToday <= terms().i("award_num"))
        role.get<Bag>().reward(awards["award_item"][row], awards["award_num"][row], Came::Reward, isBound);
}
// The row of the rewards for a place. Each row is for several places, up to the second number of its "rank".
int rowOf(int32_t place) {
    const Value& places = terms()["rank_award"]["rank"];
    int row = 0;
    while (places[row][1].i() < place && row + 1 < static_cast<int>(places.size())) ++row;
    return row;
}

// Takes the player back after 20 seconds, if he hasn't left the field by himself.
void leadOut(Role& role, Scene& scene) {
    constexpr int64_t toLeave = 20'000;
    role.server.after(toLeave, role, scene, [](Role& role, Scene& scene) {
        if (!role.get<Excursion>().isIn(scene)) return;
        role.send(leaveBattleground, BattlegroundLeave{0, BattlegroundLeave::Ended});
        role.get<Excursion>().end();
    });
}

// The place in the ranking of a defender whose siege ends now. If he has fallen, all players who still fight are ahead
// of him, and a player who was alone in the siege gets the second place. If he has lasted until the end, only players
// with more points are ahead of him.
int32_t placeOf(const Siege& siege, const Defender& defender, Outcome outcome) {
    if (outcome == Died && siege.defenders.size() == 1) return 2;
    int32_t place = 1;
    for (const Defender& other : siege.defenders) {
        bool isBetter = !other.isOut && (outcome == Died || other.points > defender.points);
        if (isBetter) ++place;
    }
    return place;
}

// Ends the siege for one defender: rewards him and shows him the result. A team gets one reward for winning and another
// for losing, single players are rewarded by their place.
void finish(Siege& siege, Defender& defender, Outcome outcome) {
    defender.isOut = true;
    int32_t place = placeOf(siege, defender, outcome);
    auto role = find(*siege.scene, defender);
    if (!role) return;
    auto& survivor = role->get<Survivor>();
    survivor.best = std::max(survivor.best, defender.points);
    leadOut(*role, *siege.scene);
    if (defender.team) {
        enum Result { Won, Lost };  // also the rows of the rewards
        Result wonOrLost = outcome == Died ? Lost : Won;
        reward(*role, table("battle")[Map_SangShi], wonOrLost, true);
        TeamBattleResult result{Map_SangShi, 1 + wonOrLost, static_cast<int32_t>(defender.points)};
        return role->get<Excursion>().finish(teamBattleEnded, result);
    }
    reward(*role, terms()["rank_award"], rowOf(place));
    if (outcome == Lasted && place == 1) outcome = First;
    role->get<Excursion>().finish(battleEnded, BattleResult{Map_SangShi, place, outcome});
}

// Ends the siege for all who still fight.
void end(Siege& siege) {
    // Finishes the players with the fewest points first. The place of a player depends only on the others who still
    // fight, so nobody with more points may be finished before him.
    std::ranges::stable_sort(siege.defenders, {}, &Defender::points);
    for (Defender& defender : siege.defenders)
        if (!defender.isOut) finish(siege, defender, Lasted);
    drop(siege.scene->server.get<Sieges>().all, [&](const auto& other) { return other.get() == &siege; });
}

// Spawns the next wave: a circle of monsters around each player who still fights.
void sendWave(Siege& siege) {
    constexpr int radius = 7;
    const Value& wave = terms()["waves"][siege.wave];
    int32_t monster = wave[0].i(), count = wave[1].i();
    ++siege.wave;
    for (const Defender& defender : siege.defenders) {
        auto role = defender.isOut ? nullptr : find(*siege.scene, defender);
        if (!role) continue;
        Player& player = role->get<Player>();
        for (int32_t i = 0; i < count; ++i) {
            double angle = i * 6.28 / count;
            Cell at{player.px + static_cast<int>(radius * std::cos(angle)),
                    player.py + static_cast<int>(radius * std::sin(angle))};
            provoke(siege.scene->spawn(monster, siege.scene->openNear(at)), player);
        }
    }
}

// Whether no monster of the siege lives any more.
bool isCleared(const Scene& scene) {
    return !any(scene.things, [](const auto& thing) {
        auto* monster = thing->template as<Monster>();
        return monster && monster->hp > 0;
    });
}

// A player who stays away too long after a lost connection counts as fallen, because the monsters can't reach him.
void finishAbsent(Siege& siege) {
    for (Defender& defender : siege.defenders) {
        auto role = defender.isOut ? nullptr : find(*siege.scene, defender);
        if (role && staysAway(*role)) finish(siege, defender, Died);
    }
}
// Removes the players who were called and haven't come to the field in time.
void dropMissing(Siege& siege) {
    if (siege.scene->server.seconds() < siege.closes) return;
    drop(siege.defenders, [&](const Defender& defender) {
        if (defender.isOut || find(*siege.scene, defender)) return false;
        if (auto role = siege.scene->server.accounts.findRole(defender.role))
            role->send(leaveBattleground, BattlegroundLeave{0, BattlegroundLeave::Dropped});
        return true;
    });
}

// Sends the next wave when its time has come, if there is a player on the field.
void sendAnnouncedWave(Siege& siege) {
    int32_t now = siege.scene->server.seconds();
    auto isThere = [&](const Defender& defender) { return find(*siege.scene, defender) != nullptr; };
    if (now < siege.nextWave || !any(siege.defenders, isThere)) return;
    siege.nextWave = 0;
    siege.lastWave = now;
    sendWave(siege);
}
// Announces the next wave when the last one is killed or 45 seconds old. After the last wave the siege ends.
void announceWave(Siege& siege) {
    constexpr int32_t longestWave = 45;
    int32_t now = siege.scene->server.seconds(), pause = terms().i("monster_time") + terms().i("buff_time");
    if (!isCleared(*siege.scene) && now < siege.lastWave + longestWave) return;
    if (siege.wave == static_cast<int32_t>(terms()["waves"].size())) return end(siege);
    siege.nextWave = now + pause;
    for (const Defender& defender : siege.defenders)
        if (auto role = find(*siege.scene, defender)) role->send(siegeWaveCame, siege.wave);
}
// Runs once a second, and leads the siege from wave to wave.
void watch(Siege& siege) {
    dropMissing(siege);
    finishAbsent(siege);
    tellScores(siege);
    bool isFought = any(siege.defenders, [](const Defender& defender) { return !defender.isOut; });
    if (siege.scene->server.seconds() >= siege.ends || !isFought) end(siege);
    else if (siege.nextWave) sendAnnouncedWave(siege);
    else announceWave(siege);
}
void keepWatch(Siege& siege) {
    siege.scene->server.after(1000, siege, [](Siege& siege) {
        watch(siege);
        if (has(siege.scene->server.get<Sieges>().all, siege.shared_from_this())) keepWatch(siege);
    });
}

// Refuses a player who can't take part now.
void check(Role& role) {
    if (role.server.day() < terms().i("kaifu")) throw Refused{notOpenNow};
    if (!mayBeCalled(role)) throw Refused{fightsElsewhere};
}

// Notes which defenders belong to a team. A player whose team mates don't take part fights alone.
void noteTeams(Siege& siege) {
    for (Defender& defender : siege.defenders) {
        auto team = Team::of(*siege.scene->server.accounts.findRole(defender.role));
        if (!team) continue;
        auto isMember = [&](const Defender& other) { return has(team->members, other.role); };
        bool isAlone = std::ranges::count_if(siege.defenders, isMember) < 2;
        if (!isAlone) defender.team = team->members.front();
    }
}
// Begins a siege with all players who have signed up, and calls them to its field.
void gather(Server& server) {
    constexpr int32_t timeToCome = 11;
    constexpr int32_t lateEntry = 10;  // seconds after the first wave, for players who have lost their connection
    auto& sieges = server.get<Sieges>();
    auto siege = made<Siege>();
    for (int64_t waiting : std::exchange(sieges.waiting, {})) {
        auto role = server.accounts.findRole(waiting);
        if (!role) continue;
        if (!mayBeCalled(*role)) {
            role->send(matchCancelled);
            continue;
        }
        siege->defenders.push_back({waiting});
        call(*role, Map_SangShi);
    }
    if (siege->defenders.empty()) return;
    siege->scene = server.world.copy(Map_SangShi);
    noteTeams(*siege);
    siege->nextWave = server.seconds() + timeToCome + terms().i("monster_time");
    siege->closes = siege->nextWave + lateEntry;
    siege->ends = server.seconds() + timeToCome + terms().i("start_time");
    sieges.all.push_back(siege);
    keepWatch(*siege);
}

// Signs the player up, or off if `wish` is 0. A team leader does it for his whole team, whose members are asked when
// the siege begins. It begins five seconds after the first player has signed up.
void match(Role& role, int32_t id, int32_t wish) {
    constexpr int64_t waitingTime = 5000;
    Server& server = role.server;
    auto& waiting = server.get<Sieges>().waiting;
    if (wish) check(role);
    std::vector<int64_t> group{role.record.id};
    auto team = Team::of(role);
    bool isLeader = team && team->members.front() == role.record.id;
    if (isLeader) group = team->members;
    drop(waiting, [&](int64_t waitingRole) { return has(group, waitingRole); });
    if (wish && waiting.empty()) server.after(waitingTime, gather);
    for (int64_t memberId : group) {
        auto member = server.accounts.findRole(memberId);
        if (!member || !mayBeCalled(*member)) continue;
        if (wish) waiting.push_back(memberId);
        member->send(joinBattleground, BattlegroundMatch{wish, id});
    }
}

// Sends the seconds until the first wave and until the end, and the number of the last beaten wave. The client opens a
// further part of the field after each of them.
void tellTimes(Role& role) {
    Siege* siege = role.server.get<Sieges>().of(role.record.id);
    if (!siege) return;
    int32_t now = role.server.seconds();
    int32_t untilFirstWave = siege->wave ? 0 : std::max(siege->nextWave - now, 0);
    int32_t untilEnd = siege->ends - now - untilFirstWave;
    role.send(Events::MobileKuaFuIntoBattleground, BattlegroundEntry{Map_SangShi, untilFirstWave, untilEnd});
    bool isBetweenWaves = siege->nextWave;
    int32_t beatenWaves = isBetweenWaves ? siege->wave : siege->wave - 1;
    if (beatenWaves > 0) role.send(siegeWaveCame, beatenWaves);
}
const Venue venue{tellTimes};
void enter(Role& role, int32_t) {
    Siege* siege = role.server.get<Sieges>().of(role.record.id);
    if (!siege || role.server.seconds() > siege->closes) throw Refused{hasBegun};
    tellTimes(role);
    role.get<Excursion>().begin(venue, siege->scene);
}

void leave(Role& role, int32_t) {
    if (role.record.sceneId != Map_SangShi) throw Refused{fightsElsewhere};
    if (Siege* siege = role.server.get<Sieges>().of(role.record.id))
        drop(siege->defenders, [&](const Defender& defender) { return defender.role == role.record.id; });
    role.send(leaveBattleground, BattlegroundLeave{0, BattlegroundLeave::Left});
    role.get<Excursion>().end();
}

void ranking(Role& role, int32_t id, int32_t) {
    tellRanking(role, id, [](Role& other) { return other.get<Survivor>().best; });
}

const OnBattleground sieges(Map_SangShi, {tellState, match, enter, leave, ranking, waits});

// Each killed monster gives its level as points.
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    Siege* siege = deed == Deed::Killed ? role.server.get<Sieges>().of(role.record.id) : nullptr;
    if (!siege || role.get<Player>().scene != siege->scene.get()) return;
    for (Defender& defender : siege->defenders)
        if (defender.role == role.record.id && !defender.isOut) defender.points += table("robot")[monster].i("lvl");
});

// Players who have come with the same team don't hurt each other.
const OnBlow fromFriends([](Role& role, Damage& damage) {
    const Siege* siege = role.server.get<Sieges>().of(role.record.id);
    auto rival = damage.rivalOf(role);
    if (siege && rival && siege->isTeam(role.record.id, rival->record.id)) damage.amount = 0;
});

void fall(Role& role) {
    Siege* siege = role.server.get<Sieges>().of(role.record.id);
    if (!siege || !role.get<Excursion>().isIn(*siege->scene)) return;
    for (Defender& defender : siege->defenders)
        if (defender.role == role.record.id && !defender.isOut) return finish(*siege, defender, Died);
}
const OnFall fell([](Role& role, Living&) { fall(role); });
const OnEnd left(fall);  // a siege isn't saved when the server ends, so it counts as lost

}  // namespace sieges
