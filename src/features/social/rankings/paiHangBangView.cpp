#include "features/social/looking/messages.h"
#include "features/social/rankings/events.h"
#include "features/social/rankings/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/ThingData.h"
#include "net/BaseControl.h"
#include "paihangbang_itemUI.h"
#include "paihangbangUI.h"
#include "screens/panels/RankedPlace.h"
#include "screens/widgets/PagedList.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UserGNControl.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"

namespace {

enum Type { Level = 1, Power = 2, Wings = 4, Prestige = 7, Mounts = 11 };  // of rankings

std::string guildOf(const std::string& name) {
    constexpr int32_t noGuild = 101160;
    return name.empty() ? language(noGuild) : name;
}

// The level with the rebirths in front: "3转60级".
std::string levelOf(const Ranked& player) {
    bool hasRebirths = player.value2 > 0 && player.value2 < 31;
    return (hasRebirths ? std::to_string(player.value2) + "转" : "") + std::to_string(player.value) + "级";
}

// Whether the ranking by combat power shows the power. Otherwise it shows the guilds in its place. The versions for
// some countries show it.
bool isShowZhanli() {
    constexpr int powerRow = 24, isPublic = 9999;
    return table("fight_sundry")[powerRow] == isPublic;
}

struct PaihangItem {
    Ranked row{};
    int type = Level;  // of the ranking
    int64_t key() const { return row.id; }
};

// A row in a ranking.
struct PaihangItemView : paihangbang_itemUI {
    void dataSource(const PaihangItem& item) {
        const Ranked& player = item.row;
        bool hasArrived = player.index > 0;  // else the server hasn't sent this page yet
        placeLabel.text(hasArrived ? std::to_string(player.index) : "");
        nameLabel.text(player.name);
        classLabel.text(hasArrived ? MoreUtil::jobName(player.faction) : "");
        valueLabel.text(hasArrived ? valueOf(item) : "");
    }

private:
    static std::string valueOf(const PaihangItem& item) {
        if (item.type == Level) return levelOf(item.row);
        if (item.type == Power && !isShowZhanli()) return guildOf(item.row.familyName);
        return std::to_string(item.row.value);
    }
};

// The window with the rankings (排行榜). Beside the list it shows the equipment, the wings or the mount of the selected
// player.
class paiHangBangView : public paihangbangUI {
public:
    paiHangBangView() {
        equipmentView.init(false, "paihangbang", true);
        tabs_.addBtnArr({&levelTab, &powerTab, &wingsTab, &prestigeTab, &mountsTab});
        classMenu.labels("全部," + MoreUtil::jobName(1) + "," + MoreUtil::jobName(2) + "," + MoreUtil::jobName(3));
        classMenu.selectedIndex(0);
        classMenu.selectHandler(then(&paiHangBangView::chooseClass));
        rankingList.selectHandler(then(&paiHangBangView::requestPlayer));
        rankingList.clickRest = true;

        // The server has sent a page of a ranking, the player's own place in it, and the equipment of the selected
        // player.
        addEvent(Events::setpaihang, &paiHangBangView::showPage);
        addEvent(Events::Setmytop, [this](const OwnRank& own, int32_t type) {
            if (type == type_) returnmy(own);
        });
        addEvent(Events::paihangUserdata, &paiHangBangView::showPlayer);
        // If the server refuses to show the selected player, the previous one is hidden.
        server_.refused(lookAtPlayer, *this, [this](int32_t) { showSide(false); });
    }
    void opened() override { tabs_.setindex(0, true); }
    void returnmy(const OwnRank& own) { ownPlaceLabel.text(placeText(own.index)); }
    // Requests the ranking of the selected tab and class.
    void S_list() {
        if (tabs_.index() < 0) return;  // a script may call this before the window was opened
        bool showsGuilds = type_ == Power && !isShowZhanli();
        valueCaption.text(showsGuilds ? "行会" : tabs_.getBut(tabs_.index())->label());
        ownPlaceLabel.text("");
        players_.begin({type_, class_});
        SendEvent(Events::s_myindex, type_, class_);
    }

private:
    void chooseTab(int tab) {
        type_ = types_[tab];
        if (!isShownAnew) showSide(true);
        S_list();
    }
    void chooseClass(int faction) {
        if (class_ == faction) return;
        class_ = faction;
        S_list();
    }
    void showPage(const std::vector<Ranked>& players, int32_t total, const RankingRequest& request) {
        std::vector<PaihangItem> rows;
        for (const Ranked& player : players) rows.push_back({player, request.type});
        if (!players_.came(request, rows, total)) return;
        if (!rankingList.length()) showSide(false);
        if (rankingList.length() && rankingList.selectedIndex() < 0) rankingList.choose(0);
    }
    // Shows or hides what is beside the list. An empty ranking has nothing there.
    void showSide(bool on) {
        bool isShown = on && rankingList.length() > 0;
        showIf(isShown && type_ != Wings && type_ != Mounts, equipmentView);
        showIf(isShown && type_ == Wings, wingsView);
        showIf(isShown && type_ == Mounts, mountView);
        showIf(isShown && type_ != Mounts, guildLabel);
    }
    // Requests the equipment of the selected player. The answer raises the event "paihangUserdata".
    void requestPlayer(int index) {
        auto* item = rankingList.getItem<PaihangItem>(index);
        if (!item || !item->row.id) return;
        FriendVO player;
        player.id = item->row.id;
        player.name = item->row.name;
        UserGNControl::clickother(UserGNControl::LOOK, player, name);
    }
    void showPlayer(const std::shared_ptr<UsData>& player) {
        auto* selected = rankingList.selectedItem<PaihangItem>();
        if (!selected || selected->row.id != player->id) return;  // another one was selected in the meantime
        showSide(true);
        guildLabel.text(guildOf(player->familyName));
        equipmentView.setusdata(player);
        wingsView.dataSource({});
        mountView.dataSource({});
        auto currentClass = std::ranges::find(player->otherJop, player->faction);
        bool isKnown = currentClass != player->otherJop.end();
        equipmentView.funIndexChange(isKnown ? static_cast<int>(currentClass - player->otherJop.begin()) : 0);
    }

    static constexpr int types_[] = {Level, Power, Wings, Prestige, Mounts};  // by their tabs
    PagedList<PaihangItemView, PaihangItem, RankingRequest> players_{
        rankingList, then([](const RankingRequest& query) { SendEvent(Events::s_paihanglist, query); })};
    int type_ = Level, class_ = 0;
    TabPane& tabs_ = add<TabPane>(then(&paiHangBangView::chooseTab), false);
    BaseControl server_;
};

const Registered<paiHangBangView> paihangbang("paihangbang");
const Offer<&paiHangBangView::returnmy, &paiHangBangView::S_list> ranking;
const OfferRow<PaihangItemView, PaihangItem> rankedRow([](const Value& record) {
    return PaihangItem{fromScript<Ranked>(fromValue(record)), record.i("type")};
});

}  // namespace
