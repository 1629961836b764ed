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

    // Until it is there.
    void load(const std::string& model, int action) {
        auto data = AnmationdataManger::Instance().getAnmationData("player", model, action);
        data->load();
        until([&] { return data->ready(); });
        kept.push_back(data);
    }
    std::vector<std::shared_ptr<ActionData>> kept;
};

TEST_F(PackageBodies, PartsLieOverEachOtherAsOneSeesThem) {
    auto& body = engine.root3d.add<MulitBody>();
    constexpr std::pair<MulitBody::Slot, char> slots[] = {
        {MulitBody::CHIB, 'w'}, {MulitBody::DOULI, 'h'}, {MulitBody::ZUOJI, 'm'},  {MulitBody::TOU, 't'},
        {MulitBody::BODY, 'b'}, {MulitBody::WUQI, 's'},  {MulitBody::DUNPAI, 'd'},
    };
    for (auto [slot, letter] : slots) body.addClip3D(slot);
    constexpr const char* orders[] = {"dsmbtwh", "dmbtwhs", "dwmbths", "wmbtdhs", "wmbtdhs"};
    for (int direction = 1; direction <= 8; ++direction) {
        body.setDir(direction);
        std::string order(std::size(slots), ' ');
        for (auto [slot, letter] : slots) {
            GameClip3D& part = *body.getPart(slot);
            order[part.parent()->getChildIndex(part)] = letter;
        }
        EXPECT_EQ(order, orders[(direction > 5 ? 10 - direction : direction) - 1]) << direction;
        EXPECT_EQ(body.getPart(MulitBody::TOU)->visible(), direction == AnConst::DOWN);
    }
}

TEST_F(PackageBodies, AnActionThatEndsCallsOnceAndStaysAsItIs) {
    for (auto [model, frames] : {std::pair{"hero", 20}, {"sword", 10}})
        for (int action : {AnConst::STAND, AnConst::DIE}) {
            addAnimation("player", model, frames, action, 5);
            load(model, action);
        }
    auto& hero = engine.root3d.add<MulitBody>();
    GameClip3D &clip = hero.addClip3D(MulitBody::BODY), &sword = hero.addClip3D(MulitBody::WUQI);
    clip.setSourcedata("player", "hero", true);
    sword.setSourcedata("player", "sword", true);
    int ended = 0;
    auto count = [&](int action) {
        ended = 0;
        hero.setAction(action, true, hero.then([ended = &ended] { ++*ended; }));
    };
    count(AnConst::DIE);
    seconds(0.4);
    EXPECT_EQ(clip.Currframe, 2);
    EXPECT_EQ(sword.Currframe, 0) << "it has two frames only";
    seconds(0.4);
    EXPECT_EQ(ended, 1);
    hero.setDir(7);
    seconds(2);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(clip.Currframe, 3) << "the dead may be turned, but don't rise";

    for (const char* model : {"hero", "sword"}) addAnimation("player", model, 5, AnConst::Creat, 5);
    hero.setAction(AnConst::Creat);
    EXPECT_TRUE(clip.texture()) << "until the files are there it looks as it did";
    clip.setSourcedata("", "");
    EXPECT_FALSE(clip.texture());
    count(AnConst::HURT);
    seconds(2.1);
    EXPECT_EQ(ended, 1) << "what can't be shown ends as well";
}

// Feet on the middle of their cells, names over the heads, whoever is further down before the others.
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
    auto& things = session<ThingSprite>();
    session<MapData>().currPoint = {8, 7};
    for (int i = 0; i < 8; ++i) {
        auto data = std::make_shared<UsData>();
        data->kind = AnKind::USER;
        data->id = i + 1;
        data->gender = 1 + i % 2;
        data->hp = 1;
        data->nickname = "侠客" + std::to_string(i + 1);
        data->px = static_cast<int16_t>(4 + i % 4 * 2);
        data->py = static_cast<int16_t>(7 + i / 4);
        things.addUser(data);
    }
    seconds(1);
    for (int i = 0; i < 8; ++i) {
        Cell from = things.thingList()[i]->pathPosition, step = MapUtil::STEPS[i + 1];
        const Cell path[] = {{from.x + step.x, from.y + step.y}};
        things.thingMove(i + 1, path, 250);
    }
    frame(10);
    expectPicture("running");
}

}  // namespace
