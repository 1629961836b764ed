#pragma once
#include "engine/core/GpuState.h"
#include "engine/core/Matrix3D.h"

#include <string>
#include <vector>

// A program for the GPU, in GLSL ES 3.00 without its first lines. It's made when it is used. The streams of a mesh
// come under their names: `in vec3 xyz; in vec2 uv; in vec4 color;`, and so do the textures at the slots 0 to 3:
// `uniform sampler2D tex0;`. A vertex program ends with `gl_Position = toScreen(place);`, as our depth goes from 0
// to 1.
class ProgramSet {
public:
    enum Use : uint8_t { Common, Background };  // Background waits for a frame that has time for it
    ProgramSet(std::string vertex, std::string fragment, Use use = Common);
    ~ProgramSet();
    ProgramSet(const ProgramSet&) = delete;
    ProgramSet& operator=(const ProgramSet&) = delete;

    // Makes it the program of what is drawn next. False as long as there is nothing to draw with.
    bool use();

    // Numbers in fours, for `uniform vec4 name;` or `uniform vec4 name[count];`. Only after use().
    void set(const char* uniform, const float* numbers, int count = 1);
    void set(const char* uniform, const Vector3D& numbers) { set(uniform, reinterpret_cast<const float*>(&numbers)); }
    void set(const char* uniform, const Matrix3D& matrix);

    // Makes one that was never used, or half of it, when this frame has made none: whoever uses it needn't wait then.
    static void makeNext();

    static inline int frameUploadCounter = 0;  // programs made in this frame

private:
    bool make();
    bool link();
    int locate(const char* uniform);

    struct Uniform {
        std::string name;
        int location;
    };
    std::string vertex_, fragment_;
    GpuObject program_, shaders_[2];  // those are there until they are linked
    std::vector<Uniform> uniforms_;
    Use use_;
    int failedIn_ = -1;  // the context that couldn't link it

    static inline std::vector<ProgramSet*> all_;
};
