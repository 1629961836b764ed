#pragma once
#include "engine/core/GpuBuffer.h"

#include <memory>
#include <vector>

class ProgramSet;
class TextureSet;

// The part of a texture that is shown, in fractions of it, from its upper left edge.
struct Uv {
    float scaleU = 1, scaleV = 1, offsetU = 0, offsetV = 0;
};

// 0xAARRGGBB in the order of a texture's bytes.
inline uint32_t inBytes(uint32_t color) { return (color & 0xFF00FF00) | (color >> 16 & 255) | (color & 255) << 16; }

// Collects pictures from sprites and texts, and draws as many as possible at once.
class SpriteBatch {
public:
    // Any parallelogram: its first corner, and the ways from there to the second and to the third one. The screen goes
    // from -1 to 1, y upwards.
    struct Place {
        float x, y, alongX, alongY, downX, downY;
    };
    SpriteBatch();
    ~SpriteBatch();

    // Chooses how the pictures look that come next.
    void use(const TextureSet& texture, const Blending& blending, bool gray = false);
    // With a colour in the order of its bytes: red, green, blue, alpha.
    void add(const Place& place, const Uv& uv, uint32_t color) {
        if (num_ == mostPictures) draw();
        pictures_[num_++] = {place, uv, color, slot_};
    }
    void flush();
    // Makes one more of the programs that pictures may need, when this frame has made none: it takes several
    // milliseconds, and they'd come all at once with the first full screen.
    void prepareProgram();

    // Draws what comes until the next flush in a way of its own; it knows one texture.
    ProgramSet* own = nullptr;
    // The vertices of its programs: they give `in vec2 place; in vec4 tinted;`.
    static const char* const vertex;

    // Textures for one drawing, from 1 to 4.
    static inline int maxTex = 4;  // never more

private:
    struct Picture {
        Place place;
        Uv uv;
        uint32_t color;
        float slot;
    };
    // What is drawn at once.
    struct Run {
        int begin;  // its first picture
        Blending blending;
        bool gray;
        int textureNum = 0;
        const TextureSet* textures[4] = {};
    };
    ProgramSet& program(int textures, bool gray);
    void draw();
    void draw(const Run& run, int end);
    void select(int first);

    static constexpr int mostPictures = 16384;  // at once
    std::vector<Picture> pictures_;
    int num_ = 0;  // of them
    std::vector<Run> runs_;
    float slot_ = 0;
    std::unique_ptr<ProgramSet> programs_[4][2];  // by the number of textures, coloured and grey
    GpuBuffer buffer_{GpuBuffer::Vertices};
    GpuObject vertexArray_;
};
