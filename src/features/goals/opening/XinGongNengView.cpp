#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/rowIds.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "kaiqi_youUI.h"
#include "kaiqixingongneng_listUI.h"
#include "kaiqixingongnengUI.h"
#include "net/BaseControl.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/texts.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/TaskUtil.h"
#include "script/Offer.h"
#include "session/events.h"
#include "session/hud/events.h"
#include "session/messages.h"
#include "velm/ScrollBar.h"
#include "velm/StageObj.h"
#include "velm/Taps.h"
#include "velm/Tween.h"
#include "velm/UILayout.h"
#include "world/entities/events.h"
#include "world/replication/events.h"

#include <vector>

namespace {

// The features that the game opens for the player step by step, from the table "kaiqitishi". Each feature needs a
// level. Some features also open on a certain day, counted from the server's opening.
struct Previews : Owner {
    std::vector<Value> rows;  // in the order of their ids

    Previews() {
        for (int32_t id : rowIds(table("kaiqitishi"))) rows.push_back(table("kaiqitishi")[id]);
    }
    static const std::vector<Value>& all() { return session<Previews>().rows; }
    static bool isLocked(const Value& row) { return myself().uselvl() < row.i("show_level") || daysLeft(row) > 0; }
    // Returns the number of days until the feature opens, or 0 if the feature only needs a level.
    static int daysLeft(const Value& row) {
        constexpr int32_t newServer = 1, mergedServer = 2;
        int32_t dayType = row.i("time_type"), left = row.i("time") - DateUtil::openday() - 1;
        bool isMerged = DateUtil::isHeOrOpen();
        bool isForMerged = dayType && row.i("type") == mergedServer;
        // A row with a day is either for servers that have never been merged, or for merged ones. On other servers the
        // day doesn't count.
        bool needsDay = dayType == newServer ? !isMerged : isForMerged && isMerged;
        return needsDay ? std::max(0, left) : 0;
    }
    // The seconds until the day on which the feature opens; 0 if it only needs a level.
    static int64_t secondsLeft(const Value& row) {
        constexpr int64_t secondsPerDay = 86400;
        int days = daysLeft(row);
        return days ? days * secondsPerDay - DateUtil::getMiaoNum() : 0;
    }
    // The index of the first feature that is locked, or -1 when all are open.
    static int next() {
        for (size_t i = 0; i < all().size(); ++i)
            if (isLocked(all()[i])) return static_cast<int>(i);
        return -1;
    }
};

// Shows a picture from the server. Without a name the loader is hidden.
void load(UILoader& picture, const std::string& name) {
    if (!name.empty()) picture.load(UrlManager::getKqiQiImg(name));
    picture.visible(!name.empty());
}

// The level that a feature needs, such as "60级", or "2转" for rebirths.
std::string levelText(const Value& row) {
    constexpr int32_t firstRebirth = 1000;
    int32_t level = row.i("show_level");
    return std::to_string(level % 1000) + (level > firstRebirth ? "转" : "级");
}

struct xgnlistItem : kaiqixingongneng_listUI {
    void dataSource(const Value& row) override {
        load(featureIcon, row.s("img3"));
        levelLabel.text(levelText(row));
        featureIcon.gray(Previews::isLocked(row));
    }
};

// The window that shows the features which have opened and those that will. It grows out of the small widget on the
// main screen (KaiQiYouView), and shrinks back into it.
struct XinGongNengView : kaiqixingongnengUI {
    // The tag with which the window shows the feature that has just opened. Without this tag the window shows the next
    // feature that will open.
    static constexpr const char* justOpened = "opened";

    Countdown untilOpen{opensInLabel, DateUtil::getPeriodTimes};
    Value shown;
    const std::string usualLabel = okButton.label();

