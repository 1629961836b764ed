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
        showIf(false, lab_sy, lab_syz, lab_lw);
        lab_bt.isHtml(true);
        click(btn_lq, &RewardItem::press);
    }
    void dataSource(const RewardLine& line) {
        line_ = line;
        const ShownRow& row = line.row;
        lab_bt.text(line.title);
        lab_jd.text(line.progress);
        setAwaditem(awards_, row.data["award_items"], row.data["award_num"]);
        bool leads = !row.isDue() && !row.isDone() && !line.panel.empty();
        constexpr int32_t go = 215311;
        btn_lq.label(language(leads ? go : Texts::claim));
        btn_lq.quick(!leads);
        showIf(row.isDue() || leads, btn_lq);
        showIf(row.isDone(), yilingqu);
        showIf(!row.isDue() && !row.isDone() && !leads, lab_jd);
        ObjFilterUtil::showEffect(btn_lq, row.isDue() && !(row.limit() && !row.left()));
    }
    void dataSource(const Value& given) override {  // in a list of a script
        auto row = fromScript<ShownRow>(fromValue(given["row"].isNull() ? given : given["row"]));
        auto* page = dynamic_cast<TellsRewards*>(ActivityPanel::of(row.hid));
        dataSource(page ? page->lineOf(row) : lineOf(row));
    }

private:
    // What is to be reached, or the day that it is for.
    static RewardLine lineOf(const ShownRow& row) {
        constexpr int32_t rebirths = 1000;  // levels above it count them
        int32_t wanted = row.data.i("get_condition1");
        std::string target = std::to_string(wanted > rebirths ? wanted % rebirths : wanted), title = row.part(0);
        return {row, title.empty() ? "累计登录" + target + "天" : fillIn(title, {target}), "未达成"};
    }
    void press() {
        constexpr int32_t usedUp = 21505;
        if (line_.row.isDue() && line_.row.limit() && !line_.row.left()) alertLanguage(usedUp);
        else if (line_.row.isDue()) line_.row.claim();
        else if (!line_.panel.empty()) UIopenManager::Open({line_.panel, 0, MenuParams::OPEN});
    }

    RewardLine line_;
    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(jiangli, 5, 1, SlotLook{.offx = 3});
};

// Scripts have a name for the rows of each page.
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
