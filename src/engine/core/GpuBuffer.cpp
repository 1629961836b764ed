#include "engine/core/GpuBuffer.h"

#include "engine/core/Instance3D.h"

#include <GLES3/gl3.h>

void GpuBuffer::upload(const void* data, size_t bytes) {
    if (!buffer_.get()) {
        buffer_.make(glGenBuffers);
        ++Instance3D::current->bufferCounter[kind_];
    }
    // The copy target isn't used for drawing. Binding the buffer there leaves the selected vertex array unchanged.
    glBindBuffer(GL_COPY_WRITE_BUFFER, buffer_.get());
    glBufferData(GL_COPY_WRITE_BUFFER, static_cast<GLsizeiptr>(bytes), data, GL_DYNAMIC_DRAW);
}

void GpuBuffer::dispose() {
    uint32_t buffer = buffer_.take();
    if (!buffer) return;
    glDeleteBuffers(1, &buffer);
    --Instance3D::current->bufferCounter[kind_];
}
