#include "engine/core/SpriteBatch.h"

#include "engine/core/Instance3D.h"
#include "engine/core/ProgramSet.h"
#include "engine/core/TextureSet.h"

#include <GLES3/gl3.h>

namespace {

// Writes the fragment shader for a number of textures. GLSL can't index samplers with a variable, so the shader
// compares the picture's slot with each number: `chosen == 0 ? texture(tex0, place) : texture(tex1, place)`.
std::string batchFragment(int textures, bool gray) {
    std::string samplers, choice;
    for (int i = 0; i < textures; ++i) {
        std::string sampler = "tex" + std::to_string(i);
        samplers += "uniform sampler2D " + sampler + ";\n";
        bool isLast = i + 1 == textures;
        if (!isLast) choice += "chosen == " + std::to_string(i) + " ? ";
        choice += "texture(" + sampler + ", place)";
        if (!isLast) choice += " : ";
    }
    std::string tint = "    c *= tinted;\n";
    if (gray) tint = "    c = vec4(vec3(dot(c.rgb, vec3(0.299, 0.578, 0.114))), c.a * tinted.a);\n";
    return "in vec2 place;\nin vec4 tinted;\nflat in int chosen;\nout vec4 color;\n" + samplers +
           "void main() {\n    vec4 c = " + choice + ";\n" + tint + "    color = vec4(c.rgb * c.a, c.a);\n}";
}

}  // namespace

const char* const SpriteBatch::vertex = R"(
layout(location = 0) in vec4 start;  // SpriteBatch::Place: x, y, alongX, alongY
layout(location = 1) in vec2 down;   // SpriteBatch::Place: downX, downY
layout(location = 2) in vec4 part;   // Uv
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

// The next pictures are added to the last run if that has the same blending and the same `gray`, and if it uses the
// texture already or has a free slot for it. Otherwise a new run begins.
void SpriteBatch::use(const TextureSet& texture, const Blending& blending, bool gray) {
    bool fitsLastRun = !runs_.empty() && runs_.back().gray == gray && runs_.back().blending == blending &&
                       runs_.back().slotOf(texture) < maxTex;
    if (!fitsLastRun) runs_.push_back({.begin = num_, .blending = blending, .gray = gray});
    Run& run = runs_.back();
    int slot = run.slotOf(texture);
    bool isNewInRun = slot == run.textureNum;
    if (isNewInRun) {
        run.textures[slot] = &texture;
        ++run.textureNum;
    }
    slot_ = static_cast<float>(slot);
}

void SpriteBatch::flush() {
    if (num_ > 0) draw();
    runs_.clear();
}

ProgramSet& SpriteBatch::program(int textures, bool gray) {
    auto& program = programs_[textures - 1][gray];
    if (!program) program = std::make_unique<ProgramSet>(vertex, batchFragment(textures, gray));
    return *program;
}

void SpriteBatch::prepareProgram() {
    bool hasCompiledOne = ProgramSet::frameUploadCounter > 0;
    if (hasCompiledOne) return;
    for (int textures = 1; textures <= maxTex; ++textures)
        for (bool gray : {false, true}) {
            bool exists = programs_[textures - 1][gray] != nullptr;
            if (exists) continue;
            program(textures, gray).use();
            return;
        }
}

// Keeps the last run, because more pictures with its texture and blending may follow.
void SpriteBatch::draw() {
    buffer_.upload(pictures_.data(), num_ * sizeof(Picture));
    Instance3D::current->setDepthTest(false, Compare::Always);
    Instance3D::current->setCulling(Culling::None);
    for (size_t i = 0; i < runs_.size(); ++i) {
        bool isLast = i + 1 == runs_.size();
        draw(runs_[i], isLast ? num_ : runs_[i + 1].begin);
    }
    num_ = 0;
    runs_.erase(runs_.begin(), runs_.end() - 1);
    runs_.back().begin = 0;
}

void SpriteBatch::draw(const Run& run, int end) {
    if (end == run.begin) return;
    ProgramSet& used = own ? *own : program(run.textureNum, run.gray);
    if (!used.use()) return;
    for (int slot = 0; slot < run.textureNum; ++slot) run.textures[slot]->bind(slot);
    Instance3D::current->setBlending(run.blending);
    selectPictures(run.begin);
    Instance3D::current->drawPictures(end - run.begin);
}

// Selects the vertex array, and lets its attributes begin at the picture with the index `first`. The divisor of 1 makes
// the GPU read the attributes once for each picture, and not for each of its corners.
void SpriteBatch::selectPictures(int first) {
    bool isNew = !vertexArray_.get();
    if (isNew) vertexArray_.make(glGenVertexArrays);
    Instance3D::current->setVertexArray(vertexArray_.get());
    glBindBuffer(GL_ARRAY_BUFFER, buffer_.get());
    auto bindAttribute = [&](int location, int numbers, GLenum type, size_t offset) {
        if (isNew) {
            glEnableVertexAttribArray(location);
            glVertexAttribDivisor(location, 1);
        }
        bool isColor = type == GL_UNSIGNED_BYTE;  // its bytes are converted into numbers from 0 to 1
        glVertexAttribPointer(location, numbers, type, isColor, sizeof(Picture),
                              reinterpret_cast<const void*>(first * sizeof(Picture) + offset));
    };
    // The locations, and how many numbers each attribute has, are those in the vertex shader.
    bindAttribute(0, 4, GL_FLOAT, offsetof(Picture, place));
    bindAttribute(1, 2, GL_FLOAT, offsetof(Picture, place.downX));
    bindAttribute(2, 4, GL_FLOAT, offsetof(Picture, uv));
    bindAttribute(3, 4, GL_UNSIGNED_BYTE, offsetof(Picture, color));
    bindAttribute(4, 1, GL_FLOAT, offsetof(Picture, slot));
}
