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

struct Companions : Play {
    Companions() { enterGame(); }
    // Without the skills that come with levels, and their notices.
    void grow(int32_t level) {
        role().record.lvl = myself().lvl = level;
        demo::recount(role());
        auto& player = role().get<demo::Player>();
        demo::hurt(player, -player.maxhp, demo::Hurt::Silent, player);
    }
};

TEST_F(Companions, HeroesComeAlongFightAndAreTrained) {
    grow(26);
    role().get<demo::Tasks>().giveUp(100000001);
    role().get<demo::Tasks>().take(100000011);
    role().get<demo::Player>().travel(HeroMapId, {30, 39});
    waitForScene(HeroMapId);
    waitFor("duibai/lab_tishi");
    seconds(1);
    picture("heroes_wait");
    waitForEnd("duibai");
    NpcService::serve(332, 800500022);
    until(
        "three have come along", [] { return ThingUtil::getThingsByKind(AnKind::PET).size() >= 3; }, 5);
    seconds(2);
    picture("heroes");
    ++role().record.lvl;
    role().get<demo::Heroes>().change();
    until(
        "all shine as they rise a level",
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

    // Each goblin may end his task, and the next one would lead him away from what is played here.
    if (auto story = role().get<demo::Tasks>().ofType(TaskTrackItemVO::T_truck))
        role().get<demo::Tasks>().giveUp(story->id);
    role().get<demo::Player>().travel(MAP_WOOD, {14, 16});
    waitForScene(MAP_WOOD);
    until(
        "they are there as well", [] { return ThingUtil::getThingsByKind(AnKind::PET).size() >= 3; }, 5);
    demo::Monster& goblin = role().get<demo::Player>().scene->spawn(500910001, {15, 17});
    demo::did(role(), demo::Deed::Charged, 1, 1000);  // that brings them shields
    auto* pet = dynamic_cast<Pet*>(ThingUtil::getThingsByKind(AnKind::PET)[0]);
    until(
        "he has a shield", [&] { return pet->petData().hudun > 0; }, 2);
    auto hero = role().get<demo::Player>().scene->find<demo::Living>(pet->petData().id);
    int64_t whole = hero->hp;
    demo::hurt(*hero, 5, demo::Hurt::Plain, goblin);
    EXPECT_EQ(hero->hp, whole);
    demo::strike(role().get<demo::Player>(), goblin, .1);
    until(
        "they have killed whom he fights", [&] { return goblin.hp == 0; }, 15);
    picture("heroes_fight");

    // Together with them one does more than alone, also with a skill that he has chosen himself.
    constexpr int32_t frost = 462000021;
    role().get<demo::Skills>().learn(frost);
    ConnectionManager::getConnection().Send(useOutfitSet, frost);
    until(
        "he has chosen it", [] { return session<YiChuControl>().chosenSkill() == frost; }, 2);
    demo::Monster& archer = role().get<demo::Player>().scene->spawn(500910002, {16, 18});
    seconds(.5);
    session<FightConfig>().selectID(archer.id);
    seconds(.5);
    press(Key{'5'});
    until(
        "the combined blow has hit",
        [&] { return session<CoolManager>().isCool(462000011) && archer.hp < archer.maxhp; }, 5);
    seconds(.3);
    auto isOver = [&] {  // the degrees to either side that are no longer dark
        for (const auto& part : the("mobileSkill/view_heji/mobileSkillitem/item").children())
            if (auto arc = std::dynamic_pointer_cast<Arc>(part)) return arc->arcRange;
        return -1.;
    };
    double before = isOver();
    EXPECT_GE(before, 0) << "one sees how long it takes";
    picture("hero_combo");
    SendEvent(Events::skill_info_sendjichu);  // as the window of skills does
    seconds(.2);
    EXPECT_GT(isOver(), before) << "that doesn't begin anew";

    // Against a boss it is used by itself, when the player wants that.
    until(
        "it can be used again", [] { return !session<CoolManager>().isCool(462000011); }, 30);
    FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZhenBaoSkill] = 1;
    auto& figure = role().get<demo::Player>();
    demo::Monster& boss = figure.scene->spawn(500910003, {figure.px + 1, figure.py + 1});
    boss.hp = boss.maxhp = 100000;
    until(
        "he is seen", [&] { return ThingUtil::getThingById(boss.id); }, 2);
    fight().stophook();
    session<FightConfig>().selectID(boss.id);
    session<HookDataControl>().startHook();
    until(
        "the heroes have struck as well", [] { return session<CoolManager>().isCool(462000011); }, 30);
    killAll(role());
    fight().stophook();

    role().get<demo::Heroes>().energy = 1000;
    SendEvent(Events::HERO_INFO);
    int64_t life = myself().maxhp;
    open("hero");
    seconds(2);
    picture("hero_window");
    tap("yingxiong1/but_jn");
    tap("yingxiong_jineng2/btn_peiyan");
    until(
        "all are stronger", [&] { return myself().heroId[2]->jmlvl == 1 && myself().maxhp > life; }, 3);
    seconds(1);
    picture("hero_training");

    tap("yingxiong1/btn_chibang");
    seconds(.5);
    picture("hero_wingless");
    tap("yingxiong_chibangyou/but_jihuo");
    until(
        "they have wings", [] { return myself().hrwinid == 103201500; }, 3);
    seconds(1);
    role().get<demo::Bag>().give(4, 200000);
    tap("yingxiong_chibangyou/btn_zidong");
    until(
        "their wings are better", [] { return myself().hrwinlvl == 2; }, 3);
    seconds(1);
    picture("hero_wings");

    tap("yingxiong1/but_juese");
    seconds(1);
    picture("hero_winged");
    tap("yingxiong_yingxiong1/btn_zhaohui");
    until(
        "they are gone",
        [] {  // a Taoist keeps the creature that he has called
            return std::ranges::none_of(ThingUtil::getThingsByKind(AnKind::PET), [](Thing* pet) {
                return static_cast<Pet*>(pet)->petData().PetType == PetData::Type_zhanshen;
            });
        },
        3);
    tap("yingxiong_yingxiong1/btn_zhaohuan");
    until(
        "they are back", [] { return ThingUtil::getThingsByKind(AnKind::PET).size() >= 3; }, 5);
    EXPECT_EQ(myself().hrzhNum, 1);
    seconds(1);
    picture("heroes_called");

    stop();
    server->advance(3 * 3'600'000);
    enterGame();
    waitFor("lixianjingyan");
    EXPECT_TRUE(isShown("lixianjingyan/yxexp")) << "the heroes have earned something as well";
    seconds(3);
    DialogManager::current().closeAll();  // he has learnt something before; the reward stays
    seconds(.5);
    picture("offline");
    tap("lixianjingyan/btn_chongzhi");
    until(
        "they are there again", [] { return ThingUtil::getThingsByKind(AnKind::PET).size() >= 3; }, 5);

    // Whoever has fallen comes into the next scene in full life, as long as the player lives.
    auto fight = [](int32_t faction) {
        const PetData& hero = *myself().heroId[static_cast<size_t>(faction)];
        return hero.gjstate && hero.hp > 0;
    };
    demo::Monster& killer = figure.scene->spawn(500910002, figure.scene->openNear(figure.cell()));
    for (Thing* fallen : ThingUtil::getThingsByKind(AnKind::PET)) {
        auto& living = *figure.scene->find<demo::Living>(fallen->data().id);
        demo::hurt(living, living.maxhp * 10, demo::Hurt::Plain, killer);
    }
    until(
        "all have fallen", [&] { return !fight(0) && !fight(1) && !fight(2); }, 3);
    figure.travel(MAP_VILLAGE, {20, 20});
    waitForScene(MAP_VILLAGE);
    until(
        "all fight again", [&] { return fight(0) && fight(1) && fight(2); }, 5);
    demo::hurt(figure, figure.maxhp * 100, demo::Hurt::Plain, killer);
    until(
        "they rest", [&] { return !fight(0) && !fight(1) && !fight(2); }, 3);
}

