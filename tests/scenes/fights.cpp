#include "animations/AnConst.h"
#include "Bag.h"
#include "base/lists.h"
#include "combat/FightConfig.h"
#include "combat/FightControl.h"
#include "combat/HookDataControl.h"
#include "combat/messages.h"
#include "combat/MSkill3D.h"
#include "combat/skills/events.h"
#include "combat/SkillStore.h"
#include "combat/StateMap.h"
#include "Deeds.h"
#include "Drop.h"
#include "engine/core/Engine3D.h"
#include "features/chat/messages.h"
#include "features/companions/hero/events.h"
#include "Fighter.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/CoolManager.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "Heroes.h"
#include "log.h"
#include "Plant.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/UIopenManager.h"
#include "script/Script.h"
#include "session/hud/MZhuTishi3DS.h"
#include "Skills.h"
#include "Tasks.h"
#include "Thing.h"
#include "velm/DialogManager.h"
#include "velm/ProgressBar.h"
#include "velm/StageObj.h"
#include "velm/UI3D.h"
#include "world/entities/FightPlay.h"
#include "world/entities/messages.h"
#include "world/entities/Pet.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/notices/messages.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/Player.h"
#include "world/player/ThingPickControl.h"
#include "world/player/ZiDongZhanDou3DView.h"
#include "world/replication/messages.h"
#include "xuruoUI.h"

namespace {

struct Fights : Play {
    static constexpr int32_t goblin = 500910001;

    void enterAs(int32_t faction, int32_t level = 1, const Value& parameters = {}) {
        auto& accounts = server->accounts;
        demo::Role& role = accounts.createRole(accounts["test1"], {"云中剑", 1, faction});
        role.record.lvl = level;
        enterGame("test1", parameters);
    }
    demo::Player& figure() { return role().get<demo::Player>(); }
    void goTo(int32_t scene, Cell cell) {
        figure().travel(scene, cell);
        waitForScene(scene);
        until("monsters are there", [] { return FightConfig::getMonster(); });
    }
    // Who stands right in front of the player, and nobody else.
    demo::Monster& meet(int32_t cid = goblin, Cell away = {2, 0}) {
        demo::Scene& scene = *figure().scene;
        for (demo::Monster* other : scene.near<demo::Monster>(figure().cell(), 60)) scene.leave(*other);
        demo::Monster& monster = scene.spawn(cid, scene.openNear({figure().px + away.x, figure().py + away.y}));
        monster.busyUntil = server->now() + 2000;
        until("it is seen", [&] { return ThingUtil::getAnimalById(monster.id); });
        seconds(.5);
        return monster;
    }

    // Others around a monster, who strike at it.
    struct Friend {
        UserEnters look;
        Cell away;
        int32_t skill = 0;
    };
    void bring(std::vector<Friend> friends, const demo::Monster& foe) {
        for (Friend& one : friends) {
            UserEnters& look = one.look;
            look.px = static_cast<int16_t>(foe.px + one.away.x);
            look.py = static_cast<int16_t>(foe.py + one.away.y);
            look.lvl = 52;
            look.hp = look.maxhp = 100;
            look.spd = 250;
            look.familyId = 77;
            role().send(userCame, look);
        }
        friends_ = std::move(friends);
    }
    void strikeTogether(const demo::Monster& foe) {
        for (const auto& [look, away, skill] : friends_)
            if (skill)
                role().send(somebodyStruck, ThingAttacks{look.id, skill, 1, {foe.px, foe.py}, look.dir, 0, {foe.id}});
    }
    void says(const UserEnters& speaker, const std::string& words) {
        Writer writer;
        writer(Spoken{speaker.faction, speaker.gender, speaker.nickname, words});
        role().chat->send(
            Message{{wire::answerTo(sayToWorld), 0, static_cast<int32_t>(speaker.id), 0, 52051}, writer.bytes});
        seconds(.2);
    }
    // What only reminds him of something.
    void hideChores(const Node3D& from) {
        for (const auto& part : from.children()) {
            bool isChore = part->name == "clip_tishi" || dynamic_cast<const MZhuTishi3DS*>(part.get()) ||
                           dynamic_cast<const ZiDongZhanDou3DView*>(part.get());
            isChore ? part->visible(false) : hideChores(*part);
        }
    }
    void hideChores() {
        hideChores(*UI3D::main().parent());
        for (const char* part : {"zuoshang/view_mojin", "mobileSkill/btn_tisheng", "mobileSkill/zhanlitisheng",
                                 "mobileSkill/kxzfujinwanjia"})
            if (isShown(part)) the(part).visible(false);
    }

    std::vector<Friend> friends_;
};

TEST_F(Fights, FromTheFirstTapToTheNextLevel) {
    enterAs(1);
    goTo(MAP_WOOD, {12, 14});
    int64_t id = meet().id;
    role().record.exp = 90;
    tapMap(ThingUtil::getAnimalById(id)->pathPosition);
    EXPECT_EQ(session<FightConfig>().selectID(), id) << "the first tap chooses";
    seconds(.3);
    tapMap(ThingUtil::getAnimalById(id)->pathPosition);
    for (int i = 0; i < 12; ++i) {
        seconds(.15);
        picture("fight_" + std::to_string(i));
    }
    until(
        "it is dead", [&] { return !ThingUtil::getAnimalById(id) || ThingUtil::getAnimalById(id)->isDied(); }, 30);
    seconds(.2);
    picture("fight_won");
    EXPECT_EQ(role().record.lvl, 2);
    until(
        "it is gone", [&] { return !ThingUtil::getThingById(id); }, 6);
    EXPECT_NE(session<FightConfig>().selectID(), id) << "he may have gone on to the next one";
}

TEST_F(Fights, WhoIsSentAwayInTheMiddleOfABlowSetsOutBehindIt) {
    enterAs(1, 10);
    goTo(MAP_WOOD, {12, 14});
    demo::Monster& monster = meet();
    monster.hp = monster.maxhp = 100000;
    session<HookDataControl>().startHook();
    until("he strikes", [] { return session<FightControl>().isFighting(); });
    Cell goal{6, 20};
    fight().stophook();
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MAP_WOOD, .cell = goal});
    until(
        "he is there", [&] { return avatar().pathPosition == goal; }, 15);

    // Who flies fights on where he lands, and who is put elsewhere doesn't run back.
    auto strikes = [&] {
        figure().scene->place(figure(), {monster.px - 1, monster.py});
        until("he is back", [&] { return avatar().pathPosition == figure().cell(); });
        session<HookDataControl>().startHook();
        until("he strikes", [] { return fight().isFighting(); });
    };
    strikes();
    Prompts::Fly(*RouteTarget{.scene = MAP_WOOD, .thing = goblin}.route());
    until("he has landed", [] { return !fight().isHook(); });
    until("he fights there", [] { return fight().isHook(); });
    strikes();
    figure().scene->place(figure(), goal);
    seconds(2);
    EXPECT_EQ(avatar().pathPosition, goal);
}

