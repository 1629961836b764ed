/*
 * Plays the ways in which a character grows: classes, medals, stones, holy spirits, sets and
 * divine equipment, and also his name and his second password. The tests work on two sides at
 * once. They change the role and its bag directly on the server's side, and they work the client
 * with taps, events, messages and scripts. A change needs time to reach the other side, so the
 * checks wait with until() or waitFor(), or let some seconds pass first. Where a test wants to see
 * a gain, it notes the old value just before the step that should bring it, so that earlier gifts
 * and levels don't count.
 */
#include "Bag.h"
#include "base/lists.h"
#include "combat/FightConfig.h"
#include "combat/FightControl.h"
#include "combat/HookDataControl.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "features/items/recycling/messages.h"
#include "Fighter.h"
#include "gamedata/fightValues.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhuLingData.h"
#include "log.h"
#include "net/ConnectionManager.h"
#include "OnOrder.h"
#include "Operations.h"
#include "Play.h"
#include "Scene.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/attributes.h"
#include "script/Script.h"
#include "session/messages.h"
#include "velm/App.h"
#include "velm/CheckBox.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/List.h"
#include "velm/StageObj.h"
#include "world/entities/ThingUtil.h"
#include "world/notices/events.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"

namespace {

// The fixture has no data of its own, just constants and small helpers, so a test inherits its
// whole state from Play and none from another test here. A few of the paths are prefixes that a
// test completes with a number or an item's name, such as passwordKey and mergeStones.
struct Character : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto achievementsWindow = "chengjiu";
    static constexpr auto spiritsWindow = "shengling";
    static constexpr auto collectionWindow = "shoucang";
    static constexpr auto constellationWindow = "xingchen";
    static constexpr auto divineEquipmentWindow = "rongzhuang";
    static constexpr auto freeOutfitWindow = "mianfeisz";
    static constexpr auto honoursWindow = "shoucangsh";
    static constexpr auto settingsWindow = "shiqu";
    static constexpr auto renameWindow = "gaiming";
    static constexpr auto suppressionWindow = "chakanzyqh";
    static constexpr auto medalTab = "chengjiu/btn_xz";
    static constexpr auto getMedalButton = "chengjiuxunzhang/but_jihuo";
    static constexpr auto raiseMedalButton = "chengjiuxunzhang/but_shengji";
    static constexpr auto displayTab = "fuzhu/but_qita";
    static constexpr auto showPlayersBox = "fuzhu_qita/btn_allplayer";
    static constexpr auto showWingsBox = "fuzhu_qita/btn_chibang";
    static constexpr auto setPasswordButton = "fuzhu_qita/btn_mima";
    static constexpr auto confirmNameButton = "gaiming/but_2";
    static constexpr auto nameInput = "gaiming/juesename";
    static constexpr auto honourTab = "juese/btn_rongyao";
    static constexpr auto secondClassButton = "juese_juese/btn_fuzhi";
    static constexpr auto suppressionButton = "juese_juese/user_eqview/btn_qh";
    static constexpr auto setButton = "juese_juese/user_eqview/btn_shuxing";
    static constexpr auto waitLabel = "juese_juese/zzlq";
    static constexpr auto attributes = "juese_juese_xx";
    static constexpr auto nameLabel = "juese_juese_xx/name_1";
    static constexpr auto nextPieceButton = "mianfeishizhuang/btn_cb";
    static constexpr auto claimPieceButton = "mianfeishizhuang/btn_lq";
    static constexpr auto conditionLabel = "mianfeishizhuang/lab_1";
    static constexpr auto passwordWindow = "mima_erji";
    static constexpr auto passwordKey = "mima_erji/jian_";
    static constexpr auto teacherWindow = "npc_zhuanzhi";
    static constexpr auto learnClassButton = "npc_zhuanzhi/but_ck";
    // The rows of a list are counted from 0, so the fifth honour is in item4.
    static constexpr auto goToFifthHonourButton = "rongyaoshenzhuang1/list_renwu1/item4/but_qianwang";
    static constexpr auto raiseSpiritButton = "shengling1/btn_tp1";
    static constexpr auto inlayTab = "shengling_di/btn_chenghao";
    static constexpr auto mergeTab = "shengling_di/btn_tianfu";
    static constexpr auto transferTab = "shengling_di/btn_zhuansheng";
    static constexpr auto moreButton = "shenzhuang_duihuan/btn_jia";
    static constexpr auto exchangeButton = "shenzhuang_duihuan/btn_zidong";
    static constexpr auto exchangeList = "shenzhuang_duihuan/list_shang";
    static constexpr auto makingPage = "shenzhuang_hc";
    static constexpr auto exchangeTab = "shenzhuang_hc/btn_duihuan";
    static constexpr auto classesTab = "shenzhuang_hc/btn_juexing";
    static constexpr auto reincarnationTab = "shenzhuang_hc/btn_lh";
    static constexpr auto makeButton = "shenzhuang_hc/btn_peiyan";
    static constexpr auto awakenTab = "shenzhuang_hc/btn_qiling";
    static constexpr auto othersTab = "shenzhuang_hc/btn_qita";
    static constexpr auto divineTab = "shenzhuang_hc/btn_sz";
    static constexpr auto secondMaterial = "shenzhuang_hc/item2";
    static constexpr auto collectButton = "shoucang/btn_jihuo";
    static constexpr auto setWindow = "taozhuang";
    static constexpr auto itemTip = "tips/pan_sx";
    static constexpr auto constellationPage = "xingchen1";
    static constexpr auto raiseStarButton = "xingchen1/btn_tp";
    static constexpr auto getStarButton = "xingchen1/but_jihuo";
    static constexpr auto newSkillWindow = "xinjineng";
    static constexpr auto newSkillLabel = "xinjineng/skill_name";
    static constexpr auto firstClassIsSecondButton = "xuanzezhiye/but_xz2";
    static constexpr auto firstSetButton = "xuanzezhiye/user_view1/btn_shuxing4";
    static constexpr auto chooseClassWindow = "xuanzezhiye2";
    static constexpr auto chooseClassButton = "xuanzezhiye2/but_xz1";
    static constexpr auto progressBar = "yingxiong_zhaohuan";
    static constexpr auto newStoneWindow = "zhuling_cg";
    static constexpr auto closeNewStoneButton = "zhuling_cg/btn_tp1";
    static constexpr auto fillButton = "zhuling_hc/beibao/btn_tp3";
    static constexpr auto mergeStones = "zhuling_hc/beibao/zhuling_list/";
    static constexpr auto firstMergeStone = "zhuling_hc/beibao/zhuling_list/item0";
    static constexpr auto mergeButton = "zhuling_hc/btn_tp1";
    static constexpr auto inlayButton = "zhuling_xq/btn_tp7";
    static constexpr auto removeStoneButton = "zhuling_xx/btn_tp7";
    static constexpr auto moreLuckButton = "zhuling_zy/btn_jia";
    static constexpr auto transferButton = "zhuling_zy/btn_tp7";

