#include "base/HtmlUtil.h"
#include "base/lists.h"
#include "config/Setting.h"
#include "features/social/team/events.h"
#include "features/social/team/messages.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "script/ScriptDetails.h"
#include "world/map/events.h"
#include "world/replication/events.h"
#include "world/replication/messages.h"
#include "world/replication/updates.h"

namespace {

const Refusal entries(ByCode, {Events::creat_team_data, Events::s_yaoq_team, Events::s_shenq_team});
const Refusal teams(Silent, {Events::s_destroy_team, Events::s_exit_team, Events::s_stexit_team,
                             Events::change_duizhang, Events::tong_team, refuseApplicant, Events::s_team_shenqing,
                             Events::jujue_team, unusedTeamAnswer, newTeamAims, unusedTeamNews, applicantsWait});
const Refusal membership(Never, {newTeam, teammateCame, teamRefused});

namespace TeamTexts {
constexpr int32_t refuse = 10065, agree = 10066, invitesYou = 10069, wantsToJoin = 100691, hasLeft = 10180,
                  hasJoined = 10181, applicationSent = 101801, invitationSent = 101802, isLeaderNow = 101803,
                  refusedApplication = 215210, refusedInvitation = 215211, aims = 1924;
}
constexpr int32_t notInTeam = -1905;  // an error code

enum Agreement : int32_t { AGREE_INVITE, AGREE_APPLY };
enum Requests { RefuseAll, AcceptAll, AskMe };  // the values of Setting::team

// Converts a member from the server's message into the record that TeamDataManager keeps.
std::shared_ptr<UsData> recordOf(const TeamMember& member) {
    auto record = std::make_shared<UsData>();
    record->kind = AnKind::USER;
    record->id = member.id;
    record->nickname = member.nickname;
    record->lvl = member.lvl;
    record->gender = member.gender;
    record->faction = member.faction;
    record->hp = member.hp;
    record->maxhp = member.maxhp;
    record->trangeLvl = member.trangeLvl;
    record->zhandou = member.zhandou;
    record->sceneId = member.sceneId;
    record->px = member.px;
    record->py = member.py;
    record->teamKind = TeamDataManager::TeamUser;
    return record;
}

void reportChange() {
    SendEvent(Events::team_userInfoUpdate);
    SendEvent(Events::team_userupdate);
}

// Keeps the player's team (队伍) up to date, and handles invitations and applications. The event "team_userupdate"
// reports each change of the team.
class TeamDataControl : public BaseControl {
public:
    TeamDataControl() {
        listenToAnswers();
        // After a lost connection the server sends the team again if the player is still in it.
        addEvent(Events::cameBack, [this] {
            if (team_.isTeam()) leaveTeam();
        });

        reply(Events::creat_team_data, *this, &TeamDataControl::enterNewTeam);
        reply(newTeam, *this, &TeamDataControl::keepMembers);
        reply(teamFounded, *this, &TeamDataControl::leadNewTeam);
        reply(putOutOfTeam, *this, &TeamDataControl::leaveTeam);
        reply(newTeamLeader, *this, &TeamDataControl::changeLeader);
        reply(teammateLeft, *this, &TeamDataControl::removeMember);
        reply(teammateCame, *this, &TeamDataControl::addMember);
        reply(userCame, *this, &TeamDataControl::updateMember);
        reply(newTeamAims, *this, &TeamDataControl::keepAims);

        reply(invitedToTeam, [this](int64_t id, const std::string& name) { handleRequest(id, name, AGREE_INVITE); });
        reply(teamApplicantCame, [this](int64_t id, const std::string& name) { handleRequest(id, name, AGREE_APPLY); });
        reply(teamRefused, [](int32_t wasApplication, const std::string& name) {
            int32_t text = wasApplication ? TeamTexts::refusedApplication : TeamTexts::refusedInvitation;
            Alert(language(text, Html(name).markup));
        });
        reply(applicantsWait, [this] {
            if (Setting::team != AcceptAll) requestApplicants();
        });
    }

    // Accepts the invitation or the application of another player. `kind` is an Agreement.
    void agree(int64_t id, int32_t kind) {
        if (kind == AGREE_INVITE) joining_.push_back(id);
        con.Send(Events::tong_team, id, kind);
    }
    void refuse(int64_t id) { con.Send(refuseApplicant, id); }

