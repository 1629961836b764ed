#include "fuli_baoxiangUI.h"
#include "fulibaoxiang_listUI.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoneyUtil.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"

namespace {

constexpr int32_t buy = 21029;

// The skin of a box, that of its headline, and its name.
enum { Picture, Headline, Name };

struct XinFuLiBaoXiangListItem : fulibaoxiang_listUI {
    void dataSource(const ShownRow& box) {
        lab_name.text(box.part(Name));
        img_bx.skin(box.part(Picture));
        showTishi(*this, box.isDue(), width() - 24, 0);
    }
};

// Boxes that come back after some days. Some are a gift, and others are sold.
class XinFuliBaoXiangView : public fuli_baoxiangUI, public ActivityRowsPanel {
public:
    XinFuliBaoXiangView() {
        awards_.targetObj(jiangli);
        list_bx.selectHandler(then(&XinFuliBaoXiangView::select));
        click(but_jl, &XinFuliBaoXiangView::press);
    }
    void clears() override { left_.stop(); }

private:
    bool isSold() const { return hid_ == XinHuoDongGanS::FuLiLibaoId2; }
    void redraw() override {
        list_bx.array<XinFuLiBaoXiangListItem>(rows());
        list_bx.keep();
    }
    void select(int index) {
        auto* box = list_bx.getItem<ShownRow>(index);
        if (!box) return;
        left_.start(secondsLeft(box->data["kf_day"][1].i()));
        img_wz.skin(box->part(Headline));
        img_bx.skin(box->part(Picture));
        yb_lab.text(box->data["special_condition"].s());
        showIf(isSold(), yb_icon, yb_lab);
        showIf(!isSold(), lable_w);
        but_jl.label(language(isSold() ? buy : Texts::claim));
        showIf(!box->isDone(), but_jl);
        showIf(box->isDone(), yilingqu);
        yilingqu.skin(isSold() ? "png.zi.yigoumai" : "png.zi.yilingqu");
        but_jl.disabled(!isSold() && !box->isDue());
        ObjFilterUtil::showEffect(but_jl, !isSold() && box->isDue());
        setAwaditem(awards_, behindFirst(box->data["award_items"]), behindFirst(box->data["award_num"]));
    }
    // The first thing in a box stays a surprise.
    static Value behindFirst(const Value& list) {
        Value rest = Value::list();
        for (int i = 1; i < static_cast<int>(list.size()); ++i) rest.push(list[i]);
        return rest;
    }
    static int64_t secondsLeft(int32_t length) {
        constexpr int32_t forEver = 999999, week = 7;
        if (length <= 0 || length >= forEver) length = week;
        int32_t day = DateUtil::Mydays() % length;
        return DateUtil::shenyutimeNums(day ? day : length, length);
    }
    void press() {
        auto* box = list_bx.selectedItem<ShownRow>();
        if (!box) return;
        if (!isSold()) return box->claim();
        auto buying = [](const ShownRow& box) {
            return box.asking(language(Texts::askToBuy, Deal::sum, 1, box.part(Name)),
                              {MoneyUtil::Yuanbao, box.data.d("special_condition"), false});
        };
        MessageAlert({buying, *box}, {.cancel = true});
    }

    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(jiangli, 4, 2, SlotLook{.offx = 7, .offy = 8});
    Countdown left_{lab_time, DateUtil::getPeriodTimes2};
};
const ActivityKind<XinFuliBaoXiangView> xinFuliBaoXiangView(46);
const OfferRow<XinFuLiBaoXiangListItem, ShownRow> boxRow;

}  // namespace