TEST_F(Fights, LootThatIsWantedDuringABlowIsFetchedBehindIt) {
    constexpr int32_t potion = 210200001;
    enterAs(1, 10);
    goTo(MAP_WOOD, {12, 14});
    demo::Monster& monster = meet();
    monster.hp = 1;
    int64_t before = count(potion);
    avatar().moveToObject(ThingUtil::getThingById(monster.id)->key, Player::ACTION_KILL);
    until("it falls", [&] { return monster.hp <= 0; });
    demo::dropItems(*figure().scene, {figure().px - 3, figure().py}, {demo::dropped(potion)}, role().record.id);
    auto loot = [] {
        auto all = ThingUtil::getThingsByKind(AnKind::TOOL);
        auto found = std::ranges::find(all, int32_t{potion}, [](Thing* item) { return item->data().cid; });
        return found == all.end() ? nullptr : *found;
    };
    until("there is loot", loot);
    ASSERT_TRUE(fight().isFighting());
    avatar().clickThing(*loot());
    until(
        "he has it", [&] { return count(potion) == before + 1; }, 5);
}

TEST_F(Fights, ASkillThatIsWantedDuringABlowIsCastHoweverFarHeGoesForIt) {
    enterAs(1, 16);
    goTo(MAP_WOOD, {12, 14});
    demo::Monster& monster = meet();
    monster.hp = monster.maxhp = 100000;
    const SkillStore::Skill skill = session<SkillStore>().getSkillvo(SkillConst::BANYUE);
    until("he knows how", [&] { return skill->lvl > 0; });
    demo::Monster& other = figure().scene->spawn(goblin, figure().scene->openNear({figure().px, figure().py + 12}));
    other.busyUntil = server->now() + 60000;
    until("it is seen", [&] { return ThingUtil::getAnimalById(other.id); });
    avatar().moveToObject(ThingUtil::getThingById(monster.id)->key, Player::ACTION_KILL);
    until("he strikes", [] { return fight().isFighting(); });
    session<FightConfig>().selectID(other.id);
    session<FightControl>().setAttackSkill(*skill);
    until("the blow is over", [] { return !fight().isFighting(); });
    role().send(skillRose, int32_t{SkillConst::CISHA}, 5);  // what he has practised with the blow comes late
    until("he strikes there", [] { return fight().isFighting(); });
    EXPECT_TRUE(session<CoolManager>().isCool(SkillConst::BANYUE));
}

TEST_F(Fights, WhomHeHasTalkedToIsNoFoe) {
    enterAs(1);
    goTo(MAP_WOOD, {12, 14});
    demo::Monster& monster = meet();
    session<FightConfig>().selectID(ThingUtil::getThingsByKind(AnKind::NPC).at(0)->key.id);
    session<FightControl>().attack();
    until(
        "he strikes the monster", [&] { return monster.hp < monster.maxhp; }, 5);
}

// Several strike him, and nobody waits for the others.
TEST_F(Fights, ABossWhoIsStruckWithoutPauseShowsWhatHeHasLost) {
    enterAs(1, 16);
    goTo(MAP_WOOD, {12, 14});
    demo::Monster& boss = meet(500910003);
    session<FightConfig>().selectID(boss.id);
    for (int blow = 0; blow < 30; ++blow) {
        demo::hurt(boss, boss.maxhp / 50, demo::Hurt::Plain, figure());
        seconds(.1);
    }
    EXPECT_NEAR(the<ProgressBar>("boss_xuetiao/boss_liang").value(), .4, .15);
}

TEST_F(Fights, WhoHealsDuringABlowHealsHimself) {
    enterAs(3, 16);
    goTo(MAP_WOOD, {12, 14});
    demo::Monster& monster = meet();
    monster.hp = monster.maxhp = 100000;
    constexpr int32_t heal = 431000004;
    const SkillStore::Skill skill = session<SkillStore>().getSkillvo(heal);
    until("he knows how", [&] { return skill->lvl > 0; });
    session<FightConfig>().selectID(monster.id);
    session<FightControl>().attack();
    until("he strikes", [] { return fight().isFighting(); });
    session<FightControl>().setAttackSkill(*skill);
    until("he heals", [] { return session<CoolManager>().isCool(heal); });
    EXPECT_FALSE(isToldOf("不能攻击该目标"));
}

TEST_F(Fights, WhoIsRefusedStrikesNoFasterThanOthers) {
    enterAs(2, 12);
    goTo(MAP_WOOD, {12, 14});
    meet();
    server->refused[beginBlow] = -1373;
    session<HookDataControl>().startHook();
    int blows = 0;
    for (double last = avatar().attack.startedAt, i = 0; i < 300; ++i, frames()) {
        if (avatar().attack.startedAt != last) ++blows;
        last = avatar().attack.startedAt;
    }
    EXPECT_GE(blows, 2);
    EXPECT_LE(blows, 6);
}

// Some servers take the fallen away at once, or leave them there for long.
TEST_F(Fights, NobodyStrikesWhoIsGoneOrWhatNobodyFights) {
    enterAs(2);  // later he shields himself in between
    goTo(MAP_WOOD, {12, 14});
    int64_t gone = meet().id;
    double last = avatar().attack.startedAt = CacheTimer::time;
    fight().sendAttack(ThingUtil::getAnimalById(gone)->key);
    role().send(thingGone, gone);
    seconds(1.5);
    EXPECT_EQ(avatar().attack.startedAt, last);

    demo::Monster& foe = meet();
    role().send(monsterCame,
                MonsterEnters{.id = 7001, .cid = 500910003, .maxhp = 600, .px = figure().px, .py = figure().py});
    until("a corpse lies there", [] { return ThingUtil::getAnimalById(7001); });
    session<FightConfig>().selectID(7001);
    session<FightControl>().attack();
    until("he strikes at who lives", [&] { return foe.hp < foe.maxhp; });
}

