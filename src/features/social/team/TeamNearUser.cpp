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
    FriendVO player;
    bool isFriend;
    int64_t key() const { return player.id; }
};

// A row in the list of players, with buttons to invite the player to the team and to ask him to be a friend.
struct NearUserItem : zudui_fujinwanjia_itemUI {
    NearUser user{};
    const double inviteX_ = inviteButton.x();

    NearUserItem() {
        click(befriendButton, [this] {
            SendEvent(Events::s_addfriend, std::vector<int64_t>{user.player.id});
            befriendButton.visible(false);
        });
        click(inviteButton, [this] {
            bool isOffline = user.isFriend && user.player.line <= 0;
            if (isOffline) Alert("该好友处于离线状态");
            else SendEvent(Events::s_yaoq_team, user.player.id);
        });
    }
    void dataSource(const NearUser& shown) {
        user = shown;
        const FriendVO& player = user.player;
        nameLabel.text(player.name);
        levelLabel.text(std::to_string(player.lvl));
        classLabel.text(MoreUtil::jobName(player.faction));
        guildLabel.text(player.familyName.empty() ? "无" : player.familyName);
        showIf(!user.isFriend, befriendButton);
        bool isInTeam = session<TeamDataManager>().contains(player.id);
        bool mayInvite = myself().teamKind != TeamDataManager::TeamUser;
        showIf(mayInvite && !isInTeam, inviteButton);
        inviteButton.x(user.isFriend ? (befriendButton.x() + inviteX_) / 2 : inviteX_);  // in the middle if it is alone
    }
};

// A page with players whom the player can invite to his team: those near him, or his friends. The window of the team
// shows it in two tabs. The window of the friends shows it too, without the settings of the team.
class TeamNearUser : public zudui_fujinwanjiaUI {
public:
    TeamNearUser() {
        click(refreshButton, &TeamNearUser::showList);
        click(createButton, [] { SendEvent(Events::s_create_team); });
        addEvent(Events::friendupdate, &TeamNearUser::showList);
        redrawOn({Events::team_userInfoUpdate, Events::team_stateupdate}, &TeamNearUser::MyteamKinChange);
    }
    // `place` says where the page is: the number of the tab in the window of the team, or "friend" for the window of
    // the friends.
    void dataSource(const Value& place) override {
        constexpr int friendsTab = 3;
        showsFriends_ = place == friendsTab;
        isForTeam_ = place != "friend";
        if (showsFriends_) SendEvent(Events::s_friendsAll);  // to know which of them are online
        showIf(isForTeam_, acceptCheck, askCheck, refuseCheck, captionsBox);
        showIf(!showsFriends_, refreshButton);
        MyteamKinChange();
    }

private:
    void MyteamKinChange() {
        showIf(!myself().teamKind, createButton);
        requests_.show();
        showList();
    }
    void showList() {
        constexpr int noPlayers = 4;
        std::vector<NearUser> users = showsFriends_ ? allFriends() : nearPlayers();
        if (isForTeam_)
            drop(users, [](const NearUser& user) { return session<TeamDataManager>().contains(user.player.id); });
        emptyClip.index(noPlayers);
        showIf(users.empty(), emptyClip);
        playerList.array<NearUserItem>(std::move(users));
    }
    static const std::vector<FriendVO>& friends() {
        return session<FriendDataControl>().getAllData()[FriendVO::Friend];
    }
    static std::vector<NearUser> allFriends() {
        std::vector<NearUser> users;
        for (const FriendVO& player : friends()) users.push_back({player, true});
        return users;
    }
    static std::vector<NearUser> nearPlayers() {
        std::vector<NearUser> users;
        session<ThingSprite>().eachThing([&](Thing& thing) {
            auto* user = dynamic_cast<User*>(&thing);
            if (user && !user->usData().self) users.push_back(rowFor(user->usData()));
        });
        return users;
    }
    // In some scenes the names of players and guilds are secret.
    static NearUser rowFor(const UsData& data) {
        FriendVO player;
        player.id = data.id;
        player.name = MapUtil::masked(data.nickname);
        player.familyName = MapUtil::here() == MAP_BRAWL ? "" : data.familyName;
        player.lvl = data.lvl;
        player.faction = data.faction;
        player.line = 1;
        bool isFriend = findIn(friends(), player.id, &FriendVO::id) != nullptr;
        return {player, isFriend};
    }

    bool showsFriends_ = false, isForTeam_ = true;
    TeamRequests requests_{acceptCheck, askCheck, refuseCheck};
};
const Registered<TeamNearUser> teamNearUser;
// Scripts pass the record of a player in the scene, or that of a friend. Only the first one has the field `nickname`.
const OfferRow<NearUserItem> userRow([](const Value& record) {
    bool isInScene = !record["nickname"].isNull();
    FriendVO player;
    player.id = static_cast<int64_t>(record.d("id"));
    player.name = record.s(isInScene ? "nickname" : "name");
    player.familyName = record.s("familyName");
    player.lvl = record.i("lvl");
    player.faction = record.i("faction");
    player.line = isInScene ? 1 : record.i("line");
    return NearUser{player, !isInScene};
});

}  // namespace
