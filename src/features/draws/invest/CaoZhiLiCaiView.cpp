#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/panels/ActivityTime.h"
#include "screens/panels/events.h"
#include "screens/panels/RewardPage.h"
#include "screens/texts.h"
#include "tehui_touzilicai_listUI.h"
#include "tehui_touzilicaiUI.h"
#include "velm/ObjFilterUtil.h"

namespace {

constexpr int32_t investedText = 180317;

// A condition above 1000 is for the number of rebirths and not for the level: 1003 stands for three.
constexpr int32_t rebirths = 1000;
int32_t levelOf(const ShownRow& row) { return row.data.i("get_condition1") % rebirths; }
bool isForRebirth(const ShownRow& row) { return row.data.i("get_condition1") > rebirths; }

// A level, and the ingots that the player gets back when he reaches it.
struct Return : tehui_touzilicai_listUI {
    void dataSource(const ShownRow& row) {
        levelLabel.text(std::to_string(levelOf(row)) + "级");
        ingotsLabel.text(row.data["award_num"][0].s());
    }
};

// The page on which the player invests ingots once. He gets them back, and more, when he reaches certain levels.
class CaoZhiLiCaiView : public tehui_touzilicaiUI, public ActivityRowsPanel, public TellsRewards {
public:
    CaoZhiLiCaiView() {
        click(investButton, &CaoZhiLiCaiView::invest);
        addEvent(Events::return_xinhuodonglist, &CaoZhiLiCaiView::redraw);
    }

private:
    // Shows the offer to invest until the player has accepted it, and then the list of what he gets back.
    void redraw() override {
        periodLabel.text(activityTime(hid_, true));
        std::vector<ShownRow> allRows = rows();
        if (allRows.empty()) return;
        deposit_ = allRows[0];  // the first row is the investment, the others are the returns
        bool isInvested = deposit_.isDone();
        showIf(!isInvested, offerBox);
        showIf(isInvested, rewardList);
        if (isInvested) {
            showReturns();
        } else {
            showOffer();
            returnList.array<Return>(std::move(allRows));
        }
    }
    void showOffer() {
        int32_t privilege = deposit_.data.i("get_condition1_num");
        depositLabel.text("存<font color='#ffff00'>" + deposit_.data["consume_num"][0].s() + "</font>元宝");
        showIf(privilege > 0, privilegeLabel);
        privilegeLabel.text("<font color='#ffff00'>特权" + std::to_string(privilege) + "</font>可投资");
        investButton.disabled(!deposit_.isDue());
        ObjFilterUtil::showEffect(investButton, deposit_.isDue());
    }
    void showReturns() {
        std::vector<RewardLine> lines;
        for (const ShownRow& row : rowsByState()) lines.push_back(lineOf(row));
        showRewards(rewardList, std::move(lines));
    }
    RewardLine lineOf(const ShownRow& row) const override {
        int32_t ownLevel = isForRebirth(row) ? myself().trangeLvl : myself().lvl;
        std::string level = std::to_string(levelOf(row)), kind = isForRebirth(row) ? "转生" : "";
        std::string title = kind + "等级达到<font color='#bfff99'>" + level + "</font>级";
        bool isDeposit = row.place == 0;
        return {row, isDeposit ? language(investedText) : title, std::to_string(ownLevel) + "/" + level};
    }
    void invest() {
        auto investing = [](const ShownRow& deposit) {
            return deposit.asking(language(Texts::askToInvest),
                                  {MoneyUtil::Yuanbao, deposit.data["consume_num"][0].i()});
        };
        MyAlert({investing, deposit_});
    }

    ShownRow deposit_;
};
const ActivityKind<CaoZhiLiCaiView> caoZhiLiCaiView(30);

}  // namespace