TEST_F(Fights, ASkillHitsAndHasToCoolDown) {
    enterAs(3);
    role().record.lvl = 5;
    role().get<demo::Skills>().learnByLevel();
    goTo(MAP_WOOD, {12, 14});
    demo::Monster& monster = meet(500910003);
    auto& store = session<SkillStore>();
    constexpr int32_t skill = 431000002;
    until("his skills are there", [&] { return store.isLearned(skill); });
    waitFor("xinjineng");
    EXPECT_TRUE(has(store.getHotKey(), skill)) << "he may leave before he has seen its picture";
    open("beibao");
    EXPECT_FALSE(isShown("xinjineng"));
    UIopenManager::closeDialog("beibao");
    waitFor("xinjineng");  // he hadn't read it yet
    seconds(.3);
    picture("skill_learned");
    seconds(6);
    picture("skill_bar");
    role().send(skillRose, skill, int32_t{1});
    seconds(.5);
    EXPECT_FALSE(isShown("xinjineng")) << "he has only practised it";
    session<FightConfig>().selectID(monster.id);
    avatar().moveTo(monster.cell());
    until("he stands before it", [&] { return MapUtil::canReach(avatar().pathPosition, monster.cell(), 1); });
    seconds(.5);
    int64_t before = monster.hp;
    session<FightControl>().setAttackSkill(*store.getSkillvo(skill));
    for (int i = 0; i < 8; ++i) {
        seconds(.1);
        picture("skill_" + std::to_string(i));
    }
    until(
        "it hurts", [&] { return monster.hp < before; }, 3);
    EXPECT_TRUE(session<CoolManager>().isCool(skill));
    EXPECT_EQ(session<FightControl>().canuseSkill(skill), -1354);
    picture("skill_cooling");
    until(
        "it is poisoned", [&] { return session<StateMap>().hasState(monster.id, 14); }, 2);
    before = monster.hp;
    until(
        "poison hurts as well", [&] { return monster.hp < before; }, 2);
    until(
        "it is ready again", [&] { return session<FightControl>().canuseSkill(skill) == 1; }, 4);
}

TEST_F(Fights, AScriptStrikesAsAFingerDoes) {
    enterAs(2, 40);
    role().get<demo::Skills>().learnByLevel();
    goTo(MAP_WOOD, {12, 14});
    until("he can cast", [] { return session<FightControl>().BaseID == SkillConst::LEIDIAN; });
    demo::Monster& monster = meet();
    int64_t before = monster.hp = 100000;  // one blow isn't enough
    Script::execute("FightConfig.selectID = " + std::to_string(monster.id) + R"(;
        if (SkillUtil.tMonseter(SkillUtil.getType(FightControl.BaseID))) FightControl.useSkill(FightControl.BaseID);)");
    until(
        "it hurts", [&] { return monster.hp < before; }, 5);
    EXPECT_EQ(Script::eval("FightControl.canAttack(FightControl.target)").text(), "true");
    Script::execute("GlobalVar.shouweiBoss = FightControl.target.anData.cid;");
    EXPECT_EQ(Script::eval("FightControl.canAttack(FightControl.target)").text(), "false");
    Script::execute("GlobalVar.shouweiBoss = 0;");
    Cell at = monster.cell();
    Script::execute("var hit = [7]; FightConfig.getCanattanimal({x: " + std::to_string(at.x) +
                    ", y: " + std::to_string(at.y) + "}, FightControl.currSkill, hit, 2);");
    EXPECT_EQ(Script::eval("hit").text(), "7," + std::to_string(monster.id));
    Script::execute("FightControl.pointSkillid = SkillConst.HUOQIANG;");
    EXPECT_EQ(Script::eval("FightControl.pointSkillid").whole(), SkillConst::HUOQIANG) << "for the next finger";
    Script::execute("FightControl.pointSkillid = 0;");
    EXPECT_FALSE(session<FightControl>().pointSkillid());
    const std::string free = "mobileSkill/mobileSkillitem/jia1";
    EXPECT_TRUE(isShown(free));
    Script::execute("for (var place = 1; place <= 4; place++) SendEvent('add_hotkey', place, SkillConst.LEIDIAN);");
    EXPECT_FALSE(isShown(free)) << "he has laid something on the bar";
    constexpr int32_t scroll = 210200010;
    int64_t scrolls = heldOf(scroll);
    Script::execute("SendEvent('add_hotkey', 4, " + std::to_string(scroll) + ");");
    tap(free);  // it has no icon there
    until("the scroll is read", [&] { return heldOf(scroll) == scrolls - 1; });
}

// A package has skills of its own: it says whom they hit, and the server what comes of it.
TEST_F(Fights, AScriptHasItsOwnBlows) {
    enterAs(1, 40);
    role().get<demo::Skills>().learnByLevel();
    goTo(MAP_WOOD, {12, 14});
    demo::Monster& monster = meet(goblin, {1, 0});
    int64_t before = monster.hp = 100000;
    Script::execute("GlobalVar.player.userBuffSkill(SkillConst.LIEHUO);");
    until(
        "his blade burns", [] { return session<FightControl>().stateId == SkillConst::OfLIEHUO; }, 2);
    Script::execute(R"(
        var own = GlobalVar.player; var foe = ThingUtil.getMonster("all"); var blow = new ThingAttackVO();
        blow.skillId = SkillConst.BASIC_SKILL; blow.attackId = own.otherId; blow.dir = own.Dir;
        blow.selfPostion = own.CurrPoint; blow.targetPoint = foe.CurrPoint; blow.targets = [foe.otherId];
        own.startAttack(blow); FightPlay.playAttack(blow);)");
    until(
        "it hurts", [&] { return monster.hp < before; }, 2);
}

TEST_F(Fights, WhoLightsHisBladeStaysWhereHeIs) {
    enterAs(1, 5);
    role().get<demo::Skills>().learnByLevel();
    goTo(MAP_WOOD, {12, 14});
    meet();
    FuzhuDatacontrol::arr.resize(FuzhuDatacontrol::firstSkill);  // he won't do it by himself
    auto& fight = session<FightControl>();
    constexpr int32_t skill = SkillConst::LIEHUO;
    until(
        "he can", [&] { return fight.canuseSkill(skill) == 1 && !fight.stateId; }, 20);
    Cell before = avatar().pathPosition;
    fight.setAttackSkill(*session<SkillStore>().getSkillvo(skill));
    until(
        "his blade burns", [&] { return fight.stateId == SkillConst::OfLIEHUO; }, 2);
    EXPECT_EQ(avatar().pathPosition, before) << "there is somebody to strike, but he hasn't said whom";
}

