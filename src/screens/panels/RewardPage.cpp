#include "screens/panels/RewardPage.h"

#include "gamedata/ErrorUtil.h"
#include "kaifu_dengji_listUI.h"
#include "screens/panels/events.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/shapes.h"
#include "velm/ObjFilterUtil.h"

namespace {

class RewardItem : public kaifu_dengji_listUI {
public:
    RewardItem() {
        showIf(false, leftLabel, leftCaptionLabel, allTakenLabel);
        titleLabel.isHtml(true);
        click(claimButton, &RewardItem::press);
    }
    // Shows a goal with its reward. The button claims the reward, or leads to the panel in which the player can reach
    // the goal. Without such a panel the player sees his progress in place of the button.
    void dataSource(const RewardLine& line) {
        line_ = line;
        const ShownRow& row = line.row;
        titleLabel.text(line.title);
        progressLabel.text(line.progress);
        setAwaditem(awards_, row.data["award_items"], row.data["award_num"]);
        constexpr int32_t goThere = 215311;
        bool canClaim = row.isDue(), isClaimed = row.isDone();
        bool leadsToPanel = !canClaim && !isClaimed && !line.panel.empty();
        claimButton.label(language(leadsToPanel ? goThere : Texts::claim));
        claimButton.quick(!leadsToPanel);  // then each tap counts, also the second one of a double tap
        showIf(canClaim || leadsToPanel, claimButton);
        showIf(isClaimed, takenImage);
        showIf(!canClaim && !isClaimed && !leadsToPanel, progressLabel);
        ObjFilterUtil::showEffect(claimButton, canClaim && !isUsedUp(row));
    }
    // Lists of scripts give the row as a record.
    void dataSource(const Value& given) override {
        auto row = fromScript<ShownRow>(fromValue(given["row"].isNull() ? given : given["row"]));
        auto* page = dynamic_cast<TellsRewards*>(ActivityPanel::of(row.hid));
        dataSource(page ? page->lineOf(row) : lineOf(row));
    }

private:
    // The texts for a page that has none of its own. The title names the goal; without a title in the table the goal is
    // a number of days on which the player logs in.
    static RewardLine lineOf(const ShownRow& row) {
        constexpr int32_t transmigrations = 1000;  // levels above this number are transmigration levels
        int32_t wanted = row.data.i("get_condition1");
        std::string target = std::to_string(wanted > transmigrations ? wanted % transmigrations : wanted);
        std::string title = row.part(0);
        return {row, title.empty() ? "累计登录" + target + "天" : fillIn(title, {target}), "未达成"};
    }
    static bool isUsedUp(const ShownRow& row) { return row.limit() && !row.left(); }
    void press() {
        constexpr int32_t usedUp = 21505;
        const ShownRow& row = line_.row;
        if (row.isDue() && isUsedUp(row)) alertLanguage(usedUp);
        else if (row.isDue()) row.claim();
        else if (!line_.panel.empty()) UIopenManager::Open({line_.panel, 0, MenuParams::OPEN});
    }

    RewardLine line_;
    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(awardsPlaceholder, 5, 1, SlotLook{.offx = 3});
};

// Scripts use another class name for the rows of each page.
struct CaoZhiLiCaiViewListItem : RewardItem {};
struct HfChongZhiItem : RewardItem {};
struct HFdengluItem : RewardItem {};
struct XinKfLeiItemList : RewardItem {};
struct XinLianXuListItem : RewardItem {};
struct XinMeiRiListItem : RewardItem {};
struct XinShengZhuangList : RewardItem {};
struct XinTzYueKaList : RewardItem {};
struct XSlistItem : RewardItem {};
const Registered<CaoZhiLiCaiViewListItem, HfChongZhiItem, HFdengluItem, XinKfLeiItemList, XinLianXuListItem,
                 XinMeiRiListItem, XinShengZhuangList, XinTzYueKaList, XSlistItem>
    rewardRows;

}  // namespace

void showRewards(List& list, std::vector<RewardLine> lines) { list.array<RewardItem>(std::move(lines)); }

RewardPage::RewardPage() { addEvent(Events::return_xinhuodonglist, &RewardPage::redraw); }

void RewardPage::redraw() {
    introduce(lab_ms, time, true);
    std::vector<RewardLine> lines;
    for (const ShownRow& row : shownRows()) lines.push_back(lineOf(row));
    if (!lines.empty()) showRewards(list_dj, std::move(lines));
}
