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

// Components of the windows that the tests use
constexpr auto nearbyHint = "mobileSkill/kxzfujinwanjia";
constexpr auto lookWindow = "otherman_juese";
constexpr auto otherPlayersWeapon = "otherman_juese/user_view/user_zb/1";
constexpr auto itemTip = "tips";
constexpr auto soulStonesInTip = "tips/tips_baoshi";
constexpr auto nearbyList = "fujinwanjia_list";
constexpr auto nearbyButton = "mobileSkill/btn_xun";
constexpr auto lockButton = "mobileSkill/btn_ht";
constexpr auto lockedMark = "suoding";
constexpr auto treasureMapWindow = "cangbaotu_zhinan";
constexpr auto closeQuestionButton = "xinxitishi/guanbi";
constexpr auto tradeWindow = "jiaoyi";
constexpr auto tradeButton = "jiaoyi/but_jiaoyi";
constexpr auto ownItemInTrade = "jiaoyi/list2/item0";
constexpr auto waveLabel = "renwuyindao_shouwei/lab_dq";

// The number of images with this skin in a component.
int picturesOf(const Node3D& node, std::string_view skin) {
    auto* image = dynamic_cast<const Image*>(&node);
    int count = image && image->skin() == skin;
    for (const auto& child : node.children()) count += picturesOf(*child, skin);
    return count;
}

// Whether a label in a component has exactly this text.
bool says(const Node3D& node, std::string_view text) {
    auto* label = dynamic_cast<const UILabel*>(&node);
    return (label && label->text() == text) || any(node.children(), [=](auto& child) { return says(*child, text); });
}

TEST_F(Meeting, TwoPlayersSeeEachOtherMoveAndLookAtTheirEquipment) {
    meet();
    EXPECT_EQ(seen()->data().nickname, "云中鹤");
    EXPECT_TRUE(seen()->inView);
    auto first = second->read<UserEnters>(userCame);
    EXPECT_EQ(first.id, myself().id);
    seconds(1);
    picture("meeting");
    EXPECT_GT(seen()->sprite.getNameheight(), avatar().sprite.getNameheight())
        << "two players in the same cell have their names above each other";

    // The second player's level changes, and he walks.
    expectLog("没有被处理");  // messages about the new level
    second->gate->Send(orderAsTester, std::string("level 20"));
    until("the first player sees the new level", [&] { return seen()->usData().lvl == 20; });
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

    // The first player looks at the equipment of the second one, whose weapon has a soul stone.
    auto& bag = server->accounts["second"].roles[0]->get<demo::Bag>();
    bag.change({.seq = SequenceUtil::hunshi + 11, .cid = 301000001});
    bag.change({.seq = SequenceUtil::sZhenbao + 1, .cid = 210204023, .exp_qiu = 10005});
    SendEvent(Events::s_lookother, id);  // looks at the other player
    waitFor(lookWindow);
    seconds(1);
    picture("otherinfo");
    tap(otherPlayersWeapon);
    waitFor(soulStonesInTip);
    picture("otherinfo_tip");
    EXPECT_EQ(picturesOf(the(itemTip), "png.comp.baoshi_2"), 1)
        << "the tip shows the stone of the second player's weapon, not the one of the first player's weapon";
    EXPECT_TRUE(says(the(itemTip), "注灵属性"));        // "attributes by infusion"
    for (const char* window : {itemTip, lookWindow}) {  // each tap beside the windows closes one
        for (Input::Kind kind : {Input::Press, Input::Release}) touch(kind, DevicePoint{4, 4});
        waitForEnd(window);
    }

    // The first player walks, which the second one sees.
    Cell to{avatar().pathPosition.x - 1, avatar().pathPosition.y + 2};
    avatar().moveTo(to);
    until("the second player has seen the first one arrive", [&] {
        auto moves = second->take<ThingMoves>(thingMoved);
        return moves && moves->id == myself().id && Cell{moves->pathArr[0].x, moves->pathArr[0].y} == to;
    });

    // The second player leaves the game.
    second->gate->close();
    seconds(1);
    EXPECT_FALSE(seen());
}