TEST_F(Fights, ThePlayerDiesAndLivesAgain) {
    enterAs(2);
    goTo(MAP_WOOD, {12, 14});
    demo::Monster& monster = meet(500910003);
    tapMap(ThingUtil::getAnimalById(monster.id)->pathPosition);
    seconds(.3);
    tapMap(ThingUtil::getAnimalById(monster.id)->pathPosition, 8);
    EXPECT_TRUE(fight().isHook()) << "who taps on and on fights on";
    until("they fight", [&] { return monster.foe; });
    demo::hurt(figure(), role().record.maxhp * 100, demo::Hurt::Plain, monster);  // at once, or he drinks something
    waitFor("fuhuo");
    seconds(1);
    picture("died");
    press(Key::Escape);
    seconds(.5);
    EXPECT_TRUE(isShown("fuhuo")) << "nothing else revives him";
    enterGame();
    waitFor("fuhuo");
    tap("fuhuo/but_1");
    waitForScene(MAP_VILLAGE);
    waitForEnd("fuhuo");
    EXPECT_GT(myself().hp, 1);
    seconds(1);
    picture("revived");
    EXPECT_TRUE(isShown("bianqiang_tishi")) << "ways to do better next time";
    tap("bianqiang_tishi/but_tuichu");
    seconds(.5);
    avatar().moveTo({avatar().pathPosition.x + 3, avatar().pathPosition.y});
    seconds(2);
    EXPECT_EQ(figure().cell(), avatar().pathPosition);
}

TEST_F(Fights, WhoFallsInABattleGoesOnForNothing) {
    enterAs(2, 60);
    goTo(MAP_SHALU_MIN, {20, 20});
    role().record.resvenum = -1000;  // elsewhere it would cost more than he has
    demo::Monster& monster = meet();
    seconds(11);  // nobody falls before it has begun
    session<HookDataControl>().startHook();
    demo::hurt(figure(), role().record.maxhp * 100, demo::Hurt::Plain, monster);
    waitFor("fuhuo");
    until(
        "he lives again", [] { return myself().hp > 1; }, 8);
    EXPECT_EQ(MapUtil::here(), MAP_SHALU_MIN);
    seconds(.5);
    EXPECT_EQ(myself().resvenum, -1000);
    EXPECT_TRUE(fight().isHook()) << "he goes on as he began";
}

// What he picks up on the way to them lies among others.
TEST_F(Fights, WhomHeHuntsHeFindsAgainBehindWhateverComesBetween) {
    constexpr int32_t archer = 500910031, mage = 500910032, wastes = 10130;
    enterAs(1, 40);
    const Value& homes = table("scene")[wastes]["monster"];
    goTo(wastes, {homes[archer].i("posX"), homes[archer].i("posY")});
    demo::dropItems(*figure().scene, figure().cell(), {demo::dropped(210200001)}, role().record.id);
    until("there is loot", [] { return session<HookDataControl>().nextDrop(); });
    fight().hunt(mage);
    fight().startHook();
    seconds(1);
    demo::dropItems(*figure().scene, figure().cell(), {demo::dropped(210200001)}, role().record.id);
    until(
        "he strikes a mage",
        [] {
            const Thing* foe = session<FightConfig>().selected();
            EXPECT_TRUE(!foe || foe->data().cid != archer);
            return foe && foe->data().cid == mage && fight().isFighting();
        },
        30);
}

TEST_F(Fights, AChargePushesWhoeverStandsInTheWay) {
    enterAs(1, 16);
    goTo(MAP_WOOD, {12, 14});
    demo::Monster& monster = meet(500910003);
    constexpr int32_t charge = 411000007;
    until("he knows how", [] { return session<SkillStore>().isLearned(charge); });
    Cell from = avatar().pathPosition, his = monster.cell();
    session<FightControl>().aimedDir = 3;
    session<FightControl>().setAttackSkill(*session<SkillStore>().getSkillvo(charge));
    for (int i = 0; i < 8; ++i) {
        seconds(.1);
        picture("charge_" + std::to_string(i));
    }
    seconds(1);
    EXPECT_GT(monster.px, his.x);
    EXPECT_GT(avatar().pathPosition.x, from.x);
    EXPECT_EQ(avatar().pathPosition, figure().cell());
}

TEST_F(Fights, AChargeGoesFromWhereHeStandsToWhereTheFingerPoints) {
    enterAs(1, 16);
    goTo(MAP_WOOD, {12, 14});
    meet(goblin, {7, 0});  // he doesn't go there first
    constexpr int32_t charge = 411000007;
    until("he knows how", [] { return session<SkillStore>().isLearned(charge); });
    session<SkillStore>().setCurrFunHotKey(1, charge);
    seconds(1);
    Cell from = avatar().pathPosition;
    auto finger = [this](Input::Kind kind, double left) {
        constexpr double middle = 40;
        UIPoint place = getBtnPoint(0);
        touch(kind, {(place.x + middle - left) * StageObj::scaleX, (place.y + middle) * StageObj::scaleY});
    };
    finger(Input::Press, 0);
    finger(Input::Move, 30);
    seconds(.3);
    picture("charge_aimed");
    finger(Input::Release, 30);
    seconds(1.5);
    EXPECT_EQ(avatar().pathPosition, (Cell{from.x - 4, from.y}));

    seconds(6);  // it cools down
    from = avatar().pathPosition;
    UIBase3D& button = the("mobileSkill/skill_but");
    touch(Input::Press, button.devicePlace(button.width() / 2, button.height() / 2));
    finger(Input::Move, 0);
    finger(Input::Release, 0);
    seconds(1.5);
    EXPECT_EQ(avatar().pathPosition, from) << "a swipe that chooses somebody ends over it";
}

