#include "base/clock.h"
#include "engine/core/MeshUtils.h"
#include "engine/sprites/Arc.h"
#include "engine/sprites/Lights2D.h"
#include "engine/sprites/LowHPEffect.h"
#include "engine/sprites/Mesh.h"
#include "engine/sprites/MovieClip3D.h"
#include "pictures.h"

namespace {

// A picture of a figure with a red hat, a blue coat and white feet on a transparent ground. It looks different upside
// down and mirrored.
Pixels figure() {
    constexpr const char* rows[] = {"...rrrr.", "..rrrrrr", "..gggg..", ".gbggbg.", ".gggggg.", "..gggg..",
                                    ".bbbbbbb", "bbbbbbb.", "b.bbbb..", "..bbbb..", "..bbbb..", "..b..b..",
                                    "..b..b..", "..b..b..", ".ww.ww..", ".ww.ww.."};
    Pixels pixels{32, 64, {}};
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 32; ++x) {
            char c = rows[y / 4][x / 4];
            const char color[] = {c == 'r' || c == 'g' || c == 'w' ? '\xe0' : '\x20',
                                  c == 'g' || c == 'w' ? '\xd0' : '\x20', c == 'b' || c == 'w' ? '\xe0' : '\x20',
                                  c == '.' ? '\0' : '\xff'};
            pixels.bytes.append(color, 4);
        }
    return pixels;
}

// A picture of a window's ground: a frame of 8 pixels around a pattern.
Pixels plate() {
    Pixels pixels{32, 32, {}};
    for (int y = 0; y < 32; ++y)
        for (int x = 0; x < 32; ++x) {
            bool isEdge = std::min({x, y, 31 - x, 31 - y}) < 4;
            bool isCorner = std::min(x, 31 - x) < 8 && std::min(y, 31 - y) < 8;
            pixels.bytes += isCorner      ? "\xff\xc0\x20\xff"
                            : isEdge      ? "\x80\x50\x10\xff"
                            : (x ^ y) & 4 ? "\x30\x40\x60\xff"
                                          : "\x28\x34\x50\xff";
        }
    return pixels;
}

struct Sprites : Pictures {
    explicit Sprites(int width = 320, int height = 180) : Pictures(width, height) {
        textures.pushTexture("figure", std::make_shared<TextureSet>(figure()));
        textures.pushTexture("plate", std::make_shared<TextureSet>(plate()));
    }
    // Covers the world with plates, so that transparent parts and shadows can be seen on them.
    void floor() {
        for (int i = 0; i < 60; ++i) {
            auto& tile = engine.rootmap.node->add<Image3D>(32, 32, 1, 1);
            tile.setPosition(16 + 32 * (i % 10), -16 - 32 * (i / 10));
            tile.loadImage("plate");
        }
    }
    // Adds an empty object to the world. `x` and `y` are pixels from the upper left corner.
    GameObject3D& body(double x, double y) {
        auto& node = engine.root3d.add<GameObject3D>();
        node.setPosition(x, -2 * y);
        return node;
    }
    // Adds a figure that stands on this point.
    Image3D& figureAt(double x, double y) {
        auto& sprite = body(x, y).add<Image3D>();
        sprite.y(64);
        sprite.loadImage("figure");
        return sprite;
    }
    // Adds a picture to the interface.
    Image3D& icon(double x, double y, const char* key = "figure") {
        auto& sprite = screen.add<Image3D>(0, 0, 1, -1);
        sprite.offsetX = sprite.offsetY = 0;
        sprite.x(x);
        sprite.y(y);
        sprite.loadImage(key);
        return sprite;
    }
    // Draws several frames, because arcs are created only in a frame that has time for them.
    void drawAll() {
        for (int i = 0; i < 3; ++i) draw();
    }
    GameObject3D& makeScreen() {
        auto& made = engine.newui2.add<GameObject3D>();
        made.passIndex = 1;
        return made;
    }
    GameObject3D& screen = makeScreen();
};

// Draws figures with all properties: shadow, colour, transparency, grey, blending, mirrored and with a part of the
// texture.
TEST_F(Sprites, LookAsTheyAreTold) {
    floor();
    Engine3D::SHADOWABLE = true;
    figureAt(30, 80).shadow = true;
    figureAt(70, 80).color(0xFFFF8080);
    figureAt(110, 80).a(0.4);
    figureAt(150, 80).gray = true;
    figureAt(190, 80).setBlendMode("add");
    figureAt(230, 80).imageScaleX = -1;
    figureAt(280, 80).defuv = Uv{1, 0.25, 0, 0};

    // Hands of a clock, which turn about their lower end as in the windows of the game.
    for (int angle : {0, 90, 135}) {
        auto& middle = screen.add<GameObject3D>();
        middle.setPosition(45, 145);
        middle.rotationZ(angle - 180);
        auto& hand = middle.add<Image3D>(16, 32, 1, -1);
        hand.loadImage("figure");
        hand.rotationAble = true;
        hand.offsetX = -0.5;
        hand.offsetY = -1;
    }

    // A window's ground in nine parts: the corners keep their size when the window is larger.
    auto& window = icon(100, 110, "plate");
    window.subimgs = {{0, 0, 8, 8, 0, 0, 8, 8},   {8, 0, 84, 8, 8, 0, 16, 8},   {92, 0, 8, 8, 24, 0, 8, 8},
                      {0, 8, 8, 34, 0, 8, 8, 16}, {8, 8, 84, 34, 8, 8, 16, 16}, {92, 8, 8, 34, 24, 8, 8, 16},
                      {0, 42, 8, 8, 0, 24, 8, 8}, {8, 42, 84, 8, 8, 24, 16, 8}, {92, 42, 8, 8, 24, 24, 8, 8}};
    icon(250, 110).setSize(16, 32);
    draw();
    expectPicture("sprites");
}

