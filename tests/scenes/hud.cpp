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

// The buttons, bars and notices that lie over the game world.
struct MainScreen : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto claimVipGiftButton = "VIP_libao/btn_lq";
    static constexpr auto firstVipLevel = "VIP_libao/btnbox/item0";
    static constexpr auto moreVipTextArrow = "VIP_libao/clip_la";
    static constexpr auto bagPage = "beibaodi";
    static constexpr auto strongerWindow = "bianqiang_2";
    static constexpr auto claimStrongerGiftButton = "bianqiang_2/btn_lq";
    static constexpr auto closeStrongerButton = "bianqiang_2/close";
    static constexpr auto fifthStrongerTab = "bianqiang_2/list_fenye/item4";
    static constexpr auto weakestSourceLabel = "bianqiang_bianqiang/lite_item/item0/lab_jindu";
    static constexpr auto achievementList = "chengjiu_item1/list_chengjiu";
    static constexpr auto fightSettingsTab = "fuzhu/but_zhandou";
    static constexpr auto levelMenuButton = "fuzhu_youxi/text_level";
    static constexpr auto choiceMenu = "hanghui_cangkutips";
    static constexpr auto welcomeWindow = "huanying";
    static constexpr auto previewsButton = "kaiqi_you/btn_di";
    static constexpr auto previewLabel = "kaiqi_you/lab_mc";
    static constexpr auto newFeatureWindow = "kaiqixingongneng";
    static constexpr auto newFeatureLabel = "kaiqixingongneng/lab_name";
    static constexpr auto strongerMenu = "ketishenglb";
    static constexpr auto mapWindow = "map_di";
    static constexpr auto closeMapButton = "map_di/close";
    static constexpr auto strongerMenuButton = "mobileSkill/btn_tisheng";
    static constexpr auto autoFightButton = "mobile_shang/btn_guaji";
    static constexpr auto globeMenu = "mobile_zhukong_btn";
    static constexpr auto taskList = "renwuyindao";
    static constexpr auto equipmentOffer = "shengji";
    static constexpr auto settingsWindow = "shiqu";
    static constexpr auto firstRechargeHint = "shouchong_tips";
    static constexpr auto closeFirstRechargeHintButton = "shouchong_tips/but_guanbi";
    static constexpr auto firstRechargeWindow = "shoucicongzhi";
    static constexpr auto setWindow = "taozhuang";
    static constexpr auto itemTip = "tips";
    static constexpr auto setButton = "user_eq/btn_shuxing";
    static constexpr auto wornWeapon = "user_eq/juese_zb/1";
    static constexpr auto privilegesTab = "vip/btn_duihuan";
    static constexpr auto closeVipButton = "vip/close";
    static constexpr auto newVipLevelWindow = "vipshengjitishi";
    static constexpr auto closeNewVipLevelButton = "vipshengjitishi/but_guanbi";
    static constexpr auto vipTrialWindow = "viptieyan";
    static constexpr auto vipTrialOverWindow = "viptiyanjieshu";
    static constexpr auto mapTitle = "xiaoditu/b9iaoti";
    static constexpr auto clearScreenButton = "xiaoditu/btn_jingjian";
    static constexpr auto pingLabel = "xiaoditu/pos_lab1";
    static constexpr auto constellationPage = "xingchen1";
    static constexpr auto nextFeatureButton = "youshang/btn_gongneng";
    static constexpr auto bossBar = "youshang/jizhanboss_bar";
    static constexpr auto fightModeMenu = "youshang_moshi";
    static constexpr auto fightAllButton = "youshang_moshi/but_2";
    static constexpr auto thirdFightModeButton = "youshang_moshi/but_3";
    static constexpr auto previewWindow = "yugao";
    static constexpr auto closePreviewButton = "yugao/but_guanbi";
    static constexpr auto menuArrowButton = "zhukong/btn_zhukongyou";
    static constexpr auto statesButton = "zhukong/but_buff";
    static constexpr auto fightModeButton = "zhukong/combo_pindao";
    static constexpr auto globeButton = "zhukong/qiugai";
    static constexpr auto guideArrow = "zhukong/xinshouzhiyin";
    static constexpr auto strongerButton = "zuoshang/btn_bianqiang";
    static constexpr auto vipButton = "zuoshang/but_vip";
    static constexpr auto vipClip = "zuoshang/clip_v";
    static constexpr auto goalWindow = "zuoshang_lingqu";
    static constexpr auto claimGoalButton = "zuoshang_lingqu/btn_lingqu";
    static constexpr auto goalButton = "zuoshang_tishi";

    static constexpr int32_t treasureKey = 210200113;

    // Adds all visible buttons below `node` to the list, in the order in which they are drawn.
    static void collect(Node3D& node, std::vector<std::weak_ptr<Node3D>>& buttons) {
        if (!node.visible()) return;
        if (auto* button = dynamic_cast<UIButton*>(&node); button && button->hasClickHandler() && button->mouseEnabled)
            buttons.push_back(node.self());
        for (const auto& child : std::vector(node.children())) collect(*child, buttons);
    }
    // Expects that `part` covers no button of the window.
    static void expectFree(const UIBase3D& part, UIBase3D& window) {
        std::vector<std::weak_ptr<Node3D>> buttons;
        collect(window, buttons);
        for (const auto& weak : buttons) {
            auto button = std::dynamic_pointer_cast<UIButton>(weak.lock());
            UIPoint corner = StageObj::toUI(button->devicePlace(0, 0));
            Rectangle area{corner.x, corner.y, button->width(), button->height()};
            EXPECT_EQ(areaOf(part).intersection(area).height, 0) << button->skin() << " " << button->label();
        }
    }
    // The number of open windows, menus and messages.
    static int openWindowCount() {
        int number = 0;
        for (const auto& layer : DialogManager::current().children()) number += layer->numChildren();
        for (const auto& texts : DialogManager::current().getTextBox().children()) number += texts->numChildren();
        return number;
    }
    // Closes all windows, also those that closeAll() of the DialogManager leaves open.
    static void closeAll() {
        for (const auto& layer : std::vector(DialogManager::current().children()))
            for (const auto& window : std::vector(layer->children()))
                if (auto* dialog = dynamic_cast<Dialog*>(window.get())) dialog->close("close");
        DialogManager::current().closeAll();
    }
    // Taps each button in a part of the screen, and expects that a window or a message appears. Buttons with the skins
    // in `exceptions` are left out, because they show their effect in another way.
    void tryAll(const std::string& part, std::initializer_list<std::string_view> exceptions = {}) {
        std::vector<std::weak_ptr<Node3D>> buttons;
        collect(the(part), buttons);
        for (const auto& weak : buttons) {
            auto button = std::dynamic_pointer_cast<UIButton>(weak.lock());
            if (!button || !button->scene() || std::ranges::count(exceptions, button->skin())) continue;
            int before = openWindowCount();
            DevicePoint middle = button->devicePlace(button->width() / 2, button->height() / 2);
            touch(Input::Press, middle);
            touch(Input::Release, middle);
            seconds(.2);
            EXPECT_GT(openWindowCount(), before) << part << " " << button->skin();
            closeAll();
            DialogManager::current().getTopBox().removeAllChild();
            seconds(4);
        }
    }
};

