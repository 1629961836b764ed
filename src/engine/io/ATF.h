#pragma once
#include "engine/core/TextureSet.h"

#include <array>
#include <optional>

// Texture files: a head and the picture as the GPU takes it. Of several sizes of the picture only the first is read.
// Nothing when the file is damaged or of a form that we don't draw.
std::optional<Pixels> readATF(std::string_view bytes);
std::optional<Pixels> readATFHead(std::string_view bytes);  // size and format alone
// Of a file whose flag says so: plain colours for each side of a cube.
std::optional<std::array<Pixels, 6>> readCube(std::string_view bytes);
// Such a head as it stands there, for developers.
struct ATFDecoder {
    explicit ATFDecoder(std::string_view bytes);
    std::string toString() const;

    uint32_t reserved = 0;
    int version = 0, format = 0, log2Width = 0, log2Height = 0, count = 0;
    bool cubemap = false;
};
// Sides are powers of two: other pictures are filled up on the right and below.
std::string writeATF(const Pixels& pixels);
