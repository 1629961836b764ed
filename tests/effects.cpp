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
    static void install(std::map<std::string, Value> particles, const std::vector<std::string>& drawn) {
        EffectPack pack;
        pack.eff["hit"] = drawn;
        pack.part = std::move(particles);
        EffectUtil::setObj(std::move(pack), "assets/effect/");
    }
    void frame(double milliseconds) {
        CacheTimer::stamp(CacheTimer::time + milliseconds);
        Task::poll();
        io.update();
        layer.update(CacheTimer::time);
    }
    // Which of the particles are seen, in the order of drawing.
    std::string seen() const {
        std::string names;
        for (auto* effect : layer.objs())
            for (auto& child : effect->children())
                if (child->visible()) names += static_cast<ParticleNode&>(*child).particle->name + " ";
        return names;
    }
};

TEST_F(Effects, PlayInTheirOrderAndLeaveWhenTheLastHasEnded) {
    install({{"late", particle(R"({"delay":100,"liftTime":300})")},
             {"early", particle(R"({"delay":0})", R"({"loop":1,"lifeTimeMin":100,"lifeTimeMax":150})")}},
            {"late", "early", "late"});
    auto effect = EffectUtil::addEffect(layer, "hit", 5, 6);
    EXPECT_EQ(EffectUtil::getEffect("miss"), nullptr);
    frame(0);
    EXPECT_EQ(seen(), "") << "it begins later than it was made";
    const std::pair<double, const char*> steps[] = {
        {16, "early "}, {100, "late early late "}, {210, "late late "}, {80, "late late "}, {20, ""}};
    for (auto [milliseconds, wanted] : steps) {
        frame(milliseconds);
        EXPECT_EQ(seen(), wanted);
    }
    EXPECT_TRUE(layer.objs().empty());
    EXPECT_EQ(effect->parent(), nullptr);
}

TEST_F(Effects, MayDifferForOnce) {
    Value endless = particle(R"({"delay":0})");
    install({{"a", endless}, {"b", endless}}, {"a"});
    EffectUtil::addEff("hit", {"a", "b", "a"});
    layer.add(EffectUtil::getEffect("hit", {.parts = {1, 0}, .remove = true}));
    frame(2);
    EXPECT_EQ(seen(), "b a ");
    frame(2);
    EXPECT_EQ(seen(), "");
    auto shared = EffectUtil::getParticle("a");
    EXPECT_NE(EffectUtil::getParticle("a", {.fromPool = false}), shared);
    layer.add(EffectUtil::getEffect("hit"));
    frame(2);
    frame(100);
    EXPECT_EQ(seen(), "a b a ") << "the others go on for ever";
}

TEST_F(Effects, WhatThePackLacksComesFromFiles) {
    install({}, {"there", "nowhere"});
    writeFile(root + "/package/assets/effect/lizidata/there.liz", writeOBJ(particle(R"({"delay":0})")));
    expectLog("nowhere.liz");
    EffectUtil::addEffect(layer, "hit", 0, 0);
    patiently([this] { return !seen().empty(); }, [this] { frame(16); });
    EXPECT_EQ(seen(), "there ");
}

// The places of the vertices, as "x,y x,y".
std::string places(const std::vector<float>& numbers) {
    std::string all;
    for (size_t i = 0; i < numbers.size(); i += 3)
        all += std::to_string(std::lround(numbers[i])) + "," + std::to_string(std::lround(numbers[i + 1])) + " ";
    return all;
}

