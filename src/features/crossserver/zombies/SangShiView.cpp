/*
 * Shows the page where the player joins or leaves the queue for the zombies' siege, and a ranking
 * that opens from it. Both pages get their data through KuaFuDataControl: they ask it when they
 * are given data, and events then bring the ranking rows or trigger a redraw. The rules and
 * rewards come from siegeTerms().
 */
#include "config/ServerConfig.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/battles/opening.h"
#include "features/crossserver/season/events.h"
#include "features/crossserver/zombies/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/serverOfRole.h"
#include "gamedata/UserData.h"
#include "kuafurongyao_sangshiUI.h"
#include "sangshi_pipei_listUI.h"
#include "sangshi_pipeiUI.h"
#include "screens/panels/RankedPlace.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/Sheet.h"
#include "velm/OfferRow.h"

namespace {

// A player in the ranking of the zombies' siege, with the reward for his place.
struct SangshiItem : sangshi_pipei_listUI {
    void dataSource(const Numbered<BattleRanked>& ranked) {
        int64_t server = serverOfRole(ranked.row.id);
        placeLabel.text(std::to_string(ranked.index));
        nameLabel.text(ranked.row.name);
        serverLabel.text(std::to_string(server));
        pointsLabel.text(std::to_string(ranked.row.jifen));
        const Value& awards = siegeTerms()["last_award"];
        int awardRow = MoreUtil::rankOf(awards["rank"], ranked.index);
        rewardSlot.visible(awardRow >= 0);
        rewardSlot.show(awards["award_item"][awardRow][0].i(), awards["award_num"][awardRow][0].d());
    }
};
// The ranking of the best players in the zombies' siege.
class SangShiPaihang : public sangshi_pipeiUI {
public:
    SangShiPaihang() {
        ownServerLabel.text(std::to_string(ServerConfig::isp));
        click(backButton, [this] { removeSelf(); });
        // Runs when the ranking arrives, which dataSource below asks for. The player's own place
        // comes separately from the rows, so it doesn't depend on his being among them.
        addEvent(Events::returnsangshilist, [this](const OwnPlace& own, const std::vector<BattleRanked>& rows) {
            rankingList.array<SangshiItem>(numbered(rows));
            ownNameLabel.text(myself().nickname);
            ownPlaceLabel.text(placeText(own.index));
            ownPointsLabel.text(std::to_string(own.jifen));
        });
    }
    void dataSource(const Value&) override { session<KuaFuDataControl>().s_SangshiList(); }
};

// The page on which the player signs up for the zombies' siege.
class SangShiView : public kuafurongyao_sangshiUI {
public:
    SangShiView() {
        setAwaditem(award_, siegeTerms()["show_item"], {});
        // One button serves both directions: it sends 0 to leave the queue if a state is set,
        // otherwise 1 to join. Its label in refresh() tests the same state, so the two must change
        // together.
        click(searchButton, [this] { SendEvent(Events::MobileKuaFuMate, Map_SangShi, battle().state ? 0 : 1); });
        click(rankingButton, [this] {
            // The ranking is requested only if turn() hands back a page; a null result asks for
            // nothing.
            if (SangShiPaihang* ranking = ranking_.turn()) ranking->dataSource(Value());
        });
        redrawOn(Events::MobileKuaFuMateState, &SangShiView::refresh);
        // A negative number of seconds stands for not waiting and hides the label, while 0 already
        // shows it.
        follow(*this, [] { return battle().waited(); }).tell([this](int32_t seconds) {
            showIf(seconds >= 0, waitingTimeLabel);
            if (seconds >= 0) waitingTimeLabel.fillIn(DateUtil::getPeriodTimes(seconds));
        });
    }
    void dataSource(const Value&) override {
        session<KuaFuDataControl>().s_State(Map_SangShi);
        // Draws at once from the state known so far; MobileKuaFuMateState redraws the page when
        // that state changes.
        refresh();
    }

private:
    static const KuaFuDataControl::Battle& battle() { return session<KuaFuDataControl>().battle(Map_SangShi); }
    void refresh() {
        searchButton.label(battle().state ? "取消匹配" : "开始匹配");
        // Stops at 0 when the player has fought more often than rewards are given: with award_num
        // 3 and awardnum 5 it shows 0, not -2.
        rewardsLeftLabel.fillIn(std::max(siegeTerms().i("award_num") - battle().awardnum, 0));
        openingLabel.text(openingOf(siegeTerms()));
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 3, 1);
    Sheet<SangShiPaihang>& ranking_ = add<Sheet<SangShiPaihang>>();
};

const Registered<SangShiView> sangShiView;
const OfferRow<SangshiItem, Numbered<BattleRanked>> defenderRow;

}  // namespace