    static constexpr int32_t divineShard = 210204007, spiritStone = 210204006;  // materials

    // Returns a class that isn't `own`. The three classes have the numbers 1 to 3.
    static int32_t otherClass(int32_t own) { return own == 3 ? 2 : 3; }
    // The combat power, which adds up all that makes a character strong.
    static int32_t powerOf(const demo::Role& role) { return role.record.zhandou; }
    // Takes a picture under the window's key as soon as it is open. This method hides every
    // Play::open(), also the one that takes a tab. A test that needs a tab, or wants no picture or
    // one with another name, must therefore write Play::open() in full.
    void open(const char* key) {
        Play::open(key);
        picture(key);
    }
};

// The parts of this test build on each other: the second class is learned by way of the teacher,
// used in a fight and made the first one, and then the player returns to his old class. The sets
// of equipment that are exchanged halfway decide in which slots the later steps find the weapon.
TEST_F(Character, LearnsASecondClassAndGoesBackToTheFirst) {
    demo::Role& role = enterGrown(20);
    // The second class is 3 if the player starts with 1 or 2, and 2 if he starts with 3. It is
    // never class 1, to which the plain blow counts, so attacksAs(second) can't be true just
    // because the client falls back on that blow.
    int32_t first = myself().faction, second = otherClass(first);

    // The window of the character leads to the teacher, who teaches the other class.
    Play::open(characterWindow, 1);  // the second tab needs a higher level, so the first one is shown
    picture("juese");
    EXPECT_EQ(text(nameLabel), myself().nickname);
    tap(secondClassButton);
    waitFor(messageWindow);
    tap(yesButton);
    // The limit is 90 here, far above the 3 or 5 of the other steps, because the player really
    // walks to the teacher after he has said yes.
    until(
        "the player has walked to the teacher", [&] { return isShown(teacherWindow); }, 90);
    picture("zhuanzhi");
    tap(learnClassButton);
    picture("zhuanzhi_asked");
    tap(yesButton);
    waitFor(progressBar);
    seconds(1);
    picture("zhuanzhi_changing");
    // The order to walk is given while the progress bar is shown. The target is four cells away,
    // so if the order were obeyed, the position would differ by the time the class has changed.
    Cell before = avatar().pathPosition;
    avatar().moveTo({before.x + 4, before.y});
    until(
        "the player has the second class", [&] { return myself().faction == second; }, 5);
    EXPECT_EQ(avatar().pathPosition, before) << "the player can't walk while he learns";
    EXPECT_EQ(session<UserData>().funArr, (std::vector<int32_t>{first, second}));
    seconds(.3);
    picture("zhuanzhi_changed");
    // Tells the class of the attack that the client has chosen, by looking its skill up in the
    // table. For example, a plain blow has the type 0, which becomes 1: that fits a player of
    // class 1, but not one of class 3, who must have got a skill of type 3 first.
    auto attacksAs = [&](int32_t faction) {
        constexpr int32_t warrior = 1;
        int32_t classOfAttack = table("skill")[session<FightControl>().BaseID].i("type");
        if (!classOfAttack) classOfAttack = warrior;  // the plain blow belongs to no class, and warriors use it
        return classOfAttack == faction;
    };
    until(
        "the player attacks with the second class", [&] { return attacksAs(second); }, 3);

    // The player's attacks with the new class hurt a monster.
    demo::Player& figure = role.get<demo::Player>();
    // The monster is put into the scene after the client has arrived there, since figure.scene is
    // the scene in which the player stands at that moment. Its life of 100000 is far more than
    // this short fight takes, so it stays alive while its life is compared with the maximum.
    figure.travel(MAP_WOOD, {12, 14});
    waitForScene(MAP_WOOD);
    demo::Monster& foe = figure.scene->spawn(goblin, figure.scene->openNear({figure.px + 2, figure.py}));
    foe.hp = foe.maxhp = 100000;
    // The monster is created on the server's side. The client can select it by its number only
    // when it has heard of it.
    until("the client sees the monster", [&] { return ThingUtil::getAnimalById(foe.id); });
    session<FightConfig>().selectID(foe.id);
    seconds(.5);
    until(
        "the attack has taken life from the monster",
        [&] {
            // The condition itself attacks. Each time it is checked, the client is asked for
            // another attack, until one of them has hurt the monster.
            session<FightControl>().attack();
            return foe.hp < foe.maxhp;
        },
        10);
    stopAutoFight();
    seconds(2);
    picture("zhuanzhi_bar");
    figure.travel(MAP_CAMP, {26, 17});  // away from the other monsters, which would kill the player
    waitForScene(MAP_CAMP);

    // The player chooses which of his classes is the first one. The equipment of both is exchanged.
    int32_t weapon = role.get<demo::Bag>().inSlot(SequenceUtil::sBody + 1)->cid;
    // The number of the class is in the sixth digit from the right: for class 3 the armour is
    // 102000801 + 300000 = 102300801. It goes into the slots from sBody1 on, which hold the
    // equipment of the second class, while the weapon noted above is in those from sBody on.
    // Wearing it makes the client ask which class shall be the first.
    int32_t madeForSecond = 102000801 + second * 100000;  // armour for the second class
    role.get<demo::Bag>().wearNew(madeForSecond, SequenceUtil::sBody1 + 2);
    waitFor(chooseClassWindow, 20);
    Play::open(bagWindow);
    press(Key::Escape);
    EXPECT_TRUE(isShown(chooseClassWindow)) << "the window stays until the player has chosen";
    tap(chooseClassButton);
    seconds(1);
    picture("zhuanzhi_sets");
    tap(firstSetButton);
    seconds(.5);
    picture("zhuanzhi_compared");
    tap(setWindow);  // a tap on the window closes it
    waitForEnd(setWindow);
    App::dialog->closeAll();
    tap(firstClassIsSecondButton);
    EXPECT_TRUE(isSaid(the(messageWindow), "觉醒装备以后不能再提升"));  // "awakened equipment can't be raised any more"
    tap(yesButton);
    tap(yesButton);
    until(
        "the classes are exchanged",
        [&] {
            return session<UserData>().funArr == std::vector{second, first};
        },
        3);
    seconds(1);
    // The server and the client must agree on the new order of the classes. The old weapon has
    // moved from the first set to the second, slot 1 in both. The second class had got armour but
    // no weapon, so the client now finds nothing at part 1.
    EXPECT_EQ(role.record.funArr, session<UserData>().funArr);
    EXPECT_EQ(role.get<demo::Bag>().inSlot(SequenceUtil::sBody1 + 1)->cid, weapon);
    EXPECT_FALSE(session<ItemDataManager>().getDataByPart(1));
    open(characterWindow);
    tap(secondClassButton);
    seconds(1);
    EXPECT_TRUE(isShown(waitLabel)) << "the player has to wait before he can change his class again";
    picture("zhuanzhi_waits");

    // After the waiting time the player changes back to his first class.
    role.record.time = 0;
    open(characterWindow);
    // The event starts the change at once, without another walk to the teacher. It works because
    // the time in the role's record was set to 0 before, which ends the wait that the label has
    // just shown.
    SendEvent(Events::playerzhuanzhi, first);
    waitFor(progressBar);
    EXPECT_FALSE(isShown(characterWindow));
    until(
        "the player has his first class again", [&] { return myself().faction == first && attacksAs(first); }, 5);

    // Another player has killed him, and he loses his weapon.
    purse.noteTap();
    // Since the exchange, the weapon of the first class lies in the second set, so it is taken
    // from there. One piece is taken, which is why the player must read its name with "x1" behind
    // it.
    role.get<demo::Bag>().take(SequenceUtil::sBody1 + 1, 1, Went::Dropped);
    until(
        "the player is told what he has lost", [&] { return isToldOf(PropsVO(weapon).name + "x1"); }, 3);
}

