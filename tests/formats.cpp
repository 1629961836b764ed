#include "base/bytes.h"
#include "base/compress.h"
#include "base/files.h"
#include "clone.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/ATF.h"
#include "engine/io/EffectPack.h"
#include "engine/io/Mesh.h"
#include "engine/io/OnCompFuns.h"
#include "engine/io/ReadObj.h"
#include "engine/io/UiPack.h"

namespace {

// Small files that other programs made.
std::string sample(const std::string& name) {
    auto bytes = readFile(inSources("tests/samples/") + name);
    EXPECT_TRUE(bytes) << name;
    return bytes.value_or("");
}

Pixels paint(int width, int height, const std::function<std::array<int, 4>(int x, int y)>& colour) {
    Pixels pixels{width, height};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            for (int part : colour(x, y)) pixels.bytes += static_cast<char>(part);
    return pixels;
}

std::string pixelAt(const Pixels& pixels, int x, int y) {
    return pixels.bytes.substr(static_cast<size_t>(y * pixels.width + x) * 4, 4);
}

const Pixels red = paint(2, 2, [](int, int) { return std::array{255, 0, 0, 255}; });

TEST(Formats, AnObjectFileReadsTheSameInAllItsForms) {
    Value plain = readOBJ(sample("obj_plain.liz"));
    EXPECT_EQ(plain["basedata"].s("diffuseTex"), "a.png");
    EXPECT_EQ(readOBJ(sample("obj_tagged.liz")), plain);
    EXPECT_EQ(readOBJ(sample("obj_deflated.liz")), plain);
    for (ObjForm form : {ObjForm::Tagged, ObjForm::Plain, ObjForm::Deflated})
        EXPECT_EQ(readOBJ(writeOBJ(plain, form)), plain);
    Value list = std::vector<Value>{1, "a"};
    EXPECT_EQ(readOBJ(writeOBJ(list)), list);
    EXPECT_TRUE(readOBJ(sample("obj_deflated.liz").substr(0, 100)).isNull());
}

TEST(Formats, TexturesComePlainOrWrapped) {
    for (const char* name : {"plain.atf", "wrapped.atf"}) {
        std::string bytes = OnCompFuns::doAtf(sample(name));
        auto pixels = readATF(bytes);
        ASSERT_TRUE(pixels) << name;
        EXPECT_EQ(pixels->width, 2);
        EXPECT_EQ(pixels->bytes, red.bytes) << name;
        EXPECT_EQ(OnCompFuns::doAtf(bytes), bytes) << "a kept file goes through it again";
    }
    Pixels odd = paint(3, 5, [](int x, int y) { return std::array{x, y, 7, 255}; });
    auto read = readATF(OnCompFuns::doAtf(OnCompFuns::unDoAtf(writeATF(odd))));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->width, 4);
    EXPECT_EQ(read->height, 8);
    EXPECT_EQ(pixelAt(*read, 2, 4), pixelAt(odd, 2, 4));
    EXPECT_EQ(pixelAt(*read, 3, 4), std::string(4, '\0'));
    std::string picture = encodePng(red), head = writeATF(red).substr(0, 16);
    auto packed = readATF(head + bigEndian(picture.size()) + picture);
    ASSERT_TRUE(packed) << "colours may be packed as a picture";
    EXPECT_EQ(packed->bytes, red.bytes);
    Pixels blocks{8, 4, std::string(32, 'b'), Pixels::DXT5};
    EXPECT_EQ(readATF(writeATF(blocks))->bytes, blocks.bytes);
}

TEST(Formats, ATextureWithALengthThatLiesIsRefused) {
    std::string whole = sample("plain.atf");
    for (size_t size = 0; size < 36; ++size) EXPECT_FALSE(readATF(whole.substr(0, size))) << size;
    struct {
        const char* name;
        size_t at;
        char byte;
    } cases[] = {{"wider than it is", 13, 2}, {"wider than can be", 13, 31},       {"negative", 14, '\xF0'},
                 {"cube map", 12, '\x81'},    {"a form that nobody knows", 12, 7}, {"longer", 19, 17}};
    for (const auto& c : cases) {
        std::string damaged = whole;
        damaged[c.at] = c.byte;
        EXPECT_FALSE(readATF(damaged)) << c.name;
    }
}

TEST(Formats, PicturesAreKnownByWhatTheyHold) {
    Pixels faded = paint(16, 8, [](int x, int y) { return std::array{200, 100, 50, x < 8 ? 255 : y * 10}; });
    std::string problem;
    EXPECT_EQ(decodePicture(encodePng(faded), problem)->bytes, faded.bytes);
    std::string jpeg = AlphaJpg::encode(faded, 95);
    auto read = decodePicture(jpeg, problem);
    ASSERT_TRUE(read) << problem;
    EXPECT_NEAR(static_cast<uint8_t>(pixelAt(*read, 3, 3)[0]), 200, 3);
    EXPECT_EQ(pixelAt(*read, 12, 5)[3], 50);
    EXPECT_EQ(problem, "");

    for (const char* name : {"plain.wdp", "alpha.wdp"}) {
        auto xr = decodePicture(sample(name), problem);
        ASSERT_TRUE(xr) << name << ": " << problem;
        EXPECT_EQ(xr->width, 17);
        EXPECT_EQ(pixelAt(*xr, 0, 0), std::string("\x1e\x14\x0a") + (name[0] == 'a' ? "\x28" : "\xff")) << name;
        EXPECT_EQ(pixelAt(*xr, 16, 1), "\x32\x64\xc8\xff") << name;
    }
}

