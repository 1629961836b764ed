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
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto strongerWindow = "bianqiang_tishi";
    static constexpr auto closeStrongerButton = "bianqiang_tishi/but_tuichu";
    static constexpr auto bossLifeBar = "boss_xuetiao/boss_liang";
    static constexpr auto getWingsButton = "chibang/but_jihuo";
    static constexpr auto comboTab = "jineng/btn_heji";
    static constexpr auto arrangeTab = "jineng/btn_peiyan";
    static constexpr auto booksTab = "jineng/btn_tupo";
    static constexpr auto firstCombo = "jineng_heji/skill1";
    static constexpr auto comboNameLabel = "jineng_heji/skill_name1";
    static constexpr auto chooseThirdSkillButton = "jineng_shezhi/view3/btn_xuanze";
    static constexpr auto readBookButton = "jineng_shuoming/btn_jinengshu";
    static constexpr auto freeSkillSlot = "mobileSkill/mobileSkillitem/jia1";
    static constexpr auto attackButton = "mobileSkill/skill_but";
    static constexpr auto foldTasksButton = "renwuyindao/but_2";
    static constexpr auto newSkillWindow = "xinjineng";
    static constexpr auto comboShop = "xuanzeyingxiong_xiao";
    static constexpr auto buyComboButton = "xuanzeyingxiong_xiao/btn_jh";
    static constexpr auto secondComboButton = "xuanzeyingxiong_xiao/btn_zhan";
    static constexpr auto comboBoughtImage = "xuanzeyingxiong_xiao/yigoumai";

    static constexpr int32_t warrior = 1, mage = 2, taoist = 3;  // the classes
    static constexpr Cell inWood{12, 14};                        // a free place in MAP_WOOD
    static constexpr int32_t charge = 411000007, heal = 431000004, poison = 431000002, sweep = 411000003;  // skills
    static constexpr int32_t poisoned = 14, changed = 31, weak = 52, stealth = 35;                         // states

    // Enters the game with a new character of this class.
    void enterAs(int32_t faction, int32_t level = 1, const Value& parameters = {}) {
        constexpr int32_t male = 1;
        auto& accounts = server->accounts;
        demo::Role& role = accounts.createRole(accounts["test1"], {"云中剑", male, faction});
        role.record.lvl = level;
        enterGame("test1", parameters);
    }
    // The herb lingzhi (灵芝), which grows in the village
    static constexpr int32_t lingzhi = 509000001;
    static constexpr Cell amongHerbs{28, 33};
    static int64_t gatheredHerbs() { return count(table("grass")[lingzhi].i("item")); }
    static void walkToHerb() {
        SendEvent(Events::player_automove, *RouteTarget{.scene = MAP_VILLAGE, .thing = lingzhi}.route());
    }
    void enterAmongHerbs() {
        goTo(MAP_VILLAGE, amongHerbs);
        until("the client sees a herb", [] { return ThingUtil::getProBase(lingzhi); });
    }

    // The player's character in the scene, as the server has it.
    demo::Player& figure() { return role().get<demo::Player>(); }
    // Moves the player into a scene, and waits until the client sees its monsters.
    void goTo(int32_t scene, Cell cell) {
        figure().travel(scene, cell);
        waitForScene(scene);
        until("monsters are there", [] { return FightConfig::getMonster(); });
    }
    // Removes all monsters near the player and puts a new one beside him, at the distance `away`. It doesn't move or
    // attack for two seconds.
    demo::Monster& meet(int32_t cid = goblin, Cell away = {2, 0}) {
        demo::Scene& scene = *figure().scene;
        for (demo::Monster* other : scene.near<demo::Monster>(figure().cell(), 60)) scene.leave(*other);
        demo::Monster& monster = scene.spawn(cid, scene.openNear({figure().px + away.x, figure().py + away.y}));
        monster.busyUntil = server->now() + 2000;
        until("the client sees the monster", [&] { return ThingUtil::getAnimalById(monster.id); });
        seconds(.5);
        return monster;
    }

    // Another player who stands beside a monster. Only the client shows him: the server doesn't know him.
    struct Friend {
        UserEnters look;
        Cell away;          // this player's distance from the monster
        int32_t skill = 0;  // with which this player attacks; 0 if he only stands there
    };
    void showFriends(std::vector<Friend> friends, const demo::Monster& foe) {
        for (Friend& ally : friends) {
            UserEnters& look = ally.look;
            look.px = static_cast<int16_t>(foe.px + ally.away.x);
            look.py = static_cast<int16_t>(foe.py + ally.away.y);
            look.lvl = 52;
            look.hp = look.maxhp = 100;
            look.spd = 250;
            look.familyId = 77;  // the id of some guild
            role().send(userCame, look);
        }
        friends_ = std::move(friends);
    }
    // Shows an attack of all friends on the monster.
    void strikeTogether(const demo::Monster& foe) {
        for (const auto& [look, away, skill] : friends_)
            if (skill)
                role().send(somebodyStruck, ThingAttacks{look.id, skill, 1, {foe.px, foe.py}, look.dir, 0, {foe.id}});
    }
    // Shows a message of another player in the chat.
    void says(const UserEnters& speaker, const std::string& words) {
        Writer writer;
        writer(Spoken{speaker.faction, speaker.gender, speaker.nickname, words});
        role().chat->send(
            Message{{wire::answerTo(sayToWorld), 0, static_cast<int32_t>(speaker.id), 0, 52051}, writer.bytes});
        seconds(.2);
    }
    // Hides the red dots and other hints on the screen, for pictures that show the game to visitors.
    void hideHints(const Node3D& from) {
        for (const auto& part : from.children()) {
            bool isRedDot = part->name == "clip_tishi";
            bool isHint =
                dynamic_cast<const MZhuTishi3DS*>(part.get()) || dynamic_cast<const ZiDongZhanDou3DView*>(part.get());
            if (isRedDot || isHint) part->visible(false);
            else hideHints(*part);
        }
    }
    void hideHints() {
        hideHints(*UI3D::main().parent());
        for (const char* part : {"zuoshang/view_mojin", "mobileSkill/btn_tisheng", "mobileSkill/zhanlitisheng",
                                 "mobileSkill/kxzfujinwanjia"})
            if (isShown(part)) the(part).visible(false);
    }

    std::vector<Friend> friends_;
};