    XinGongNengView() {
        click(leftButton, [this] { turn(-1); });
        click(rightButton, [this] { turn(1); });
        featureList.selectHandler(then(&XinGongNengView::select));
        featureList.setScrollHandler(then(&XinGongNengView::showArrows));
        untilOpen.overHandler(then([this] { select(featureList.selectedIndex()); }));
        click(okButton, [this] {
            close({});
            if (!Previews::isLocked(shown)) TaskUtil::exeStr(shown.s("open"));
        });
    }
    void show() override {
        constexpr double growSeconds = .3;
        closeOther = false;
        kaiqixingongnengUI::show();
        UIPoint place{x(), y()};
        setPosition(widgetPlace().x, widgetPlace().y);
        scale(.1);
        Tween::to(*this, growSeconds, {.x = place.x, .y = place.y, .scale = 1});
    }
    void startOver() override { featureList.selectedIndex(-1); }
    void opened() override {
        featureList.array<xgnlistItem>(Previews::all());
        bool isSelected = featureList.selectedIndex() >= 0;
        if (isSelected) return select(featureList.selectedIndex());
        int index = Previews::next(), last = static_cast<int>(Previews::all().size()) - 1;
        bool showsJustOpened = std::any_cast<const char*>(&tag) != nullptr;
        if (index > 0 && showsJustOpened) --index;
        tag.reset();
        featureList.choose(index < 0 ? last : index);
        featureList.scrollToIndex(std::max(0, featureList.selectedIndex() - 3));
        doFrameOnce(1, &XinGongNengView::showArrows);
    }
    void close(const std::string& = {}) override {
        constexpr double shrinkSeconds = .4;
        if (!isPopup()) return;
        Taps::leaves(*this);
        Tween::to(*this, shrinkSeconds, {.x = widgetPlace().x, .y = widgetPlace().y, .scale = .01},
                  then([this] { kaiqixingongnengUI::close(); }));
    }
    static UIPoint widgetPlace() { return {StageObj::startWidth - 60 - UILayout::getOff(), 180}; }
    void turn(int pages) {
        if (ScrollBar* bar = featureList.scrollBar()) bar->value(bar->value() + pages * featureList.width());
    }
    // Shows an arrow for each direction into which the list can be scrolled.
    void showArrows() {
        const ScrollBar* bar = featureList.scrollBar();
        showIf(bar && bar->value() > 1, leftButton);
        showIf(bar && bar->value() < bar->max(), rightButton);
    }
    // Shows the feature that the player has selected in the list. If the feature is open for him, the button leads him
    // to it.
    void select(int index) {
        const Value* row = featureList.getItem<Value>(index);
        if (!row) return;
        shown = *row;
        load(titleImage, shown.s("panel_tip"));
        load(helpImage, shown.s("img2"));
        modelView.show(shown.s("img1"));
        nameLabel.text(shown.s("name"));
        descriptionLabel.text(shown.s("desc"));
        // Some features open on a certain day. Until then the window shows how much time is left.
        int64_t secondsLeft = Previews::secondsLeft(shown);
        showIf(secondsLeft, opensInLabel);
        if (secondsLeft) untilOpen.start(secondsLeft);
        else untilOpen.stop();
        std::string place = TaskUtil::getStrName(shown.s("open"));
        bool leadsThere = !Previews::isLocked(shown) && !place.empty();
        okButton.label(leadsThere ? place : usualLabel);
    }
};
const Registered<XinGongNengView> preview("kaiqixingongneng");
const OfferAs previewRules[] = {
    {"XinGongNengView.needOpen", [](Value row) { return Previews::daysLeft(row) > 0; }},
    {"XinGongNengView.getCurrlvlObj",
     []() -> Value {
         int next = Previews::next();
         if (next < 0) return {};
         Value row = Previews::all()[static_cast<size_t>(next)];
         row.set("id", next);
         return row;
     }},
};

// The widget below the name of the map, which shows the next feature that will open. It is hidden when all are open.
struct KaiQiYouView : kaiqi_youUI {
    KaiQiYouView() {
        click(previewButton, [] { UIopenManager::Open({"kaiqixingongneng"}); });
        addEvent({Events::playerlvlup, Events::renturnchangetranlvl}, [this] {
            upDateView();
            announce();
        });
        addEvent(Events::upyoushangbtn, &KaiQiYouView::upDateView);
        upDateView();
    }
    void upDateView() {
        int next = Previews::next();
        for (const auto& part : children()) part->visible(next >= 0);
        if (next < 0) return;
        const Value& row = Previews::all()[static_cast<size_t>(next)];
        load(featureIcon, row.s("img3"));
        nameLabel.text(row.s("name"));
        conditionLabel.text(conditionOf(row));
    }
    // Returns a text that says what the player still lacks for a feature: days, rebirths or levels.
    static std::string conditionOf(const Value& row) {
        constexpr int32_t firstRebirth = 1000;
        int days = Previews::daysLeft(row), level = row.i("show_level");
        if (days == 1) return language(Texts::tomorrow);
        if (days) return std::to_string(days) + "天后开启";
        if (level > firstRebirth) return levelText(row) + "开启";
        return "再升" + std::to_string(level - myself().lvl) + "级开启";
    }
    // Called when the player has reached a new level. If a feature opens with this level, the window shows it once. But
    // if the first feature in the table opens before level 20, the player is led to it, and the window never opens by
    // itself.
    void announce() {
        constexpr int32_t earlyLevel = 20;
        const auto& features = Previews::all();
        if (features.empty()) return;
        int32_t firstLevel = features[0].i("show_level"), level = myself().uselvl();
        if (firstLevel < earlyLevel && firstLevel == myself().lvl) leadToFirst();
        auto opensNow = [&](const Value& row) { return row.b("autoshow") && row.i("show_level") == level; };
        if (firstLevel <= earlyLevel || lastShowLvl == level || !any(features, opensNow)) return;
        lastShowLvl = level;
        showOpened();
    }
    void leadToFirst() {
        if (takeTurn(Turn::Offer, then(&KaiQiYouView::leadToFirst))) TaskUtil::exeStr(Previews::all()[0].s("open"));
    }
    void showOpened() {
        if (!takeTurn(Turn::Offer, then(&KaiQiYouView::showOpened))) return;
        NewSoundControl::getInstance().playAudio("gnopen");
        UIopenManager::Open(
            {.type = "kaiqixingongneng", .action = MenuParams::OPEN, .tag = XinGongNengView::justOpened});
    }