// By themselves, as who has earned the title may want it.
TEST_F(Companions, HeroesAreCalledOnceForEachThatFalls) {
    grow(40);
    auto& heroes = role().get<demo::Heroes>();
    auto& figure = role().get<demo::Player>();
    heroes.joined = true;
    heroes.call();
    SendEvent(Events::HERO_INFO);
    demo::entitle(role(), 5);
    Setting::challenge = 1;
    auto allStand = [] {
        return std::ranges::all_of(myself().heroId, [](const auto& hero) { return hero && hero->gjstate; });
    };
    auto hurtHero = [&](size_t which, double share) {
        auto& hero = *figure.scene->find<demo::Living>(myself().heroId[which]->id);
        demo::hurt(hero, static_cast<int64_t>(double(hero.maxhp) * share), demo::Hurt::Plain, figure);
    };
    const std::string bar = "yingxiong_zhaohuan";
    until("three are there", allStand, 5);
    seconds(1);
    hurtHero(0, 2);
    waitFor(bar, 2);
    for (int i = 0; i < 20; ++i) {
        hurtHero(1, .01);
        seconds(.3);
    }
    EXPECT_TRUE(allStand());
    EXPECT_EQ(heroes.calls, 1);

    server->refused[Events::send_hero_zhaohuan] = -2222;
    hurtHero(0, 2);
    waitFor(bar, 2);
    waitForEnd(bar, 4);
    for (int i = 0; i < 20; ++i) {
        hurtHero(1, .01);
        seconds(.1);
        EXPECT_FALSE(isShown(bar)) << "he has been refused";
    }
    server->refused.clear();

    hurtHero(1, 2);
    waitFor(bar, 2);
    demo::hurt(figure, figure.maxhp * 10, demo::Hurt::Plain, figure);
    waitForEnd(bar, 4);
    seconds(1);
    EXPECT_EQ(heroes.calls, 1) << "they would leave at once";
    tap("fuhuo/but_1");
    until("he lives", [] { return myself().hp > 0; });
    heroes.calls = 100;
    heroes.call();
    SendEvent(Events::HERO_INFO);
    role().get<demo::Bag>().give(XinheroMange::callingItem());
    until("three are there again", allStand, 5);
    seconds(1);
    hurtHero(0, 2);
    tap("xinxitishi/but_2");
    for (int i = 0; i < 10; ++i) {
        hurtHero(1, .01);
        seconds(.3);
        EXPECT_FALSE(isShown("xinxitishi")) << "he said no";
    }

    heroes.calls = myself().hrzhNum = 0;
    role().get<demo::Tasks>().giveUp(100000001);
    role().get<demo::Tasks>().take(100000012);  // behind the one that opens their window
    seconds(.5);
    open("hero");
    tap("yingxiong_yingxiong1/btn_szzh");
    tap("zidongzhaohuan/but_queding");
    waitFor(bar, 2);  // he has said when it is to happen, and one lies there already
    until("all are back", allStand, 5);

    seconds(1);
    session<NewHeroZhaoHuan>().showView([] {}, NewHeroZhaoHuan::ChangeClass);
    hurtHero(0, 2);
    until("they come when he has done his work", allStand, 10);
}

