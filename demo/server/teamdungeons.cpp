// Dungeons for teams. A team signs up together, or single players wait for others. The quickest teams of a week are
// rewarded on Monday.
#include "Bag.h"
#include "base/calendar.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Boards.h"
#include "Deeds.h"
#include "Excursion.h"
#include "features/chat/messages.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/messages.h"
#include "features/dungeons/team/events.h"
#include "features/dungeons/team/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/DupVo.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "Mailbox.h"
#include "OnBattleground.h"
#include "OnHurt.h"
#include "OnWeek.h"
#include "Team.h"

namespace teamdungeons {

using namespace demo;

enum Refusal {
    notLeader = -2355,
    alreadyInTeam = -3105,
    levelTooLow = -3106,
    fightsElsewhere = -3107,
    notOpenNow = -3108,
    tooFewMembers = -3109,
    hasEnded = -3110
};

// The fight of one team in a dungeon.
struct TeamRun {
    int32_t id = 0;                     // the dungeon
    int32_t beganAt = 0;                // in seconds
    bool isBossAsleep = false;          // the team leader still has to wake the boss
    std::map<int64_t, int64_t> damage;  // that each role has done
    bool isOver = false;
};
struct TeamRuns {
    static constexpr bool passes = true;
    std::map<std::weak_ptr<const Scene>, TeamRun, std::owner_less<>> all;
    struct Waiting {
        int64_t role = 0;
        int32_t id = 0;
    };
    std::vector<Waiting> waiting;  // single players who wait for others
};
// The fight in a scene, or null if the scene is no team dungeon.
Maybe<TeamRun> runIn(const Scene* scene) {
    return scene ? findIn(scene->server.get<TeamRuns>().all, scene->weak_from_this()) : nullptr;
}

// The quickest teams of each dungeon. The members are known by their ids, because they can change their names.
struct BestTeam {
    template <class S> void body(S& s) { s(shown.times, shown.chenyuan, members); }
    RankedTeam shown;
    std::vector<int64_t> members;
};
struct BestTeams {
    static constexpr const char* saved = "teamdungeons";
    static constexpr size_t most = 20;
    std::map<int32_t, std::vector<BestTeam>> all;
};

struct TeamRewards : DayRuns<int32_t> {
    static constexpr const char* saved = "teamrewards";
    using DayRuns::DayRuns;
    template <class S> void body(S& s) { s(day, today); }
};

// Sends the reward of one dungeon to the quickest teams. A player gets only one reward, for the best of his teams.
void rewardBest(Server& server, int32_t id, const std::vector<BestTeam>& teams) {
    const Value &award = table("kf_battle")[id]["last_award"], &scene = table("scene")[id];
    std::set<int64_t> rewardedPlayers;
    int32_t place = 0;
    for (const BestTeam& team : teams) {
        ++place;
        int row = MoreUtil::rankOf(award["rank"], place);
        if (row < 0) continue;
        std::string text = "你的队伍在" + scene.s("name") + "名列第" + std::to_string(place) + "。";
        for (int64_t member : team.members) {
            bool isFirstReward = rewardedPlayers.insert(member).second;
            auto role = isFirstReward ? server.accounts.findRole(member) : nullptr;
            if (role)
                role->get<Mailbox>().reward("团队副本排行奖励", text, award["rank_item"][row], award["rank_num"][row]);
        }
    }
}
// On Monday the quickest teams of the last week are rewarded, and the lists of the quickest teams are cleared.
const OnWeek prizes([](Server& server) {
    for (auto& [id, teams] : server.get<BestTeams>().all) rewardBest(server, id, std::exchange(teams, {}));
});

const Value& rowOf(int32_t id) {
    const Value& row = table("kf_battle")[id];
    bool isTeamDungeon = !row["enter_fb"].isNull();
    if (!isTeamDungeon) throw Refused{notOpenNow};
    return row;
}
// The time limit of a dungeon in seconds.
int32_t limitOf(int32_t id) { return DupVo::limitOf(rowOf(id).i("enter_fb")); }
int32_t secondsLeftOf(const Server& server, const TeamRun& run) {
    return run.beganAt + limitOf(run.id) - server.seconds();
}

// Refuses a player who can't enter the dungeon now. The refusal contains his name, so that his team leader knows whom
// it is about.
void mustBeReady(Role& role, int32_t id) {
    Writer name;
    name.put(role.record.nickname);
    const Value& row = rowOf(id);
    Calendar now(role.server.now());
    int32_t clock = now.hours * 100 + now.minutes;
    if (clock < row.i("open") || clock >= row.i("close")) throw Refused{notOpenNow};
    if (role.record.lvl < row.i("xianzhi_lvl")) throw Refused{levelTooLow, name.bytes};
    if (!mayBeCalled(role)) throw Refused{fightsElsewhere, name.bytes};
}

std::vector<Player*> playersIn(const Scene& scene) {
    std::vector<Player*> players;
    for (const auto& thing : scene.things)
        if (auto* player = thing->as<Player>()) players.push_back(player);
    return players;
}

// The player who leads the team in the dungeon. If the team leader isn't there, it is the first player.
int64_t leaderOf(const Scene& scene) {
    std::vector<Player*> players = playersIn(scene);
    for (const Player* player : players) {
        auto team = Team::of(player->role);
        if (team && team->members.front() == player->id) return player->id;
    }
    return players.empty() ? 0 : players[0]->id;
}

// Shows everybody in the dungeon how much damage each player has done.
void tellScores(const Scene& scene, TeamRun& run) {
    TeamScores scores{{}, leaderOf(scene), 0};
    for (Player* player : playersIn(scene))
        scores.list.push_back({player->id, player->role.record.nickname, valueIn(run.damage, player->id)});
    std::ranges::stable_sort(scores.list, std::greater(), &TeamScore::jifen);
    for (Player* player : playersIn(scene)) player->role.get<Boards>().show(newBattleScores, scores);
}

// Adds a team to the quickest teams of a dungeon, in which each team is listed once, with its best time.
void rank(std::vector<BestTeam>& best, const BestTeam& team) {
    best.push_back(team);
    std::ranges::stable_sort(best, {}, [](const BestTeam& other) { return other.shown.times; });
    std::set<std::vector<int64_t>> listedTeams;
    drop(best, [&](const BestTeam& other) { return !listedTeams.insert(other.members).second; });
    if (best.size() > BestTeams::most) best.pop_back();
}
// Ends the fight for all players who are in the dungeon, also for those who have lost their connection there. The fight
// is won if some of its time is left, and lost if `secondsLeft` is 0.
void finish(Scene& scene, TeamRun& run, int32_t secondsLeft) {
    run.isOver = true;
    bool isWon = secondsLeft > 0;
    BestTeam team{{limitOf(run.id) - secondsLeft, {}}, {}};
    scene.server.accounts.eachRole([&](Role& role) {
        if (!role.get<Excursion>().isIn(scene)) return;
        team.members.push_back(role.record.id);
        team.shown.chenyuan.push_back(
            {role.record.nickname, run.damage[role.record.id], role.record.faction, role.record.zhandou});
        role.get<Excursion>().finish(battleEnded, TeamDungeonResult{run.id, secondsLeft, isWon});
        const Value& row = rowOf(run.id);
        int32_t& rewardsToday = role.get<TeamRewards>().ofRun(run.id);
        if (isWon && rewardsToday < row.i("times")) {
            ++rewardsToday;
            role.get<Bag>().reward(row["award_item"], row["award_num"]);
        }
    });
    if (isWon) rank(scene.server.get<BestTeams>().all[run.id], team);
}

// Runs once a second as long as the dungeon exists: sends the scores, and ends the fight when the time is up.
void watch(Scene& scene) {
    TeamRun& run = *runIn(&scene);
    if (!run.isOver && secondsLeftOf(scene.server, run) <= 0) finish(scene, run, 0);
    tellScores(scene, run);  // also after the end, for players who come back with a new connection
    scene.server.after(1000, scene, watch);
}

// Tells a player how much time is left for the fight, also when he comes back with a new connection.
void tellTime(Role& role) {
    auto run = runIn(role.get<Excursion>().place().get());
    if (run && !run->isOver)
        role.send(Events::MobileKuaFuIntoBattleground, BattlegroundEntry{run->id, 0, secondsLeftOf(role.server, *run)});
}
constexpr Venue venue{tellTime};
void enter(Role& role, const std::shared_ptr<Scene>& scene) {
    role.get<Excursion>().begin(venue, scene);
    tellTime(role);
}

// Creates the dungeon and takes the players there.
void begin(const std::vector<Role*>& team, int32_t id) {
    Server& server = team.front()->server;
    auto scene = server.world.copy(rowOf(id).i("enter_fb") + 1);  // the map of a dungeon has the next number
    auto& runs = server.get<TeamRuns>().all;
    std::erase_if(runs, [](const auto& run) { return run.first.expired(); });
    bool hasSleepingBoss = rowOf(id)["boss_pos"].size() > 0;
    runs[scene] = {id, server.seconds(), hasSleepingBoss};
    for (Role* role : team) {
        role->send(joinBattleground, BattlegroundMatch{0, id});
        enter(*role, scene);
    }
    server.after(1000, *scene, watch);
}

// The team leader wakes the boss of the dungeon.
const OnCommand wake(wakeTeam, [](Role& role) {
    auto scene = role.get<Player>().scene;
    auto run = runIn(scene);
    bool mayWake = run && run->isBossAsleep && leaderOf(*scene) == role.record.id;
    if (!mayWake) throw Refused{notOpenNow};
    run->isBossAsleep = false;
    const Value &row = rowOf(run->id), &place = row["boss_pos"];
    scene->spawn(row.i("xianshiboss"), {place[0].i(), place[1].i()});
});

void stopWaiting(Role& role) {
    std::erase_if(role.server.get<TeamRuns>().waiting, [&](const TeamRuns::Waiting& entry) {
        if (entry.role != role.record.id) return false;
        role.send(joinBattleground, BattlegroundMatch{0, entry.id});
        return true;
    });
}

// Makes a team of up to five players who wait for the dungeon. If there is only one, he enters alone. Players who have
// lost their connection go on waiting, and those who can't enter now are removed from the list.
void gather(Server& server, int32_t id) {
    constexpr size_t largestTeam = 5;
    std::vector<Role*> team;
    std::vector<TeamRuns::Waiting> waiting = server.get<TeamRuns>().waiting;  // a copy, as stopWaiting() changes it
    for (const TeamRuns::Waiting& entry : waiting) {
        auto role = server.accounts.findRole(entry.role);
        bool isOnline = role && role->gate;
        if (entry.id != id || !isOnline || team.size() == largestTeam) continue;
        try {
            mustBeReady(*role, id);
            team.push_back(role);
        } catch (const Refused&) {}
        stopWaiting(*role);
    }
    if (!team.empty()) begin(team, id);
}
// Makes a team for the dungeon in five seconds, so that other players have time to join.
void gatherSoon(Role& role, int32_t id) {
    constexpr int64_t waitingTime = 5000;
    role.send(joinBattleground, BattlegroundMatch{1, id});
    role.server.after(waitingTime, role, id, [](Role& role, int32_t id) { gather(role.server, id); });
}
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Deleted) stopWaiting(role);
    if (deed != Deed::Returned) return;
    for (const TeamRuns::Waiting& entry : std::vector(role.server.get<TeamRuns>().waiting))
        if (entry.role == role.record.id) gatherSoon(role, entry.id);
});