TEST_F(MainScreen, AMenuChoosesWhichPlayersCanBeAttacked) {
    enterGame();
    tap(fightModeButton);
    seconds(.3);
    picture("fight_modes");
    tap(fightAllButton);
    until("the player can attack everybody", [] { return myself().fightState == 1; });
    EXPECT_EQ(the<UIButton>(fightModeButton).label(), "全体模式");

    // The menu stays closed until the server has answered. Until then it would show the old mode as the selected one.
    server->line.delay = 1000;
    tap(fightModeButton);
    tap(thirdFightModeButton);
    tapAtOnce(fightModeButton);
    seconds(.2);
    EXPECT_FALSE(isShown(fightModeMenu));
}

TEST_F(MainScreen, TheGuidesArrowIsHiddenTogetherWithItsButton) {
    enterGame();
    session<NewbieView>().showDis(the<UIButton>(fightModeButton), NewbieView::Above);
    waitFor(guideArrow);
    tap(globeButton);  // opens a menu in the place of the other buttons
    waitForEnd(guideArrow);
    tap(globeButton);
    waitFor(guideArrow);
}

TEST_F(MainScreen, AVipLevelCanBeTriedForAWhile) {
    enterGame("test1");
    auto& player = role().get<demo::Player>();
    demo::affect(player, StateVO::VIP_EXPE, 2, 6, player);  // a trial of level 2 for six seconds
    until("the player has the VIP level", [] { return myself().vip == 2; });
    EXPECT_EQ(session<UserData>().vipNum(), 0) << "the trial brings no privileges";
    waitFor(vipTrialWindow);
    seconds(1);
    picture("vip_trial");
    open(bagWindow);
    until("the trial is over", [] { return !myself().vip; });
    seconds(1);
    EXPECT_FALSE(isShown(vipTrialOverWindow)) << "the notice waits until the player has closed the window";
    press(Key::Escape);
    waitFor(vipTrialOverWindow);
    seconds(.5);
    picture("vip_trial_over");
    EXPECT_EQ(myself().vip, 0);

    // During a second trial, killing a boss brings the player a lower VIP level of his own.
    demo::OnUse::all().at("vip_trial").does(role(), Value::object({{"value", 2}}), 1);
    until("the player has the trial again", [] { return myself().vip == 2; });
    demo::did(role(), demo::Deed::Killed, minotaur);
    until("the player has got a VIP level of his own", [] { return session<UserData>().vipNum() == 1; });
    EXPECT_EQ(demo::vipOf(role()), 2) << "the level of the trial is higher, and its time isn't over";
    enterGame();
    seconds(1);
    EXPECT_EQ(demo::vipOf(role()), 2);
    EXPECT_EQ(session<UserData>().vipNum(), 1) << "the player keeps the privileges of his own level";
}

