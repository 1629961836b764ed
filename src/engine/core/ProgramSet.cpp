#include "engine/core/ProgramSet.h"

#include "base/Log.h"
#include "base/text.h"
#include "engine/core/Drawable3D.h"
#include "engine/core/Instance3D.h"

#include <GLES3/gl3.h>

namespace {

constexpr int programsPerFrame = 1;  // compiling takes some milliseconds, and linking as many
constexpr const char* head = "#version 300 es\nprecision highp float;\nprecision highp int;\n";
constexpr const char* vertexHead =
    "vec4 toScreen(vec4 place) { return vec4(place.xy, 2.0 * place.z - place.w, place.w); }\n";

// `prelude` is inserted between the common first lines and the text of the shader.
GLuint compile(GLenum kind, const char* prelude, const std::string& text) {
    GLuint shader = glCreateShader(kind);
    const char* parts[] = {head, prelude, text.c_str()};
    glShaderSource(shader, 3, parts, nullptr);
    glCompileShader(shader);
    return shader;
}

// The error message of the first shader that couldn't be compiled, or else of the linker.
std::string errorOf(GLuint vertex, GLuint fragment, GLuint program) {
    constexpr GLsizei longest = 1000;
    std::string text(longest, '\0');
    GLsizei length = 0;
    for (GLuint shader : {vertex, fragment}) {
        glGetShaderInfoLog(shader, longest, &length, text.data());
        if (length) return text.substr(0, length);
    }
    glGetProgramInfoLog(program, longest, &length, text.data());
    return text.substr(0, length);
}

}  // namespace

ProgramSet::ProgramSet(std::string vertex, std::string fragment, Use use)
    : vertex_(std::move(vertex)), fragment_(std::move(fragment)), use_(use) {
    all_.push_back(this);
}

ProgramSet::~ProgramSet() {
    std::erase(all_, this);
    for (GpuObject& shader : shaders_)
        if (uint32_t id = shader.take()) glDeleteShader(id);
    if (uint32_t program = program_.take()) Instance3D::current->deleteProgram(program);
}

bool ProgramSet::use() {
    if (!program_.get()) make();
    bool isNeededNow = use_ == Common;
    if (!program_.get() && isNeededNow) make();  // the first call may have only compiled the shaders
    if (!program_.get()) return false;
    Instance3D::current->setProgram(program_.get());
    return true;
}

// Does the next step: the first call compiles the shaders, the second one links them. Does nothing if linking has
// failed before, or if a Background program has to wait for another frame.
void ProgramSet::make() {
    bool hasFailed = failedIn_ == GpuObject::currentContext;
    bool hasToWait = use_ == Background && frameUploadCounter >= programsPerFrame;
    if (hasFailed || hasToWait) return;
    ++frameUploadCounter;
    bool isCompiled = shaders_[0].get() != 0;
    if (isCompiled) return link();
    shaders_[0].set(compile(GL_VERTEX_SHADER, vertexHead, vertex_));
    shaders_[1].set(compile(GL_FRAGMENT_SHADER, "", fragment_));
}

// Makes the program of the two shaders, which are then deleted.
void ProgramSet::link() {
    GLuint vertex = shaders_[0].take(), fragment = shaders_[1].take(), program = glCreateProgram();
    if (!program) return;  // the drawing context has just been lost
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    Drawable3D::nameStreams(program);
    glLinkProgram(program);
    GLint isLinked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isLinked);
    std::string error = isLinked ? "" : errorOf(vertex, fragment, program);
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    if (!isLinked) {
        failedIn_ = GpuObject::currentContext;  // so that it isn't tried and reported again in each frame
        glDeleteProgram(program);
        Log::error("ProgramSet: expected a program that links, came " + std::string(trim(error)));
        return;
    }
    program_.set(program);
    uniforms_.clear();
    assignTextureSlots();
}

// Lets the sampler "tex0" read the texture at slot 0, and so on.
void ProgramSet::assignTextureSlots() {
    Instance3D::current->setProgram(program_.get());
    for (int slot = 0; slot < 4; ++slot) {
        std::string sampler = "tex" + std::to_string(slot);
        glUniform1i(locate(sampler.c_str()), slot);
    }
}

void ProgramSet::makeNext() {
    for (ProgramSet* program : all_) {
        bool hasMadeOne = frameUploadCounter > 0;
        if (hasMadeOne) return;
        if (!program->program_.get()) program->make();
    }
}

void ProgramSet::set(const char* uniform, const float* numbers, int count) {
    glUniform4fv(locate(uniform), count, numbers);
}

void ProgramSet::set(const char* uniform, const Matrix3D& matrix) {
    glUniformMatrix4fv(locate(uniform), 1, GL_FALSE, matrix.data());
}

int ProgramSet::locate(const char* uniform) {
    for (const Uniform& known : uniforms_)
        if (known.name == uniform) return known.location;
    uniforms_.push_back({uniform, glGetUniformLocation(program_.get(), uniform)});
    return uniforms_.back().location;
}