TEST_F(Fights, AutoBattleGoesFromOneToTheNext) {
    enterAs(2, 12);
    goTo(MAP_WOOD, {12, 14});
    session<HookDataControl>().startHook();
    until(
        "two levels' worth of goblins fell", [&] { return role().record.exp > 60; }, 60);
    picture("auto_battle");
    fight().stophook();
    seconds(2);
    EXPECT_FALSE(avatar().isMoving());
}

TEST_F(Fights, WhoHasComeFarBeatsADragonWithHisHeroes) {
    constexpr int32_t ridge = 10150, ancient = 500960084;
    auto& accounts = server->accounts;
    accounts.createRole(accounts["test1"], {"云中剑", 1, 1});
    auto& record = enterGrown(52).record;
    record.vip = 5;
    record.exp = 170000;
    enterGame("test1", Value::object({{"phone", 1}}));
    makeGuild(role());
    auto& tasks = role().get<demo::Tasks>();
    tasks.giveUp(100000001);
    tasks.take(100000044);  // the first one has a guide, which hides the fight
    open("chibang");
    tap("chibang/but_jihuo");
    seconds(1);
    UIopenManager::closeDialog("chibang");
    auto& skills = session<SkillStore>();
    for (const auto& skill : role().get<demo::Skills>().list())
        if (int32_t place = skills.AddSkillHotkey(skill.id); place >= 0) skills.setCurrFunHotKey(place + 1, skill.id);
    auto& heroes = role().get<demo::Heroes>();
    heroes.joined = true;
    heroes.call();
    SendEvent(Events::HERO_INFO);
    Engine3D::isSoftware = false;  // the README shows these pictures: with all effects, and shadows
    for (const char* window : {"chibang", "worldmap", "juese"}) {
        open(window);
        seconds(2);
        hideChores();
        picture(std::string("readme_") + window);
        UIopenManager::closeDialog(window);
    }
    goTo(ridge, {30, 28});
    seconds(3);  // until his new strength has been told
    tap("renwuyindao/but_2");
    demo::Monster& dragon = meet(ancient, {-3, 2});
    dragon.busyUntil = server->now() + 4000;  // it stays where it hides nobody
    const UserEnters mage{.id = 701,
                          .faction = 2,
                          .nickname = "苏小雨",
                          .gender = 2,
                          .clothes = 102200051,
                          .wings = 103201404,
                          .dir = AnConst::LEFT,
                          .familyName = "青云阁"},
        rider{.id = 702,
              .faction = 1,
              .nickname = "风清扬",
              .gender = 1,
              .clothes = 102100051,
              .mountsid = 600100002,
              .dir = AnConst::LEFT_DOWN,
              .familyName = "青云阁"},
        swordsman{.id = 703,
                  .faction = 1,
                  .nickname = "令狐冲",
                  .gender = 1,
                  .weapon = 101100041,
                  .clothes = 102100031,
                  .wings = 103201402,
                  .dir = AnConst::RIGHT,
                  .familyName = "逍遥阁"};
    bring({{mage, {4, 1}, SkillConst::LEIDIAN}, {rider, {6, -1}}, {swordsman, {-2, 0}, SkillConst::BANYUE}}, dragon);
    says(rider, "霜龙岭的龙王出来了，快来！");
    says(mage, "云中剑，撑住！我们青云阁马上就到/05");
    FuzhuDatacontrol::show(FuzhuDatacontrol::companions, false);
    FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZhenBaoSkill] = 1;  // all strike together
    session<HookDataControl>().startHook();
    seconds(1.3);
    strikeTogether(dragon);
    seconds(.52);
    hideChores();
    picture("dragon_fight");
    FuzhuDatacontrol::show(FuzhuDatacontrol::companions, true);
    until(
        "the dragon has fallen", [&] { return dragon.hp == 0; }, 120);
    EXPECT_GT(figure().hp, 0);
}

TEST_F(Fights, WhoIsSentAwayTakesAlongWhatLiesAbout) {
    enterAs(1, 10);
    goTo(MAP_WOOD, {12, 14});
    figure().scene->leave(meet());
    constexpr int32_t potion = 210200001;
    int64_t before = count(potion);
    demo::dropItems(*figure().scene, {14, 17}, {demo::dropped(potion)}, role().record.id);
    until("it has fallen", [] { return session<ThingPickControl>().getPickdata(); });
    Cell goal{6, 20};
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MAP_WOOD, .cell = goal});
    until(
        "he is there", [&] { return avatar().pathPosition == goal; }, 15);
    EXPECT_EQ(count(potion), before + 1);
}

TEST_F(Fights, AFullBagStillTakesWhatGoesOnAPile) {
    constexpr int32_t potion = 210200001, iron = 210200130, ring = 104000003;
    enterAs(1, 10);
    goTo(MAP_WOOD, {12, 14});
    figure().scene->leave(meet());
    auto& bag = role().get<demo::Bag>();
    bag.give(potion, 1);
    while (bag.hasRoom()) bag.give(ring, 1);
    until("he knows that it is full", [] { return session<ItemDataManager>().IsBagfall(); });
    int64_t before = count(potion);
    demo::dropItems(*figure().scene, {14, 17}, {demo::dropped(iron), demo::dropped(potion)}, role().record.id);
    until("it has fallen", [] { return session<ThingPickControl>().getPickdata(); });
    session<HookDataControl>().startPick();
    until(
        "he has it", [&] { return count(potion) == before + 1; }, 10);
    EXPECT_FALSE(session<ThingPickControl>().getPickdata()) << "the other one finds no room";
    bag.spend(ring, 1);
    until(
        "there is room for it now", [] { return session<ThingPickControl>().getPickdata(); }, 3);
}

TEST_F(Fights, WhoIsLedToHerbsThatOthersAreAtWaitsForTheNextOne) {
    constexpr int32_t lingzhi = 509000001;
    enterAs(1, 20);
    goTo(MAP_VILLAGE, {28, 33});
    until("they grow there", [] { return ThingUtil::getProBase(lingzhi); });
    auto eachHerb = [&](int64_t gatherer) {
        for (const auto& thing : figure().scene->things)
            if (auto* plant = thing->as<demo::Plant>()) {
                plant->gatherer = gatherer;
                plant->held = server->now() + 60'000;
            }
    };
    eachHerb(1);
    int32_t herb = table("grass")[lingzhi].i("item");
    int64_t before = count(herb);
    SendEvent(Events::player_automove, *RouteTarget{.scene = MAP_VILLAGE, .thing = lingzhi}.route());
    until(
        "he has tried all of them", [] { return fight().isHook(); }, 20);
    eachHerb(0);
    until(
        "he has one", [&] { return count(herb) > before; }, 30);
}

