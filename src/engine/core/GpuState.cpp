/*
 * Passes drawing settings on to OpenGL and skips calls that would change nothing. The setters that
 * use updateIfDifferent() compare the wanted value with `current_`, so that has to agree with the
 * real state of the context: begin() starts both from the same values, and the delete functions
 * reset the ids they remove. Scissor, stencil and viewport aren't remembered and are set at each
 * call. The scissor depends on the target size that setRenderToTexture() keeps, so the target has
 * to be selected first.
 */
#include "engine/core/GpuState.h"

#include "engine/core/Instance3D.h"

#include <GLES3/gl3.h>

#include <cmath>

namespace {

// Sets `last` to the value. Returns whether it was another value before.
template <class T> bool updateIfDifferent(T& last, const T& value) {
    if (last == value) return false;
    last = value;
    return true;
}

}  // namespace

void GpuState::begin() {
    ++GpuObject::currentContext;
    // The defaults of Settings are what a new context starts with. Values left from the previous
    // one would make the setters skip calls that are needed.
    current_ = {};
    bufferCounter[0] = bufferCounter[1] = 0;
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ZERO);
    glEnable(GL_DEPTH_TEST);
    glFrontFace(GL_CW);
}

GpuState::~GpuState() {
    // From here on get() returns 0 for each existing GpuObject, so a buffer destroyed later
    // returns from dispose() before it uses `current`.
    ++GpuObject::currentContext;
    Instance3D::current = nullptr;
}

void GpuState::setBlending(const Blending& wanted) {
    Blending blending = wanted;
    blending.source = customSourceFactor.value_or(wanted.source);
    blending.destination = customDestinationFactor.value_or(wanted.destination);
    // The comparison comes after the custom factors are put in, so a change of these takes effect
    // at the next call even if `wanted` is the same.
    if (!updateIfDifferent(current_.blending, blending)) return;
    auto value = [](Factor factor) { return static_cast<GLenum>(factor); };
    glBlendFuncSeparate(value(blending.source), value(blending.destination), value(blending.sourceAlpha),
                        value(blending.destinationAlpha));
}

void GpuState::setCulling(Culling faces) {
    if (!updateIfDifferent(current_.culling, faces)) return;
    if (faces == Culling::None) return glDisable(GL_CULL_FACE);
    glEnable(GL_CULL_FACE);
    glCullFace(static_cast<GLenum>(faces));
}

void GpuState::setDepthTest(bool mask, Compare compare) {
    if (updateIfDifferent(current_.depthMask, mask)) glDepthMask(mask);
    if (updateIfDifferent(current_.compare, compare)) glDepthFunc(static_cast<GLenum>(compare));
}

void GpuState::setProgram(uint32_t program) {
    if (updateIfDifferent(current_.program, program)) glUseProgram(program);
}

void GpuState::setTextureAt(int slot, uint32_t texture) {
    if (!updateIfDifferent(current_.textures[slot], texture)) return;
    // The slot is activated only when a texture has to be bound, so a skipped call may leave
    // another slot active.
    if (updateIfDifferent(current_.activeSlot, slot)) glActiveTexture(GL_TEXTURE0 + slot);
    glBindTexture(GL_TEXTURE_2D, texture);
}

void GpuState::setVertexArray(uint32_t vertexArray) {
    if (updateIfDifferent(current_.vertexArray, vertexArray)) glBindVertexArray(vertexArray);
}

void GpuState::setScissorRectangle(const Rectangle* rectangle) {
    if (!rectangle) return glDisable(GL_SCISSOR_TEST);
    glEnable(GL_SCISSOR_TEST);
    double scaleX = double(targetWidth_) / width, scaleY = double(targetHeight_) / height;
    // The edges are rounded, not the size, so neighbouring rectangles meet without a gap. With a
    // window 600 high and a target 300 high, y from 50 to 150 gives top 25 and bottom 75: the
    // scissor starts 225 from below and is 50 high.
    auto left = std::lround(rectangle->x * scaleX), right = std::lround(rectangle->right() * scaleX);
    auto top = std::lround(rectangle->y * scaleY), bottom = std::lround(rectangle->bottom() * scaleY);
    auto distanceFromBelow = targetHeight_ - bottom;  // OpenGL counts from the lower edge
    glScissor(left, distanceFromBelow, std::max(0L, right - left), std::max(0L, bottom - top));
}

void GpuState::setStencil(Stencil use) {
    if (use == Stencil::Off) return glDisable(GL_STENCIL_TEST);
    constexpr int mark = 1, allBits = 255;
    glEnable(GL_STENCIL_TEST);
    if (use == Stencil::Mark) {
        glStencilFunc(GL_ALWAYS, mark, allBits);
        // The mark is written only where the depth test passes as well.
        glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    } else {
        glStencilFunc(GL_EQUAL, mark, allBits);
        glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    }
}

void GpuState::setRenderToTexture(uint32_t frameBuffer, int targetWidth, int targetHeight) {
    if (updateIfDifferent(current_.frameBuffer, frameBuffer)) glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    targetWidth_ = targetWidth;
    targetHeight_ = targetHeight;
    glViewport(0, 0, targetWidth, targetHeight);
}

void GpuState::clear(float red, float green, float blue, float alpha) {
    if (updateIfDifferent(current_.depthMask, true)) glDepthMask(true);  // otherwise the depth wouldn't be cleared
    // A scissor would limit the clearing to its rectangle. It stays off afterwards.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(red, green, blue, alpha);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void GpuState::drawTriangles(int count) {
    ++drawCounter;
    drawTriangleCounter += count;
    glDrawElements(GL_TRIANGLES, count * 3, GL_UNSIGNED_SHORT, nullptr);
}

void GpuState::drawPictures(int count) {
    ++drawCounter;
    drawTriangleCounter += 2 * count;
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, count);
}

void GpuState::makeTexture(GpuObject& texture, uint32_t format, int width, int height, int levels) {
    // A new id differs from the remembered one, so this binds it and makes slot 0 active for the
    // calls below.
    setTextureAt(0, texture.make(glGenTextures));
    glTexStorage2D(GL_TEXTURE_2D, levels, format, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    for (GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
}

void GpuState::deleteTexture(uint32_t texture) {
    for (uint32_t& bound : current_.textures)
        if (bound == texture) bound = 0;
    glDeleteTextures(1, &texture);
}

void GpuState::deleteVertexArray(uint32_t vertexArray) {
    if (current_.vertexArray == vertexArray) current_.vertexArray = 0;
    glDeleteVertexArrays(1, &vertexArray);
}

void GpuState::deleteProgram(uint32_t program) {
    if (current_.program == program) current_.program = 0;
    glDeleteProgram(program);
}