// The scene in which the player's team leader fights. Null if he isn't in the dungeon `id`, or if the fight there is
// over.
std::shared_ptr<Scene> placeOfTeam(Role& role, int32_t id) {
    auto team = Team::of(role);
    auto leader = team ? role.server.accounts.findRole(team->members.front()) : nullptr;
    if (!leader || leader == &role) return nullptr;
    auto scene = leader->get<Excursion>().place();
    auto run = runIn(scene.get());
    bool isFought = run && run->id == id && !run->isOver;
    return isFought ? scene : nullptr;
}
// Takes a player into the dungeon where his team leader fights. He can follow as long as the fight lasts.
void follow(Role& role, int32_t id) {
    auto scene = placeOfTeam(role, id);
    if (!scene) throw Refused{hasEnded};
    mustBeReady(role, id);
    stopWaiting(role);
    enter(role, scene);
}

void waitForOthers(Role& role, int32_t id) {
    if (Team::of(role)) throw Refused{alreadyInTeam};
    stopWaiting(role);
    role.server.get<TeamRuns>().waiting.push_back({role.record.id, id});
    gatherSoon(role, id);
}
// The team leader enters the dungeon, and calls the others. All of them have to be ready.
void enterWithTeam(Role& role, int32_t id) {
    auto team = Team::of(role);
    if (team && team->members.front() != role.record.id) throw Refused{notLeader};
    std::vector<Role*> members;
    if (team)
        for (int64_t memberId : team->members) {
            auto member = role.server.accounts.findRole(memberId);
            if (member && member->gate) members.push_back(member);
        }
    if (static_cast<int32_t>(members.size()) < rowOf(id).i("min_people")) throw Refused{tooFewMembers};
    for (Role* member : members) mustBeReady(*member, id);
    stopWaiting(role);
    begin({&role}, id);
    for (Role* member : members)
        if (member != &role) call(*member, id);
}
// Signs a player up, or off if `state` is 0. With `join` he comes with his team, else he waits for other single
// players.
const OnCommand signUp(signUpForTeamDungeon, [](Role& role, const TeamSignUp& wish) {
    if (!wish.state) {
        stopWaiting(role);
        return role.send(joinBattleground, BattlegroundMatch{0, wish.id});
    }
    mustBeReady(role, wish.id);
    if (!wish.join) waitForOthers(role, wish.id);
    else if (placeOfTeam(role, wish.id)) follow(role, wish.id);
    else enterWithTeam(role, wish.id);
});