    std::vector<TeamApplicant> applicants;  // players who want to join; empty unless the player leads the team

private:
    // The answers to what the player does: he invites, applies, accepts, refuses or leaves.
    void listenToAnswers() {
        refused({Events::s_destroy_team, Events::s_exit_team, Events::s_stexit_team, Events::tong_team},
                [](int32_t code) {
                    if (code != notInTeam) AlertCode(code);
                });
        reply({unusedTeamAnswer, unusedTeamNews}, [] {});

        reply(Events::s_yaoq_team, [] { alertLanguage(TeamTexts::invitationSent); });
        reply(Events::s_shenq_team, [this](Asked<int64_t> leader) {
            joining_.push_back(leader);
            alertLanguage(TeamTexts::applicationSent);
        });

        // After each answer to an applicant the others are requested again. If it couldn't be carried out, the
        // applicant is still in the list.
        reply({Events::tong_team, refuseApplicant, Events::jujue_team}, *this, &TeamDataControl::requestApplicants);
        failed({Events::tong_team, Events::jujue_team}, [this] { requestApplicants(); });
        reply(Events::s_team_shenqing, *this, &TeamDataControl::keepApplicants);
        refused(Events::s_team_shenqing, [this] { keepApplicants({}); });
        reply(Events::send_near_teamInfo,
              [](const std::vector<NearTeam>& all) { SendEvent(Events::Return_NearTeamInfo, all); });
    }
    void keepAims(const TeamAims& aims) {  // these fields of the player have another meaning here
        myself().hlvl = aims.ptype;
        myself().nhlvl = aims.zhandou;
    }
    void enterNewTeam(const TeamAims& aims) {
        keepAims(aims);
        team_.isTeam(true);
        reportChange();
    }
    void leadNewTeam() {
        team_.clear();
        team_.isTeam(true);
        PlayerData& player = myself();
        player.teamKind = TeamDataManager::TeamLeader;
        player.teamname = player.nickname;
        player.teamId = player.id;
        reportChange();
    }
    // Replaces the members by those that the server has sent. If the player has wanted to join this team, he is told
    // that he has.
    void keepMembers(const std::vector<TeamMember>& members) {
        bool hasAsked = any(members, [this](const TeamMember& member) { return has(joining_, member.id); });
        if (hasAsked && !team_.isTeam()) Alert("你" + language(TeamTexts::hasJoined));
        joining_.clear();
        team_.clear();
        team_.isTeam(true);
        for (const TeamMember& member : members) team_.add(recordOf(member));
        setLeader(members.empty() ? myself().id : members[0].id);
    }
    void addMember(const TeamMember& member) {
        team_.add(recordOf(member));
        Alert(Html(member.nickname).markup + language(TeamTexts::hasJoined));
        reportChange();
        requestApplicants();
    }
    void updateMember(const UserEnters& user) {
        UsData* member = team_.getData(user.id);
        if (!member) return;
        member->vip = user.vip;
        member->lvl = user.lvl;
        member->hp = user.hp;
        member->maxhp = user.maxhp;
    }
    void removeMember(const TeamLeft& left) {
        if (left.id == myself().id) return leaveTeam();
        if (const UsData* member = team_.getData(left.id)) {
            Alert(Html(member->nickname).markup + language(TeamTexts::hasLeft));
            team_.remove(left.id);
        }
        const UsData* leader = team_.getData(left.leader);
        if (!leader) return reportChange();
        bool isNewLeader = !leader->leader();
        if (isNewLeader) Alert(Html(leader->nickname).markup + language(TeamTexts::isLeaderNow));
        setLeader(left.leader);
    }
    void changeLeader(int64_t id) {
        if (const UsData* leader = team_.getData(id))
            Alert(Html(leader->nickname).markup + language(TeamTexts::isLeaderNow));
        setLeader(id);
    }
    void setLeader(int64_t id) {
        myself().teamId = id;
        if (const UsData* leader = team_.getData(id)) myself().teamname = leader->nickname;
        for (const auto& member : team_.values()) {
            bool isLeader = member->id == id;
            team_.chageTeamKind(member->id, isLeader ? TeamDataManager::TeamLeader : TeamDataManager::TeamUser);
        }
        reportChange();
        requestApplicants();
    }
    void leaveTeam() {
        team_.isTeam(false);
        reportChange();
        keepApplicants({});
    }

