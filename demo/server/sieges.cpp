// The dead besiege whoever dares to wait for them: they come in waves, and whoever lasts longest has won.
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

enum Refusal { notOpen = -3108, inOtherFight = -3107, tooLate = -3110 };
enum Fate : int32_t { First, Lasted, Died };

const Value& terms() { return table("kf_battle")[Map_SangShi]; }

struct Defender {
    int64_t role = 0;
    int64_t points = 0;
    bool isOut = false;
    int64_t team = 0;  // its leader, when others of it have come with him; abroad nobody is in one
};
// A siege from the moment at which its players were found.
struct Siege : std::enable_shared_from_this<Siege> {
    bool isTeam(int64_t one, int64_t other) const {
        auto teamOf = [&](int64_t role) {
            auto found = std::ranges::find(defenders, role, &Defender::role);
            return found == defenders.end() ? 0 : found->team;
        };
        return teamOf(one) && teamOf(one) == teamOf(other);
    }

    std::shared_ptr<Scene> scene;
    std::vector<Defender> defenders;
    int32_t closes = 0, ends = 0;        // in seconds; until it closes one may still come
    int32_t wave = 0;                    // how many have come
    int32_t lastWave = 0, nextWave = 0;  // 0 as long as it isn't announced
};
struct Sieges {
    static constexpr bool passes = true;
    std::vector<int64_t> waiting;
    std::vector<std::shared_ptr<Siege>> all;

    // In which he still fights.
    Maybe<Siege> of(int64_t role) const {
        for (const auto& one : all)
            if (any(one->defenders, [&](const Defender& his) { return his.role == role && !his.isOut; }))
                return one.get();
        return nullptr;
    }
};

// How somebody fared: his best points, and how often he was rewarded today.
struct Survivor {
    static constexpr const char* saved = "sieges";
    explicit Survivor(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(best, day, rewards); }
    int32_t& today() {
        if (role.server.updateDay(day)) rewards = 0;
        return rewards;
    }
    Role& role;
    int64_t best = 0;
    int32_t day = 0, rewards = 0;
};

// Nothing when he has left; whoever has lost his line is still there.
Maybe<Role> find(const Scene& scene, const Defender& defender) {
    auto role = scene.server.accounts.findRole(defender.role);
    return role && role->get<Excursion>().isIn(scene) ? role : nullptr;
}

void tellScores(const Siege& battle) {
    std::vector<BattleScore> all;
    auto left = static_cast<int32_t>(std::ranges::count(battle.defenders, false, &Defender::isOut));
    for (const Defender& one : battle.defenders)
        if (auto role = battle.scene->server.accounts.findRole(one.role))
            all.push_back({one.role, role->record.nickname, one.points});
    std::ranges::stable_sort(all, std::greater(), &BattleScore::jifen);
    for (const Defender& one : battle.defenders)
        if (auto role = find(*battle.scene, one))
            role->get<Boards>().show(newBattleScores, BattleScores{shortened(all, &BattleScore::id, *role), left});
}

bool waits(Role& role, int32_t) { return has(role.server.get<Sieges>().waiting, role.record.id); }
void tellState(Role& role, int32_t id) {
    role.send(askBattleground,
              BattlegroundState{.id = id, .awardnum = role.get<Survivor>().today(), .state = waits(role, id)});
}

void reward(Role& role, const Value& awards, int row, bool isBound = false) {
    if (++role.get<Survivor>().today() <= terms().i("award_num"))
        role.get<Bag>().reward(awards["award_item"][row], awards["award_num"][row], Came::Reward, isBound);
}
int rowOf(int32_t place) {
    const Value& places = terms()["rank_award"]["rank"];
    int row = 0;
    while (places[row][1].i() < place && row + 1 < static_cast<int>(places.size())) ++row;
    return row;
}

// Whoever doesn't leave by himself is led out.
void leadOut(Role& role, Scene& scene) {
    constexpr int64_t toLeave = 20'000;
    role.server.after(toLeave, role, scene, [](Role& role, Scene& scene) {
        if (!role.get<Excursion>().isIn(scene)) return;
        role.send(leaveBattleground, BattlegroundLeave{0, BattlegroundLeave::Ended});
        role.get<Excursion>().end();
    });
}