// Enters the dungeon alone, for ingots.
const OnCommand alone(Events::teamfuben_baomingSingleGoto, [](Role& role, int32_t id) {
    constexpr int32_t ingots = 1;
    mustBeReady(role, id);
    int32_t price = rowOf(id).i("enter_gold");
    role.get<Bag>().mustHave(ingots, price);
    role.get<Excursion>().pay(rowOf(id).i("enter_fb"), ingots, price);
    stopWaiting(role);
    begin({&role}, id);
});

// The dungeon for which the player waits, or 0.
int32_t awaitedDungeon(Role& role) {
    const auto& waiting = role.server.get<TeamRuns>().waiting;
    auto entry = std::ranges::find(waiting, role.record.id, &TeamRuns::Waiting::role);
    return entry == waiting.end() ? 0 : entry->id;
}
void tellState(Role& role, int32_t id) {
    bool waits = awaitedDungeon(role) == id;
    role.send(askBattleground, BattlegroundState{.id = id, .awardnum = role.get<TeamRewards>().of(id), .state = waits});
}
// Handles the command with which players sign up for battlegrounds, or off if `wish` is 0. For a team dungeon it can
// only sign them off; they sign up with signUpForTeamDungeon.
void match(Role& role, int32_t, int32_t wish) {
    if (wish) throw Refused{notOpenNow};
    stopWaiting(role);
}
void tellBestTeams(Role& role, int32_t id, int32_t) {
    TeamRanking ranking{id, {}, {}};
    for (const BestTeam& team : role.server.get<BestTeams>().all[id]) ranking.rows.push_back(team.shown);
    role.send(askBattleRanking, ranking);
}
bool waits(Role& role, int32_t) { return awaitedDungeon(role) != 0; }
const OnBattleground dungeons(
    MAP_TEAMS, {.state = tellState, .match = match, .enter = follow, .ranking = tellBestTeams, .waits = waits});