TEST_F(Fights, WhoIsLedToAHerbGoesThereUntilHeHasItOrWantsSomethingElse) {
    constexpr int32_t lingzhi = 509000001, pushed = 3;
    enterAs(1, 20);
    goTo(MAP_VILLAGE, {28, 33});
    until("they grow there", [] { return ThingUtil::getProBase(lingzhi); });
    int32_t herb = table("grass")[lingzhi].i("item");
    int64_t before = count(herb);
    auto isGathering = [] { return fight().gathers() != 0; };
    auto setOut = [] {
        SendEvent(Events::player_automove, *RouteTarget{.scene = MAP_VILLAGE, .thing = lingzhi}.route());
    };
    for (auto end : {+[] { avatar().halt(); }, +[] { avatar().playerGo(MapUtil::getRealPosition({28, 33}), true); }}) {
        setOut();
        until("he is there", isGathering, 20);
        end();
        seconds(5);
        EXPECT_FALSE(isGathering() || fight().isHook());
        EXPECT_EQ(count(herb), before);
    }
    Cell away{24, 26};
    goTo(MAP_VILLAGE, away);
    setOut();
    until("he sees one", [] { return avatar().wish().second == Player::ACTION_PRODUCE; });
    figure().px = away.x;
    figure().py = away.y;
    role().send(valuesChanged, figure().id, pushed, 0, 0, 1, away.x, away.y, 1, 0);
    until("he is there all the same", isGathering, 20);
    for (auto kind : {Input::Background, Input::Foreground}) {
        game->window.happen({kind});
        seconds(.5);
    }
    until(
        "he has it", [&] { return count(herb) > before; }, 20);
    seconds(3);
    EXPECT_FALSE(isGathering() || fight().isHook()) << "that was all he wanted";
}

TEST_F(Fights, AutoBattleInTheMineGoesFromOreToOre) {
    enterAs(3, 20);  // a Taoist blesses himself on the way
    figure().travel(MAP_WAKUANG, {24, 22});
    waitForScene(MAP_WAKUANG);
    until("there is ore", [] { return ThingUtil::getProBase(); });
    int64_t taken = ThingUtil::getProBase()->key.id;
    auto& plant = *figure().scene->find(taken)->as<demo::Plant>();
    plant.gatherer = taken;
    plant.held = server->now() + 60'000;  // somebody beside it is busy with it all the time
    constexpr int32_t ironOre = 210200130, goldOre = 210200131;
    auto ores = [] { return count(ironOre) + count(goldOre); };
    int64_t before = ores();
    session<HookDataControl>().startHook();
    until(
        "he has two ores", [&] { return ores() >= before + 2; }, 60);
    picture("mine");
    EXPECT_TRUE(plant.scene) << "that one was left alone";
}

TEST_F(Fights, WhoFightsIsInCombatForAWhileAndLeavesHisHerb) {
    enterAs(1);
    figure().travel(MAP_WOOD, {25, 28});
    waitForScene(MAP_WOOD);
    demo::Monster& foe = meet();
    until("there is something to gather", [] { return ThingUtil::getProBase(); });
    Thing& herb = *ThingUtil::getProBase();
    std::string name = herb.data().nickname;
    avatar().moveToObject(herb.key, Player::ACTION_PRODUCE);
    until("everybody reads who gathers it", [&] { return herb.data().nickname == myself().nickname; });
    EXPECT_FALSE(myself().fighting);
    avatar().moveToObject(ThingKey{AnKind::T_THING, foe.id}, Player::ACTION_KILL);
    until("he fights", [] { return myself().fighting; });
    EXPECT_EQ(herb.data().nickname, name);
    foe.scene->leave(foe);
    until("it is over", [] { return !myself().fighting; });
}

TEST_F(Fights, AHerbIsThereForHimAgainWhenItHasGrown) {
    constexpr int32_t lingzhi = 509000001;
    enterAs(1);
    goTo(MAP_VILLAGE, {28, 33});
    until("it grows there", [] { return ThingUtil::getProBase(lingzhi); });
    ThingKey herb = ThingUtil::getProBase(lingzhi)->key;
    avatar().moveToObject(herb, Player::ACTION_PRODUCE);
    until(
        "he has it", [&] { return !ThingUtil::getThingById(herb.id); }, 20);
    figure().scene->add<demo::Plant>(herb.id, lingzhi, figure().cell());
    until(
        "it has grown again", [&] { return ThingUtil::getThingById(herb.id) && ThingUtil::canPro(herb.id); }, 10);
}

TEST_F(Fights, ASecretBookTakesThePlaceOfItsSkill) {
    constexpr int32_t sweep = 411000003, book = 411000103;
    enterAs(1, 12);
    demo::did(role(), demo::Deed::Killed, 500910002, 10);
    demo::did(role(), demo::Deed::Killed, 500910003);
    auto& store = session<SkillStore>();
    until("he knows the skill", [&] { return store.isLearned(sweep); });
    store.setCurrFunHotKey(2, sweep);
    role().get<demo::Bag>().give(210202001, 1);
    open("jineng");
    tap("jineng_shuoming/btn_jinengshu");
    until(
        "reading has helped", [&] { return store.getSkillvo(sweep)->exp == 100; }, 3);
    EXPECT_FALSE(isShown("jineng_shuoming/btn_jinengshu")) << "he has no other one";
    role().get<demo::Bag>().give(4, 500);
    FuzhuDatacontrol::addAutoSkill(sweep, false);
    tap("jineng/btn_tupo");
    picture("skill_books");
    SendEvent(Events::send_jinengtupo, sweep);
    until(
        "he has learned it", [&] { return store.isLearned(book); }, 3);
    EXPECT_FALSE(store.getSkillvo(sweep)) << "the better one replaces it";
    EXPECT_EQ(store.getHotKey()[1], book);
    EXPECT_LT(FuzhuDatacontrol::autoSkillIndex(book), 0) << "nor does he use it by himself";
}

