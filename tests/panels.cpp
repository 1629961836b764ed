#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UserData.h"
#include "Instead.h"
#include "kit.h"
#include "log.h"
#include "panelUI.h"
#include "screens/hooks.h"
#include "screens/panels/events.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"

namespace {

// Whether the rules of the test window allow the player to open it and its third tab. The red dot of its second tab is
// on at the same time.
bool isAllowed = true;

// A window with three tabs, registered like the windows of the game. It records in `seen` with which tab and tag it was
// opened.
struct TriedView : panelUI {
    TabPane& tabs = add<TabPane>();
    std::string seen;

    TriedView() { tabs.addBtnArr({&btn_1, &btn_2, &btn_3}); }
    void show() override {
        panelUI::show();
        tabs.setindex(index, true);
        auto* text = std::any_cast<std::string>(&tag);
        seen += std::to_string(index) + (text ? *text : "") + " ";
    }
};
const Registered<TriedView> tried("tried"), another("another"), beside("zhenbaotishi", BesideTheWorld);

struct NoWindow : View {};
const Registered<NoWindow> noWindow("nowindow");

const OpenRule rule("tried", [] {
    if (!isAllowed) alertLanguage(5);
    return isAllowed;
});
const OpenRule tabRule("tried", 2, [] { return isAllowed; });
const RedDot dot("tried", 1, [] { return isAllowed; });

struct PackagePanels : Kit {
    std::string heard;  // "+" when the main screen was asked to show the tasks, "-" when to hide them

    PackagePanels() {
        isAllowed = true;
        ErrorUtil::langs = {};
        ErrorUtil::isLoaded = false;
        addRows("newdialog", R"({"99": {"exe": "btn_tried", "mokuai_name": "tried,x", "open_lvl": 30,
                                        "table_day": [2, 0, 9], "table_lvl": [0, 0, 50]}})");
        addRows("t_truck", R"({"100000500": {"name": "初入江湖"}})");
        myself().lvl = 30;
        day(2);
        session<UserData>().addEvent(Events::mobiletask_show, [heard = &heard](bool on) { *heard += on ? "+" : "-"; });
    }
    ~PackagePanels() override { GlobalConfig::restTime(); }

    // Sets the day since the server was opened: 1 is the first one.
    static void day(int number) {
        DateUtil::openData().opendate = 20240301;
        GlobalConfig::serverTime((DateUtil::getOpenD() + (number - 1) * 86400) * 1000);
    }
    static TriedView* view(const char* key = "tried") { return static_cast<TriedView*>(UIopenManager::getDiaog(key)); }
    // The texts of the short messages on the screen. Removes them.
    std::string takeToasts() {
        frame();
        std::string texts;
        Node3D* stack = dialogs.getTextBox().getChildByName("NewsErrAlert");
        for (auto& line : stack ? stack->children() : std::vector<std::shared_ptr<Node3D>>())
            for (auto& part : line->children())
                if (auto* label = dynamic_cast<UILabel*>(part.get())) texts += label->text() + " ";
        if (stack) stack->removeSelf();
        return texts;
    }
};

// Open() opens a window, or closes it if it is open. With MenuParams::OPEN it stays open and shows another tab.
TEST_F(PackagePanels, OpenToggleAndClose) {
    EXPECT_EQ(view(), nullptr);
    UIopenManager::Open({"tried"});
    ASSERT_TRUE(view());
    EXPECT_EQ(view()->name, "tried");
    UIopenManager::Open({"tried"});
    EXPECT_FALSE(UIopenManager::isOpen("tried")) << "the second call has closed it";
    UIopenManager::Open({"tried", 1, MenuParams::OPEN, std::string("tag")});
    UIopenManager::Open({"tried", 0, MenuParams::OPEN});
    EXPECT_EQ(view()->seen, "0 1tag 0 ") << "the tabs and tags with which it was shown";

    UIopenManager::Open({"another", 0, MenuParams::CLOSE});
    EXPECT_TRUE(UIopenManager::getDiaog("another")) << "it was created, so that other windows find it";
    EXPECT_FALSE(UIopenManager::isOpen("another"));
    UIopenManager::Open({"another"});
    EXPECT_FALSE(UIopenManager::isOpen("tried")) << "one window at a time";
    UIopenManager::Open({.type = "zhenbaotishi", ._isCloseOther = false});
    EXPECT_TRUE(UIopenManager::isOpen("another"));
    EXPECT_EQ(heard, "-+-") << "the tasks beside the world are hidden while a window is open";
    UIopenManager::closeDialog("another");
    EXPECT_EQ(heard, "-+-+") << "the window \"zhenbaotishi\" doesn't hide the tasks";

    // A key of a class that is no window is logged, an unknown key does nothing.
    expectLog("nowindow");
    UIopenManager::Open({"nowindow"});
    UIopenManager::Open({"nobody's"});
}

TEST_F(PackagePanels, TabsShowWhatWaitsBehindThem) {
    UIopenManager::Open({"tried"});
    for (bool on : {true, false, true}) {
        isAllowed = on;
        seconds(.5);
        EXPECT_EQ(hasTarget(view()->btn_2), on);
    }
    EXPECT_FALSE(hasTarget(view()->btn_1)) << "this tab has no red dot";
}

