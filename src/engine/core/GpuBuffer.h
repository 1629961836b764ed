#pragma once
#include "engine/core/GpuState.h"

#include <cstddef>

// Numbers on the GPU: vertices or indices.
class GpuBuffer {
public:
    enum Kind : uint8_t { Vertices, Indices };
    explicit GpuBuffer(Kind kind) : kind_(kind) {}
    ~GpuBuffer() { dispose(); }
    GpuBuffer(const GpuBuffer&) = delete;
    GpuBuffer& operator=(const GpuBuffer&) = delete;

    // Replaces all that it holds. What is drawn already keeps the old numbers.
    void upload(const void* data, size_t bytes);
    uint32_t get() const { return buffer_.get(); }
    void dispose();

private:
    GpuObject buffer_;
    Kind kind_;
};
