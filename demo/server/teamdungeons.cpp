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
    tooLow = -3106,
    inOtherFight = -3107,
    notOpen = -3108,
    tooFew = -3109,
    tooLate = -3110
};

// A team in its dungeon.
struct TeamRun {
    int32_t id = 0, began = 0;
    bool sleeps = false;                // its boss waits to be woken
    std::map<int64_t, int64_t> damage;  // by role
    bool isOver = false;
};
struct TeamRuns {
    static constexpr bool passes = true;
    std::map<std::weak_ptr<const Scene>, TeamRun, std::owner_less<>> all;
    struct Waiting {
        int64_t role = 0;
        int32_t id = 0;
    };
    std::vector<Waiting> waiting;
};
// Nothing elsewhere.
Maybe<TeamRun> runIn(const Scene* scene) {
    return scene ? findIn(scene->server.get<TeamRuns>().all, scene->weak_from_this()) : nullptr;
}

// The quickest teams of each dungeon. Who has taken another name since is still one of them.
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

// The week's quickest have a letter each, for the best of their teams, and others may be the quickest.
const OnWeek prizes([](Server& server) {
    for (auto& [id, teams] : server.get<BestTeams>().all) {
        const Value &award = table("kf_battle")[id]["last_award"], &scene = table("scene")[id];
        std::set<int64_t> paid;
        for (int32_t place = 1; const BestTeam& team : std::exchange(teams, {})) {
            int row = MoreUtil::rankOf(award["rank"], place);
            for (int64_t member : team.members)
                if (auto role = row < 0 || !paid.insert(member).second ? nullptr : server.accounts.findRole(member))
                    role->get<Mailbox>().reward(
                        "团队副本排行奖励", "你的队伍在" + scene.s("name") + "名列第" + std::to_string(place) + "。",
                        award["rank_item"][row], award["rank_num"][row]);
            ++place;
        }
    }
});

const Value& rowOf(int32_t id) {
    const Value& row = table("kf_battle")[id];
    return row["enter_fb"].isNull() ? throw Refused{notOpen} : row;
}
int32_t limitOf(int32_t id) { return DupVo::limitOf(rowOf(id).i("enter_fb")); }
int32_t leftOf(const Server& server, const TeamRun& run) { return run.began + limitOf(run.id) - server.seconds(); }

// Names who isn't ready.
void check(Role& role, int32_t id) {
    Writer name;
    name.put(role.record.nickname);
    const Value& row = rowOf(id);
    Calendar now(role.server.now());
    int32_t clock = now.hours * 100 + now.minutes;
    if (clock < row.i("open") || clock >= row.i("close")) throw Refused{notOpen};
    if (role.record.lvl < row.i("xianzhi_lvl")) throw Refused{tooLow, name.bytes};
    if (!mayBeCalled(role)) throw Refused{inOtherFight, name.bytes};
}

std::vector<Player*> playersIn(const Scene& scene) {
    std::vector<Player*> all;
    for (const auto& thing : scene.things)
        if (auto* player = thing->as<Player>()) all.push_back(player);
    return all;
}

// Who leads their team. As long as he isn't there, or they have none, it is the first of them.
int64_t leaderOf(const Scene& scene) {
    std::vector<Player*> there = playersIn(scene);
    for (const Player* player : there)
        if (auto team = Team::of(player->role); team && team->members.front() == player->id) return player->id;
    return there.empty() ? 0 : there[0]->id;
}

void tellScores(const Scene& scene, TeamRun& run) {
    TeamScores scores{{}, leaderOf(scene), 0};
    for (Player* player : playersIn(scene)) {
        auto done = run.damage.find(player->id);
        scores.list.push_back({player->id, player->role.record.nickname, done == run.damage.end() ? 0 : done->second});
    }
    std::ranges::stable_sort(scores.list, std::greater(), &TeamScore::jifen);
    for (Player* player : playersIn(scene)) player->role.get<Boards>().show(newBattleScores, scores);
}

