#include "engine/core/SpriteBatch.h"

#include "engine/core/Instance3D.h"
#include "engine/core/ProgramSet.h"
#include "engine/core/TextureSet.h"

#include <GLES3/gl3.h>

namespace {

// Only this program chooses among textures, as it can't ask for one by a number.
std::string batchFragment(int textures, bool gray) {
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

const char* const SpriteBatch::vertex = R"(
layout(location = 0) in vec4 start;  // the first corner, and the way to the second
layout(location = 1) in vec2 down;
layout(location = 2) in vec4 part;
layout(location = 3) in vec4 tint;
layout(location = 4) in float slot;
out vec2 place;
out vec4 tinted;
flat out int chosen;
void main() {
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    place = part.zw + corner * part.xy;
    tinted = tint;
    chosen = int(slot);
    gl_Position = vec4(start.xy + corner.x * start.zw + corner.y * down, 0.0, 1.0);
})";

SpriteBatch::SpriteBatch() : pictures_(mostPictures) {}

SpriteBatch::~SpriteBatch() = default;

void SpriteBatch::use(const TextureSet& texture, const Blending& blending, bool gray) {
    auto begin = [&] { runs_.push_back({num_, blending, gray}); };
    if (runs_.empty() || runs_.back().gray != gray || runs_.back().blending != blending) begin();
    int slot = 0;
    while (slot < runs_.back().textureNum && runs_.back().textures[slot] != &texture) ++slot;
    if (slot >= maxTex) {
        begin();
        slot = 0;
    }
    Run& run = runs_.back();
    if (slot == run.textureNum) run.textures[run.textureNum++] = &texture;
    slot_ = static_cast<float>(slot);
}

void SpriteBatch::flush() {
    if (num_ > 0) draw();
    runs_.clear();
}

ProgramSet& SpriteBatch::program(int textures, bool gray) {
    auto& made = programs_[textures - 1][gray];
    if (!made) made = std::make_unique<ProgramSet>(vertex, batchFragment(textures, gray));
    return *made;
}

void SpriteBatch::prepareProgram() {
    for (int textures = 1; textures <= maxTex && !ProgramSet::frameUploadCounter; ++textures)
        for (bool gray : {false, true})
            if (!programs_[textures - 1][gray]) return void(program(textures, gray).use());
}

// The last run stays, for more of the same.
void SpriteBatch::draw() {
    buffer_.upload(pictures_.data(), num_ * sizeof(Picture));
    Instance3D::current->setDepthTest(false, Compare::Always);
    Instance3D::current->setCulling(Culling::None);
    for (size_t i = 0; i < runs_.size(); ++i) draw(runs_[i], i + 1 < runs_.size() ? runs_[i + 1].begin : num_);
    num_ = 0;
    runs_.erase(runs_.begin(), runs_.end() - 1);
    runs_.back().begin = 0;
}

void SpriteBatch::draw(const Run& run, int end) {
    if (end == run.begin || !(own ? *own : program(run.textureNum, run.gray)).use()) return;
    for (int slot = 0; slot < run.textureNum; ++slot) run.textures[slot]->bind(slot);
    Instance3D::current->setBlending(run.blending);
    select(run.begin);
    Instance3D::current->drawPictures(end - run.begin);
}

// The values of one picture serve all of its corners.
void SpriteBatch::select(int first) {
    bool isNew = !vertexArray_.get();
    Instance3D::current->setVertexArray(isNew ? vertexArray_.make(glGenVertexArrays) : vertexArray_.get());
    glBindBuffer(GL_ARRAY_BUFFER, buffer_.get());
    auto point = [&](int place, int numbers, GLenum type, size_t offset) {
        if (isNew) {
            glEnableVertexAttribArray(place);
            glVertexAttribDivisor(place, 1);
        }
        glVertexAttribPointer(place, numbers, type, type != GL_FLOAT, sizeof(Picture),
                              reinterpret_cast<const void*>(first * sizeof(Picture) + offset));
    };
    point(0, 4, GL_FLOAT, offsetof(Picture, place));
    point(1, 2, GL_FLOAT, offsetof(Picture, place.downX));
    point(2, 4, GL_FLOAT, offsetof(Picture, uv));
    point(3, 4, GL_UNSIGNED_BYTE, offsetof(Picture, color));
    point(4, 1, GL_FLOAT, offsetof(Picture, slot));
}