// A list with a clipped row, and a ring with a mask.
TEST_F(Sprites, AreClippedAndMasked) {
    floor();
    auto& list = screen.add<GameObject3D>();
    list.setPosition(20, 20);
    list.scrollRect({0, 0, 120, 60});
    auto& item = list.add<GameObject3D>();
    item.setPosition(60, 30);
    item.scrollRect({0, 0, 100, 20});
    for (auto [parent, x] : {std::pair{&list, 0.0}, {&item, 10.0}}) {
        auto& sprite = parent->add<Image3D>(100, 100, 1, -1);
        sprite.offsetX = sprite.offsetY = 0;
        sprite.x(x);
        sprite.loadImage("figure");
        if (parent == &item) sprite.gray = true;
    }
    auto& ring = screen.add<GameObject3D>();
    ring.setPosition(240, 90);
    auto shape = make<MaskArc>(60, 60, 0xB2000000, 0, 0);
    shape->arcRotation = -45;
    shape->arcRange = 90;
    ring.add(shape);
    ring.mask(shape);
    auto& inside = ring.add<Image3D>(140, 140, 1, -1);
    inside.loadImage("plate");
    icon(150, 110);  // this one is drawn after them, and must be complete
    drawAll();
    expectPicture("clips");
}

// Draws arcs of six sizes over pictures, a ring, and a ball with the texture of a mesh.
TEST_F(Sprites, ArcsAndMeshesHaveAShapeOfTheirOwn) {
    for (int i = 0; i < 6; ++i) {
        icon(10 + 50 * i, 20, "plate").setSize(44, 44);
        auto& arc = screen.add<Arc>(20, 20, 0, 0xB2000000, 0);
        arc.setPosition(32 + 50 * i, 42);
        arc.arcRange = i * 36;
        arc.arcRotation = arc.arcRange - 90;
    }
    screen.add<Arc>(60, 20, 0xFFFF0000, 0xFF00FF00, 0x400000FF).setPosition(160, 130);
    auto& ball = body(50, 130).add<Mesh>(MeshUtils::createSphere(12, 12, 30, 60, 30));
    ball.rotationZ(30);
    drawAll();
    expectPicture("shapes");
}

// GRAY turns the world grey, and COLOR_UI gives the interface other colours.
TEST_F(Sprites, TheWorldTurnsGreyUnderAColouredInterface) {
    floor();
    figureAt(100, 100);
    auto& plate = body(200, 100).add<Image3D>();
    plate.passIndex = 1;  // belongs to the world, but is drawn with the interface
    plate.loadImage("figure");
    icon(250, 20).a(0.5);
    Engine3D::GRAY = true;
    draw();
    expectPicture("grey_world");
    Engine3D::GRAY = false;
    Engine3D::COLOR_UI = true;
    draw();
    expectPicture("coloured_interface");
    Engine3D::COLOR_UI = false;
}

// Lights and the red edge that warns of low health are drawn over the world, but not over the interface.
TEST_F(Sprites, LightsAndTheEdgeOfLowHealthLieOverTheWorld) {
    floor();
    auto light = make<Light2D>();
    light->distance = 150;
    light->setPosition(110, -2 * 90);
    engine.light2d->addLight(light);
    engine.lowHpEffect->visible(true);
    icon(280, 10);
    CacheTimer::time = 400 * 3.14159265 / 2 - 20;  // the red edge pulsates, and is brightest now
    draw();
    expectPicture("overlays");
    engine.dispose();
    EXPECT_TRUE(engine.light2d->lights().empty()) << "a remaining light would darken the login screen";
}

// Divides two pictures into squares of `size` pixels and compares the average colours. Returns the largest difference,
// from 0 to 255.
double difference(const Pixels& a, const Pixels& b, int size) {
    double largest = 0;
    for (int top = 0; top + size <= a.height; top += size)
        for (int left = 0; left + size <= a.width; left += size) {
            double sums[3] = {};
            for (int y = top; y < top + size; ++y)
                for (int i = (y * a.width + left) * 4, end = i + size * 4; i < end; ++i)
                    if (i % 4 < 3) sums[i % 4] += uint8_t(a.bytes[i]) - uint8_t(b.bytes[i]);
            for (double sum : sums) largest = std::max(largest, std::abs(sum) / (size * size));
        }
    return largest;
}

struct LargeScreen : Sprites {
    LargeScreen() : Sprites(1920, 1080) {
        engine.instance.cameraResizeScaleX = engine.instance.cameraResizeScaleY = 1024.0 / 1920;
        engine.instance.resize(1920, 1080);
    }
};

// The player chooses how fine the world is drawn. It may look softer, but must not move or change its colours.
TEST_F(LargeScreen, ACoarserWorldLooksTheSame) {
    floor();
    figureAt(100, 100).shadow = true;
    figureAt(150, 100).setBlendMode("add");
    figureAt(200, 100).a(0.5);
    auto& clipped = body(250, 100);
    clipped.scrollRect({-20, 0, 40, 60});
    auto& sprite = clipped.add<Image3D>();
    sprite.loadImage("figure");
    icon(300, 20).a(0.5);
    engine.instance.mapRttScale = 1.875;
    draw();
    EXPECT_FALSE(engine.instance.isMapRtt);
    Pixels fine = drawnPixels();
    engine.instance.mapRttScale = 1.25;
    draw();
    EXPECT_TRUE(engine.instance.isMapRtt);
    EXPECT_EQ(engine.instance.newMapRttW, 1280);
    Pixels coarse = drawnPixels();
    EXPECT_LT(difference(fine, coarse, 20), 8);
    EXPECT_NE(fine.bytes, coarse.bytes);
}

}  // namespace