TEST_F(Fights, TwoTapsOnAMonsterStartAFightThatBringsTheNextLevel) {
    enterAs(warrior);
    goTo(MAP_WOOD, inWood);
    int64_t id = meet().id;
    role().record.exp = 90;
    tapMap(ThingUtil::getAnimalById(id)->pathPosition);
    EXPECT_EQ(session<FightConfig>().selectID(), id) << "the first tap selects the monster";
    seconds(.3);
    tapMap(ThingUtil::getAnimalById(id)->pathPosition);
    for (int i = 0; i < 12; ++i) {
        seconds(.15);
        picture("fight_" + std::to_string(i));
    }
    until(
        "the monster is dead", [&] { return !ThingUtil::getAnimalById(id) || ThingUtil::getAnimalById(id)->isDied(); },
        30);
    seconds(.2);
    picture("fight_won");
    EXPECT_EQ(role().record.lvl, 2);
    until(
        "the corpse is gone", [&] { return !ThingUtil::getThingById(id); }, 6);
    EXPECT_NE(session<FightConfig>().selectID(), id) << "automatic fighting may have selected the next monster";
}

TEST_F(Fights, AnOrderToWalkDuringAnAttackIsCarriedOutAfterIt) {
    enterAs(warrior, 10);
    goTo(MAP_WOOD, inWood);
    demo::Monster& monster = meet();
    monster.hp = monster.maxhp = 100000;
    startAutoFight();
    until("the player attacks", [] { return session<FightControl>().isFighting(); });
    Cell goal{6, 20};
    stopAutoFight();
    walkTo(MAP_WOOD, goal);
    until(
        "the player has arrived", [&] { return avatar().pathPosition == goal; }, 15);

    auto fightAtMonster = [&] {
        figure().scene->place(figure(), {monster.px - 1, monster.py});
        until("the player is beside the monster", [&] { return avatar().pathPosition == figure().cell(); });
        startAutoFight();
        until("the player attacks", [] { return fight().isFighting(); });
    };
    // When the player flies to another place, automatic fighting starts again there.
    fightAtMonster();
    Prompts::Fly(*RouteTarget{.scene = MAP_WOOD, .thing = goblin}.route());
    until("the player has landed", [] { return !isAutoFighting(); });
    until("the player fights there", [] { return isAutoFighting(); });

    // When the server moves the player to another place, he doesn't run back to the monster.
    fightAtMonster();
    figure().scene->place(figure(), goal);
    seconds(2);
    EXPECT_EQ(avatar().pathPosition, goal);
}

TEST_F(Fights, LootThatIsTappedDuringAnAttackIsPickedUpAfterIt) {
    enterAs(warrior, 10);
    goTo(MAP_WOOD, inWood);
    demo::Monster& monster = meet();
    monster.hp = 1;
    int64_t before = count(potion);
    avatar().moveToObject(ThingUtil::getThingById(monster.id)->key, Player::ACTION_KILL);
    until("the monster is dead", [&] { return monster.hp <= 0; });
    demo::dropItems(*figure().scene, {figure().px - 3, figure().py}, {demo::dropped(potion)}, role().record.id);
    auto loot = [] {
        auto items = ThingUtil::getThingsByKind(AnKind::TOOL);
        auto found = std::ranges::find(items, int32_t{potion}, [](Thing* item) { return item->data().cid; });
        return found == items.end() ? nullptr : *found;
    };
    until("there is loot", loot);
    ASSERT_TRUE(fight().isFighting());
    avatar().clickThing(*loot());
    until(
        "the player has the potion", [&] { return count(potion) == before + 1; }, 5);
}

TEST_F(Fights, ASkillThatIsChosenDuringAnAttackIsUsedAfterItOnADistantTarget) {
    enterAs(warrior, 16);
    goTo(MAP_WOOD, inWood);
    demo::Monster& monster = meet();
    monster.hp = monster.maxhp = 100000;
    const SkillStore::Skill skill = session<SkillStore>().getSkillvo(SkillConst::BANYUE);
    until("the player has the skill", [&] { return skill->lvl > 0; });
    demo::Monster& other = figure().scene->spawn(goblin, figure().scene->openNear({figure().px, figure().py + 12}));
    other.busyUntil = server->now() + 60000;
    until("the client sees the monster", [&] { return ThingUtil::getAnimalById(other.id); });
    avatar().moveToObject(ThingUtil::getThingById(monster.id)->key, Player::ACTION_KILL);
    until("the player attacks", [] { return fight().isFighting(); });
    session<FightConfig>().selectID(other.id);
    session<FightControl>().setAttackSkill(*skill);
    until("the attack is over", [] { return !fight().isFighting(); });
    role().send(skillRose, int32_t{SkillConst::CISHA}, 5);  // news of another skill must not cancel the order
    until("the player attacks the other monster", [] { return fight().isFighting(); });
    EXPECT_TRUE(session<CoolManager>().isCool(SkillConst::BANYUE));
}

TEST_F(Fights, ASelectedNpcIsntAttacked) {
    enterAs(warrior);
    goTo(MAP_WOOD, inWood);
    demo::Monster& monster = meet();
    session<FightConfig>().selectID(ThingUtil::getThingsByKind(AnKind::NPC).at(0)->key.id);
    session<FightControl>().attack();
    until(
        "the player attacks the monster", [&] { return monster.hp < monster.maxhp; }, 5);
}

// Several players attack the boss at the same time, so that its life changes every tenth of a second.
TEST_F(Fights, TheLifeBarOfABossFollowsQuickAttacks) {
    enterAs(warrior, 16);
    goTo(MAP_WOOD, inWood);
    demo::Monster& boss = meet(minotaur);
    session<FightConfig>().selectID(boss.id);
    for (int blow = 0; blow < 30; ++blow) {
        demo::hurt(boss, boss.maxhp / 50, demo::Hurt::Plain, figure());
        seconds(.1);
    }
    EXPECT_NEAR(the<ProgressBar>(bossLifeBar).value(), .4, .15);
}

// The selected target is a monster, which can't be healed.
TEST_F(Fights, AHealingSpellAfterAnAttackHealsThePlayer) {
    enterAs(taoist, 16);
    goTo(MAP_WOOD, inWood);
    demo::Monster& monster = meet();
    monster.hp = monster.maxhp = 100000;
    const SkillStore::Skill skill = session<SkillStore>().getSkillvo(heal);
    until("the player has the spell", [&] { return skill->lvl > 0; });
    session<FightConfig>().selectID(monster.id);
    session<FightControl>().attack();
    until("the player attacks", [] { return fight().isFighting(); });
    session<FightControl>().setAttackSkill(*skill);
    until("the player has cast the spell", [] { return session<CoolManager>().isCool(heal); });
    EXPECT_FALSE(isToldOf("不能攻击该目标"));
}

TEST_F(Fights, RefusedAttacksArentRepeatedFasterThanUsual) {
    enterAs(mage, 12);
    goTo(MAP_WOOD, inWood);
    meet();
    server->refused[beginBlow] = -1373;  // the server refuses each attack
    startAutoFight();

    // Counts the attacks within five seconds.
    int attacks = 0;
    double last = avatar().attack.startedAt;
    for (int frame = 0; frame < 300; ++frame) {
        if (avatar().attack.startedAt != last) ++attacks;
        last = avatar().attack.startedAt;
        frames();
    }
    EXPECT_GE(attacks, 2) << "the client tries again";
    EXPECT_LE(attacks, 6) << "the client waits between two attacks as usual";
}

