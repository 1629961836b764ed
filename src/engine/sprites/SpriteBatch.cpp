/*
 * Collects pictures as four corners each and sends them to the GPU in one draw call for as long as
 * textures and room allow. prepare() has to come before add(): it makes room and chooses the
 * texture slot that add() writes into each corner. flush() picks the program by the number of
 * textures and by grey, then uploads and draws. prepare() calls it when something doesn't fit, so
 * pictures are drawn in the order they were added. Textures are held as plain pointers and have to
 * live until then.
 */
#include "engine/sprites/SpriteBatch.h"

#include "engine/core/Instance3D.h"
#include "engine/core/TextureSet.h"
#include "engine/sprites/Image3D.h"

#include <GLES3/gl3.h>

namespace {

constexpr const char* vertex = R"(
layout(location = 0) in vec4 corner;
layout(location = 1) in vec4 tint;
layout(location = 2) in float slot;
out vec2 place;
out vec4 tinted;
flat out int chosen;
void main() {
    place = corner.zw;
    tinted = tint;
    chosen = int(slot);
    gl_Position = vec4(corner.xy, 0.0, 1.0);
})";

// Only this program chooses among textures, as it can't ask for one by a number.
std::string fragment(int textures, bool gray) {
    std::string text = "in vec2 place;\nin vec4 tinted;\nflat in int chosen;\nout vec4 color;\n", choice;
    for (int i = 0; i < textures; ++i) {
        std::string tex = "tex" + std::to_string(i);
        text += "uniform sampler2D " + tex + ";\n";
        // The last texture needs no condition: two textures give `chosen == 0 ? texture(tex0,
        // place) : texture(tex1, place)`.
        if (i + 1 < textures) choice += "chosen == " + std::to_string(i) + " ? ";
        choice += "texture(" + tex + ", place)" + (i + 1 < textures ? " : " : "");
    }
    text += "void main() {\n    vec4 c = " + choice + ";\n";
    text +=
        gray ? "    c = vec4(vec3(dot(c.rgb, vec3(0.299, 0.578, 0.114))), c.a * tinted.a);\n" : "    c *= tinted;\n";
    // The colour is already multiplied by alpha here, so the blending must not do it again.
    return text + "    color = vec4(c.rgb * c.a, c.a);\n}";
}

}  // namespace

SpriteBatch::SpriteBatch(int maxNum) : maxNum_(maxNum), corners_(4 * maxNum) {}

void SpriteBatch::prepare(const TextureSet& texture, int pictures, bool gray, int maxTex) {
    int slot = 0;
    while (slot < textureNum_ && textures_[slot] != &texture) ++slot;
    // With room for 100 pictures, 98 waiting and 3 announced, the waiting ones are drawn first.
    if (num_ + pictures > maxNum_ || gray != gray_ || slot >= maxTex) flush(), slot = 0;
    if (slot == textureNum_) textures_[textureNum_++] = &texture;
    slot_ = static_cast<float>(slot);
    gray_ = gray;
}

void SpriteBatch::add(const Place& place, const Uv& uv, uint32_t color) {
    Corner* corner = &corners_[4 * num_++];
    auto put = [&](float s, float t) {
        *corner++ = {place.x + place.alongX * s + place.downX * t,
                     place.y + place.alongY * s + place.downY * t,
                     uv.offsetU + uv.scaleU * s,
                     uv.offsetV + uv.scaleV * t,
                     color,
                     slot_};
    };
    // select() relies on this order of corners for its triangles, which share corners 1 and 2.
    put(0, 0), put(1, 0), put(0, 1), put(1, 1);
}

void SpriteBatch::flush() {
    if (num_ == 0) return;
    Instance3D& engine = *Instance3D::current;
    auto& program = programs_[textureNum_ - 1][gray_];
    if (!program) program = std::make_unique<ProgramSet>(vertex, fragment(textureNum_, gray_));
    if (program->use()) {
        for (int i = 0; i < textureNum_; ++i) textures_[i]->bind(i);
        // The first select() uploads the buffer without data, so the corners have to come after
        // it.
        select();
        buffer_.upload(corners_.data(), num_ * 4 * sizeof(Corner));
        engine.drawTriangles(2 * num_);
    }
    // This also happens if the program couldn't be used, so those pictures are dropped, not drawn
    // later.
    num_ = textureNum_ = 0;
}

void SpriteBatch::select() {
    if (vertexArray_.get()) return Instance3D::current->setVertexArray(vertexArray_.get());
    std::vector<uint16_t> triangles;
    // Indices have 16 bits, so `maxNum_` may be 16384 at most: the last corner is then 65535.
    for (int i = 0; i < 4 * maxNum_; i += 4)
        for (int corner : {0, 2, 1, 1, 2, 3}) triangles.push_back(static_cast<uint16_t>(i + corner));
    GLuint made = 0;
    glGenVertexArrays(1, &made);
    vertexArray_.set(made);
    Instance3D::current->setVertexArray(made);
    buffer_.upload(nullptr, corners_.size() * sizeof(Corner));
    indices_.upload(triangles.data(), triangles.size() * sizeof triangles[0]);
    // The vertex array remembers this binding, and point() records the vertex buffer bound below,
    // so both have to follow setVertexArray().
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_.get());
    glBindBuffer(GL_ARRAY_BUFFER, buffer_.get());
    auto point = [](int place, int numbers, GLenum type, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, numbers, type, type != GL_FLOAT, sizeof(Corner),
                              reinterpret_cast<const void*>(offset));
    };
    point(0, 4, GL_FLOAT, offsetof(Corner, x));
    point(1, 4, GL_UNSIGNED_BYTE, offsetof(Corner, color));
    point(2, 1, GL_FLOAT, offsetof(Corner, slot));
}
