/*
 * Makes a frame buffer with a colour texture and a buffer for depth and stencil, and directs
 * drawing into it. The constructor calls select() before it attaches the two, because OpenGL
 * attaches to the frame buffer that is bound. The new target therefore stays selected afterwards.
 */
#include "engine/core/PassTarget.h"

#include "base/clock.h"
#include "engine/core/Instance3D.h"

#include <GLES3/gl3.h>

PassTarget::PassTarget(int width, int height) : width(width), height(height) {
    Instance3D::current->makeTexture(texture_, GL_RGBA8, width, height);
    glBindRenderbuffer(GL_RENDERBUFFER, depth_.make(glGenRenderbuffers));
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
    frameBuffer_.make(glGenFramebuffers);
    select();
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_.get(), 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth_.get());
}

PassTarget::~PassTarget() {
    GLuint texture = texture_.take(), depth = depth_.take(), frameBuffer = frameBuffer_.take();
    if (!frameBuffer) return;
    // This target may still be the selected one, so drawing leaves it before its objects are
    // deleted.
    Instance3D::current->setRenderToBackBuffer();
    Instance3D::current->deleteTexture(texture);
    glDeleteRenderbuffers(1, &depth);
    glDeleteFramebuffers(1, &frameBuffer);
}

void PassTarget::select() {
    usedTime = CacheTimer::time;
    Instance3D::current->setRenderToTexture(frameBuffer_.get(), width, height);
}

void PassTarget::bind(int slot) { Instance3D::current->setTextureAt(slot, texture_.get()); }