TEST_F(Meeting, AListOfPlayersNearbySelectsATargetThatCanBeLocked) {
    meet();
    waitFor(nearbyHint);
    tap(showButtonsButton);
    tap(nearbyButton);
    seconds(.5);
    EXPECT_TRUE(isShown(showButtonsButton)) << "the list takes the place of the buttons beside the small map";
    picture("nearby");
    session<CangbaotuControl>().pending.mapIndex = 1;
    SendEvent(Events::show_changbaopanel, true);  // opens the treasure map
    EXPECT_FALSE(isShown(nearbyList)) << "the window of a treasure map takes the place of the list";
    tap(nearbyButton);
    seconds(.5);
    EXPECT_FALSE(isShown(treasureMapWindow)) << "the list takes the place of the treasure map again";

    // The player selects the second one, and locks this target.
    tap(nearbyList);
    tap(lockButton);
    waitFor(lockedMark);
    seconds(.5);
    picture("locked");
    tap(nearbyButton);
    tap(nearbyList);
    EXPECT_FALSE(isShown(nearbyList)) << "the list is closed after the choice, also if the same player is chosen";
    avatar().clickThing(*seen());
    until(
        "the player is told that he can't attack this target", [] { return isToldOf("不能攻击该目标"); }, 3);
}

TEST_F(Meeting, APlayerWhoWalksFarAwayDisappearsAndAppearsAgain) {
    meet();
    go(0, 1, 8);
    seconds(1);
    EXPECT_FALSE(seen()->inView);
    go(0, 1, 5);
    EXPECT_FALSE(seen()) << "the server has told the client to remove the second player";

    // A setting hides all other players except for the members of the player's guild.
    FuzhuDatacontrol::show(FuzhuDatacontrol::others, false);
    myself().familyId = server->accounts.findRole(id)->record.familyId = 1;
    go(0, -1, 13);
    ASSERT_TRUE(seen());
    EXPECT_TRUE(seen()->inView);
    EXPECT_TRUE(seen()->isSeen());

    // The first player travels to another scene and back. The client still shows each person and each exit only once.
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

// Looks at the characters and monsters in view in each frame, and expects that they move smoothly.
struct Watcher {
    struct Seen {
        MapPoint place;
        int still = 0;  // for how many frames it has been running on the spot
    };
    std::map<int64_t, Seen> all;
    std::set<int64_t> moved;

    void look() {
        constexpr double longestStep = 8;  // pixels in a frame
        constexpr int longestStill = 8;
        // Forgets characters and monsters that are out of view.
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
            EXPECT_LT(distance, longestStep) << who << " jumps";
            if (distance > 0 && !isNew) {
                EXPECT_NE(animal->Action(), AnConst::STAND) << who << " slides";
                moved.insert(animal->key.id);
            }
            before.still = distance == 0 && animal->Action() == AnConst::RUN ? before.still + 1 : 0;
            EXPECT_LT(before.still, longestStill) << who << " runs on the spot";
            before.place = now;
        }
    }
};

TEST_F(Meeting, CharactersAndMonstersMoveSmoothly) {
    meet();
    Watcher watcher;
    // The second player walks, and each frame is checked. The steps take slightly different times.
    auto walk = [&](int dx, int dy, int cells) {
        for (; cells; --cells) {
            at = {at.x + dx, at.y + dy};
            second->gate->Send(goStep, PlayerGo{250, {{static_cast<int16_t>(at.x), static_cast<int16_t>(at.y)}}});
            for (int frame = 0; frame < 16 + cells % 3; ++frame) {
                frames();
                watcher.look();
            }
        }
    };

    // Both players walk around at the same time.
    Cell home = avatar().pathPosition;
    for (int round = 0; round < 8; ++round) {
        avatar().moveTo({home.x + (round % 2 ? 0 : 5), home.y + 2});
        walk(1, 0, 3);
        walk(1, 1, 1);
        walk(-1, 0, 4);
        walk(0, -1, 1);
    }
    EXPECT_TRUE(watcher.moved.contains(id) && watcher.moved.contains(myself().id));
    constexpr int64_t firstMonsterId = int64_t{1} << 33;
    EXPECT_GT(*watcher.moved.rbegin(), firstMonsterId) << "monsters walk around as well";
}

