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

// Reads a small file that wasn't written by this game's own code, so reader and writer can't make the same mistake.
std::string sample(const std::string& name) {
    auto bytes = readFile(inSources("tests/samples/") + name);
    EXPECT_TRUE(bytes) << name;
    return bytes.value_or("");
}

// Makes a picture. `colour` returns the red, green, blue and alpha of a pixel.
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

// An object file (.liz) can be plain, compressed, or have type tags.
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

// Texture files on the server are compressed. doAtf() decompresses them.
TEST(Formats, TexturesComePlainOrWrapped) {
    for (const char* name : {"plain.atf", "wrapped.atf"}) {
        std::string bytes = OnCompFuns::doAtf(sample(name));
        auto pixels = readATF(bytes);
        ASSERT_TRUE(pixels) << name;
        EXPECT_EQ(pixels->width, 2);
        EXPECT_EQ(pixels->bytes, red.bytes) << name;
        EXPECT_EQ(OnCompFuns::doAtf(bytes), bytes) << "a file that isn't compressed stays the same";
    }
}

TEST(Formats, TexturesCanBeWrittenAndReadAgain) {
    // Width and height grow to powers of two, and the new pixels are transparent.
    Pixels odd = paint(3, 5, [](int x, int y) { return std::array{x, y, 7, 255}; });
    auto enlarged = readATF(OnCompFuns::doAtf(OnCompFuns::unDoAtf(writeATF(odd))));
    ASSERT_TRUE(enlarged);
    EXPECT_EQ(enlarged->width, 4);
    EXPECT_EQ(enlarged->height, 8);
    EXPECT_EQ(pixelAt(*enlarged, 2, 4), pixelAt(odd, 2, 4));
    EXPECT_EQ(pixelAt(*enlarged, 3, 4), std::string(4, '\0'));

    // The pixels can be stored as a PNG.
    std::string png = encodePng(red), head = writeATF(red).substr(0, 16);
    auto packed = readATF(head + bigEndian(png.size()) + png);
    ASSERT_TRUE(packed);
    EXPECT_EQ(packed->bytes, red.bytes);

    // Pixels that are compressed for the GPU stay compressed.
    Pixels compressed{8, 4, std::string(32, 'b'), Pixels::DXT5};
    EXPECT_EQ(readATF(writeATF(compressed))->bytes, compressed.bytes);
}

// Damaged files: the end is missing, or the head announces something that doesn't fit the content.
TEST(Formats, ATextureWithALengthThatLiesIsRefused) {
    std::string intact = sample("plain.atf");
    for (size_t size = 0; size < 36; ++size) EXPECT_FALSE(readATF(intact.substr(0, size))) << size;
    // In each case one byte of the intact file is replaced.
    struct {
        const char* name;
        size_t position;
        char byte;
    } cases[] = {{"wider than its pixels", 13, 2}, {"wider than possible", 13, 31}, {"negative height", 14, '\xF0'},
                 {"a cube map", 12, '\x81'},       {"an unknown format", 12, 7},    {"longer than the file", 19, 17}};
    for (const auto& c : cases) {
        std::string damaged = intact;
        damaged[c.position] = c.byte;
        EXPECT_FALSE(readATF(damaged)) << c.name;
    }
}

// decodePicture() recognises PNG, JPEG with an alpha channel, and JPEG XR (.wdp) by the first bytes.
TEST(Formats, PicturesAreKnownByWhatTheyHold) {
    Pixels picture = paint(16, 8, [](int x, int y) { return std::array{200, 100, 50, x < 8 ? 255 : y * 10}; });
    std::string problem;
    EXPECT_EQ(decodePicture(encodePng(picture), problem)->bytes, picture.bytes);

    auto fromJpeg = decodePicture(AlphaJpg::encode(picture, 95), problem);
    ASSERT_TRUE(fromJpeg) << problem;
    EXPECT_NEAR(static_cast<uint8_t>(pixelAt(*fromJpeg, 3, 3)[0]), 200, 3);
    EXPECT_EQ(pixelAt(*fromJpeg, 12, 5)[3], 50) << "alpha is kept exactly";
    EXPECT_EQ(problem, "");

    struct {
        const char *name, *firstPixel;
    } samples[] = {{"plain.wdp", "\x1e\x14\x0a\xff"}, {"alpha.wdp", "\x1e\x14\x0a\x28"}};
    for (const auto& [name, firstPixel] : samples) {
        auto fromJpegXr = decodePicture(sample(name), problem);
        ASSERT_TRUE(fromJpegXr) << name << ": " << problem;
        EXPECT_EQ(fromJpegXr->width, 17);
        EXPECT_EQ(pixelAt(*fromJpegXr, 0, 0), firstPixel) << name;
        EXPECT_EQ(pixelAt(*fromJpegXr, 16, 1), "\x32\x64\xc8\xff") << name;
    }
}