// The player uses four tabs of his window: inner strength, rebirth, talents and reincarnation. Each needs points or
// pills that he has collected before.
TEST_F(Character, BecomesStrongerInOtherWaysThanByLevels) {
    demo::Role& role = enterGrown(60);
    constexpr int32_t rebirthPill = 210204001;
    role.get<demo::Bag>().give(rebirthPill, 20);
    struct Way {
        const char *tab, *button;
        const char* use;  // the effect of an item that brings the needed points; empty if the tab needs pills
    };
    // Each row is tapped through in the same way by the loop below. The keys of the tabs serve as
    // names of the pictures too, so they must differ from each other.
    constexpr Way ways[] = {{"btn_chenghao", "hudun/but_shengji", "neigong"},
                            {"btn_zhuansheng", "lianhun/btn_jh", ""},
                            {"btn_tianfu", "juese_tianfu/btn_jh", "tianfu"},
                            {"btn_lunhui", "juese_lunhui/btn_sj", "lunhui"}};
    for (const Way& way : ways) {
        open(characterWindow);  // again, because another window opens after a rebirth
        if (*way.use) demo::OnUse::all().at(way.use).does(role, Value::object({{"value", 100}}), 1);
        tap(std::string("juese/") + way.tab);
        seconds(1);
        picture(way.tab);
        // The maximum of the inner strength is added to the combat power, so that a tab counts as
        // a success whichever of the two it raises. The sum is noted after the points have come
        // and the tab is open, so the gain must come from the button.
        auto power = [&] { return powerOf(role) + role.record.maxNeiGongMP; };
        int32_t before = power();
        tap(way.button);
        until(
            std::string("the player is stronger by ") + way.tab, [&] { return power() > before; }, 3);
        seconds(1);
        picture(std::string(way.tab) + "_risen");
    }
}

TEST_F(Character, GetsStarsThatMakeHimStronger) {
    demo::Role& role = enterGrown(30);
    open(constellationWindow);
    int32_t before = powerOf(role);
    tap(getStarButton);
    until(
        "the player is stronger by the first star", [&] { return powerOf(role) > before; }, 3);
    // The value is noted again, because the first star has already raised the power. Compared with
    // the old value, the next check would succeed even if the raised star brought nothing.
    before = powerOf(role);
    demo::OnUse::all().at("xingchen").does(role, Value::object({{"value", 50}}), 1);  // brings 50 points for stars
    seconds(1);
    tap(raiseStarButton);
    until(
        "the player is stronger by the raised star", [&] { return powerOf(role) > before; }, 3);
    seconds(.5);
    picture("xingchen_risen");
}