TEST(Formats, DamagedPicturesSayWhy) {
    Pixels faded = paint(16, 8, [](int x, int) { return std::array{200, 100, 50, x * 16}; });
    std::string problem, jpeg = AlphaJpg::encode(faded, 95), png = encodePng(faded);
    std::string noAlpha = jpeg;
    std::fill(noAlpha.end() - 20, noAlpha.end() - 8, '\xEE');
    EXPECT_EQ(pixelAt(*decodePicture(noAlpha, problem), 0, 0)[3], '\xFF') << "rather opaque than noise";
    EXPECT_EQ(problem, "its alpha is damaged");
    for (const std::string& bytes : {std::string(), std::string("<html>"), png.substr(0, 60), jpeg.substr(0, 100),
                                     jpeg.substr(0, jpeg.find("\xff\xd9") - 4), sample("plain.wdp").substr(0, 60),
                                     sample("plain.wdp").substr(0, 200)}) {
        problem.clear();
        EXPECT_FALSE(decodePicture(bytes, problem)) << bytes.size();
        EXPECT_NE(problem, "");
    }
}

TEST(Formats, MeshesDropTrianglesThatNameWhatIsNotThere) {
    auto mesh = JSONModelDecoder(readOBJ(sample("mesh.dat")));
    ASSERT_TRUE(mesh);
    EXPECT_EQ(mesh->xyz->data, (std::vector<float>{0, 0, 0, 1, 0, 0, 0, 1, 0}));
    EXPECT_EQ(mesh->indexBufferSet->data, (std::vector<uint16_t>{0, 1, 2}));

    const char* part = R"("v":[0,0,0,1,1,1,2,2,2],"vt":[0,0,1,1,2,2],"va":[5,6,7],"f":[[0,0,0],[1,1,1],[2,2,0])";
    auto corners = [&](const std::string& magic, const std::string& more) {
        return JSONModelDecoder(*parseJson(R"({"magic":")" + magic + R"(","mesh":[{},{)" + part + more + "]}]}"));
    };
    EXPECT_EQ(corners("m3", "")->color->data, (std::vector<float>{5, 6, 5}));
    EXPECT_EQ(corners("m4", "")->color->data, (std::vector<float>{5, 6, 7}));
    EXPECT_EQ(corners("m4", ",[0,0],[1,1],[3,0]")->indexBufferSet->data.size(), 3u);
    auto streams = JSONModelDecoder(*parseJson("[[0,0,0,1,1,1],[0,0],[1,2],[0,1,0, 0,1,2, 0,-1,1]]"));
    EXPECT_EQ(streams->indexBufferSet->data, (std::vector<uint16_t>{0, 1, 0}));
    EXPECT_EQ(streams->uv->data.size(), 4u);
    EXPECT_FALSE(JSONModelDecoder({}));

    MeshVertex triangle[] = {{0, 0, 0, 0, 0, 1}, {1, 0, 0, 1, 0, 2}, {0, 1, 0, 0, 1, 3}};
    EXPECT_EQ(JSONModelDecoder(writeMesh(triangle))->color->data, (std::vector<float>{1, 2, 3}));
}

TEST(Formats, PacksOfTheInterface) {
    auto pack = readUiPack(sample("ui_android.dat"));
    ASSERT_TRUE(pack);
    EXPECT_EQ(pack->images.at("comp/ok.png").w, 2);
    EXPECT_TRUE(readATF(pack->atlases.at(pack->images.at("comp/ok.png").u).texture.view()));
    EXPECT_EQ(readOBJ(writeUiPack(*pack)), readOBJ(sample("ui_android.dat")));
    EXPECT_FALSE(readUiPack("<html>"));

    auto layouts = readLayoutPack(sample("ui_xml.dat"));
    ASSERT_TRUE(layouts);
    EXPECT_TRUE(layouts->at("test/denglu.xml").starts_with("<Dialog>"));
    EXPECT_EQ(readLayoutPack(writeLayoutPack(*layouts)), layouts);

    auto list = readUnpackList(sample("unpack.json"));
    ASSERT_TRUE(list);
    EXPECT_EQ(list->at("icon/a.png").textureWidth, 128);
    EXPECT_EQ(writeUnpackList(*list), R"({"icon/a.png":[80,80,128,128]})");
}

TEST(Formats, PackOfTheEffects) {
    auto pack = readEffectPack(sample("effect_win.dat"));
    ASSERT_TRUE(pack);
    EXPECT_EQ(pack->eff.at("demo"), std::vector<std::string>{"p1"});
    EXPECT_EQ(pack->part.at("p1")["basedata"].i("count"), 4);
    EXPECT_TRUE(readATF(pack->texture.at("a.png")));
    EXPECT_EQ(pack->shader.at("basic").vertex, "// vertex");
    EXPECT_EQ(pack->shader.at("basic").attributes.at(2), "random");
    EXPECT_EQ(readOBJ(writeEffectPack(*pack)), readOBJ(sample("effect_win.dat")));
}

}  // namespace