// decodePicture() returns nothing for a damaged file, and sets `problem` to the reason.
TEST(Formats, DamagedPicturesSayWhy) {
    Pixels picture = paint(16, 8, [](int x, int) { return std::array{200, 100, 50, x * 16}; });
    std::string problem, jpeg = AlphaJpg::encode(picture, 95), png = encodePng(picture);

    // The alpha channel lies behind the JPEG. If it is damaged, the picture is opaque.
    std::string damagedAlpha = jpeg;
    std::fill(damagedAlpha.end() - 20, damagedAlpha.end() - 8, '\xEE');
    EXPECT_EQ(pixelAt(*decodePicture(damagedAlpha, problem), 0, 0)[3], '\xFF');
    EXPECT_EQ(problem, "its alpha is damaged");

    // Files with any other damage can't be read at all.
    std::string jpegWithoutEnd = jpeg.substr(0, jpeg.find("\xff\xd9") - 4);
    for (const std::string& bytes :
         {std::string(), std::string("<html>"), png.substr(0, 60), jpeg.substr(0, 100), jpegWithoutEnd,
          sample("plain.wdp").substr(0, 60), sample("plain.wdp").substr(0, 200)}) {
        problem.clear();
        EXPECT_FALSE(decodePicture(bytes, problem)) << bytes.size();
        EXPECT_NE(problem, "");
    }
}

// The triangles of a mesh refer to positions by their indexes. Triangles with an index that doesn't exist are left out.
TEST(Formats, MeshesDropTrianglesThatNameWhatIsNotThere) {
    auto mesh = JSONModelDecoder(readOBJ(sample("mesh.dat")));
    ASSERT_TRUE(mesh);
    EXPECT_EQ(mesh->xyz->data, (std::vector<float>{0, 0, 0, 1, 0, 0, 0, 1, 0}));
    EXPECT_EQ(mesh->indexBufferSet->data, (std::vector<uint16_t>{0, 1, 2}));

    // In the JSON form a mesh has three positions ("v"), three texture coordinates ("vt") and three colours ("va").
    const std::string lists = R"("v":[0,0,0,1,1,1,2,2,2],"vt":[0,0,1,1,2,2],"va":[5,6,7])";
    // Each corner of a triangle is a list of indexes: of its position, of its texture coordinates and of its colour.
    const std::string triangle = "[0,0,0],[1,1,1],[2,2,0]", triangleWithMissingPosition = "[0,0],[1,1],[3,0]";
    auto decode = [&](const std::string& version, const std::string& corners) {
        std::string part = "{" + lists + R"(,"f":[)" + corners + "]}";
        return JSONModelDecoder(*parseJson(R"({"magic":")" + version + R"(","mesh":[{},)" + part + "]}"));
    };
    EXPECT_EQ(decode("m3", triangle)->color->data, (std::vector<float>{5, 6, 5}))
        << "the third corner has the colour 0 of the list";
    EXPECT_EQ(decode("m4", triangle)->color->data, (std::vector<float>{5, 6, 7}))
        << "the version m4 ignores the third index: the colour has the same index as the position";
    EXPECT_EQ(decode("m4", triangle + "," + triangleWithMissingPosition)->indexBufferSet->data.size(), 3u)
        << "only the corners of the first triangle";
}

TEST(Formats, MeshesCanBeListsOfNumbers) {
    // Here a mesh consists of four lists: positions, texture coordinates, colours, and the corners of three triangles.
    // Two of the triangles have a corner that doesn't exist.
    auto mesh = JSONModelDecoder(*parseJson("[[0,0,0,1,1,1],[0,0],[1,2],[0,1,0, 0,1,2, 0,-1,1]]"));
    EXPECT_EQ(mesh->indexBufferSet->data, (std::vector<uint16_t>{0, 1, 0}));
    EXPECT_EQ(mesh->uv->data.size(), 4u);
    EXPECT_FALSE(JSONModelDecoder({}));

    MeshVertex triangle[] = {{0, 0, 0, 0, 0, 1}, {1, 0, 0, 1, 0, 2}, {0, 1, 0, 0, 1, 3}};
    EXPECT_EQ(JSONModelDecoder(writeMesh(triangle))->color->data, (std::vector<float>{1, 2, 3}));
}

// The interface has three packs: pictures (ui_android.dat), layouts (ui_xml.dat), and a list of pictures in single
// files (unpack.json).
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
