/*
 * Runs the engine in a window, moves its clock by hand and compares what it draws with stored PNG
 * files. A test fills the textures, calls draw() for each frame and then expectPicture(), which
 * reads back the current frame. The engine gets its textures through a static pointer to the
 * fixture's own store, so that pointer is set and cleared with each fixture.
 */
#include "pictures.h"

#include "base/clock.h"
#include "base/files.h"
#include "clone.h"
#include "engine/core/SpriteBatch.h"

#include <GLES3/gl3.h>
#include <png.h>

namespace {

// Reads a PNG file. The picture is empty if that fails.
Pixels readPicture(const std::string& path) {
    png_image image{.version = PNG_IMAGE_VERSION};
    if (!png_image_begin_read_from_file(&image, path.c_str())) return {};
    // Must be set before the size is computed, which depends on it: 320 by 180 pixels of 4 bytes
    // need 230400 bytes.
    image.format = PNG_FORMAT_RGBA;
    Pixels pixels{int(image.width), int(image.height), std::string(PNG_IMAGE_SIZE(image), '\0')};
    png_image_finish_read(&image, nullptr, pixels.bytes.data(), 0, nullptr);
    return pixels;
}

// Whether two pictures look the same. Small differences are allowed, because colours are rounded differently when a
// skin has another place in the atlas.
bool isSame(const Pixels& a, const Pixels& b) {
    // Equal widths and equal byte counts imply equal heights.
    return a.width == b.width && a.bytes.size() == b.bytes.size() &&
           std::ranges::equal(a.bytes, b.bytes, [](char x, char y) {
               // Where char is signed, 127 and 128 would differ by 255 without the casts.
               return std::abs(static_cast<unsigned char>(x) - static_cast<unsigned char>(y)) <= 3;
           });
}

}  // namespace

void writePicture(const std::string& path, const Pixels& pixels) {
    png_image image{.version = PNG_IMAGE_VERSION,
                    .width = png_uint_32(pixels.width),
                    .height = png_uint_32(pixels.height),
                    .format = PNG_FORMAT_RGBA,
                    .flags = PNG_IMAGE_FLAG_FAST};
    png_image_write_to_file(&image, path.c_str(), 0, pixels.bytes.data(), 0, nullptr);
}

Pixels drawnPixels() {
    Pixels pixels;
    Instance3D::current->drawToBitmapData(pixels);
    return pixels;
}

void expectPicture(const std::string& name) {
    std::string path = inSources("tests/pictures/") + name;
    Pixels drawn = drawnPixels(), kept = readPicture(path + ".png");
    // A missing PNG is read as an empty picture, so a new test fails here until its picture is
    // kept.
    if (isSame(drawn, kept)) return;
    if (getenv("RENEW_PICTURES")) return writePicture(path + ".png", drawn);
    writePicture(path + ".now.png", drawn);
    ADD_FAILURE() << "not as in " << path << ".png: see " << name << ".now.png, and keep it with RENEW_PICTURES=1";
}

void MemoryTextures::loadTexture(const Request& request, Callback done) {
    asked.push_back(request.key);
    if (slow) waiting_.emplace_back(request.key, done);
    else done(request.key, texture(request.key));
}

// Null for an unknown key, and loadTexture() passes that on to the callback.
std::shared_ptr<TextureSet> MemoryTextures::texture(const std::string& key) const {
    auto known = textures.find(key);
    return known == textures.end() ? nullptr : known->second;
}

void MemoryTextures::answer() {
    // The list is emptied first, so a callback may request more textures without disturbing this
    // loop. Those wait for the next answer().
    for (auto& [key, done] : std::exchange(waiting_, {})) done(key, texture(key));
}

Pictures::Pictures(int width, int height) : window("pictures", width, height), engine(width, height) {
    isSeen = true;
    Engine3D::io = &textures;
    Engine3D::isSoftware = false;
    SpriteBatch::maxTex = 4;
}

Pictures::~Pictures() {
    // Members are destroyed after this body, so the pointer is cleared while the textures still
    // exist.
    Engine3D::io = nullptr;
    buryDead();
}

void Pictures::draw(double milliseconds) {
    CacheTimer::stamp(CacheTimer::time + milliseconds);
    engine.update();
    EXPECT_EQ(glGetError(), unsigned(GL_NO_ERROR));
    buryDead();
}
