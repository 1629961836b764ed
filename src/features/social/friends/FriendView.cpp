#include "base/text.h"
#include "features/social/friends/events.h"
#include "features/social/friends/FriendDataControl.h"
#include "gamedata/MoreUtil.h"
#include "haoyou_listUI.h"
#include "haoyou_shenqing_itemUI.h"
#include "haoyou_shenqingUI.h"
#include "haoyouUI.h"
#include "screens/panels/rules.h"
#include "screens/widgets/MobileOtherView.h"
#include "screens/widgets/TabPane.h"
#include "script/Screen.h"
#include "velm/OfferRow.h"

namespace {

const Screen<UIBase3D> players("TeamNearUser");

enum Tab { Friends, Enemies, Blacklist, Requests, Nearby };
enum Decision : int32_t { Accept, Refuse };
constexpr int64_t allRequests = 0;     // in place of a player's id
constexpr double captionsHeight = 34;  // the page with nearby players has captions of its own, which aren't needed here

const std::string& guildOf(const FriendVO& player) {
    static const std::string none = "无";
    return player.familyName.empty() ? none : player.familyName;
}

// A row in the list of friends, enemies or blocked players.
struct FriendList : haoyou_listUI {
    void dataSource(const FriendVO& player) {
        constexpr int32_t onlineStates = 10010;
        nameLabel.text(player.name);
        classLabel.text(MoreUtil::jobName(player.faction));
        levelLabel.text(std::to_string(player.lvl));
        guildLabel.text(guildOf(player));
        stateLabel.text(languageList(onlineStates, player.line ? 1 : 0));
        stateLabel.color(player.line ? 0x55E714 : 0x808080);
    }
};

// A row in the list of requests: another player wants to be a friend.
struct FriendsItem : haoyou_shenqing_itemUI {
    int64_t id = 0;
    FriendsItem() {
        click(acceptButton, [this] { answer(Accept); });
        click(refuseButton, [this] { answer(Refuse); });
    }
    void dataSource(const FriendVO& player) {
        id = player.id;
        nameLabel.text(player.name);
        levelLabel.text(std::to_string(player.lvl));
        classLabel.text(MoreUtil::jobName(player.faction));
        guildLabel.text(guildOf(player));
        acceptButton.disabled(false);
        refuseButton.disabled(false);
    }
    void answer(Decision answer) {
        SendEvent(Events::s_friendaddinfo, int32_t{answer}, id);
        acceptButton.disabled(true);
        refuseButton.disabled(true);
    }
};

// The page with the requests of other players (好友申请).
struct FriendSView : haoyou_shenqingUI {
    BaseControl server;
    FriendSView() {
        addEvent(Events::friendsenddaata, &FriendSView::showRequests);
        // If an answer couldn't be carried out, the list shows the request again.
        server.failed(Events::s_friendaddinfo, [] { SendEvent(Events::s_friendsend); });
        click(acceptAllButton, [this] { answerAll(Accept); });
        click(refuseAllButton, [this] { answerAll(Refuse); });
    }
    void showRequests(const std::vector<FriendVO>& players) {
        requestList.array<FriendsItem>(players);
        requestList.selectedIndex(-1);
        emptyClip.index(Requests);
        showIf(players.empty(), emptyClip);
    }
    void answerAll(Decision answer) {
        if (requestList.length()) SendEvent(Events::s_friendaddinfo, int32_t{answer}, allRequests);
    }
};

// The window with the player's friends (好友), enemies and blocked players. He also answers requests there, and finds
// players who are near him.
class FriendView : public haoyouUI {
public:
    FriendView() {
        tabs_.addBtnArr({&friendsTab, &enemiesTab, &blacklistTab, &requestsTab, &nearbyTab});
        addEvent(Events::friendupdate, [this] { showTab(tabs_.index()); });
        playerList.selectHandler(then(&FriendView::openMenu));
        playerList.clickRest = true;
        listen(nameInput, UIEvent::focusIn, [this] {
            hasTyped_ = true;
            nameInput.text("");
        });
        click(addButton, &FriendView::askByName);
        tabs_.setindex(Friends);
    }
    void startOver() override { playerList.selectedIndex(-1); }
    void opened() override {
        SendEvent(Events::s_friendsAll);
        tabs_.setindex(index);
    }

private:
    void showTab(int tab) {
        bool isList = tab >= Friends && tab <= Blacklist;
        showIf(isList, listBox, stateCaption);
        showIf(!isList, actionCaption);
        showIf(tab == Requests, requests_);
        emptyClip.visible(false);
        if (isList) showList(tab);
        if (tab == Requests) SendEvent(Events::s_friendsend);
        if (tab == Nearby) showNearby();
        else if (nearby_) nearby_->visible(false);
    }
    void showList(int tab) {
        const std::vector<FriendVO>& players = known_.getAllData()[static_cast<size_t>(tab)];
        playerList.array<FriendList>(players);
        emptyClip.index(tab);
        showIf(players.empty(), emptyClip);
    }
    void showNearby() {
        if (!nearby_) {
            nearby_ = players.fresh();
            if (!nearby_) return;
            nearby_->setPosition(requests_.x(), requests_.y() - captionsHeight);
            addChild(nearby_);
        }
        nearby_->visible(true);
        nearby_->dataSource(Value("friend"));
    }
    // Opens the menu for a player. Each of the three lists has its own actions.
    void openMenu(int index) {
        using Do = UserGNControl;
        static const std::vector<int> actions[] = {{Do::LOOK, Do::Team, Do::TALK, Do::DelFriend, Do::AddBlack},
                                                   {Do::LOOK, Do::Team, Do::DelConFriend, Do::ADDfriend},
                                                   {Do::LOOK, Do::Team, Do::Delblack, Do::ADDfriend}};
        if (auto* player = playerList.getItem<FriendVO>(index))
            session<MobileOtherView>().showOther(*player, actions[std::clamp(player->priority, 0, 2)]);
    }
    void askByName() {
        constexpr int32_t enterName = 130351;
        std::string name(trim(nameInput.text()));
        if (!hasTyped_ || name.empty()) return AlertCode(enterName);
        SendEvent(Events::s_addfriend_name, name);
    }

    FriendDataControl& known_ = session<FriendDataControl>();
    FriendSView& requests_ = addOver<FriendSView>(requestsBox);
    std::shared_ptr<UIBase3D> nearby_;  // null until the player opens its tab
    TabPane& tabs_ = add<TabPane>(then(&FriendView::showTab));
    bool hasTyped_ = false;  // the input no longer shows its hint
};

const Registered<FriendView> haoyou("haoyou");
const OfferRow<FriendList, FriendVO> playerRow;
const OfferRow<FriendsItem, FriendVO> requestRow;
const RedDot requests("haoyou", Requests, [] { return !session<FriendDataControl>().yaoQingList.empty(); });

}  // namespace