// The window of the constellations opens at level 30. It waits until the player has stopped fighting, has answered a
// question and has lifted his finger from the joystick.
TEST_F(Character, IsShownTheConstellationsOnlyWhenHeIsntBusy) {
    // The device is set up as a phone before the player enters the game. Later in this test a
    // finger rests on the joystick.
    device.set("phone", 1);
    // The player starts one level below 30 and gains experience in steps of 1000 while he fights,
    // so he reaches the level in the middle of a fight. From then on the window is due, and each
    // part of the test removes one obstacle and puts another in its place.
    demo::Role& role = enterGrown(29);
    startAutoFight();
    while (role.record.lvl < 30) demo::gainExp(role, 1000);
    // A pause of four seconds gives a window that is merely late the time to appear. Without it,
    // the check would succeed before the client had a chance to open anything.
    seconds(4);
    EXPECT_FALSE(isShown(constellationPage));
    stopAutoFight();
    avatar().stand();  // otherwise the player would walk on to the next monster
    demo::Player& figure = role.get<demo::Player>();
    // Four blows, one second apart, keep the player under attack although he no longer fights
    // himself. Each takes 1 life, so they don't endanger him. A monster must be within the
    // distance of 10, or at(0) fails.
    for (int blow = 0; blow < 4; ++blow) {
        demo::hurt(figure, 1, demo::Hurt::Plain, *figure.scene->near<demo::Monster>(figure.cell(), 10).at(0));
        seconds(1);
    }
    EXPECT_FALSE(isShown(constellationPage)) << "a monster still attacks the player";
    // The monsters must be gone before the question appears. Otherwise their attacks could keep
    // the window closed, and the next check would say nothing about the question.
    killAll(role);
    MessageAlert("确定吗？");
    seconds(4);
    EXPECT_FALSE(isShown(constellationPage));
    confirm();
    const DevicePoint stick{200, 600};
    // The finger goes down and stays there until the release below. Two seconds after the release
    // the window must still be closed, and within the next five it must open, so the client counts
    // its pause from the moment when the player has become free.
    touch(Input::Press, stick);
    seconds(4);
    EXPECT_FALSE(isShown(constellationPage)) << "the window would interrupt the player's use of the joystick";
    touch(Input::Release, stick);
    seconds(2);
    EXPECT_FALSE(isShown(constellationPage)) << "the player may want to tap another button now";
    waitFor(getStarButton, 5);
}

TEST_F(Character, HasHolySpiritsAndACollection) {
    demo::Role& role = enterGrown(50);
    auto& bag = role.get<demo::Bag>();
    bag.give(spiritStone, 30);
    open(spiritsWindow);
    int32_t before = powerOf(role);
    for (int i = 0; i < 5; ++i) {  // the spirit adds a share of the weapon's attack, which is small
        tap(raiseSpiritButton);
        seconds(.5);
    }
    EXPECT_GT(powerOf(role), before) << "the weapon is stronger";
    picture("shengling");

    // The collection needs one hat and one ring. The items come while its window is open, because otherwise the client
    // would put them on.
    constexpr int32_t hat = 103000101, ring = 104000002;
    open(collectionWindow);
    bag.give(hat);
    bag.give(hat);
    bag.give(ring);
    // Counts the hats in the client's bag that are still needed for the collection. With two hats
    // the result is 1, as one is enough. After the collecting it is 0, although one hat is still
    // in the bag.
    auto neededHats = [] {
        auto hats = session<ItemDataManager>().getItemArrByItemCid(hat);
        return std::ranges::count_if(hats, [](const auto& item) { return Hooks::isGanShouCang(*item); });
    };
    seconds(1);
    EXPECT_EQ(neededHats(), 1) << "the second hat can be recycled";

    // The ring can't be collected while the client waits for the answer to its recycling.
    server->line.delay = 1000;
    // The server's answer is held back for a second, so the ring is still in the client's bag
    // although its recycling has been asked for. The collect button must not lead to a question in
    // this state. The delay is set after the items have arrived, because it would hold them back
    // too.
    ConnectionManager::getConnection().Send(recycleItems,
                                            std::vector<SlotCount>{{*session<ItemDataManager>().getVoByCid(ring), 1}});
    tap("shoucang/4");
    tap(collectButton);
    EXPECT_FALSE(isShown(messageWindow)) << "the ring is being recycled";
    server->line.delay = 0;
    seconds(2);
    // The first ring has been recycled by now, so the collection needs another one.
    bag.give(ring);
    seconds(1);
    // The power is noted anew in each round, so the comparison after the loop shows what the last
    // slot, the one of the ring, has added.
    for (const char* slot : {"shoucang/3", "shoucang/4"}) {
        tap(slot);
        tap(collectButton);
        before = powerOf(role);
        tap(yesButton);
        seconds(1);
    }
    EXPECT_GT(powerOf(role), before);
    EXPECT_EQ(bag.count(hat), 1);
    EXPECT_EQ(neededHats(), 0);
    picture("shoucang");

    // Scripts must see the same progress as the rest of the client. The hat and the ring are the
    // two parts in the collection for the player's class.
    EXPECT_EQ(Script::eval("ShengLingControl.getItemNumByLv(1) + ' ' + ShengLingControl.getMinLv()").text(), "1 0");
    EXPECT_EQ(Script::eval("ShouCangDataControl.dicData['1_' + UserData.data.faction].partArr.length").text(), "2");
}

