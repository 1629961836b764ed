#include "Bag.h"
#include "base/lists.h"
#include "combat/events.h"
#include "combat/FightConfig.h"
#include "combat/HookDataControl.h"
#include "config/Setting.h"
#include "Deeds.h"
#include "Drop.h"
#include "engine/sprites/Arc.h"
#include "features/companions/hero/events.h"
#include "features/companions/hero/XinheroMange.h"
#include "features/companions/tiers/Tiers.h"
#include "features/companions/wardrobe/messages.h"
#include "features/companions/wardrobe/YiChuControl.h"
#include "features/companions/weapons/messages.h"
#include "Fighter.h"
#include "gamedata/CoolManager.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "gamedata/TaskTrackItemVO.h"
#include "gamedata/UserData.h"
#include "Heroes.h"
#include "net/ConnectionManager.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/UIopenManager.h"
#include "session/NewHeroZhaoHuan.h"
#include "Skills.h"
#include "Tasks.h"
#include "velm/DialogManager.h"
#include "velm/List.h"
#include "velm/UIButton.h"
#include "velm/UIMouseMgr.h"
#include "Wardrobe.h"
#include "world/entities/Pet.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"

namespace {

// The heroes, mounts, wings, outfits and weapons that accompany the player.
struct Companions : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto gatheringBar = "caijizhong";
    static constexpr auto trainWingsButton = "chibang/btn_zidong";
    static constexpr auto getWingsButton = "chibang/but_jihuo";
    static constexpr auto buyFeathersBox = "chibang/check_gm";
    static constexpr auto closeWingsButton = "chibang/close";
    static constexpr auto wingsModel = "chibang/view_model";
    static constexpr auto dialogue = "duibai";
    static constexpr auto continueHint = "duibai/lab_tishi";
    static constexpr auto wearerList = "hanghui_cangkutips/list_xz";
    static constexpr auto useComboButton = "heji/btn_cd";
    static constexpr auto buyComboButton = "heji/btn_jh";
    static constexpr auto comboNameLabel = "heji/lab_szname";
    static constexpr auto secondCombo = "heji/list_sd/item1";
    static constexpr auto trainMountOnceButton = "juese_zuoqi/btn_peiyan";
    static constexpr auto rideButton = "juese_zuoqi/btn_shangxia";
    static constexpr auto trainMountButton = "juese_zuoqi/btn_zidong";
    static constexpr auto previousMountButton = "juese_zuoqi/btn_zuo";
    static constexpr auto getMountButton = "juese_zuoqi/but_jihuo";
    static constexpr auto buyFodderBox = "juese_zuoqi/check_gm";
    static constexpr auto heroExpLabel = "lixianjingyan/yxexp";
    static constexpr auto comboSlot = "mobileSkill/view_heji/mobileSkillitem/item";
    static constexpr auto rideShortcut = "mobile_shang/but_3";
    static constexpr auto mallWindow = "new_shangcheng";
    static constexpr auto weaponsWindow = "shenbinglu";
    static constexpr auto carryWeaponButton = "shenbing/btn_chuandai";
    static constexpr auto getWeaponButton = "shenbing/btn_jihuo";
    static constexpr auto weaponTierTab = "shenbing/btn_shengjie";
    static constexpr auto raiseWeaponButton = "shenbing_sx/btn_peiyan";
    static constexpr auto wearButton = "yichu_shizhuang/btn_cd";
    static constexpr auto activateOutfitButton = "yichu_shizhuang/btn_jh";
    static constexpr auto raiseOutfitButton = "yichu_shizhuang/btn_sx";
    static constexpr auto mountOutfitsTab = "yichu_shizhuang/btn_xy";
    static constexpr auto secondOutfit = "yichu_shizhuang/list_sd/item1";
    static constexpr auto heroWingsTab = "yingxiong1/btn_chibang";
    static constexpr auto heroTrainingTab = "yingxiong1/but_jn";
    static constexpr auto heroesTab = "yingxiong1/but_juese";
    static constexpr auto trainHeroWingsButton = "yingxiong_chibangyou/btn_zidong";
    static constexpr auto getHeroWingsButton = "yingxiong_chibangyou/but_jihuo";
    static constexpr auto trainHeroesButton = "yingxiong_jineng2/btn_peiyan";
    static constexpr auto callSettingsButton = "yingxiong_yingxiong1/btn_szzh";
    static constexpr auto callHeroesButton = "yingxiong_yingxiong1/btn_zhaohuan";
    static constexpr auto dismissHeroesButton = "yingxiong_yingxiong1/btn_zhaohui";
    static constexpr auto saveCallSettingsButton = "zidongzhaohuan/but_queding";

