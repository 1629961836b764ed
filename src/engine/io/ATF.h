#pragma once
#include "engine/core/TextureSet.h"

#include <array>
#include <optional>

// Reads a texture file. It consists of a header and the pixels in the format of the GPU. If the file also has smaller
// versions of the picture, only the largest one is read. The result is empty if the file is damaged or has a format
// that the game doesn't support.
std::optional<Pixels> readATF(std::string_view bytes);
std::optional<Pixels> readATFHead(std::string_view bytes);  // reads only size and format, and leaves the pixels empty
// Reads a texture file with a cube map. The result is empty for other files, and for cube maps with compressed pixels.
std::optional<std::array<Pixels, 6>> readCube(std::string_view bytes);
// The fields of a texture file's header, for developers who look into a file.
struct ATFDecoder {
    explicit ATFDecoder(std::string_view bytes);
    std::string toString() const;

    uint32_t reserved = 0;
    int version = 0, format = 0, log2Width = 0, log2Height = 0, count = 0;
    bool cubemap = false;
};
// In a texture file width and height are powers of two. A picture of another size gets empty pixels at its right and
// lower edge.
std::string writeATF(const Pixels& pixels);