// Some servers remove a dead monster at once, others leave its corpse in the scene for a long time.
TEST_F(Fights, MonstersThatAreGoneOrDeadArentAttacked) {
    enterAs(mage);
    goTo(MAP_WOOD, inWood);
    int64_t gone = meet().id;
    double last = avatar().attack.startedAt = CacheTimer::time;
    fight().sendAttack(ThingUtil::getAnimalById(gone)->key);
    role().send(thingGone, gone);
    seconds(1.5);
    EXPECT_EQ(avatar().attack.startedAt, last);

    demo::Monster& foe = meet();
    constexpr int32_t corpse = 7001;  // a monster without life
    role().send(monsterCame,
                MonsterEnters{.id = corpse, .cid = minotaur, .maxhp = 600, .px = figure().px, .py = figure().py});
    until("the client sees the corpse", [] { return ThingUtil::getAnimalById(corpse); });
    session<FightConfig>().selectID(corpse);
    session<FightControl>().attack();
    until("the player attacks the living monster", [&] { return foe.hp < foe.maxhp; });
}

TEST_F(Fights, ANewSkillCanBeUsedAndHasToCoolDown) {
    enterAs(taoist);
    role().record.lvl = 5;
    role().get<demo::Skills>().learnByLevel();
    goTo(MAP_WOOD, inWood);
    demo::Monster& monster = meet(minotaur);
    auto& store = session<SkillStore>();

    // The new skill is on the bar at once. Its notice waits while a window is open.
    constexpr int32_t skill = poison;
    until("the player has the skill", [&] { return store.isLearned(skill); });
    waitFor(newSkillWindow);
    EXPECT_TRUE(has(store.getHotKey(), skill));
    open(bagWindow);
    EXPECT_FALSE(isShown(newSkillWindow));
    UIopenManager::closeDialog(bagWindow);
    waitFor(newSkillWindow);
    seconds(.3);
    picture("skill_learned");
    seconds(6);
    picture("skill_bar");
    role().send(skillRose, skill, int32_t{1});
    seconds(.5);
    EXPECT_FALSE(isShown(newSkillWindow)) << "a higher level of the skill isn't a new skill";

    // The player uses the skill on a monster. It poisons the monster, which loses more life afterwards.
    session<FightConfig>().selectID(monster.id);
    avatar().moveTo(monster.cell());
    until("the player stands beside the monster",
          [&] { return MapUtil::canReach(avatar().pathPosition, monster.cell(), 1); });
    seconds(.5);
    int64_t before = monster.hp;
    session<FightControl>().setAttackSkill(*store.getSkillvo(skill));
    for (int i = 0; i < 8; ++i) {
        seconds(.1);
        picture("skill_" + std::to_string(i));
    }
    until(
        "the skill has hurt the monster", [&] { return monster.hp < before; }, 3);
    constexpr int32_t mustCoolDown = -1354;
    EXPECT_TRUE(session<CoolManager>().isCool(skill));
    EXPECT_EQ(session<FightControl>().canuseSkill(skill), mustCoolDown);
    picture("skill_cooling");
    until(
        "the monster is poisoned", [&] { return session<StateMap>().hasState(monster.id, poisoned); }, 2);
    before = monster.hp;
    until(
        "the poison hurts the monster", [&] { return monster.hp < before; }, 2);
    until(
        "the skill can be used again", [&] { return session<FightControl>().canuseSkill(skill) == 1; }, 4);
}

TEST_F(Fights, AScriptCanAttackAndPutSkillsOnTheBar) {
    enterAs(mage, 40);
    role().get<demo::Skills>().learnByLevel();
    goTo(MAP_WOOD, inWood);
    until("the player attacks with lightning", [] { return session<FightControl>().BaseID == SkillConst::LEIDIAN; });
    demo::Monster& monster = meet();
    constexpr int64_t life = 100000;
    monster.hp = life;
    Script::execute("FightConfig.selectID = " + std::to_string(monster.id) + R"(;
        if (SkillUtil.tMonseter(SkillUtil.getType(FightControl.BaseID))) FightControl.useSkill(FightControl.BaseID);)");
    until(
        "the monster is hurt", [&] { return monster.hp < life; }, 5);
    EXPECT_EQ(Script::eval("FightControl.canAttack(FightControl.target)").text(), "true");

    // A script can protect a kind of monster from the player.
    Script::execute("GlobalVar.shouweiBoss = FightControl.target.anData.cid;");
    EXPECT_EQ(Script::eval("FightControl.canAttack(FightControl.target)").text(), "false");
    Script::execute("GlobalVar.shouweiBoss = 0;");

    // getCanattanimal adds the monsters around a cell to a list.
    Cell cell = monster.cell();
    Script::execute("var hit = [7]; FightConfig.getCanattanimal({x: " + std::to_string(cell.x) +
                    ", y: " + std::to_string(cell.y) + "}, FightControl.currSkill, hit, 2);");
    EXPECT_EQ(Script::eval("hit").text(), "7," + std::to_string(monster.id));

    // pointSkillid is the skill that the next tap on the ground uses.
    Script::execute("FightControl.pointSkillid = SkillConst.HUOQIANG;");
    EXPECT_EQ(Script::eval("FightControl.pointSkillid").whole(), SkillConst::HUOQIANG);
    Script::execute("FightControl.pointSkillid = 0;");
    EXPECT_FALSE(session<FightControl>().pointSkillid());

    // Scripts put skills and items on the bar.
    EXPECT_TRUE(isShown(freeSkillSlot));
    Script::execute("for (var place = 1; place <= 4; place++) SendEvent('add_hotkey', place, SkillConst.LEIDIAN);");
    EXPECT_FALSE(isShown(freeSkillSlot));
    constexpr int32_t scroll = 210200010;
    int64_t scrolls = heldOf(scroll);
    Script::execute("SendEvent('add_hotkey', 4, " + std::to_string(scroll) + ");");
    tap(freeSkillSlot);  // the scroll is in this slot, but has no icon
    until("the scroll is read", [&] { return heldOf(scroll) == scrolls - 1; });
}

