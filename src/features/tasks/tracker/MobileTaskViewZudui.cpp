/*
 * Shows the members of the player's team and two buttons whose effect depends on whether he has
 * one. The buttons look up the team at the moment of the tap, while the rows and labels change
 * only when setData() runs. That happens once at construction and again on either of two team
 * events.
 */
#include "features/tasks/tracker/MobileTaskViewZudui.h"

#include "gamedata/events.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "renwuyindao_zuduiUI.h"
#include "screens/panels/UIopenManager.h"
#include "script/Screen.h"
#include "velm/Dialog.h"
#include "world/map/events.h"
#include "world/replication/events.h"

namespace {

const Screen<Dialog> creation("TeamFuBenCreat");

using Member = std::shared_ptr<const UsData>;

struct MobileTaskViewZuduiList : renwuyindao_zuduiUI {
    void dataSource(const Member& member) {
        lab_name.text(member->nickname);
        touxiang.skin("png.zuoshang.zs." + std::to_string(member->faction) + "_" + std::to_string(member->gender));
        showIf(member->leader(), duizhang1);
    }
};

void openTeams() { UIopenManager::Open({MenuParams::Team, 0, MenuParams::OPEN}); }

}  // namespace

MobileTaskViewZudui::MobileTaskViewZudui() {
    click(btn_yq, [] {
        // Tested before isTeam(), because a leader with a team would otherwise get only the alert
        // below.
        if (myself().leader()) return openTeams();
        if (session<TeamDataManager>().isTeam()) return Alert("已经有队伍");
        creation.shared().show();
    });
    click(btn_lk, [] {
        if (session<TeamDataManager>().isTeam()) SendEvent(Events::s_exit_team);
        else openTeams();
    });
    addEvent(Events::team_userInfoUpdate, &MobileTaskViewZudui::setData);
    addEvent(Events::team_stateupdate, &MobileTaskViewZudui::setData);
    setData();
}

void MobileTaskViewZudui::setData() {
    bool isTeam = session<TeamDataManager>().isTeam();
    // Without a team the list gets an empty vector, so no members of a former team stay.
    list_zd.array<MobileTaskViewZuduiList>(isTeam ? session<TeamDataManager>().values() : std::vector<Member>());
    showIf(!isTeam, lab_zd);
    btn_yq.label(isTeam && myself().leader() ? "邀请" : "创建");
    btn_lk.label(isTeam ? "离开" : "加入");
}
