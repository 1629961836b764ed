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

constexpr int32_t village = 10100;  // a scene in which players choose their fight mode themselves
constexpr Cell middle{40, 30};      // of the village, outside of the safe zone; the own role stands here
constexpr int32_t sweep = SkillConst::BANYUE, thrust = SkillConst::CISHA;

// A player of level 60 who stands in the village.
struct PackageFights : Kit {
    PackageFights() : Kit(320, 180) {
        myself().id = 1;
        myself().hp = myself().maxhp = 100;
        myself().mp = 100;
        myself().faction = 1;
        myself().lvl = 60;
        myself().gender = 1;
        session<UserData>().funArr = {1};  // the player's classes
        session<MapData>().currSceneId = village;
        session<ThingSprite>().addThing(make<Player>());
        avatar().goPos(middle);
        avatar().Dir(AnConst::UP);
    }
    ~PackageFights() override { AnmationdataManger::dispose(); }

    // The record of somebody who stands `dx` cells to the right of the own role and `dy` cells below it.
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
    static void addMonster(int64_t id, int dx, int dy, int32_t boss = 0) {
        auto data = record<AnData>(AnKind::MONSTER, id, dx, dy);
        data->boss = boss;
        session<ThingSprite>().addAnimal(data);
    }
};

// The player's fight mode decides whom he can attack, and beginners are protected.
TEST_F(PackageFights, WhomAPlayerMayStrikeDependsOnWhatHeHasChosen) {
    enum Mode : int32_t { Peace = 0, Everybody = 1, OtherGuilds = 3, Outlaws = 4 };
    auto otherData = record<UsData>(AnKind::USER, 2, 1, 0);
    User& other = session<ThingSprite>().addUser(otherData);
    struct {
        const char* name;
        Mode mode;
        int32_t ownGuild, otherGuild, otherCrime, otherLevel;
        bool isAllowed;
    } cases[] = {
        {"in peace nobody", Peace, 0, 0, 9, 60, false},
        {"everybody", Everybody, 7, 7, 0, 60, true},
        {"not a beginner", Everybody, 0, 0, 0, 55, false},
        {"another guild", OtherGuilds, 7, 8, 0, 60, true},
        {"not the own guild", OtherGuilds, 7, 7, 0, 60, false},
        {"without an own guild everybody", OtherGuilds, 0, 8, 0, 60, true},
        {"an outlaw", Outlaws, 0, 0, 1, 60, true},
        {"not the innocent", Outlaws, 0, 0, 0, 60, false},
    };
    for (const auto& c : cases) {
        myself().fightState = c.mode;
        myself().familyId = c.ownGuild;
        otherData->familyId = c.otherGuild;
        otherData->crime = c.otherCrime;
        otherData->lvl = c.otherLevel;
        EXPECT_EQ(canAttack(&other, SkillConst::BASIC_SKILL), c.isAllowed) << c.name;
    }
}

// In the mode "everybody" a player can attack the members of his own team himself. The automatic fight spares them,
// except in a duel, and unless the player has selected one.
TEST_F(PackageFights, TheAutomaticFightSparesTheTeam) {
    myself().fightState = 1;
    auto memberData = record<UsData>(AnKind::USER, 2, 1, 0);
    User& member = session<ThingSprite>().addUser(memberData);
    session<TeamDataManager>().add(memberData);
    BattlePhases::here().pkstate = true;  // in Map_1v1 this means that the duel has begun
    bool& isAutomatic = session<HookDataControl>().hooking;
    struct {
        int32_t scene;
        bool canPlayer, canAutomatic;
    } cases[] = {{village, true, false},   {Map_QUNMO, false, false}, {Map_SangShi, true, false},
                 {MAP_BRAWL, true, false}, {MAP_TOLVEK, true, false}, {Map_1v1, true, true}};
    for (const auto& c : cases) {
        session<MapData>().currSceneId = c.scene;
        isAutomatic = false;
        EXPECT_EQ(canAttack(&member, SkillConst::BASIC_SKILL), c.canPlayer) << "by hand in " << c.scene;
        isAutomatic = true;
        EXPECT_EQ(canAttack(&member, SkillConst::BASIC_SKILL), c.canAutomatic) << "automatically in " << c.scene;
    }
    session<MapData>().currSceneId = village;
    session<FightConfig>().selectID(2);
    EXPECT_TRUE(canAttack(&member, SkillConst::BASIC_SKILL)) << "the player has selected this member";
    memberData->hp = 0;
    EXPECT_FALSE(canAttack(&member, SkillConst::BASIC_SKILL)) << "the member is dead";
}