// Makes pictures of the main screen, the map and the menu.
TEST_F(MainScreen, LiesOverTheGameWorld) {
    enterGame("test1");
    seconds(1);
    picture("hud_world");
    tap(mapTitle);
    seconds(1);
    picture("hud_map");
    tap(closeMapButton);
    seconds(7);
    EXPECT_LT(std::stoi(text(pingLabel)), 100) << "the server answers within a tenth of a second";
    tap(showButtonsButton);
    tap(menuArrowButton);
    seconds(1);
    picture("hud_world_menu");
}

TEST_F(MainScreen, NoticesDontCoverButtonsAndWaitWhileThePlayerIsBusy) {
    enterGame("test1");
    open(bagWindow);
    waitFor(bagPage);
    UIBase3D* numbers[] = {&session<ZhanLiRollView>(), &session<HeroZhanLiRollView>()};
    for (UIBase3D* number : numbers) static_cast<ZhanLiRollView*>(number)->rollZhanli(5);
    seconds(.5);
    for (UIBase3D* number : numbers) expectFree(*number, the(bagPage));
    closeAll();

    // A notice has no room while a menu is open or the player gathers something.
    auto notice = make<Dialog>();
    notice->setSize(400, 300);
    EXPECT_TRUE(hasRoom(*notice));
    seconds(1);  // until the buttons are shown again
    tap(fightModeButton);
    seconds(.1);
    EXPECT_FALSE(hasRoom(*notice));
    tap(fightModeButton);
    EXPECT_TRUE(hasRoom(*notice));
    session<ProduceingView>().show();
    seconds(.1);
    EXPECT_FALSE(hasRoom(*notice));
}