// Teams are rewarded in their own way.
void finish(Siege& battle, Defender& defender, Fate fate) {
    defender.isOut = true;
    int32_t place = fate == Died && battle.defenders.size() == 1 ? 2 : 1;  // nobody is the first by falling alone
    for (const Defender& other : battle.defenders)
        place += fate == Died ? !other.isOut : &other != &defender && !other.isOut && other.points > defender.points;
    auto role = find(*battle.scene, defender);
    if (!role) return;
    role->get<Survivor>().best = std::max(role->get<Survivor>().best, defender.points);
    leadOut(*role, *battle.scene);
    if (defender.team) {
        bool isLost = fate == Died;
        reward(*role, table("battle")[Map_SangShi], isLost, true);
        return role->get<Excursion>().finish(
            teamBattleEnded, TeamBattleResult{Map_SangShi, 1 + isLost, static_cast<int32_t>(defender.points)});
    }
    reward(*role, terms()["rank_award"], rowOf(place));
    role->get<Excursion>().finish(battleEnded,
                                  BattleResult{Map_SangShi, place, fate == Lasted && place == 1 ? First : fate});
}

void end(Siege& battle) {
    std::ranges::stable_sort(battle.defenders, {}, &Defender::points);  // the last one is the best
    for (Defender& defender : battle.defenders)
        if (!defender.isOut) finish(battle, defender, Lasted);
    drop(battle.scene->server.get<Sieges>().all, [&](const auto& one) { return one.get() == &battle; });
}

void sendWave(Siege& battle) {
    const Value& coming = terms()["waves"][battle.wave++];
    for (const Defender& defender : battle.defenders) {
        auto role = defender.isOut ? nullptr : find(*battle.scene, defender);
        if (!role) continue;
        Player& player = role->get<Player>();
        for (int32_t i = 0; i < coming[1].i(); ++i) {
            double angle = i * 6.28 / coming[1].i();
            Cell at{player.px + static_cast<int>(7 * std::cos(angle)),
                    player.py + static_cast<int>(7 * std::sin(angle))};
            provoke(battle.scene->spawn(coming[0].i(), battle.scene->openNear(at)), player);
        }
    }
}

bool isCleared(const Scene& scene) {
    return !any(scene.things, [](const auto& thing) {
        auto* monster = thing->template as<Monster>();
        return monster && monster->hp > 0;
    });
}

// Whoever stays away doesn't last: the dead can't reach him.
void forgetAbsent(Siege& battle) {
    for (Defender& one : battle.defenders)
        if (auto role = one.isOut ? nullptr : find(*battle.scene, one); role && staysAway(*role))
            finish(battle, one, Died);
}

// Once a second. The next wave is announced when the last one is beaten, or has had its time.
void watch(Siege& battle) {
    constexpr int32_t longest = 45;
    int32_t now = battle.scene->server.seconds(), pause = terms().i("monster_time") + terms().i("buff_time");
    drop(battle.defenders, [&](const Defender& one) {
        if (now < battle.closes || one.isOut || find(*battle.scene, one)) return false;
        if (auto role = battle.scene->server.accounts.findRole(one.role))
            role->send(leaveBattleground, BattlegroundLeave{0, BattlegroundLeave::Dropped});
        return true;
    });
    forgetAbsent(battle);
    tellScores(battle);
    if (now >= battle.ends || !any(battle.defenders, [](const Defender& one) { return !one.isOut; }))
        return end(battle);
    if (battle.nextWave) {
        bool isEmpty = !any(battle.defenders, [&](const Defender& one) { return find(*battle.scene, one) != nullptr; });
        if (now < battle.nextWave || isEmpty) return;
        battle.nextWave = 0;
        battle.lastWave = now;
        return sendWave(battle);
    }
    if (!isCleared(*battle.scene) && now < battle.lastWave + longest) return;
    if (battle.wave == static_cast<int32_t>(terms()["waves"].size())) return end(battle);
    battle.nextWave = now + pause;
    for (const Defender& defender : battle.defenders)
        if (auto role = find(*battle.scene, defender)) role->send(siegeWaveCame, battle.wave);
}
void keepWatch(Siege& battle) {
    battle.scene->server.after(1000, battle, [](Siege& battle) {
        watch(battle);
        if (has(battle.scene->server.get<Sieges>().all, battle.shared_from_this())) keepWatch(battle);
    });
}

void check(Role& role) {
    if (role.server.day() < terms().i("kaifu")) throw Refused{notOpen};
    if (!mayBeCalled(role)) throw Refused{inOtherFight};
}