    // The ids of some main tasks
    static constexpr int32_t firstTask = 100000001, heroTask = 100000011, taskAfterHeroWindow = 100000012,
                             wingsTask = 100000043;
    static constexpr int32_t fodder = 210205011, feather = 210205012;  // to train mounts and wings
    static constexpr int32_t comboSkill = 462000011;                   // the skill that the player uses with his heroes

    Companions() { enterGame(); }
    // Raises the player to this level without the new skills, whose notices would lie over the tested windows.
    void grow(int32_t level) {
        role().record.lvl = myself().lvl = level;
        demo::recount(role());
        auto& player = role().get<demo::Player>();
        demo::hurt(player, -player.maxhp, demo::Hurt::Silent, player);  // gives the player his full life
    }
};

TEST_F(Companions, HeroesComeAlongFightAndAreTrained) {
    grow(26);
    role().get<demo::Tasks>().giveUp(firstTask);
    role().get<demo::Tasks>().take(heroTask);
    role().get<demo::Player>().travel(HeroMapId, {30, 39});
    waitForScene(HeroMapId);
    waitFor(continueHint);
    seconds(1);
    picture("heroes_wait");
    waitForEnd(dialogue);
    constexpr int32_t joinService = 332, knight = 800500022;
    NpcService::serve(joinService, knight);
    until(
        "three heroes accompany the player", [] { return ThingUtil::getThingsByKind(AnKind::PET).size() >= 3; }, 5);
    seconds(2);
    picture("heroes");
    ++role().record.lvl;
    role().get<demo::Heroes>().change();
    until(
        "all heroes shine because they have reached the next level",
        [] {
            auto isShining = [](const auto& effect) { return effect->name == "sj"; };
            return std::ranges::all_of(ThingUtil::getThingsByKind(AnKind::PET), [&](Thing* hero) {
                return any(hero->body->children(),
                           [&](const auto& group) { return any(group->children(), isShining); });
            });
        },
        1);
    seconds(.3);
    picture("heroes_rise");

    // The heroes also accompany the player into the next scene, and fight there. He gives up his main task, because it
    // would lead him away when he has killed the monsters.
    if (auto story = role().get<demo::Tasks>().ofType(TaskTrackItemVO::T_truck))
        role().get<demo::Tasks>().giveUp(story->id);
    role().get<demo::Player>().travel(MAP_WOOD, {14, 16});
    waitForScene(MAP_WOOD);
    until(
        "the heroes are in the new scene", [] { return ThingUtil::getThingsByKind(AnKind::PET).size() >= 3; }, 5);
    demo::Monster& enemy = role().get<demo::Player>().scene->spawn(goblin, {15, 17});
    demo::did(role(), demo::Deed::Charged, 1, 1000);  // the heroes get shields when the player buys ingots
    auto* pet = dynamic_cast<Pet*>(ThingUtil::getThingsByKind(AnKind::PET)[0]);
    until(
        "the hero has a shield", [&] { return pet->petData().hudun > 0; }, 2);
    auto hero = role().get<demo::Player>().scene->find<demo::Living>(pet->petData().id);
    int64_t lifeBefore = hero->hp;
    demo::hurt(*hero, 5, demo::Hurt::Plain, enemy);
    EXPECT_EQ(hero->hp, lifeBefore);
    demo::strike(role().get<demo::Player>(), enemy, .1);
    until(
        "the heroes have killed the player's enemy", [&] { return enemy.hp == 0; }, 15);
    picture("heroes_fight");

    // The player and his heroes attack together with a combined skill. He has chosen this skill in the wardrobe.
    constexpr int32_t frost = 462000021;
    role().get<demo::Skills>().learn(frost);
    ConnectionManager::getConnection().Send(useOutfitSet, frost);
    until(
        "the player has chosen the skill", [] { return session<YiChuControl>().chosenSkill() == frost; }, 2);
    demo::Monster& archer = role().get<demo::Player>().scene->spawn(skeleton, {16, 18});
    seconds(.5);
    session<FightConfig>().selectID(archer.id);
    seconds(.5);
    press(Key{'5'});
    until(
        "the combined skill has hit",
        [&] { return session<CoolManager>().isCool(comboSkill) && archer.hp < archer.maxhp; }, 5);
    seconds(.3);
    // After the skill was used, an arc over its slot shows how much of the waiting time is over. Returns the length of
    // the arc in degrees, or -1 if there is none.
    auto waited = [&] {
        for (const auto& part : the(comboSlot).children())
            if (auto arc = std::dynamic_pointer_cast<Arc>(part)) return arc->arcRange;
        return -1.;
    };
    double before = waited();
    EXPECT_GE(before, 0);
    picture("hero_combo");
    SendEvent(Events::skill_info_sendjichu);  // as the window of skills does
    seconds(.2);
    EXPECT_GT(waited(), before) << "the window of skills doesn't start the waiting time again";

    // The client uses the combined skill automatically against bosses, if the player has allowed it.
    until(
        "the skill can be used again", [] { return !session<CoolManager>().isCool(comboSkill); }, 30);
    FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZhenBaoSkill] = 1;
    auto& figure = role().get<demo::Player>();
    demo::Monster& boss = figure.scene->spawn(minotaur, {figure.px + 1, figure.py + 1});
    boss.hp = boss.maxhp = 100000;
    until(
        "the client sees the boss", [&] { return ThingUtil::getThingById(boss.id); }, 2);
    stopAutoFight();
    session<FightConfig>().selectID(boss.id);
    startAutoFight();
    until(
        "the client has used the combined skill", [] { return session<CoolManager>().isCool(comboSkill); }, 30);
    killAll(role());
    stopAutoFight();

    // The player trains the heroes, which makes him stronger as well, and gives them wings.
    role().get<demo::Heroes>().energy = 1000;
    SendEvent(Events::HERO_INFO);
    int64_t life = myself().maxhp;
    open("hero");
    seconds(2);
    picture("hero_window");
    tap(heroTrainingTab);
    tap(trainHeroesButton);
    until(
        "the heroes and the player are stronger",
        [&] { return myself().heroId[2]->jmlvl == 1 && myself().maxhp > life; }, 3);
    seconds(1);
    picture("hero_training");

    tap(heroWingsTab);
    seconds(.5);
    picture("hero_wingless");
    tap(getHeroWingsButton);
    until(
        "the heroes have wings", [] { return myself().hrwinid == 103201500; }, 3);
    seconds(1);
    role().get<demo::Bag>().give(coin, 200000);
    tap(trainHeroWingsButton);
    until(
        "the wings have the next level", [] { return myself().hrwinlvl == 2; }, 3);
    seconds(1);
    picture("hero_wings");

    // The player sends the heroes away and calls them again.
    tap(heroesTab);
    seconds(1);
    picture("hero_winged");
    tap(dismissHeroesButton);
    until(
        "no hero is in the scene",
        [] {  // there may be another creature: Taoists can call one
            return std::ranges::none_of(ThingUtil::getThingsByKind(AnKind::PET), [](Thing* pet) {
                return static_cast<Pet*>(pet)->petData().PetType == PetData::Type_zhanshen;
            });
        },
        3);
    tap(callHeroesButton);
    until(
        "the heroes are back", [] { return ThingUtil::getThingsByKind(AnKind::PET).size() >= 3; }, 5);
    EXPECT_EQ(myself().hrzhNum, 1);
    seconds(1);
    picture("heroes_called");

    // After three hours outside the game the heroes have got experience, too.
    stop();
    server->advance(3 * 3'600'000);
    enterGame();
    waitFor(offlineExpWindow);
    EXPECT_TRUE(isShown(heroExpLabel));
    seconds(3);
    DialogManager::current().closeAll();  // closes notices of new skills; the window with the experience stays
    seconds(.5);
    picture("offline");
    tap(claimOfflineExpButton);
    until(
        "the heroes are in the scene again", [] { return ThingUtil::getThingsByKind(AnKind::PET).size() >= 3; }, 5);

    // Dead heroes live again in the next scene. When the player dies, they don't fight.
    auto isFighting = [](size_t index) {
        const PetData& hero = *myself().heroId[index];
        return hero.gjstate && hero.hp > 0;
    };
    auto isAnyFighting = [&] { return isFighting(0) || isFighting(1) || isFighting(2); };
    demo::Monster& killer = figure.scene->spawn(skeleton, figure.scene->openNear(figure.cell()));
    for (Thing* fallen : ThingUtil::getThingsByKind(AnKind::PET)) {
        auto& living = *figure.scene->find<demo::Living>(fallen->data().id);
        demo::hurt(living, living.maxhp * 10, demo::Hurt::Plain, killer);
    }
    until(
        "all heroes are dead", [&] { return !isAnyFighting(); }, 3);
    figure.travel(MAP_VILLAGE, {20, 20});
    waitForScene(MAP_VILLAGE);
    until(
        "all heroes fight again", [&] { return isFighting(0) && isFighting(1) && isFighting(2); }, 5);
    demo::hurt(figure, figure.maxhp * 100, demo::Hurt::Plain, killer);
    until(
        "no hero fights any more", [&] { return !isAnyFighting(); }, 3);
}

