#include "features/character/stars/messages.h"
#include "features/goals/bar/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/JionPanel.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/panels/room.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UIeffadd.h"
#include "screens/widgets/User_eq.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "world/entities/events.h"
#include "world/replication/events.h"
#include "xingchen1_zuoUI.h"
#include "xingchen1UI.h"
#include "xingchen2_zuoUI.h"

namespace {

constexpr int grace = 300;

// Five constellations. Each is a star that the player wears, and that becomes the next one of its chain for points.
class XingChenControl : public BaseControl {
public:
    struct Constellation {
        int32_t part, goal;    // where the star is worn, and the goal that activates it
        const char* resource;  // in the table of where to get more
    };
    static constexpr Constellation all[] = {{15, 10011, "qinglong"},
                                            {17, 10012, "baihu"},
                                            {18, 10016, "xuanwu"},
                                            {16, 10017, "zuque"},
                                            {12, 10020, "qilin"}};

    XingChenControl() {
        reply(askStars, [this](const StarPoints& now) {
            points = now;
            SendEvent(Events::updatexingchen);
        });
        addEvent(Events::updatexingchenjifen, [this] { con.Send(askStars); });
        addEvent({Events::playerlvlup, Events::up_nchangetranlvl}, [this] { doOnce(grace, &XingChenControl::offer); });
    }
    void start() override { con.Send(askStars); }
    void sendUpLevel(int tab) { con.Send(raiseOwnStar, starOf(tab), tab); }

    static int32_t starOf(int tab) {  // 0 before it is activated
        auto star = wornAt(all[tab].part);
        return star ? star->cid : 0;
    }
    static const Value& rowOf(int32_t star) { return table("shenlu")[star]; }
    static const Value& goalOf(int tab) { return table("goal")[all[tab].goal]; }
    bool hasPoints(int tab) const {  // for the next star
        const Value& row = rowOf(starOf(tab));
        auto place = static_cast<size_t>(tab);
        return row.i("next_id") && points.first[place] >= row.i("point") && points.second[place] >= row.i("point2");
    }
    bool isWaiting(int tab) const {
        if (!SystemOpen::PageOpen("xingchen", tab, Silently)) return false;
        int32_t star = starOf(tab);
        return star ? hasPoints(tab) && hasReached(rowOf(star).i("lvl")) : session<JionPanel>().isReady(all[tab].goal);
    }

    int64_t essencesOfUse(int32_t portion) const {
        Growth::Five stars;
        for (size_t tab = 0; tab < stars.size(); ++tab) {
            int32_t star = starOf(static_cast<int>(tab));
            stars[tab] = star ? star : all[tab].part;
        }
        return Growth::portionsForStars(stars, points.first, points.second, portion);
    }

    StarPoints points;

private:
    // As long as one could be activated, its window comes by itself. The player may be in a fight or in a battle, or
    // just have taken what made him rise in another window.
    void offer() {
        if (UIopenManager::isOpen("xingchen") || !takeTurn(Turn::Offer, then(&XingChenControl::offer))) return;
        for (int tab = 0; tab < static_cast<int>(std::size(all)); ++tab)
            if (!starOf(tab) && isWaiting(tab)) return UIopenManager::Open({"xingchen", tab});
    }
};

template <int tab> bool isWaiting() { return session<XingChenControl>().isWaiting(tab); }
const RedDot dots[] = {{"xingchen", 0, isWaiting<0>},
                       {"xingchen", 1, isWaiting<1>},
                       {"xingchen", 2, isWaiting<2>},
                       {"xingchen", 3, isWaiting<3>},
                       {"xingchen", 4, isWaiting<4>}};
const OfUse essences(
    "xingchen", [](const Value& effect) { return session<XingChenControl>().essencesOfUse(effect.i("value")); },
    "-2220");
const Controller<XingChenControl> xingChenControl;

constexpr int32_t activatable = 180705, numbers = 190014;  // texts

// A constellation with its star, or with what wakes it.
struct XingChenPro1View : xingchen2_zuoUI {
    int tab = 0;

    XingChenPro1View() {
        click(but_jihuo, [this] { SendEvent(Events::sendzuoshangdata, XingChenControl::all[tab].goal); });
    }
    // 0: it sleeps.
    void setData(int32_t star, int shown) {
        tab = shown;
        tu1.skin("png.xingchen.xc" + std::to_string(tab + 1));
        tu1.gray(!star);
        showIf(star != 0, gezi_1, lab_jie);
        showIf(!star, but_jihuo);
        for (Image* lit : xing_) lit->visible(star != 0);
        if (star) showStar(star);
        else showLock(XingChenControl::goalOf(tab));
    }
    void showLock(const Value& goal) {
        bool isReached = hasReached(goal.i("level"));
        showIf(!isReached, suo);
        but_jihuo.disabled(!isReached);
        lab_name.align("center");
        lab_name.x(but_jihuo.x() + (but_jihuo.width() - lab_name.width()) / 2);
        lab_name.text(isReached ? language(activatable) : goal.s("level_str"));
    }
    void showStar(int32_t star) {
        const Value& item = table("item")[star];
        showIf(false, suo);
        gezi_1.show(star);
        lab_name.align("left");
        lab_name.x(xing_1.x());
        lab_name.text(item.s("name"));
        if (size_t tier = static_cast<size_t>(item.i("equip_lvl")))
            lab_jie.text("第" + languageList(numbers, tier - 1) + "阶");
        for (size_t i = 0; i < xing_.size(); ++i)
            xing_[i]->skin(static_cast<int32_t>(i) < item.i("lvl") ? "png.comp.xing1" : "png.comp.xing2");
    }
};

struct XingChenNewView : xingchen1UI {
    XingChenControl& control = session<XingChenControl>();
    XingChenPro1View& constellation = part("view_shuxing1");
    BaseControl server_;
    TabPane& tabs = add<TabPane>(then(&XingChenNewView::setData));
    ProTextShow attributes;

