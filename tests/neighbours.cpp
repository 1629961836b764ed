#include "combat/messages.h"
#include "LocalServer.h"
#include "login/messages.h"
#include "Plant.h"
#include "screens/messages.h"
#include "world/replication/events.h"
#include "world/replication/messages.h"

namespace {

// Two players in the same scene: client `a` plays the role `first`, client `b` the role `second`. The tests check what
// the server tells each of them about the other one.
struct Neighbours : LocalServer {
    Client b;
    demo::Role *first = nullptr, *second = nullptr;

    // Creates a role, enters the scene with it and returns the server's record of the role.
    demo::Role* play(Client& client, const std::string& name) {
        LocalServer::play(client, name, name);
        ask(client, beReady);
        return server->accounts.findRole(client.read<PlayerRecord>(ownRecordCame).id);
    }
    // Both players enter the scene and see each other.
    void meet() {
        first = play(a, "first");
        second = play(b, "second");
        until([&] { return a.came.count(userCame) && b.came.count(userCame); });
    }
    // The role walks along its row to the column `x`, cell by cell.
    void walk(Client& client, demo::Role& role, int16_t x) {
        while (role.record.px != x) {
            auto next = static_cast<int16_t>(role.record.px + (x > role.record.px ? 1 : -1));
            client.gate->Send(goStep, PlayerGo{250, {{next, role.record.py}}});
            ASSERT_TRUE(until([&] { return role.record.px == next; }));
            role.get<demo::Player>().steps = {};  // the server's clock stands still: it would refuse the next steps
        }
        // Answers arrive in order, so after these both clients have got all earlier messages.
        ask(a, listLines);
        ask(b, listLines);
    }
};

// Player b enters, walks, leaves the sight of player a, comes back and logs out. Player a is told each of these steps.
TEST_F(Neighbours, SeeEachOtherComeWalkAndLeave) {
    meet();
    EXPECT_EQ(a.take<UserEnters>(userCame)->nickname, "second");
    EXPECT_EQ(b.take<UserEnters>(userCame)->id, first->record.id);
    auto seenWolf = b.take<MonsterEnters>(monsterCame);
    ASSERT_TRUE(seenWolf);
    EXPECT_EQ(seenWolf->cid, wolf);
    EXPECT_EQ(seenWolf->hp, 60);

    // Player b makes one step.
    walk(b, *second, 21);
    auto moves = a.take<ThingMoves>(thingMoved);
    ASSERT_TRUE(moves);
    EXPECT_EQ(moves->id, second->record.id);
    EXPECT_EQ(moves->spd, 250);
    EXPECT_EQ(moves->pathArr[0].x, 21);
    EXPECT_TRUE(b.take<ThingMoves>(thingMoved)) << "a player is also told his own steps";

    // Player b leaves the sight of player a, and comes back.
    walk(b, *second, 7);
    EXPECT_EQ(a.take<ThingMoves>(thingMoved)->pathArr[0].x, 7) << "the step that leads out of sight is still sent";
    EXPECT_FALSE(a.take<UserEnters>(userCame));
    walk(b, *second, 6);
    EXPECT_FALSE(a.take<ThingMoves>(thingMoved));
    walk(b, *second, 8);
    EXPECT_TRUE(a.take<UserEnters>(userCame)) << "a player who comes back into sight is announced again";
    EXPECT_EQ(b.take<UserEnters>(userCame)->px, 20);

    a.gate->Send(Events::s_thing_init, second->record.id);
    EXPECT_TRUE(until([&] { return a.came.count(userCame); })) << "a client may ask for the data of a player again";
    b.gate->close();
    ASSERT_TRUE(until([&] { return a.came.count(thingGone); }));
    EXPECT_EQ(a.read<int64_t>(thingGone), second->record.id);
}

// The server refuses an impossible step and answers with the cell on which the player really stands.
TEST_F(Neighbours, StepsThatCannotBeAreTakenBack) {
    meet();
    struct {
        const char* name;
        Place to;
    } cases[] = {{"too far", {22, 20}}, {"a wall", {25, 20}}, {"off the map", {-1, 20}}};
    walk(a, *first, 24);
    for (const auto& [name, to] : cases) {
        a.gate->Send(goStep, PlayerGo{250, {to}});
        ASSERT_TRUE(until([&] { return a.came.count(goStep); })) << name;
        EXPECT_EQ(a.came[goStep].first.result(), 1);
        EXPECT_EQ(a.take<ScenePlace>(goStep)->posX, 24) << name;
    }
}

// Player b walks to the exit of the meadow, visits the empty wood and returns to player a.
TEST_F(Neighbours, WaysOutLeadToTheNextSceneAndBack) {
    meet();
    EXPECT_NE(ask(b, goToScene, wood), 0) << "the player doesn't stand at an exit";
    walk(b, *second, 21);
    second->record.py = 21;  // past the wall in row 20
    walk(b, *second, 48);
    int64_t id = second->record.id;
    ask(b, goToScene, wood);
    auto arrived = b.read<ScenePlace>(goToScene);
    EXPECT_EQ(arrived.sceneId, wood);
    EXPECT_EQ(arrived.posX, 6)
        << "the player arrives beside the exit back, so that his next step doesn't lead through it";
    b.came.erase(monsterCame);
    b.came.erase(userCame);
    a.came.clear();
    ask(b, beReady);
    EXPECT_FALSE(b.came.count(userCame) || b.came.count(monsterCame)) << "the new scene is empty";

    walk(b, *second, 4);
    ask(b, goToScene, meadow);
    ask(b, beReady);
    EXPECT_EQ(b.read<ScenePlace>(goToScene).posX, 46);
    walk(b, *second, 32);
    EXPECT_EQ(a.take<UserEnters>(userCame)->id, id);
}

// Two players want to gather the same herb. It is reserved for the player who has begun, but neither while he is logged
// out or only stands beside it, nor if he begins again and again without finishing.
TEST_F(Neighbours, AHerbIsFreeAgainWhenNobodyGathersIt) {
    constexpr int32_t herbKind = 509000001;
    a.hear({beginGathering});
    b.hear({beginGathering});
    meet();
    demo::Scene& scene = *first->get<demo::Player>().scene;
    int64_t herb = scene.add<demo::Plant>(server->newId(), herbKind, second->get<demo::Player>().cell()).id;
    const GatherRequest gather{herb, 0};
    EXPECT_EQ(ask(a, beginGathering, gather), 0);
    EXPECT_NE(ask(b, beginGathering, gather), 0) << "the first player is gathering it";
    a.gate->close();
    ASSERT_TRUE(until([&] { return !first->gate; }));
    Client again;
    again.hear({beginGathering});
    LocalServer::play(again, "first", "first");
    ask(again, beReady);
    EXPECT_EQ(ask(b, beginGathering, gather), 0) << "the first player is back, but doesn't gather";
    EXPECT_NE(ask(again, beginGathering, gather), 0);
    server->advance(9000);
    EXPECT_EQ(ask(again, beginGathering, gather), 0)
        << "the second player hasn't finished in time, so the herb is free";
    for (int times = 0; times < 3; ++times) {
        server->advance(3000);
        ask(again, beginGathering, gather);
    }
    EXPECT_EQ(ask(b, beginGathering, gather), 0) << "beginning again and again doesn't reserve the herb";
}

// The wolf walks now and then, and never more than four cells away from its home.
TEST_F(Neighbours, MonstersWanderAboutTheirHome) {
    meet();
    a.came.clear();
    int walks = 0;
    for (int i = 0; i < 200; ++i) {
        server->advance(500);
        ask(a, listLines);
        auto moves = a.take<ThingMoves>(thingMoved);
        if (!moves) continue;
        ++walks;
        for (Place cell : moves->pathArr) EXPECT_TRUE(demo::Scene::isNear({cell.x, cell.y}, {30, 20}, 4));
    }
    EXPECT_GT(walks, 10);
    EXPECT_LT(walks, 70);
}

}  // namespace
