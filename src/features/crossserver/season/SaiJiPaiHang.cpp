#include "features/crossserver/season/events.h"
#include "features/crossserver/season/SaiJiControl.h"
#include "gamedata/MoreUtil.h"
#include "saiji_paihang1UI.h"
#include "saiji_paihang2_listUI.h"
#include "saiji_paihang2UI.h"
#include "screens/panels/RankedPlace.h"
#include "screens/texts.h"
#include "screens/widgets/Sheet.h"
#include "screens/widgets/TabPane.h"
#include "velm/OfferRow.h"

namespace {

// A player in the ranking of the season. The first three have a medal instead of a number.
struct SaiJiPListItem : saiji_paihang2_listUI {
    void dataSource(const Numbered<BattleRanked>& ranked) {
        constexpr int medals = 3;
        bool isMedal = ranked.index <= medals;
        showIf(isMedal, medalClip);
        showIf(!isMedal, placeLabel);
        if (isMedal) medalClip.index(ranked.index - 1);
        placeLabel.fillIn(ranked.index);
        nameLabel.text(ranked.row.name);
        classLabel.text(MoreUtil::jobName(ranked.row.job));
        pointsLabel.text(SaiJiControl::now().isShowPaiMing() ? std::to_string(ranked.row.jifen) : "");
    }
};
// The ranking of a division by points.
class SaiJiPList : public saiji_paihang2UI {
public:
    SaiJiPList() {
        tabs_.addBtnArr({&firstDivisionTab, &secondDivisionTab, &thirdDivisionTab});
        click(backButton, [this] { removeSelf(); });
        addEvent(Events::r_saijipaihang, &SaiJiPList::came);
    }
    void dataSource(const Value&) override { tabs_.setindex(0, true); }

private:
    void choose(int division) {
        showIf(false, rankingList, ownPlaceLabel);  // they still show the division before
        season().s_paihang(division);
    }
    void came(const OwnPlace& own, const std::vector<BattleRanked>& rows, std::optional<int32_t> division) {
        bool isOfTab = !division || *division == tabs_.index();
        if (!isOfTab) return;
        showIf(true, rankingList, ownPlaceLabel);
        showIf(SaiJiControl::now().isShowPaiMing(), pointsCaption);
        rankingList.array<SaiJiPListItem>(numbered(rows));
        ownPlaceLabel.text(placeText(own.index));
    }

    TabPane& tabs_ = add<TabPane>(then(&SaiJiPList::choose), false);
};

// The page with the champions of the season, one for each division. A button opens the ranking.
class SaiJiPaiHang : public saiji_paihang1UI {
public:
    SaiJiPaiHang() {
        click(rankingButton, &SaiJiPaiHang::turnList);
        addEvent(Events::r_saijidiyilist, &SaiJiPaiHang::showChampions);
    }
    // Until the season is over there are no champions.
    void dataSource(const Value&) override {
        if (SaiJiControl::now().isOver()) season().s_diyipaihang();
        else showChampions({});
    }
    void startOver() override { showChampions({}); }

private:
    // Shows the figure and the name of each division's champion. A division without a champion stays vacant.
    void showChampions(const std::vector<PlayerCard>& champions) {
        for (size_t i = 0; i < championFigure.size(); ++i) {
            bool isKnown = i < champions.size() && champions[i].id;
            showIf(!isKnown, *vacantImage[i]);
            if (isKnown) {
                const PlayerCard& champion = champions[i];
                UsData player = playerOf(champion.chengzhusex, champion.chengzhufun, champion.worn);
                championLabel[i]->text(champion.chengzhuname);
                championFigure[i]->setData(&player);
            } else {
                championLabel[i]->text(language(Texts::vacant));
                championFigure[i]->setData(nullptr);
            }
        }
    }
    // Opens or closes the ranking. Before the first match there is none.
    void turnList() {
        constexpr int32_t noRankingText = 180194;
        constexpr double distanceFromTop = 10;
        bool isTooEarly = !list_.isOpen() && !SaiJiControl::now().hasPaiHang();
        if (isTooEarly) return alertLanguage(noRankingText);
        if (SaiJiPList* openedList = list_.turn(distanceFromTop)) openedList->dataSource(Value());
    }

    Sheet<SaiJiPList>& list_ = add<Sheet<SaiJiPList>>();
};

const Registered<SaiJiPaiHang> saiJiPaiHang;
const OfferRow<SaiJiPListItem, Numbered<BattleRanked>> placeRow;

}  // namespace
