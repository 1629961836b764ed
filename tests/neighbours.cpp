#include "combat/messages.h"
#include "LocalServer.h"
#include "login/messages.h"
#include "Plant.h"
#include "screens/messages.h"
#include "world/replication/events.h"
#include "world/replication/messages.h"

namespace {

// What one player learns of the others.
struct Neighbours : LocalServer {
    Client b;
    demo::Role *first = nullptr, *second = nullptr;

    demo::Role* play(Client& client, const std::string& name) {
        LocalServer::play(client, name, name);
        ask(client, beReady);
        return server->accounts.findRole(client.read<PlayerRecord>(ownRecordCame).id);
    }
    void meet() {
        first = play(a, "first");
        second = play(b, "second");
        until([&] { return a.came.count(userCame) && b.came.count(userCame); });
    }
    // Along a row, cell by cell.
    void walk(Client& client, demo::Role& role, int16_t x) {
        while (role.record.px != x) {
            auto next = static_cast<int16_t>(role.record.px + (x > role.record.px ? 1 : -1));
            client.gate->Send(goStep, PlayerGo{250, {{next, role.record.py}}});
            ASSERT_TRUE(until([&] { return role.record.px == next; }));
            role.get<demo::Player>().steps = {};  // time stands still
        }
        ask(client, listLines);  // what was sent before has been answered
        ask(&client == &a ? b : a, listLines);
    }
};

TEST_F(Neighbours, SeeEachOtherComeWalkAndLeave) {
    meet();
    EXPECT_EQ(a.take<UserEnters>(userCame)->nickname, "second");
    EXPECT_EQ(b.take<UserEnters>(userCame)->id, first->record.id);
    auto seenWolf = b.take<MonsterEnters>(monsterCame);
    ASSERT_TRUE(seenWolf);
    EXPECT_EQ(seenWolf->cid, wolf);
    EXPECT_EQ(seenWolf->hp, 60);

    walk(b, *second, 21);
    auto moves = a.take<ThingMoves>(thingMoved);
    ASSERT_TRUE(moves);
    EXPECT_EQ(moves->id, second->record.id);
    EXPECT_EQ(moves->spd, 250);
    EXPECT_EQ(moves->pathArr[0].x, 21);
    EXPECT_TRUE(b.take<ThingMoves>(thingMoved)) << "he sees the marks of his own steps, too";

    walk(b, *second, 7);
    EXPECT_EQ(a.take<ThingMoves>(thingMoved)->pathArr[0].x, 7) << "the step that leads out of sight is told";
    EXPECT_FALSE(a.take<UserEnters>(userCame));
    walk(b, *second, 6);
    EXPECT_FALSE(a.take<ThingMoves>(thingMoved));
    walk(b, *second, 8);
    EXPECT_TRUE(a.take<UserEnters>(userCame)) << "back in sight he appears anew";
    EXPECT_EQ(b.take<UserEnters>(userCame)->px, 20);

    a.gate->Send(Events::s_thing_init, second->record.id);
    EXPECT_TRUE(until([&] { return a.came.count(userCame); })) << "whoever asks is told once more";
    b.gate->close();
    ASSERT_TRUE(until([&] { return a.came.count(thingGone); }));
    EXPECT_EQ(a.read<int64_t>(thingGone), second->record.id);
}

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

TEST_F(Neighbours, WaysOutLeadToTheNextSceneAndBack) {
    meet();
    EXPECT_NE(ask(b, goToScene, wood), 0) << "there is no way out here";
    walk(b, *second, 21);
    second->record.py = 21;
    walk(b, *second, 48);
    int64_t id = second->record.id;
    ask(b, goToScene, wood);
    auto arrived = b.read<ScenePlace>(goToScene);
    EXPECT_EQ(arrived.sceneId, wood);
    EXPECT_EQ(arrived.posX, 6) << "beside the way back, so that the next step doesn't lead through it";
    b.came.erase(monsterCame);
    b.came.erase(userCame);
    a.came.clear();
    ask(b, beReady);
    EXPECT_FALSE(b.came.count(userCame) || b.came.count(monsterCame)) << "nobody else is there";

    walk(b, *second, 4);
    ask(b, goToScene, meadow);
    ask(b, beReady);
    EXPECT_EQ(b.read<ScenePlace>(goToScene).posX, 46);
    walk(b, *second, 32);
    EXPECT_EQ(a.take<UserEnters>(userCame)->id, id);
}

TEST_F(Neighbours, AHerbIsFreeAgainWhenNobodyGathersIt) {
    a.hear({beginGathering});
    b.hear({beginGathering});
    meet();
    demo::Scene& scene = *first->get<demo::Player>().scene;
    int64_t herb = scene.add<demo::Plant>(server->newId(), 509000001, second->get<demo::Player>().cell()).id;
    EXPECT_EQ(ask(a, beginGathering, GatherRequest{herb, 0}), 0);
    EXPECT_NE(ask(b, beginGathering, GatherRequest{herb, 0}), 0) << "somebody else is busy with it";
    a.gate->close();
    ASSERT_TRUE(until([&] { return !first->gate; }));
    Client again;
    again.hear({beginGathering});
    LocalServer::play(again, "first", "first");
    ask(again, beReady);
    EXPECT_EQ(ask(b, beginGathering, GatherRequest{herb, 0}), 0) << "he is back, but doesn't gather";
    EXPECT_NE(ask(again, beginGathering, GatherRequest{herb, 0}), 0);
    server->advance(9000);
    EXPECT_EQ(ask(again, beginGathering, GatherRequest{herb, 0}), 0) << "who only stands there keeps it from nobody";
    for (int times = 0; times < 3; ++times) {
        server->advance(3000);
        ask(again, beginGathering, GatherRequest{herb, 0});
    }
    EXPECT_EQ(ask(b, beginGathering, GatherRequest{herb, 0}), 0) << "nor who begins it again and again";
}

TEST_F(Neighbours, MonstersWanderAboutTheirHome) {
    meet();
    a.came.clear();
    int paths = 0;
    for (int i = 0; i < 200; ++i) {
        server->advance(500);
        ask(a, listLines);
        auto moves = a.take<ThingMoves>(thingMoved);
        if (!moves) continue;
        ++paths;
        for (Place cell : moves->pathArr) EXPECT_TRUE(demo::Scene::isNear({cell.x, cell.y}, {30, 20}, 4));
    }
    EXPECT_GT(paths, 10);
    EXPECT_LT(paths, 70);
}

}  // namespace