TEST_F(Meeting, TwoPlayersTrade) {
    constexpr int32_t secondPlayersItem = 105000004, otherItem = 210200126;
    meet();
    second->hear({answerTrade, Events::s_jiaoyi, tradeAnswered, tradeRequested, gotItems, lostItems, Events::tradingMsg,
                  tradeLocked, tradeCancelled, tradeCompleted});

    // The second player asks for a trade, and the first one refuses.
    second->gate->Send(Events::s_jiaoyi, myself().id);  // asks for a trade
    waitFor(messageWindow);
    tap(closeQuestionButton);
    until("the second player knows that the first one has refused", [&] { return second->came.count(tradeAnswered); });

    // Each player asks the other one for a trade at the same time, and the second player agrees.
    SendEvent(Events::s_jiaoyi, id);
    second->gate->Send(Events::s_jiaoyi, myself().id);
    waitFor(messageWindow);
    second->gate->Send(answerTrade, int32_t{0});
    waitFor(tradeWindow);
    EXPECT_FALSE(isShown(messageWindow)) << "the question of the second player is closed";

    // The first player offers five potions, and keeps the others.
    auto& items = session<ItemDataManager>();
    int32_t slot = items.getVoByCid(potion)->id;
    SendEvent(Events::s_chaifen, SlotCount{OwnSlot(slot), 2});  // splits the stack
    until("there are two stacks", [&] { return items.getItemArrByItemCid(potion).size() == 2; });
    SendEvent(Events::addTradingItem, OwnSlot(slot), int32_t{5});  // offers the items
    seconds(.5);
    second->gate->Send(Events::tradingMsg);  // agrees to the trade
    until("the second player has an answer", [&] { return second->came.count(Events::tradingMsg); });
    EXPECT_NE(second->came[Events::tradingMsg].first.ErrorCode(), 0)
        << "the second player must look at the new offer first";
    seconds(1);
    picture("trade");
    passDays(1);
    seconds(1);
    EXPECT_TRUE(isShown(ownItemInTrade)) << "the offer is still there on the next day";
    EXPECT_TRUE(items.greyed.contains(slot)) << "offered items can't be used";
    EXPECT_NE(items.getVoByCid(potion)->id, slot) << "the potions that the player has kept can be used";

    // The server refuses the trade when another item lies in the slot than the second player was shown.
    demo::Bag& bag = server->accounts.findRole(myself().id)->get<demo::Bag>();
    ItemRecord shown = bag.at(slot), other = shown;
    other.cid = otherItem;
    bag.change(other);
    second->gate->Send(Events::tradingMsg);
    tap(tradeButton);
    EXPECT_TRUE(isSaid(the(messageWindow), "没有放入物品，确定送出金创药x5吗")) << "the second player offers nothing";
    confirm();
    seconds(.5);
    EXPECT_TRUE(isShown(tradeWindow));
    bag.change(shown);

    // The server also refuses the trade when the second player's bag is full.
    auto& secondBag = server->accounts["second"].roles[0]->get<demo::Bag>();
    while (secondBag.hasRoom()) ASSERT_TRUE(secondBag.add(secondPlayersItem));
    tap(tradeButton);
    confirm();
    constexpr int32_t otherBagFull = -2361;
    until("both players are told that the second player's bag is full",
          [&] { return isToldOf(language(otherBagFull)) && second->came[tradeLocked].first.ErrorCode(); });
    ASSERT_TRUE(secondBag.remove(secondPlayersItem, 1));

    // The second player's bag has a free slot again, and the trade succeeds.
    tap(tradeButton);
    confirm();
    until("the first player has given the potions away", [&] { return count(potion) == 15; });
    EXPECT_FALSE(isShown(tradeWindow));
    EXPECT_TRUE(items.greyed.empty());
    Owner listener;
    bool isCancelled = false;
    listener.addEvent(Events::S_DueCancel_Trading, [result = &isCancelled] { *result = true; });
    SendEvent(SmallMaps::minmapdelthing, SmallMaps::idOf({AnKind::T_THING, id}));  // the second player is out of view
    EXPECT_FALSE(isCancelled) << "the second player may go away when the trade is over";

    // A trade also ends when one of the players loses his connection.
    auto begin = [this] {
        second->gate->Send(Events::s_jiaoyi, myself().id);
        waitFor(messageWindow);
        tap(yesButton);
        waitFor(tradeWindow);
    };
    begin();
    expectLog(connectionError);
    role().gate->drop();
    until("the first player is told that the trade was interrupted", [] { return isToldOf("交易已中断"); });
    until("the first player is connected again", [&] { return seen(); });
    begin();
    second->gate->close();
    constexpr int32_t otherCancelled = 10230;
    until("the first player is told that the other one has cancelled the trade",
          [] { return isToldOf(language(otherCancelled)); });
    EXPECT_FALSE(isShown(tradeWindow));
}