// A player with a certain title can let the client call his heroes.
TEST_F(Companions, HeroesAreCalledAutomaticallyWhenOneHasDied) {
    grow(40);
    auto& heroes = role().get<demo::Heroes>();
    auto& figure = role().get<demo::Player>();
    heroes.joined = true;
    heroes.call();
    SendEvent(Events::HERO_INFO);
    constexpr int32_t callerTitle = 5;
    demo::entitle(role(), callerTitle);
    Setting::challenge = 1;
    auto allStand = [] {
        return std::ranges::all_of(myself().heroId, [](const auto& hero) { return hero && hero->gjstate; });
    };
    // Takes this share of a hero's life. From 1 on the hero dies.
    auto hurtHero = [&](size_t index, double share) {
        auto& hero = *figure.scene->find<demo::Living>(myself().heroId[index]->id);
        demo::hurt(hero, static_cast<int64_t>(double(hero.maxhp) * share), demo::Hurt::Plain, figure);
    };
    const std::string callingBar = "yingxiong_zhaohuan";  // shown while the heroes are being called
    until("three heroes are there", allStand, 5);
    seconds(1);

    // One hero dies and is called back only once, although another hero is hurt in the meantime.
    hurtHero(0, 2);
    waitFor(callingBar, 2);
    for (int i = 0; i < 20; ++i) {
        hurtHero(1, .01);
        seconds(.3);
    }
    EXPECT_TRUE(allStand());
    EXPECT_EQ(heroes.calls, 1);

    // If the server refuses the call, the client doesn't try again for the same hero.
    server->refused[Events::send_hero_zhaohuan] = -2222;
    hurtHero(0, 2);
    waitFor(callingBar, 2);
    waitForEnd(callingBar, 4);
    for (int i = 0; i < 20; ++i) {
        hurtHero(1, .01);
        seconds(.1);
        EXPECT_FALSE(isShown(callingBar));
    }
    server->refused.clear();

    // The call ends when the player dies.
    hurtHero(1, 2);
    waitFor(callingBar, 2);
    demo::hurt(figure, figure.maxhp * 10, demo::Hurt::Plain, figure);
    waitForEnd(callingBar, 4);
    seconds(1);
    EXPECT_EQ(heroes.calls, 1) << "the heroes would leave a dead player at once";
    tap(reviveButton);
    until("the player lives again", [] { return myself().hp > 0; });

    // A player who has no free calls left is asked whether he pays with an item. After he has said no, he isn't asked
    // again.
    heroes.calls = 100;
    heroes.call();
    SendEvent(Events::HERO_INFO);
    role().get<demo::Bag>().give(XinheroMange::callingItem());
    until("three heroes are there again", allStand, 5);
    seconds(1);
    hurtHero(0, 2);
    tap(noButton);
    for (int i = 0; i < 10; ++i) {
        hurtHero(1, .01);
        seconds(.3);
        EXPECT_FALSE(isShown(messageWindow));
    }

    // In the settings the player chooses when his heroes are called. One hero is dead already.
    heroes.calls = myself().hrzhNum = 0;
    role().get<demo::Tasks>().giveUp(firstTask);
    role().get<demo::Tasks>().take(taskAfterHeroWindow);
    seconds(.5);
    open("hero");
    tap(callSettingsButton);
    tap(saveCallSettingsButton);
    waitFor(callingBar, 2);
    until("all heroes are back", allStand, 5);
    seconds(1);

    // While the player is busy with something else, the call waits.
    session<NewHeroZhaoHuan>().showView([] {}, NewHeroZhaoHuan::ChangeClass);
    hurtHero(0, 2);
    until("the heroes are called afterwards", allStand, 10);
}