TEST_F(Character, InlaysStonesAndMakesBetterOnes) {
    auto& bag = enterGrown(50).get<demo::Bag>();
    constexpr int32_t energy = 210204013, luckyCharm = 210204014, fineStone = 210204023, legendaryStone = 210204025;
    // Finds the place of an item anew on each call, since stones move and vanish during the test.
    // The result of the search is used without a check, so the client must have such an item in
    // its bag.
    auto slotOf = [&](int32_t cid) { return session<ItemDataManager>().getVoByCid(cid)->id; };
    auto& infused = session<ZhuLingData>();
    bag.give(spiritStone, 10);
    bag.give(energy, 100);
    bag.give(luckyCharm, 8);
    bag.give(fineStone, 2);
    bag.give(legendaryStone, 2);

    // The player inlays a stone into his weapon and takes it out again.
    open(spiritsWindow);
    tap(raiseSpiritButton);
    seconds(1);
    tap(inlayTab);
    seconds(1);
    picture("zhuling");
    // The attributes are noted after the holy spirit has been raised, so that the stone alone can
    // change them. When it is taken out again, they must be exactly equal to this value, not just
    // lower.
    auto before = bag.property();
    // The description of the stone is noted while it is still in the bag. Once it is inlaid, the
    // client must give the same text for it under the number 11001.
    auto entries = infused.getZhuLingShowText(slotOf(fineStone)).markup;
    tap(inlayButton);
    until(
        "the stone has made the player stronger", [&] { return bag.property() != before; }, 3);
    seconds(1);
    EXPECT_EQ(infused.getZhuLingShowText(11001).markup, entries);
    picture("zhuling_inlaid");
    // The tip of the weapon is shown over the window. The tap on the tab that follows has to make
    // it disappear, or it would stay in the way.
    Hooks::showTips(session<ItemDataManager>().getDataByPart(1), false, characterWindow);
    seconds(.5);
    picture("zhuling_tip");
    tap(inlayTab);
    waitForEnd(itemTip, 2);
    tap(removeStoneButton);
    until(
        "the stone is back in the bag", [&] { return bag.property() == before; }, 3);

    // The player transfers an attribute from one stone to another. The first stone is used up.
    tap(transferTab);
    auto stones = [&] { return bag.count(legendaryStone); };
    // A copy of the first entry of the stone is kept, because the stone itself is used up by the
    // transfer. Afterwards the remaining stone must have an entry with the same attribute and the
    // same value.
    auto wanted = infused.of(slotOf(legendaryStone))[0];
    seconds(.5);
    // The order of the two taps matters: the stone that is given up comes first, and the one that
    // receives the attribute second. Each call adds luck four times, so the two calls need the 8
    // charms that the player got at the start.
    auto putIn = [&](const char* given, const char* target) {
        for (const char* stone : {given, target}) tap(std::string(mergeStones) + stone);
        for (int i = 0; i < 4; ++i) tap(moreLuckButton);
    };
    putIn("item1", "item2");
    picture("zhuling_transfer");
    tap(transferButton);
    EXPECT_TRUE(isSaid(the(messageWindow), "成功后传说灵石消失，只有"));
    tap(dontAskAgainBox);
    tap(yesButton);
    seconds(.6);
    picture("zhuling_flying");
    until(
        "the first stone is used up", [&] { return stones() == 1; }, 5);
    seconds(1);
    EXPECT_TRUE(any(infused.of(slotOf(legendaryStone)),
                    [&](const Washed& entry) { return entry.part == wanted.part && entry.value == wanted.value; }));
    putIn("item1", "item0");
    tap(transferButton);
    seconds(3);
    EXPECT_TRUE(isSaid(the(messageWindow), "精良灵石"))
        << "the player is asked again, because he has ticked the box for another kind of stone";
    // The answer no keeps both fine stones. Together with the legendary stone that is left, there
    // are three stones for the merging.
    tap(noButton);

    // The player merges stones. A stone that he had selected before he lost the connection isn't selected any more, and
    // no stone can be selected twice.
    expectLog(connectionError);
    // A stone is selected before the connection is lost, and the five seconds give the client time
    // to connect again. If it still counted as selected, the taps that follow would start from a
    // wrong selection.
    tap(mergeTab);
    tap(firstMergeStone);
    server->drop(demo::Door::Gate);
    seconds(5);
    tap(fillButton);
    for (const char* item : {"item0", "item0", "item1"}) tap(mergeStones + std::string(item));
    picture("zhuling_compose");
    tap(mergeButton);
    tap(dontAskAgainBox);
    confirm();  // the question warns that the attributes of the stones are lost
    waitFor(newStoneWindow, 5);
    seconds(.5);
    picture("zhuling_made");
    tap(closeNewStoneButton);
}

TEST_F(Character, WearsAMedalThatGrowsWithAchievements) {
    demo::Role& role = enterGrown(12);
    constexpr int32_t medalPart = 19;
    // Looks the medal up each time, because raising it puts an item with another number in its
    // place. The result is null while the player wears none, so the first medal must be there
    // before its number is read.
    auto medal = [&] { return role.get<demo::Bag>().worn(medalPart); };
    open(achievementsWindow);
    tap(medalTab);
    seconds(.5);
    picture("xunzhang_none");
    tap(getMedalButton);
    until(
        "the player wears the first medal", [&] { return medal() != nullptr; }, 3);
    seconds(1);
    picture("xunzhang");
    int32_t first = medal()->cid;
    tap(raiseMedalButton);
    until(
        "the player wears a better medal", [&] { return medal()->cid != first; }, 3);
    seconds(1);
}

TEST_F(Character, GetsAFreeOutfitPieceByPiece) {
    constexpr int32_t firstPiece = 104501411;
    // Level 20 lies between the levels of the first two pieces, 15 and 25. The player can claim
    // the first piece at once, and for the second he can read the condition but doesn't meet it
    // yet.
    demo::Role& role = enterGrown(20);
    role.get<demo::Effort>().kills = 10;
    open(freeOutfitWindow);
    tap(nextPieceButton);
    EXPECT_EQ(text(conditionLabel), "等级达到15级")
        << "the window still shows the first piece, for level 15, because the player hasn't claimed it";
    tap(claimPieceButton);
    until(
        "the player has the first piece", [&] { return role.get<demo::Bag>().count(firstPiece) == 1; }, 3);
    seconds(.5);
    tap(nextPieceButton);
    EXPECT_EQ(text(conditionLabel), "等级达到25级") << "the second piece is for level 25";
    picture("mianfeisz_second");
}

