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

// The constellations (星辰). The player wears a star of each of the five constellations. For points the star becomes
// the next one of its constellation. `tab` is the index of a constellation, and of its tab in the window.
class XingChenControl : public BaseControl {
public:
    struct Constellation {
        int32_t part;          // where the star is worn
        int32_t goal;          // the goal that the player has to reach before he can activate the first star
        const char* resource;  // the key for Prompts::showKuaiJie
    };
    static constexpr Constellation constellations[] = {{15, 10011, "qinglong"},
                                                       {17, 10012, "baihu"},
                                                       {18, 10016, "xuanwu"},
                                                       {16, 10017, "zuque"},
                                                       {12, 10020, "qilin"}};
    static constexpr int count = static_cast<int>(std::size(constellations));

    XingChenControl() {
        reply(askStars, [this](const StarPoints& newPoints) {
            points = newPoints;
            SendEvent(Events::updatexingchen);
        });
        addEvent(Events::updatexingchenjifen, [this] { con.Send(askStars); });
        addEvent({Events::playerlvlup, Events::up_nchangetranlvl},
                 [this] { doOnce(offerDelay, &XingChenControl::offer); });
    }
    void start() override { con.Send(askStars); }
    void sendUpLevel(int tab) { con.Send(raiseOwnStar, starOf(tab), tab); }

    // The star that the player wears. 0 until he has activated the constellation.
    static int32_t starOf(int tab) {
        auto star = wornAt(constellations[tab].part);
        return star ? star->cid : 0;
    }
    static const Value& rowOf(int32_t star) { return table("shenlu")[star]; }
    static const Value& goalOf(int tab) { return table("goal")[constellations[tab].goal]; }
    // Whether the player has enough points for the next star.
    bool hasPoints(int tab) const {
        const Value& row = rowOf(starOf(tab));
        auto index = static_cast<size_t>(tab);
        return row.i("next_id") && points.first[index] >= row.i("point") && points.second[index] >= row.i("point2");
    }
    // Whether the player can activate the constellation or get its next star.
    bool isWaiting(int tab) const {
        if (!SystemOpen::PageOpen("xingchen", tab, Silently)) return false;
        int32_t star = starOf(tab);
        if (!star) return session<JionPanel>().isReady(constellations[tab].goal);
        return hasPoints(tab) && hasReached(rowOf(star).i("lvl"));
    }

    // How many items that bring `portion` points the player could use for all his stars.
    int64_t usableEssences(int32_t portion) const {
        Growth::Five stars;
        for (size_t tab = 0; tab < stars.size(); ++tab) {
            int32_t star = starOf(static_cast<int>(tab));
            stars[tab] = star ? star : constellations[tab].part;
        }
        return Growth::portionsForStars(stars, points.first, points.second, portion);
    }

    StarPoints points;

private:
    static constexpr int offerDelay = 300;  // milliseconds after a new level

    // Opens the window when the player can activate a constellation. If he is busy, for example in a fight or in
    // another window, this function is called again later.
    void offer() {
        if (UIopenManager::isOpen("xingchen")) return;
        if (!takeTurn(Turn::Offer, then(&XingChenControl::offer))) return;
        for (int tab = 0; tab < count; ++tab)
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
    "xingchen", [](const Value& effect) { return session<XingChenControl>().usableEssences(effect.i("value")); },
    "-2220");
const Controller<XingChenControl> xingChenControl;

// Shows a constellation with the star that the player wears, or with the button that activates it.
struct XingChenPro1View : xingchen2_zuoUI {
    int tab = 0;

    XingChenPro1View() {
        click(activateButton,
              [this] { SendEvent(Events::sendzuoshangdata, XingChenControl::constellations[tab].goal); });
    }
    // `star` is 0 if the constellation isn't active yet.
    void setData(int32_t star, int newTab) {
        tab = newTab;
        constellationImage.skin("png.xingchen.xc" + std::to_string(tab + 1));
        constellationImage.gray(!star);
        showIf(star != 0, starBox, tierLabel);
        showIf(!star, activateButton);
        for (Image* image : starImage) image->visible(star != 0);
        if (star) showStar(star);
        else showLock(XingChenControl::goalOf(tab));
    }
    void showLock(const Value& goal) {
        constexpr int32_t canBeActivated = 180705;
        bool isReached = hasReached(goal.i("level"));
        showIf(!isReached, lockImage);
        activateButton.disabled(!isReached);
        nameLabel.align("center");
        nameLabel.x(activateButton.x() + (activateButton.width() - nameLabel.width()) / 2);
        nameLabel.text(isReached ? language(canBeActivated) : goal.s("level_str"));
    }
    // Shows the name of the star, its tier as a number, and its level as lit pictures.
    void showStar(int32_t star) {
        constexpr int32_t chineseNumbers = 190014;
        const Value& item = table("item")[star];
        showIf(false, lockImage);
        starBox.show(star);
        nameLabel.align("left");
        nameLabel.x(starImage1.x());
        nameLabel.text(item.s("name"));
        auto tier = static_cast<size_t>(item.i("equip_lvl"));
        if (tier) tierLabel.text("第" + languageList(chineseNumbers, tier - 1) + "阶");
        for (size_t i = 0; i < starImage.size(); ++i) {
            bool isLit = static_cast<int32_t>(i) < item.i("lvl");
            starImage[i]->skin(isLit ? "png.comp.xing1" : "png.comp.xing2");
        }
    }
};

// The window of the constellations, with a tab for each.
struct XingChenNewView : xingchen1UI {
    XingChenControl& control = session<XingChenControl>();
    XingChenPro1View& constellation = part("view_shuxing1");
    BaseControl server_;
    TabPane& tabs = add<TabPane>(then(&XingChenNewView::setData));
    ProTextShow attributes;

