#include "Bag.h"
#include "base/amf.h"
#include "combat/events.h"
#include "combat/ProduceingView.h"
#include "combat/StateMap.h"
#include "Deeds.h"
#include "features/chat/JiPinDiaoLuo.h"
#include "features/crossserver/battles/KuaFuTiShiView.h"
#include "features/goals/achievements/messages.h"
#include "features/goals/bar/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/reading.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/alerts/alerts.h"
#include "screens/alerts/FubenJiShiView.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/NewbieControl.h"
#include "script/session.h"
#include "session/hud/RollViews.h"
#include "Tasks.h"
#include "velm/App.h"
#include "velm/Clip.h"
#include "velm/covers.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/List.h"
#include "velm/StageObj.h"
#include "velm/TipManager.h"
#include "velm/UIButton.h"
#include "velm/UILabel.h"
#include "velm/UIMouseMgr.h"
#include "velm/UIProgressBar.h"
#include "velm/View.h"
#include "world/entities/events.h"
#include "world/notices/messages.h"

namespace {

struct MainScreen : Play {
    // All buttons below that one sees, in the order of their drawing.
    static void collect(Node3D& node, std::vector<std::weak_ptr<Node3D>>& buttons) {
        if (!node.visible()) return;
        if (auto* button = dynamic_cast<UIButton*>(&node); button && button->hasClickHandler() && button->mouseEnabled)
            buttons.push_back(node.self());
        for (const auto& child : std::vector(node.children())) collect(*child, buttons);
    }
    // Tells all of them that the part lies on.
    static void expectFree(const UIBase3D& part, UIBase3D& window) {
        std::vector<std::weak_ptr<Node3D>> buttons;
        collect(window, buttons);
        for (const auto& weak : buttons) {
            auto button = std::dynamic_pointer_cast<UIButton>(weak.lock());
            UIPoint at = StageObj::toUI(button->devicePlace(0, 0));
            Rectangle place{at.x, at.y, button->width(), button->height()}, common = areaOf(part).intersection(place);
            EXPECT_EQ(common.height, 0) << button->skin() << " " << button->label();
        }
    }
    // Windows, texts that pass by, menus.
    static int onScreen() {
        int all = 0;
        for (const auto& sheet : DialogManager::current().children()) all += sheet->numChildren();
        for (const auto& texts : DialogManager::current().getTextBox().children()) all += texts->numChildren();
        return all;
    }
    // Some windows go only by their own button.
    static void closeAll() {
        for (const auto& sheet : std::vector(DialogManager::current().children()))
            for (const auto& window : std::vector(sheet->children()))
                if (auto* dialog = dynamic_cast<Dialog*>(window.get())) dialog->close("close");
        DialogManager::current().closeAll();
    }
    // Each one opens something or says why not. What folds or unfolds a part of the screen shows that itself, and so
    // does a potion that is drunk.
    void tryAll(const std::string& part, std::initializer_list<std::string_view> folding = {}) {
        std::vector<std::weak_ptr<Node3D>> buttons;
        collect(the(part), buttons);
        for (const auto& weak : buttons) {
            auto button = std::dynamic_pointer_cast<UIButton>(weak.lock());
            if (!button || !button->scene() || std::ranges::count(folding, button->skin())) continue;
            int before = onScreen();
            DevicePoint middle = button->devicePlace(button->width() / 2, button->height() / 2);
            touch(Input::Press, middle);
            touch(Input::Release, middle);
            seconds(.2);
            EXPECT_GT(onScreen(), before) << part << " " << button->skin();
            closeAll();
            DialogManager::current().getTopBox().removeAllChild();
            seconds(4);
        }
    }
};

TEST_F(MainScreen, OneChoosesWhomToFight) {
    enterGame();
    tap("zhukong/combo_pindao");
    seconds(.3);
    picture("fight_modes");
    tap("youshang_moshi/but_2");
    until("he fights everybody", [] { return myself().fightState == 1; });
    EXPECT_EQ(the<UIButton>("zhukong/combo_pindao").label(), "全体模式");

    server->line.delay = 1000;
    tap("zhukong/combo_pindao");
    tap("youshang_moshi/but_3");
    tapAtOnce("zhukong/combo_pindao");
    seconds(.2);
    EXPECT_FALSE(isShown("youshang_moshi")) << "the mode that he has now isn't the one that he has chosen";
}

TEST_F(MainScreen, AnArrowGoesWithWhatItPointsAt) {
    enterGame();
    session<NewbieView>().showDis(the<UIButton>("zhukong/combo_pindao"), NewbieView::Above);
    waitFor("zhukong/xinshouzhiyin");
    tap("zhukong/qiugai");  // the menu takes its place
    waitForEnd("zhukong/xinshouzhiyin");
    tap("zhukong/qiugai");
    waitFor("zhukong/xinshouzhiyin");
}

TEST_F(MainScreen, AVipLevelCanBeTried) {
    enterGame("test1");
    auto& player = role().get<demo::Player>();
    demo::affect(player, StateVO::VIP_EXPE, 2, 6, player);
    until("he is VIP", [] { return myself().vip == 2; });
    EXPECT_EQ(session<UserData>().vipNum(), 0) << "it brings no privileges";
    waitFor("viptieyan");
    seconds(1);
    picture("vip_trial");
    open("beibao");
    until("it is over", [] { return !myself().vip; });
    seconds(1);
    EXPECT_FALSE(isShown("viptiyanjieshu")) << "he is busy";
    press(Key::Escape);
    waitFor("viptiyanjieshu");
    seconds(.5);
    picture("vip_trial_over");
    EXPECT_EQ(myself().vip, 0);

    constexpr int32_t boss = 500910003;
    demo::OnUse::all().at("vip_trial").does(role(), Value::object({{"value", 2}}), 1);
    until("he tries it again", [] { return myself().vip == 2; });
    demo::did(role(), demo::Deed::Killed, boss);
    until("he has a level of his own", [] { return session<UserData>().vipNum() == 1; });
    EXPECT_EQ(demo::vipOf(role()), 2) << "the lent level is higher, and its time isn't over";
    enterGame();
    seconds(1);
    EXPECT_EQ(demo::vipOf(role()), 2);
    EXPECT_EQ(session<UserData>().vipNum(), 1) << "he keeps the privileges of his own level";
}

TEST_F(MainScreen, StandsOverTheWorld) {
    enterGame("test1");
    seconds(1);
    picture("hud_world");
    tap("xiaoditu/b9iaoti");
    seconds(1);
    picture("hud_map");
    tap("map_di/close");
    seconds(7);
    EXPECT_LT(std::stoi(text("xiaoditu/pos_lab1")), 100) << "the server answers at once";
    tap("xiaoditu/but_dakai");
    tap("zhukong/btn_zhukongyou");
    seconds(1);
    picture("hud_world_menu");
}

TEST_F(MainScreen, WhatComesByItselfKeepsOffTabsAndBars) {
    enterGame("test1");
    open("beibao");
    waitFor("beibaodi");
    UIBase3D* numbers[] = {&session<ZhanLiRollView>(), &session<HeroZhanLiRollView>()};
    for (UIBase3D* number : numbers) static_cast<ZhanLiRollView*>(number)->rollZhanli(5);
    seconds(.5);
    for (UIBase3D* number : numbers) expectFree(*number, the("beibaodi"));
    closeAll();

    auto notice = make<Dialog>();
    notice->setSize(400, 300);
    EXPECT_TRUE(hasRoom(*notice));
    seconds(1);  // the buttons come back
    tap("zhukong/combo_pindao");
    seconds(.1);
    EXPECT_FALSE(hasRoom(*notice)) << "it waits until he has chosen";
    tap("zhukong/combo_pindao");
    EXPECT_TRUE(hasRoom(*notice));
    session<ProduceingView>().show();
    seconds(.1);
    EXPECT_FALSE(hasRoom(*notice)) << "it waits until he has gathered";
}

TEST_F(MainScreen, WhatHeHasGotIsReadToItsEndAndOnNoWindow) {
    enterGrown(60);
    auto& lines = dynamic_cast<UIBase3D&>(*session().getInstanceScript("MobileReceivePromptView"));
    for (const char* panel : {"viptishi", "shiqu", "youjian", "paimaihang"}) {
        open(panel);
        role().get<demo::Bag>().give(4, 12345678);
        until("it is told", [&] { return lines.numChildren() > 0; });
        seconds(.5);
        for (int i = 0; i < lines.numChildren(); ++i) {
            auto& line = dynamic_cast<UILabel&>(*lines.getChildAt(i));
            Rectangle text{lines.x() + line.x(), lines.y() + line.y(), line.textWidth(), line.textHeight()};
            EXPECT_LE(text.right(), StageObj::stageWidth()) << line.text();
            for (const auto& window : openWindows())
                EXPECT_EQ(text.intersection(areaOf(*window)).width, 0) << line.text() << " on " << panel;
        }
        closeAll();
        seconds(4);
    }
}

// He may want to tap again at once, or somewhere else.
TEST_F(MainScreen, MessagesLeaveTheButtonsOfWindowsToBeSeen) {
    enterGrown(60);
    for (const char* panel : {"baozang", "yabiao", "viptishi"}) {
        Alert("一");
        Alert("二");
        Alert("三");
        Alert("四");
        open(panel);
        seconds(1.5);
        auto* messages = DialogManager::current().getTextBox().getChildByName("NewsErrAlert");
        expectFree(dynamic_cast<UIBase3D&>(*messages), DialogManager::current());
        picture(std::string("messages_") + panel);
        closeAll();
        seconds(6);
    }
}

TEST_F(MainScreen, LeavesTheMiddleFreeOnAWidePhone) {
    enterGame("test1", Value::object({{"width", 1600}, {"phone", 1}}));
    seconds(1);
    picture("hud_phone");
}

TEST_F(MainScreen, ADoubleTapOpensAndDoesntCloseAgain) {
    enterGrown(70);
    using Opens = std::pair<std::string, std::string>;  // a button, and what it opens
    auto expectOpen = [&](const Opens& row) {
        tapTwice(row.first);
        seconds(1);
        EXPECT_TRUE(isShown(row.second)) << row.first;
    };
    for (const Opens& row :
         {Opens("zhukong/qiugai", "mobile_zhukong_btn"), {"zhukong/combo_pindao", "youshang_moshi"}}) {
        expectOpen(row);
        tap(row.first);
        waitForEnd(row.second, 1);
    }
    for (const Opens& card : {Opens("user_eq/btn_shuxing", "taozhuang"), {"user_eq/juese_zb/1", "tips"}}) {
        open("juese");
        seconds(1);
        expectOpen(card);
        DialogManager::current().closeAll();
        seconds(1);
    }
    open("shiqu");
    tap("fuzhu/but_zhandou");
    seconds(1);
    expectOpen({"fuzhu_youxi/text_level", "hanghui_cangkutips"});
}

TEST_F(MainScreen, BossesLeadToVipLevelsAndThoseToRewards) {
    enterGame("test1");
    demo::Role& role = Play::role();
    demo::did(role, demo::Deed::Killed, 500910003);
    int64_t before = role.get<demo::Bag>().count(210200002);
    until(
        "he is VIP", [] { return myself().vip == 1; }, 2);
    waitFor("vipshengjitishi");
    tap("vipshengjitishi/but_guanbi");
    until(
        "the portrait says so", [&] { return the<Clip>("zuoshang/clip_v").index() == 1; }, 1);
    EXPECT_TRUE(session<StateMap>().own().contains(StateVO::VIPBUFF));
    tap("zhukong/but_buff");
    seconds(1);
    picture("vip_state");
    tap("zhukong/but_buff");
    seconds(1);
    tap("zuoshang/but_vip");
    seconds(1);
    picture("vip");
    EXPECT_EQ(the<Clip>("VIP_libao/clip_la").index(), 1) << "there is no more to read";
    tap("VIP_libao/btn_lq");
    seconds(1);
    picture("vip_gift");
    EXPECT_EQ(role.get<demo::Bag>().count(210200002), before + 10);
    tap("huodewupin/btn_lq");
    role.get<demo::Bag>().give(1, 200);
    seconds(1);
    tap("VIP_libao/btnbox/item0");  // the page has gone on to the next level
    tap("VIP_libao/btn_lq");
    waitFor("xinxitishi");
    const Value& second = table("VIP")["vip_item"][1]["boss_num"];
    int32_t power = role.record.zhandou;
    demo::did(role, demo::Deed::Killed, second[0].i(), second[1].i());
    until("the next level comes before he answers", [] { return myself().vip == 2; });
    EXPECT_EQ(role.record.zhandou - power, 300 - 100) << "each level is worth what it promises";
    seconds(1);
    confirm();
    until("he has bought what he was asked about", [&] { return role.get<demo::Bag>().count(1) == 200 - 50; });
    tap("vip/btn_duihuan");
    seconds(1);
    picture("privileges");
    tap("vip/close");
    seconds(1);
    tap("vipshengjitishi/but_guanbi");  // it has waited for the window
    tap("zuoshang/btn_bianqiang");
    seconds(1);
    picture("stronger");
    int64_t ingots = role.get<demo::Bag>().count(1);
    tap("bianqiang_2/btn_lq");
    until(
        "reading brings something", [&] { return role.get<demo::Bag>().count(1) == ingots + 30; }, 2);
    waitFor("huodewupin");
    seconds(.5);
    EXPECT_TRUE(the("bianqiang_2/btn_lq").gray()) << "once";
    tap("huodewupin/btn_lq");
    seconds(.5);
    if (isShown("bianqiang_2")) tap("bianqiang_2/close");
    seconds(1);
    tap("mobileSkill/btn_tisheng");
    seconds(.5);
    picture("stronger_ways");
    tap("mobileSkill/btn_tisheng");
    waitForEnd("ketishenglb");

    constexpr int32_t level = 24;
    while (role.record.lvl < level) demo::gainExp(role, 1000);
    until(
        "he has grown", [] { return myself().lvl >= level; }, 2);
    DialogManager::current().closeAll();
    seconds(1);
    DialogManager::current().closeAll();
    tap("zuoshang/btn_bianqiang");
    seconds(.5);
    tap("bianqiang_2/list_fenye/item4");
    seconds(.5);
    picture("stronger_compared");
    EXPECT_EQ(text("bianqiang_bianqiang/lite_item/item0/lab_jindu"), "0%") << "the weakest source stands first";
    tap("bianqiang_2/close");
    demo::gainExp(role, 1100);
    myself().lvl = 10;
    SendEvent(Events::playerlvlup);
    until(
        "he is told of his goal, after his skills and a guild",
        [this] {
            UIopenManager::closeDialog("tuijian");
            return isShown("zuoshang_lingqu/btn_lingqu");
        },
        40);
    DialogManager::current().closeAll();  // new skills tell of themselves as well
    seconds(1);
    tap("zuoshang_tishi");
    seconds(1);
    picture("goal");
    constexpr int32_t hat = 103000101;
    int64_t hats = role.get<demo::Bag>().count(hat);
    Cell stands = role.get<demo::Player>().cell();
    tap("zuoshang_lingqu/btn_lingqu");
    tapMap({stands.x, stands.y - 2});
    until(
        "he has the hat", [&] { return role.get<demo::Bag>().count(hat) > hats; }, 2);
    seconds(2);
    EXPECT_EQ(role.get<demo::Player>().cell(), stands) << "the second tap was for the window that flies to its bar";
    DialogManager::current().closeAll();
    seconds(1);
    tap("kaiqi_you/btn_di");
    seconds(1);
    picture("previews");
}

TEST_F(MainScreen, AGoalWaitsUntilTheBagHasRoom) {
    demo::Role& role = enterGrown(14);
    auto& bag = role.get<demo::Bag>();
    constexpr int32_t oil = 210201082, pile = 999, ticket = 210200113;
    int64_t tickets = bag.count(ticket);
    while (role.record.lvl < 15) demo::gainExp(role, 1000);
    waitFor("zuoshang_lingqu");  // it claims by itself
    open("mobileChat");
    seconds(6);  // he puts on what he has grown into, which makes room
    EXPECT_TRUE(isShown("zuoshang_lingqu")) << "it waits while he writes";
    while (bag.add(oil, pile, Came::Silent)) {}
    UIopenManager::closeDialog("mobileChat");
    waitForEnd("zuoshang_lingqu");
    seconds(1);
    EXPECT_EQ(bag.count(ticket), tickets);
    bag.spend(oil, pile);
    seconds(2);  // there is room for the reward of a task as well
    closeAll();
    constexpr int32_t goal = 104;
    tap("zuoshang_tishi");
    waitFor("zuoshang_lingqu");
    role.send(listGoals, std::vector<ReachedGoal>{{goal, 1}});
    waitForEnd("zuoshang_lingqu", 2);  // an answer that was late: it has been taken
    role.send(listGoals, std::vector<ReachedGoal>{{goal, 0}});
    seconds(1);
    tap("zuoshang_tishi");
    until("he has what the goal brings", [&] { return bag.count(ticket) == tickets + 5; });
}

TEST_F(MainScreen, RewardsAreToldAboveAFight) {
    constexpr int32_t goal = 104, ticket = 210200113;  // whose colour has a frame around the slot
    demo::Role& role = enterGrown(30);
    role.send(listGoals, std::vector<ReachedGoal>{{goal, 0}});  // its bar leaves little room
    seconds(1);
    closeAll();
    tap("mobile_shang/btn_guaji");
    seconds(2);
    role.get<demo::Bag>().give(ticket, 1, Came::Reward);
    waitFor("huodewupin", 2);
    seconds(.1);
    EXPECT_GT(the<Dialog>("huodewupin").y(), 0) << "it isn't out of sight";
    for (const char* panel : {"beibao", "strong"}) {  // one leads to the other
        open(panel);
        waitForEnd("huodewupin", 1);
        role.get<demo::Bag>().give(ticket, 1, Came::Reward);
        waitFor("huodewupin", 2);
    }
}

// Other games than the demo open their first feature early, and lead there.
TEST_F(MainScreen, AFeatureThatOpensWaitsItsTurn) {
    start(Value::object({{"userid", "test1"}}));
    waitFor("chuangjue");
    Value bag = Value::object({{"show_level", 3}, {"open", "<mb>beibao,背包,0</mb>"}});
    Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{"kaiqitishi", Value::object({{"1", bag}})}})));
    tap("chuangjue/btn_jr");
    waitFor("huanying");
    seconds(1);
    while (role().record.lvl < 3) demo::gainExp(role(), 1000);
    seconds(2);
    EXPECT_FALSE(isShown("beibao")) << "he is still being greeted";
    UIMouseMgr::stage.send(UIEvent::showTip, std::string("青溪村的弟子"));
    UIopenManager::closeDialog("huanying");
    seconds(2);
    EXPECT_FALSE(isShown("beibao")) << "he reads a tip";
    App::tip->closeAll();
    waitFor("beibao");
}
TEST_F(MainScreen, WhatHasJustOpenedIsShown) {
    start(Value::object({{"userid", "test1"}}));
    waitFor("chuangjue");
    Value later = Value::object({{"name", "坐骑"}, {"show_level", 21}});
    Value opens = Value::object({{"name", "翅膀"}, {"show_level", 22}, {"autoshow", 1}});
    Value last = Value::object({{"name", "赛季"}, {"show_level", 40}});
    replaceTable("kaiqitishi", Value::object({{"1", later}, {"2", opens}, {"10", last}}));
    tap("chuangjue/btn_jr");
    waitForScene(MAP_VILLAGE);
    while (role().record.lvl < 22) demo::gainExp(role(), 1000);
    until(
        "he is told",
        [&] {
            if (!isShown("kaiqixingongneng")) closeAll();  // first come other news of a level
            return isShown("kaiqixingongneng");
        },
        60);
    EXPECT_EQ(text("kaiqixingongneng/lab_name"), "翅膀") << "not what comes next";
}
TEST_F(MainScreen, AGameMayTellOfNoFeatureAhead) {
    start(Value::object({{"userid", "test1"}}));
    waitFor("chuangjue");
    replaceTable("kaiqitishi", {});
    tap("chuangjue/btn_jr");
    waitForScene(MAP_VILLAGE);
    while (role().record.lvl < 3) demo::gainExp(role(), 1000);
    seconds(1);
    EXPECT_FALSE(isShown("kaiqi_you/lab_mc"));
}