TEST_F(Companions, WhoHasStoppedTrainingPaysNoMore) {
    constexpr int32_t wings = 103201403, coins = 4;  // their blessing is gone at midnight
    grow(70);
    role().get<demo::Bag>().wearNew(wings);
    role().get<demo::Bag>().give(coins, 30000);
    seconds(1);
    closeNotices();
    auto train = [&] {
        tap("chibang/btn_zidong");
        seconds(2);
        EXPECT_EQ(the<UIButton>("chibang/btn_zidong").label(), "取消培养");
    };
    auto expectRest = [&](const char* why) {
        seconds(.5);  // an answer may be on its way
        int64_t left = role().get<demo::Bag>().count(coins);
        seconds(4);
        EXPECT_EQ(role().get<demo::Bag>().count(coins), left) << why;
    };
    open("chibang");
    tap("chibang/check_gm");
    train();
    tap("chibang/close");
    EXPECT_TRUE(isShown("xinxitishi"));
    expectRest("he is asked whether he wants to leave");
    tap("xinxitishi/but_2");
    train();
    game->window.happen({Input::Background});
    expectRest("the phone is put away");
    game->window.happen({Input::Foreground});
}

TEST_F(Companions, NewWingsAreCelebrated) {
    constexpr int32_t wings = 103201400, feather = 210205012;
    grow(20);
    role().get<demo::Bag>().wearNew(wings);
    role().get<demo::Bag>().give(feather, 60);
    seconds(1);
    closeNotices();
    open("chibang");
    tap("chibang/btn_zidong");
    until("he is told of the next ones", [] { return isToldOf(language(10208)); });
    EXPECT_TRUE(the("chibang/view_model").getChildByName("zhenbao_jinjiechenggong"));
}