// A package can have its own skills. Its script tells the server whom the skill hits.
TEST_F(Fights, AScriptCanMakeItsOwnAttacks) {
    enterAs(warrior, 40);
    role().get<demo::Skills>().learnByLevel();
    goTo(MAP_WOOD, inWood);
    demo::Monster& monster = meet(goblin, {1, 0});
    constexpr int64_t life = 100000;
    monster.hp = life;
    Script::execute("GlobalVar.player.userBuffSkill(SkillConst.LIEHUO);");
    until(
        "the player's blade burns", [] { return session<FightControl>().stateId == SkillConst::OfLIEHUO; }, 2);
    Script::execute(R"(
        var own = GlobalVar.player; var foe = ThingUtil.getMonster("all"); var blow = new ThingAttackVO();
        blow.skillId = SkillConst.BASIC_SKILL; blow.attackId = own.otherId; blow.dir = own.Dir;
        blow.selfPostion = own.CurrPoint; blow.targetPoint = foe.CurrPoint; blow.targets = [foe.otherId];
        own.startAttack(blow); FightPlay.playAttack(blow);)");
    until(
        "the monster is hurt", [&] { return monster.hp < life; }, 2);
}

// The skill makes the next attack stronger. The player hasn't selected a monster, so he stays where he is.
TEST_F(Fights, MakingTheBladeBurnDoesntStartAFight) {
    enterAs(warrior, 5);
    role().get<demo::Skills>().learnByLevel();
    goTo(MAP_WOOD, inWood);
    meet();
    FuzhuDatacontrol::arr.resize(FuzhuDatacontrol::firstSkill);  // the client doesn't use skills automatically
    auto& fight = session<FightControl>();
    constexpr int32_t skill = SkillConst::LIEHUO;
    until(
        "the skill can be used", [&] { return fight.canuseSkill(skill) == 1 && !fight.stateId; }, 20);
    Cell before = avatar().pathPosition;
    fight.setAttackSkill(*session<SkillStore>().getSkillvo(skill));
    until(
        "the player's blade burns", [&] { return fight.stateId == SkillConst::OfLIEHUO; }, 2);
    EXPECT_EQ(avatar().pathPosition, before);
}

TEST_F(Fights, ADeadPlayerIsRevivedInTheVillage) {
    enterAs(mage);
    goTo(MAP_WOOD, inWood);
    demo::Monster& monster = meet(minotaur);
    tapMap(ThingUtil::getAnimalById(monster.id)->pathPosition);
    seconds(.3);
    tapMap(ThingUtil::getAnimalById(monster.id)->pathPosition, 8);
    EXPECT_TRUE(isAutoFighting()) << "many taps start automatic fighting";
    until("the monster fights the player", [&] { return monster.foe; });
    demo::hurt(figure(), role().record.maxhp * 100, demo::Hurt::Plain, monster);
    waitFor(reviveWindow);
    seconds(1);
    picture("died");
    press(Key::Escape);
    seconds(.5);
    EXPECT_TRUE(isShown(reviveWindow)) << "the window can't be closed";

    // The player is still dead after a new login.
    enterGame();
    waitFor(reviveWindow);
    tap(reviveButton);
    waitForScene(MAP_VILLAGE);
    waitForEnd(reviveWindow);
    EXPECT_GT(myself().hp, 1);
    seconds(1);
    picture("revived");
    EXPECT_TRUE(isShown(strongerWindow)) << "a window shows how the player becomes stronger";
    tap(closeStrongerButton);
    seconds(.5);
    avatar().moveTo({avatar().pathPosition.x + 3, avatar().pathPosition.y});
    seconds(2);
    EXPECT_EQ(figure().cell(), avatar().pathPosition);
}

TEST_F(Fights, InABattleTheRevivalIsFreeAndTheFightGoesOn) {
    enterAs(mage, 60);
    goTo(MAP_SHALU_MIN, {20, 20});
    // The player has paid for 1000 revivals today. Each revival outside of battles costs more than the last one, so he
    // couldn't pay for the next one.
    constexpr int32_t revivals = -1000;
    role().record.resvenum = revivals;
    demo::Monster& monster = meet();
    seconds(11);  // until the battle begins
    startAutoFight();
    demo::hurt(figure(), role().record.maxhp * 100, demo::Hurt::Plain, monster);
    waitFor(reviveWindow);
    until(
        "the player lives again", [] { return myself().hp > 1; }, 8);
    EXPECT_EQ(MapUtil::here(), MAP_SHALU_MIN);
    seconds(.5);
    EXPECT_EQ(myself().resvenum, revivals);
    EXPECT_TRUE(isAutoFighting()) << "automatic fighting goes on";
}

// The player hunts mages. The loot that he picks up on the way lies among archers, whom he must not attack.
TEST_F(Fights, HuntingAKindOfMonsterGoesOnAfterPickingUpLoot) {
    constexpr int32_t archer = 500910031, mage = 500910032, wastes = 10130;
    enterAs(warrior, 40);
    const Value& homes = table("scene")[wastes]["monster"];
    goTo(wastes, {homes[archer].i("posX"), homes[archer].i("posY")});
    demo::dropItems(*figure().scene, figure().cell(), {demo::dropped(potion)}, role().record.id);
    until("the client sees the loot", [] { return session<HookDataControl>().nextDrop(); });
    fight().hunt(mage);
    startAutoFight();
    seconds(1);
    demo::dropItems(*figure().scene, figure().cell(), {demo::dropped(potion)}, role().record.id);
    until(
        "the player attacks a mage",
        [] {
            const Thing* foe = session<FightConfig>().selected();
            EXPECT_TRUE(!foe || foe->data().cid != archer);
            return foe && foe->data().cid == mage && fight().isFighting();
        },
        30);
}

TEST_F(Fights, AChargePushesTheMonsterAway) {
    enterAs(warrior, 16);
    goTo(MAP_WOOD, inWood);
    demo::Monster& monster = meet(minotaur);
    until("the player has the skill", [] { return session<SkillStore>().isLearned(charge); });
    Cell playerBefore = avatar().pathPosition, monsterBefore = monster.cell();
    session<FightControl>().aimedDir = AnConst::RIGHT;
    session<FightControl>().setAttackSkill(*session<SkillStore>().getSkillvo(charge));
    for (int i = 0; i < 8; ++i) {
        seconds(.1);
        picture("charge_" + std::to_string(i));
    }
    seconds(1);
    EXPECT_GT(monster.px, monsterBefore.x);
    EXPECT_GT(avatar().pathPosition.x, playerBefore.x);
    EXPECT_EQ(avatar().pathPosition, figure().cell());
}

