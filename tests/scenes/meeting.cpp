#include "Meeting.h"
#include "animations/AnConst.h"
#include "Bag.h"
#include "base/lists.h"
#include "combat/events.h"
#include "combat/messages.h"
#include "combat/StateMap.h"
#include "Deeds.h"
#include "Drop.h"
#include "engine/core/Engine3D.h"
#include "features/dungeons/messages.h"
#include "features/goals/rank/events.h"
#include "features/guild/events.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "features/mall/trade/events.h"
#include "features/mall/trade/messages.h"
#include "features/social/friends/messages.h"
#include "features/social/team/events.h"
#include "features/social/team/messages.h"
#include "features/tasks/tracker/events.h"
#include "features/welfare/treasuremaps/CangbaotuControl.h"
#include "features/welfare/treasuremaps/events.h"
#include "Fighter.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "Guilds.h"
#include "log.h"
#include "Reincarnations.h"
#include "screens/messages.h"
#include "screens/widgets/events.h"
#include "velm/Image.h"
#include "velm/StageObj.h"
#include "velm/UIClipText.h"
#include "velm/UILabel.h"
#include "world/entities/SmallMaps.h"
#include "world/player/events.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/messages.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"

namespace {

int picturesOf(const Node3D& node, std::string_view skin) {
    auto* image = dynamic_cast<const Image*>(&node);
    int count = image && image->skin() == skin;
    for (const auto& child : node.children()) count += picturesOf(*child, skin);
    return count;
}

bool says(const Node3D& node, std::string_view text) {
    auto* label = dynamic_cast<const UILabel*>(&node);
    return (label && label->text() == text) || any(node.children(), [=](auto& child) { return says(*child, text); });
}

TEST_F(Meeting, TwoPlayersSeeEachOther) {
    meet();
    EXPECT_EQ(seen()->data().nickname, "云中鹤");
    EXPECT_TRUE(seen()->inView);
    auto first = second->read<UserEnters>(userCame);
    EXPECT_EQ(first.id, myself().id);
    seconds(1);
    picture("meeting");
    EXPECT_GT(seen()->sprite.getNameheight(), avatar().sprite.getNameheight()) << "they stand on one spot";
    expectLog("没有被处理");  // much that comes with a level
    second->gate->Send(orderAsTester, std::string("level 20"));
    until("his level is seen", [&] { return seen()->usData().lvl == 20; });
    seconds(.2);
    EXPECT_EQ(seen()->usData().maxhp, server->accounts.findRole(id)->record.maxhp);
    go(1, 0, 3);
    EXPECT_EQ(seen()->Dir(), AnConst::RIGHT);
    picture("meeting_walks");
    go(0, 1, 1);
    seconds(.5);
    EXPECT_EQ(seen()->pathPosition, at);
    EXPECT_EQ(seen()->Dir(), AnConst::DOWN);
    EXPECT_EQ(seen()->Action(), AnConst::STAND);

    auto& bag = server->accounts["second"].roles[0]->get<demo::Bag>();
    bag.change({.seq = SequenceUtil::hunshi + 11, .cid = 301000001});
    bag.change({.seq = SequenceUtil::sZhenbao + 1, .cid = 210204023, .exp_qiu = 10005});
    SendEvent(Events::s_lookother, id);
    waitFor("otherman_juese");
    seconds(1);
    picture("otherinfo");
    tap("otherman_juese/user_view/user_zb/1");
    waitFor("tips/tips_baoshi");
    picture("otherinfo_tip");
    EXPECT_EQ(picturesOf(the("tips"), "png.comp.baoshi_2"), 1)
        << "his weapon's place has a stone, that of the player none";
    EXPECT_TRUE(says(the("tips"), "注灵属性"));
    for (const char* window : {"tips", "otherman_juese"}) {  // each tap beside them closes one
        for (Input::Kind kind : {Input::Press, Input::Release}) touch(kind, DevicePoint{4, 4});
        waitForEnd(window);
    }

    Cell to{avatar().pathPosition.x - 1, avatar().pathPosition.y + 2};
    avatar().moveTo(to);
    until("the other one has seen him arrive", [&] {
        auto moves = second->take<ThingMoves>(thingMoved);
        return moves && moves->id == myself().id && Cell{moves->pathArr[0].x, moves->pathArr[0].y} == to;
    });

    second->gate->close();
    seconds(1);
    EXPECT_FALSE(seen());
}

TEST_F(Meeting, OthersNearbyCanBeChosenAndLockedTo) {
    meet();
    waitFor("mobileSkill/kxzfujinwanjia");
    tap("xiaoditu/but_dakai");
    tap("mobileSkill/btn_xun");
    seconds(.5);
    EXPECT_TRUE(isShown("xiaoditu/but_dakai")) << "there is no room for the activities, too";
    picture("nearby");
    session<CangbaotuControl>().pending.mapIndex = 1;
    SendEvent(Events::show_changbaopanel, true);
    EXPECT_FALSE(isShown("fujinwanjia_list")) << "a treasure's map takes the place";
    tap("mobileSkill/btn_xun");
    seconds(.5);
    EXPECT_FALSE(isShown("cangbaotu_zhinan")) << "and leaves it again";
    tap("fujinwanjia_list");
    tap("mobileSkill/btn_ht");
    waitFor("suoding");
    seconds(.5);
    picture("locked");
    tap("mobileSkill/btn_xun");
    tap("fujinwanjia_list");
    EXPECT_FALSE(isShown("fujinwanjia_list")) << "the same once more";
    avatar().clickThing(*seen());
    until(
        "he hears why he strikes nobody", [] { return isToldOf("不能攻击该目标"); }, 3);
}

TEST_F(Meeting, WhoGoesFarIsHiddenAndComesBack) {
    meet();
    go(0, 1, 8);
    seconds(1);
    EXPECT_FALSE(seen()->inView);
    go(0, 1, 5);
    EXPECT_FALSE(seen()) << "forgotten";
    FuzhuDatacontrol::show(FuzhuDatacontrol::others, false);
    myself().familyId = server->accounts.findRole(id)->record.familyId = 1;
    go(0, -1, 13);
    ASSERT_TRUE(seen());
    EXPECT_TRUE(seen()->inView);
    EXPECT_TRUE(seen()->isSeen()) << "who hides others still sees his guild";

    // Whatever was here before is not here twice.
    size_t people = ThingUtil::getThingsByKind(AnKind::NPC).size(),
           exits = ThingUtil::getThingsByKind(AnKind::EXIT).size();
    role().get<demo::Player>().travel(MAP_WOOD, {30, 20});
    waitForScene(MAP_WOOD);
    role().get<demo::Player>().travel(MAP_VILLAGE, {20, 20});
    waitForScene(MAP_VILLAGE);
    seconds(1);
    EXPECT_EQ(ThingUtil::getThingsByKind(AnKind::NPC).size(), people);
    EXPECT_EQ(ThingUtil::getThingsByKind(AnKind::EXIT).size(), exits);
    EXPECT_EQ(ThingUtil::getThingsByKind(AnKind::USER).size(), 1u);
}

// Looks at all who are in view, frame by frame.
struct Watcher {
    struct Seen {
        MapPoint place;
        int still = 0;  // frames without moving while it runs
    };
    std::map<int64_t, Seen> all;
    std::set<int64_t> moved;