// Whoever fights finds something better again and again.
TEST_F(MainScreen, WavesAreToldBesideAnOffer) {
    constexpr int32_t shoes = 105000001;
    enterGame("test1");
    role().get<demo::Bag>().give(shoes, 1);
    waitFor("shengji");
    auto& wave = session<FubenJiShiView>();
    wave.showText(12);
    alertView(Banner::WL_Boss, 200);
    seconds(1);
    picture("wave");
    EXPECT_GT(wave.y(), 0) << "it isn't out of sight";
    EXPECT_GT(dynamic_cast<UIBase3D&>(*DialogManager::current().getTopBox().getChildByName("WL_Boss")).y(), 0);
}

TEST_F(MainScreen, KeysGoFromPanelToPanelAndCloseTheirOwn) {
    enterGame("test1");
    press(Key{'B'});
    waitFor("beibaodi");
    press(Key{'M'});
    waitFor("map_di");
    waitForEnd("beibaodi", 1);
    press(Key{'M'});
    waitForEnd("map_di", 1);

    press(Key{'B'});
    tap("user_eq/juese_zb/1");
    waitFor("tips");
    press(Key{'B'});
    waitForEnd("beibaodi", 1);
    EXPECT_FALSE(isShown("tips"));

    press(Key{'B'});
    waitFor("beibaodi");
    MyAlert("?");
    for (char key : {'B', 'M'}) press(Key{key});
    seconds(.5);
    EXPECT_TRUE(isShown("beibaodi")) << "a question lies over it";
    EXPECT_FALSE(isShown("map_di"));
}