const OnHurt counted([](Living& target, int64_t damage, Player& by) {
    if (auto run = runIn(target.scene)) run->damage[by.id] += damage;
});

// When all other monsters are dead, a chat notice asks the team to wake the boss, and is repeated every 20 seconds
// until it is done. The first notice waits five seconds, until the notices about the dropped items are over.
constexpr int beforeFirstNotice = 5000;
void tellToWake(Scene& scene) {
    constexpr int32_t inChat = 6, bossSleeps = 795;  // the place and the text of the notice
    constexpr int64_t pause = 20'000;
    auto run = runIn(&scene);
    if (!run || !run->isBossAsleep) return;
    scene.server.after(pause, scene, tellToWake);
    for (Player* player : playersIn(scene))
        if (player->role.chat) player->role.chat->send(chatNoticeCame, inChat, bossSleeps);
}

// The fight is won when no monster lives any more and the boss was woken before.
const OnDeed killed([](Role& role, Deed deed, int32_t cid, int32_t) {
    if (deed != Deed::Killed) return;
    auto scene = role.get<Player>().scene;
    auto run = runIn(scene);
    if (!run || run->isOver) return;
    bool isBoss = table("robot")[cid].i("boss");
    if (!run->isBossAsleep && isBoss)
        for (Player* player : playersIn(*scene)) player->role.send(teamBossCame, cid);
    for (const auto& thing : scene->things) {
        auto* monster = thing->as<Monster>();
        if (monster && monster->hp > 0) return;
    }
    if (run->isBossAsleep) return scene->server.after(beforeFirstNotice, *scene, tellToWake);
    finish(*scene, *run, std::max(secondsLeftOf(role.server, *run), 1));
});

}  // namespace teamdungeons