    // Requests the applicants if the player leads the team. The server sends them only to the leader.
    void requestApplicants() {
        if (myself().leader()) SendEvent(Events::s_team_shenqing);
        else keepApplicants({});
    }
    void keepApplicants(const std::vector<TeamApplicant>& received) {
        applicants = received;
        SendEvent(Events::r_team_shenqing, received);
    }
    // Another player invites the player to his team, or applies to the player's team. The setting of the player decides
    // whether he is asked.
    void handleRequest(int64_t id, const std::string& name, Agreement kind) {
        if (Setting::team == AcceptAll) return agree(id, kind);
        if (Setting::team == RefuseAll) return refuse(id);
        if (kind == AGREE_APPLY) {
            requestApplicants();
            if (UIopenManager::isOpen("teamsq")) return;  // the open window lists the applicant
        }
        Order decline{[](int64_t id) { session<TeamDataControl>().refuse(id); }, id};
        MyAlert({askToAgree, id, name, int32_t{kind}},
                {.ok = language(TeamTexts::agree), .no = language(TeamTexts::refuse), .refused = decline});
    }
    static Asking askToAgree(int64_t id, const std::string& name, int32_t kind) {
        int32_t text = kind == AGREE_INVITE ? TeamTexts::invitesYou : TeamTexts::wantsToJoin;
        return {Html(name).markup + language(text),
                {[](int64_t id, int32_t kind) { session<TeamDataControl>().agree(id, kind); }, id, kind}};
    }

    TeamDataManager& team_ = session<TeamDataManager>();
    std::vector<int64_t> joining_;  // the leaders whose teams the player wants to join
};

const Controller<TeamDataControl> teamDataControl;
constexpr int32_t applicantsButton = 5;
const Calling toApplicants(applicantsButton, [] { return Calling::by(session<TeamDataControl>().applicants); });

// The server also reports changes of members whom the player doesn't see. The numbers are kinds of changes.

constexpr int32_t nameChanged = 3, teamKindChanged = 12, lifeChanged = 1, levelRaised = 20, isReborn = 30;

UsData* memberOf(int64_t id) { return session<TeamDataManager>().getData(id); }

const OnInfo renamed(nameChanged, [](int64_t id, const std::string& name) {
    UsData* member = memberOf(id);
    if (!member) return;
    member->nickname = name;
    if (myself().teamId == id) myself().teamname = name;
    reportChange();
});
const OnInfo kind(teamKindChanged,
                  [](int64_t id, int32_t kind, int64_t) { session<TeamDataManager>().chageTeamKind(id, kind); });
const OnFight life(lifeChanged, [](int64_t id, int64_t, int64_t hp) {
    if (UsData* member = memberOf(id)) member->hp = hp;
});
const OnFight levelUp(levelRaised, [](int64_t id, int32_t level, int64_t, int64_t hp) {
    UsData* member = memberOf(id);
    if (!member) return;
    member->lvl = level;
    member->hp = hp;
    member->maxhp = hp;
    reportChange();
});
const OnFight rebirth(isReborn, [](int64_t id, int32_t, int32_t, int32_t, int32_t rebirths) {
    UsData* member = memberOf(id);
    if (!member) return;
    member->trangeLvl = rebirths;
    reportChange();
});

// For scripts. They find the name of a team's aim in the field `mname`.
const ScriptDetails aimsOfTeams({"Return_NearTeamInfo"}, [](const ScriptArgs& values) {
    ScriptDetails::each(values[0], [](ScriptObject& team, int) {
        auto aim = static_cast<size_t>(std::max(team.get("ptype").whole(), 0));
        team.set("mname", languageList(TeamTexts::aims, aim));
    });
});
const Offer<&TeamDataManager::contains, &TeamDataManager::remove, &TeamDataManager::clear,
            &TeamDataManager::chageTeamKind, &TeamDataControl::agree, &TeamDataControl::refuse>
    functions;
const OfferAs members[] = {{"TeamDataManager.isTeam", Told{[] { return session<TeamDataManager>().isTeam(); }}},
                           {"TeamDataManager.isTeam=", [](bool on) { session<TeamDataManager>().isTeam(on); }},
                           {"TeamDataManager.dispose", [] { session<TeamDataManager>().isTeam(false); }},
                           {"TeamDataManager.getData", [](int64_t id) -> const AnData* { return memberOf(id); }},
                           {"TeamDataManager.values",
                            [] {
                                std::vector<const AnData*> all;
                                for (const auto& member : session<TeamDataManager>().values())
                                    all.push_back(member.get());
                                return all;
                            }},
                           {"TeamDataControl.refuses", [](int64_t id) { SendEvent(Events::jujue_team, id); }},
                           {"TeamDataControl.expel", [](int64_t id) { SendEvent(Events::s_stexit_team, id); }},
                           {"TeamDataControl.S_exit", [] { SendEvent(Events::s_exit_team); }}};

}  // namespace