TEST_F(MainScreen, WhatHasACountdownGoesByItself) {
    enterGame("test1");
    constexpr int32_t sword = 101000001;
    KuaFuTiShiView::show(KuaFuTiShiView::Left);
    showRareDrop("云中剑", "青溪林", "哥布林", sword);
    seconds(1);
    open("beibao");
    waitFor("beibao");
    press(Key::Escape);
    waitForEnd("beibao", 2);
    picture("hud_countdowns");
    for (const char* popup : {"kuafu_3v3_pipei1", "jipindiaoluo"}) {
        EXPECT_TRUE(isShown(popup)) << popup;
        waitForEnd(popup, 15);
    }
}

TEST_F(MainScreen, WhatOneDoesIsAnAchievement) {
    enterGame("test1");
    demo::Role& role = Play::role();
    demo::did(role, demo::Deed::Killed, 500910003);
    seconds(1);
    UIopenManager::Open({"chengjiu"});
    seconds(1);
    picture("achievements");
    int64_t before = role.get<demo::Bag>().count(210200010);
    auto& first =
        dynamic_cast<View&>(*the<List>("chengjiu_item1/list_chengjiu").getCell(0));  // what waits stands first
    DevicePoint take = first.getComp("but_lq")->devicePlace(20, 20);
    touch(Input::Press, take);
    touch(Input::Release, take);
    until(
        "he has the scrolls", [&] { return role.get<demo::Bag>().count(210200010) == before + 3; }, 2);
    seconds(1);  // the client has asked for the new list
    role.send(listAchievements, Achievements{0, {{2, 0, {{1, {{1, 0, 0}}}}}, {1, 0, {{1, {{2, 0, 0}, {1, 0, 2}}}}}}});
    until("the second one is next, wherever a server tells of it",
          [] { return session<TaskDataManager>().nextAchievement == 2; });
}