TEST_F(MainScreen, MessagesAboutNewItemsAreShownCompletelyAndBesideWindows) {
    enterGrown(60);
    auto& lines = dynamic_cast<UIBase3D&>(*session().getInstanceScript("MobileReceivePromptView"));
    constexpr auto vipHint = "viptishi", mail = "youjian", auctionHouse = "paimaihang";
    for (const char* panel : {vipHint, settingsWindow, mail, auctionHouse}) {
        open(panel);
        role().get<demo::Bag>().give(coin, 12345678);
        until("the message is shown", [&] { return lines.numChildren() > 0; });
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

// Four messages appear, and the player opens a window. He may want to tap one of its buttons at once.
TEST_F(MainScreen, SeveralMessagesDontCoverTheButtonsOfWindows) {
    enterGrown(60);
    constexpr auto treasures = "baozang", escort = "yabiao", vipHint = "viptishi";
    for (const char* panel : {treasures, escort, vipHint}) {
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

TEST_F(MainScreen, ADoubleTapOpensAMenuAndDoesntCloseItAgain) {
    enterGrown(70);
    struct Menu {
        std::string button, window;
    };
    auto expectOpen = [&](const Menu& menu) {
        tapTwice(menu.button);
        seconds(1);
        EXPECT_TRUE(isShown(menu.window)) << menu.button;
    };
    for (const Menu& menu : {Menu{globeButton, globeMenu}, Menu{fightModeButton, fightModeMenu}}) {
        expectOpen(menu);
        tap(menu.button);
        waitForEnd(menu.window, 1);
    }
    for (const Menu& menu : {Menu{setButton, setWindow}, Menu{wornWeapon, itemTip}}) {
        open(characterWindow);
        seconds(1);
        expectOpen(menu);
        DialogManager::current().closeAll();
        seconds(1);
    }
    open(settingsWindow);
    tap(fightSettingsTab);
    seconds(1);
    expectOpen({levelMenuButton, choiceMenu});
}

TEST_F(MainScreen, KillingABossBringsAVipLevelAndItsRewards) {
    enterGame("test1");
    demo::Role& role = Play::role();
    constexpr int32_t magicPotion = 210200002;
    demo::did(role, demo::Deed::Killed, minotaur);
    int64_t before = role.get<demo::Bag>().count(magicPotion);
    until(
        "the player has the VIP level", [] { return myself().vip == 1; }, 2);
    waitFor(newVipLevelWindow);
    tap(closeNewVipLevelButton);
    until(
        "the portrait shows the VIP level", [&] { return the<Clip>(vipClip).index() == 1; }, 1);
    EXPECT_TRUE(session<StateMap>().own().contains(StateVO::VIPBUFF));
    tap(statesButton);
    seconds(1);
    picture("vip_state");
    tap(statesButton);
    seconds(1);

    // The player claims the gift of his level.
    tap(vipButton);
    seconds(1);
    picture("vip");
    EXPECT_EQ(the<Clip>(moreVipTextArrow).index(), 1) << "the text is shown completely";
    tap(claimVipGiftButton);
    seconds(1);
    picture("vip_gift");
    EXPECT_EQ(role.get<demo::Bag>().count(magicPotion), before + 10);
    tap(closeRewardsButton);

    // The player buys another gift of the first VIP level. While he is asked, he gets the second level.
    role.get<demo::Bag>().give(ingot, 200);
    seconds(1);
    tap(firstVipLevel);
    tap(claimVipGiftButton);
    waitFor(messageWindow);
    const Value& bossesForSecondLevel = table("VIP")["vip_item"][1]["boss_num"];
    int32_t power = role.record.zhandou;
    demo::did(role, demo::Deed::Killed, bossesForSecondLevel[0].i(), bossesForSecondLevel[1].i());
    until("the player has the second VIP level", [] { return myself().vip == 2; });
    EXPECT_EQ(role.record.zhandou - power, 300 - 100) << "the second level brings 300, and the first one 100";
    seconds(1);
    confirm();
    until("the gift of the first level is paid", [&] { return role.get<demo::Bag>().count(ingot) == 200 - 50; });
    tap(privilegesTab);
    seconds(1);
    picture("privileges");
    tap(closeVipButton);
    seconds(1);
    tap(closeNewVipLevelButton);  // this notice has waited until the window was closed

    // A window shows how the player becomes stronger. He gets ingots for reading it once.
    tap(strongerButton);
    seconds(1);
    picture("stronger");
    int64_t ingots = role.get<demo::Bag>().count(ingot);
    tap(claimStrongerGiftButton);
    until(
        "the player has the ingots", [&] { return role.get<demo::Bag>().count(ingot) == ingots + 30; }, 2);
    waitFor(rewardsWindow);
    seconds(.5);
    EXPECT_TRUE(the(claimStrongerGiftButton).gray());
    tap(closeRewardsButton);
    seconds(.5);
    if (isShown(strongerWindow)) tap(closeStrongerButton);
    seconds(1);
    tap(strongerMenuButton);
    seconds(.5);
    picture("stronger_ways");
    tap(strongerMenuButton);
    waitForEnd(strongerMenu);

    // At level 24 the window compares the player's strength with the usual strength.
    constexpr int32_t level = 24;
    while (role.record.lvl < level) demo::gainExp(role, 1000);
    until(
        "the player has the level", [] { return myself().lvl >= level; }, 2);
    DialogManager::current().closeAll();
    seconds(1);
    DialogManager::current().closeAll();
    tap(strongerButton);
    seconds(.5);
    tap(fifthStrongerTab);
    seconds(.5);
    picture("stronger_compared");
    EXPECT_EQ(text(weakestSourceLabel), "0%") << "the weakest source of strength comes first";
    tap(closeStrongerButton);

    // The player can claim the reward for a goal that he has reached with his level. The window of the goal opens after
    // the notices about new skills and a guild.
    demo::gainExp(role, 1100);
    myself().lvl = 10;
    SendEvent(Events::playerlvlup);
    until(
        "the goal is shown",
        [this] {
            UIopenManager::closeDialog("tuijian");
            return isShown(claimGoalButton);
        },
        40);
    DialogManager::current().closeAll();
    seconds(1);
    tap(goalButton);
    seconds(1);
    picture("goal");
    constexpr int32_t hat = 103000101;
    int64_t hats = role.get<demo::Bag>().count(hat);
    Cell cell = role.get<demo::Player>().cell();
    tap(claimGoalButton);
    tapMap({cell.x, cell.y - 2});
    until(
        "the player has the hat", [&] { return role.get<demo::Bag>().count(hat) > hats; }, 2);
    seconds(2);
    EXPECT_EQ(role.get<demo::Player>().cell(), cell)
        << "the second tap was meant for the closing window, so the player doesn't walk";
    DialogManager::current().closeAll();
    seconds(1);
    tap(previewsButton);
    seconds(1);
    picture("previews");
}

TEST_F(MainScreen, ARewardForAGoalWaitsUntilTheBagHasRoom) {
    demo::Role& role = enterGrown(14);
    auto& bag = role.get<demo::Bag>();
    constexpr int32_t oil = 210201082, pile = 999;
    int64_t keys = bag.count(treasureKey);

    // The window of a goal claims the reward after some seconds, but not while the player writes in the chat.
    while (role.record.lvl < 15) demo::gainExp(role, 1000);
    waitFor(goalWindow);
    open("mobileChat");
    seconds(6);
    EXPECT_TRUE(isShown(goalWindow));

    // The chat is closed and the client claims the reward, but the bag is full. The player gets nothing.
    while (bag.add(oil, pile, Came::Silent)) {}
    UIopenManager::closeDialog("mobileChat");
    waitForEnd(goalWindow);
    seconds(1);
    EXPECT_EQ(bag.count(treasureKey), keys);
    bag.spend(oil, pile);
    seconds(2);
    closeAll();
    constexpr int32_t goal = 104;
    tap(goalButton);
    waitFor(goalWindow);
    role.send(listGoals, std::vector<ReachedGoal>{{goal, 1}});
    waitForEnd(goalWindow, 2);  // because the server has said that the reward was claimed
    role.send(listGoals, std::vector<ReachedGoal>{{goal, 0}});  // now it says that the reward can still be claimed
    seconds(1);
    tap(goalButton);
    until("the player has the reward", [&] { return bag.count(treasureKey) == keys + 5; });
}

TEST_F(MainScreen, NewItemsAreShownDuringAFightAndCloseWhenAWindowOpens) {
    constexpr int32_t goal = 104;
    demo::Role& role = enterGrown(30);
    role.send(listGoals, std::vector<ReachedGoal>{{goal, 0}});  // shows the bar of a goal, which leaves little room
    seconds(1);
    closeAll();
    tap(autoFightButton);
    seconds(2);
    role.get<demo::Bag>().give(treasureKey, 1, Came::Reward);
    waitFor(rewardsWindow, 2);
    seconds(.1);
    EXPECT_GT(the<Dialog>(rewardsWindow).y(), 0) << "the window is on the screen";
    for (const char* panel : {bagWindow, "strong"}) {
        open(panel);
        waitForEnd(rewardsWindow, 1);
        role.get<demo::Bag>().give(treasureKey, 1, Came::Reward);
        waitFor(rewardsWindow, 2);
    }
}

// The package says that the bag opens at level 3, and that its window is then shown.
TEST_F(MainScreen, TheWindowOfANewFeatureOpensAfterTheOtherWindows) {
    start(Value::object({{"userid", "test1"}}));
    waitFor(chooseCharacterWindow);
    Value bag = Value::object({{"show_level", 3}, {"open", "<mb>beibao,背包,0</mb>"}});
    // The client loads the changed table.
    Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{"kaiqitishi", Value::object({{"1", bag}})}})));
    tap(enterGameButton);
    waitFor(welcomeWindow);
    seconds(1);
    while (role().record.lvl < 3) demo::gainExp(role(), 1000);
    seconds(2);
    EXPECT_FALSE(isShown(bagWindow)) << "the welcome window is open";
    UIMouseMgr::stage.send(UIEvent::showTip, std::string("青溪村的弟子"));
    UIopenManager::closeDialog(welcomeWindow);
    seconds(2);
    EXPECT_FALSE(isShown(bagWindow)) << "a tip is shown";
    App::tip->closeAll();
    waitFor(bagWindow);
}

