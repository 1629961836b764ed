#include "animations/AnConst.h"
#include "animations/AnmationdataManger.h"
#include "combat/attackRules.h"
#include "combat/events.h"
#include "combat/FightConfig.h"
#include "combat/FightControl.h"
#include "combat/HookDataControl.h"
#include "combat/messages.h"
#include "combat/SkillStore.h"
#include "gamedata/CoolManager.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "kit.h"
#include "world/entities/Pet.h"
#include "world/entities/ThingUtil.h"
#include "world/player/Player.h"

namespace {

constexpr Cell middle{40, 30};  // of the village, where nobody is safe
constexpr int32_t sweep = SkillConst::BANYUE;

struct PackageFights : Kit {
    PackageFights() : Kit(320, 180) {
        myself().id = 1;
        myself().hp = myself().maxhp = 100;
        myself().mp = 100;
        myself().faction = 1;
        myself().lvl = 60;
        myself().gender = 1;
        session<UserData>().funArr = {1};
        session<MapData>().currSceneId = 10100;
        session<ThingSprite>().addThing(make<Player>());
        avatar().goPos(middle);
        avatar().Dir(AnConst::UP);
    }
    ~PackageFights() override { AnmationdataManger::dispose(); }

    template <class Data> static std::shared_ptr<Data> record(AnKind::Kind kind, int64_t id, int dx, int dy) {
        auto data = std::make_shared<Data>();
        data->kind = kind;
        data->id = id;
        data->hp = 10;
        data->lvl = 60;
        data->cid = 500910001;
        data->px = static_cast<int16_t>(middle.x + dx);
        data->py = static_cast<int16_t>(middle.y + dy);
        return data;
    }
    static void monster(int64_t id, int dx, int dy, int32_t boss = 0) {
        auto data = record<AnData>(AnKind::MONSTER, id, dx, dy);
        data->boss = boss;
        session<ThingSprite>().addAnimal(data);
    }
};

TEST_F(PackageFights, WhomAPlayerMayStrikeDependsOnWhatHeHasChosen) {
    auto data = record<UsData>(AnKind::USER, 2, 1, 0);
    User& other = session<ThingSprite>().addUser(data);
    struct {
        const char* name;
        int32_t mode, ownGuild, hisGuild, crime, hisLevel;
        bool isAllowed;
    } cases[] = {
        {"in peace nobody", 0, 0, 0, 9, 60, false},
        {"everybody", 1, 7, 7, 0, 60, true},
        {"not the young", 1, 0, 0, 0, 55, false},
        {"another guild", 3, 7, 8, 0, 60, true},
        {"not the own guild", 3, 7, 7, 0, 60, false},
        {"without a guild everybody", 3, 0, 8, 0, 60, true},
        {"outlaws", 4, 0, 0, 1, 60, true},
        {"not the innocent", 4, 0, 0, 0, 60, false},
    };
    for (const auto& c : cases) {
        myself().fightState = c.mode;
        myself().familyId = c.ownGuild;
        data->familyId = c.hisGuild;
        data->crime = c.crime;
        data->lvl = c.hisLevel;
        EXPECT_EQ(canAttack(&other, SkillConst::BASIC_SKILL), c.isAllowed) << c.name;
    }
    myself().fightState = 1;
    data->lvl = 60;
    session<TeamDataManager>().add(data);
    BattlePhases::here().pkstate = true;  // a duel has begun, if this is one
    struct {
        int32_t scene;
        bool byHand, byHimself;
    } places[] = {{10100, true, false},     {Map_QUNMO, false, false}, {Map_SangShi, true, false},
                  {MAP_BRAWL, true, false}, {MAP_TOLVEK, true, false}, {Map_1v1, true, true}};
    for (const auto& place : places)
        for (bool byHimself : {false, true}) {
            session<MapData>().currSceneId = place.scene;
            session<HookDataControl>().hooking = byHimself;
            bool isAllowed = byHimself ? place.byHimself : place.byHand;
            EXPECT_EQ(canAttack(&other, SkillConst::BASIC_SKILL), isAllowed) << "his own people in " << place.scene;
        }
    session<HookDataControl>().hooking = false;
    data->lvl = 20;
    for (auto [scene, isAllowed] :
         {std::pair(10100, false), {MAP_LONGCHENG, false}, {MAP_BRAWL, true}, {MAP_TOLVEK, true}}) {
        session<MapData>().currSceneId = scene;
        EXPECT_EQ(canAttack(&other, SkillConst::BASIC_SKILL), isAllowed) << "the young in " << scene;
    }
    data->lvl = 60;
    session<MapData>().currSceneId = Map_QUNMO;
    EXPECT_EQ(imposedMode(), 0) << "the button says what holds there";
    session<MapData>().currSceneId = 10100;
    session<FightConfig>().selectID(2);
    EXPECT_TRUE(canAttack(&other, SkillConst::BASIC_SKILL)) << "unless one of them is whom he fights";
    data->hp = 0;
    EXPECT_FALSE(canAttack(&other, SkillConst::BASIC_SKILL)) << "the dead are left alone";
    for (int64_t id : {3ll, 45'000'000'000ll}) {
        Pet& pet = session<ThingSprite>().addPet(record<PetData>(AnKind::PET, id, 1, 1));
        EXPECT_EQ(canAttack(&pet, SkillConst::BASIC_SKILL), id == 3) << "some pets are protected";
    }
}

TEST_F(PackageFights, EachSkillReachesWhereItsShapeIs) {
    monster(11, 0, -1);
    monster(12, 0, -2);
    monster(13, 1, 0);
    monster(14, -1, 0);
    monster(15, 0, 1);
    struct {
        const char* name;
        int32_t skill;
        std::vector<int64_t> hit;
    } cases[] = {
        {"straight ahead", SkillConst::CISHA, {11, 12}},
        {"in front and to the right", sweep, {11, 12, 13}},
    };
    for (const auto& c : cases) {
        std::vector<int64_t> targets;
        session<FightConfig>().getCanattanimal(middle, *session<SkillStore>().getSkillvo(c.skill), targets, 9);
        EXPECT_EQ(targets, c.hit) << c.name;
    }
    std::vector<int64_t> targets{11};
    session<FightConfig>().getCanattanimal(middle, *session<SkillStore>().getSkillvo(sweep), targets, 2);
    EXPECT_EQ(targets.size(), 2u) << "whom one aims at counts";
}

TEST_F(PackageFights, SwipesGoFromBossesToWhoIsNear) {
    monster(21, 3, 0);
    monster(22, 1, 0);
    monster(23, 4, 0, 2);
    for (int64_t expected : {23, 22, 21, 23}) {
        session<FightConfig>().autoSelectThing(false);
        EXPECT_EQ(session<FightConfig>().selectID(), expected);
    }
    ThingUtil::getAnimalById(23)->Died();
    EXPECT_FALSE(session<FightConfig>().selectID()) << "nobody goes for the dead";
}

// The server tells what is learned; the best blow of the class is the plain one.
TEST_F(PackageFights, LearnedSkillsDecideThePlainBlow) {
    auto& store = session<SkillStore>();
    answer(Events::skill_info_sendjichu,
           std::vector<SkillLevel>{{SkillConst::BASIC_SKILL, 1, 0, 0}, {sweep, 2, 30, 5000}});
    EXPECT_EQ(store.getSkillvo(sweep)->lvl, 2);
    EXPECT_GT(store.getCDskill(sweep), 0);
    EXPECT_TRUE(session<CoolManager>().isCool(sweep)) << "he has used it before he came back";
    EXPECT_EQ(session<FightControl>().BaseID, SkillConst::BASIC_SKILL);
    answer(Events::skill_info_sendjichu, std::vector<SkillLevel>{{SkillConst::CISHA, 1, 0, 0}});
    EXPECT_EQ(session<FightControl>().BaseID, SkillConst::CISHA);

    answer(listHotkeys, std::vector<Hotkey>{{2, sweep}, {5, 421000001}});
    EXPECT_EQ(store.getHotKey(), (std::vector<int32_t>{0, sweep, 0, 0})) << "another class has places of its own";
    EXPECT_EQ(store.AddSkillHotkey(SkillConst::CISHA), 0);
    EXPECT_EQ(store.AddSkillHotkey(SkillConst::GONGSHA), -1) << "it works by itself";
}

}  // namespace