TEST_F(MainScreen, TheBarTellsWhatIsOnAndHowLongItLasts) {
    demo::Role& role = enterGrown(20);
    tap("xiaoditu/but_dakai");
    seconds(1);
    picture("hud_bar");
    auto& wait = the<UIProgressBar>("youshang/jizhanboss_bar");
    EXPECT_EQ(wait.value(), 1) << "the boss is there";
    role.send(returnTimeChanged, role.server.seconds() + 300);
    seconds(2);
    EXPECT_NEAR(wait.value(), .5, .05);

    tap("shouchong_tips/but_guanbi");
    seconds(2);
    EXPECT_FALSE(isShown("shouchong_tips"));
    myself().lvl = 30;
    SendEvent(Events::playerlvlup);
    waitFor("xingchen1");  // the constellations come by themselves
    DialogManager::current().closeAll();
    waitForEnd("shengji");  // what he may wear now is offered above it
    tap("shouchong_tips");
    waitFor("shoucicongzhi");
    DialogManager::current().closeAll();

    setDay(role, 10);
    waitFor("yugao");
    tap("yugao/but_guanbi");
    seconds(1);
    picture("hud_bar_grown");
    tap("youshang/btn_gongneng");
    waitFor("yugao");
}

// What one can't see isn't in the way of a finger either.
TEST_F(MainScreen, WhoWantsToSeeTheWorldIsLeftAloneByHisTasks) {
    constexpr int32_t temple = 10901, village = 10100;
    demo::Role& role = enterGrown(40);
    auto travel = [&](int32_t scene) {
        role.get<demo::Player>().travel(scene, {8, 20});
        waitForScene(scene);
        seconds(1);
    };
    tap("xiaoditu/btn_jingjian");
    waitForEnd("renwuyindao", 2);
    open("beibao");
    seconds(1);
    press(Key::Escape);
    waitForEnd("beibao", 2);
    seconds(1);
    EXPECT_FALSE(isShown("renwuyindao")) << "behind a window that was closed";
    travel(temple);
    tap("xiaoditu/btn_jingjian");
    seconds(2);
    EXPECT_FALSE(isShown("renwuyindao")) << "over what guides through the temple";
    travel(village);
    EXPECT_TRUE(isShown("renwuyindao"));
}

TEST_F(MainScreen, EveryButtonOpensSomethingOrSaysWhyNot) {
    enterGame("test1");
    seconds(1);
    tryAll("zuoshang");
    tryAll("mobile_shang", {"png.mobile.btn_guaji", "png.skill.210200001", "png.skill.210200002"});
    if (isShown("xiaoditu/but_dakai")) tap("xiaoditu/but_dakai");
    tryAll("youshang");
}

}  // namespace