TEST_F(MainScreen, ANoticeNamesTheFeatureThatHasJustOpened) {
    start(Value::object({{"userid", "test1"}}));
    waitFor(chooseCharacterWindow);
    Value later = Value::object({{"name", "坐骑"}, {"show_level", 21}});
    Value opens = Value::object({{"name", "翅膀"}, {"show_level", 22}, {"autoshow", 1}});
    Value last = Value::object({{"name", "赛季"}, {"show_level", 40}});
    replaceTable("kaiqitishi", Value::object({{"1", later}, {"2", opens}, {"10", last}}));
    tap(enterGameButton);
    waitForScene(MAP_VILLAGE);
    while (role().record.lvl < 22) demo::gainExp(role(), 1000);
    until(
        "the notice is shown",
        [&] {
            if (!isShown(newFeatureWindow)) closeAll();  // closes other notices about the new level
            return isShown(newFeatureWindow);
        },
        60);
    EXPECT_EQ(text(newFeatureLabel), "翅膀") << "the notice doesn't name the next feature";
}

TEST_F(MainScreen, WithoutAListOfFeaturesNoPreviewIsShown) {
    start(Value::object({{"userid", "test1"}}));
    waitFor(chooseCharacterWindow);
    replaceTable("kaiqitishi", {});
    tap(enterGameButton);
    waitForScene(MAP_VILLAGE);
    while (role().record.lvl < 3) demo::gainExp(role(), 1000);
    seconds(1);
    EXPECT_FALSE(isShown(previewLabel));
}

