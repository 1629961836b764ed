/*
 * Builds the team window: a page for the player's own team, one for the teams near him, and one
 * shared by nearby players and friends. The two team pages read the team from TeamDataManager but
 * don't change it. Taps go out as events or open a dialog, and when TeamDataControl has changed
 * the team it raises team_userInfoUpdate, which redraws both pages. Near teams work alike: a
 * request goes out and the answer returns as Return_NearTeamInfo. Choosing a tab fills its page
 * anew through dataSource.
 */
#include "features/social/team/events.h"
#include "features/social/team/messages.h"
#include "features/social/team/TeamRequests.h"
#include "gamedata/events.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "screens/texts.h"
#include "screens/widgets/events.h"
#include "screens/widgets/lineUp.h"
#include "screens/widgets/MobileOtherView.h"
#include "screens/widgets/TabPane.h"
#include "script/Screen.h"
#include "velm/OfferRow.h"
#include "world/map/events.h"
#include "world/replication/events.h"
#include "zudui1UI.h"
#include "zudui_fujintuandui_itemUI.h"
#include "zudui_fujintuanduiUI.h"
#include "zudui_myitemUI.h"
#include "zudui_wodeduiwuUI.h"

namespace {

const Screen<Dialog> settings("TeamFuBenCreat");
const Screen<UIBase3D> nearUsers("TeamNearUser");

constexpr int32_t createTeam = 113065, aimNames = 1924;  // texts

using Member = std::shared_ptr<const UsData>;

// A row in the list of the team's members.
struct TeamListItem : zudui_myitemUI {
    void dataSource(const Member& member) {
        nameLabel.text(member->nickname);
        classLabel.text(MoreUtil::jobName(member->faction));
        levelLabel.text(std::to_string(member->lvl) + language(Texts::level));
        powerLabel.text(std::to_string(member->zhandou));
        showIf(member->leader(), leaderImage);
    }
};

// The page with the members of the player's team (我的队伍).
class MyteamView : public zudui_wodeduiwuUI {
public:
    MyteamView() {
        click(leaveButton, [] { SendEvent(Events::s_exit_team); });
        click(settingsButton, [] { openSettings(); });
        memberList.selectHandler(then(&MyteamView::openMenu));
        memberList.clickRest = true;
        redrawOn({Events::team_userInfoUpdate, Events::team_stateupdate}, &MyteamView::setData);
    }
    void startOver() override { memberList.selectedIndex(-1); }
    void dataSource(const Value&) override { setData(); }

private:
    void setData() {
        bool isTeam = session<TeamDataManager>().isTeam();
        memberList.array<TeamListItem>(session<TeamDataManager>().values());
        showIf(isTeam, leaveButton);
        lineUp(width() / 2, 32, {&settingsButton, &leaveButton});
        showIf(!isTeam, emptyImage);
        // Without a team the same button founds one, because the dialog it opens sends
        // creat_team_data in that case.
        settingsButton.label(isTeam ? "队伍设置" : language(createTeam));
    }
    static void openSettings() {
        bool isTeam = session<TeamDataManager>().isTeam();
        // Only a leader may change an existing team. A player without a team passes, since he is
        // about to found one.
        if (isTeam && !myself().leader()) return Alert("你不是队长不能修改队伍");
        settings.shared().show();
    }
    void openMenu(int index) {
        using Do = UserGNControl;
        auto* member = memberList.getItem<Member>(index);
        // A row without a member, or the player's own row, closes a menu that may still be open
        // for someone else.
        if (!member || (*member)->id == myself().id) return session<MobileOtherView>().close();
        FriendVO player;
        player.id = (*member)->id;
        player.name = (*member)->nickname;
        std::vector<int> actions{Do::LOOK, Do::Jiaoyi, Do::ADDfriend};
        if (myself().leader()) actions = {Do::T_DuiZhang, Do::LOOK, Do::Jiaoyi, Do::ADDfriend, Do::T_team};
        session<MobileOtherView>().showOther(player, actions);
    }
};

// A row in the list of teams, with a button to apply to the team.
struct NearTeamItem : zudui_fujintuandui_itemUI {
    // A copy, because apply needs the id and the required power when the button is tapped, after
    // dataSource has returned.
    NearTeam team{};
    NearTeamItem() { click(applyButton, &NearTeamItem::apply); }
    void dataSource(const NearTeam& shown) {
        team = shown;
        aimLabel.text(languageList(aimNames, static_cast<size_t>(team.ptype)));
        membersLabel.text(std::to_string(team.pnums));
        powerLabel.text(std::to_string(team.zhandou));
        // A team goes by the id of its leader, so it is the player's own if that id is among his
        // members.
        bool isOwnTeam = session<TeamDataManager>().contains(team.id);
        showIf(!isOwnTeam, applyButton);
        showIf(false, fullImage);
    }
    void apply() {
        // Equal power is enough: if 50000 is required, 50000 applies, while 49999 gets the alert
        // and nothing is sent.
        if (myself().zhandou < team.zhandou) Alert("你的战斗力不满足");
        else SendEvent(Events::s_shenq_team, team.id);
    }
};

// The page with the teams near the player (附近队伍), which he can filter by their aims.
class TeamNearTeam : public zudui_fujintuanduiUI {
public:
    TeamNearTeam() {
        addEvent(Events::Return_NearTeamInfo, [this](const std::vector<NearTeam>& teams) {
            teams_ = teams;
            showFiltered();
        });
        click(refreshButton, [] { SendEvent(Events::send_near_teamInfo); });
        click(createButton, [] { SendEvent(Events::s_create_team); });
        aimMenu.labels(language(aimNames));
        aimMenu.selectHandler(then([this](int) { showFiltered(); }));
        aimMenu.selectedIndex(0);
        redrawOn({Events::team_userInfoUpdate, Events::team_stateupdate}, &TeamNearTeam::MyteamKinChange);
    }
    void dataSource(const Value&) override {
        // Drops the teams of the last visit, so that they aren't offered while the new answer is
        // on its way.
        teams_.clear();
        showFiltered();
        SendEvent(Events::send_near_teamInfo);
        MyteamKinChange();
    }

private:
    void MyteamKinChange() {
        showIf(!myself().teamKind, createButton);
        requests_.show();
        // The teams are the same as before, but which of them is the player's own may have
        // changed, and with it the apply buttons.
        teamList.refresh();
    }
    // Shows the teams with the selected aim. The first entry of the menu stands for all aims.
    void showFiltered() {
        // Filters a copy, so that another aim can be chosen without a new request. With the aims
        // 1, 2, 2, choosing 2 shows two teams, and choosing 0 shows all three again.
        std::vector<NearTeam> shown = teams_;
        int aim = aimMenu.selectedIndex();
        if (aim > 0) drop(shown, [&](const NearTeam& team) { return team.ptype != aim; });
        // Must come before the list is moved away in the next step.
        showIf(shown.empty(), emptyImage);
        teamList.array<NearTeamItem>(std::move(shown));
    }

