#include "engine/core/PassTarget.h"

#include "base/clock.h"
#include "engine/core/Instance3D.h"

#include <GLES3/gl3.h>

PassTarget::PassTarget(int width, int height) : width(width), height(height) {
    GLuint texture = 0, depth = 0, frameBuffer = 0;
    glGenTextures(1, &texture);
    texture_.set(texture);
    bind(0);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    for (GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
    glGenRenderbuffers(1, &depth);
    depth_.set(depth);
    glBindRenderbuffer(GL_RENDERBUFFER, depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
    glGenFramebuffers(1, &frameBuffer);
    frameBuffer_.set(frameBuffer);
    select();
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth);
}

PassTarget::~PassTarget() {
    GLuint texture = texture_.take(), depth = depth_.take(), frameBuffer = frameBuffer_.take();
    if (!frameBuffer) return;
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