// Some scenes decide who can be attacked, whatever mode the player has chosen.
TEST_F(PackageFights, BattlesImposeTheirOwnRules) {
    myself().fightState = 1;
    auto beginnerData = record<UsData>(AnKind::USER, 2, 1, 0);
    beginnerData->lvl = 20;
    User& beginner = session<ThingSprite>().addUser(beginnerData);
    for (auto [scene, isAllowed] :
         {std::pair(village, false), {MAP_LONGCHENG, false}, {MAP_BRAWL, true}, {MAP_TOLVEK, true}}) {
        session<MapData>().currSceneId = scene;
        EXPECT_EQ(canAttack(&beginner, SkillConst::BASIC_SKILL), isAllowed) << "a beginner in " << scene;
    }
    constexpr int32_t peace = 0;
    session<MapData>().currSceneId = Map_QUNMO;
    EXPECT_EQ(imposedMode(), peace);
}

TEST_F(PackageFights, SomePetsAreProtectedByTheirId) {
    myself().fightState = 1;
    constexpr int64_t commonPet = 3, protectedPet = 45'000'000'000;
    for (int64_t id : {commonPet, protectedPet}) {
        Pet& pet = session<ThingSprite>().addPet(record<PetData>(AnKind::PET, id, 1, 1));
        EXPECT_EQ(canAttack(&pet, SkillConst::BASIC_SKILL), id == commonPet);
    }
}

// Each skill hits certain cells around the player, depending on his direction. Here he looks up. Two monsters stand in
// front of him, and one each at his right, at his left and behind him.
TEST_F(PackageFights, EachSkillReachesWhereItsShapeIs) {
    constexpr int64_t front = 11, secondInFront = 12, right = 13, left = 14, behind = 15;
    addMonster(front, 0, -1);
    addMonster(secondInFront, 0, -2);
    addMonster(right, 1, 0);
    addMonster(left, -1, 0);
    addMonster(behind, 0, 1);
    auto hitBy = [](int32_t skill, std::vector<int64_t> targets, int32_t most) {
        session<FightConfig>().getCanattanimal(middle, *session<SkillStore>().getSkillvo(skill), targets, most);
        return targets;
    };
    EXPECT_EQ(hitBy(thrust, {}, 9), (std::vector{front, secondInFront})) << "the thrust only hits straight ahead";
    EXPECT_EQ(hitBy(sweep, {}, 9), (std::vector{front, secondInFront, right})) << "the sweep also hits to the right";
    EXPECT_EQ(hitBy(sweep, {front}, 2).size(), 2u) << "the target at which the player aims is one of the two";
}

// Each swipe over the screen selects the next monster: the boss first, then the others by their distance.
TEST_F(PackageFights, SwipesSelectBossesFirstThenTheNearest) {
    constexpr int64_t far = 21, near = 22, boss = 23;
    addMonster(far, 3, 0);
    addMonster(near, 1, 0);
    addMonster(boss, 4, 0, 2);
    for (int64_t expected : {boss, near, far, boss}) {
        session<FightConfig>().autoSelectThing(false);
        EXPECT_EQ(session<FightConfig>().selectID(), expected);
    }
    ThingUtil::getAnimalById(boss)->Died();
    EXPECT_FALSE(session<FightConfig>().selectID()) << "a dead monster doesn't stay selected";
}

// The server sends the skills that the player has learned. The best of the plain attacks becomes his basic attack.
TEST_F(PackageFights, LearnedSkillsDecideThePlainBlow) {
    auto& store = session<SkillStore>();
    constexpr int32_t cooldown = 5000;  // that is left since an earlier session, in milliseconds
    SkillLevel basicSkill{.id = SkillConst::BASIC_SKILL, .lvl = 1};
    SkillLevel learnedSweep{.id = sweep, .lvl = 2, .exp = 30, .cool = cooldown};
    answer(Events::skill_info_sendjichu, std::vector{basicSkill, learnedSweep});
    EXPECT_EQ(store.getSkillvo(sweep)->lvl, 2);
    EXPECT_GT(store.getCDskill(sweep), 0);
    EXPECT_TRUE(session<CoolManager>().isCool(sweep));
    EXPECT_EQ(session<FightControl>().BaseID, SkillConst::BASIC_SKILL);
    answer(Events::skill_info_sendjichu, std::vector{SkillLevel{.id = thrust, .lvl = 1}});
    EXPECT_EQ(session<FightControl>().BaseID, thrust);

    constexpr int32_t skillOfOtherClass = 421000001;
    // Each class has four buttons for skills. The server numbers those of the first class from 1 to 4.
    answer(listHotkeys, std::vector<Hotkey>{{2, sweep}, {5, skillOfOtherClass}});
    EXPECT_EQ(store.getHotKey(), (std::vector<int32_t>{0, sweep, 0, 0})) << "button 5 belongs to another class";
    EXPECT_EQ(store.AddSkillHotkey(thrust), 0) << "the index of the first free button";
    EXPECT_EQ(store.AddSkillHotkey(SkillConst::GONGSHA), -1) << "a passive skill can't have a button";
}

}  // namespace