TEST_F(Fights, AChargeGoesInTheDirectionInWhichItsButtonIsDragged) {
    enterAs(warrior, 16);
    goTo(MAP_WOOD, inWood);
    meet(goblin, {7, 0});  // the player must not walk to the monster before the charge
    until("the player has the skill", [] { return session<SkillStore>().isLearned(charge); });
    session<SkillStore>().setCurrFunHotKey(1, charge);
    seconds(1);
    Cell before = avatar().pathPosition;
    // Moves the finger on the button of the skill, to this distance left of its middle.
    auto touchSkill = [this](Input::Kind kind, double left) {
        constexpr double middle = 40;
        UIPoint place = getBtnPoint(0);
        touch(kind, {(place.x + middle - left) * StageObj::scaleX, (place.y + middle) * StageObj::scaleY});
    };
    touchSkill(Input::Press, 0);
    touchSkill(Input::Move, 30);
    seconds(.3);
    picture("charge_aimed");
    touchSkill(Input::Release, 30);
    seconds(1.5);
    EXPECT_EQ(avatar().pathPosition, (Cell{before.x - 4, before.y}));

    // A finger presses the attack button, moves to the button of the charge and leaves the screen there. This doesn't
    // start the charge.
    seconds(6);  // the skill cools down
    before = avatar().pathPosition;
    UIBase3D& button = the(attackButton);
    touch(Input::Press, button.devicePlace(button.width() / 2, button.height() / 2));
    touchSkill(Input::Move, 0);
    touchSkill(Input::Release, 0);
    seconds(1.5);
    EXPECT_EQ(avatar().pathPosition, before);
}

TEST_F(Fights, AutomaticFightingGoesFromOneMonsterToTheNext) {
    enterAs(mage, 12);
    goTo(MAP_WOOD, inWood);
    startAutoFight();
    until(
        "the player has killed several goblins", [&] { return role().record.exp > 60; }, 60);
    picture("auto_battle");
    stopAutoFight();
    seconds(2);
    EXPECT_FALSE(avatar().isMoving());
}

// This test also makes the pictures for the README. They show the player's windows, and the fight with other players
// beside the dragon.
TEST_F(Fights, AStrongPlayerKillsADragonWithHisHeroes) {
    constexpr int32_t ridge = 10150, ancient = 500960084;
    auto& accounts = server->accounts;
    accounts.createRole(accounts["test1"], {"云中剑", 1, warrior});
    auto& record = enterGrown(52).record;
    record.vip = 5;
    record.exp = 170000;
    enterGame("test1", Value::object({{"phone", 1}}));
    makeGuild(role());

    // The player has wings, all skills on his bar, and his heroes with him.
    constexpr int32_t firstTask = 100000001, laterTask = 100000044;
    auto& tasks = role().get<demo::Tasks>();
    tasks.giveUp(firstTask);  // the guide of the first task would hide the fight
    tasks.take(laterTask);
    open(wingsWindow);
    tap(getWingsButton);
    seconds(1);
    UIopenManager::closeDialog(wingsWindow);
    auto& skills = session<SkillStore>();
    for (const auto& skill : role().get<demo::Skills>().list())
        if (int32_t place = skills.AddSkillHotkey(skill.id); place >= 0) skills.setCurrFunHotKey(place + 1, skill.id);
    auto& heroes = role().get<demo::Heroes>();
    heroes.joined = true;
    heroes.call();
    SendEvent(Events::HERO_INFO);

    Engine3D::isSoftware = false;  // draws all effects and shadows
    for (const char* window : {wingsWindow, "worldmap", characterWindow}) {
        open(window);
        seconds(2);
        hideHints();
        picture(std::string("readme_") + window);
        UIopenManager::closeDialog(window);
    }
    goTo(ridge, {30, 28});
    seconds(3);  // until the messages about the new strength are gone
    tap(foldTasksButton);
    demo::Monster& dragon = meet(ancient, {-3, 2});
    dragon.busyUntil = server->now() + 4000;  // it stays where it hides no player
    const UserEnters sorceress{.id = 701,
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
    showFriends({{sorceress, {4, 1}, SkillConst::LEIDIAN}, {rider, {6, -1}}, {swordsman, {-2, 0}, SkillConst::BANYUE}},
                dragon);
    says(rider, "霜龙岭的龙王出来了，快来！");
    says(sorceress, "云中剑，撑住！我们青云阁马上就到/05");

    // The picture shows how the player and the others attack the dragon at the same moment. The heroes are hidden in
    // it.
    FuzhuDatacontrol::show(FuzhuDatacontrol::companions, false);
    FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZhenBaoSkill] = 1;
    startAutoFight();
    seconds(1.3);
    strikeTogether(dragon);
    seconds(.52);
    hideHints();
    picture("dragon_fight");
    FuzhuDatacontrol::show(FuzhuDatacontrol::companions, true);
    until(
        "the dragon has fallen", [&] { return dragon.hp == 0; }, 120);
    EXPECT_GT(figure().hp, 0);
}

TEST_F(Fights, LootIsPickedUpBeforeThePlayerWalksAway) {
    enterAs(warrior, 10);
    goTo(MAP_WOOD, inWood);
    figure().scene->leave(meet());

    int64_t before = count(potion);
    demo::dropItems(*figure().scene, {14, 17}, {demo::dropped(potion)}, role().record.id);
    until("the client sees the potion", [] { return session<ThingPickControl>().getPickdata(); });
    Cell goal{6, 20};
    walkTo(MAP_WOOD, goal);
    until(
        "the player has arrived", [&] { return avatar().pathPosition == goal; }, 15);
    EXPECT_EQ(count(potion), before + 1);
}

TEST_F(Fights, AFullBagStillTakesAnItemThatItAlreadyContains) {
    constexpr int32_t ore = 210200130, ring = 104000003;
    enterAs(warrior, 10);
    goTo(MAP_WOOD, inWood);
    figure().scene->leave(meet());
    auto& bag = role().get<demo::Bag>();
    bag.give(potion, 1);
    while (bag.hasRoom()) bag.give(ring, 1);
    until("the client knows that the bag is full", [] { return session<ItemDataManager>().IsBagfall(); });
    int64_t before = count(potion);
    demo::dropItems(*figure().scene, {14, 17}, {demo::dropped(ore), demo::dropped(potion)}, role().record.id);
    until("the client sees the items", [] { return session<ThingPickControl>().getPickdata(); });
    session<HookDataControl>().startPick();
    until(
        "the player has the potion", [&] { return count(potion) == before + 1; }, 10);
    EXPECT_FALSE(session<ThingPickControl>().getPickdata()) << "there is no room for the ore";
    bag.spend(ring, 1);
    until(
        "the ore can be picked up", [] { return session<ThingPickControl>().getPickdata(); }, 3);
}

TEST_F(Fights, ThePlayerWaitsWhileOthersGatherAllHerbs) {
    enterAs(warrior, 20);
    enterAmongHerbs();
    // Marks all herbs as being gathered by somebody with this id. 0 means that nobody gathers them.
    auto setGatherer = [&](int64_t gatherer) {
        for (const auto& thing : figure().scene->things)
            if (auto* plant = thing->as<demo::Plant>()) {
                plant->gatherer = gatherer;
                plant->held = server->now() + 60'000;
            }
    };

    // Others gather all herbs. The client tries each herb, and then waits in the mode of automatic fighting.
    setGatherer(1);
    int64_t before = gatheredHerbs();
    walkToHerb();
    until(
        "the player has tried all herbs", [] { return isAutoFighting(); }, 20);
    setGatherer(0);
    until(
        "the player has a herb", [&] { return gatheredHerbs() > before; }, 30);
}

