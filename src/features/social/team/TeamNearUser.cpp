#include "features/social/friends/FriendDataControl.h"
#include "features/social/team/events.h"
#include "features/social/team/TeamRequests.h"
#include "gamedata/events.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "screens/widgets/events.h"
#include "velm/OfferRow.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/User.h"
#include "world/map/MapUtil.h"
#include "world/replication/events.h"
#include "zudui_fujinwanjia_itemUI.h"
#include "zudui_fujinwanjiaUI.h"

namespace {

struct NearUser {
    FriendVO who;
    bool isFriend;
    int64_t key() const { return who.id; }
};

struct NearUserItem : zudui_fujinwanjia_itemUI {
    NearUser shown{};
    const double right_ = btn_yaoqing.x();

    NearUserItem() {
        click(btn_jiahaoyou, [this] {
            SendEvent(Events::s_addfriend, std::vector<int64_t>{shown.who.id});
            btn_jiahaoyou.visible(false);
        });
        click(btn_yaoqing, [this] {
            if (shown.isFriend && shown.who.line <= 0) Alert("该好友处于离线状态");
            else SendEvent(Events::s_yaoq_team, shown.who.id);
        });
    }
    void dataSource(const NearUser& user) {
        shown = user;
        lab_name.text(user.who.name);
        lab_lvl.text(std::to_string(user.who.lvl));
        lab_zy.text(MoreUtil::jobName(user.who.faction));
        wanjiabanghui.text(user.who.familyName.empty() ? "无" : user.who.familyName);
        showIf(!user.isFriend, btn_jiahaoyou);
        bool isInTeam = session<TeamDataManager>().contains(user.who.id);
        showIf(myself().teamKind != TeamDataManager::TeamUser && !isInTeam, btn_yaoqing);
        btn_yaoqing.x(user.isFriend ? (btn_jiahaoyou.x() + right_) / 2 : right_);
    }
};

// Whom the player could invite: who is near, or his friends. The window of the team shows it in two of its tabs, and
// that of the friends without the answers to invitations, which it says by the data source "friend".
class TeamNearUser : public zudui_fujinwanjiaUI {
public:
    TeamNearUser() {
        click(btn_shuaxin, &TeamNearUser::showList);
        click(btn_chuangjian, [] { SendEvent(Events::s_create_team); });
        addEvent(Events::friendupdate, &TeamNearUser::showList);
        redrawOn({Events::team_userInfoUpdate, Events::team_stateupdate}, &TeamNearUser::MyteamKinChange);
    }
    // Who of his friends is there has to be asked for.
    void dataSource(const Value& what) override {
        constexpr int friendsOfTeam = 3;
        isFriends_ = what == friendsOfTeam;
        isForTeam_ = what != "friend";
        if (isFriends_) SendEvent(Events::s_friendsAll);
        showIf(isForTeam_, check_zs_zidong, check_zs_shoudong, check_zs_jujue, biaotou);
        showIf(!isFriends_, btn_shuaxin);
        MyteamKinChange();
    }

private:
    void MyteamKinChange() {
        showIf(!myself().teamKind, btn_chuangjian);
        requests_.show();
        showList();
    }
    void showList() {
        std::vector<NearUser> users = isFriends_ ? friends() : present();
        if (isForTeam_)
            drop(users, [](const NearUser& user) { return session<TeamDataManager>().contains(user.who.id); });
        clip_wanjia.index(4);
        showIf(users.empty(), clip_wanjia);
        list.array<NearUserItem>(std::move(users));
    }
    static const std::vector<FriendVO>& known() { return session<FriendDataControl>().getAllData()[FriendVO::Friend]; }
    static std::vector<NearUser> friends() {
        std::vector<NearUser> all;
        for (const FriendVO& other : known()) all.push_back({other, true});
        return all;
    }
    static std::vector<NearUser> present() {
        std::vector<NearUser> all;
        session<ThingSprite>().eachThing([&](Thing& thing) {
            auto* user = dynamic_cast<User*>(&thing);
            if (!user || user->usData().self) return;
            const UsData& data = user->usData();
            FriendVO who;
            who.id = data.id;
            who.name = MapUtil::masked(data.nickname);
            who.familyName = MapUtil::here() == MAP_BRAWL ? "" : data.familyName;
            who.lvl = data.lvl;
            who.faction = data.faction;
            who.line = 1;
            all.push_back({who, findIn(known(), who.id, &FriendVO::id) != nullptr});
        });
        return all;
    }

    bool isFriends_ = false, isForTeam_ = true;
    TeamRequests requests_{check_zs_zidong, check_zs_shoudong, check_zs_jujue};
};
const Registered<TeamNearUser> teamNearUser;
// Somebody in the scene, or a friend.
const OfferRow<NearUserItem> userRow([](const Value& told) {
    bool isHere = !told["nickname"].isNull();
    FriendVO who;
    who.id = static_cast<int64_t>(told.d("id"));
    who.name = told.s(isHere ? "nickname" : "name");
    who.familyName = told.s("familyName");
    who.lvl = told.i("lvl");
    who.faction = told.i("faction");
    who.line = isHere ? 1 : told.i("line");
    return NearUser{who, !isHere};
});

}  // namespace
