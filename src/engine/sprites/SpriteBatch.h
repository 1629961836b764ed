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

    // Holds so many pictures.
    explicit SpriteBatch(int maxNum = 62);

    // Makes room for so many pictures of a texture, for which it may have to draw what is there.
    void prepare(const TextureSet& texture, int pictures, bool gray, int maxTex);
    // A picture of that texture, with a colour in the order of its bytes: red, green, blue, alpha.
    void add(const Place& place, const Uv& uv, uint32_t color);
    void flush();

private:
    struct Corner {
        float x, y, u, v;
        uint32_t color;
        float slot;
    };
    void select();

    const int maxNum_;
    std::vector<Corner> corners_;
    int num_ = 0;
    const TextureSet* textures_[4] = {};
    int textureNum_ = 0;
    float slot_ = 0;
    bool gray_ = false;
    std::unique_ptr<ProgramSet> programs_[4][2];  // by the number of textures, coloured and grey
    GpuBuffer buffer_{GpuBuffer::Vertices}, indices_{GpuBuffer::Indices};
    GpuObject vertexArray_;
};