TEST_F(Companions, WhoMinesGoesOnUntilHeMounts) {
    constexpr int32_t fights = 11;
    grow(16);
    open("zuoqi");
    tap("juese_zuoqi/but_jihuo");
    until(
        "he has one", [] { return Tiers::mounts.tier() == 1; }, 3);
    UIopenManager::closeDialog("zuoqi");
    role().get<demo::Player>().travel(MAP_WOOD, {25, 31});
    waitForScene(MAP_WOOD);
    closeNotices();
    until("there is ore", [] { return ThingUtil::getProBase(); });
    avatar().clickThing(*ThingUtil::getProBase());
    waitFor("caijizhong");
    role().send(valuesChanged, myself().id, fights, 0);  // the last fight is over only now
    seconds(7);
    EXPECT_TRUE(isShown("caijizhong"));
    EXPECT_FALSE(myself().mountsid);
    tap("mobile_shang/but_3");
    waitForEnd("caijizhong", 7);
    EXPECT_TRUE(myself().mountsid);
}

TEST_F(Companions, AMountIsTrainedAndRidden) {
    grow(16);
    open("zuoqi");
    picture("mount_first");
    DevicePoint place = UIMouseMgr::middleOf(the("juese_zuoqi/but_jihuo"));
    for (int taps = 2; taps; --taps) {
        touch(Input::Press, place);
        touch(Input::Release, place);
        seconds(.5);
    }
    until(
        "he has one", [] { return Tiers::mounts.tier() == 1; }, 3);
    EXPECT_FALSE(the("juese_zuoqi/check_gm").selected()) << "who taps twice hasn't allowed it to buy";
    seconds(1);
    picture("mount_window");
    role().get<demo::Bag>().give(210205011, 200);
    constexpr int32_t saddle = 103206501;  // a mount of the second tier may have it
    role().get<demo::Bag>().give(demo::dropped(saddle), Came::Silent);
    int64_t life = myself().maxhp;
    seconds(1);
    for (int taps = 3; taps; --taps) {
        tapAtOnce("juese_zuoqi/btn_peiyan");
        seconds(.15);
    }
    until("each quick tap counts", [&] { return role().get<demo::Bag>().count(210205011) == 200 - 3; });
    tap("juese_zuoqi/btn_zidong");
    until(
        "it is another one", [] { return Tiers::mounts.tier() == 2; }, 30);
    EXPECT_GT(myself().maxhp, life);
    UIopenManager::closeDialog("zuoqi");  // what is offered beside the world waits until it can be seen
    until(
        "it wears what waited for it", [] { return session<ItemDataManager>().getDataByPart(65) != nullptr; }, 20);
    open("zuoqi");
    tap("juese_zuoqi/btn_zuo");
    picture("mount_trained");
    closeNotices();  // of what his level has brought
    tap("juese_zuoqi/btn_shangxia");
    until(
        "he rides it", [] { return myself().mountsid == 600100002; }, 3);
    constexpr int32_t saddled = 104501211;
    role().get<demo::Bag>().give(saddled);
    open("yichu", 3);
    seconds(1);
    tap("yichu_shizhuang/btn_xy");
    tap("yichu_shizhuang/btn_jh");
    tap("xinxitishi/but_1");
    waitFor("yichu_shizhuang/btn_cd", 3);
    seconds(1);
    tap("yichu_shizhuang/btn_cd");
    auto ridesIt = [&] { return myself().mountsid == saddled; };
    until("it is dressed", ridesIt, 3);
    EXPECT_EQ(wornAt(EqConst::MOUNT_SHIZ)->cid, saddled);
    EXPECT_FALSE(wornAt(21)) << "it is no armour of his";
    enterGame();
    until("it still is when he comes back", ridesIt, 3);
    EXPECT_TRUE(wornAt(EqConst::MOUNT_SHIZ)) << "he can take it off";
    closeNotices();
    open("zuoqi");
    tap("juese_zuoqi/btn_zuo");
    tap("juese_zuoqi/btn_shangxia");
    until(
        "he is on foot", [] { return !myself().mountsid; }, 3);
    tap("juese_zuoqi/btn_shangxia");
    until("it is dressed again", ridesIt, 3);
    open("yichu", 3);
    seconds(1);
    UIopenManager::closeDialog("yichu");
    seconds(1);
    picture("mount_ridden");
}

