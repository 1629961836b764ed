#pragma once
#include "engine/core/GpuBuffer.h"

#include <memory>
#include <vector>

class ProgramSet;
class TextureSet;

// The part of a texture that is shown. Size and offset are fractions of the texture, counted from its upper left
// corner.
struct Uv {
    float scaleU = 1, scaleV = 1, offsetU = 0, offsetV = 0;
};

// Converts 0xAARRGGBB into a number whose bytes in memory are red, green, blue and alpha, as in a texture.
inline uint32_t inBytes(uint32_t color) { return (color & 0xFF00FF00) | (color >> 16 & 255) | (color & 255) << 16; }

// Collects the pictures of sprites and texts, and draws as many of them as possible with one call.
class SpriteBatch {
public:
    // Where a picture lies on the screen, which goes from -1 to 1, y upwards. It can be any parallelogram: x and y are
    // its upper left corner, `along` leads from there to the upper right corner, and `down` to the lower left one.
    struct Place {
        float x, y, alongX, alongY, downX, downY;
    };
    SpriteBatch();
    ~SpriteBatch();

    // Sets the texture, the blending and the greyness of all pictures that are added next.
    void use(const TextureSet& texture, const Blending& blending, bool gray = false);
    // Adds a picture, which is multiplied with the colour. The colour has to come from inBytes().
    void add(const Place& place, const Uv& uv, uint32_t color) {
        if (num_ == mostPictures) draw();
        pictures_[num_++] = {place, uv, color, slot_};
    }
    // Draws all pictures that were added and not drawn yet.
    void flush();
    // Compiles one of the batch's programs in advance, if this frame has compiled none. That takes several
    // milliseconds. Without this the first full screen would need all the programs in the same frame.
    void prepareProgram();

    // If set, this program draws all pictures up to the next flush. It can read only one texture, `tex0`.
    ProgramSet* own = nullptr;
    // The vertex shader for such programs. It passes `in vec2 place;` (the place in the texture) and `in vec4 tinted;`
    // (the colour) to the fragment shader.
    static const char* const vertex;

    // How many textures one draw call may use. The batch supports 1 to 4.
    static inline int maxTex = 4;

private:
    struct Picture {
        Place place;
        Uv uv;
        uint32_t color;
        float slot;
    };
    // Pictures that are drawn with one call.
    struct Run {
        int begin;  // index of the first picture; the run ends where the next one begins
        Blending blending;
        bool gray;
        int textureNum = 0;
        const TextureSet* textures[4] = {};

        // The slot of the texture. If the run doesn't use it yet, that is the next free slot.
        int slotOf(const TextureSet& texture) const {
            int slot = 0;
            while (slot < textureNum && textures[slot] != &texture) ++slot;
            return slot;
        }
    };
    ProgramSet& program(int textures, bool gray);
    void draw();
    void draw(const Run& run, int end);
    void selectPictures(int first);

    static constexpr int mostPictures = 16384;  // when more are added, the batch draws the first ones
    std::vector<Picture> pictures_;
    int num_ = 0;  // how many of `pictures_` are in use
    std::vector<Run> runs_;
    float slot_ = 0;                              // the slot of the texture that was chosen with use()
    std::unique_ptr<ProgramSet> programs_[4][2];  // for 1 to 4 textures, each in colours and in grey
    GpuBuffer buffer_{GpuBuffer::Vertices};
    GpuObject vertexArray_;
};
