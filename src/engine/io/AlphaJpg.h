#pragma once
#include "engine/core/TextureSet.h"

#include <optional>

// Pictures as files: PNG, JPEG, JPEG with a plane of alpha behind it, and JPEG XR. What counts is what a file holds,
// not what it is called. `problem` says why there is no picture, or why it isn't quite the one that was stored.
std::optional<Pixels> decodePicture(std::string_view bytes, std::string& problem);

struct AlphaJpg {
    // The plane of alpha in whole, when the file has one. It holds a byte a pixel.
    static std::optional<std::string_view> decode1(std::string_view bytes);
    // Gives the picture this alpha. Nothing was stored for pixels beyond the plane's end.
    static void decode2(Pixels& picture, std::string_view alpha);
    static std::string encode(const Pixels& picture, int quality);
};

std::string encodePng(const Pixels& picture);