    XingChenNewView() {
        tabs.addBtnArr({&but_ql, &but_bh, &but_zq, &but_xw, &but_q});
        attributes.setArr(lab_sm, lab_, lab_j);
        click(btn_tp, &XingChenNewView::rise);
        click(btn_shuxing, [] { User_eq::showSet(myself(), LevelSuits::Stars); });
        server_.reply(raiseOwnStar, *this, [this](Asked<int32_t>, Asked<int> tab) {
            if (tab == tabs.index()) celebrate(UIeffadd::SHENGJI);
        });
        server_.reply(Events::sendzuoshangdata, *this, [this](Asked<int32_t> goal) {
            if (goal == XingChenControl::all[tabs.index()].goal) celebrate(UIeffadd::JIHUO);
        });
        redrawOn(Events::updatexingchen, &XingChenNewView::refresh);
    }
    void opened() override { tabs.setindex(index, true); }
    void refresh() { setData(tabs.index()); }
    void setData(int tab) {
        int32_t star = control.starOf(tab);
        constellation.setData(star, tab);
        showIf(star != 0, btn_tp, btn_shuxing);
        showIf(!star, youdi);
        if (star) showStar(tab, star);
        else showFirst(tab);
    }
    void celebrate(const char* effect) {
        if (isPopup()) UIeffadd::playOnceEff(effect, *this, 250, 300);
    }
    void showFirst(int tab) {
        const Value& first = table("item")[control.goalOf(tab).s("award")];
        attributes.setGrowth({}, first["property"], myself().faction);
        showIf(false, lab_sj, lab_xiaohao, lab_sj2, lab_xiaohao1, lab_dengjishuoming, lab_dengji, zuigao);
    }
    void showStar(int tab, int32_t star) {
        const Value &row = control.rowOf(star), &next = table("item")[row.i("next_id")];
        bool isTop = next.isNull(), isReady = control.hasPoints(tab);
        auto place = static_cast<size_t>(tab);
        attributes.setGrowth(table("item")[star]["property"], next["property"], myself().faction, "max");
        showIf(!isTop, lab_sj, lab_xiaohao, btn_tp);
        showIf(isTop, zuigao);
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

const Registered<XingChenNewView, XingChenPro1View> xingchen("xingchen");

// One star alone, for scripts.
struct XingChenProView : xingchen1_zuoUI {
    void dataSource(int32_t cid) {
        gezi_1.show(cid);
        lab_name.text(table("item")[cid].s("name"));
    }
};
const Registered<XingChenProView> oneStar;
int known(int tab) {
    if (tab < 0 || tab >= std::ssize(XingChenControl::all)) throw ScriptError("no constellation has this number");
    return tab;
}
const OfferMember showsStar[] = {
    {"setData", &XingChenProView::dataSource},
    {"setData", &XingChenNewView::refresh},
    {"setData", [](XingChenPro1View& view, const Value& star, int tab) { view.setData(star.i("id"), known(tab)); }},
    {"setLockData", [](XingChenPro1View& view, int tab) { view.setData(0, known(tab)); }},
};
const ScriptCommand raiseStarEvent("S_shenluUpLevel", raiseOwnStar);  // star, constellation

// One value for each constellation.
template <class F> auto ofEach(F f) {
    std::vector<decltype(f(0))> all;
    for (int tab = 0; tab < static_cast<int>(std::size(XingChenControl::all)); ++tab) all.push_back(f(tab));
    return all;
}
bool isJihuo(int tab) { return tab >= 0 && tab < std::ssize(XingChenControl::all) && XingChenControl::starOf(tab); }
const OfferAs stars[] = {
    {"XingChenControl.getData", [] { SendEvent(Events::updatexingchenjifen); }},
    {"XingChenControl.sendUpLevel",
     [](int32_t, int tab) {
         if (isJihuo(tab)) session<XingChenControl>().sendUpLevel(tab);
     }},
    {"XingChenControl.isJihuo", isJihuo},
    {"XingChenControl.getTishiArr",
     [] { return ofEach([](int tab) { return session<XingChenControl>().isWaiting(tab); }); }},
    {"XingChenControl.jifen_Arr",
     Told{[] { return ofEach([](size_t tab) { return session<XingChenControl>().points.first[tab]; }); }}},
    {"XingChenControl.jifen_Arr2",
     Told{[] { return ofEach([](size_t tab) { return session<XingChenControl>().points.second[tab]; }); }}},
};

}  // namespace