TEST_F(Companions, WingsAreTrainedAndSeen) {
    grow(16);
    open("chibang");
    tap("chibang/but_jihuo");
    until(
        "he has some", [] { return Tiers::wings.tier() == 1; }, 3);
    seconds(1);
    role().get<demo::Bag>().give(210205012, 200);
    role().get<demo::Bag>().give(103205401);
    picture("wings_window");
    role().get<demo::Tasks>().giveUp(100000001);
    role().get<demo::Tasks>().take(100000043);
    UIopenManager::closeDialog("chibang");
    seconds(1);
    int64_t left = role().get<demo::Bag>().count(210205012);
    open("chibang");
    seconds(7);
    EXPECT_EQ(role().get<demo::Bag>().count(210205012), left) << "he may do it himself";
    picture("wings_guided");
    until(
        "he is shown how", [&] { return role().get<demo::Bag>().count(210205012) < left; }, 3);
    UIopenManager::closeDialog("chibang");
    seconds(1);
    picture("wings_worn");
    EXPECT_EQ(myself().equips[EqConst::WING], 103201400);
}

TEST_F(Companions, TheWardrobeChangesHowHeLooks) {
    grow(16);
    auto& bag = role().get<demo::Bag>();
    int32_t outfit = 104501110 + role().record.gender;
    bag.give(outfit);
    bag.give(210205021, 10);
    open("yichu");
    picture("wardrobe");
    tap("yichu_shizhuang/btn_jh");
    tap("xinxitishi/but_1");
    waitFor("yichu_shizhuang/btn_cd", 3);
    seconds(1);
    tap("yichu_shizhuang/btn_sx");
    seconds(1);
    tap("yichu_shizhuang/btn_cd");
    seconds(.5);
    picture("wardrobe_wearer");
    the<List>("hanghui_cangkutips/list_xz").selectedIndex(0);
    until(
        "he wears it", [&] { return myself().equips[EqConst::SHIZ] == outfit; }, 3);
    for (int page = 1; page < 6; ++page) {
        open("yichu", page);
        seconds(1.5);
        picture("wardrobe" + std::to_string(page));
    }
    bag.give(104501411);
    bag.give(104501412);
    tap("yichu_shizhuang/btn_jh");
    tap("xinxitishi/but_1");
    waitFor("yichu_shizhuang/btn_cd", 3);
    tap("yichu_shizhuang/btn_cd");
    until(
        "he leaves traces", [&] { return the<UIButton>("yichu_shizhuang/btn_cd").label() == "卸下"; }, 3);
    for (const char* part : {"yichu_shizhuang/list_sd/item1", "yichu_shizhuang/btn_jh", "xinxitishi/but_1"}) tap(part);
    waitFor("yichu_shizhuang/btn_cd", 3);
    EXPECT_EQ(the<UIButton>("yichu_shizhuang/btn_cd").label(), "穿戴") << "the others are still his choice";
    bag.give(1, 200);
    open("yichu", 2);
    tap("heji/list_sd/item1");
    std::string combo = text("heji/lab_szname");
    tap("heji/btn_jh");
    tap("xinxitishi/but_1");
    waitFor("heji/btn_cd", 3);
    EXPECT_EQ(text("heji/lab_szname"), combo) << "it stays before him, though it is the first one now";
    open("new_shangcheng", 3);
    seconds(1.5);
    picture("mall_outfits");
    UIopenManager::closeDialog("new_shangcheng");
    seconds(1);
    picture("wardrobe_worn");
    stop();
    enterGame();
    open("yichu");
    seconds(1);
    EXPECT_EQ(the<UIButton>("yichu_shizhuang/btn_cd").label(), "卸下") << "he comes back in it";
}

