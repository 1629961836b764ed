#pragma once
#include "engine/core/Rectangle.h"

#include <cstdint>
#include <optional>

// The values are those of the drawing interface, so that they pass through as they are.
enum class Factor : uint16_t { Zero = 0, One = 1, SourceColor = 0x300, SourceAlpha = 0x302, OneMinusSourceAlpha };
enum class Compare : uint16_t { Less = 0x201, Equal, Always = 0x207 };
enum class Culling : uint16_t { None = 0, Front = 0x404, Back };

// How a colour meets what is there. Alpha has factors of its own, so that a picture which is first drawn into a target
// looks the same on the screen.
struct Blending {
    Factor source = Factor::One, destination = Factor::Zero;
    Factor sourceAlpha = Factor::One, destinationAlpha = Factor::Zero;
    bool operator==(const Blending&) const = default;
};

// The number of an object in the drawing context; 0 when there is none, or when it has ended with its context.
class GpuObject {
public:
    uint32_t get() const { return context_ == living ? id_ : 0; }
    void set(uint32_t id) {
        id_ = id;
        context_ = living;
    }
    // By glGenTextures or one of its like.
    template <class F> uint32_t make(F generate) {
        generate(1, &id_);
        context_ = living;
        return id_;
    }
    uint32_t take() {
        uint32_t id = get();
        id_ = 0;
        return id;
    }

    static inline int living = 0;  // the context that runs; each has another number

private:
    uint32_t id_ = 0;
    int context_ = 0;
};

// What the drawing context was told last, so that it is told only what changes.
class GpuState {
public:
    GpuState() { begin(); }
    ~GpuState();
    GpuState(const GpuState&) = delete;
    GpuState& operator=(const GpuState&) = delete;

    void setBlending(const Blending& blending);
    void setCulling(Culling faces);
    void setDepthTest(bool mask, Compare compare);
    void setProgram(uint32_t program);
    void setTextureAt(int slot, uint32_t texture);
    void setVertexArray(uint32_t vertexArray);
    // In pixels of the window, from its top left corner, also while a target of another size is drawn into. Without
    // a rectangle all is shown again.
    void setScissorRectangle(const Rectangle* rectangle);
    // Marks what is drawn in the stencil, then shows only what falls on a mark.
    enum class Stencil : uint8_t { Off, Mark, Show };
    void setStencil(Stencil use);

    // Draws into a frame buffer of this size, or into the window.
    void setRenderToTexture(uint32_t frameBuffer, int width, int height);
    void setRenderToBackBuffer() { setRenderToTexture(0, width, height); }
    void clear(float red, float green, float blue, float alpha);
    // So many triangles of what is selected.
    void drawTriangles(int count);
    // So many times four corners; each time with the next values of what is selected.
    void drawPictures(int count);

    // For one that is drawn smoothly up to its edges. The first slot has it from now on.
    void makeTexture(GpuObject& texture, uint32_t format, int width, int height, int levels = 1);
    // Their numbers may come back for other objects.
    void deleteTexture(uint32_t texture);
    void deleteVertexArray(uint32_t vertexArray);
    void deleteProgram(uint32_t program);

    int width = 400, height = 400;                 // of the window, in pixels
    int drawCounter = 0, drawTriangleCounter = 0;  // of this frame
    int bufferCounter[2] = {0, 0};                 // of vertices and of indices, all that exist
    // For developers: these stand in the places of all others.
    std::optional<Factor> customSourceFactor, customDestinationFactor;

protected:
    // Takes over a new context, which has nothing of what the last one had.
    void begin();

private:
    struct Told {
        Blending blending;
        Culling culling = Culling::None;
        bool depthMask = true;
        Compare compare = Compare::Less;
        uint32_t program = 0, vertexArray = 0, frameBuffer = 0;
        uint32_t textures[8] = {};
        int activeSlot = 0;
    };
    Told told_;
    int targetWidth_ = 0, targetHeight_ = 0;
};
