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

std::string guildOf(const std::string& name) { return name.empty() ? language(101160) : name; }

std::string levelOf(const Ranked& row) {
    std::string rebirths = row.value2 > 0 && row.value2 < 31 ? std::to_string(row.value2) + "转" : "";
    return rebirths + std::to_string(row.value) + "级";
}

// In some countries the combat power of others is no secret.
bool isShowZhanli() { return table("fight_sundry")[24] == 9999; }

struct PaihangItem {
    Ranked row{};
    int type = Level;
    int64_t key() const { return row.id; }
};

struct PaihangItemView : paihangbang_itemUI {
    void dataSource(const PaihangItem& item) {
        const Ranked& row = item.row;
        bool isThere = row.index > 0;  // pages that were not asked for yet are empty
        paiming.text(isThere ? std::to_string(row.index) : "");
        namelab.text(row.name);
        zhiye.text(isThere ? MoreUtil::jobName(row.faction) : "");
        shuju.text(!isThere                                ? ""
                   : item.type == Level                    ? levelOf(row)
                   : item.type == Power && !isShowZhanli() ? guildOf(row.familyName)
                                                           : std::to_string(row.value));
    }
};

class paiHangBangView : public paihangbangUI {
public:
    paiHangBangView() {
        user_view.init(false, "paihangbang", true);
        tabs_.addBtnArr({&btn_dengji, &btn_zhanli, &btn_chibang, &btn_shengwang, &btn_zuoqi});
        text_level.labels("全部," + MoreUtil::jobName(1) + "," + MoreUtil::jobName(2) + "," + MoreUtil::jobName(3));
        text_level.selectedIndex(0);
        text_level.selectHandler(then(&paiHangBangView::chooseClass));
        list.selectHandler(then(&paiHangBangView::select));
        list.clickRest = true;
        addEvent(Events::setpaihang, &paiHangBangView::listCame);
        addEvent(Events::Setmytop, [this](const OwnRank& own, int32_t type) {
            if (type == MaxType_) returnmy(own);
        });
        addEvent(Events::paihangUserdata, &paiHangBangView::look);
        server_.refused(lookAtPlayer, *this, [this](int32_t) { showSide(false); });  // else the one before stands there
    }
    void opened() override { tabs_.setindex(0, true); }
    void returnmy(const OwnRank& own) { lab_paiming.text(placeText(own.index)); }
    void S_list() {
        if (tabs_.index() < 0) return;  // a script may ask before it is opened
        nameType.text(MaxType_ == Power && !isShowZhanli() ? "行会" : tabs_.getBut(tabs_.index())->label());
        lab_paiming.text("");
        listArr_.begin({MaxType_, factionType_});
        SendEvent(Events::s_myindex, MaxType_, factionType_);
    }

private:
    void chooseTab(int tab) {
        MaxType_ = types_[tab];
        if (!isShownAnew) showSide();  // else whom he couldn't see would look like the one before
        S_list();
    }
    void chooseClass(int faction) {
        if (factionType_ != faction) {
            factionType_ = faction;
            S_list();
        }
    }
    void listCame(const std::vector<Ranked>& all, int32_t total, const RankingRequest& asked) {
        std::vector<PaihangItem> rows;
        for (const Ranked& row : all) rows.push_back({row, asked.type});
        if (!listArr_.came(asked, rows, total)) return;
        if (!list.length()) showSide(false);
        if (list.length() && list.selectedIndex() < 0) list.choose(0);
    }
    // Beside a ranking without anybody stands nobody.
    void showSide(bool isSeen = true) {
        bool hasAny = isSeen && list.length() > 0;
        showIf(hasAny && MaxType_ != Wings && MaxType_ != Mounts, user_view);
        showIf(hasAny && MaxType_ == Wings, view_cb);
        showIf(hasAny && MaxType_ == Mounts, view_zq);
        showIf(hasAny && MaxType_ != Mounts, hhname);
    }
    void select(int index) {
        auto* item = list.getItem<PaihangItem>(index);
        if (!item || !item->row.id) return;
        FriendVO other;
        other.id = item->row.id;
        other.name = item->row.name;
        UserGNControl::clickother(UserGNControl::LOOK, other, name);
    }
    void look(const std::shared_ptr<UsData>& seen) {
        auto* chosen = list.selectedItem<PaihangItem>();
        if (!chosen || chosen->row.id != seen->id) return;
        showSide();
        hhname.text(guildOf(seen->familyName));
        auto current = std::ranges::find(seen->otherJop, seen->faction);
        user_view.setusdata(seen);
        view_cb.dataSource({});
        view_zq.dataSource({});
        user_view.funIndexChange(current == seen->otherJop.end() ? 0
                                                                 : static_cast<int>(current - seen->otherJop.begin()));
    }

    static constexpr int types_[] = {Level, Power, Wings, Prestige, Mounts};
    PagedList<PaihangItemView, PaihangItem, RankingRequest> listArr_{
        list, then([](const RankingRequest& query) { SendEvent(Events::s_paihanglist, query); })};
    int MaxType_ = Level, factionType_ = 0;
    TabPane& tabs_ = add<TabPane>(then(&paiHangBangView::chooseTab), false);
    BaseControl server_;
};

const Registered<paiHangBangView> paihangbang("paihangbang");
const Offer<&paiHangBangView::returnmy, &paiHangBangView::S_list> ranking;
const OfferRow<PaihangItemView, PaihangItem> rankedRow([](const Value& told) {
    return PaihangItem{fromScript<Ranked>(fromValue(told)), told.i("type")};
});

}  // namespace
