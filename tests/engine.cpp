#include "engine/core/Layer.h"
#include "engine/core/Node3D.h"

#include <gtest/gtest.h>

namespace {

struct Scene : testing::Test {
    ~Scene() override { buryDead(); }
    std::shared_ptr<Scene3D> root = make<Scene3D>();
};

std::string heard;

struct Listening : GameObject3D {
    explicit Listening(const char* called) { name = called; }
    void addedToStage() override { heard += "+" + name; }
    void removedFromStage() override { heard += "-" + name; }
};

TEST_F(Scene, NodesHearOfTheStageBeforeTheirChildrenAndTheLastChildFirst) {
    auto& a = root->add<Listening>("a");
    auto& b = a.add<Listening>("b");
    a.add<Listening>("c");
    EXPECT_EQ(heard, "+a+b+c");
    heard.clear();
    a.add(b.self());  // only moves
    EXPECT_EQ(heard, "");
    EXPECT_EQ(a.getChildIndex(b), 1);
    a.addChildAt(b.self(), 0);
    EXPECT_EQ(heard, "-b+b");
    heard.clear();
    std::shared_ptr<Node3D> kept = a.removeSelf();
    EXPECT_EQ(heard, "-a-c-b");
    EXPECT_EQ(b.parent(), &a) << "below the node that left nothing changes";
    heard.clear();
}

TEST_F(Scene, WhatANodeIsMadeOfReadsBack) {
    auto& node = root->add<GameObject3D>();
    node.setPosition(3, -4, 5);
    node.setRotation(60, -20, 130);
    node.setScale(0.8, 2, -1);
    Components parts = decompose(node.matrix());
    const double expected[] = {3, -4, 5, 60, -20, 130, 0.8, 2, -1};
    for (int i = 0; i < 3; ++i) {
        EXPECT_NEAR(parts.position[i], expected[i], 1e-4);
        EXPECT_NEAR(parts.rotation[i], expected[i + 3], 1e-4);
        EXPECT_NEAR(parts.scale[i], expected[i + 6], 1e-4);
    }
    Matrix3D one = node.matrix() * node.matrix().inverse();
    for (int i = 0; i < 16; ++i) EXPECT_NEAR(one[i], i % 5 == 0, 1e-5);
    node.alpha(0.5);
    EXPECT_EQ(node.color(), 0x7FFFFFFFu);
    node.r(2);
    EXPECT_EQ(node.r(), 1);
}

TEST_F(Scene, LayersKeepTheirObjectsUntilTheseEnd) {
    Layer layer, other;
    root->add(layer.node);
    auto& body = layer.add<GameObject3D>();
    auto& wing = body.add<GameObject3D>();
    EXPECT_EQ(wing.maplayer(), &layer);
    other.add(std::static_pointer_cast<GameObject3D>(wing.self()));
    EXPECT_EQ(wing.parent(), &body) << "it belongs to a layer already";
    wing.removeFromLayer();
    EXPECT_EQ(layer.objs().size(), 1u);
    body.removeSelf();
    buryDead();
    EXPECT_TRUE(layer.objs().empty());
    layer.y(100);
    EXPECT_EQ(layer.node->y(), -100);
}

}  // namespace
