#include "app/developers/Stats.h"
#include "base/clock.h"
#include "engine/core/Layer.h"
#include "engine/core/MeshUtils.h"
#include "engine/core/Node3D.h"
#include "engine/core/ProgramSet.h"
#include "engine/sprites/Arc.h"
#include "engine/text/TextField.h"
#include "interface.h"
#include "velm/Image.h"

#include <gtest/gtest.h>

namespace {

thread_local int allocations = 0;

}  // namespace

#ifndef __SANITIZE_ADDRESS__  // which has its own
void* operator new(size_t size) {
    ++allocations;
    if (void* made = std::malloc(size)) return made;
    throw std::bad_alloc();
}
void* operator new(size_t size, const std::nothrow_t&) noexcept { return std::malloc(size); }
void operator delete(void* gone) noexcept { std::free(gone); }
void operator delete(void* gone, size_t) noexcept { std::free(gone); }
#endif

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
    b.setChildIndex(a, 0);
    EXPECT_EQ(b.numChildren(), 0) << "no child can be moved where there is none";
    heard.clear();
}

TEST_F(Scene, ChildrenAreSorted) {
    for (int y : {3, 1, 2, 1, 0}) root->add<GameObject3D>().y(y);
    root->sortChildren([](const Node3D& a, const Node3D& b) { return a.y() < b.y(); });
    std::string order;
    for (auto& child : root->children())
        order += std::to_string(int(child->y())) + ":" + std::to_string(child->id - root->id) + " ";
    EXPECT_EQ(order, "0:5 1:2 1:4 2:3 3:1 ");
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

// Positions or triangles in whole numbers.
template <class List> std::string digits(const List& list) {
    std::string all;
    for (auto number : list) all += std::to_string(std::lround(number)) + " ";
    return all;
}

// Of a mesh without holes.
double volume(const Drawable3D& mesh) {
    double all = 0;
    const std::vector<uint16_t>& triangles = mesh.indexBufferSet->data;
    auto place = [&](size_t i) {
        const float* xyz = &mesh.xyz->data[3 * size_t(triangles[i])];
        return Vector3D{xyz[0], xyz[1], xyz[2]};
    };
    for (size_t i = 0; i < triangles.size(); i += 3) all += dot(place(i), cross(place(i + 1), place(i + 2))) / 6;
    return std::abs(all);
}

TEST(MeshUtils, MakesWhatParticlesAreMadeOf) {
    auto grid = MeshUtils::createGrid(1, 1, 2, 2), sphere = MeshUtils::createSphere(2, 2);
    EXPECT_EQ(digits(grid->xyz->data), "-1 -1 0 1 -1 0 -1 1 0 1 1 0 ");
    EXPECT_EQ(digits(sphere->xyz->data), "0 -1 0 0 -1 0 0 -1 0 1 0 0 -1 0 0 1 0 0 0 1 0 0 1 0 0 1 0 ");
    EXPECT_EQ(sphere->indexBufferSet->data.size(), 3u * 8);
    EXPECT_NEAR(volume(*MeshUtils::createCube(1, 2, 3)), 48, 1e-3) << "a side has a hole";
    auto many = MeshUtils::mul(*MeshUtils::createPlane(1, 1), 3);
    EXPECT_EQ(digits(many->indexBufferSet->data), "0 1 2 1 3 2 4 5 6 5 7 6 8 9 10 9 11 10 ");
    EXPECT_EQ(MeshUtils::mul(*grid, 1000000)->xyz->num(), 65536) << "as many as can be named";

    auto random = MeshUtils::computeRandom(*many, 4);
    for (int i = 0; i < 12 * 4; ++i) EXPECT_EQ(random->data[i], random->data[i / 16 * 16 + i % 4]) << i;
    EXPECT_NE(random->data[0], random->data[16]);
    auto cone = MeshUtils::computeConeRandom(40, 2, false, 1), ball = MeshUtils::computeSphereRandom(40, 1);
    for (size_t i = 0; i < 120; i += 3) {
        EXPECT_NEAR(cone->data[i + 1], 2 / std::sqrt(5.0), 1e-5);
        for (auto& stream : {cone, ball})
            EXPECT_NEAR(std::hypot(stream->data[i], stream->data[i + 1], stream->data[i + 2]), 1, 1e-5);
    }
}

TEST_F(Interface, AScreenOnWhichNothingHappensAllocatesNothing) {
    for (int i = 0; i < 50; ++i) {
        auto& row = screen.add<UIBase3D>();
        row.y(i * 14);
        row.scrollRect({0, 0, 300, 14});
        row.add<Image>("testui").width(300);
        row.add<TextField>("text " + std::to_string(i), "", 12, 0xFFFFFF);
        row.add<Arc>(6, 6, 0xFFFFFFFF, 0, 0);
    }
    do draw();
    while (TextureSet::frameBmdByteUploadCounter || ProgramSet::frameUploadCounter);  // some wait for others
    if (allocations == 0) GTEST_SKIP() << "they aren't counted";
    allocations = 0;
    engine.update();
    EXPECT_EQ(allocations, 0);
}

TEST_F(Interface, TellsWhatAFrameCosts) {
    CacheTimer::time = 0;  // else it depends on earlier tests whether the second has 59 frames
    auto& stats = UI3D::main().add<Stats>();
    auto& lines = static_cast<TextField&>(*stats.getChildAt(1));
    frame();
    EXPECT_NE(lines.text().find("\nfps : 0 / 60\n"), std::string::npos);
    frame(62);
    std::string text = lines.text();
    EXPECT_TRUE(text.starts_with("num : ")) << text;
    EXPECT_NE(text.find("\nrtt : true_1024_576_1\nori : landscape\nlev : 2高端\nfps : 60 / 60\nmem : "), text.npos)
        << text;
}

TEST(Meshes, AreMeasuredAndMetByRays) {
    auto plane = MeshUtils::createPlane(3, 4);
    EXPECT_EQ(MeshUtils::computeRadius(*plane), 5);
    MeshUtils::computeNorm(*plane);
    EXPECT_EQ(plane->norm->data, (std::vector<float>{0, 0, -1, 0, 0, -1, 0, 0, -1, 0, 0, -1}));
    Matrix3D aside;
    aside.columns[3] = Vector3D{100, 0, 0, 1};
    const Vector3D ahead{0, 0, 1};
    EXPECT_TRUE(MeshUtils::rayMeshTest(*plane, aside, Vector3D{102, 3, -10}, ahead));
    EXPECT_FALSE(MeshUtils::rayMeshTest(*plane, aside, Vector3D{2, 3, -10}, ahead));
    Drawable3D made;
    MeshUtils::Known known;
    for (float x : {0.f, 1.f, 2.f, 1.f}) MeshUtils::addVertex(made, known, {x, 0, 0}, {0, 0});
    EXPECT_EQ(made.indexBufferSet->data, (std::vector<uint16_t>{0, 1, 2, 1}));
}

}  // namespace