TEST_F(Companions, TrainingStopsWhenThePlayerIsAskedOrPutsThePhoneAway) {
    constexpr int32_t wings = 103201403;
    grow(70);
    role().get<demo::Bag>().wearNew(wings);
    role().get<demo::Bag>().give(coin, 30000);
    seconds(1);
    closeNotices();
    auto train = [&] {
        tap(trainWingsButton);
        seconds(2);
        EXPECT_EQ(the<UIButton>(trainWingsButton).label(), "取消培养");
    };
    auto expectNoTraining = [&](const char* why) {
        seconds(.5);  // an answer may be on its way
        int64_t left = role().get<demo::Bag>().count(coin);
        seconds(4);
        EXPECT_EQ(role().get<demo::Bag>().count(coin), left) << why;
    };
    open(wingsWindow);
    tap(buyFeathersBox);
    train();
    tap(closeWingsButton);
    EXPECT_TRUE(isShown(messageWindow));
    expectNoTraining("the player is asked whether he wants to close the window");
    tap(noButton);
    train();
    game->window.happen({Input::Background});
    expectNoTraining("the phone is put away");
    game->window.happen({Input::Foreground});
}

TEST_F(Companions, TrainedWingsShowAnAnimationWhenTheyReachTheNextTier) {
    constexpr int32_t wings = 103201400;
    grow(20);
    role().get<demo::Bag>().wearNew(wings);
    role().get<demo::Bag>().give(feather, 60);
    seconds(1);
    closeNotices();
    open(wingsWindow);
    tap(trainWingsButton);
    constexpr int32_t gotNextWings = 10208;
    until("the player is told of the new wings", [] { return isToldOf(language(gotNextWings)); });
    EXPECT_TRUE(the(wingsModel).getChildByName("zhenbao_jinjiechenggong"));
}

