#include "animations/GameClip2D.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "kaifumubiao_meiridengluUI.h"
#include "qiridenglu_tianshuUI.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"
#include "velm/ObjFilterUtil.h"

namespace {

using All = XinHuoDongGanS;

struct Day {
    Value row;
    int32_t index, state;
};

struct QiRiListItem : qiridenglu_tianshuUI {
    const std::string day_ = lab_tianshu.text();

    void dataSource(const Day& day) {
        lab_tianshu.text(fillIn(day_, {languageList(190014, static_cast<size_t>(day.index))}));
        lab_miaoshu.text(day.row.s("special_condition_desc"));
        clip_libao.index(day.index);
        showTishi(*this, day.state == XinHuoDong::Claimable, width() - 26, 2);
        showIf(day.state == XinHuoDong::Taken, yilingqu);
    }
};

// Who comes back on other days gets more and more.
class XinQiRiView : public kaifumubiao_meiridengluUI, public ActivityPanel {
public:
    XinQiRiView() {
        awards_.y(jiangli.y());
        awards_.targetObj(jiangli.x(), jiangli.width());
        light_.setPosition(clip_qiri.x() + clip_qiri.width() / 2, clip_qiri.y() + clip_qiri.height() / 2);
        light_.mouseEnabled = false;
        list_ts.selectHandler(then(&XinQiRiView::select));
        list_ts.clickRest = true;
        click(btn_lingqu, [this] {
            if (claimed_ >= 0) All::sendDatas(hid_, std::exchange(claimed_, -1), ptype_);
        });
        addEvent(Events::claimFailed, [this](int32_t hid) {
            if (hid == hid_) select(list_ts.selectedIndex());
        });
    }
    void setDate(int32_t hid, int32_t ptype) override {
        const XinHuoDong* activity = session<All>().getAwartdBySounInd(hid);
        auto rows = session<All>().getOtherHDArr(hid);
        if (!activity || rows.empty()) return;
        hid_ = hid, ptype_ = ptype;
        std::vector<Day> days;
        for (const All::Row& row : rows) days.push_back({row.row, row.kindex, activity->stateOf(row.kindex)});
        auto due = std::ranges::find(days, int32_t{XinHuoDong::Claimable}, &Day::state);
        int last = static_cast<int>(days.size()) - 1;
        int chosen = due != days.end() ? static_cast<int>(due - days.begin())
                                       : std::clamp(DateUtil::openday() + 1, 0, last);  // tomorrow
        list_ts.array<QiRiListItem>(std::move(days));
        list_ts.scrollTo(chosen);
        list_ts.selectedIndex(chosen);
    }
    void returnAward(int32_t hid, int32_t, bool) override { setDate(hid, ptype_); }

private:
    void select(int index) {
        auto* day = list_ts.getItem<Day>(index);
        if (!day) return;
        bool isDue = day->state == XinHuoDong::Claimable, isTaken = day->state == XinHuoDong::Taken;
        claimed_ = isDue ? day->index : -1;
        clip_days.index(day->index);
        clip_qiri.index(day->index);
        light_.setSourcedata("effect", "qiridenglu_" + std::to_string(day->index + 1), true);
        setAwaditem(awards_, day->row["award_items"], day->row["award_num"]);
        showIf(isDue, btn_lingqu);
        showIf(isTaken, yilingqu);
        showIf(!isDue && !isTaken, wwc);
        ObjFilterUtil::showEffect(btn_lingqu, isDue);
    }

    BaseBoxpanel& awards_ = add<BaseBoxpanel>(5, 1, SlotLook{.autohide = true});
    GameClip2D& light_ = add<GameClip2D>();
    int32_t hid_ = 0, ptype_ = 0, claimed_ = -1;
};
const Registered<XinQiRiView> xinQiRiView;

}  // namespace