TEST_F(Meeting, ThePlayerIsToldOfNewHeroesAndOfHisCrimes) {
    constexpr int32_t tooManyMurders = 215252;
    meet();
    demo::Role& other = *server->accounts["second"].roles[0];
    second->hear({Events::player_fuhuo, listFoes, freeRevivalsChanged});
    other.record.faction = role().record.faction;

    // The strongest player of a class gets a statue. The server compares the players' power when one of them reaches a
    // level: first the second player is weaker, then he is stronger.
    for (int32_t power : {0, 1'000'000}) {
        other.record.zhandou = power;
        demo::did(role(), demo::Deed::Reached, role().record.lvl);
    }
    until("the player is told who has a statue now", [] { return isToldOf("成为了万人景仰的英雄"); });

    // After the second murder the player is warned.
    for (int murders = 0; murders < 2; ++murders) {
        EXPECT_FALSE(isToldOf(language(tooManyMurders)));
        demo::hurt(other.get<demo::Player>(), 1'000'000, demo::Hurt::Plain, role().get<demo::Player>());
        seconds(1);
        ask(Events::player_fuhuo, 0);  // revives
    }
    until("the player is warned", [] { return isToldOf(language(tooManyMurders)); });
}

TEST_F(Meeting, AWeaponThatAPlayerHasLostDisappearsFromHisHand) {
    constexpr int32_t sword = 101100002;
    meet();
    second->hear({listFoes, lostItems});
    demo::Role& other = *server->accounts["second"].roles[0];

    // The second player wears nothing but a sword.
    auto& bag = other.get<demo::Bag>();
    for (int32_t part = 1; part <= 11; ++part)
        if (const ItemRecord* worn = bag.worn(part)) bag.end(worn->seq);
    bag.wearNew(sword, SequenceUtil::sBody + 1);
    until("the first player sees the sword", [&] { return seen()->usData().equips[1] == sword; });
    demo::hurt(other.get<demo::Player>(), 1'000'000, demo::Hurt::Plain, role().get<demo::Player>());
    until("the dead player has lost the sword", [&] { return !bag.worn(1); });
    until("the first player sees no sword any more", [&] { return !seen()->usData().equips[1]; });
}

// Adds the pictures and digits of all numbers that are shown over characters to `all`.
void read(const Node3D& node, std::string& all) {
    if (!node.visible()) return;
    if (auto* number = dynamic_cast<const UIClipText*>(&node)) all += number->skin() + number->text() + "\n";
    for (const auto& child : node.children()) read(*child, all);
}

