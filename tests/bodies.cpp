#include "animations/AnConst.h"
#include "animations/AnmationdataManger.h"
#include "clone.h"
#include "config/AIRUtils.h"
#include "gamedata/UrlManager.h"
#include "kit.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/User.h"
#include "world/map/MapUtil.h"

namespace {

struct PackageBodies : Kit {
    PackageBodies() : Kit(640, 360) {
        Grid grid{30, 30, 1800, 1200, std::string(900, '\0')};
        session<MapData>().setPathDataBa(grid.write());
    }
    ~PackageBodies() override { AnmationdataManger::dispose(); }

    // Loads the animation of a player's model and keeps it in memory.
    void load(const std::string& model, int action) {
        auto data = AnmationdataManger::Instance().getAnmationData("player", model, action);
        data->load();
        until([&] { return data->ready(); });
        loaded.push_back(data);
    }
    std::vector<std::shared_ptr<ActionData>> loaded;
};

// The parts of a figure are drawn in an order that depends on its direction. If a player looks to the right, for
// example, his sword is in front of his body, and if he looks up, it is behind it.
TEST_F(PackageBodies, PartsAreDrawnInTheOrderForTheirDirection) {
    auto& body = engine.root3d.add<MulitBody>();
    // Wings, hat, mount, the mount's head, body, sword and dagger (in the shield's slot), each with its letter.
    constexpr std::pair<MulitBody::Slot, char> slots[] = {
        {MulitBody::CHIB, 'w'}, {MulitBody::DOULI, 'h'}, {MulitBody::ZUOJI, 'm'},  {MulitBody::TOU, 't'},
        {MulitBody::BODY, 'b'}, {MulitBody::WUQI, 's'},  {MulitBody::DUNPAI, 'd'},
    };
    for (auto [slot, letter] : slots) body.addClip3D(slot);

    // The expected orders of the parts for the directions from up to down, clockwise. Each has the letters from the
    // lowest part to the highest.
    constexpr const char* expectedOrders[] = {"dsmbtwh", "dmbtwhs", "dwmbths", "wmbtdhs", "wmbtdhs"};
    for (int direction = AnConst::UP; direction <= AnConst::LEFT_UP; ++direction) {
        body.setDir(direction);
        std::string order(std::size(slots), ' ');
        for (auto [slot, letter] : slots) {
            GameClip3D& part = *body.getPart(slot);
            order[part.parent()->getChildIndex(part)] = letter;
        }
        // A figure that looks to the left has its parts in the same order as one that looks to the right.
        int rightDirection = AnConst::isToLeft(direction) ? AnConst::mirrored(direction) : direction;
        EXPECT_EQ(order, expectedOrders[rightDirection - 1]) << direction;
        EXPECT_EQ(body.getPart(MulitBody::TOU)->visible(), direction == AnConst::DOWN)
            << "the mount's head is a part of its own only from the front";
    }
}

// An action such as dying is played once, and then a callback is called.
TEST_F(PackageBodies, AnActionThatEndsCallsOnceAndStaysAsItIs) {
    // The files have five directions, so there are four frames of the hero for each direction, and two of the sword.
    for (auto [model, frames] : {std::pair{"hero", 20}, {"sword", 10}})
        for (int action : {AnConst::STAND, AnConst::DIE}) {
            addAnimation("player", model, frames, action, 5);
            load(model, action);
        }
    auto& hero = engine.root3d.add<MulitBody>();
    GameClip3D &body = hero.addClip3D(MulitBody::BODY), &sword = hero.addClip3D(MulitBody::WUQI);
    body.setSourcedata("player", "hero", true);
    sword.setSourcedata("player", "sword", true);
    int endings = 0;
    auto playOnce = [&](int action) {
        endings = 0;
        hero.setAction(action, true, hero.then([endings = &endings] { ++*endings; }));
    };

    // The hero dies. The action ends once, and its last frame stays, also when the body is turned.
    playOnce(AnConst::DIE);
    seconds(0.4);
    EXPECT_EQ(body.Currframe, 2);
    EXPECT_EQ(sword.Currframe, 0) << "the sword has only two frames";
    seconds(0.4);
    EXPECT_EQ(endings, 1);
    hero.setDir(AnConst::LEFT);
    seconds(2);
    EXPECT_EQ(endings, 1);
    EXPECT_EQ(body.Currframe, 3);

    for (const char* model : {"hero", "sword"}) addAnimation("player", model, 5, AnConst::Creat, 5);
    hero.setAction(AnConst::Creat);
    EXPECT_TRUE(body.texture()) << "the former action is shown until the files of the new one are loaded";

    // A body without a model shows nothing, but its action still ends after a while.
    body.setSourcedata("", "");
    EXPECT_FALSE(body.texture());
    playOnce(AnConst::HURT);
    seconds(2.1);
    EXPECT_EQ(endings, 1);
}

// Compares a picture of eight players who run into all directions. Their feet are on the middle of their cells, their
// names above their heads, and players further down cover those behind them.
TEST_F(PackageBodies, RunInAllDirections) {
    for (const char* name : {"u1", "u2"})
        for (int action : {AnConst::STAND, AnConst::RUN_M}) {
            for (const char* ext : {"dat", "wdp"}) {
                std::string url = UrlManager::getURL("player", name, action, ext);
                writeFile(AIRUtils::appStoResolvePath(url.substr(url.find("assets/"))),
                          readFile(inSources("tests/samples/u1/run_m.") + std::string(ext)).value());
            }
            load(name, action);
        }

    // Player 1 runs into direction 1 (up), player 2 into direction 2, and so on.
    auto& things = session<ThingSprite>();
    session<MapData>().currPoint = {8, 7};
    for (int id = 1; id <= 8; ++id) {
        int column = (id - 1) % 4, row = (id - 1) / 4;
        auto data = std::make_shared<UsData>();
        data->kind = AnKind::USER;
        data->id = id;
        data->gender = id % 2 ? 1 : 2;
        data->hp = 1;
        data->nickname = "侠客" + std::to_string(id);
        data->px = static_cast<int16_t>(4 + column * 2);
        data->py = static_cast<int16_t>(7 + row);
        things.addUser(data);
    }
    seconds(1);
    for (int id = 1; id <= 8; ++id) {
        Cell from = things.thingList()[id - 1]->pathPosition, step = MapUtil::STEPS[id];
        const Cell path[] = {{from.x + step.x, from.y + step.y}};
        things.thingMove(id, path, 250);
    }
    frame(10);
    expectPicture("running");
}

}  // namespace