    std::vector<NearTeam> teams_;
    TeamRequests requests_{acceptCheck, askCheck, refuseCheck};
};

// The order must match the buttons given to addBtnArr and the array in showTab. Players and
// Friends must stay last, as showTab tests for them with >=.
enum Tab { MyTeam, Teams, Players, Friends };

// The window of the team (队伍). The tabs for nearby players and for friends share a page.
class NewteamView : public zudui1UI {
public:
    NewteamView() {
        addChild(*players_);
        players_->setPosition(pageBox.x(), pageBox.y());
        tabs_.addBtnArr({&ownTeamTab, &teamsTab, &nearbyTab, &friendsTab});
    }
    void opened() override { tabs_.setindex(index, true); }

private:
    void showTab(int tab) {
        showIf(tab == MyTeam, ownTeam_);
        showIf(tab == Teams, teams_);
        players_->visible(tab >= Players);
        UIBase3D* pages[] = {&ownTeam_, &teams_, players_.get(), players_.get()};
        // The shared page gets 2 for Players and 3 for Friends, which tells it what to list. The
        // two team pages ignore the value.
        pages[tab]->dataSource(tab);
    }

    MyteamView& ownTeam_ = addOver<MyteamView>(pageBox);
    TeamNearTeam& teams_ = addOver<TeamNearTeam>(pageBox);
    const std::shared_ptr<UIBase3D> players_ = nearUsers.fresh();
    // Declared after the pages, because members are initialised in this order and showTab uses all
    // of them.
    TabPane& tabs_ = add<TabPane>(then(&NewteamView::showTab));
};

const Registered<NewteamView> zudui("zudui");
const OfferRow<NearTeamItem, NearTeam> teamRow;
const OfferRow<TeamListItem> memberRow;

}  // namespace
