#include "Fighter.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "Heroes.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/UIopenManager.h"
#include "Server.h"
#include "Tasks.h"
#include "gamedata/EqConst.h"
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


// Not a test: eight riders, to look at.
TEST_F(Companions, DISABLED_Riders) {
    role().get<demo::Player>().travel(10100, {30, 30});
    seconds(2);
    for (int32_t mount : {600100001, 600100002, 600100003, 600100004, 600100005}) {
        for (int i = 0; i < 8; ++i) {
            auto rider = std::make_shared<UsData>();
            rider->id = 900 + i, rider->gender = 1 + i % 2, rider->faction = 1, rider->hp = rider->maxhp = 10;
            rider->px = int16_t(25 + i % 4 * 4), rider->py = int16_t(27 + i / 4 * 5), rider->dir = int8_t(i + 1);
            rider->mountsid = mount, rider->spd = 250;
            rider->equips[EqConst::CLOTHING] = i % 3 ? 102000002 : 102000001;
            session<ThingSprite>().addUser(rider);
        }
        seconds(1.5);
        picture("riders" + std::to_string(mount));
    }
}

}  // namespace
