#include "Bag.h"
#include "features/companions/tiers/Tiers.h"
#include "Fighter.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "Heroes.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/UIopenManager.h"
#include "Server.h"
#include "Tasks.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"

namespace {

struct Companions : Play {
    Companions() { enterGame(); }
    demo::Role& role() { return *server->accounts["test1"].gate->role; }
    // Without the skills that come with levels, and their notices.
    void grow(int32_t level) {
        role().record.lvl = myself().lvl = level;
        demo::recount(role());
        auto& player = role().get<demo::Player>();
        demo::hurt(player, -player.maxhp, demo::Hurt::Silent, player);
    }
    void open(const char* panel, int tab = 0) { UIopenManager::Open({panel, tab, MenuParams::OPEN}); }
};

TEST_F(Companions, HeroesComeAlongFightAndAreTrained) {
    grow(26);
    role().get<demo::Tasks>().giveUp(100000001);
    role().get<demo::Tasks>().take(100000011);
    NpcService::serve(332, 800500022);
    until(
        "three have come along", [] { return ThingUtil::getThingsByKind(AnKind::PET).size() == 3; }, 5);
    seconds(2);
    picture("heroes");

    role().get<demo::Player>().travel(10110, {14, 16});
    waitForScene(10110);
    until(
        "they are there as well", [] { return ThingUtil::getThingsByKind(AnKind::PET).size() == 3; }, 5);
    demo::Monster& goblin = role().get<demo::Player>().scene->spawn(500910001, {15, 17});
    demo::strike(role().get<demo::Player>(), goblin, .1);
    until(
        "they have killed whom he fights", [&] { return goblin.hp == 0; }, 15);
    picture("heroes_fight");

    role().get<demo::Heroes>().energy = 1000;
    role().get<demo::Heroes>().tell();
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

    tap("yingxiong1/but_juese");
    tap("yingxiong_yingxiong1/btn_zhaohui");
    until(
        "they are gone", [] { return ThingUtil::getThingsByKind(AnKind::PET).empty(); }, 3);
    tap("yingxiong_yingxiong1/btn_zhaohuan");
    until(
        "they are back", [] { return ThingUtil::getThingsByKind(AnKind::PET).size() == 3; }, 5);
    EXPECT_EQ(myself().hrzhNum, 1);
}

TEST_F(Companions, AMountIsTrainedAndRidden) {
    grow(16);
    open("zuoqi");
    seconds(1);
    picture("mount_first");
    tap("peiyang/but_jihuo");
    until(
        "he has one", [] { return Tiers::mounts.tier() == 1; }, 3);
    seconds(1);
    picture("mount_window");
    role().get<demo::Bag>().add(210205011, 200);
    int64_t life = myself().maxhp;
    tap("peiyang/btn_zidong");
    until(
        "it is another one", [] { return Tiers::mounts.tier() == 2; }, 30);
    EXPECT_GT(myself().maxhp, life);
    seconds(2);
    tap("peiyang/btn_zuo");
    picture("mount_trained");
    tap("peiyang/btn_shangxia");
    until(
        "he rides it", [] { return myself().mountsid == 600100002; }, 3);
    UIopenManager::closeDialog("zuoqi");
    seconds(1);
    picture("mount_ridden");
}

TEST_F(Companions, WingsAreTrainedAndSeen) {
    grow(16);
    open("chibang");
    seconds(.5);
    tap("peiyang/but_jihuo");
    until(
        "he has some", [] { return Tiers::wings.tier() == 1; }, 3);
    seconds(1);
    role().get<demo::Bag>().add(210205012, 200);
    role().get<demo::Bag>().add(103205401);
    tap("peiyang/btn_peiyan");
    seconds(1);
    picture("wings_window");
    UIopenManager::closeDialog("chibang");
    seconds(1);
    picture("wings_worn");
    EXPECT_EQ(myself().equips[EqConst::WING], 103201400);
}

// Not a test: eight riders and eight pairs of wings, to look at.
TEST_F(Companions, DISABLED_Looks) {
    role().get<demo::Player>().travel(10100, {30, 30});
    seconds(2);
    for (int32_t mount : {600100001, 600100004, 103201400, 103201401, 103201402, 103201403, 103201404}) {
        for (int i = 0; i < 8; ++i) {
            auto rider = std::make_shared<UsData>();
            rider->id = 900 + i, rider->gender = 1 + i % 2, rider->faction = 1, rider->hp = rider->maxhp = 10;
            rider->px = int16_t(25 + i % 4 * 4), rider->py = int16_t(27 + i / 4 * 5), rider->dir = int8_t(i + 1);
            rider->mountsid = mount > 600000000 ? mount : 0, rider->spd = 250;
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
