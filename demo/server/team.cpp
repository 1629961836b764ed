// Teams: founding them, inviting players and applying, leaving, and changing the leader.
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

// Texts of refusals.
constexpr int32_t notInTeam = -1905, noSuchPlayer = -2351, blocked = -2353, otherInTeam = -2354, notLeader = -2355,
                  teamFull = -2356, alreadyInTeam = -2357;
constexpr size_t largestTeam = 5;
enum Kind : int32_t { None, Member, Leader };
enum Answer : int32_t { ToInvitation, ToApplication };

// The team of a player, and the players who have invited him to theirs. If he loses his connection he stays in his team
// for some seconds.
struct Membership {
    static constexpr bool passes = true;
    std::shared_ptr<Team> team;
    std::vector<int64_t> invitedBy;  // the players who have invited him
};

// The character with this id if he is online, else null.
Maybe<Role> onlineRole(Role& asker, int64_t id) {
    auto role = asker.server.accounts.findRole(id);
    return role && role->gate ? role : nullptr;
}

// Whether the player is on the field of the siege. His client shows no team there, and gets his team again afterwards.
bool isAbroad(const Role& role) { return role.record.sceneId == Map_SangShi; }

// Calls f for all members who are online and not on the field of the siege. f may change the list of members, so this
// iterates over a copy.
template <class F> void each(Role& role, const Team& team, F f) {
    std::vector<int64_t> members = team.members;
    for (int64_t id : members)
        if (auto member = onlineRole(role, id); member && !isAbroad(*member)) f(*member);
}

TeamMember memberOf(Role& role) {
    const PlayerRecord& r = role.record;
    int32_t rebirths = role.get<Rebirths>().level;
    return {r.id, r.nickname, r.lvl, r.gender, r.faction, r.hp, r.maxhp, rebirths, r.zhandou, r.sceneId, r.px, r.py};
}

// Shows a player's team to him and to the players around him. With a null team he has none.
void show(Role& role, const std::shared_ptr<Team>& team) {
    constexpr int32_t teamChanged = 12;  // the message appearanceChanged reports this kind of change
    auto& player = role.get<Player>();
    int64_t leader = team ? team->members.front() : 0;
    int32_t kind = None;
    if (team) kind = leader == role.record.id ? Leader : Member;
    player.look.teamKind = kind;
    player.look.teamId = leader;
    player.tell(appearanceChanged, player.id, teamChanged, kind, player.look.teamId);
}
void setTeam(Role& role, const std::shared_ptr<Team>& team) {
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
        setTeam(member, team);
        member.send(newTeam, roster);
    });
}

// Tells a player everything about his team, of which his client knows nothing yet.
void welcome(Role& role, const std::shared_ptr<Team>& team) {
    tellRoster(role, team);
    role.send(newTeamAims, team->aims);
}

// The player's team. The command is refused if he has none.
std::shared_ptr<Team> teamOf(Role& role) {
    auto team = Team::of(role);
    return team ? team : throw Refused{notInTeam};
}
// The team that the player leads. The command is refused if he doesn't lead one.
std::shared_ptr<Team> ledBy(Role& role) {
    auto team = teamOf(role);
    return team->members.front() == role.record.id ? team : throw Refused{notLeader};
}

void join(Role& role, const std::shared_ptr<Team>& team) {
    if (Team::of(role)) throw Refused{otherInTeam};
    if (team->members.size() >= largestTeam) throw Refused{teamFull};
    each(role, *team, [&](Role& member) { member.send(teammateCame, memberOf(role)); });
    team->members.push_back(role.record.id);
    std::erase(team->applicants, role.record.id);
    welcome(role, team);
}

std::shared_ptr<Team> foundTeam(Role& role, const TeamAims& aims) {
    if (Team::of(role)) throw Refused{alreadyInTeam};
    auto team = made<Team>(Team{{role.record.id}, {}, aims});
    setTeam(role, team);
    role.send(teamFounded);
    return team;
}

const OnCommand create(Events::creat_team_data,
                       [](Role& role, const TeamAims& aims) { return foundTeam(role, aims)->aims; });