// During a fight the player often finds better equipment, which the client offers to put on.
TEST_F(MainScreen, NoticesOfWavesAreShownBesideAnOfferOfEquipment) {
    constexpr int32_t shoes = 105000001;
    enterGame("test1");
    role().get<demo::Bag>().give(shoes, 1);
    waitFor(equipmentOffer);
    auto& wave = session<FubenJiShiView>();
    wave.showText(12);
    alertView(Banner::WL_Boss, 200);
    seconds(1);
    picture("wave");
    EXPECT_GT(wave.y(), 0) << "the notice is on the screen";
    EXPECT_GT(dynamic_cast<UIBase3D&>(*DialogManager::current().getTopBox().getChildByName("WL_Boss")).y(), 0);
}

TEST_F(MainScreen, AKeyOpensItsWindowInPlaceOfTheLastOneAndClosesItAgain) {
    enterGame("test1");
    press(Key{'B'});
    waitFor(bagPage);
    press(Key{'M'});
    waitFor(mapWindow);
    waitForEnd(bagPage, 1);
    press(Key{'M'});
    waitForEnd(mapWindow, 1);

    // The window of the bag closes together with the tip of an item.
    press(Key{'B'});
    tap(wornWeapon);
    waitFor(itemTip);
    press(Key{'B'});
    waitForEnd(bagPage, 1);
    EXPECT_FALSE(isShown(itemTip));

    // While a question is shown, the keys have no effect.
    press(Key{'B'});
    waitFor(bagPage);
    MyAlert("?");
    for (char key : {'B', 'M'}) press(Key{key});
    seconds(.5);
    EXPECT_TRUE(isShown(bagPage));
    EXPECT_FALSE(isShown(mapWindow));
}

// The Escape key closes the bag, but not these windows.
TEST_F(MainScreen, WindowsWithACountdownCloseByThemselves) {
    enterGame("test1");
    constexpr int32_t sword = 101000001;
    KuaFuTiShiView::show(KuaFuTiShiView::Left);
    showRareDrop("云中剑", "青溪林", "哥布林", sword);
    seconds(1);
    open(bagWindow);
    waitFor(bagWindow);
    press(Key::Escape);
    waitForEnd(bagWindow, 2);
    picture("hud_countdowns");
    for (const char* popup : {"kuafu_3v3_pipei1", "jipindiaoluo"}) {
        EXPECT_TRUE(isShown(popup)) << popup;
        waitForEnd(popup, 15);
    }
}

