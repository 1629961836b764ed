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

const Refusal requests(ByCode, {Events::creat_team_data, Events::s_yaoq_team, Events::s_shenq_team});
const Refusal teams(Silent, {Events::s_destroy_team, Events::s_exit_team, Events::s_stexit_team,
                             Events::change_duizhang, Events::tong_team, refuseApplicant, Events::s_team_shenqing,
                             Events::jujue_team, unusedTeamAnswer, newTeamAims, unusedTeamNews, applicantsWait});
const Refusal teamsAlways(Never, {newTeam, teammateCame, teamRefused});

constexpr int32_t notInTeam = -1905;
enum Agreement : int32_t { AGREE_INVITE, AGREE_APPLY };
enum Requests { RefuseAll, AcceptAll, AskMe };  // what the player has set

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

void tellChange() {
    SendEvent(Events::team_userInfoUpdate);
    SendEvent(Events::team_userupdate);
}

// Talks with the server about the team. "team_userupdate" tells everybody that it has changed.
class TeamDataControl : public BaseControl {
public:
    TeamDataControl() {
        listenToAnswers();
        addEvent(Events::cameBack, [this] {  // the server tells whether he still has his place
            if (team_.isTeam()) ended();
        });

        reply(Events::creat_team_data, *this, &TeamDataControl::created);
        reply(newTeam, *this, &TeamDataControl::rosterCame);
        reply(teamEnded, [this] {
            team_.clear();
            team_.isTeam(true);
            PlayerData& me = myself();
            me.teamKind = TeamDataManager::TeamLeader;
            me.teamname = me.nickname;
            me.teamId = me.id;
            tellChange();
        });
        reply(putOutOfTeam, *this, &TeamDataControl::ended);
        reply(newTeamLeader, *this, &TeamDataControl::leaderChanged);
        reply(teammateLeft, *this, &TeamDataControl::left);
        reply(teammateCame, *this, &TeamDataControl::joined);
        reply(userCame, [this](const UserEnters& seen) {
            if (UsData* member = team_.getData(seen.id)) {
                member->vip = seen.vip;
                member->lvl = seen.lvl;
                member->hp = seen.hp;
                member->maxhp = seen.maxhp;
            }
        });
        reply(invitedToTeam, [this](int64_t id, const std::string& name) { asked(id, name, AGREE_INVITE); });
        reply(teamApplicantCame, [this](int64_t id, const std::string& name) { asked(id, name, AGREE_APPLY); });
        reply(newTeamAims, [](const TeamAims& aims) {
            myself().hlvl = aims.ptype;
            myself().nhlvl = aims.zhandou;
        });
        reply(teamRefused, [](int32_t wasApplication, const std::string& name) {
            Alert(language(wasApplication ? 215210 : 215211, Html(name).markup));
        });
        reply(applicantsWait, [this] {
            if (Setting::team != AcceptAll) askApplicants();
        });
    }

    void agree(int64_t id, int32_t kind) {
        if (kind == AGREE_INVITE) joining_.push_back(id);
        con.Send(Events::tong_team, id, kind);
    }
    void refuse(int64_t id) { con.Send(refuseApplicant, id); }

