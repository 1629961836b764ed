#include "features/character/stars/XingChenControl.h"
#include "features/goals/bar/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/panels/SystemOpen.h"
#include "screens/texts.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UIeffadd.h"
#include "screens/widgets/User_eq.h"
#include "velm/ObjFilterUtil.h"
#include "world/replication/events.h"
#include "xingchen1UI.h"

namespace {

constexpr int32_t canBeHad = 180705, numbers = 190014;  // texts

struct XingChenNewView : xingchen1UI {
    XingChenControl& control = session<XingChenControl>();
    BaseControl server_;
    TabPane& tabs = add<TabPane>(then(&XingChenNewView::setData));
    ProTextShow attributes;

    XingChenNewView() {
        tabs.addBtnArr({&but_ql, &but_bh, &but_zq, &but_xw, &but_q});
        attributes.setArr(lab_sm, lab_, lab_j);
        click(btn_tp, &XingChenNewView::rise);
        click(but_jihuo, [this] { SendEvent(Events::sendzuoshangdata, XingChenControl::all[tabs.index()].goal); });
        click(btn_shuxing, [] { User_eq::showSet(myself(), LevelSuits::Stars); });
        server_.reply(501103, *this, [this](Asked<int32_t>, Asked<int> tab) {
            if (tab == tabs.index()) celebrate(UIeffadd::SHENGJI);
        });
        server_.reply(502953, *this, [this](Asked<int32_t> goal) {
            if (goal == XingChenControl::all[tabs.index()].goal) celebrate(UIeffadd::JIHUO);
        });
        redrawOn(Events::updatexingchen, &XingChenNewView::refresh);
    }
    void opened() override { tabs.setindex(index, true); }
    void refresh() { setData(tabs.index()); }
    void setData(int tab) {
        int32_t star = control.starOf(tab);
        tu1.skin("png.xingchen.xc" + std::to_string(tab + 1));
        tu1.gray(!star);
        showIf(star != 0, gezi_1, lab_jie, btn_tp, btn_shuxing);
        for (Image* lit : xing_) lit->visible(star != 0);
        if (star) showStar(tab, star);
        else showLock(tab);
    }
    void celebrate(const char* effect) {
        if (isPopup()) UIeffadd::playOnceEff(effect, *this, 250, 300);
    }
    void showLock(int tab) {
        const Value& goal = control.goalOf(tab);
        bool isReached = hasReached(goal.i("level"));
        showIf(true, youdi, but_jihuo), showIf(!isReached, suo);
        but_jihuo.disabled(!isReached);
        lab_name.align("center"), lab_name.x(but_jihuo.x() + (but_jihuo.width() - lab_name.width()) / 2);
        lab_name.text(isReached ? language(canBeHad) : goal.s("level_str"));
        const Value& first = table("item")[goal.s("award")];
        attributes.setGrowth({}, first["property"], myself().faction);
        showIf(false, lab_sj, lab_xiaohao, lab_sj2, lab_xiaohao1, lab_dengjishuoming, lab_dengji, zuigao);
    }
    void showStar(int tab, int32_t star) {
        const Value &row = control.rowOf(star), &item = table("item")[star], &next = table("item")[row.i("next_id")];
        bool isTop = next.isNull(), isReady = control.hasPoints(tab);
        auto place = static_cast<size_t>(tab);
        showIf(false, youdi, but_jihuo, suo);
        gezi_1.show(star);
        lab_name.align("left"), lab_name.x(xing_1.x());
        lab_name.text(item.s("name"));
        if (size_t tier = static_cast<size_t>(item.i("equip_lvl")))
            lab_jie.text("第" + languageList(numbers, tier - 1) + "阶");
        for (size_t i = 0; i < xing_.size(); ++i)
            xing_[i]->skin(static_cast<int32_t>(i) < item.i("lvl") ? "png.comp.xing1" : "png.comp.xing2");

        attributes.setGrowth(item["property"], next["property"], myself().faction, "max");
        showIf(!isTop, lab_sj, lab_xiaohao, btn_tp), showIf(isTop, zuigao);
        showIf(!isTop && row.i("point2") > 0, lab_sj2, lab_xiaohao1);
        showIf(!isTop && row.i("lvl") > 0, lab_dengjishuoming, lab_dengji);
        showShare(lab_xiaohao, control.points.first[place], row.i("point"));
        showShare(lab_xiaohao1, control.points.second[place], row.i("point2"));
        lab_dengji.text(zhuanHuan(row.i("lvl")));
        lab_dengji.color(hasReached(row.i("lvl")) ? Color::GREEN : Color::RED);
        ObjFilterUtil::showEffect(btn_tp, isReady);
        btn_tp.label(language(isReady ? Texts::rises : Texts::howToGet));
    }
    void rise() {
        if (!control.hasPoints(tabs.index())) return Prompts::showKuaiJie(XingChenControl::all[tabs.index()].resource);
        control.sendUpLevel(tabs.index());
    }
};

const Registered<XingChenNewView> xingchen("xingchen");

}  // namespace
