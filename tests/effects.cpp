#include "base/clock.h"
#include "base/files.h"
#include "base/random.h"
#include "base/tasks.h"
#include "clone.h"
#include "engine/core/Drawable3D.h"
#include "engine/effects/EffectUtil.h"
#include "engine/effects/ParticleNode.h"
#include "engine/effects/ParticleShape.h"
#include "engine/io/IO.h"
#include "engine/io/ReadObj.h"
#include "folders.h"
#include "log.h"
#include "patiently.h"
#include "pictures.h"

namespace {

// A layer that shows the effect "hit". It consists of particles, whose definitions each test makes itself.
struct Effects : OwnFolders {
    IO io;
    std::shared_ptr<Scene3D> scene = make<Scene3D>();
    Layer layer;

    Effects() { scene->add(layer.node); }
    ~Effects() override {
        layer.dispose();
        EffectUtil::setObj({}, "");
        buryDead();
    }
    static Value particle(const std::string& movedata, const std::string& basedata = "{}") {
        std::string text = "{\"movedata\":" + movedata + ",\"basedata\":" + basedata + ",\"shader\":[]}";
        return parseJson(text).value();
    }
    // Defines the particles, and the names of those that the effect "hit" consists of, in the order of drawing.
    static void install(std::map<std::string, Value> particles, const std::vector<std::string>& namesOfHit) {
        EffectPack pack;
        pack.eff["hit"] = namesOfHit;
        pack.part = std::move(particles);
        EffectUtil::setObj(std::move(pack), "assets/effect/");
    }
    void frame(double milliseconds) {
        CacheTimer::stamp(CacheTimer::time + milliseconds);
        Task::poll();
        io.update();
        layer.update(CacheTimer::time);
    }
    // The names of the particles that are visible now, in the order of drawing.
    std::string visibleParticles() const {
        std::string names;
        for (auto* effect : layer.objs())
            for (auto& child : effect->children())
                if (child->visible()) names += static_cast<ParticleNode&>(*child).particle->name + " ";
        return names;
    }
};

// Each particle has a delay and a lifetime in milliseconds. The effect removes itself when all particles have ended.
TEST_F(Effects, PlayInTheirOrderAndLeaveWhenTheLastHasEnded) {
    install({{"late", particle(R"({"delay":100,"liftTime":300})")},
             {"early", particle(R"({"delay":0})", R"({"loop":1,"lifeTimeMin":100,"lifeTimeMax":150})")}},
            {"late", "early", "late"});
    auto effect = EffectUtil::addEffect(layer, "hit", 5, 6);
    EXPECT_EQ(EffectUtil::getEffect("miss"), nullptr);
    frame(0);
    EXPECT_EQ(visibleParticles(), "") << "the effect begins in the next frame";
    // From its beginning "early" is visible for 300 milliseconds: its longest lifetime, twice because of the loop.
    // "late" is visible from 100 to 400. Each step says how much time passes, and which particles are visible then.
    const std::pair<double, const char*> steps[] = {
        {16, "early "}, {100, "late early late "}, {210, "late late "}, {80, "late late "}, {20, ""}};
    for (auto [milliseconds, expected] : steps) {
        frame(milliseconds);
        EXPECT_EQ(visibleParticles(), expected);
    }
    EXPECT_TRUE(layer.objs().empty());
    EXPECT_EQ(effect->parent(), nullptr);
}

// The caller can choose some particles of an effect, or change its definition.
TEST_F(Effects, MayDifferForOnce) {
    Value endless = particle(R"({"delay":0})");
    install({{"a", endless}, {"b", endless}}, {"a"});
    EffectUtil::addEff("hit", {"a", "b", "a"});
    layer.add(EffectUtil::getEffect("hit", {.parts = {1, 0}, .remove = true}));
    frame(2);
    EXPECT_EQ(visibleParticles(), "b a ");
    frame(2);
    EXPECT_EQ(visibleParticles(), "") << "with `remove` the effect ends after one frame";

    auto sharedParticle = EffectUtil::getParticle("a");
    EXPECT_NE(EffectUtil::getParticle("a", {.fromPool = false}), sharedParticle);

    layer.add(EffectUtil::getEffect("hit"));
    frame(2);
    frame(100);
    EXPECT_EQ(visibleParticles(), "a b a ") << "without `remove` particles without a lifetime never end";
}

// The effect consists of two particles that the pack doesn't define. One has a file of its own, the other has none.
TEST_F(Effects, WhatThePackLacksComesFromFiles) {
    install({}, {"there", "nowhere"});
    writeFile(root + "/package/assets/effect/lizidata/there.liz", writeOBJ(particle(R"({"delay":0})")));
    expectLog("nowhere.liz");
    EffectUtil::addEffect(layer, "hit", 0, 0);
    patiently([this] { return !visibleParticles().empty(); }, [this] { frame(16); });
    EXPECT_EQ(visibleParticles(), "there ");
}

// Returns the rounded coordinates of vertices as "x,y x,y ". `coordinates` has x, y and z of each vertex.
std::string vertexText(const std::vector<float>& coordinates) {
    std::string text;
    for (size_t i = 0; i < coordinates.size(); i += 3) {
        long x = std::lround(coordinates[i]), y = std::lround(coordinates[i + 1]);
        text += std::to_string(x) + "," + std::to_string(y) + " ";
    }
    return text;
}

// A definition chooses the shape of its particles. Here it is a rectangle ("id" 0), which reaches from -w to w and from
// -h to h. The fields o, r and s move, rotate and scale it. A scale of 0 counts as 1.
TEST_F(Effects, ShapesAreScaledTurnedAndMoved) {
    Engine3D::isSoftware = false;
    // Each definition, and the four corners of each of its particles.
    const std::pair<const char*, const char*> cases[] = {
        // Two equal particles.
        {R"({"count":2,"shape":{"id":0,"w":10,"h":20}})", "-10,-20 10,-20 -10,20 10,20 -10,-20 10,-20 -10,20 10,20 "},
        // Twice as large, and moved to the right by 5. The GPU applies the scale between timeScaleMin and timeScaleMax.
        {R"({"count":1,"scaleMin":2,"scaleMax":2,"timeScaleMin":3,"timeScaleMax":4,"shape":{"id":0,"w":1,"h":2,"o":[5,0,0],"s":[1,0,1]}})",
         "3,-4 7,-4 3,4 7,4 "},
        // Rotated by 90 degrees.
        {R"({"count":1,"shape":{"id":0,"w":1,"h":2,"r":[0,0,90]}})", "2,-1 2,1 -2,-1 -2,1 "},
    };
    for (auto& [definition, vertices] : cases) {
        Particle shape("shape", particle("{}", definition));
        EXPECT_EQ(vertexText(shape.drawable()->xyz->data), vertices) << definition;
    }
    // Four particles fly to the left, up, to the right and down: 90 degrees between neighbours, and 10 units long.
    Value fan = parseJson(R"({"id":14,"numCols":3,"angle":90,"s":[10,10,10]})").value();
    EXPECT_EQ(vertexText(ParticleShape::createDirections(fan, 4, 1)->data), "-10,0 0,10 10,0 0,-10 ");
}

// Particles can follow an effect that moves: at once, with a delay, or only when they begin again. Here an effect with
// four particles is moved to x = 0, then to 100 and then to 200, a second after each other.
TEST_F(Effects, ParticlesStayBehind) {
    Engine3D::isSoftware = false;
    struct Case {
        const char* followdata;
        const char* positions[3];  // the x of the four particles after each step
    };
    const Case cases[] = {
        // Each particle moves half the way to the particle before it.
        {R"({"followstype":0,"followspeed":0.5})", {"0 0 0 0 ", "100 50 25 13 ", "200 125 75 44 "}},
        // Two lines of particles, which follow at once.
        {R"({"followstype":0,"followspeed":1,"numLine":2,"posMin":[0,0,0],"posMax":[10,0,0]})",
         {"0 5 0 5 ", "100 105 100 105 ", "200 205 200 205 "}},
        // A ribbon whose edges are 10 units apart. Its second half follows with a delay.
        {R"({"followstype":1,"followspeed":0.5,"posMin":[0,0,0],"posMax":[10,0,0]})",
         {"0 10 0 10 ", "100 110 50 60 ", "200 210 125 135 "}},
        // The particles move when they begin again, which is after 1.5 seconds.
        {R"({"followstype":2})", {"0 0 0 0 ", "0 0 0 0 ", "200 200 200 200 "}},
    };
    for (const Case& c : cases) {
        Value definition =
            particle(R"({"delay":0})", R"({"count":4,"isPosAdder":true,"lifeTimeMin":1500,"lifeTimeMax":1500})");
        definition.set("followdata", parseJson(c.followdata).value());
        install({{"tail", definition}}, {"tail"});
        auto effect = EffectUtil::addEffect(layer, "hit", 0, 0);
        frame(1);
        auto& node = static_cast<ParticleNode&>(*effect->children()[0]);
        // `posAdder` has three coordinates for each vertex. A particle has four vertices that move together, but in a
        // ribbon each vertex moves for itself.
        bool isRibbon = definition["followdata"].i("followstype") == 1;
        int stride = isRibbon ? 3 : 4 * 3;
        for (int step = 0; step < 3; ++step) {
            effect->x(step * 100);
            std::string positions;
            auto drawable = node.drawable();
            for (int particle = 0; particle < 4; ++particle)
                positions += std::to_string(std::lround(drawable->posAdder->data[particle * stride])) + " ";
            EXPECT_EQ(positions, c.positions[step]) << c.followdata;
            frame(1000);
        }
        effect->removeFromLayer();
    }
}

struct PackageEffects : Pictures {
    PackageEffects() : Pictures(1280, 720) {
        randomRow.seed();  // the picture must not depend on random numbers that earlier tests have used
        auto pack = readEffectPack(readFile(inBuild("package/assets/effect_simple/effect_win.dat")).value_or(""));
        if (pack) EffectUtil::setObj(*std::move(pack), "");
    }
};

// Compares a picture of nearly all effects of the game, side by side, a quarter of a second after their beginning. They
// move, so that the picture also shows trails.
TEST_F(PackageEffects, Look) {
    int count = 0;
    for (auto& [name, particles] : EffectUtil::effdata()) {
        bool coversScreen = name == "xiayu" || name == "dalei";                // rain and thunder
        bool looksLikeOthers = name.starts_with("1045014") || name == "yxzz";  // sparks of steps and a change of class
        if (coversScreen || looksLikeOthers) continue;
        int column = count % 8, row = count / 8;
        EffectUtil::addEffect(engine.eff3d, name, 40 + column * 155, -2 * (120 + row * 170));
        ++count;
    }
    for (int frame = 0; frame < 13; ++frame) {
        for (auto* effect : engine.eff3d.objs()) effect->addPosition(5);
        draw(20);
    }
    expectPicture("effects");
}

}  // namespace