TEST_F(MainScreen, KillingABossIsAnAchievementWithAReward) {
    enterGame("test1");
    demo::Role& role = Play::role();
    constexpr int32_t scroll = 210200010;
    demo::did(role, demo::Deed::Killed, minotaur);
    seconds(1);
    UIopenManager::Open({"chengjiu"});
    seconds(1);
    picture("achievements");
    int64_t before = role.get<demo::Bag>().count(scroll);
    // Achievements whose reward can be claimed come first in the list.
    auto& firstRow = dynamic_cast<View&>(*the<List>(achievementList).getCell(0));
    DevicePoint claim = firstRow.getComp("but_lq")->devicePlace(20, 20);
    touch(Input::Press, claim);
    touch(Input::Release, claim);
    until(
        "the player has the scrolls", [&] { return role.get<demo::Bag>().count(scroll) == before + 3; }, 2);
    seconds(1);  // until the client has got the new list

    // Servers may send the achievements in any order. Here the second achievement comes before the first one.
    role.send(listAchievements, Achievements{0, {{2, 0, {{1, {{1, 0, 0}}}}}, {1, 0, {{1, {{2, 0, 0}, {1, 0, 2}}}}}}});
    until("the second achievement is the next one", [] { return session<TaskDataManager>().nextAchievement == 2; });
}

TEST_F(MainScreen, TheButtonsShowWhenABossComesBackAndWhichFeatureIsNext) {
    demo::Role& role = enterGrown(20);
    tap(showButtonsButton);
    seconds(1);
    picture("hud_bar");
    auto& bossTime = the<UIProgressBar>(bossBar);
    EXPECT_EQ(bossTime.value(), 1) << "the boss is alive";
    role.send(returnTimeChanged, role.server.seconds() + 300);
    seconds(2);
    EXPECT_NEAR(bossTime.value(), .5, .05);

    // The hint about the first purchase of ingots comes back at another level.
    tap(closeFirstRechargeHintButton);
    seconds(2);
    EXPECT_FALSE(isShown(firstRechargeHint));
    myself().lvl = 30;
    SendEvent(Events::playerlvlup);
    waitFor(constellationPage);  // opens automatically at this level
    DialogManager::current().closeAll();
    waitForEnd(equipmentOffer);  // lies over the hint
    tap(firstRechargeHint);
    waitFor(firstRechargeWindow);
    DialogManager::current().closeAll();

    // On a later day another feature is the next one.
    setDay(role, 10);
    waitFor(previewWindow);
    tap(closePreviewButton);
    seconds(1);
    picture("hud_bar_grown");
    tap(nextFeatureButton);
    waitFor(previewWindow);
}

// The player hides the list of tasks with a button, to see more of the game world.
TEST_F(MainScreen, TheTaskListStaysHiddenUntilThePlayerChangesTheScene) {
    constexpr int32_t temple = MAP_DABAO_MIN + 1;
    demo::Role& role = enterGrown(40);
    auto travel = [&](int32_t scene) {
        role.get<demo::Player>().travel(scene, {8, 20});
        waitForScene(scene);
        seconds(1);
    };
    tap(clearScreenButton);
    waitForEnd(taskList, 2);
    open(bagWindow);
    seconds(1);
    press(Key::Escape);
    waitForEnd(bagWindow, 2);
    seconds(1);
    EXPECT_FALSE(isShown(taskList)) << "closing another window doesn't show the list";
    travel(temple);
    tap(clearScreenButton);
    seconds(2);
    EXPECT_FALSE(isShown(taskList)) << "the temple has a guide of its own in this place";
    travel(MAP_VILLAGE);
    EXPECT_TRUE(isShown(taskList));
}

TEST_F(MainScreen, EveryButtonOpensAWindowOrShowsAMessage) {
    enterGame("test1");
    seconds(1);
    tryAll("zuoshang");
    tryAll("mobile_shang", {"png.mobile.btn_guaji", "png.skill.210200001", "png.skill.210200002"});  // with two potions
    if (isShown(showButtonsButton)) tap(showButtonsButton);
    tryAll("youshang");
}

}  // namespace
