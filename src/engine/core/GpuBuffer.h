#pragma once
#include "engine/core/GpuState.h"

#include <cstddef>

// A buffer on the GPU that holds vertices or indices.
class GpuBuffer {
public:
    enum Kind : uint8_t { Vertices, Indices };
    explicit GpuBuffer(Kind kind) : kind_(kind) {}
    ~GpuBuffer() { dispose(); }
    GpuBuffer(const GpuBuffer&) = delete;
    GpuBuffer& operator=(const GpuBuffer&) = delete;

    // Replaces the whole content of the buffer. Draw calls that were already made still use the old content.
    void upload(const void* data, size_t bytes);
    uint32_t get() const { return buffer_.get(); }
    void dispose();

private:
    GpuObject buffer_;
    Kind kind_;
};