    int32_t lastShowLvl = -1;  // the last level for which the window has opened by itself
};
const Registered<KaiQiYouView> widget;
const Offer<&KaiQiYouView::upDateView> widgetForScripts;
const OfferAs announced[] = {
    {"XinGongNengView.lastShowLvl", &KaiQiYouView::lastShowLvl},
    {"XinGongNengView.lastShowLvl=", [](int32_t level) { session<KaiQiYouView>().lastShowLvl = level; }},
};

// For scripts: reports the buttons at the upper right that the player can use, as soon as his main task is known.
struct OpenButtons : BaseControl {
    OpenButtons() {
        reply(listTasks, [this] { doFrameOnce(1, &OpenButtons::report); });
    }
    // The id of a button's row is its condition. Up to 500 it is a level. Above 600 its last three digits are a number
    // of rebirths. Above 11000 it is the id of a main task. The ids from 10000 to 11000 have no condition.
    static bool isOpen(int32_t row) {
        constexpr int32_t lastLevel = 500, firstRebirth = 600, firstWithoutCondition = 10000, firstTask = 11000;
        if (row > firstTask) return session<TaskDataManager>().getTaskid() >= row;
        if (row >= firstWithoutCondition) return true;
        if (row > firstRebirth) return myself().trangeLvl >= row % 1000;
        return row <= lastLevel && myself().lvl >= row;
    }
    void report() {
        constexpr int upperRight = 2;
        for (const Value::Field& feature : table("newdialog").fields())
            if (feature.value.i("type") == upperRight && isOpen(feature.key.i()))
                SendEvent(Events::showyoushangbut, upperRight, feature.value.s("exe"));
    }
};
const Controller<OpenButtons> openButtons;
const OfferAs reportsAgain("NewbieOpenControl.initOpen", &OpenButtons::report);

}  // namespace
