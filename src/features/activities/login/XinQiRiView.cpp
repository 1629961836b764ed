#include "animations/GameClip2D.h"
#include "kaifumubiao_meiridengluUI.h"
#include "qiridenglu_tianshuUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/showReward.h"

namespace {

struct QiRiListItem : qiridenglu_tianshuUI {
    void dataSource(const ShownRow& day) {
        lab_tianshu.fillIn(languageList(190014, static_cast<size_t>(day.place)));
        lab_miaoshu.text(day.data.s("special_condition_desc"));
        clip_libao.index(day.place);
        showTishi(*this, day.isDue(), width() - 26, 2);
        showIf(day.isDone(), yilingqu);
    }
};

// Who comes back on other days gets more and more.
class XinQiRiView : public kaifumubiao_meiridengluUI, public ActivityRowsPanel {
public:
    XinQiRiView() {
        awards_.targetObj(jiangli);
        light_.setPosition(clip_qiri.x() + clip_qiri.width() / 2, clip_qiri.y() + clip_qiri.height() / 2);
        light_.mouseEnabled = false;
        list_ts.selectHandler(then(&XinQiRiView::select));
        list_ts.clickRest = true;
        click(btn_lingqu, [this] {
            if (auto* day = list_ts.selectedItem<ShownRow>()) day->claim();
        });
    }

    void startOver() override { list_ts.selectedIndex(-1); }

private:
    void redraw() override {
        std::vector<ShownRow> days = rows();
        if (days.empty()) return;
        int first = next(days);
        list_ts.array<QiRiListItem>(std::move(days));
        list_ts.keep(first);
    }
    // What can be taken, or what comes after the last one that he has.
    static int next(const std::vector<ShownRow>& days) {
        auto next = std::ranges::find_if(days, &ShownRow::isDue);
        if (next == days.end()) next = std::find_if(days.rbegin(), days.rend(), std::mem_fn(&ShownRow::isDone)).base();
        return std::min(static_cast<int>(next - days.begin()), static_cast<int>(days.size()) - 1);
    }
    void select(int index) {
        auto* day = list_ts.getItem<ShownRow>(index);
        if (!day) return;
        clip_days.index(day->place);
        clip_qiri.index(day->place);
        light_.setSourcedata("effect", "qiridenglu_" + std::to_string(day->place + 1), true);
        setAwaditem(awards_, day->data["award_items"], day->data["award_num"]);
        showReward(day->state, btn_lingqu, yilingqu, wwc);
    }

    BaseBoxpanel& awards_ = add<BaseBoxpanel>(5, 1);
    GameClip2D& light_ = add<GameClip2D>();
};
const OfferRow<QiRiListItem, ShownRow> dayRow;
const ActivityKind<XinQiRiView> xinQiRiView(1);

}  // namespace
