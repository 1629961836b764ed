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

// What the game opens for the player one day, from the first on: the rows of the table "kaiqitishi".
struct Previews : Owner {
    std::vector<Value> rows;

    Previews() {
        for (int32_t id : rowIds(table("kaiqitishi"))) rows.push_back(table("kaiqitishi")[id]);
    }
    static const std::vector<Value>& all() { return session<Previews>().rows; }
    // His level and the day of the server don't allow it yet.
    static bool isLocked(const Value& row) { return myself().uselvl() < row.i("show_level") || daysLeft(row) > 0; }
    static int daysLeft(const Value& row) {  // 0 when only a level is missing
        int32_t kind = row.i("time_type"), left = row.i("time") - DateUtil::openday() - 1;
        bool counts = kind == 1 ? !DateUtil::isHeOrOpen() : kind && row.i("type") == 2 && DateUtil::isHeOrOpen();
        return counts ? std::max(0, left) : 0;
    }
    static int64_t secondsLeft(const Value& row) {  // until that day begins
        constexpr int64_t day = 86400;
        return daysLeft(row) ? daysLeft(row) * day - DateUtil::getMiaoNum() : 0;
    }
    static int next() {  // the first that is locked; -1 when all are open
        for (size_t i = 0; i < all().size(); ++i)
            if (isLocked(all()[i])) return static_cast<int>(i);
        return -1;
    }
};

void load(UILoader& picture, const std::string& name) {
    if (!name.empty()) picture.load(UrlManager::getKqiQiImg(name));
    picture.visible(!name.empty());
}

std::string levelText(const Value& row) {
    int32_t level = row.i("show_level");
    return std::to_string(level % 1000) + (level > 1000 ? "转" : "级");
}

struct xgnlistItem : kaiqixingongneng_listUI {
    void dataSource(const Value& row) override {
        load(img_tb, row.s("img3"));
        lab_gj.text(levelText(row));
        img_tb.gray(Previews::isLocked(row));
    }
};

// What has opened and what will, with a way there. It grows out of the widget below, and flies back into it.
struct XinGongNengView : kaiqixingongnengUI {
    static constexpr const char* justOpened = "opened";  // the tag that shows what has opened instead of what will

    Countdown untilOpen{lab_time, DateUtil::getPeriodTimes};
    Value shown;
    const std::string usualLabel = but_jixu.label();

