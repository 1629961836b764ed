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

struct SaiJiPListItem : saiji_paihang2_listUI {
    void dataSource(const Numbered<BattleRanked>& ranked) {
        bool isMedal = ranked.index <= 3;
        showIf(isMedal, clip_pm);
        showIf(!isMedal, lab_pm);
        if (isMedal) clip_pm.index(ranked.index - 1);
        lab_pm.fillIn(ranked.index);
        lab_name.text(ranked.row.name);
        lab_zy.text(MoreUtil::jobName(ranked.row.job));
        lab_num.text(SaiJiControl::now().isShowPaiMing() ? std::to_string(ranked.row.jifen) : "");
    }
};
// Who has how many points in a division.
class SaiJiPList : public saiji_paihang2UI {
public:
    SaiJiPList() {
        tabs_.addBtnArr({&btn_jifen, &btn_hao, &btn_chou});
        click(btn_pm, [this] { removeSelf(); });
        addEvent(Events::r_saijipaihang, &SaiJiPList::came);
    }
    void dataSource(const Value&) override { tabs_.setindex(0, true); }

private:
    void choose(int division) {
        showIf(false, list_cz, lab_paiming);  // they are those of the one before
        season().s_paihang(division);
    }
    void came(const OwnPlace& own, const std::vector<BattleRanked>& rows, std::optional<int32_t> division) {
        if (division.value_or(tabs_.index()) != tabs_.index()) return;
        showIf(true, list_cz, lab_paiming);
        showIf(SaiJiControl::now().isShowPaiMing(), jifen);
        list_cz.array<SaiJiPListItem>(numbered(rows));
        lab_paiming.text(placeText(own.index));
    }

    TabPane& tabs_ = add<TabPane>(then(&SaiJiPList::choose), false);
};

// The champions, as they stand there.
class SaiJiPaiHang : public saiji_paihang1UI {
public:
    SaiJiPaiHang() {
        click(btn_pm, &SaiJiPaiHang::turnList);
        addEvent(Events::r_saijidiyilist, &SaiJiPaiHang::showChampions);
    }
    // A new season has none yet.
    void dataSource(const Value&) override {
        SaiJiControl::now().isOver() ? season().s_diyipaihang() : showChampions({});
    }
    void startOver() override { showChampions({}); }

private:
    void showChampions(const std::vector<PlayerCard>& champions) {
        for (size_t i = 0; i < renwu.size(); ++i) {
            const PlayerCard* card = i < champions.size() && champions[i].id ? &champions[i] : nullptr;
            showIf(!card, *sj_heiying[i]);
            lab_name[i]->text(card ? card->chengzhuname : language(Texts::vacant));
            UsData player = card ? playerOf(card->chengzhusex, card->chengzhufun, card->worn) : UsData();
            renwu[i]->setData(card ? &player : nullptr);
        }
    }
    void turnList() {
        constexpr int32_t tooEarly = 180194;
        if (!list_.isOpen() && !SaiJiControl::now().hasPaiHang()) alertLanguage(tooEarly);
        else if (SaiJiPList* list = list_.turn(10)) list->dataSource(Value());
    }

    Sheet<SaiJiPList>& list_ = add<Sheet<SaiJiPList>>();
};

const Registered<SaiJiPaiHang> saiJiPaiHang;
const OfferRow<SaiJiPListItem, Numbered<BattleRanked>> placeRow;

}  // namespace