TEST_F(Fights, GatheringAHerbEndsWhenThePlayerHasItOrWalksAway) {
    constexpr int32_t placeChanged = 3;
    enterAs(warrior, 20);
    enterAmongHerbs();
    int64_t before = gatheredHerbs();
    auto isGathering = [] { return fight().gathers() != 0; };

    // The player stops, or walks to another cell, while he gathers.
    auto stand = [] { avatar().halt(); };
    auto walkAway = [] { avatar().playerGo(MapUtil::getRealPosition(amongHerbs), true); };
    for (void (*interrupt)() : {+stand, +walkAway}) {
        walkToHerb();
        until("the player gathers", isGathering, 20);
        interrupt();
        seconds(5);
        EXPECT_FALSE(isGathering() || isAutoFighting());
        EXPECT_EQ(gatheredHerbs(), before);
    }

    // The server moves the player back while he walks to the herb, and he puts the phone away for a moment. He still
    // gets the herb.
    Cell away{24, 26};
    goTo(MAP_VILLAGE, away);
    walkToHerb();
    until("the player walks to a herb", [] { return avatar().wish().second == Player::ACTION_PRODUCE; });
    figure().px = away.x;
    figure().py = away.y;
    role().send(valuesChanged, figure().id, placeChanged, 0, 0, 1, away.x, away.y, 1, 0);
    until("the player gathers", isGathering, 20);
    for (auto kind : {Input::Background, Input::Foreground}) {
        game->window.happen({kind});
        seconds(.5);
    }
    until(
        "the player has the herb", [&] { return gatheredHerbs() > before; }, 20);
    seconds(3);
    EXPECT_FALSE(isGathering() || isAutoFighting()) << "the player doesn't go on to the next herb";
}

TEST_F(Fights, InTheMineThePlayerGoesAutomaticallyFromOreToOre) {
    enterAs(taoist, 20);  // a Taoist casts spells on himself on the way
    figure().travel(MAP_WAKUANG, {24, 22});
    waitForScene(MAP_WAKUANG);
    until("the client sees ore", [] { return ThingUtil::getProBase(); });

    // Another player mines the nearest ore all the time.
    int64_t nearest = ThingUtil::getProBase()->key.id;
    auto& plant = *figure().scene->find(nearest)->as<demo::Plant>();
    plant.gatherer = nearest;  // any id that isn't the player's
    plant.held = server->now() + 60'000;
    constexpr int32_t ironOre = 210200130, goldOre = 210200131;
    auto ores = [] { return count(ironOre) + count(goldOre); };
    int64_t before = ores();
    startAutoFight();
    until(
        "the player has two pieces of ore", [&] { return ores() >= before + 2; }, 60);
    picture("mine");
    EXPECT_TRUE(plant.scene) << "the ore of the other player is still there";
}

// While a player gathers a herb, the herb has his name, which all players see. When a fight begins, it has its own name
// again.
TEST_F(Fights, AFightInterruptsGathering) {
    enterAs(warrior);
    figure().travel(MAP_WOOD, {25, 28});
    waitForScene(MAP_WOOD);
    demo::Monster& foe = meet();
    until("the client sees a herb", [] { return ThingUtil::getProBase(); });
    Thing& herb = *ThingUtil::getProBase();
    std::string name = herb.data().nickname;
    avatar().moveToObject(herb.key, Player::ACTION_PRODUCE);
    until("the herb shows the player's name", [&] { return herb.data().nickname == myself().nickname; });
    EXPECT_FALSE(myself().fighting);
    avatar().moveToObject(ThingKey{AnKind::T_THING, foe.id}, Player::ACTION_KILL);
    until("the player fights", [] { return myself().fighting; });
    EXPECT_EQ(herb.data().nickname, name);
    foe.scene->leave(foe);
    until("the fight is over", [] { return !myself().fighting; });
}

TEST_F(Fights, AHerbThatHasGrownAgainCanBeGathered) {
    enterAs(warrior);
    enterAmongHerbs();
    ThingKey herb = ThingUtil::getProBase(lingzhi)->key;
    avatar().moveToObject(herb, Player::ACTION_PRODUCE);
    until(
        "the player has gathered the herb", [&] { return !ThingUtil::getThingById(herb.id); }, 20);
    figure().scene->add<demo::Plant>(herb.id, lingzhi, figure().cell());
    until(
        "the new herb can be gathered", [&] { return ThingUtil::getThingById(herb.id) && ThingUtil::canPro(herb.id); },
        10);
}

TEST_F(Fights, ASecretBookReplacesItsSkill) {
    constexpr int32_t sweepNotes = 210202001, betterSweep = 411000103;
    enterAs(warrior, 12);
    demo::did(role(), demo::Deed::Killed, skeleton, 10);
    demo::did(role(), demo::Deed::Killed, minotaur);
    auto& store = session<SkillStore>();
    until("the player has the skill", [&] { return store.isLearned(sweep); });
    store.setCurrFunHotKey(2, sweep);
    role().get<demo::Bag>().give(sweepNotes, 1);
    open(skillsWindow);
    tap(readBookButton);
    until(
        "reading the notes has trained the skill", [&] { return store.getSkillvo(sweep)->exp == 100; }, 3);
    EXPECT_FALSE(isShown(readBookButton)) << "the player has no more notes";

    // The secret book teaches a better skill, which takes the old one's place on the bar.
    role().get<demo::Bag>().give(coin, 500);
    FuzhuDatacontrol::addAutoSkill(sweep, false);
    tap(booksTab);
    picture("skill_books");
    SendEvent(Events::send_jinengtupo, sweep);
    until(
        "the player has the better skill", [&] { return store.isLearned(betterSweep); }, 3);
    EXPECT_FALSE(store.getSkillvo(sweep));
    EXPECT_EQ(store.getHotKey()[1], betterSweep);
    EXPECT_LT(FuzhuDatacontrol::autoSkillIndex(betterSweep), 0)
        << "the client didn't use the old skill automatically, so it doesn't use the new one either";
}

TEST_F(Fights, PuttingASkillOnTheBarNeedsNoAnswerOfTheServer) {
    enterAs(warrior, 12);
    until("the player has the skill", [] { return session<SkillStore>().isLearned(sweep); });
    open(skillsWindow);
    tap(arrangeTab);
    seconds(1);
    int parts = the(skillsWindow).numChildren();
    server->line.delay = 2000;
    tap(chooseThirdSkillButton);
    seconds(1);
    EXPECT_EQ(session<SkillStore>().getHotKey()[2], sweep);
    EXPECT_EQ(the(skillsWindow).numChildren(), parts) << "the window shows no animation for waiting";
}