// A window stays closed, and a message says why, if the player's level, the day or a rule of the feature forbids it.
TEST_F(PackagePanels, AskBeforeTheyOpen) {
    struct Case {
        const char* what;
        void (*prepare)();
        int tab;
        const char* toast;
    };
    static bool hasButton;
    hasButton = true;
    Instead bar(Hooks::isHaveOpenBut, [](const std::string&) { return hasButton; });
    const Case cases[] = {
        {"level", [] { myself().lvl = 29; }, 0, "15007 "},
        {"day", [] { day(1); }, 0, "20040 "},
        {"tab's day", [] {}, 2, "20040 "},
        {"tab's level", [] { day(9); }, 2, "15007 "},
        {"rule", [] { isAllowed = false; }, 0, "5 "},
        {"no button", [] { hasButton = false; }, 0, ""},
    };
    for (const Case& c : cases) {
        game = nullptr;
        game = std::make_unique<Session>();
        day(2);
        isAllowed = true;
        myself().lvl = 30;
        c.prepare();
        UIopenManager::Open({"tried", c.tab});
        EXPECT_FALSE(UIopenManager::isOpen("tried")) << c.what;
        EXPECT_EQ(takeToasts(), c.toast) << c.what;
    }
}

// The requirement of a feature is stored as a single number: a level, from 1000 on a level of the second kind, from
// 10000 on a number of rebirths, or the number of a main task that must be finished.
TEST_F(PackagePanels, LevelsAreReadInOneWay) {
    constexpr int finishedTask = 100000400, laterTask = 100000500;
    ErrorUtil::langs.set("15008", "先完成{0}");  // "finish {0} first"
    auto& mainTasks = session<TaskDataManager>().getTaskType(TaskTrackItemVO::T_truck);
    mainTasks = {{.tID = finishedTask}};
    PlayerData& me = myself();
    me.lvl = 60;
    me.trangeLvl = 5;  // the level of the second kind
    me.lunlvl = 2;     // the rebirths
    const std::pair<int, bool> cases[] = {{0, true},      {60, true},           {61, false},       {1000, false},
                                          {1005, true},   {1006, false},        {10000, true},     {10002, true},
                                          {10003, false}, {finishedTask, true}, {laterTask, false}};
    for (auto [level, reached] : cases) EXPECT_EQ(reachLvl(level, Silently), reached) << level;
    reachLvl(laterTask, Aloud);
    EXPECT_EQ(takeToasts(), "先完成初入江湖 ");
    mainTasks.clear();
    EXPECT_TRUE(reachLvl(laterTask, Silently)) << "all main tasks are finished";
}

// A condition that a window watches mustn't show messages, because it is evaluated again and again.
TEST_F(PackagePanels, WhatIsOnlyLookedUpSpeaksToNobody) {
    UIopenManager::Open({"tried"});
    expectLog("a rule that is only asked speaks:,15007");
    follow(*view(), [] { return reachLvl(99, Aloud); }).tell([](bool) {});
    seconds(.5);
}

// The third tab requires day 9 and level 50, so a tap on it does nothing before.
TEST_F(PackagePanels, TabsAskToo) {
    UIopenManager::Open({"tried"});
    frame();
    TriedView& panel = *view();
    tap(panel.btn_2);
    EXPECT_EQ(panel.tabs.index(), 1);
    tap(panel.btn_3);
    EXPECT_EQ(panel.tabs.index(), 1);
    EXPECT_TRUE(panel.btn_2.selected());
    EXPECT_FALSE(panel.btn_3.selected());
    day(9);
    myself().lvl = 50;
    tap(panel.btn_3);
    EXPECT_EQ(panel.tabs.index(), 2);
    EXPECT_TRUE(RedDot::isOn("tried") && RedDot::isOn("tried", 1) && !RedDot::isOn("tried", 2));
    EXPECT_FALSE(RedDot::isOn("another"));
}

// The second tab opens some days after servers were merged. Before, it is hidden, the third one takes its place, and
// its red dot doesn't count.
TEST_F(PackagePanels, ATabWhoseDayHasntComeLeavesNoGapAndCallsNobody) {
    addRows("newdialog", R"({"99": {"exe": "btn_tried", "mokuai_name": "tried", "suit_day": [0, 3]}})");
    UIopenManager::Open({"tried"});
    TriedView& panel = *view();
    double second = panel.btn_2.x(), third = panel.btn_3.x();
    panel.tabs.refreashButton();
    EXPECT_FALSE(panel.btn_2.visible());
    EXPECT_EQ(panel.btn_3.x(), second);
    EXPECT_FALSE(RedDot::isOn("tried")) << "the player couldn't find the tab with the red dot";
    DateUtil::openData().hedate = 20240229;
    panel.tabs.refreashButton();
    EXPECT_TRUE(panel.btn_2.visible());
    EXPECT_EQ(panel.btn_3.x(), third);
    DateUtil::openData().hedate = 0;
}

// A window that belongs to a figure in the scene closes when the player is more than eight cells away from it.
TEST_F(PackagePanels, CloseWhenWhomTheyBelongToIsFar) {
    static bool near;
    near = true;
    Instead world(Hooks::isInview, [](int64_t, int cells) { return near && cells == 8; });
    UIopenManager::Open({"zhenbaotishi"});
    UIopenManager::addDisclose(77, "zhenbaotishi");
    frame(61);
    EXPECT_TRUE(UIopenManager::isOpen("zhenbaotishi"));
    near = false;
    frame(61);
    EXPECT_FALSE(UIopenManager::isOpen("zhenbaotishi"));
}

}  // namespace