TEST_F(Fights, NobodyWaitsForWhatHePutsOnHisBar) {
    constexpr int32_t sweep = 411000003;
    enterAs(1, 12);
    until("he knows the skill", [] { return session<SkillStore>().isLearned(sweep); });
    open("jineng");
    tap("jineng/btn_peiyan");
    seconds(1);
    int parts = the("jineng").numChildren();
    server->line.delay = 2000;
    tap("jineng_shezhi/view3/btn_xuanze");
    seconds(1);
    EXPECT_EQ(session<SkillStore>().getHotKey()[2], sweep);
    EXPECT_EQ(the("jineng").numChildren(), parts) << "no veil lies over the window";
}

TEST_F(Fights, AMageBurnsTheGroundAndBlinks) {
    enterAs(2, 30);
    goTo(MAP_WOOD, {12, 14});
    demo::Monster& monster = meet(500910003);
    monster.hp = monster.maxhp = 100000;
    monster.busyUntil = server->now() + 20000;  // it stands in the fire
    auto& store = session<SkillStore>();
    until("he knows how", [&] { return store.isLearned(SkillConst::SHUNYI); });
    seconds(1);
    store.setCurrFunHotKey(4, SkillConst::HUOQIANG);
    seconds(.5);
    session<FightControl>().setAttackSkill(*store.getSkillvo(SkillConst::HUOQIANG));
    store.setCurrFunHotKey(4, SkillConst::SHUNYI);
    seconds(.5);
    EXPECT_FALSE(session<FightControl>().pointSkillid()) << "no button is left that would take it back";
    Script::execute("ItemDataManager.userItem(ItemDataManager.getSkillvo(" + std::to_string(SkillConst::HUOQIANG) +
                    "));");  // as a package's bar does
    DialogManager::current().closeAll();
    seconds(.5);  // what he has reached by his level
    tapMap(ThingUtil::getAnimalById(monster.id)->pathPosition);
    auto burns = [] { return !ThingUtil::getThingsByKind(AnKind::HUOQIANG).empty(); };
    until("the ground burns", burns, 5);
    seconds(1);
    picture("fire_wall");
    int64_t before = monster.hp;
    until(
        "it burns on", [&] { return monster.hp < before; }, 3);
    until("it has burnt down", [&] { return !burns(); });

    Cell goal = figure().scene->openNear({figure().px - 5, figure().py});
    session<MapSprite>().mousePoint = goal;
    session<FightControl>().restState();
    session<FightControl>().setAttackSkill(*store.getSkillvo(SkillConst::SHUNYI));
    until(
        "he is there", [&] { return figure().cell() == goal && avatar().pathPosition == goal; }, 3);

    server->advance(12000);
    session<CoolManager>().clearCool(SkillConst::SHUNYI);
    avatar().moveBydir(AnConst::RIGHT);
    seconds(1);
    Cell from = avatar().pathPosition;
    session<FightControl>().setAttackSkill(*store.getSkillvo(SkillConst::SHUNYI));
    until(
        "by the stick he leaps ahead", [&] { return !MapUtil::canReach(from, figure().cell(), 1); }, 3);
}

TEST_F(Fights, TwoThumbsDontHinderEachOther) {
    enterAs(2, 30, Value::object({{"phone", 1}}));
    goTo(MAP_WOOD, {12, 14});
    demo::Monster& monster = meet(goblin, {3, -2});
    monster.hp = monster.maxhp = 100000;
    monster.busyUntil = server->now() + 60000;
    auto& store = session<SkillStore>();
    until("he knows how", [&] { return store.isLearned(SkillConst::HUOQIANG); });
    seconds(1);
    DialogManager::current().closeAll();  // what he has reached by his level
    auto finger = [&](Input::Kind kind, int which, DevicePoint place) {
        game->window.happen({kind, which, static_cast<float>(place.x), static_cast<float>(place.y)});
        frames();
    };
    constexpr int left = 2, right = 3;
    const DevicePoint stick{200, 600};
    finger(Input::Press, left, stick);
    session<FightControl>().setAttackSkill(*store.getSkillvo(SkillConst::HUOQIANG));
    tapMap(ThingUtil::getAnimalById(monster.id)->pathPosition);
    until(
        "the ground burns", [] { return !ThingUtil::getThingsByKind(AnKind::HUOQIANG).empty(); }, 3);
    until("he has rested", [] { return !fight().isFighting() && session<FightControl>().canAttTime(); });

    session<FightConfig>().selectID(monster.id);
    UIBase3D& button = the("mobileSkill/skill_but");
    DevicePoint middle = button.devicePlace(button.width() / 2, button.height() / 2);
    finger(Input::Press, right, middle);
    finger(Input::Release, left, stick);
    finger(Input::Release, right, middle);
    until(
        "he strikes", [] { return fight().isFighting(); }, 2);
}

// Also when it is still in the air as he could strike again.
TEST_F(Fights, WhatFliesHitsFromAsFarAsItGoes) {
    enterAs(2, 30);
    goTo(MAP_WOOD, {12, 14});
    auto& skills = role().get<demo::Skills>();
    for (int32_t skill : {SkillConst::HUOQIU, SkillConst::BINGPAOXIAO}) {
        demo::Monster& monster = meet(500910003, {7, 7});
        monster.hp = monster.maxhp = 1000000;
        monster.busyUntil = server->now() + 60000;
        until("he knows how", [&] { return session<SkillStore>().isLearned(skill); });
        int32_t lacked = skills.lacks(skill);
        session<FightConfig>().selectID(monster.id);
        session<FightControl>().useSkill(skill);
        until("he casts it", [] { return avatar().attack.isAttack(); });
        seconds(3);
        EXPECT_LT(skills.lacks(skill), lacked) << skill << " hasn't hit";
        session<FightControl>().stophook();
        seconds(2);
    }
}

TEST_F(Fights, ATaoistsCreatureFightsForHim) {
    enterAs(3, 16);
    goTo(MAP_WOOD, {12, 14});
    auto creature = [] {
        for (Thing* pet : ThingUtil::getThingsByKind(AnKind::PET))
            if (static_cast<Pet*>(pet)->isOwn()) return static_cast<Pet*>(pet);
        return static_cast<Pet*>(nullptr);
    };
    until("he calls it by himself", [&] { return creature(); });
    demo::Monster& monster = meet();
    monster.foe = role().record.id;
    until("it has won", [&] { return monster.hp <= 0; });
    picture("creature");
}