// Whoever has lost his line is still one of them.
void finish(Scene& scene, TeamRun& run, int32_t left) {
    run.isOver = true;
    BestTeam team{{limitOf(run.id) - left, {}}, {}};
    scene.server.accounts.eachRole([&](Role& role) {
        if (!role.get<Excursion>().isIn(scene)) return;
        team.members.push_back(role.record.id);
        team.shown.chenyuan.push_back(
            {role.record.nickname, run.damage[role.record.id], role.record.faction, role.record.zhandou});
        role.get<Excursion>().finish(battleEnded, TeamDungeonResult{run.id, left, left > 0});
        const Value& row = rowOf(run.id);
        int32_t& taken = role.get<TeamRewards>().ofRun(run.id);
        if (left > 0 && taken < row.i("times")) {
            ++taken;
            role.get<Bag>().reward(row["award_item"], row["award_num"]);
        }
    });
    if (left <= 0) return;
    auto& best = scene.server.get<BestTeams>().all[run.id];
    best.push_back(team);
    std::ranges::stable_sort(best, {}, [](const BestTeam& one) { return one.shown.times; });
    std::set<std::vector<int64_t>> seen;  // each team stands there once
    drop(best, [&](const BestTeam& one) { return !seen.insert(one.members).second; });
    if (best.size() > BestTeams::most) best.pop_back();
}

// Once a second, as long as somebody is there: how the fight stands, and whether the time is up.
void watch(Scene& scene) {
    TeamRun& run = *runIn(&scene);
    if (!run.isOver && leftOf(scene.server, run) <= 0) finish(scene, run, 0);
    tellScores(scene, run);  // also to who comes back when it is over
    scene.server.after(1000, scene, watch);
}

// Its scores tell all, each second, and this how long it has lasted, whenever he has come.
void tellTime(Role& role) {
    auto run = runIn(role.get<Excursion>().place().get());
    if (run && !run->isOver)
        role.send(Events::MobileKuaFuIntoBattleground, BattlegroundEntry{run->id, 0, leftOf(role.server, *run)});
}
constexpr Venue venue{tellTime};
void enter(Role& role, const std::shared_ptr<Scene>& scene) {
    role.get<Excursion>().begin(venue, scene);
    tellTime(role);
}

void begin(const std::vector<Role*>& team, int32_t id) {
    Server& server = team.front()->server;
    auto scene = server.world.copy(rowOf(id).i("enter_fb") + 1);
    auto& runs = server.get<TeamRuns>().all;
    std::erase_if(runs, [](const auto& run) { return run.first.expired(); });
    runs[scene] = {id, server.seconds(), rowOf(id)["boss_pos"].size() > 0};
    for (Role* role : team) {
        role->send(joinBattleground, BattlegroundMatch{0, id});
        enter(*role, scene);
    }
    server.after(1000, *scene, watch);
}

const OnCommand wake(wakeTeam, [](Role& role) {
    auto scene = role.get<Player>().scene;
    auto run = runIn(scene);
    if (!run || leaderOf(*scene) != role.record.id || !std::exchange(run->sleeps, false)) throw Refused{notOpen};
    const Value& row = rowOf(run->id);
    scene->spawn(row.i("xianshiboss"), {row["boss_pos"][0].i(), row["boss_pos"][1].i()});
});

void stopWaiting(Role& role) {
    std::erase_if(role.server.get<TeamRuns>().waiting, [&](const auto& one) {
        if (one.role != role.record.id) return false;
        role.send(joinBattleground, BattlegroundMatch{0, one.id});
        return true;
    });
}

// All who wait go together, and if there is nobody else, one goes alone.
void gather(Server& server, int32_t id) {
    constexpr size_t most = 5;
    std::vector<Role*> team;
    for (const TeamRuns::Waiting& one : std::vector(server.get<TeamRuns>().waiting)) {
        auto role = server.accounts.findRole(one.role);
        if (one.id != id || !role || !role->gate || team.size() == most) continue;  // who is away still waits
        try {
            check(*role, id);
            team.push_back(role);
        } catch (const Refused&) {}
        stopWaiting(*role);
    }
    if (!team.empty()) begin(team, id);
}
void gatherSoon(Role& role, int32_t id) {
    constexpr int64_t patience = 5000;
    role.send(joinBattleground, BattlegroundMatch{1, id});
    role.server.after(patience, role, id, [](Role& role, int32_t id) { gather(role.server, id); });
}
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Deleted) stopWaiting(role);
    if (deed != Deed::Returned) return;
    for (const TeamRuns::Waiting& one : std::vector(role.server.get<TeamRuns>().waiting))
        if (one.role == role.record.id) gatherSoon(role, one.id);
});

// Where his team fights without him.
std::shared_ptr<Scene> placeOfTeam(Role& role, int32_t id) {
    auto team = Team::of(role);
    auto leader = team ? role.server.accounts.findRole(team->members.front()) : nullptr;
    auto scene = leader && leader != &role ? leader->get<Excursion>().place() : nullptr;
    auto run = runIn(scene.get());
    return run && run->id == id && !run->isOver ? scene : nullptr;
}
// Whoever was called may follow as long as it lasts.
void follow(Role& role, int32_t id) {
    auto scene = placeOfTeam(role, id);
    if (!scene) throw Refused{tooLate};
    check(role, id);
    stopWaiting(role);
    enter(role, scene);
}