TEST_F(Companions, MiningGoesOnUntilThePlayerMounts) {
    constexpr int32_t fightStateChanged = 11;
    grow(16);
    open(mountWindow);
    tap(getMountButton);
    until(
        "the player has a mount", [] { return Tiers::mounts.tier() == 1; }, 3);
    UIopenManager::closeDialog(mountWindow);
    role().get<demo::Player>().travel(MAP_WOOD, {25, 31});
    waitForScene(MAP_WOOD);
    closeNotices();
    until("there is ore", [] { return ThingUtil::getProBase(); });
    avatar().clickThing(*ThingUtil::getProBase());
    waitFor(gatheringBar);

    // The server tells that a fight is over. Usually the client then mounts automatically, but not while the player
    // mines.
    role().send(valuesChanged, myself().id, fightStateChanged, 0);
    seconds(7);
    EXPECT_TRUE(isShown(gatheringBar));
    EXPECT_FALSE(myself().mountsid);
    tap(rideShortcut);
    waitForEnd(gatheringBar, 7);
    EXPECT_TRUE(myself().mountsid);
}

TEST_F(Companions, AMountIsTrainedAndRidden) {
    grow(16);
    open(mountWindow);
    picture("mount_first");

    // A double tap gets the first mount. The second tap must not tick the checkbox that appears in the same place.
    DevicePoint place = UIMouseMgr::middleOf(the(getMountButton));
    for (int taps = 2; taps; --taps) {
        touch(Input::Press, place);
        touch(Input::Release, place);
        seconds(.5);
    }
    until(
        "the player has a mount", [] { return Tiers::mounts.tier() == 1; }, 3);
    EXPECT_FALSE(the(buyFodderBox).selected());
    seconds(1);
    picture("mount_window");

    // The player trains the mount with single taps, and then automatically up to the next tier.
    role().get<demo::Bag>().give(fodder, 200);
    constexpr int32_t saddle = 103206501, saddlePart = 65;  // needs a mount of the second tier
    role().get<demo::Bag>().give(demo::dropped(saddle), Came::Silent);
    int64_t life = myself().maxhp;
    seconds(1);
    for (int taps = 3; taps; --taps) {
        tapAtOnce(trainMountOnceButton);
        seconds(.15);
    }
    until("each quick tap counts", [&] { return role().get<demo::Bag>().count(fodder) == 200 - 3; });
    tap(trainMountButton);
    until(
        "the player has the next mount", [] { return Tiers::mounts.tier() == 2; }, 30);
    EXPECT_GT(myself().maxhp, life);
    UIopenManager::closeDialog(mountWindow);  // the client offers the saddle only while no window is open
    until(
        "the mount has the saddle", [] { return session<ItemDataManager>().getDataByPart(saddlePart) != nullptr; }, 20);
    open(mountWindow);
    tap(previousMountButton);
    picture("mount_trained");
    closeNotices();
    tap(rideButton);
    constexpr int32_t secondMount = 600100002;
    until(
        "the player rides the mount", [] { return myself().mountsid == secondMount; }, 3);

    // An outfit changes the look of the mount.
    constexpr int32_t goldenOutfit = 104501211, mountTab = 3, armourPart = 21;
    role().get<demo::Bag>().give(goldenOutfit);
    open(wardrobeWindow, mountTab);
    seconds(1);
    tap(mountOutfitsTab);
    tap(activateOutfitButton);
    tap(yesButton);
    waitFor(wearButton, 3);
    seconds(1);
    tap(wearButton);
    auto isMountGolden = [&] { return myself().mountsid == goldenOutfit; };
    until("the mount is golden", isMountGolden, 3);
    EXPECT_EQ(wornAt(EqConst::MOUNT_SHIZ)->cid, goldenOutfit);
    EXPECT_FALSE(wornAt(armourPart)) << "the outfit of the mount isn't worn as the player's armour";
    enterGame();
    until("the mount is still golden after a new login", isMountGolden, 3);
    EXPECT_TRUE(wornAt(EqConst::MOUNT_SHIZ));
    closeNotices();
    open(mountWindow);
    tap(previousMountButton);
    tap(rideButton);
    until(
        "the player is on foot", [] { return !myself().mountsid; }, 3);
    tap(rideButton);
    until("the mount is golden again", isMountGolden, 3);
    open(wardrobeWindow, mountTab);
    seconds(1);
    UIopenManager::closeDialog(wardrobeWindow);
    seconds(1);
    picture("mount_ridden");
}