    XingChenNewView() {
        tabs.addBtnArr(
            {&azureDragonButton, &whiteTigerButton, &blackTortoiseButton, &vermilionBirdButton, &qilinButton});
        attributes.setArr(attributeLabel, valueLabel, nextValueLabel);
        click(upgradeButton, &XingChenNewView::rise);
        click(setButton, [] { User_eq::showSet(myself(), LevelSuits::Stars); });
        // The effects are only played if the player hasn't opened another tab since.
        server_.reply(raiseOwnStar, *this, [this](Asked<int32_t>, Asked<int> tab) {
            if (tab == tabs.index()) celebrate(UIeffadd::SHENGJI);
        });
        server_.reply(Events::sendzuoshangdata, *this, [this](Asked<int32_t> goal) {
            if (goal == XingChenControl::constellations[tabs.index()].goal) celebrate(UIeffadd::JIHUO);
        });
        redrawOn(Events::updatexingchen, &XingChenNewView::refresh);
    }
    void opened() override { tabs.setindex(index, true); }
    void refresh() { setData(tabs.index()); }
    void setData(int tab) {
        int32_t star = control.starOf(tab);
        constellation.setData(star, tab);
        showIf(star != 0, upgradeButton, setButton);
        showIf(!star, inactiveHintLabel);
        if (star) showStar(tab, star);
        else showFirstStar(tab);
    }
    void celebrate(const char* effect) {
        if (isPopup()) UIeffadd::playOnceEff(effect, *this, 250, 300);
    }
    // Shows what the first star would give to a player who hasn't activated the constellation yet.
    void showFirstStar(int tab) {
        const Value& firstStar = table("item")[control.goalOf(tab).s("award")];
        attributes.setGrowth({}, firstStar["property"], myself().faction);
        showIf(false, pointsCaption, pointsLabel, secondPointsCaption, secondPointsLabel, levelCaption, levelLabel,
               highestLevelImage);
    }
    // Shows what the next star gives, and the points and the level that it needs.
    void showStar(int tab, int32_t star) {
        const Value &row = control.rowOf(star), &nextStar = table("item")[row.i("next_id")];
        int32_t neededPoints = row.i("point"), neededSecondPoints = row.i("point2"), neededLevel = row.i("lvl");
        bool isHighest = nextStar.isNull();
        attributes.setGrowth(table("item")[star]["property"], nextStar["property"], myself().faction, "max");
        showIf(!isHighest, pointsCaption, pointsLabel, upgradeButton);
        showIf(isHighest, highestLevelImage);
        showIf(!isHighest && neededSecondPoints > 0, secondPointsCaption, secondPointsLabel);
        showIf(!isHighest && neededLevel > 0, levelCaption, levelLabel);

        auto index = static_cast<size_t>(tab);
        showShare(pointsLabel, control.points.first[index], neededPoints);
        showShare(secondPointsLabel, control.points.second[index], neededSecondPoints);
        levelLabel.text(zhuanHuan(neededLevel));
        levelLabel.color(hasReached(neededLevel) ? Color::GREEN : Color::RED);

        bool hasPoints = control.hasPoints(tab);
        ObjFilterUtil::showEffect(upgradeButton, hasPoints);
        upgradeButton.label(language(hasPoints ? Texts::rises : Texts::howToGet));
    }
    void rise() {
        int tab = tabs.index();
        if (control.hasPoints(tab)) control.sendUpLevel(tab);
        else Prompts::showKuaiJie(XingChenControl::constellations[tab].resource);
    }
};

const Registered<XingChenNewView, XingChenPro1View> xingchen("xingchen");

// Shows a single star. Only scripts use this view.
struct XingChenProView : xingchen1_zuoUI {
    void dataSource(int32_t cid) {
        starBox.show(cid);
        nameLabel.text(table("item")[cid].s("name"));
    }
};
const Registered<XingChenProView> oneStar;
bool hasConstellation(int tab) { return tab >= 0 && tab < XingChenControl::count; }
int checkedTab(int tab) {
    if (!hasConstellation(tab)) throw ScriptError("no constellation has this number");
    return tab;
}
const OfferMember showsStar[] = {
    {"setData", &XingChenProView::dataSource},
    {"setData", &XingChenNewView::refresh},
    {"setData",
     [](XingChenPro1View& view, const Value& star, int tab) { view.setData(star.i("id"), checkedTab(tab)); }},
    {"setLockData", [](XingChenPro1View& view, int tab) { view.setData(0, checkedTab(tab)); }},
};
const ScriptCommand raiseStarEvent("S_shenluUpLevel", raiseOwnStar);  // the values are the star and its constellation

// A list with the result of `f` for each constellation.
template <class F> auto ofEach(F f) {
    std::vector<decltype(f(0))> results;
    for (int tab = 0; tab < XingChenControl::count; ++tab) results.push_back(f(tab));
    return results;
}
bool isJihuo(int tab) { return hasConstellation(tab) && XingChenControl::starOf(tab); }  // whether it is active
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