TEST_F(Fights, AMageUsesAFireWallAndTeleportsHimself) {
    enterAs(mage, 30);
    goTo(MAP_WOOD, inWood);
    demo::Monster& monster = meet(minotaur);
    monster.hp = monster.maxhp = 100000;
    monster.busyUntil = server->now() + 20000;  // it stays in the fire
    auto& store = session<SkillStore>();
    until("the player has the skills", [&] { return store.isLearned(SkillConst::SHUNYI); });

    // The fire wall needs a tap on the ground. The order is cancelled when the skill's button gets another skill.
    seconds(1);
    store.setCurrFunHotKey(4, SkillConst::HUOQIANG);
    seconds(.5);
    session<FightControl>().setAttackSkill(*store.getSkillvo(SkillConst::HUOQIANG));
    store.setCurrFunHotKey(4, SkillConst::SHUNYI);
    seconds(.5);
    EXPECT_FALSE(session<FightControl>().pointSkillid());

    // A script uses the fire wall again. A tap on the monster sets the ground there on fire.
    Script::execute("ItemDataManager.userItem(ItemDataManager.getSkillvo(" + std::to_string(SkillConst::HUOQIANG) +
                    "));");
    DialogManager::current().closeAll();  // closes notices about the new level
    seconds(.5);
    tapMap(ThingUtil::getAnimalById(monster.id)->pathPosition);
    auto burns = [] { return !ThingUtil::getThingsByKind(AnKind::HUOQIANG).empty(); };
    until("the ground burns", burns, 5);
    seconds(1);
    picture("fire_wall");
    int64_t before = monster.hp;
    until(
        "the fire has hurt the monster", [&] { return monster.hp < before; }, 3);
    until("the fire is out", [&] { return !burns(); });

    // The player teleports himself to the cell under the pointer.
    Cell goal = figure().scene->openNear({figure().px - 5, figure().py});
    session<MapSprite>().mousePoint = goal;
    session<FightControl>().restState();
    session<FightControl>().setAttackSkill(*store.getSkillvo(SkillConst::SHUNYI));
    until(
        "the player is there", [&] { return figure().cell() == goal && avatar().pathPosition == goal; }, 3);

    // While the player walks with the joystick, the skill takes him in the direction of his walk.
    server->advance(12000);
    session<CoolManager>().clearCool(SkillConst::SHUNYI);
    avatar().moveBydir(AnConst::RIGHT);
    seconds(1);
    Cell from = avatar().pathPosition;
    session<FightControl>().setAttackSkill(*store.getSkillvo(SkillConst::SHUNYI));
    until(
        "the player has moved by more than a step", [&] { return !MapUtil::canReach(from, figure().cell(), 1); }, 3);
}

TEST_F(Fights, TheJoystickAndTheSkillsCanBeUsedAtTheSameTime) {
    enterAs(mage, 30, Value::object({{"phone", 1}}));
    goTo(MAP_WOOD, inWood);
    demo::Monster& monster = meet(goblin, {3, -2});
    monster.hp = monster.maxhp = 100000;
    monster.busyUntil = server->now() + 60000;
    auto& store = session<SkillStore>();
    until("the player has the skill", [&] { return store.isLearned(SkillConst::HUOQIANG); });
    seconds(1);
    DialogManager::current().closeAll();  // closes notices about the new level
    auto touchWith = [&](int finger, Input::Kind kind, DevicePoint place) {
        game->window.happen({kind, finger, static_cast<float>(place.x), static_cast<float>(place.y)});
        frames();
    };
    constexpr int leftThumb = 2, rightThumb = 3;
    const DevicePoint joystick{200, 600};

    // The left thumb holds the joystick while another finger uses a skill on the ground.
    touchWith(leftThumb, Input::Press, joystick);
    session<FightControl>().setAttackSkill(*store.getSkillvo(SkillConst::HUOQIANG));
    tapMap(ThingUtil::getAnimalById(monster.id)->pathPosition);
    until(
        "the ground burns", [] { return !ThingUtil::getThingsByKind(AnKind::HUOQIANG).empty(); }, 3);
    until("the player can attack again", [] { return !fight().isFighting() && session<FightControl>().canAttTime(); });

    // The left thumb leaves the joystick while the right one is on the attack button.
    session<FightConfig>().selectID(monster.id);
    UIBase3D& button = the(attackButton);
    DevicePoint middle = button.devicePlace(button.width() / 2, button.height() / 2);
    touchWith(rightThumb, Input::Press, middle);
    touchWith(leftThumb, Input::Release, joystick);
    touchWith(rightThumb, Input::Release, middle);
    until(
        "the player attacks", [] { return fight().isFighting(); }, 2);
}

// A fireball that flies far is still in the air when the player can attack again. It must hit the monster all the same.
TEST_F(Fights, FireballsHitFromTheirGreatestDistance) {
    enterAs(mage, 30);
    goTo(MAP_WOOD, inWood);
    auto& skills = role().get<demo::Skills>();
    for (int32_t skill : {SkillConst::HUOQIU, SkillConst::BINGPAOXIAO}) {
        demo::Monster& monster = meet(minotaur, {7, 7});
        monster.hp = monster.maxhp = 1000000;
        monster.busyUntil = server->now() + 60000;
        until("the player has the skill", [&] { return session<SkillStore>().isLearned(skill); });
        // lacks() returns how much practice the skill needs for its next level. Each hit brings some practice.
        int32_t lackedBefore = skills.lacks(skill);
        session<FightConfig>().selectID(monster.id);
        session<FightControl>().useSkill(skill);
        until("the player uses the skill", [] { return avatar().attack.isAttack(); });
        seconds(3);
        EXPECT_LT(skills.lacks(skill), lackedBefore) << skill << " hasn't hit";
        session<FightControl>().stophook();
        seconds(2);
    }
}

TEST_F(Fights, ATaoistCallsACreatureThatFightsForHim) {
    enterAs(taoist, 16);
    goTo(MAP_WOOD, inWood);
    auto creature = [] {
        for (Thing* pet : ThingUtil::getThingsByKind(AnKind::PET))
            if (static_cast<Pet*>(pet)->isOwn()) return static_cast<Pet*>(pet);
        return static_cast<Pet*>(nullptr);
    };
    until("the client has called the creature", [&] { return creature(); });
    demo::Monster& monster = meet();
    monster.foe = role().record.id;
    until("the creature has killed the monster", [&] { return monster.hp <= 0; });
    picture("creature");
}

