#pragma once
#include "engine/core/TextureSet.h"

#include <array>

// Six pictures as the sides of a cube: right, left, top, bottom, front, back. Nothing of ours asks for it.
class CubeTexture {
public:
    explicit CubeTexture(const std::array<Pixels, 6>& sides);
    ~CubeTexture();
    CubeTexture(const CubeTexture&) = delete;
    CubeTexture& operator=(const CubeTexture&) = delete;

    void bind(int slot) const;  // beside the flat texture of that slot

private:
    GpuObject texture_;
};
