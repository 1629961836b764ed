#pragma once
#include "engine/core/TextureSet.h"

#include <array>

// A cube map: six equally large pictures for its sides, in the order right, left, top, bottom, front, back. The game
// doesn't use one yet.
class CubeTexture {
public:
    explicit CubeTexture(const std::array<Pixels, 6>& sides);
    ~CubeTexture();
    CubeTexture(const CubeTexture&) = delete;
    CubeTexture& operator=(const CubeTexture&) = delete;

    void bind(int slot) const;  // a flat texture that is bound to the same slot stays there

private:
    GpuObject texture_;
};