TEST_F(Effects, ShapesAreScaledTurnedAndMoved) {
    Engine3D::isSoftware = false;
    const std::pair<const char*, const char*> cases[] = {
        {R"({"count":2,"shape":{"id":0,"w":10,"h":20}})", "-10,-20 10,-20 -10,20 10,20 -10,-20 10,-20 -10,20 10,20 "},
        {R"({"count":1,"scaleMin":2,"scaleMax":2,"timeScaleMin":3,"timeScaleMax":4,"shape":{"id":0,"w":1,"h":2,"o":[5,0,0],"s":[1,0,1]}})",
         "3,-4 7,-4 3,4 7,4 "},
        {R"({"count":1,"shape":{"id":0,"w":1,"h":2,"r":[0,0,90]}})", "2,-1 2,1 -2,-1 -2,1 "},
    };
    for (auto& [base, wanted] : cases) {
        Particle kind("kind", particle("{}", base));
        EXPECT_EQ(places(kind.drawable()->xyz->data), wanted) << base;
    }
    Value fan = parseJson(R"({"id":14,"numCols":3,"angle":90,"s":[10,10,10]})").value();
    EXPECT_EQ(places(ParticleShape::createDirections(fan, 4, 1)->data), "-10,0 0,10 10,0 0,-10 ");
}

TEST_F(Effects, ParticlesStayBehind) {
    Engine3D::isSoftware = false;
    struct Case {
        const char *follow, *places[3];  // after it moved to 0, 100 and 200, each in a second
    };
    const Case cases[] = {
        {R"({"followstype":0,"followspeed":0.5})", {"0 0 0 0 ", "100 50 25 13 ", "200 125 75 44 "}},
        {R"({"followstype":0,"followspeed":1,"numLine":2,"posMin":[0,0,0],"posMax":[10,0,0]})",
         {"0 5 0 5 ", "100 105 100 105 ", "200 205 200 205 "}},
        {R"({"followstype":1,"followspeed":0.5,"posMin":[0,0,0],"posMax":[10,0,0]})",
         {"0 10 0 10 ", "100 110 50 60 ", "200 210 125 135 "}},
        {R"({"followstype":2})", {"0 0 0 0 ", "0 0 0 0 ", "200 200 200 200 "}},
    };
    for (const Case& c : cases) {
        Value definition =
            particle(R"({"delay":0})", R"({"count":4,"isPosAdder":true,"lifeTimeMin":1500,"lifeTimeMax":1500})");
        definition.set("followdata", parseJson(c.follow).value());
        install({{"tail", definition}}, {"tail"});
        auto effect = EffectUtil::addEffect(layer, "hit", 0, 0);
        frame(1);
        auto& node = static_cast<ParticleNode&>(*effect->children()[0]);
        int step = definition["followdata"].i("followstype") == 1 ? 1 : 4;  // a ribbon moves each vertex by itself
        for (int i = 0; i < 3; ++i) {
            effect->x(i * 100);
            std::string xs;
            auto drawable = node.drawable();
            for (int particle = 0; particle < 4; ++particle)
                xs += std::to_string(std::lround(drawable->posAdder->data[particle * step * 3])) + " ";
            EXPECT_EQ(xs, c.places[i]) << c.follow;
            frame(1000);
        }
        effect->removeFromLayer();
    }
}

struct PackageEffects : Pictures {
    PackageEffects() : Pictures(1280, 720) {
        randomRow.seed();  // whatever sparks flew before
        auto pack = readEffectPack(readFile(inBuild("package/assets/effect_simple/effect_win.dat")).value_or(""));
        if (pack) EffectUtil::setObj(*std::move(pack), "");
    }
};

// All of them a quarter of a second after they began, while they move over the ground of the map.
TEST_F(PackageEffects, Look) {
    int i = 0;
    for (auto& [name, particles] : EffectUtil::effdata()) {
        if (name == "xiayu" || name == "dalei") continue;  // they cover the screen
        // Steps and a change of class: sparks like many others.
        if (name.starts_with("1045014") || name == "yxzz") continue;
        EffectUtil::addEffect(engine.eff3d, name, 40 + i % 8 * 155, -2 * (120 + i / 8 * 170));
        ++i;
    }
    for (int frame = 0; frame < 13; ++frame) {
        for (auto* effect : engine.eff3d.objs()) effect->addPosition(5);
        draw(20);
    }
    expectPicture("effects");
}

}  // namespace