const OnCommand signUp(signUpForTeamDungeon, [](Role& role, const TeamSignUp& wish) {
    if (!wish.state) {
        stopWaiting(role);
        return role.send(joinBattleground, BattlegroundMatch{0, wish.id});
    }
    check(role, wish.id);
    if (wish.join && placeOfTeam(role, wish.id)) return follow(role, wish.id);
    auto team = Team::of(role);
    if (!wish.join) {
        if (team) throw Refused{alreadyInTeam};
        stopWaiting(role);
        role.server.get<TeamRuns>().waiting.push_back({role.record.id, wish.id});
        return gatherSoon(role, wish.id);
    }
    if (team && team->members.front() != role.record.id) throw Refused{notLeader};
    std::vector<Role*> all;
    if (team)
        for (int64_t id : team->members)
            if (auto member = role.server.accounts.findRole(id); member && member->gate) all.push_back(member);
    if (static_cast<int32_t>(all.size()) < rowOf(wish.id).i("min_people")) throw Refused{tooFew};
    for (Role* member : all) check(*member, wish.id);
    stopWaiting(role);
    begin({&role}, wish.id);
    for (Role* member : all)
        if (member != &role) call(*member, wish.id);
});

const OnCommand alone(Events::teamfuben_baomingSingleGoto, [](Role& role, int32_t id) {
    constexpr int32_t ingots = 1;
    check(role, id);
    role.get<Bag>().mustHave(ingots, rowOf(id).i("enter_gold"));
    role.get<Excursion>().pay(rowOf(id).i("enter_fb"), ingots, rowOf(id).i("enter_gold"));
    stopWaiting(role);
    begin({&role}, id);
});

// For which of them he waits, if he does.
int32_t awaited(Role& role) {
    const auto& waiting = role.server.get<TeamRuns>().waiting;
    auto his = std::ranges::find(waiting, role.record.id, &TeamRuns::Waiting::role);
    return his == waiting.end() ? 0 : his->id;
}
void tellState(Role& role, int32_t id) {
    bool waits = awaited(role) == id;
    role.send(askBattleground, BattlegroundState{.id = id, .awardnum = role.get<TeamRewards>().of(id), .state = waits});
}
// One signs up in a way of its own.
void match(Role& role, int32_t, int32_t wish) {
    if (wish) throw Refused{notOpen};
    stopWaiting(role);
}
const OnBattleground dungeons(MAP_TEAMS, {
                                             .state = tellState,
                                             .match = match,
                                             .enter = follow,
                                             .ranking =
                                                 [](Role& role, int32_t id, int32_t) {
                                                     TeamRanking ranking{id, {}, {}};
                                                     for (const BestTeam& team : role.server.get<BestTeams>().all[id])
                                                         ranking.rows.push_back(team.shown);
                                                     role.send(askBattleRanking, ranking);
                                                 },
                                             .waits = [](Role& role, int32_t) { return awaited(role) != 0; },
                                         });

const OnHurt counted([](Living& target, int64_t damage, Player& by) {
    if (auto run = runIn(target.scene)) run->damage[by.id] += damage;
});

// Nothing else moves in there until its boss is woken. It is said when the news of what has dropped are over, and again
// as long as nobody does it.
constexpr int untilHeard = 5000;
void tellToWake(Scene& scene) {
    constexpr int32_t inChat = 6, sleeps = 795, again = 20'000;
    auto run = runIn(&scene);
    if (!run || !run->sleeps) return;
    scene.server.after(again, scene, tellToWake);
    for (Player* player : playersIn(scene))
        if (player->role.chat) player->role.chat->send(chatNoticeCame, inChat, sleeps);
}

const OnDeed killed([](Role& role, Deed deed, int32_t cid, int32_t) {
    auto scene = role.get<Player>().scene;
    auto run = deed == Deed::Killed ? runIn(scene) : nullptr;
    if (!run || run->isOver) return;
    if (!run->sleeps && table("robot")[cid].i("boss"))
        for (Player* player : playersIn(*scene)) player->role.send(teamBossCame, cid);
    for (const auto& thing : scene->things)
        if (auto* monster = thing->as<Monster>(); monster && monster->hp > 0) return;
    if (run->sleeps) return scene->server.after(untilHeard, *scene, tellToWake);
    finish(*scene, *run, std::max(leftOf(role.server, *run), 1));
});

}  // namespace teamdungeons