TEST_F(Companions, WingsAreTrainedByTheGuideOfATask) {
    grow(16);
    open(wingsWindow);
    tap(getWingsButton);
    until(
        "the player has wings", [] { return Tiers::wings.tier() == 1; }, 3);
    seconds(1);
    role().get<demo::Bag>().give(feather, 200);
    constexpr int32_t windBone = 103205401, greenWings = 103201400;
    role().get<demo::Bag>().give(windBone);
    picture("wings_window");

    // A task asks the player to train his wings. After some seconds the client shows him how, by doing it once.
    role().get<demo::Tasks>().giveUp(firstTask);
    role().get<demo::Tasks>().take(wingsTask);
    UIopenManager::closeDialog(wingsWindow);
    seconds(1);
    int64_t feathersBefore = role().get<demo::Bag>().count(feather);
    open(wingsWindow);
    seconds(7);
    EXPECT_EQ(role().get<demo::Bag>().count(feather), feathersBefore) << "the player has time to do it himself";
    picture("wings_guided");
    until(
        "the client has trained the wings", [&] { return role().get<demo::Bag>().count(feather) < feathersBefore; }, 3);
    UIopenManager::closeDialog(wingsWindow);
    seconds(1);
    picture("wings_worn");
    EXPECT_EQ(myself().equips[EqConst::WING], greenWings);
}

