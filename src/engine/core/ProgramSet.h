#pragma once
#include "engine/core/GpuState.h"
#include "engine/core/Matrix3D.h"

#include <string>
#include <vector>

// A GPU program: a vertex shader and a fragment shader. It is compiled when it is used for the first time. The shaders
// are written in GLSL ES 3.00, without the lines for version and precision. They can declare:
//   - the vertex streams of a mesh by their names: `in vec3 xyz; in vec2 uv; in vec4 color;`
//   - the textures that are bound to the slots 0 to 3: `uniform sampler2D tex0;`
// A vertex shader has to end with `gl_Position = toScreen(place);`, because the depth of the engine's matrices goes
// from 0 to 1, and that of OpenGL from -1 to 1.
class ProgramSet {
public:
    enum Use : uint8_t {
        Common,     // compiled at once when it is needed
        Background  // compiled only in a frame that has compiled no other program; until then use() returns false
    };
    ProgramSet(std::string vertex, std::string fragment, Use use = Common);
    ~ProgramSet();
    ProgramSet(const ProgramSet&) = delete;
    ProgramSet& operator=(const ProgramSet&) = delete;

    // Selects the program for everything that is drawn next. Returns false if it isn't compiled yet, or can't be.
    bool use();

    // Sets a uniform. Has to be called after use(). The numbers are four for each vector of `uniform vec4 name;` or
    // `uniform vec4 name[count];`.
    void set(const char* uniform, const float* numbers, int count = 1);
    void set(const char* uniform, const Vector3D& numbers) { set(uniform, reinterpret_cast<const float*>(&numbers)); }
    void set(const char* uniform, const Matrix3D& matrix);

    // Compiles or links one program in advance, if this frame has compiled none. That way the program is ready when it
    // is needed for the first time, and no frame takes long.
    static void makeNext();

    static inline int frameUploadCounter = 0;  // how many programs were compiled or linked in this frame

private:
    void make();
    void link();
    void assignTextureSlots();
    int locate(const char* uniform);

    struct Uniform {
        std::string name;
        int location;
    };
    std::string vertex_, fragment_;
    GpuObject program_, shaders_[2];  // the shaders exist only until they are linked
    std::vector<Uniform> uniforms_;   // the locations that were looked up so far
    Use use_;
    int failedIn_ = -1;  // the number of the drawing context in which linking has failed

    static inline std::vector<ProgramSet*> all_;
};
