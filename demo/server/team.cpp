#include "Team.h"
#include "features/social/team/events.h"
#include "features/social/team/messages.h"
#include "screens/widgets/events.h"
#include "world/map/events.h"
#include "world/notices/events.h"
#include "world/replication/messages.h"

#include "Asked.h"
#include "base/lists.h"
#include "Deeds.h"
#include "Excursion.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "Rebirths.h"
#include "Scene.h"
#include "Server.h"

namespace demo {

namespace team {

constexpr int32_t notInTeam = -1905, nobody = -2351, blocked = -2353, otherInTeam = -2354, notLeader = -2355,
                  teamFull = -2356, alreadyInTeam = -2357;
constexpr size_t most = 5;
enum Kind : int32_t { None, Member, Leader };
enum Answer : int32_t { ToInvitation, ToApplication };

// A team lasts as long as its members are there. Who has lost his link may come back for a while.
struct Membership {
    static constexpr bool passes = true;
    std::shared_ptr<Team> team;
    std::vector<int64_t> invited;  // by whom
};

Maybe<Role> present(Role& asker, int64_t id) {
    auto role = asker.server.accounts.findRole(id);
    return role && role->gate ? role : nullptr;
}

// There nobody is in a team, as far as his client knows: his waits for him.
bool isAbroad(const Role& role) { return role.record.sceneId == Map_SangShi; }

template <class F> void each(Role& role, const Team& team, F f) {
    std::vector<int64_t> members = team.members;
    for (int64_t id : members)
        if (auto member = present(role, id); member && !isAbroad(*member)) f(*member);
}

TeamMember memberOf(Role& role) {
    const PlayerRecord& r = role.record;
    int32_t rebirths = role.get<Rebirths>().level;
    return {r.id, r.nickname, r.lvl, r.gender, r.faction, r.hp, r.maxhp, rebirths, r.zhandou, r.sceneId, r.px, r.py};
}

// Everybody who sees him is told as well.
void show(Role& role, const std::shared_ptr<Team>& team) {
    auto& player = role.get<Player>();
    int64_t leader = team ? team->members.front() : 0;
    int32_t kind = !team ? None : leader == role.record.id ? Leader : Member;
    player.look.teamKind = kind;
    player.look.teamId = leader;
    player.tell(appearanceChanged, player.id, int32_t{12}, kind, player.look.teamId);
}
void set(Role& role, const std::shared_ptr<Team>& team) {
    role.get<Membership>().team = team;
    show(role, team);
}

std::vector<TeamMember> rosterOf(Role& role, const Team& team) {
    std::vector<TeamMember> roster;
    for (int64_t id : team.members)
        if (auto member = role.server.accounts.findRole(id)) roster.push_back(memberOf(*member));
    return roster;
}

void tellRoster(Role& role, const std::shared_ptr<Team>& team) {
    std::vector<TeamMember> roster = rosterOf(role, *team);
    each(role, *team, [&](Role& member) {
        set(member, team);
        member.send(newTeam, roster);
    });
}

// He knows nothing of it yet.
void welcome(Role& role, const std::shared_ptr<Team>& team) {
    tellRoster(role, team);
    role.send(newTeamAims, team->aims);
}

std::shared_ptr<Team> teamOf(Role& role) {
    auto team = Team::of(role);
    return team ? team : throw Refused{notInTeam};
}
std::shared_ptr<Team> ledBy(Role& role) {
    auto team = teamOf(role);
    return team->members.front() == role.record.id ? team : throw Refused{notLeader};
}

void join(Role& role, const std::shared_ptr<Team>& team) {
    if (Team::of(role)) throw Refused{otherInTeam};
    if (team->members.size() >= most) throw Refused{teamFull};
    each(role, *team, [&](Role& member) { member.send(teammateCame, memberOf(role)); });
    team->members.push_back(role.record.id);
    std::erase(team->applicants, role.record.id);
    welcome(role, team);
}

std::shared_ptr<Team> found(Role& role, const TeamAims& aims) {
    if (Team::of(role)) throw Refused{alreadyInTeam};
    auto team = made<Team>(Team{{role.record.id}, {}, aims});
    set(role, team);
    role.send(teamFounded);
    return team;
}

const OnCommand create(Events::creat_team_data,
                       [](Role& role, const TeamAims& aims) { return found(role, aims)->aims; });
const OnCommand change(Events::send_xiugaiTeamInfo, [](Role& role, const TeamAims& aims) {
    auto team = ledBy(role);
    team->aims = aims;
    each(role, *team, [&](Role& member) { member.send(newTeamAims, aims); });
});
const OnCommand disband(Events::s_destroy_team, [](Role& role) {
    for (int64_t id : std::exchange(ledBy(role)->members, {}))  // also who has lost his link
        if (auto member = role.server.accounts.findRole(id)) {
            set(*member, nullptr);
            member->send(putOutOfTeam);
        }
});
const OnCommand exit(Events::s_exit_team, [](Role& role) {
    auto team = teamOf(role);
    if (!isAbroad(role)) return Team::leave(role);
    role.send(teammateLeft, TeamLeft{0, role.record.id, team->members.front()});
    show(role, nullptr);
});
const OnCommand expel(Events::s_stexit_team, [](Role& role, int64_t id) {
    auto team = ledBy(role);
    auto other = present(role, id);
    if (!other || Team::of(*other) != team) throw Refused{nobody};
    Team::leave(*other);
});

void promote(Role& role, const std::shared_ptr<Team>& team, int64_t id) {
    auto next = std::ranges::find(team->members, id);
    if (next == team->members.end()) throw Refused{nobody};
    std::iter_swap(team->members.begin(), next);
    each(role, *team, [&](Role& member) {
        set(member, team);
        member.send(newTeamLeader, id);
    });
}
const OnCommand handOver(Events::change_duizhang, [](Role& role, int64_t id) { promote(role, ledBy(role), id); });

// Whoever has left, or found another team, waits no longer.
std::vector<int64_t>& applicantsOf(Role& asker, Team& team) {
    std::erase_if(team.applicants, [&](int64_t id) {
        auto who = present(asker, id);
        return !who || Team::of(*who);
    });
    return team.applicants;
}

const OnCommand invite(Events::s_yaoq_team, [](Role& role, int64_t id) {
    auto other = present(role, id);
    if (!other || other == &role) throw Refused{nobody};
    if (blocks(*other, role)) throw Refused{blocked};
    if (Team::of(*other)) throw Refused{otherInTeam};
    auto& invited = other->get<Membership>().invited;
    if (!has(invited, role.record.id)) invited.push_back(role.record.id);
    other->send(invitedToTeam, role.record.id, role.record.nickname);
});
const OnCommand apply(Events::s_shenq_team, [](Role& role, int64_t id) {
    auto leader = present(role, id);
    auto team = leader ? Team::of(*leader) : nullptr;
    if (!team) throw Refused{nobody};
    if (Team::of(role)) throw Refused{alreadyInTeam};
    if (blocks(*leader, role)) throw Refused{blocked};
    if (team->members.size() >= most) throw Refused{teamFull};
    auto& waiting = applicantsOf(role, *team);
    if (!has(waiting, role.record.id)) waiting.push_back(role.record.id);
    leader->send(teamApplicantCame, role.record.id, role.record.nickname);
    if (waiting.size() > 1) leader->send(applicantsWait);
});
// Both may have invited each other: then one yes is enough.
bool areTogether(Role& role, Role& other) { return Team::of(role) && Team::of(role) == Team::of(other); }

const OnCommand accept(Events::tong_team, [](Role& role, int64_t id, int32_t kind) {
    auto other = present(role, id);
    if (!other) throw Refused{nobody};
    if (areTogether(role, *other)) return;
    if (kind == ToApplication) {
        if (!has(ledBy(role)->applicants, id)) throw Refused{nobody};
        return join(*other, ledBy(role));
    }
    if (!std::erase(role.get<Membership>().invited, id)) throw Refused{nobody};
    if (Team::of(role)) throw Refused{alreadyInTeam};  // else the other one would have a team for nobody
    auto team = Team::of(*other);
    join(role, team ? team : found(*other, {}));
});
const OnCommand refuse(refuseApplicant, [](Role& role, int64_t id) {
    auto team = Team::of(role);
    bool isLeading = team && team->members.front() == role.record.id;
    bool wasApplication = isLeading && std::erase(team->applicants, id);
    if (!wasApplication && !std::erase(role.get<Membership>().invited, id)) throw Refused{nobody};
    auto other = present(role, id);
    if (other && !areTogether(role, *other)) other->send(teamRefused, int32_t{wasApplication}, role.record.nickname);
});

const OnCommand applicants(Events::s_team_shenqing, [](Role& role) {
    std::vector<TeamApplicant> all;
    for (int64_t id : applicantsOf(role, *ledBy(role))) {
        const PlayerRecord& record = present(role, id)->record;
        all.push_back({record.id, record.nickname, record.lvl, record.faction, record.sceneId});
    }
    return all;
});
const OnCommand strike(Events::jujue_team, [](Role& role, int64_t id) { std::erase(ledBy(role)->applicants, id); });

const OnCommand nearby(Events::send_near_teamInfo, [](Role& role) {
    std::vector<NearTeam> all;
    role.server.accounts.eachRole([&](Role& other) {
        auto team = other.gate ? Team::of(other) : nullptr;
        if (team && team->members.front() == other.record.id)
            all.push_back(
                {other.record.id, static_cast<int32_t>(team->members.size()), team->aims.ptype, team->aims.zhandou});
    });
    shorten(all);
    return all;
});

// Members hear of a new name wherever they are.
const OnDeed renamed([](Role& role, Deed deed, int32_t what, int32_t) {
    constexpr int32_t newName = 3;
    auto team = deed == Deed::Asked && what == Events::s_changname.id ? Team::of(role) : nullptr;
    if (!team) return;
    each(role, *team, [&](Role& member) {
        if (&member != &role) member.send(appearanceChanged, role.record.id, newName, role.record.nickname);
    });
});

// Somebody who is in the same dungeon.
Maybe<Role> companionOf(Role& role, const Team& team) {
    auto place = role.get<Excursion>().place();
    for (int64_t id : team.members)
        if (auto member = present(role, id); place && member && member->get<Excursion>().isIn(*place)) return member;
    return nullptr;
}

// He may come back into a dungeon as long as one of them is there, and who is there leads.
void await(Role& role) {
    role.server.after(toComeBack * 1000, role, [](Role& role) {
        auto team = Team::of(role);
        if (role.gate || !team) return;
        auto companion = companionOf(role, *team);
        if (!companion) return Team::leave(role);
        if (team->members.front() == role.record.id) promote(role, team, companion->record.id);
        await(role);
    });
}

const OnDeed returns([](Role& role, Deed deed, int32_t, int32_t) {
    auto team = Team::of(role);
    if (!team) return;
    if (deed == Deed::Deleted) Team::leave(role);
    if (deed == Deed::Lost) await(role);
    bool knowsNothing = deed == Deed::Returned || (deed == Deed::Entered && !role.get<Player>().look.teamId);
    if (knowsNothing && !isAbroad(role)) welcome(role, team);
});

}  // namespace team

std::shared_ptr<Team> Team::of(Role& role) { return role.get<team::Membership>().team; }

void Team::show(Role& role) {
    auto team = of(role);
    if (!team || team->members.size() < 2) return;
    std::vector<TeamMember> roster = team::rosterOf(role, *team);
    team::each(role, *team, [&](Role& member) {
        if (&member != &role) member.send(newTeam, roster);
    });
}

void Team::leave(Role& role) {
    auto team = role.get<team::Membership>().team;
    if (!team) return;
    std::erase(team->members, role.record.id);
    TeamLeft gone{0, role.record.id, team->members.empty() ? 0 : team->members.front()};
    role.send(teammateLeft, gone);
    team::each(role, *team, [&](Role& member) { member.send(teammateLeft, gone); });  // it tells them who leads now
    team::set(role, nullptr);
    team::each(role, *team, [&](Role& member) { team::set(member, team); });
}

}  // namespace demo