const OnCommand change(Events::send_xiugaiTeamInfo, [](Role& role, const TeamAims& aims) {
    auto team = ledBy(role);
    team->aims = aims;
    each(role, *team, [&](Role& member) { member.send(newTeamAims, aims); });
});
const OnCommand disband(Events::s_destroy_team, [](Role& role) {
    for (int64_t id : std::exchange(ledBy(role)->members, {}))  // also members who have lost their connection
        if (auto member = role.server.accounts.findRole(id)) {
            setTeam(*member, nullptr);
            member->send(putOutOfTeam);
        }
});
// Leaves the team. On the field of the siege only the player's client forgets the team, and gets it back afterwards.
const OnCommand exit(Events::s_exit_team, [](Role& role) {
    auto team = teamOf(role);
    if (!isAbroad(role)) return Team::leave(role);
    role.send(teammateLeft, TeamLeft{0, role.record.id, team->members.front()});
    show(role, nullptr);
});
const OnCommand expel(Events::s_stexit_team, [](Role& role, int64_t id) {
    auto team = ledBy(role);
    auto other = onlineRole(role, id);
    if (!other || Team::of(*other) != team) throw Refused{noSuchPlayer};
    Team::leave(*other);
});

// Makes another member the leader.
void promote(Role& role, const std::shared_ptr<Team>& team, int64_t id) {
    auto next = std::ranges::find(team->members, id);
    if (next == team->members.end()) throw Refused{noSuchPlayer};
    std::iter_swap(team->members.begin(), next);
    each(role, *team, [&](Role& member) {
        setTeam(member, team);
        member.send(newTeamLeader, id);
    });
}
const OnCommand handOver(Events::change_duizhang, [](Role& role, int64_t id) { promote(role, ledBy(role), id); });

// The players who have applied to join. Those who are offline or in another team by now are removed.
std::vector<int64_t>& applicantsOf(Role& asker, Team& team) {
    std::erase_if(team.applicants, [&](int64_t id) {
        auto applicant = onlineRole(asker, id);
        return !applicant || Team::of(*applicant);
    });
    return team.applicants;
}

const OnCommand invite(Events::s_yaoq_team, [](Role& role, int64_t id) {
    auto other = onlineRole(role, id);
    if (!other || other == &role) throw Refused{noSuchPlayer};
    if (blocks(*other, role)) throw Refused{blocked};
    if (Team::of(*other)) throw Refused{otherInTeam};
    auto& invitedBy = other->get<Membership>().invitedBy;
    if (!has(invitedBy, role.record.id)) invitedBy.push_back(role.record.id);
    other->send(invitedToTeam, role.record.id, role.record.nickname);
});
const OnCommand apply(Events::s_shenq_team, [](Role& role, int64_t id) {
    auto leader = onlineRole(role, id);
    auto team = leader ? Team::of(*leader) : nullptr;
    if (!team) throw Refused{noSuchPlayer};
    if (Team::of(role)) throw Refused{alreadyInTeam};
    if (blocks(*leader, role)) throw Refused{blocked};
    if (team->members.size() >= largestTeam) throw Refused{teamFull};
    auto& waiting = applicantsOf(role, *team);
    if (!has(waiting, role.record.id)) waiting.push_back(role.record.id);
    leader->send(teamApplicantCame, role.record.id, role.record.nickname);
    if (waiting.size() > 1) leader->send(applicantsWait);
});
// Whether two players are in the same team. If they have invited each other and both accept, this is already true when
// the second answer comes.
bool areTogether(Role& role, Role& other) { return Team::of(role) && Team::of(role) == Team::of(other); }