// The client calls a new creature for the Taoist whenever the last one is gone. Afterwards the Taoist walks on.
TEST_F(Fights, AnAutomaticSpellDoesntEndTheWalk) {
    enterAs(taoist, 16);
    goTo(MAP_WOOD, inWood);
    auto creatures = [] { return ThingUtil::getThingsByKind(AnKind::PET); };
    until("the client has called a creature", [&] { return !creatures().empty(); });
    seconds(20);  // the spell cools down
    const Cell goal{24, 18};
    avatar().playerGo(MapUtil::getRealPosition(goal), true);
    seconds(.3);
    figure().scene->leave(*figure().scene->find(creatures()[0]->key.id));
    until(
        "the client calls another creature", [] { return fight().isFighting(); }, 3);
    EXPECT_NE(avatar().pathPosition, goal);
    until(
        "the player has arrived", [&] { return avatar().pathPosition == goal; }, 8);

    // The client also calls another creature while the player walks to a monster to poison it. He poisons it
    // afterwards.
    seconds(20);
    demo::Monster& monster = meet(goblin, {-12, -3});
    monster.hp = monster.maxhp = 100000;
    seconds(.5);
    session<FightConfig>().selectID(monster.id);
    session<FightControl>().useSkill(session<SkillStore>().haveSkillMax(SkillConst::SHIDU));
    seconds(.3);
    figure().scene->leave(*figure().scene->find(creatures()[0]->key.id));
    until(
        "the client calls another creature", [] { return fight().isFighting(); }, 3);
    until(
        "the player has poisoned the monster", [&] { return session<StateMap>().hasState(monster.id, poisoned); }, 8);
}

TEST_F(Fights, AHiddenPlayerStaysTransparentWhenHeMoves) {
    enterAs(warrior, 30);
    auto opacity = [] { return avatar().body->getPart(MulitBody::BODY)->a(); };
    expectLog("icon/state");  // the demo world has no icon for this state
    demo::affect(figure(), stealth, 0, 5, figure());
    role().send(heroPauseChanged, 1);
    role().send(heroPauseChanged, 0);  // news of a hero must not change the look of the player
    const Cell goal{22, 21};
    avatar().moveTo(goal);
    seconds(2);
    EXPECT_EQ(avatar().pathPosition, goal);
    EXPECT_DOUBLE_EQ(opacity(), .5);
    until(
        "the player is fully visible again", [&] { return opacity() == 1; }, 12);
}

// Some attacks of bosses weaken the player or change his look for a while. Icons over his head show these states.
TEST_F(Fights, StatesAreShownOverTheHead) {
    enterAs(warrior, 30);
    for (int32_t state : {changed, weak}) demo::affect(figure(), state, 20, 8, figure());
    seconds(1);
    picture("states_over_head");
    until(
        "the states are over", [] { return session<StateMap>().getStates(avatar().key.id).empty(); }, 12);
}

TEST_F(Fights, AChangedLookStaysUntilTheLastStateOfItsKindHasEnded) {
    enterAs(warrior, 30);
    auto look = [] { return avatar().body->getPart(MulitBody::BODY)->cid(); };
    std::string usualLook = look();
    role().send(itemStatesChanged, StatesOf{figure().id, {{changed, 1, 0, 0, 14}}});
    demo::affect(figure(), changed, 20, 3, figure());
    auto states = [] { return session<StateMap>().getStates(avatar().key.id).size(); };
    until(
        "both states have begun", [&] { return states() == 2; }, 2);
    until(
        "one state has ended", [&] { return states() == 1; }, 9);
    EXPECT_NE(look(), usualLook);
    EXPECT_GT(session<StateMap>().own().at(changed).left(), 2)
        << "the list of states shows the time of the longer state";
    until(
        "the player has his usual look again", [&] { return look() == usualLook; }, 20);
}

// Whether the component or one of its children is the sign for weakness.
static bool holdsSign(const Node3D& node) {
    return dynamic_cast<const xuruoUI*>(&node) || any(node.children(), [](auto& child) { return holdsSign(*child); });
}

TEST_F(Fights, AMonsterThatComesBackIntoViewStillShowsItsStates) {
    enterAs(warrior, 30);
    goTo(MAP_WOOD, inWood);
    demo::Monster& monster = meet();
    monster.busyUntil = server->now() + 60000;
    demo::affect(monster, weak, 20, 60, figure());
    auto isShownWeak = [&] {
        Animal* animal = ThingUtil::getAnimalById(monster.id);
        return animal && holdsSign(*animal->body);
    };
    until("the monster shows the sign for weakness", isShownWeak, 2);
    Cell here = figure().cell();
    figure().scene->place(figure(), figure().scene->openNear({here.x + 25, here.y + 14}));
    until(
        "the monster is out of sight", [&] { return !ThingUtil::getAnimalById(monster.id); }, 2);
    figure().scene->place(figure(), here);
    until("the monster shows the sign again", isShownWeak, 2);
}

TEST_F(Fights, AnExplosionOnTheGroundIsDrawnBehindAPlayerInFrontOfIt) {
    enterAs(mage);
    // Shows an explosion at this distance below the player on the screen, and returns whether the player covers it.
    auto isCovered = [&](double below) {
        Layer& things = BasicEngine3D::current->root3d;
        session<FightPlay>().PlayEffect(avatar(), {}, SkillConst::BINGPAOXIAO,
                                        MapPoint{avatar().x(), avatar().y() + below});
        const Node3D *explosion = things.objs().back(), *player = avatar().body.get();
        EXPECT_NE(explosion, player);
        frames();
        auto drawnFirst = std::ranges::find_if(
            things.node->children(), [&](const auto& node) { return node.get() == explosion || node.get() == player; });
        return drawnFirst->get() == explosion;
    };
    EXPECT_TRUE(isCovered(-30));
    EXPECT_FALSE(isCovered(30));
}

TEST_F(Fights, WindowsShowHowSkillsLook) {
    enterAs(warrior, 60);
    seconds(1);
    open(skillsWindow, 1);
    seconds(2);
    picture("stage_book");
    tap(comboTab);
    for (int shot = 0; shot < 3; ++shot) {
        seconds(.4);
        picture("stage_combo" + std::to_string(shot));
    }
    EXPECT_EQ(text(comboNameLabel), "龙虎合击");

    // The shop for combined skills shows the selected skill as well.
    role().get<demo::Bag>().give(ingot, 500);
    tap(firstCombo);
    waitFor(comboShop);
    seconds(1);
    picture("stage_shop");
    tap(secondComboButton);
    seconds(1);
    picture("stage_shop2");
    tap(buyComboButton);
    confirm();
    waitFor(comboBoughtImage);
    open(wardrobeWindow, 2);
    seconds(1);
    picture("stage_wardrobe");
}

}  // namespace