TEST_F(Character, ExchangesMaterialsForEquipment) {
    auto& bag = enterGrown(40).get<demo::Bag>();
    bag.give(divineShard, 5);
    open(divineEquipmentWindow);
    tap(exchangeTab);
    seconds(1);
    tap(moreButton);
    picture("duihuan");
    // The item is read from the first row of the list, so the test needn't know which piece is on
    // offer. One tap on the button for more makes it two pieces, and they cost one shard each: 5 -
    // 2 = 3 are left.
    int32_t offered = *the<List>(exchangeList).getItem<int32_t>(0);
    tap(exchangeButton);
    tap(yesButton);
    until(
        "the player has two pieces", [&] { return bag.count(offered) == 2; }, 3);
    EXPECT_EQ(bag.count(divineShard), 3);
}

TEST_F(Character, HidesWingsButNotOtherPlayers) {
    demo::OnOrder::all().at("level")(enterGrown(69), {70});  // at level 70 the settings are reset, and all is shown
    seconds(1);
    Play::open(settingsWindow);
    tap(displayTab);
    // A box without a tick means that the thing is shown: this one isn't selected, and the other
    // players are visible. One tap on the box for the wings therefore hides them.
    EXPECT_FALSE(the<CheckBox>(showPlayersBox).selected());
    tap(showWingsBox);
    EXPECT_FALSE(FuzhuDatacontrol::isShown(FuzhuDatacontrol::wings));
    EXPECT_TRUE(FuzhuDatacontrol::isShown(FuzhuDatacontrol::others));
}