TEST_F(Fights, WhatHeCastsByHimselfDoesntEndHisWay) {
    enterAs(3, 16);
    goTo(MAP_WOOD, {12, 14});
    auto creatures = [] { return ThingUtil::getThingsByKind(AnKind::PET); };
    until("he has called it", [&] { return !creatures().empty(); });
    seconds(20);  // the spell cools down
    avatar().playerGo(MapUtil::getRealPosition({24, 18}), true);
    seconds(.3);
    figure().scene->leave(*figure().scene->find(creatures()[0]->key.id));
    until(
        "he calls another one on his way", [] { return fight().isFighting(); }, 3);
    EXPECT_NE(avatar().pathPosition, Cell(24, 18));
    until(
        "he is there", [] { return avatar().pathPosition == Cell(24, 18); }, 8);

    seconds(20);
    constexpr int32_t poisoned = 14;
    demo::Monster& monster = meet(goblin, {-12, -3});
    monster.hp = monster.maxhp = 100000;
    seconds(.5);
    session<FightConfig>().selectID(monster.id);
    session<FightControl>().useSkill(session<SkillStore>().haveSkillMax(SkillConst::SHIDU));
    seconds(.3);
    figure().scene->leave(*figure().scene->find(creatures()[0]->key.id));
    until(
        "he calls another one on his way", [] { return fight().isFighting(); }, 3);
    until(
        "he casts what he was going to", [&] { return session<StateMap>().hasState(monster.id, poisoned); }, 8);
}

TEST_F(Fights, WhoHidesIsSeenLessWhereverHeGoes) {
    constexpr int32_t stealth = 35;
    enterAs(1, 30);
    auto seen = [] { return avatar().body->getPart(MulitBody::BODY)->a(); };
    expectLog("icon/state");  // nobody hides in our own world, so it has no picture of that
    demo::affect(figure(), stealth, 0, 5, figure());
    role().send(heroPauseChanged, 1);
    role().send(heroPauseChanged, 0);  // the hero fell at once
    avatar().moveTo({22, 21});
    seconds(2);
    EXPECT_EQ(avatar().pathPosition, Cell(22, 21));
    EXPECT_DOUBLE_EQ(seen(), .5);
    until(
        "he is seen again", [&] { return seen() == 1; }, 12);
}

// What bosses do to whom they strike.
TEST_F(Fights, StatesAreSeenOverTheHead) {
    enterAs(1, 30);
    for (int32_t state : {31, 52}) demo::affect(figure(), state, 20, 8, figure());
    seconds(1);
    picture("states_over_head");
    until(
        "he is himself again", [] { return session<StateMap>().getStates(avatar().key.id).empty(); }, 12);
}

TEST_F(Fights, WhoWasChangedTwiceIsHimselfAgainWhenBothHaveEnded) {
    constexpr int32_t changed = 31;
    enterAs(1, 30);
    auto look = [] { return avatar().body->getPart(MulitBody::BODY)->cid(); };
    std::string own = look();
    role().send(itemStatesChanged, StatesOf{figure().id, {{changed, 1, 0, 0, 14}}});
    demo::affect(figure(), changed, 20, 3, figure());
    auto reasons = [] { return session<StateMap>().getStates(avatar().key.id).size(); };
    until(
        "both have begun", [&] { return reasons() == 2; }, 2);
    until(
        "one has ended", [&] { return reasons() == 1; }, 9);
    EXPECT_NE(look(), own);
    EXPECT_GT(session<StateMap>().own().at(changed).left(), 2) << "his list of states counts to the end of the other";
    until(
        "he is himself again", [&] { return look() == own; }, 20);
}

static bool holdsSign(const Node3D& node) {
    return dynamic_cast<const xuruoUI*>(&node) || any(node.children(), [](auto& child) { return holdsSign(*child); });
}

TEST_F(Fights, WhoComesBackIntoViewStillShowsHisStates) {
    enterAs(1, 30);
    goTo(MAP_WOOD, {12, 14});
    demo::Monster& monster = meet();
    monster.busyUntil = server->now() + 60000;
    demo::affect(monster, 52, 20, 60, figure());
    auto isWeak = [&] {
        Animal* animal = ThingUtil::getAnimalById(monster.id);
        return animal && holdsSign(*animal->body);
    };
    until("it is weak", isWeak, 2);
    Cell here = figure().cell();
    figure().scene->place(figure(), figure().scene->openNear({here.x + 25, here.y + 14}));
    until(
        "it is out of sight", [&] { return !ThingUtil::getAnimalById(monster.id); }, 2);
    figure().scene->place(figure(), here);
    until("it is weak as before", isWeak, 2);
}

TEST_F(Fights, WhoStandsBeforeABurstOnTheGroundCoversIt) {
    enterAs(2);
    auto isCovered = [&](double below) {
        Layer& things = BasicEngine3D::current->root3d;
        session<FightPlay>().PlayEffect(avatar(), {}, SkillConst::BINGPAOXIAO,
                                        MapPoint{avatar().x(), avatar().y() + below});
        const Node3D *burst = things.objs().back(), *player = avatar().body.get();
        EXPECT_NE(burst, player);
        frames();
        auto drawnFirst = std::ranges::find_if(
            things.node->children(), [&](const auto& one) { return one.get() == burst || one.get() == player; });
        return drawnFirst->get() == burst;
    };
    EXPECT_TRUE(isCovered(-30));
    EXPECT_FALSE(isCovered(30));
}

TEST_F(Fights, SkillsAreShownOnAStage) {
    enterAs(1, 60);
    seconds(1);
    open("jineng", 1);
    seconds(2);
    picture("stage_book");
    tap("jineng/btn_heji");
    for (int shot = 0; shot < 3; ++shot) {
        seconds(.4);
        picture("stage_combo" + std::to_string(shot));
    }
    EXPECT_EQ(text("jineng_heji/skill_name1"), "龙虎合击");

    role().get<demo::Bag>().give(1, 500);
    tap("jineng_heji/skill1");
    waitFor("xuanzeyingxiong_xiao");
    seconds(1);
    picture("stage_shop");
    tap("xuanzeyingxiong_xiao/btn_zhan");
    seconds(1);
    picture("stage_shop2");
    tap("xuanzeyingxiong_xiao/btn_jh");
    confirm();
    waitFor("xuanzeyingxiong_xiao/yigoumai");
    open("yichu", 2);
    seconds(1);
    picture("stage_wardrobe");
}

}  // namespace
