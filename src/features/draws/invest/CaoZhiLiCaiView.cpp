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

constexpr int32_t invested = 180317, rebirths = 1000;

int32_t levelOf(const ShownRow& row) { return row.data.i("get_condition1") % rebirths; }
bool isRebirth(const ShownRow& row) { return row.data.i("get_condition1") > rebirths; }

// A level, and how many ingots come back there.
struct Return : tehui_touzilicai_listUI {
    void dataSource(const ShownRow& row) {
        lvlup.text(std::to_string(levelOf(row)) + "级");
        lab_fh.text(row.data["award_num"][0].s());
    }
};

// Ingots that one gives away once, and that come back as one grows.
class CaoZhiLiCaiView : public tehui_touzilicaiUI, public ActivityRowsPanel, public TellsRewards {
public:
    CaoZhiLiCaiView() {
        click(but_shengji, &CaoZhiLiCaiView::invest);
        addEvent(Events::return_xinhuodonglist, &CaoZhiLiCaiView::redraw);
    }

private:
    void redraw() override {
        time.text(activityTime(hid_, true));
        std::vector<ShownRow> all = rows();
        if (all.empty()) return;
        bool isInvested = all[0].isDone(), may = all[0].isDue();
        showIf(!isInvested, view_1);
        showIf(isInvested, list_xz);
        if (isInvested) return showReturns();
        deposit_ = all[0];
        zhuanshi.text("存<font color='#ffff00'>" + deposit_.data["consume_num"][0].s() + "</font>元宝");
        showIf(all[0].data.i("get_condition1_num") > 0, vip);
        vip.text("<font color='#ffff00'>特权" + all[0].data["get_condition1_num"].s() + "</font>可投资");
        but_shengji.disabled(!may);
        ObjFilterUtil::showEffect(but_shengji, may);
        list_fh.array<Return>(std::move(all));
    }
    void showReturns() {
        std::vector<RewardLine> lines;
        for (const ShownRow& row : rowsByState()) lines.push_back(lineOf(row));
        showRewards(list_xz, std::move(lines));
    }
    RewardLine lineOf(const ShownRow& row) const override {
        int32_t has = isRebirth(row) ? myself().trangeLvl : myself().lvl;
        std::string level = std::to_string(levelOf(row)), kind = isRebirth(row) ? "转生" : "";
        std::string title = kind + "等级达到<font color='#bfff99'>" + level + "</font>级";
        return {row, row.place ? title : language(invested), std::to_string(has) + "/" + level};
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