// Accepts an invitation, or the application of another player if `kind` is ToApplication.
const OnCommand accept(Events::tong_team, [](Role& role, int64_t id, int32_t kind) {
    auto other = onlineRole(role, id);
    if (!other) throw Refused{noSuchPlayer};
    if (areTogether(role, *other)) return;
    if (kind == ToApplication) {
        if (!has(ledBy(role)->applicants, id)) throw Refused{noSuchPlayer};
        return join(*other, ledBy(role));
    }
    bool wasInvited = std::erase(role.get<Membership>().invitedBy, id) > 0;
    if (!wasInvited) throw Refused{noSuchPlayer};
    if (Team::of(role)) throw Refused{alreadyInTeam};  // checked here, before a team is founded for the other player
    auto team = Team::of(*other);
    join(role, team ? team : foundTeam(*other, {}));
});
// Refuses another player's application or invitation, and tells him. The client sends the same command for both, so the
// server looks for an application first.
const OnCommand refuse(refuseApplicant, [](Role& role, int64_t id) {
    auto team = Team::of(role);
    bool isLeading = team && team->members.front() == role.record.id;
    bool wasApplication = isLeading && std::erase(team->applicants, id) > 0;
    bool wasInvitation = !wasApplication && std::erase(role.get<Membership>().invitedBy, id) > 0;
    if (!wasApplication && !wasInvitation) throw Refused{noSuchPlayer};
    auto other = onlineRole(role, id);
    if (other && !areTogether(role, *other)) other->send(teamRefused, int32_t{wasApplication}, role.record.nickname);
});

const OnCommand applicants(Events::s_team_shenqing, [](Role& role) {
    std::vector<TeamApplicant> rows;
    for (int64_t id : applicantsOf(role, *ledBy(role))) {
        const PlayerRecord& record = onlineRole(role, id)->record;
        rows.push_back({record.id, record.nickname, record.lvl, record.faction, record.sceneId});
    }
    return rows;
});
// Removes an application from the list without telling the applicant.
const OnCommand removeApplicant(Events::jujue_team,
                                [](Role& role, int64_t id) { std::erase(ledBy(role)->applicants, id); });

// The list of teams that the player could join.
const OnCommand nearby(Events::send_near_teamInfo, [](Role& role) {
    std::vector<NearTeam> rows;
    role.server.accounts.eachRole([&](Role& other) {
        auto team = other.gate ? Team::of(other) : nullptr;
        if (team && team->members.front() == other.record.id)
            rows.push_back(
                {other.record.id, static_cast<int32_t>(team->members.size()), team->aims.ptype, team->aims.zhandou});
    });
    shorten(rows);
    return rows;
});

// Tells the team members the new name of a player who has renamed his character, wherever they are.
const OnDeed renamed([](Role& role, Deed deed, int32_t what, int32_t) {
    constexpr int32_t nameChanged = 3;  // the message appearanceChanged reports this kind of change
    bool isRenamed = deed == Deed::Asked && what == Events::s_changname.id;
    auto team = isRenamed ? Team::of(role) : nullptr;
    if (!team) return;
    each(role, *team, [&](Role& member) {
        if (&member != &role) member.send(appearanceChanged, role.record.id, nameChanged, role.record.nickname);
    });
});

// An online member who is in the same dungeon as the player, or null.
Maybe<Role> companionOf(Role& role, const Team& team) {
    auto place = role.get<Excursion>().place();
    if (!place) return nullptr;
    for (int64_t id : team.members) {
        auto member = onlineRole(role, id);
        if (member && member->get<Excursion>().isIn(*place)) return member;
    }
    return nullptr;
}

// Runs some seconds after a player has lost his connection. If he hasn't come back, he is removed from his team. He
// keeps his place as long as another member is in the same dungeon; if he was the leader, this member becomes it.
void awaitReturn(Role& role) {
    role.server.after(toComeBack * 1000, role, [](Role& role) {
        auto team = Team::of(role);
        if (role.gate || !team) return;
        auto companion = companionOf(role, *team);
        if (!companion) return Team::leave(role);
        if (team->members.front() == role.record.id) promote(role, team, companion->record.id);
        awaitReturn(role);
    });
}

const OnDeed returns([](Role& role, Deed deed, int32_t, int32_t) {
    auto team = Team::of(role);
    if (!team) return;
    if (deed == Deed::Deleted) Team::leave(role);
    if (deed == Deed::Lost) awaitReturn(role);
    bool isNewClient = deed == Deed::Returned;
    bool comesFromSiege = deed == Deed::Entered && !role.get<Player>().look.teamId;
    if ((isNewClient || comesFromSiege) && !isAbroad(role)) welcome(role, team);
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
    team::each(role, *team, [&](Role& member) { member.send(teammateLeft, gone); });  // also tells who leads now
    team::setTeam(role, nullptr);
    team::each(role, *team, [&](Role& member) { team::setTeam(member, team); });
}

}  // namespace demo
