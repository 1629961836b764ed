#include "features/draws/firstrecharge/events.h"
#include "gamedata/modelOf.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Recharges.h"
#include "gamedata/UserData.h"
#include "screens/panels/buttons.h"
#include "screens/panels/events.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "script/session.h"
#include "shoucicongzhiUI.h"
#include "velm/ObjFilterUtil.h"

namespace {

using All = XinHuoDongGanS;

// Three packs for whoever recharges for the first time: one at once, and two on the following days.
class XinShouChongView : public shoucicongzhiUI {
public:
    XinShouChongView() {
        tabs_.addBtnArr({&btn_zl1, &btn_zl2, &btn_zl3});
        awards_.targetObj(btn_zl1.x(), btn_zl3.x() + btn_zl3.width() - btn_zl1.x());
        click(btn_chongzhi, &XinShouChongView::press);
        addEvent(Events::return_xinshouchong, &XinShouChongView::claimed);
        redrawOn(Events::return_xinhuodonglist, &XinShouChongView::redraw);
    }
    void opened() override {
        view_clip.setSourcedata("neiguan", modelOf(myself().faction, myself().gender), true);
        tabs_.setindex(tabs_.index(), true);
    }

private:
    static int32_t stateOf(int tab) { return session<All>().stateOf(All::XinShouChongId, tab); }
    void redraw() {
        UIButton* buttons[] = {&btn_zl1, &btn_zl2, &btn_zl3};
        for (int tab = 0; tab < 3; ++tab)
            followTishi(*buttons[tab], 124, 2, [tab] { return stateOf(tab) == XinHuoDong::Claimable; });
        auto rows = session<All>().getOtherHDArr(All::XinShouChongId);
        int tab = tabs_.index();
        if (rows.empty() || tab < 0) return;
        const Value& row = rows[0].row;
        if (tab) setAwaditem(awards_, row["consume_item"][tab - 1], row["consume_num"][tab - 1]);
        else setAwaditem(awards_, row["award_items"], row["award_num"]);
        showButton(stateOf(tab));
    }
    void showButton(int32_t state) {
        bool isFirst = stateOf(0) == XinHuoDong::NotYet, isDue = state == XinHuoDong::Claimable;
        btn_chongzhi.label(isFirst ? "前往充值" : "领取");
        btn_chongzhi.disabled(!isFirst && !isDue);
        lab_ms.text(isFirst || isDue || state == XinHuoDong::Taken ? "" : "还没有到领取的日子");
        showIf(state != XinHuoDong::Taken, btn_chongzhi);
        showIf(state == XinHuoDong::Taken, yilingqu);
        ObjFilterUtil::showEffect(btn_chongzhi, isFirst || isDue);
    }
    void press() {
        if (stateOf(tabs_.index()) == XinHuoDong::Claimable)
            All::sendDatas(All::XinShouChongId, tabs_.index(), All::FirstRecharge);
        else MoneyUtil::chongzhi();
    }
    void claimed(int32_t, int32_t, bool) {
        if (Recharges::shouchon() == Recharges::Over) close();
        else redraw();
    }

    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(item_bg, 6, 1, SlotLook{.offx = 14, .big = true});
    TabPane& tabs_ = add<TabPane>(then([this](int) { redraw(); }), false);
};
const Registered<XinShouChongView> xinshouchong("xinshouchong");
const ButtonPicture runs("xinshouchong", [] {
    return std::string(Recharges::shouchon() == Recharges::Over ? "" : "png.zhukong.you.btn_jinrichongzhi");
});

}  // namespace
