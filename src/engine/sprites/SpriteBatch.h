#pragma once
#include "engine/core/GpuBuffer.h"
#include "engine/core/ProgramSet.h"

class TextureSet;
struct Uv;

// Pictures that go to the GPU together, with up to 4 textures.
class SpriteBatch {
public:
    // Any parallelogram: its first corner, and the ways from there to the second and to the third one. The screen goes
    // from -1 to 1, y upwards.
    struct Place {
        float x, y, alongX, alongY, downX, downY;
    };
    SpriteBatch();

    // Chooses the texture of the pictures that come next.
    void use(const TextureSet& texture, bool gray, int maxTex = 1);
    // With a colour in the order of its bytes: red, green, blue, alpha.
    void add(const Place& place, const Uv& uv, uint32_t color);
    void flush();

private:
    struct Corner {
        float x, y, u, v;
        uint32_t color;
        float slot;
    };
    // What one program draws with its textures at once.
    struct Run {
        int begin;  // its first corner
        const TextureSet* textures[4];
        int textureNum;
        bool gray;
    };
    void drawRuns();
    void select();

    std::vector<Corner> corners_;
    int num_ = 0;  // of them
    std::vector<Run> runs_;
    float slot_ = 0;
    std::unique_ptr<ProgramSet> programs_[4][2];  // by the number of textures, coloured and grey
    GpuBuffer buffer_{GpuBuffer::Vertices}, indices_{GpuBuffer::Indices};
    GpuObject vertexArray_;
};