TEST_F(Companions, TheWardrobeChangesThePlayersLook) {
    grow(16);
    auto& bag = role().get<demo::Bag>();
    int32_t outfit = 104501110 + role().record.gender;
    constexpr int32_t silk = 210205021, plumTrace = 104501411, roseTrace = 104501412;
    bag.give(outfit);
    bag.give(silk, 10);
    open(wardrobeWindow);
    picture("wardrobe");
    tap(activateOutfitButton);
    tap(yesButton);
    waitFor(wearButton, 3);
    seconds(1);
    tap(raiseOutfitButton);
    seconds(1);
    tap(wearButton);
    seconds(.5);
    picture("wardrobe_wearer");
    the<List>(wearerList).selectedIndex(0);
    until(
        "the player wears the outfit", [&] { return myself().equips[EqConst::SHIZ] == outfit; }, 3);
    for (int page = 1; page < 6; ++page) {
        open(wardrobeWindow, page);
        seconds(1.5);
        picture("wardrobe" + std::to_string(page));
    }

    // The last page has traces that the player leaves behind when he walks. He activates two and uses the first.
    bag.give(plumTrace);
    bag.give(roseTrace);
    tap(activateOutfitButton);
    tap(yesButton);
    waitFor(wearButton, 3);
    tap(wearButton);
    until(
        "the player leaves traces", [&] { return the<UIButton>(wearButton).label() == "卸下"; }, 3);
    for (const char* part : {secondOutfit, activateOutfitButton, yesButton}) tap(part);
    waitFor(wearButton, 3);
    EXPECT_EQ(the<UIButton>(wearButton).label(), "穿戴") << "the second trace can be chosen in place of the first";

    // The player buys a combined skill. It stays selected, although it moves to the top of the list.
    constexpr int comboTab = 2;
    bag.give(ingot, 200);
    open(wardrobeWindow, comboTab);
    tap(secondCombo);
    std::string combo = text(comboNameLabel);
    tap(buyComboButton);
    tap(yesButton);
    waitFor(useComboButton, 3);
    EXPECT_EQ(text(comboNameLabel), combo);
    open(mallWindow, 3);
    seconds(1.5);
    picture("mall_outfits");
    UIopenManager::closeDialog(mallWindow);
    seconds(1);
    picture("wardrobe_worn");
    stop();
    enterGame();
    open(wardrobeWindow);
    seconds(1);
    EXPECT_EQ(the<UIButton>(wearButton).label(), "卸下") << "the player still wears the outfit after a new login";
}

TEST_F(Companions, ADivineWeaponIsRaisedAndAccompaniesThePlayer) {
    grow(46);
    constexpr int32_t weaponShard = 210201429;
    role().get<demo::Bag>().give(weaponShard, 20);
    open(weaponsWindow);
    picture("weapons_asleep");
    int64_t life = myself().maxhp;
    tap(getWeaponButton);
    waitFor(carryWeaponButton, 3);
    tap(carryWeaponButton);

    // The server refuses the first attempt to raise the weapon.
    server->refused[raiseWeaponStar] = -1;
    tap(raiseWeaponButton);
    seconds(1);
    server->refused.clear();
    tap(raiseWeaponButton);
    until(
        "the player is stronger", [&] { return myself().maxhp > life + 20 && myself().vmqlvl == 1; }, 3);
    seconds(2);
    picture("weapons");
    tap(weaponTierTab);
    seconds(.5);
    picture("weapons_tier");
    UIopenManager::closeDialog(weaponsWindow);
    seconds(1);
    picture("weapons_worn");
}

// Makes pictures of players with each mount and each pair of wings, for developers to look at. It is disabled, because
// it tests nothing.
TEST_F(Companions, DISABLED_Looks) {
    role().get<demo::Player>().travel(MAP_VILLAGE, {30, 30});
    seconds(2);
    constexpr int32_t firstMount = 600000000;  // smaller ids are wings
    for (int32_t look : {600100001, 600100004, 103201400, 103201401, 103201402, 103201403, 103201404}) {
        for (int i = 0; i < 8; ++i) {
            auto rider = std::make_shared<UsData>();
            rider->id = 900 + i;
            rider->gender = 1 + i % 2;
            rider->faction = 1;
            rider->hp = rider->maxhp = 10;
            rider->px = int16_t(25 + i % 4 * 4);
            rider->py = int16_t(27 + i / 4 * 5);
            rider->dir = int8_t(i + 1);
            rider->mountsid = look > firstMount ? look : 0;
            rider->spd = 250;
            rider->equips[EqConst::WING] = look < firstMount ? look : 0;
            rider->equips[EqConst::WEAPON] = 101100001;
            rider->equips[EqConst::CLOTHING] = i % 3 ? 102000002 : 102000001;
            session<ThingSprite>().addUser(rider);
        }
        seconds(1.5);
        picture("riders" + std::to_string(look));
    }
}

}  // namespace