TEST_F(Meeting, WhatChangesADamageIsShownOverTheTarget) {
    constexpr int32_t prestige = 9;  // points, which the bag counts like money

    // The pictures for: less damage to players with more prestige, damage raised and lowered by the class, a fatal hit
    const char *pressed = "声望压制-", *weaker = "职业压制", *stronger = "职业抵抗", *killed = "zhanshashuzi";
    meet();
    second->hear({Events::Shengwang});
    demo::Role &own = role(), &other = *server->accounts.findRole(id);
    demo::Player &target = own.get<demo::Player>(), &attacker = other.get<demo::Player>();
    auto readTenHits = [&] {
        std::string all;
        for (int hit = 0; hit < 10; ++hit) {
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
        std::string all = readTenHits();
        for (const char* word : {pressed, weaker, stronger, killed})
            EXPECT_EQ(all.find(word) != all.npos, has(words, word)) << word << " in " << all;
    };

    // At first only the damage is shown. Then the second player, who attacks, gets an advantage over the first player's
    // class. Next the first player gets protection against the second player's class. At last the second player gets
    // prestige.
    expect({});
    other.get<demo::Reincarnations>().now.classes[static_cast<size_t>(own.record.faction - 1)].strikes = 5;
    expect({weaker});
    own.get<demo::Reincarnations>().now.classes[static_cast<size_t>(other.record.faction - 1)].takes = 10;
    expect({stronger});
    other.get<demo::Bag>().give(prestige, 100);
    ask(Events::Shengwang);  // asks for the prestige
    expect({stronger, pressed});

    // A fatal hit
    target.hp = 1;
    demo::strike(attacker, target, 10);
    seconds(.2);
    std::string all;
    read(*BasicEngine3D::current->newui.node, all);
    EXPECT_NE(all.find(killed), all.npos) << all;
}

TEST_F(Meeting, GuildMembersFightTogetherInTheGuildsDungeons) {
    meet();
    second->hear({enterDungeon, Events::s_exitfamily});
    expectLog("没有被处理");  // messages of the guild and its dungeons
    role().record.lvl = server->accounts.findRole(id)->record.lvl = 20;
    makeGuild(role());
    auto& guilds = server->get<demo::Guilds>();
    guilds.join(guilds.all.back(), *server->accounts.findRole(id), demo::Guild::Member);
    for (int32_t dungeon : {MAP_HANGHUIBOSS, MAP_SHOUWEI}) {
        ask(enterDungeon, dungeon);
        ask(beReady);
        askForDungeon(dungeon);
        waitForScene(dungeon + 1);
        until("the players meet in the dungeon", [&] { return seen(); });
    }

    // The two players fight together against waves of monsters. A member who is expelled or leaves the guild also
    // leaves the dungeon.
    demo::Role& other = *server->accounts.findRole(id);
    killAll(other);
    until("the next wave comes", [&] { return text(waveLabel) == "第2/4波"; });
    auto hasLeftDungeon = [&] { return other.record.sceneId != MAP_SHOUWEI + 1; };
    SendEvent(Events::s_out_user, id);  // expels this member
    until("the expelled player has left the dungeon", hasLeftDungeon);
    guilds.join(guilds.all.back(), other, demo::Guild::Member);
    ask(enterDungeon, MAP_SHOUWEI);
    ask(beReady);
    until("the second player is in the dungeon again", [&] { return !hasLeftDungeon(); });
    ask(Events::s_exitfamily);  // leaves the guild
    until("the player who has left the guild has left the dungeon", hasLeftDungeon);
}

TEST_F(Meeting, WhenTwoPlayersPickUpAnItemTheFirstGetsItAndTheOtherSeesNoError) {
    constexpr int32_t outOfReach = -2313;
    meet();
    second->hear({pickUpItem});
    demo::Player& own = role().get<demo::Player>();
    own.scene->place(server->accounts.findRole(id)->get<demo::Player>(), own.cell());
    demo::dropItems(*own.scene, own.cell(), {demo::dropped(potion)});
    int64_t item = own.scene->near<demo::Drop>(own.cell(), 1).at(0)->id;
    until("the item lies there", [&] { return ThingUtil::getThingById(item); });
    server->line.delay = 300;  // milliseconds until answers arrive
    second->gate->Send(pickUpItem, item);
    frames(3);
    SendEvent(Events::s_pickthing, item);  // picks the item up
    until("the second player has the item",
          [&] { return second->came.contains(pickUpItem) && !ThingUtil::getThingById(item); });
    EXPECT_EQ(second->came[pickUpItem].first.ErrorCode(), 0);
    seconds(1);
    EXPECT_FALSE(isToldOf(language(outOfReach)));
}

TEST_F(Meeting, AfterARobberyTheClientAttacksNobodyElse) {
    constexpr int32_t escort = 710000001, mage = 2, level = 60;
    server->accounts.createRole(server->accounts["test1"], {"云中剑", 1, mage}).record.lvl = level;
    meet();
    expectLog("没有被处理");  // messages to the owner of the cart
    demo::Role& owner = *server->accounts.findRole(id);
    owner.record.lvl = level;
    for (demo::Role* player : {&owner, &role()}) player->get<demo::Player>().travel(MAP_CAMP, {12, 24});
    ask(beReady);
    second->gate->Send(Events::s_accpet, escort);  // takes this task
    auto carts = [] { return ThingUtil::getThingsByKind(AnKind::DART); };
    until("there is a cart", [&] { return !carts().empty(); });

    // The first player attacks the cart of the second one.
    avatar().moveToObject(carts()[0]->key, Player::ACTION_KILL);
    until("the cart is robbed", [&] { return carts().empty(); });
    seconds(2);
    EXPECT_FALSE(isAutoFighting());
}

TEST_F(Meeting, TwoPlayersWhoInviteEachOtherAreATeamAfterOneHasAccepted) {
    meet();
    expectLog("没有被处理");  // messages to the members of a team
    second->hear({Events::tong_team});
    ConnectionManager::getConnection().Send(Events::s_yaoq_team, id);  // invites the other player into a team
    seconds(.3);
    second->gate->Send(Events::s_yaoq_team, myself().id);
    confirm();
    until("the players are a team", [&] { return session<TeamDataManager>().contains(id); });
    ask(Events::tong_team, myself().id, int32_t{0});  // the second player refuses the older invitation
    EXPECT_EQ(second->came[Events::tong_team].first.ErrorCode(), 0);
    second->gate->Send(refuseApplicant, myself().id);
    seconds(.3);
    EXPECT_FALSE(isToldOf("云中鹤拒绝了你的邀请")) << "both are in the team already";
}

TEST_F(Meeting, TeamMembersShareTheExperience) {
    constexpr int32_t guard = 500930020;  // a monster
    meet();
    expectLog("没有被处理");  // messages to the members of a team
    demo::Player& own = role().get<demo::Player>();
    const int64_t& secondPlayersExp = server->accounts.findRole(id)->record.exp;
    const int64_t before = secondPlayersExp;
    auto killOne = [&] {
        demo::Monster& monster = own.scene->spawn(guard, own.cell());
        demo::hurt(monster, monster.hp, demo::Hurt::Plain, own);
    };
    killOne();
    EXPECT_EQ(secondPlayersExp, before);
    second->gate->Send(Events::s_yaoq_team, myself().id);  // invites the other player into a team
    confirm();
    until("the players are a team", [&] { return session<TeamDataManager>().contains(id); });
    killOne();
    EXPECT_NE(secondPlayersExp, before);
}

TEST_F(Meeting, ABossBelongsToItsFirstAttackerAlsoAfterALostConnection) {
    constexpr int32_t lord = 500960001;  // a boss
    expectLog(connectionError);
    meet();
    demo::Player& own = role().get<demo::Player>();
    demo::Player& other = server->accounts.findRole(id)->get<demo::Player>();
    demo::Monster& boss = own.scene->spawn(lord, own.cell());
    demo::hurt(boss, 1, demo::Hurt::Plain, own);
    role().gate->drop();
    until("the first player is out of the game", [&] { return !own.scene; });
    until("the first player is back", [&] {
        demo::hurt(boss, 1, demo::Hurt::Plain, other);
        return own.scene != nullptr;
    });
    EXPECT_EQ(boss.record.killer, own.id);
}

TEST_F(Meeting, PoisonEndsWhenThePlayersLeaveTheScene) {
    constexpr int32_t poisoned = 14;  // a state
    meet();
    demo::Role& other = *server->accounts.findRole(id);
    demo::affect(role().get<demo::Player>(), poisoned, 5, 60, other.get<demo::Player>());
    until("the poison hurts the player", [&] { return role().record.hp < role().record.maxhp; });
    for (demo::Role* each : {&other, &role()}) take(*each, MAP_CAMP, {29, 24});
    ask(beReady);
    waitForScene(MAP_CAMP);
    until("the players meet in the camp", [&] { return seen(); });
    int64_t before = role().record.hp;
    seconds(2);
    EXPECT_GE(role().record.hp, before);
    EXPECT_FALSE(session<StateMap>().hasState(myself().id, poisoned));
}

}  // namespace
