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

constexpr int32_t createTeam = 113065;  // what the settings button says without a team

using Member = std::shared_ptr<const UsData>;

struct TeamListItem : zudui_myitemUI {
    void dataSource(const Member& member) {
        lab_name.text(member->nickname);
        lab_zy.text(MoreUtil::jobName(member->faction));
        lab_lvl.text(std::to_string(member->lvl) + language(Texts::level));
        lab_zdl.text(std::to_string(member->zhandou));
        showIf(member->leader(), duizhang);
    }
};

class MyteamView : public zudui_wodeduiwuUI {
public:
    MyteamView() {
        click(btn_tuichuduiwu, [] { SendEvent(Events::s_exit_team); });
        click(btn_xiugai, [] { openSettings(); });
        list.selectHandler(then(&MyteamView::openMenu));
        list.clickRest = true;
        redrawOn({Events::team_userInfoUpdate, Events::team_stateupdate}, &MyteamView::setData);
    }
    void startOver() override { list.selectedIndex(-1); }
    void dataSource(const Value&) override { setData(); }

private:
    void setData() {
        bool isTeam = session<TeamDataManager>().isTeam();
        list.array<TeamListItem>(session<TeamDataManager>().values());
        showIf(isTeam, btn_tuichuduiwu);
        lineUp(width() / 2, 32, {&btn_xiugai, &btn_tuichuduiwu});
        showIf(!isTeam, zanwu);
        btn_xiugai.label(isTeam ? "队伍设置" : language(createTeam));
    }
    static void openSettings() {
        bool isTeam = session<TeamDataManager>().isTeam();
        if (isTeam && !myself().leader()) return Alert("你不是队长不能修改队伍");
        settings.shared().show();
    }
    void openMenu(int index) {
        using Do = UserGNControl;
        auto* member = list.getItem<Member>(index);
        if (!member || (*member)->id == myself().id) return session<MobileOtherView>().close();
        FriendVO other;
        other.id = (*member)->id;
        other.name = (*member)->nickname;
        std::vector<int> actions{Do::LOOK, Do::Jiaoyi, Do::ADDfriend};
        if (myself().leader()) actions = {Do::T_DuiZhang, Do::LOOK, Do::Jiaoyi, Do::ADDfriend, Do::T_team};
        session<MobileOtherView>().showOther(other, actions);
    }
};

struct NearTeamItem : zudui_fujintuandui_itemUI {
    NearTeam team{};
    NearTeamItem() { click(btn_yaoqing, &NearTeamItem::apply); }
    void dataSource(const NearTeam& shown) {
        team = shown;
        lab_mb.text(languageList(1924, static_cast<size_t>(team.ptype)));
        lab_rs.text(std::to_string(team.pnums));
        lab_zdl.text(std::to_string(team.zhandou));
        showIf(!session<TeamDataManager>().contains(team.id), btn_yaoqing);
        showIf(false, renshu_yiman);
    }
    void apply() {
        if (myself().zhandou < team.zhandou) Alert("你的战斗力不满足");
        else SendEvent(Events::s_shenq_team, team.id);
    }
};

class TeamNearTeam : public zudui_fujintuanduiUI {
public:
    TeamNearTeam() {
        addEvent(Events::Return_NearTeamInfo, [this](const std::vector<NearTeam>& all) {
            teams_ = all;
            filter();
        });
        click(btn_shuaxin, [] { SendEvent(Events::send_near_teamInfo); });
        click(btn_chuangjian, [] { SendEvent(Events::s_create_team); });
        btn_sx.labels(language(1924));
        btn_sx.selectHandler(then([this](int) { filter(); }));
        btn_sx.selectedIndex(0);
        redrawOn({Events::team_userInfoUpdate, Events::team_stateupdate}, &TeamNearTeam::MyteamKinChange);
    }
    void dataSource(const Value&) override {
        teams_.clear();
        filter();
        SendEvent(Events::send_near_teamInfo);
        MyteamKinChange();
    }

private:
    void MyteamKinChange() {
        showIf(!myself().teamKind, btn_chuangjian);
        requests_.show();
        list.refresh();
    }
    // The first target stands for all of them.
    void filter() {
        std::vector<NearTeam> shown = teams_;
        if (int target = btn_sx.selectedIndex(); target > 0)
            drop(shown, [&](const NearTeam& team) { return team.ptype != target; });
        showIf(shown.empty(), zanwu);
        list.array<NearTeamItem>(std::move(shown));
    }

    std::vector<NearTeam> teams_;
    TeamRequests requests_{check_zs_zidong, check_zs_shoudong, check_zs_jujue};
};

enum { MyTeam, Teams, Players };

class NewteamView : public zudui1UI {
public:
    NewteamView() {
        addChild(*players_);
        players_->setPosition(vie_1.x(), vie_1.y());
        tabs_.addBtnArr({&btn_1, &btn_2, &btn_3, &btn_4});
    }
    void opened() override { tabs_.setindex(index, true); }

private:
    void showTab(int tab) {
        showIf(tab == MyTeam, mine_);
        showIf(tab == Teams, teams_);
        players_->visible(tab >= Players);
        UIBase3D* pages[] = {&mine_, &teams_, players_.get()};
        pages[std::min(tab, int{Players})]->dataSource(tab);
    }

    MyteamView& mine_ = addOver<MyteamView>(vie_1);
    TeamNearTeam& teams_ = addOver<TeamNearTeam>(vie_1);
    const std::shared_ptr<UIBase3D> players_ = nearUsers.fresh();
    TabPane& tabs_ = add<TabPane>(then(&NewteamView::showTab));
};

const Registered<NewteamView> zudui("zudui");
const OfferRow<NearTeamItem, NearTeam> teamRow;
const OfferRow<TeamListItem> memberRow;

}  // namespace