// All who wait are brought to the same place.
void gather(Server& server) {
    constexpr int32_t toCome = 11, late = 10;  // whoever is called again comes behind the first wave
    auto& sieges = server.get<Sieges>();
    auto battle = made<Siege>();
    for (int64_t waiting : std::exchange(sieges.waiting, {})) {
        auto role = server.accounts.findRole(waiting);
        if (!role) continue;
        if (!mayBeCalled(*role)) {
            role->send(matchCancelled);
            continue;
        }
        battle->defenders.push_back({waiting});
        call(*role, Map_SangShi);
    }
    if (battle->defenders.empty()) return;
    for (Defender& one : battle->defenders) {
        auto team = Team::of(*server.accounts.findRole(one.role));
        bool isAlone = !team || std::ranges::count_if(battle->defenders, [&](const Defender& other) {
                                    return has(team->members, other.role);
                                }) < 2;
        one.team = isAlone ? 0 : team->members.front();
    }
    battle->scene = server.world.copy(Map_SangShi);
    battle->nextWave = server.seconds() + toCome + terms().i("monster_time");
    battle->closes = battle->nextWave + late;
    battle->ends = server.seconds() + toCome + terms().i("start_time");
    sieges.all.push_back(battle);
    keepWatch(*battle);
}

// Whoever leads a team signs it up, and the others are asked when it begins.
void match(Role& role, int32_t id, int32_t wish) {
    constexpr int64_t patience = 5000;
    Server& server = role.server;
    auto& waiting = server.get<Sieges>().waiting;
    if (wish) check(role);
    std::vector<int64_t> coming{role.record.id};
    if (auto team = Team::of(role); team && team->members.front() == role.record.id) coming = team->members;
    drop(waiting, [&](int64_t one) { return has(coming, one); });
    if (wish && waiting.empty()) server.after(patience, gather);
    for (int64_t one : coming) {
        auto member = server.accounts.findRole(one);
        if (!member || !mayBeCalled(*member)) continue;
        if (wish) waiting.push_back(one);
        member->send(joinBattleground, BattlegroundMatch{wish, id});
    }
}

// The time that is left, and how many parts of the arena are open.
void tell(Role& role) {
    Siege* battle = role.server.get<Sieges>().of(role.record.id);
    if (!battle) return;
    int32_t now = role.server.seconds(), toWave = battle->wave ? 0 : std::max(battle->nextWave - now, 0);
    role.send(Events::MobileKuaFuIntoBattleground, BattlegroundEntry{Map_SangShi, toWave, battle->ends - now - toWave});
    if (int32_t stage = battle->nextWave ? battle->wave : battle->wave - 1; stage > 0) role.send(siegeWaveCame, stage);
}
const Venue venue{tell};
void enter(Role& role, int32_t) {
    Siege* battle = role.server.get<Sieges>().of(role.record.id);
    if (!battle || role.server.seconds() > battle->closes) throw Refused{tooLate};
    tell(role);
    role.get<Excursion>().begin(venue, battle->scene);
}

void leave(Role& role, int32_t) {
    if (role.record.sceneId != Map_SangShi) throw Refused{inOtherFight};
    if (Siege* battle = role.server.get<Sieges>().of(role.record.id))
        drop(battle->defenders, [&](const Defender& one) { return one.role == role.record.id; });
    role.send(leaveBattleground, BattlegroundLeave{0, BattlegroundLeave::Left});
    role.get<Excursion>().end();
}

void ranking(Role& role, int32_t id, int32_t) {
    tellRanking(role, id, [](Role& other) { return other.get<Survivor>().best; });
}

const OnBattleground sieges(Map_SangShi, {tellState, match, enter, leave, ranking, waits});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    Siege* battle = deed == Deed::Killed ? role.server.get<Sieges>().of(role.record.id) : nullptr;
    if (!battle || role.get<Player>().scene != battle->scene.get()) return;
    for (Defender& one : battle->defenders)
        if (one.role == role.record.id && !one.isOut) one.points += table("robot")[monster].i("lvl");
});

// Nobody falls by the fire of those with whom he has come.
const OnBlow fromFriends([](Role& role, Damage& damage) {
    const Siege* battle = role.server.get<Sieges>().of(role.record.id);
    auto rival = damage.rivalOf(role);
    if (battle && rival && battle->isTeam(role.record.id, rival->record.id)) damage.amount = 0;
});

void fall(Role& role) {
    Siege* battle = role.server.get<Sieges>().of(role.record.id);
    if (!battle || !role.get<Excursion>().isIn(*battle->scene)) return;
    for (Defender& one : battle->defenders)
        if (one.role == role.record.id && !one.isOut) return finish(*battle, one, Died);
}
const OnFall fell([](Role& role, Living&) { fall(role); });
const OnEnd leftAlone(fall);  // he doesn't come back to it

}  // namespace sieges
