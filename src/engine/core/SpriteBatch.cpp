#include "engine/core/SpriteBatch.h"

#include "engine/core/Instance3D.h"
#include "engine/core/ProgramSet.h"
#include "engine/core/TextureSet.h"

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

constexpr int maxCorners = 65536;  // as many as 16 bits can name

// Only this program chooses among textures, as it can't ask for one by a number.
std::string fragment(int textures, bool gray) {
    std::string text = "in vec2 place;\nin vec4 tinted;\nflat in int chosen;\nout vec4 color;\n", choice;
    for (int i = 0; i < textures; ++i) {
        std::string tex = "tex" + std::to_string(i);
        text += "uniform sampler2D " + tex + ";\n";
        if (i + 1 < textures) choice += "chosen == " + std::to_string(i) + " ? ";
        choice += "texture(" + tex + ", place)" + (i + 1 < textures ? " : " : "");
    }
    text += "void main() {\n    vec4 c = " + choice + ";\n";
    text +=
        gray ? "    c = vec4(vec3(dot(c.rgb, vec3(0.299, 0.578, 0.114))), c.a * tinted.a);\n" : "    c *= tinted;\n";
    return text + "    color = vec4(c.rgb * c.a, c.a);\n}";
}

}  // namespace

SpriteBatch::SpriteBatch() : corners_(maxCorners) {}

SpriteBatch::~SpriteBatch() = default;

void SpriteBatch::use(const TextureSet& texture, const Blending& blending, bool gray) {
    auto begin = [&] { runs_.push_back({num_, blending, gray}); };
    if (runs_.empty() || runs_.back().gray != gray || runs_.back().blending != blending) begin();
    int slot = 0;
    while (slot < runs_.back().textureNum && runs_.back().textures[slot] != &texture) ++slot;
    if (slot >= std::clamp(maxTex, 1, 4)) begin(), slot = 0;
    Run& run = runs_.back();
    if (slot == run.textureNum) run.textures[run.textureNum++] = &texture;
    slot_ = static_cast<float>(slot);
}

void SpriteBatch::add(const Place& place, const Uv& uv, uint32_t color) {
    if (num_ == maxCorners) draw();
    Corner* corner = &corners_[num_];
    num_ += 4;
    float right = uv.offsetU + uv.scaleU, bottom = uv.offsetV + uv.scaleV;
    float x1 = place.x + place.alongX, y1 = place.y + place.alongY;
    corner[0] = {place.x, place.y, uv.offsetU, uv.offsetV, color, slot_};
    corner[1] = {x1, y1, right, uv.offsetV, color, slot_};
    corner[2] = {place.x + place.downX, place.y + place.downY, uv.offsetU, bottom, color, slot_};
    corner[3] = {x1 + place.downX, y1 + place.downY, right, bottom, color, slot_};
}

void SpriteBatch::flush() {
    if (num_ > 0) draw();
    runs_.clear();
}

// The last run stays, for more of the same.
void SpriteBatch::draw() {
    select();
    buffer_.upload(corners_.data(), num_ * sizeof(Corner));
    Instance3D::current->setDepthTest(false, Compare::Always);
    Instance3D::current->setCulling(Culling::None);
    for (size_t i = 0; i < runs_.size(); ++i) draw(runs_[i], i + 1 < runs_.size() ? runs_[i + 1].begin : num_);
    num_ = 0;
    runs_.erase(runs_.begin(), runs_.end() - 1);
    runs_.back().begin = 0;
}

void SpriteBatch::draw(const Run& run, int end) {
    auto& program = programs_[run.textureNum - 1][run.gray];
    if (!program) program = std::make_unique<ProgramSet>(vertex, fragment(run.textureNum, run.gray));
    if (end == run.begin || !program->use()) return;
    for (int slot = 0; slot < run.textureNum; ++slot) run.textures[slot]->bind(slot);
    Instance3D::current->setBlending(run.blending);
    Instance3D::current->drawTriangles((end - run.begin) / 2, run.begin / 2);
}

void SpriteBatch::select() {
    if (vertexArray_.get()) return Instance3D::current->setVertexArray(vertexArray_.get());
    std::vector<uint16_t> triangles;
    for (int i = 0; i < maxCorners; i += 4)
        for (int corner : {0, 2, 1, 1, 2, 3}) triangles.push_back(static_cast<uint16_t>(i + corner));
    GLuint made = 0;
    glGenVertexArrays(1, &made);
    vertexArray_.set(made);
    Instance3D::current->setVertexArray(made);
    buffer_.upload(nullptr, sizeof(Corner));
    indices_.upload(triangles.data(), triangles.size() * sizeof triangles[0]);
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
