#include "features/draws/fund/events.h"
#include "fuli_anniuUI.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Recharges.h"
#include "kaifu_yuekaUI.h"
#include "screens/panels/events.h"
#include "screens/panels/RewardPage.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "script/Offer.h"

namespace {

using All = XinHuoDongGanS;

// A tier of the growth fund (成长基金), see Recharges.
struct Tier {
    std::vector<ShownRow> days;  // the first row is the purchase, the others are the rewards of the following days

    std::string name() const { return days[0].part(0); }
    std::string picture() const { return days[0].part(1); }
    int32_t price() const { return days[0].data.i("get_condition1_num"); }
    bool isInvested() const { return days[0].isDone(); }
    // Whether the player can take a reward.
    bool isDue() const {
        return isInvested() && any(days, [](const ShownRow& day) { return day.isDue(); });
    }
};

// The tiers that the fund has now, with the player's state in each row. Empty while the activity isn't running.
std::vector<Tier> findTiers() {
    std::vector<Tier> found;
    const XinHuoDong* state = session<All>().getAwartdBySounInd(All::tzYueKaId);
    for (int32_t tierNumber : Recharges::tzYueKa) {
        All::Rows days = Recharges::getTzDates(tierNumber);
        if (!state || days.empty()) continue;
        Tier tier;
        for (const auto& [row, index] : days)
            tier.days.push_back({row, RowNumber{index}, state->stateOf(index), 0, All::tzYueKaId, All::GrowthFund});
        found.push_back(std::move(tier));
    }
    return found;
}

struct TZlistItem : fuli_anniuUI {
    void dataSource(const Tier& tier) {
        lab_name.text(tier.name());
        showTishi(*this, tier.isDue(), width() - 24, 0);
    }
    void dataSource(const Value& record) override {  // called when a script's list has this record
        fuli_anniuUI::dataSource(record);
        lab_name.text(record.s("name"));
    }
};

// The window of the growth fund. The player invests ingots in a tier once, and gets rewards on many days.
class XinYueKaView : public kaifu_yuekaUI {
public:
    XinYueKaView() {
        tierList.selectHandler(then([this](int index) {
            if (index >= 0) showTier(index);
        }));
        click(investButton, &XinYueKaView::invest);
        redrawOn(Events::return_xinhuodonglist, &XinYueKaView::redraw);
        redrawOn(Events::up_yuekadatas, &XinYueKaView::redraw);
    }
    void opened() override { redraw(); }

private:
    void redraw() {
        tierList.array<TZlistItem>(findTiers());
        tierList.keep();
    }
    void showTier(int index) {
        const Tier* tier = tierList.getItem<Tier>(index);
        if (!tier) return;
        bool isInvested = tier->isInvested();
        showIf(tier->picture() == "bx_yuanbao", ingotFundImage);
        showIf(tier->picture() == "bx_dan", pillFundImage);
        showIf(!isInvested, investButton);
        showIf(isInvested, investedImage);
        investButton.disabled(!Recharges::timeToInvest());
        priceLabel.text(std::to_string(tier->price()));
        showRewards(rewardList, linesOf(*tier));
    }
    // The rewards of the tier. Those that the player has taken stand last.
    static std::vector<RewardLine> linesOf(const Tier& tier) {
        bool isInvested = tier.isInvested();
        std::vector<RewardLine> lines;
        for (ShownRow day : tier.days) {
            if (!isInvested) day.state = XinHuoDong::NotYet;
            bool isAtOnce = day.index == tier.days[0].index;
            std::string title = isAtOnce ? "投资立即返还" : "第" + day.data["get_condition1"].s() + "天";
            lines.push_back({day, title, isInvested ? "未到时间" : "投资后可领"});
        }
        sortBy(lines, [](const RewardLine& line) { return line.row.isDone(); });
        return lines;
    }
    void invest() {
        const Tier* tier = tierList.selectedItem<Tier>();
        auto investing = [](const ShownRow& purchase, int32_t price) {
            return purchase.asking(language(Texts::askToInvest), {MoneyUtil::Yuanbao, price});
        };
        if (tier) MessageAlert({investing, tier->days[0], tier->price()}, {.cancel = true});
    }
};

const Registered<XinYueKaView> czjijin("czjijin");
// Scripts call these functions when the fund has changed.
const OfferMember fundChanged[] = {{"setDate", &XinYueKaView::opened},
                                   {"returnAward", &XinYueKaView::opened},
                                   {"returnAwardList", &XinYueKaView::opened}};

}  // namespace