    XinGongNengView() {
        click(btn_zuo, [this] { turn(-1); });
        click(btn_you, [this] { turn(1); });
        list_gn.selectHandler(then(&XinGongNengView::select));
        list_gn.setScrollHandler(then(&XinGongNengView::showArrows));
        untilOpen.overHandler(then([this] { select(list_gn.selectedIndex()); }));
        click(but_jixu, [this] {
            close({});
            if (!Previews::isLocked(shown)) TaskUtil::exeStr(shown.s("open"));
        });
    }
    void show() override {
        constexpr double grows = .3;
        closeOther = false;
        kaiqixingongnengUI::show();
        UIPoint middle{x(), y()};
        setPosition(widgetPlace().x, widgetPlace().y);
        scale(.1);
        Tween::to(*this, grows, {.x = middle.x, .y = middle.y, .scale = 1});
    }
    void startOver() override { list_gn.selectedIndex(-1); }
    void opened() override {
        list_gn.array<xgnlistItem>(Previews::all());
        if (list_gn.selectedIndex() >= 0) return select(list_gn.selectedIndex());
        int next = Previews::next(), last = static_cast<int>(Previews::all().size()) - 1;
        if (next > 0 && std::any_cast<const char*>(&tag)) --next;
        tag.reset();
        list_gn.choose(next < 0 ? last : next);
        list_gn.scrollToIndex(std::max(0, list_gn.selectedIndex() - 3));
        doFrameOnce(1, &XinGongNengView::showArrows);
    }
    void close(const std::string& = {}) override {
        constexpr double shrinks = .4;
        if (!isPopup()) return;
        Taps::leaves(*this);
        Tween::to(*this, shrinks, {.x = widgetPlace().x, .y = widgetPlace().y, .scale = .01},
                  then([this] { kaiqixingongnengUI::close(); }));
    }
    static UIPoint widgetPlace() { return {StageObj::startWidth - 60 - UILayout::getOff(), 180}; }
    void turn(int pages) {
        if (ScrollBar* bar = list_gn.scrollBar()) bar->value(bar->value() + pages * list_gn.width());
    }
    // They go by how far the list is dragged, which may be half a row.
    void showArrows() {
        const ScrollBar* bar = list_gn.scrollBar();
        showIf(bar && bar->value() > 1, btn_zuo);
        showIf(bar && bar->value() < bar->max(), btn_you);
    }
    void select(int index) {
        const Value* row = list_gn.getItem<Value>(index);
        if (!row) return;
        shown = *row;
        load(biaoti, shown.s("panel_tip"));
        load(shuoming, shown.s("img2"));
        lab_tx.show(shown.s("img1"));
        lab_name.text(shown.s("name"));
        lab_1.text(shown.s("desc"));
        int64_t left = Previews::secondsLeft(shown);
        showIf(left, lab_time);
        left ? untilOpen.start(left) : untilOpen.stop();
        std::string place = TaskUtil::getStrName(shown.s("open"));
        but_jixu.label(Previews::isLocked(shown) || place.empty() ? usualLabel : place);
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

// The next feature, under the name of the map. It goes when all are open.
struct KaiQiYouView : kaiqi_youUI {
    KaiQiYouView() {
        click(btn_di, [] { UIopenManager::Open({"kaiqixingongneng"}); });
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
        load(img_tb, row.s("img3"));
        lab_mc.text(row.s("name"));
        int days = Previews::daysLeft(row), level = row.i("show_level");
        if (days) lab_dj.text(days == 1 ? language(Texts::tomorrow) : std::to_string(days) + "天后开启");
        else if (level > 1000) lab_dj.text(levelText(row) + "开启");
        else lab_dj.text("再升" + std::to_string(level - myself().lvl) + "级开启");
    }
    // Once for each level. A game that opens its first feature early leads there, and tells of all others in other
    // ways.
    void announce() {
        constexpr int32_t early = 20;
        if (Previews::all().empty()) return;
        const Value& first = Previews::all()[0];
        if (first.i("show_level") < early && first.i("show_level") == myself().lvl) leadToFirst();
        int32_t level = myself().uselvl();
        bool isNew =
            any(Previews::all(), [&](const Value& row) { return row.b("autoshow") && row.i("show_level") == level; });
        if (isNew && first.i("show_level") > early && lastShowLvl != level) {
            lastShowLvl = level;
            showOpened();
        }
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

    int32_t lastShowLvl = -1;  // of which he was told
};
const Registered<KaiQiYouView> widget;
const Offer<&KaiQiYouView::upDateView> widgetForScripts;
const OfferAs announced[] = {
    {"XinGongNengView.lastShowLvl", &KaiQiYouView::lastShowLvl},
    {"XinGongNengView.lastShowLvl=", [](int32_t level) { session<KaiQiYouView>().lastShowLvl = level; }},
};

// For scripts: which buttons of the second kind are open, as soon as the main task is known.
struct OpenButtons : BaseControl {
    OpenButtons() {
        reply(listTasks, [this] { doFrameOnce(1, &OpenButtons::tell); });
    }
    // A row's number says from which level, rebirth or main task on.
    static bool isOpen(int32_t row) {
        constexpr int32_t levels = 500, rebirths = 600, always = 10000, tasks = 11000;
        if (row > tasks) return session<TaskDataManager>().getTaskid() >= row;
        if (row >= always) return true;
        return row > rebirths ? myself().trangeLvl >= row % 1000 : row <= levels && myself().lvl >= row;
    }
    void tell() {
        constexpr int kind = 2;
        for (const Value::Field& feature : table("newdialog").fields())
            if (feature.value.i("type") == kind && isOpen(feature.key.i()))
                SendEvent(Events::showyoushangbut, kind, feature.value.s("exe"));
    }
};
const Controller<OpenButtons> openButtons;
const OfferAs tellsAgain("NewbieOpenControl.initOpen", &OpenButtons::tell);

}  // namespace