    void look() {
        constexpr double longestStep = 8;  // pixels a frame
        constexpr int patience = 8;
        std::erase_if(all, [](const auto& one) {
            Thing* thing = ThingUtil::getThingById(one.first);
            return !thing || !thing->inView;
        });
        for (Thing* thing : session<ThingSprite>().thingList()) {
            auto* animal = dynamic_cast<Animal*>(thing);
            if (!animal) continue;
            MapPoint now{animal->x(), animal->y()};
            auto [known, isNew] = all.try_emplace(animal->key.id, Seen{now});
            Seen& before = known->second;
            double distance = std::hypot(now.x - before.place.x, now.y - before.place.y);
            const std::string& who = animal->data().nickname;
            EXPECT_LT(distance, longestStep) << who << " hops";
            if (distance > 0 && !isNew) {
                EXPECT_NE(animal->Action(), AnConst::STAND) << who << " slides";
                moved.insert(animal->key.id);
            }
            before.still = distance == 0 && animal->Action() == AnConst::RUN ? before.still + 1 : 0;
            EXPECT_LT(before.still, patience) << who << " runs on the spot";
            before.place = now;
        }
    }
};

TEST_F(Meeting, NobodyHopsSlidesOrFreezes) {
    meet();
    Watcher watcher;
    auto walks = [&](int dx, int dy, int cells) {
        for (; cells; --cells) {
            at = {at.x + dx, at.y + dy};
            second->gate->Send(goStep, PlayerGo{250, {{static_cast<int16_t>(at.x), static_cast<int16_t>(at.y)}}});
            for (int frame = 0; frame < 16 + cells % 3; ++frame) {
                frames();
                watcher.look();
            }
        }
    };
    Cell home = avatar().pathPosition;
    for (int round = 0; round < 8; ++round) {
        avatar().moveTo({home.x + (round % 2 ? 0 : 5), home.y + 2});
        walks(1, 0, 3);
        walks(1, 1, 1);
        walks(-1, 0, 4);
        walks(0, -1, 1);
    }
    EXPECT_TRUE(watcher.moved.contains(id) && watcher.moved.contains(myself().id));
    EXPECT_GT(*watcher.moved.rbegin(), int64_t{1} << 33) << "monsters wander";
}

TEST_F(Meeting, TheyTrade) {
    constexpr int32_t potion = 210200001;
    meet();
    second->hear({answerTrade, Events::s_jiaoyi, tradeAsked, tradeBegan, gotItems, lostItems, Events::tradingMsg,
                  tradeLocked, tradeCancelled, tradeCompleted});
    second->gate->Send(Events::s_jiaoyi, myself().id);
    waitFor("xinxitishi");
    tap("xinxitishi/guanbi");
    until("the other knows that he doesn't want to", [&] { return second->came.count(tradeAsked); });
    SendEvent(Events::s_jiaoyi, id);
    second->gate->Send(Events::s_jiaoyi, myself().id);
    waitFor("xinxitishi");
    second->gate->Send(answerTrade, int32_t{0});
    waitFor("jiaoyi");
    EXPECT_FALSE(isShown("xinxitishi")) << "both have asked, and one of them has said yes";
    auto& items = session<ItemDataManager>();
    int32_t slot = items.getVoByCid(potion)->id;
    SendEvent(Events::s_chaifen, SlotCount{OwnSlot(slot), 2});
    until("it lies beside the others", [&] { return items.getItemArrByItemCid(potion).size() == 2; });
    SendEvent(Events::addTradingItem, OwnSlot(slot), int32_t{5});
    seconds(.5);
    second->gate->Send(Events::tradingMsg);
    until("he is told to look first", [&] { return second->came.count(Events::tradingMsg); });
    EXPECT_NE(second->came[Events::tradingMsg].first.ErrorCode(), 0);
    seconds(1);
    picture("trade");
    passDays(1);
    seconds(1);
    EXPECT_TRUE(isShown("jiaoyi/list2/item0")) << "it lies there also on the next day";
    EXPECT_TRUE(items.greyed.contains(slot)) << "it can't be used meanwhile";
    EXPECT_NE(items.getVoByCid(potion)->id, slot) << "but what he has kept can";

    demo::Bag& bag = server->accounts.findRole(myself().id)->get<demo::Bag>();
    ItemRecord shown = bag.at(slot), other = shown;
    other.cid = 210200126;
    bag.change(other);
    second->gate->Send(Events::tradingMsg);
    tap("jiaoyi/but_jiaoyi");
    EXPECT_TRUE(isSaid(the("xinxitishi"), "没有放入物品，确定送出金创药x5吗")) << "he gets nothing for it";
    confirm();
    seconds(.5);
    EXPECT_TRUE(isShown("jiaoyi")) << "what lies in its place now isn't what the other was shown";
    bag.change(shown);
    auto& others = server->accounts["second"].roles[0]->get<demo::Bag>();
    while (others.hasRoom()) ASSERT_TRUE(others.add(105000004));
    tap("jiaoyi/but_jiaoyi");
    confirm();
    until("both know whose bag is full",
          [&] { return isToldOf(language(-2361)) && second->came[tradeLocked].first.ErrorCode(); });
    ASSERT_TRUE(others.remove(105000004, 1));
    tap("jiaoyi/but_jiaoyi");
    confirm();
    until("he has given them away", [&] { return count(potion) == 15; });
    EXPECT_FALSE(isShown("jiaoyi"));
    EXPECT_TRUE(items.greyed.empty());
    Owner hears;
    bool isToldOfHim = false;
    hears.addEvent(Events::S_DueCancel_Trading, [told = &isToldOfHim] { *told = true; });
    SendEvent(SmallMaps::minmapdelthing, SmallMaps::idOf({AnKind::T_THING, id}));
    EXPECT_FALSE(isToldOfHim) << "he may go: the trade is over";

    auto begin = [this] {
        second->gate->Send(Events::s_jiaoyi, myself().id);
        waitFor("xinxitishi");
        tap("xinxitishi/but_1");
        waitFor("jiaoyi");
    };
    begin();
    expectLog("连接错误");
    role().gate->drop();
    until("he learns that his own line has ended it", [] { return isToldOf("交易已中断"); });
    until("he is back", [&] { return seen(); });
    begin();
    second->gate->close();
    until("he learns that the other one is gone", [] { return isToldOf(language(10230)); });
    EXPECT_FALSE(isShown("jiaoyi"));
}

TEST_F(Meeting, FameAndCrimeAreTold) {
    constexpr int32_t crimeText = 215252;
    meet();
    demo::Role& other = *server->accounts["second"].roles[0];
    second->hear({Events::player_fuhuo, listBlocked, freeRevivalsChanged});
    other.record.faction = role().record.faction;
    for (int32_t power : {0, 1'000'000}) {
        other.record.zhandou = power;
        demo::did(role(), demo::Deed::Reached, role().record.lvl);  // with a level all are compared
    }
    until("he hears who has a statue now", [] { return isToldOf("成为了万人景仰的英雄"); });
    for (int murders = 0; murders < 2; ++murders) {
        EXPECT_FALSE(isToldOf(language(crimeText)));
        demo::hurt(other.get<demo::Player>(), 1'000'000, demo::Hurt::Plain, role().get<demo::Player>());
        seconds(1);
        ask(Events::player_fuhuo, 0);
    }
    until("he is warned", [] { return isToldOf(language(crimeText)); });
}

TEST_F(Meeting, WhoLosesHisWeaponIsSeenWithoutIt) {
    constexpr int32_t sword = 101100002;
    meet();
    second->hear({listBlocked, lostItems});
    demo::Role& other = *server->accounts["second"].roles[0];
    auto& bag = other.get<demo::Bag>();
    for (int32_t part = 1; part <= 11; ++part)
        if (const ItemRecord* worn = bag.worn(part)) bag.end(worn->seq);
    bag.wearNew(sword, SequenceUtil::sBody + 1);
    until("it is seen", [&] { return seen()->usData().equips[1] == sword; });
    demo::hurt(other.get<demo::Player>(), 1'000'000, demo::Hurt::Plain, role().get<demo::Player>());
    until("it lies on the ground", [&] { return !bag.worn(1); });
    until("his hand is empty", [&] { return !seen()->usData().equips[1]; });
}

// All numbers and words over heads.
void read(const Node3D& node, std::string& all) {
    if (!node.visible()) return;
    if (auto* number = dynamic_cast<const UIClipText*>(&node)) all += number->skin() + number->text() + "\n";
    for (const auto& child : node.children()) read(*child, all);
}

TEST_F(Meeting, WhatDecidesABlowIsReadOverHisHead) {
    constexpr int32_t prestige = 9;
    const char *pressed = "声望压制-", *weaker = "职业压制", *stronger = "职业抵抗", *killed = "zhanshashuzi";
    meet();
    second->hear({Events::Shengwang});
    demo::Role &own = role(), &other = *server->accounts.findRole(id);
    demo::Player &target = own.get<demo::Player>(), &attacker = other.get<demo::Player>();
    auto readNow = [&] {
        std::string all;
        for (int blow = 0; blow < 10; ++blow) {
            target.hp = target.maxhp;
            own.record.NeiGong = 0;
            demo::strike(attacker, target);
            seconds(.2);
            read(*BasicEngine3D::current->newui.node, all);
        }
        seconds(3);
        return all;
    };
    auto expect = [&](std::initializer_list<const char*> words) {
        std::string all = readNow();
        for (const char* word : {pressed, weaker, stronger, killed})
            EXPECT_EQ(all.find(word) != all.npos, has(words, word)) << word << " in " << all;
    };
    expect({});
    other.get<demo::Reincarnations>().now.classes[static_cast<size_t>(own.record.faction - 1)].strikes = 5;
    expect({weaker});
    own.get<demo::Reincarnations>().now.classes[static_cast<size_t>(other.record.faction - 1)].takes = 10;
    expect({stronger});
    other.get<demo::Bag>().give(prestige, 100);
    ask(Events::Shengwang);
    expect({stronger, pressed});
    target.hp = 1;
    demo::strike(attacker, target, 10);
    seconds(.2);
    std::string all;
    read(*BasicEngine3D::current->newui.node, all);
    EXPECT_NE(all.find(killed), all.npos) << all;
}

TEST_F(Meeting, WhatAGuildFightsItFightsTogether) {
    meet();
    second->hear({enterDungeon, Events::s_exitfamily});
    expectLog("没有被处理");  // much that a guild and its dungeons tell
    role().record.lvl = server->accounts.findRole(id)->record.lvl = 20;
    makeGuild(role());
    auto& guilds = server->get<demo::Guilds>();
    guilds.join(guilds.all.back(), *server->accounts.findRole(id), demo::Guild::Member);
    for (int32_t dungeon : {MAP_HANGHUIBOSS, MAP_SHOUWEI}) {
        ask(enterDungeon, dungeon);
        ask(beReady);
        SendEvent(Events::s_jinrufuben, dungeon);
        waitForScene(dungeon + 1);
        until("they meet there", [&] { return seen(); });
    }
    demo::Role& other = *server->accounts.findRole(id);
    killAll(other);
    until("the next wave comes", [&] { return text("renwuyindao_shouwei/lab_dq") == "第2/4波"; });
    auto isOut = [&] { return other.record.sceneId != MAP_SHOUWEI + 1; };
    SendEvent(Events::s_out_user, id);
    until("who is expelled is brought out", isOut);
    guilds.join(guilds.all.back(), other, demo::Guild::Member);
    ask(enterDungeon, MAP_SHOUWEI);
    ask(beReady);
    until("he is back", [&] { return !isOut(); });
    ask(Events::s_exitfamily);
    until("and so is who leaves it", isOut);
}

TEST_F(Meeting, OfTwoWhoReachForAThingOneHasItAndTheOtherSeesWhy) {
    constexpr int32_t outOfReach = -2313;
    meet();
    second->hear({pickUpItem});
    demo::Player& own = role().get<demo::Player>();
    own.scene->place(server->accounts.findRole(id)->get<demo::Player>(), own.cell());
    demo::dropItems(*own.scene, own.cell(), {demo::dropped(210200001)});
    int64_t thing = own.scene->near<demo::Drop>(own.cell(), 1).at(0)->id;
    until("it lies there", [&] { return ThingUtil::getThingById(thing); });
    server->line.delay = 300;
    second->gate->Send(pickUpItem, thing);
    frames(3);
    SendEvent(Events::s_pickthing, thing);
    until("the other one has it", [&] { return second->came.contains(pickUpItem) && !ThingUtil::getThingById(thing); });
    EXPECT_EQ(second->came[pickUpItem].first.ErrorCode(), 0);
    seconds(1);
    EXPECT_FALSE(isToldOf(language(outOfReach)));
}

TEST_F(Meeting, WhoHasRobbedACartFightsNobodyElse) {
    constexpr int32_t escort = 710000001, mage = 2, grown = 60;
    server->accounts.createRole(server->accounts["test1"], {"云中剑", 1, mage}).record.lvl = grown;
    meet();
    expectLog("没有被处理");  // what the cart's owner hears of it
    demo::Role& owner = *server->accounts.findRole(id);
    owner.record.lvl = grown;
    for (demo::Role* one : {&owner, &role()}) one->get<demo::Player>().travel(MAP_CAMP, {12, 24});
    ask(beReady);
    second->gate->Send(Events::s_accpet, escort);
    auto carts = [] { return ThingUtil::getThingsByKind(AnKind::DART); };
    until("there is a cart", [&] { return !carts().empty(); });
    avatar().moveToObject(carts()[0]->key, Player::ACTION_KILL);
    until("it is robbed", [&] { return carts().empty(); });
    seconds(2);
    EXPECT_FALSE(fight().isHook());
}

TEST_F(Meeting, WhoInviteEachOtherNeedOneYes) {
    meet();
    expectLog("没有被处理");  // what a team tells its members
    second->hear({Events::tong_team});
    ConnectionManager::getConnection().Send(Events::s_yaoq_team, id);
    seconds(.3);
    second->gate->Send(Events::s_yaoq_team, myself().id);
    confirm();
    until("they are a team", [&] { return session<TeamDataManager>().contains(id); });
    ask(Events::tong_team, myself().id, int32_t{0});
    EXPECT_EQ(second->came[Events::tong_team].first.ErrorCode(), 0);
    second->gate->Send(refuseApplicant, myself().id);
    seconds(.3);
    EXPECT_FALSE(isToldOf("云中鹤拒绝了你的邀请")) << "he is in the team";
}

TEST_F(Meeting, WhoFightsBesideHisTeamLearnsFromItToo) {
    constexpr int32_t guard = 500930020;
    meet();
    expectLog("没有被处理");  // what a team tells its members
    demo::Player& own = role().get<demo::Player>();
    const int64_t &his = server->accounts.findRole(id)->record.exp, before = his;
    auto beatOne = [&] {
        demo::Monster& monster = own.scene->spawn(guard, own.cell());
        demo::hurt(monster, monster.hp, demo::Hurt::Plain, own);
    };
    beatOne();
    EXPECT_EQ(his, before);
    second->gate->Send(Events::s_yaoq_team, myself().id);
    confirm();
    until("they are a team", [&] { return session<TeamDataManager>().contains(id); });
    beatOne();
    EXPECT_NE(his, before);
}

TEST_F(Meeting, ABossStaysHisWhoComesBackOverANewLine) {
    constexpr int32_t lord = 500960001;
    expectLog("连接错误");
    meet();
    demo::Player& own = role().get<demo::Player>();
    demo::Player& other = server->accounts.findRole(id)->get<demo::Player>();
    demo::Monster& boss = own.scene->spawn(lord, own.cell());
    demo::hurt(boss, 1, demo::Hurt::Plain, own);
    role().gate->drop();
    until("he is away", [&] { return !own.scene; });
    until("he is back", [&] {
        demo::hurt(boss, 1, demo::Hurt::Plain, other);
        return own.scene != nullptr;
    });
    EXPECT_EQ(boss.record.killer, own.id);
}

TEST_F(Meeting, PoisonStaysWhereTheyHaveFought) {
    constexpr int32_t poisoned = 14;
    meet();
    demo::Role& other = *server->accounts.findRole(id);
    demo::affect(role().get<demo::Player>(), poisoned, 5, 60, other.get<demo::Player>());
    until("he suffers", [&] { return role().record.hp < role().record.maxhp; });
    for (demo::Role* each : {&other, &role()}) take(*each, MAP_CAMP, {29, 24});
    ask(beReady);
    waitForScene(MAP_CAMP);
    until("they meet there", [&] { return seen(); });
    int64_t before = role().record.hp;
    seconds(2);
    EXPECT_GE(role().record.hp, before);
    EXPECT_FALSE(session<StateMap>().hasState(myself().id, poisoned));
}

}  // namespace