TEST_F(Companions, ADivineWeaponIsWokenAndGoesWithHim) {
    grow(46);
    role().get<demo::Bag>().give(210201429, 20);
    open("shenbinglu");
    picture("weapons_asleep");
    int64_t life = myself().maxhp;
    tap("shenbing/btn_jihuo");
    waitFor("shenbing/btn_chuandai", 3);
    tap("shenbing/btn_chuandai");
    server->refused[raiseWeaponStar] = -1;
    tap("shenbing_sx/btn_peiyan");
    seconds(1);
    server->refused.clear();
    tap("shenbing_sx/btn_peiyan");
    until(
        "he is stronger", [&] { return myself().maxhp > life + 20 && myself().vmqlvl == 1; }, 3);
    seconds(2);
    picture("weapons");
    tap("shenbing/btn_shengjie");
    seconds(.5);
    picture("weapons_tier");
    UIopenManager::closeDialog("shenbinglu");
    seconds(1);
    picture("weapons_worn");
}

// Not a test: eight riders and eight pairs of wings, to look at.
TEST_F(Companions, DISABLED_Looks) {
    role().get<demo::Player>().travel(MAP_VILLAGE, {30, 30});
    seconds(2);
    for (int32_t mount : {600100001, 600100004, 103201400, 103201401, 103201402, 103201403, 103201404}) {
        for (int i = 0; i < 8; ++i) {
            auto rider = std::make_shared<UsData>();
            rider->id = 900 + i;
            rider->gender = 1 + i % 2;
            rider->faction = 1;
            rider->hp = rider->maxhp = 10;
            rider->px = int16_t(25 + i % 4 * 4);
            rider->py = int16_t(27 + i / 4 * 5);
            rider->dir = int8_t(i + 1);
            rider->mountsid = mount > 600000000 ? mount : 0;
            rider->spd = 250;
            rider->equips[EqConst::WING] = mount < 600000000 ? mount : 0;
            rider->equips[EqConst::WEAPON] = 101100001;
            rider->equips[EqConst::CLOTHING] = i % 3 ? 102000002 : 102000001;
            session<ThingSprite>().addUser(rider);
        }
        seconds(1.5);
        picture("riders" + std::to_string(mount));
    }
}

}  // namespace
