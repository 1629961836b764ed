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

thread_local int allocations = 0;  // how often `new` was called on this thread

}  // namespace

// Replaces the global operators `new` and `delete` to count the allocations. The address sanitizer has operators of its
// own, which must not be replaced.
#ifndef __SANITIZE_ADDRESS__
void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void* operator new(size_t size, const std::nothrow_t&) noexcept { return std::malloc(size); }
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
#endif

namespace {

struct Scene : testing::Test {
    ~Scene() override { buryDead(); }
    std::shared_ptr<Scene3D> root = make<Scene3D>();
};

std::string stageEvents;  // "+a" when the node "a" was added to the stage, "-a" when it was removed

struct RecordingNode : GameObject3D {
    explicit RecordingNode(const char* nodeName) { name = nodeName; }
    void addedToStage() override { stageEvents += "+" + name; }
    void removedFromStage() override { stageEvents += "-" + name; }
};

// A node is told that it was added or removed before its children are told. Of several removed children the last one is
// told first.
TEST_F(Scene, NodesHearOfTheStageBeforeTheirChildrenAndTheLastChildFirst) {
    auto& a = root->add<RecordingNode>("a");
    auto& b = a.add<RecordingNode>("b");
    a.add<RecordingNode>("c");
    EXPECT_EQ(stageEvents, "+a+b+c");

    stageEvents.clear();
    a.add(b.self());
    EXPECT_EQ(stageEvents, "") << "the child only moves to the end";
    EXPECT_EQ(a.getChildIndex(b), 1);
    a.addChildAt(b.self(), 0);
    EXPECT_EQ(stageEvents, "-b+b");

    stageEvents.clear();
    std::shared_ptr<Node3D> removed = a.removeSelf();
    EXPECT_EQ(stageEvents, "-a-c-b");
    EXPECT_EQ(b.parent(), &a) << "the removed node keeps its children";
    b.setChildIndex(a, 0);
    EXPECT_EQ(b.numChildren(), 0) << "`a` isn't a child of `b`, so this call does nothing";
    stageEvents.clear();
}

TEST_F(Scene, ChildrenAreSorted) {
    for (int y : {3, 1, 2, 1, 0}) root->add<GameObject3D>().y(y);
    root->sortChildren([](const Node3D& a, const Node3D& b) { return a.y() < b.y(); });
    std::string order;  // the y of each child, and its number in the order of creation
    for (auto& child : root->children())
        order += std::to_string(int(child->y())) + ":" + std::to_string(child->id - root->id) + " ";
    EXPECT_EQ(order, "0:5 1:2 1:4 2:3 3:1 ") << "children with the same y keep their order";
}

// The position, rotation and scale of a node can be computed from its matrix.
TEST_F(Scene, AMatrixGivesBackPositionRotationAndScale) {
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
    Matrix3D identity = node.matrix() * node.matrix().inverse();
    for (int i = 0; i < 16; ++i) {
        bool isOnDiagonal = i % 5 == 0;
        EXPECT_NEAR(identity[i], isOnDiagonal ? 1 : 0, 1e-5);
    }

    // A node also has a colour, whose parts lie between 0 and 1.
    node.alpha(0.5);
    EXPECT_EQ(node.color(), 0x7FFFFFFFu);
    node.r(2);
    EXPECT_EQ(node.r(), 1);
}

// An object on a layer is updated in each frame. It leaves the layer when it is removed from the scene.
TEST_F(Scene, LayersKeepTheirObjectsUntilTheseEnd) {
    Layer layer, other;
    root->add(layer.node);
    auto& body = layer.add<GameObject3D>();
    auto& wing = body.add<GameObject3D>();
    EXPECT_EQ(wing.maplayer(), &layer);
    other.add(std::static_pointer_cast<GameObject3D>(wing.self()));
    EXPECT_EQ(wing.parent(), &body) << "an object that is on a layer can't be added to another one";
    wing.removeFromLayer();
    EXPECT_EQ(layer.objs().size(), 1u);
    body.removeSelf();
    buryDead();
    EXPECT_TRUE(layer.objs().empty());
    layer.y(100);
    EXPECT_EQ(layer.node->y(), -100) << "y grows downwards on a layer, and upwards in the scene";
}

// Returns a list of coordinates or vertex numbers as text, rounded to whole numbers.
template <class List> std::string roundedText(const List& numbers) {
    std::string text;
    for (auto number : numbers) text += std::to_string(std::lround(number)) + " ";
    return text;
}

// Computes the volume of a mesh without holes: the sum of the tetrahedrons between the origin and each triangle.
double volume(const Drawable3D& mesh) {
    double sum = 0;
    const std::vector<uint16_t>& triangles = mesh.indexBufferSet->data;
    auto corner = [&](size_t i) {
        const float* xyz = &mesh.xyz->data[3 * size_t(triangles[i])];
        return Vector3D{xyz[0], xyz[1], xyz[2]};
    };
    for (size_t i = 0; i < triangles.size(); i += 3) sum += dot(corner(i), cross(corner(i + 1), corner(i + 2))) / 6;
    return std::abs(sum);
}

TEST(MeshUtils, MakesWhatParticlesAreMadeOf) {
    auto grid = MeshUtils::createGrid(1, 1, 2, 2), sphere = MeshUtils::createSphere(2, 2);
    EXPECT_EQ(roundedText(grid->xyz->data), "-1 -1 0 1 -1 0 -1 1 0 1 1 0 ");
    EXPECT_EQ(roundedText(sphere->xyz->data), "0 -1 0 0 -1 0 0 -1 0 1 0 0 -1 0 0 1 0 0 0 1 0 0 1 0 0 1 0 ");
    EXPECT_EQ(sphere->indexBufferSet->data.size(), 3u * 8);
    constexpr double expectedVolume = 2 * 4 * 6;  // createCube() gets half of each length
    EXPECT_NEAR(volume(*MeshUtils::createCube(1, 2, 3)), expectedVolume, 1e-3)
        << "a side is missing or turned inside out";
}

// All particles of an effect are drawn as one mesh, which repeats the mesh of a single particle.
TEST(MeshUtils, RepeatsAMeshForManyParticles) {
    auto threePlanes = MeshUtils::mul(*MeshUtils::createPlane(1, 1), 3);
    EXPECT_EQ(roundedText(threePlanes->indexBufferSet->data), "0 1 2 1 3 2 4 5 6 5 7 6 8 9 10 9 11 10 ");
    constexpr int mostVertices = 65536;  // triangles number the vertices with 16 bits
    EXPECT_EQ(MeshUtils::mul(*MeshUtils::createGrid(1, 1, 2, 2), 1000000)->xyz->num(), mostVertices);

    // Each plane has four vertices with four random values. All vertices of a plane have the same values.
    constexpr int values = 4, valuesOfPlane = 4 * values;
    auto random = MeshUtils::computeRandom(*threePlanes, values);
    for (int i = 0; i < 3 * valuesOfPlane; ++i) {
        int firstOfPlane = i / valuesOfPlane * valuesOfPlane;
        EXPECT_EQ(random->data[i], random->data[firstOfPlane + i % values]) << i;
    }
    EXPECT_NE(random->data[0], random->data[valuesOfPlane]);
}

TEST(MeshUtils, MakesRandomDirectionsOfLengthOne) {
    constexpr int count = 40;
    auto cone = MeshUtils::computeConeRandom(count, 2, false, 1), sphere = MeshUtils::computeSphereRandom(count, 1);
    for (size_t i = 0; i < 3 * count; i += 3) {
        EXPECT_NEAR(cone->data[i + 1], 2 / std::sqrt(5.0), 1e-5) << "all lie on a cone, at the same height";
        for (auto& directions : {cone, sphere}) {
            const auto& xyz = directions->data;
            EXPECT_NEAR(std::hypot(xyz[i], xyz[i + 1], xyz[i + 2]), 1, 1e-5);
        }
    }
}

// A frame in which nothing has changed must not allocate memory, because the game draws sixty of them each second.
TEST_F(Interface, AScreenOnWhichNothingHappensAllocatesNothing) {
    for (int i = 0; i < 50; ++i) {
        auto& row = screen.add<UIBase3D>();
        row.y(i * 14);
        row.scrollRect({0, 0, 300, 14});
        row.add<Image>("testui").width(300);
        row.add<TextField>("text " + std::to_string(i), "", 12, 0xFFFFFF);
        row.add<Arc>(6, 6, 0xFFFFFFFF, 0, 0);
    }
    // Textures and shaders are uploaded during the first frames.
    do draw();
    while (TextureSet::frameBmdByteUploadCounter || ProgramSet::frameUploadCounter);
    if (allocations == 0) GTEST_SKIP() << "with the address sanitizer allocations aren't counted";
    allocations = 0;
    engine.update();
    EXPECT_EQ(allocations, 0);
}

// The display for developers shows the frame rate and the memory.
TEST_F(Interface, TellsWhatAFrameCosts) {
    CacheTimer::time = 0;  // a time left over from earlier tests could make a second of 59 frames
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

// The radius and the normals of a mesh, and whether a ray hits it.
TEST(Meshes, AreMeasuredAndMetByRays) {
    auto plane = MeshUtils::createPlane(3, 4);  // a rectangle of 6 by 8 units around the origin
    EXPECT_EQ(MeshUtils::computeRadius(*plane), 5);
    MeshUtils::computeNorm(*plane);
    EXPECT_EQ(plane->norm->data, (std::vector<float>{0, 0, -1, 0, 0, -1, 0, 0, -1, 0, 0, -1}));

    // The plane is moved by 100 to the right. A ray hits it there, and not at its former place.
    Matrix3D moved;
    moved.columns[3] = Vector3D{100, 0, 0, 1};
    const Vector3D forward{0, 0, 1};
    EXPECT_TRUE(MeshUtils::rayMeshTest(*plane, moved, Vector3D{102, 3, -10}, forward));
    EXPECT_FALSE(MeshUtils::rayMeshTest(*plane, moved, Vector3D{2, 3, -10}, forward));

    // Equal vertices are stored once: the fourth vertex here gets the index of the second one.
    Drawable3D mesh;
    MeshUtils::Known knownVertices;
    for (float x : {0.f, 1.f, 2.f, 1.f}) MeshUtils::addVertex(mesh, knownVertices, {x, 0, 0}, {0, 0});
    EXPECT_EQ(mesh.indexBufferSet->data, (std::vector<uint16_t>{0, 1, 2, 1}));
}

}  // namespace
