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

struct Tier {
    std::vector<ShownRow> days;  // the first one is bought, and the others come by themselves

    std::string name() const { return days[0].part(0); }
    std::string picture() const { return days[0].part(1); }
    int32_t price() const { return days[0].data.i("get_condition1_num"); }
    bool isInvested() const { return days[0].isDone(); }
    bool isDue() const {
        return isInvested() && any(days, [](const ShownRow& day) { return day.isDue(); });
    }
};

std::vector<Tier> tiers() {
    std::vector<Tier> all;
    const XinHuoDong* state = session<All>().getAwartdBySounInd(All::tzYueKaId);
    for (int32_t number : Recharges::tzYueKa) {
        All::Rows days = Recharges::getTzDates(number);
        if (!state || days.empty()) continue;
        Tier tier;
        for (const auto& [row, index] : days)
            tier.days.push_back({row, RowNumber{index}, state->stateOf(index), 0, All::tzYueKaId, All::GrowthFund});
        all.push_back(std::move(tier));
    }
    return all;
}

struct TZlistItem : fuli_anniuUI {
    void dataSource(const Tier& tier) {
        lab_name.text(tier.name());
        showTishi(*this, tier.isDue(), width() - 24, 0);
    }
    void dataSource(const Value& told) override {  // a script's list
        fuli_anniuUI::dataSource(told);
        lab_name.text(told.s("name"));
    }
};

// Ingots that one puts in once, and that pay day by day.
class XinYueKaView : public kaifu_yuekaUI {
public:
    XinYueKaView() {
        btnbox.selectHandler(then([this](int index) {
            if (index >= 0) showTier(index);
        }));
        click(but_jl, &XinYueKaView::invest);
        redrawOn(Events::return_xinhuodonglist, &XinYueKaView::redraw);
        redrawOn(Events::up_yuekadatas, &XinYueKaView::redraw);
    }
    void opened() override { redraw(); }

private:
    void redraw() {
        btnbox.array<TZlistItem>(tiers());
        btnbox.keep();
    }
    void showTier(int index) {
        const Tier* tier = btnbox.getItem<Tier>(index);
        if (!tier) return;
        bool isInvested = tier->isInvested();
        showIf(tier->picture() == "bx_yuanbao", bx_yuanbao);
        showIf(tier->picture() == "bx_dan", bx_dan);
        showIf(!isInvested, but_jl);
        showIf(isInvested, yilingqu);
        but_jl.disabled(!Recharges::timeToInvest());
        yb_lab.text(std::to_string(tier->price()));
        std::vector<RewardLine> lines;
        for (ShownRow day : tier->days) {
            if (!isInvested) day.state = XinHuoDong::NotYet;
            std::string number = day.data["get_condition1"].s();
            lines.push_back({day, day.index == tier->days[0].index ? "投资立即返还" : "第" + number + "天",
                             isInvested ? "未到时间" : "投资后可领"});
        }
        sortBy(lines, [](const RewardLine& line) { return line.row.isDone(); });
        showRewards(list_item, std::move(lines));
    }
    void invest() {
        const Tier* tier = btnbox.selectedItem<Tier>();
        auto investing = [](const ShownRow& first, int32_t price) {
            return first.asking(language(Texts::askToInvest), {MoneyUtil::Yuanbao, price});
        };
        if (tier) MessageAlert({investing, tier->days[0], tier->price()}, {.cancel = true});
    }
};

const Registered<XinYueKaView> czjijin("czjijin");
const OfferMember fundNews[] = {{"setDate", &XinYueKaView::opened},
                                {"returnAward", &XinYueKaView::opened},
                                {"returnAwardList", &XinYueKaView::opened}};

}  // namespace