// The second password protects the player's items. After five wrong passwords he has to wait.
TEST_F(Character, IsAskedForHisSecondPasswordOncePerLogin) {
    // The passwords differ in the last digit alone, so the client must compare all six. There is
    // no button to confirm: the sixth digit completes the entry.
    const std::string_view password = "135790", wrongPassword = "135791";
    // The keys are numbered from 1 to 10, and the tenth is the zero: '5' taps jian_5 and '0' taps
    // jian_10. Each call must type a whole password, or the next one would continue the unfinished
    // entry.
    auto type = [&](std::string_view digits) {
        for (char digit : digits) tap(passwordKey + (digit == '0' ? "10" : std::string(1, digit)));
        seconds(.5);
    };
    // Asks the client to drop the first item, as the player would. Empty places in the list are
    // null and are skipped. The bag must hold at least one item, because the result of the search
    // is used at once.
    auto dropFirstItem = [&] {
        const auto& items = session<ItemDataManager>().itemarr();
        SendEvent(Events::s_diuqi, **std::ranges::find_if(items, [](const auto& item) { return item != nullptr; }));
        seconds(.5);
    };
    auto& bag = enterGrown(10).get<demo::Bag>();

    // The player sets the password by typing it twice, and enters the game again.
    Play::open(settingsWindow);
    tap(displayTab);
    seconds(.5);
    picture("mima_settings");
    tap(setPasswordButton);
    type(password);
    type(password);
    waitForEnd(passwordWindow, 3);
    stop();
    server->step();
    enterGame();

    // Before the player can drop an item he must type the password.
    auto itemsBefore = bag.list(SequenceUtil::sBag).items.size();
    dropFirstItem();
    waitFor(passwordWindow, 3);
    picture("mima");
    type(wrongPassword);
    EXPECT_TRUE(isShown(passwordWindow));
    type(password);
    waitForEnd(passwordWindow, 3);
    // The right password just unlocks the items. The drop that led to the question isn't made up
    // for, so the number of items is unchanged, and the player has to drop the item again. This
    // time no question comes.
    EXPECT_EQ(bag.list(SequenceUtil::sBag).items.size(), itemsBefore);
    dropFirstItem();
    EXPECT_EQ(bag.list(SequenceUtil::sBag).items.size(), itemsBefore - 1);

    // After five wrong passwords the window closes, and opens again ten minutes later.

    stop();
    server->step();
    enterGame();
    dropFirstItem();
    for (int i = 0; i < 5; ++i) type(wrongPassword);
    EXPECT_FALSE(isShown(passwordWindow)) << "even the right password would be refused now";
    dropFirstItem();
    EXPECT_FALSE(isShown(passwordWindow));
    // The ten minutes are 600000 milliseconds. The server's clock is moved forward, so the test
    // needn't wait for them.
    server->advance(600'000);
    seconds(1);
    dropFirstItem();
    EXPECT_TRUE(isShown(passwordWindow)) << "the player may try again";
}

TEST_F(Character, MakesDivineEquipmentAndWearsHonours) {
    demo::Role& role = enterGrown(40);
    auto& bag = role.get<demo::Bag>();
    constexpr int32_t firstSword = 109603001, awakeningStone = 250310090, honourSword = 109604101, part = 30;
    open(divineEquipmentWindow);
    EXPECT_FALSE(isShown(secondMaterial)) << "the first piece comes from the shop";
    picture("rongzhuang_first");
    // Four shards are exactly what the better sword costs, and so none is left afterwards. The
    // numbers of the swords follow each other: 109603001 becomes 109603002. The sword is worn
    // before the button is tapped, because it is the piece that is improved.
    bag.give(divineShard, 4);
    bag.wearNew(firstSword);
    seconds(1);
    tap(makeButton);
    until(
        "the sword has become a better one", [&] { return bag.worn(part)->cid == firstSword + 1; }, 3);
    seconds(1);
    EXPECT_EQ(bag.count(divineShard), 0);
    picture("rongzhuang_made");
    bag.give(awakeningStone, 1);
    int32_t before = powerOf(role);
    tap(awakenTab);
    tap(makeButton);
    until(
        "the awakened sword makes the player stronger", [&] { return powerOf(role) > before; }, 3);
    seconds(.5);
    picture("rongzhuang_awakened");
    EXPECT_EQ(Script::eval("ScriptApp.getInstanceScript('QiLingData').qilingPart[30]").text(), "1")
        << "scripts know that the sword is awakened";
    bag.wearNew(honourSword);
    open(characterWindow);
    tap(honourTab);
    seconds(1);
    picture("rongyao");
}

TEST_F(Character, EquipmentIsShownInWindowsOfScripts) {
    enterGrown(40);
    // A script puts the view with the worn equipment into its own window. The view reports the selected slots.
    Script::execute(R"(
        var told = ""; function hears(slot) { told += slot.index + " "; }
        var page = new User_eq(); page.init(false, "", true); page.setusdata(UserData.data);
        page.user_zb.selectClickHandler(new Handler(hears));
        var window = new Dialog(); window.setSize(600, 600); window.addChild(page); window.show();
        page.user_zb.selectItem(page.user_zb.getitemBox(3)); page.user_zb.upDateType(3);)");
    seconds(.5);
    picture("script_worn");
    // The selection of box 3 reports "3 ", and the change to type 3 then reports "1 ". The
    // comparison of the two numbers of the player adds "true", which makes "3 1 true". The
    // variables of this script live on, and the next one puts its views into the same window.
    EXPECT_EQ(Script::eval("told + (page.user_zb.usdata.id == UserData.data.id)").text(), "3 1 true");
    // Another script connects the list of holy spirits with the view of the selected spirit.
    Script::execute(R"(
        var places = ScriptApp.runScript("ShengLingEquipmentView"); window.addChild(places);
        var spirit = ScriptApp.runScript("ShengLingUpgradeView"); spirit.tag = 5000000;
        places.selectClickHandler(new Handler(spirit.selectItem)); places.restSelect();)");
    // The name of the weapon can appear here only if the selection in the list has reached the
    // other view through the handler.
    EXPECT_EQ(Script::eval("spirit.lab_name.text").text(), "武器");
}

TEST_F(Character, MakesEquipmentForHisOtherClasses) {
    demo::Role& role = enterGrown(40);
    auto& bag = role.get<demo::Bag>();
    constexpr int32_t classStone = 250310091;
    bag.give(divineShard, 12);
    bag.give(coin, 50000);
    int32_t first = role.record.faction, second = otherClass(first);
    open(divineEquipmentWindow);
    tap(classesTab);
    seconds(.5);
    EXPECT_TRUE(isShown(divineTab)) << "without a second class the tab can't be opened";

    // The player learns a second class, for which he has no weapon.
    int32_t weapon = bag.worn(1)->cid;
    role.get<demo::Player>().travel(MAP_CAMP, {29, 22});
    waitForScene(MAP_CAMP);
    open(divineEquipmentWindow);
    SendEvent(Events::playerzhuanzhi, second);
    until(
        "the player has the second class", [&] { return myself().faction == second; }, 5);
    EXPECT_FALSE(bag.worn(1)) << "the player's weapon belongs to his first class";
    open(divineEquipmentWindow);
    tap(othersTab);
    seconds(.5);
    picture("rongzhuang_recipes");
    tap(classesTab);
    seconds(.5);
    picture("rongzhuang_class");
    bag.give(classStone, 5);
    tap(makeButton);
    until(
        "the player wears the new weapon", [&] { return bag.worn(1) != nullptr; }, 3);
    seconds(.5);
    picture("rongzhuang_class_made");

    // A better weapon would have neither the luck nor the insurance of the old one. The player is told so.
    ItemRecord lucky = *bag.worn(1);
    lucky.lucky = 2;
    lucky.jianding = 1;
    bag.change(lucky);
    bag.give(classStone, 10);
    seconds(.5);
    tap(makeButton);
    EXPECT_TRUE(isSaid(the(messageWindow), "的幸运、保险")) << "the question names what the player would lose";
    picture("rongzhuang_class_asks");
    shownMyAlert()->close();
    tap(reincarnationTab);
    role.record.time = 0;
    SendEvent(Events::playerzhuanzhi, first);
    until(
        "the player has his first class again", [&] { return myself().faction == first; }, 5);
    EXPECT_EQ(bag.worn(1)->cid, weapon);
}

// The player gets two new skills. While the first one is shown, he changes his class. The second one must not be shown
// then.
TEST_F(Character, IsntToldOfNewSkillsOfAClassThatHeHasLeft) {
    demo::Role& role = enterGrown(40);
    struct NewSkills {
        int32_t shown, waiting;
        const char* nameOfWaiting;
    };
    constexpr NewSkills newSkills[] = {
        {411000003, 411000005, "直刺"}, {421000001, 421000008, "冰咆哮"}, {431000002, 431000004, "治愈"}};
    // The second class is the next one in a circle: 1 leads to 2, 2 to 3 and 3 to 1. The classes
    // count from 1 but the rows of the table from 0, so class 3 uses newSkills[2].
    int32_t first = role.record.faction, second = first % 3 + 1;
    const NewSkills& skills = newSkills[first - 1];
    role.get<demo::Player>().travel(MAP_CAMP, {29, 22});
    waitForScene(MAP_CAMP);
    // Both messages are sent at once. The client shows one skill after the other, so the second
    // has to wait while the window of the first is open, and the class changes in that time.
    role.send(skillRose, skills.shown, int32_t{0});
    role.send(skillRose, skills.waiting, int32_t{0});
    waitFor(newSkillWindow);
    ConnectionManager::getConnection().Send(switchClass, second);
    until(
        "the player has changed his class", [&] { return myself().faction == second; }, 2);
    // Looks twelve times, every half second, so for about six seconds. The window of the first
    // skill may still be open, which is why an open window is no failure as long as it doesn't
    // name the waiting skill.
    for (int i = 0; i < 12; ++i, seconds(.5))
        EXPECT_TRUE(!isShown(newSkillWindow) || text(newSkillLabel) != skills.nameOfWaiting);
}

// The client puts a better necklace on for the first class, although the player uses the second class at present.
TEST_F(Character, IsToldWhichOfHisClassesPutsANecklaceOn) {
    constexpr int32_t necklace = 107000051;
    demo::Role& role = enterGrown(60);
    int32_t first = role.record.faction, second = first % 3 + 1;
    role.get<demo::Player>().travel(MAP_CAMP, {29, 22});
    waitForScene(MAP_CAMP);
    ConnectionManager::getConnection().Send(switchClass, second);
    until("the player has changed his class", [&] { return myself().faction == second; });
    auto& bag = role.get<demo::Bag>();
    // Both slots of the first class are emptied, so that the new necklace is better than what he
    // wears there. A slot that is already empty is left alone.
    for (int32_t worn : {SequenceUtil::sBody + 8, SequenceUtil::sBody + 7})
        if (bag.inSlot(worn)) bag.takeOff(worn);
    bag.give(necklace);
    // The message must name the first class, not the one that the player uses at present, followed
    // by "has put on" and the name of the necklace.
    until("the player is told", [&] { return isToldOf(MoreUtil::jobName(first) + "穿上了" + PropsVO(necklace).name); });
    picture("worn_by_other_class");
}

TEST_F(Character, TheWindowOfHonoursLeadsToTheMakingOfEquipment) {
    enterGrown(40);
    open(honoursWindow);
    seconds(1);
    picture("shoucangsh");
    tap(goToFifthHonourButton);
    waitFor(makingPage);
}

TEST_F(Character, ReadsWhichAttributesHisSetsBring) {
    constexpr int32_t shoes = 105000001, hood = 103000101, gloves = 106000001;
    demo::Role& role = enterGrown(60);
    auto& bag = role.get<demo::Bag>();
    bag.wearNew(hood);
    bag.wearNew(gloves);
    constexpr size_t life = 0;  // the index of the attribute
    // The value is noted when two of the three pieces are worn. The shoes complete the set, so the
    // step from here contains both their own 2 and the 20 of the set, 22 together.
    double before = bag.property().at(life);
    bag.wearNew(shoes);
    EXPECT_EQ(bag.property().at(life), before + 2 + 20) << "the shoes bring 2 and the complete set brings 20";
    seconds(.5);
    open(characterWindow);

    // The buttons beside the equipment open windows with the attributes of each set.
    for (const char* setNumber : {"4", "3", "5", "2", ""}) {
        // The second button opens a window of its own kind, while the others share one. Each
        // window is closed before the next tap, or waitFor() could be content with the one from
        // the round before.
        std::string window = *setNumber == '2' ? "shenzhuang_taozhuang" : setWindow;
        tap(std::string(setButton) + setNumber);
        waitFor(window);
        picture(std::string("set") + setNumber);
        tap(window + "/close");
    }
    tap(suppressionButton);
    waitFor(suppressionWindow);
    picture("suppression");
}

// The names of the attributes are in the layout, and their values in a message of the server. Each value must be shown
// beside the right name.
TEST_F(Character, ReadsEachAttributeInItsOwnRow) {
    constexpr int32_t attributesChanged = 9;
    enterGame();
    std::vector<double> values(Strength::count);
    // Each attribute gets a value of its own, 1000 for index 0, 1001 for index 1 and so on. If two
    // rows were exchanged, the wrong number would show it, which equal values would hide.
    for (size_t index = 0; index < values.size(); ++index) values[index] = 1000. + static_cast<double>(index);
    role().send(valuesChanged, role().record.id, attributesChanged, FightValues::of(values));
    seconds(.5);
    open(characterWindow);

    // The labels are in pairs: a name, and then its value.
    std::map<std::string, std::string> rows;
    const UILabel* name = nullptr;
    // A label without a partner is kept as the name, and the next label is its value, after which
    // the search for a name begins again. If something other than a label follows a name, the name
    // is dropped and no row is made.
    for (const auto& part : the(attributes).children()) {
        auto* label = dynamic_cast<const UILabel*>(part.get());
        if (name && label) rows[name->text()] = label->text();
        name = name ? nullptr : label;
    }
    std::vector<std::string> missing;
    // Both ends of the range are included. An attribute with the number 5 must be shown as 1005,
    // or as a percentage if it is a share. Names without a row are collected first, so that a
    // failure lists them together.
    for (int32_t attribute = Strength::Hit; attribute <= Strength::Loot; ++attribute) {
        auto row = rows.find(attributeName(attribute));
        int32_t value = 1000 + attribute;
        if (row == rows.end()) missing.push_back(attributeName(attribute));
        else EXPECT_EQ(row->second, Strength::isShare(attribute) ? percent(value) : std::to_string(value));
    }
    EXPECT_EQ(missing, std::vector<std::string>{"神圣"}) << "the game doesn't use this attribute";
}

TEST_F(Character, TakesANewName) {
    enterGame();
    role().get<demo::Bag>().give(ItemConst::Gaiming, 1);
    open(renameWindow);
    // The size counts bytes. A Chinese character takes three of them in UTF-8, so the proposal has
    // at least two such characters. The new name must replace it completely, since the server is
    // expected to have exactly the typed text.
    EXPECT_GE(text(nameInput).size(), 6u) << "there is a proposal";
    type(nameInput, "燕归来");
    tap(confirmNameButton);
    confirm();
    until(
        "the server has the new name", [&] { return role().record.nickname == "燕归来"; }, 3);
}

}  // namespace