    std::vector<TeamApplicant> applicants;  // who waits for his answer, as long as he leads

private:
    void listenToAnswers() {
        refused({Events::s_destroy_team, Events::s_exit_team, Events::s_stexit_team, Events::tong_team},
                [](int32_t code) {
                    if (code != notInTeam) AlertCode(code);
                });
        reply({unusedTeamAnswer, unusedTeamNews}, [] {});
        reply(Events::s_yaoq_team, [] { alertLanguage(101802); });
        reply(Events::s_shenq_team, [this](Asked<int64_t> leader) {
            joining_.push_back(leader);
            alertLanguage(101801);
        });
        reply({Events::tong_team, refuseApplicant, Events::jujue_team}, *this, &TeamDataControl::askApplicants);
        // Who couldn't be taken in, or sent away, still waits.
        failed({Events::tong_team, Events::jujue_team}, [this] { askApplicants(); });
        reply(Events::s_team_shenqing, *this, &TeamDataControl::applicantsCame);
        refused(Events::s_team_shenqing, [this] { applicantsCame({}); });
        reply(Events::send_near_teamInfo,
              [](const std::vector<NearTeam>& all) { SendEvent(Events::Return_NearTeamInfo, all); });
    }
    void created(const TeamAims& aims) {
        myself().hlvl = aims.ptype;
        myself().nhlvl = aims.zhandou;
        team_.isTeam(true);
        tellChange();
    }
    void rosterCame(const std::vector<TeamMember>& members) {
        bool isTaken = any(members, [this](const TeamMember& member) { return has(joining_, member.id); });
        if (isTaken && !team_.isTeam()) Alert("你" + language(10181));
        joining_.clear();
        team_.clear();
        team_.isTeam(true);
        for (const TeamMember& member : members) team_.add(recordOf(member));
        ledBy(members.empty() ? myself().id : members[0].id);
    }
    void joined(const TeamMember& member) {
        team_.add(recordOf(member));
        Alert(Html(member.nickname).markup + language(10181));
        tellChange();
        askApplicants();
    }
    void left(const TeamLeft& gone) {
        if (gone.id == myself().id) return ended();
        if (const UsData* member = team_.getData(gone.id)) {
            Alert(Html(member->nickname).markup + language(10180));
            team_.remove(gone.id);
        }
        const UsData* leader = team_.getData(gone.leader);
        if (!leader) return tellChange();
        if (!leader->leader()) Alert(Html(leader->nickname).markup + language(101803));
        ledBy(gone.leader);
    }
    void leaderChanged(int64_t id) {
        if (const UsData* leader = team_.getData(id)) Alert(Html(leader->nickname).markup + language(101803));
        ledBy(id);
    }
    void ledBy(int64_t id) {
        myself().teamId = id;
        if (const UsData* leader = team_.getData(id)) myself().teamname = leader->nickname;
        for (const auto& member : team_.values())
            team_.chageTeamKind(member->id, member->id == id ? TeamDataManager::TeamLeader : TeamDataManager::TeamUser);
        tellChange();
        askApplicants();
    }
    void ended() {
        team_.isTeam(false);
        tellChange();
        applicantsCame({});
    }
    // Only who leads may know them, and whoever leads next answers them.
    void askApplicants() {
        if (myself().leader()) SendEvent(Events::s_team_shenqing);
        else applicantsCame({});
    }
    void applicantsCame(const std::vector<TeamApplicant>& all) {
        applicants = all;
        SendEvent(Events::r_team_shenqing, all);
    }
    void asked(int64_t id, const std::string& name, Agreement kind) {
        if (Setting::team == AcceptAll) return agree(id, kind);
        if (Setting::team == RefuseAll) return refuse(id);
        if (kind == AGREE_APPLY) {
            askApplicants();
            if (UIopenManager::isOpen("teamsq")) return;  // he stands in that list then
        }
        auto agreeing = [](int64_t id, const std::string& name, int32_t kind) -> Asking {
            return {Html(name).markup + language(kind == AGREE_INVITE ? 10069 : 100691),
                    {[](int64_t id, int32_t kind) { session<TeamDataControl>().agree(id, kind); }, id, kind}};
        };
        Order decline{[](int64_t id) { session<TeamDataControl>().refuse(id); }, id};
        MyAlert({agreeing, id, name, int32_t{kind}},
                {.ok = language(10066), .no = language(10065), .refused = decline});
    }

    TeamDataManager& team_ = session<TeamDataManager>();
    std::vector<int64_t> joining_;  // whose teams he would like to be in
};

const Controller<TeamDataControl> teamDataControl;
const Calling toApplicants(5, [] { return Calling::by(session<TeamDataControl>().applicants); });

// How the members fare, also where the player doesn't see them.
UsData* memberOf(int64_t id) { return session<TeamDataManager>().getData(id); }

const OnInfo renamed(3, [](int64_t id, const std::string& name) {
    UsData* member = memberOf(id);
    if (!member) return;
    member->nickname = name;
    if (myself().teamId == id) myself().teamname = name;
    tellChange();
});
const OnInfo kind(12, [](int64_t id, int32_t kind, int64_t) { session<TeamDataManager>().chageTeamKind(id, kind); });
const OnFight life(1, [](int64_t id, int64_t, int64_t hp) {
    if (UsData* member = memberOf(id)) member->hp = hp;
});
const OnFight levelUp(20, [](int64_t id, int32_t level, int64_t, int64_t hp) {
    if (UsData* member = memberOf(id)) {
        member->lvl = level;
        member->hp = member->maxhp = hp;
        tellChange();
    }
});
const OnFight rebirth(30, [](int64_t id, int32_t, int32_t, int32_t, int32_t level) {
    if (UsData* member = memberOf(id)) {
        member->trangeLvl = level;
        tellChange();
    }
});

// Scripts read what a team is for, and who is in it.
const ScriptDetails aimNames({"Return_NearTeamInfo"}, [](const ScriptArgs& values) {
    ScriptDetails::each(values[0], [](ScriptObject& team, int) {
        team.set("mname", languageList(1924, static_cast<size_t>(std::max(team.get("ptype").whole(), 0))));
    });
});
const Offer<&TeamDataManager::contains, &TeamDataManager::remove, &TeamDataManager::clear,
            &TeamDataManager::chageTeamKind, &TeamDataControl::agree, &TeamDataControl::refuse>
    whoIsIn;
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
