#pragma once
#include "engine/core/Rectangle.h"

#include <cstdint>
#include <optional>

// The values of these three are the constants of OpenGL, so that they can be passed to it without a conversion.
enum class Factor : uint16_t { Zero = 0, One = 1, SourceColor = 0x300, SourceAlpha = 0x302, OneMinusSourceAlpha };
enum class Compare : uint16_t { Less = 0x201, Equal, Always = 0x207 };
enum class Culling : uint16_t { None = 0, Front = 0x404, Back };

// The factors by which a new colour is combined with the colour that is already there. Alpha has factors of its own, so
// that a picture which is first drawn into a render target looks the same when the target is drawn on the screen.
struct Blending {
    Factor source = Factor::One, destination = Factor::Zero;
    Factor sourceAlpha = Factor::One, destinationAlpha = Factor::Zero;
    bool operator==(const Blending&) const = default;
};

// The id of an OpenGL object such as a texture or a buffer. It is 0 if the object wasn't made yet, or if it was made in
// a drawing context that has been lost since.
class GpuObject {
public:
    uint32_t get() const { return context_ == currentContext ? id_ : 0; }
    void set(uint32_t id) {
        id_ = id;
        context_ = currentContext;
    }
    // Makes the object with glGenTextures, glGenBuffers or a similar function, and returns its id.
    template <class F> uint32_t make(F generate) {
        generate(1, &id_);
        context_ = currentContext;
        return id_;
    }
    // Returns the id and forgets it: the caller now has to delete the object.
    uint32_t take() {
        uint32_t id = get();
        id_ = 0;
        return id;
    }

    static inline int currentContext = 0;  // the number of the present drawing context; each context has another one

private:
    uint32_t id_ = 0;
    int context_ = 0;
};

// The settings of the drawing context. They are remembered, so that OpenGL is called only for a setting that changes.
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
    // Clips everything that is drawn next. The rectangle is in pixels of the window, from its top left corner, also
    // while a render target of another size is selected. Null switches clipping off.
    void setScissorRectangle(const Rectangle* rectangle);
    // The use of the stencil: Mark marks the pixels that are drawn next, and Show draws only on marked pixels.
    enum class Stencil : uint8_t { Off, Mark, Show };
    void setStencil(Stencil use);

    // Selects what is drawn into from now on: a frame buffer of this size, or the window.
    void setRenderToTexture(uint32_t frameBuffer, int width, int height);
    void setRenderToBackBuffer() { setRenderToTexture(0, width, height); }
    void clear(float red, float green, float blue, float alpha);
    // Draws the first `count` triangles of the selected vertex array.
    void drawTriangles(int count);
    // Draws `count` instances of a quad. Each one reads the next values of the selected vertex array.
    void drawPictures(int count);

    // Makes a texture with smooth scaling and clamped edges, and binds it to slot 0.
    void makeTexture(GpuObject& texture, uint32_t format, int width, int height, int levels = 1);
    // The delete functions delete an OpenGL object and forget that it was selected, because OpenGL may give its id to a
    // new object.
    void deleteTexture(uint32_t texture);
    void deleteVertexArray(uint32_t vertexArray);
    void deleteProgram(uint32_t program);

    int width = 400, height = 400;                 // the size of the window in pixels
    int drawCounter = 0, drawTriangleCounter = 0;  // draw calls and triangles in this frame
    int bufferCounter[2] = {0, 0};                 // how many buffers exist: with vertices, with indices
    // Factors for developers: if they are set, they replace the factors of all materials.
    std::optional<Factor> customSourceFactor, customDestinationFactor;

protected:
    // Prepares a new drawing context. All objects and settings of the previous one are lost.
    void begin();

private:
    struct Settings {
        Blending blending;
        Culling culling = Culling::None;
        bool depthMask = true;
        Compare compare = Compare::Less;
        uint32_t program = 0, vertexArray = 0, frameBuffer = 0;
        uint32_t textures[8] = {};
        int activeSlot = 0;
    };
    Settings current_;
    int targetWidth_ = 0, targetHeight_ = 0;
};
