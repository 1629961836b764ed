#include "base/clock.h"
#include "engine/core/Camera3D.h"
#include "engine/core/MeshUtils.h"
#include "engine/core/ProgramSet.h"
#include "engine/sprites/MovieClip3D.h"
#include "log.h"
#include "pictures.h"

namespace {

Pixels redPixels(int size = 8) {
    Pixels pixels{size, size, {}};
    for (int i = 0; i < size * size; ++i) pixels.bytes += "\xff\x01\x01\xff";
    return pixels;
}

// A small screen that a red picture fills. The tests look at the colour in the middle.
struct Textures : Pictures {
    Textures() : Pictures(64, 64) { textures.pushTexture("red", std::make_shared<TextureSet>(redPixels())); }

    Image3D& sprite(const char* key = "red") {
        auto& made = engine.rootmap.node->add<Image3D>(64, 64, 1, 1);
        made.setPosition(32, -32);
        made.loadImage(key);
        return made;
    }
    // The colour in the middle of the screen, 0xRRGGBB.
    uint32_t middle() {
        Pixels pixels = drawnPixels();
        auto pixel = reinterpret_cast<const uint8_t*>(&pixels.bytes[(32 * 64 + 32) * 4]);
        return uint32_t(pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
    }
    static constexpr double longTime = 31000;  // in milliseconds; textures that weren't drawn for so long are deleted
};

struct Hearing : Owner {
    int times = 0;
    void hear() { ++times; }
};

// The graphics device can fail and lose all textures. The next frame notices that and loads them again.
TEST_F(Textures, ComeBackAfterTheDeviceHasGoneWithThem) {
    sprite();
    window.loseContext();
    draw();
    ASSERT_TRUE(window.renewContext());
    engine.instance.restart();
    draw();
    draw();
    EXPECT_EQ(middle(), 0xFF0101u);
}

// Pictures that are transparent, hidden or not on the screen load no textures.
TEST_F(Textures, AreLoadedWhenSomebodySeesThem) {
    auto& picture = sprite();
    picture.a(0.005);
    auto& hidden = sprite("hidden");
    hidden.visible(false);
    auto detached = make<Image3D>();
    detached->loadImage("detached");
    draw();
    EXPECT_TRUE(textures.asked.empty());

    Hearing hearing;
    picture.onComplete(hearing.then(&Hearing::hear));
    picture.a(1);
    draw();
    EXPECT_EQ(middle(), 0xFF0101u) << "an existing texture is shown in the same frame";
    EXPECT_EQ(hearing.times, 1);
    picture.loadImage("red");
    EXPECT_EQ(hearing.times, 2) << "onComplete is also called if nothing must be loaded";

    textures.slow = true;
    picture.loadImage("blue");
    draw();
    EXPECT_EQ(middle(), 0u) << "the previous texture disappears at once";
    picture.loadImage("red");
    draw();
    textures.answer();
    draw();
    EXPECT_EQ(middle(), 0xFF0101u) << "the late answer for the blue texture is ignored";
    picture.loadImage("missing");
    draw();
    textures.answer();
    draw();
    draw();
    EXPECT_TRUE(picture.isLoadErr());
    EXPECT_EQ(std::ranges::count(textures.asked, "missing"), 1);
}

// A reloader for deleted textures. The texture stays empty until the test gives it the pixels.
struct Later : TexReLoader {
    void reload(TextureSet& texture) override {
        ++times;
        waiting = texture.weak_from_this();
    }
    int times = 0;
    std::weak_ptr<TextureSet> waiting;
};

// Textures that weren't drawn for a long time are deleted. When they are seen again they come from their own pixels or
// from a reloader. If that fails, it is tried again after a long time.
TEST_F(Textures, ComeBackAfterTheSweep) {
    auto texture = textures.textures["red"];
    auto reloader = std::make_shared<Later>();
    texture->reloader = reloader;
    auto own = std::make_shared<TextureSet>(redPixels(), "own");
    textures.pushTexture("own", own);
    auto &first = sprite(), &second = sprite("own");
    draw();
    EXPECT_TRUE(texture->data.bytes.empty()) << "the pixels are released, because the reloader can load them again";
    first.visible(false);
    second.visible(false);
    draw(longTime);
    draw(longTime);
    EXPECT_FALSE(texture->ready());
    EXPECT_FALSE(own->ready());

    second.visible(true);
    draw();
    EXPECT_EQ(middle(), 0xFF0101u);
    second.visible(false);
    first.visible(true);
    draw();
    draw();
    EXPECT_EQ(middle(), 0u);
    EXPECT_EQ(reloader->times, 1);
    texture->failed();
    draw();
    EXPECT_EQ(reloader->times, 1) << "a failure isn't repeated at once";
    draw(longTime);
    EXPECT_EQ(reloader->times, 2);
    reloader->waiting.lock()->restore(redPixels());
    draw();
    EXPECT_EQ(middle(), 0xFF0101u);
}

// Textures may be compressed, grey or of any size. Damaged ones draw nothing and are logged.
TEST_F(Textures, HaveManyForms) {
    std::string dxt1("\0\xf8\0\0\0\0\0\0", 8), dxt5 = std::string("\x80\0\0\0\0\0\0\0", 8) + dxt1;
    const std::tuple<const char*, Pixels, uint32_t> cases[] = {
        {"opaque blocks", {4, 4, dxt1, Pixels::DXT1}, 0xFF0000},
        {"blocks", {4, 4, dxt5, Pixels::DXT5}, 0x800000},
        {"grey", {2, 1, "\xff\x40\xff\x40", Pixels::Gray}, 0x404040},
        {"odd size", {3, 1, std::string(12, '\xff')}, 0xFFFFFF},
    };
    auto& picture = sprite("none");
    for (auto& [key, pixels, color] : cases) {
        textures.pushTexture(key, std::make_shared<TextureSet>(pixels, key));
        picture.loadImage(key);
        draw();
        EXPECT_EQ(middle(), color) << key;
    }
    auto atlas = textures.textures["grey"];
    atlas->data.bytes = "\xff\x80\xff\x80";
    picture.loadImage("grey");
    draw();
    EXPECT_EQ(middle(), 0x404040u);
    atlas->needUpload(0, 1);
    draw();
    EXPECT_EQ(middle(), 0x808080u);

    textures.pushTexture("short", std::make_shared<TextureSet>(Pixels{64, 64, "few"}, "short"));
    picture.loadImage("short");
    expectLog("TextureSet: short can't be a texture of 64 x 64 with 3 bytes");
    draw();
    draw();
    EXPECT_EQ(middle(), 0u);
}

// Textures that aren't urgent are uploaded two per frame.
TEST_F(Textures, BackgroundOnesWaitForAFrameWithTime) {
    for (int i = 0; i < 5; ++i) {
        std::string key = std::to_string(i);
        textures.pushTexture(key, std::make_shared<TextureSet>(redPixels(), key, TextureSet::Background));
        sprite(key.c_str());
    }
    auto ready = [&] {
        return std::ranges::count_if(textures.textures, [](auto& pair) { return pair.second->ready(); });
    };
    for (int expected : {2, 4, 5}) {
        draw();
        EXPECT_EQ(ready(), expected);
    }
}

// A plane with a program and an index that may be invalid, as from a damaged file. Such an object must draw nothing,
// log one error, and leave the rest of the frame intact.
struct Broken : Node3D, MaterialBase {
    Broken(const char* fragment, uint16_t index)
        : program("in vec3 xyz; void main() { gl_Position = toScreen(vec4(xyz, 1.0)); }", fragment),
          mesh(MeshUtils::createPlane(1, 1)) {
        material = this;
        drawFlat();
        mesh->indexBufferSet->data[0] = index;
    }
    void draw(Nodes) override {
        if (begin(program)) mesh->draw();
    }
    ProgramSet program;
    MeshUtils::Mesh mesh;
};

// Beside a program that can't be compiled and a mesh with a wrong index, the red picture must still be drawn.
TEST_F(Textures, DamagedMeshesAndProgramsDrawNothing) {
    constexpr const char* green = "out vec4 color; void main() { color = vec4(0.0, 1.0, 0.0, 1.0); }";
    auto& whole = engine.rootmap.node->add<Broken>(green, 0);
    draw();
    EXPECT_EQ(middle(), 0x00FF00u);
    whole.removeSelf();
    expectLog("ProgramSet: expected a program that links");
    expectLog("Drawable3D: expected only indices below 4 for xyz, came 4");
    engine.rootmap.node->add<Broken>("nonsense", 0);
    engine.rootmap.node->add<Broken>(green, 4);
    sprite().setSize(20, 20);
    draw();
    draw();
    EXPECT_EQ(middle(), 0xFF0101u);
}

// The program of a new object is compiled in the background, so that no frame waits for it later.
TEST_F(Textures, ProgramsAreMadeBeforeTheyAreUsed) {
    auto shape = make<Broken>("out vec4 color; void main() { color = vec4(0.0, 1.0, 0.0, 1.0); }", 0);
    for (int frame = 0; frame < 60; ++frame) draw();
    engine.rootmap.node->addChild(shape);
    draw();
    EXPECT_EQ(middle(), 0x00FF00u);
    EXPECT_EQ(ProgramSet::frameUploadCounter, 0) << "this frame has compiled nothing";
}

// The clip has four frames. The digits are the frames that were shown at these times, "e" marks the last one.
TEST_F(Textures, ClipsStepThroughTheirFramesAndMayEndInTheMiddle) {
    struct Clip : MovieClip3D {
        void end() { removeSelf(); }
    };
    auto& clip = engine.root3d.node->add<Clip>();
    std::shared_ptr<Node3D> kept = clip.self();
    clip.setAnimation(4, "red");
    CacheTimer::time = 1000;
    clip.play();
    std::string seen;
    for (int time : {1050, 1100, 1101, 1150, 1300, 1301, 1500, 1700}) {
        CacheTimer::time = time;
        clip.update(time);
        seen += std::to_string(clip.Currframe) + (clip.isEndframe() ? "e" : "");
    }
    EXPECT_EQ(seen,
              "0011223"
              "0e")
        << "one frame at a time, and only when more than its time has passed";

    // The callback at the end may remove the clip. Without any frames it is called as well.
    clip.frameloop = true;
    clip.loopfun = clip.then(&Clip::end);
    clip.setAnimation(0, "");
    clip.play();
    int updates = 0;
    for (; clip.parent() && updates < 100; ++updates) clip.update(CacheTimer::time);
    EXPECT_EQ(updates, 8) << "a clip without frames also reports its end";
    EXPECT_FALSE(clip.isPlaying);
    clip.a(0.5);
    EXPECT_EQ(clip.a(), 0.5);
}

// With too many objects in the world for 300 frames, and with a software renderer, shadows are turned off.
TEST_F(Textures, ShadowsGoWhenTheWorldIsFullForLong) {
    for (size_t i = 0; i < Engine3D::maxNumShadow(); ++i) sprite().setSize(1, 1);
    Engine3D::SHADOWABLE = true;
    draw();
    int frames = 0;
    for (; Engine3D::SHADOWABLE && frames < 1000; ++frames) draw();
    EXPECT_EQ(frames, 301);
    Engine3D::SHADOWABLE = Engine3D::isSoftware = true;
    draw();
    EXPECT_FALSE(Engine3D::SHADOWABLE);
}

// The textures into which the world is drawn must follow the size of the window, at least 32 pixels wide.
TEST_F(Textures, AWindowMayChangeItsSizeAtAnyTime) {
    sprite().setSize(400, 400);
    Engine3D::GRAY = true;
    draw();
    for (int size : {100, 5, 64}) {
        engine.instance.resize(size, size);
        draw();
        EXPECT_EQ(engine.instance.newMapRttW, std::max(32, size));
    }
    Engine3D::GRAY = false;
    draw();
    EXPECT_EQ(middle(), 0xFF0101u);
}

}  // namespace
