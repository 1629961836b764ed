#pragma once
#include "engine/core/TextureSet.h"

#include <optional>

// Decodes a picture file. The format is recognised by the content of the file, not by its name. It can be PNG, JPEG,
// JPEG with alpha (see AlphaJpg) or JPEG XR. `problem` is set to an error message if the picture can't be decoded, or
// if it was decoded without its alpha because that is damaged.
std::optional<Pixels> decodePicture(std::string_view bytes, std::string& problem);

// A JPEG file has no alpha. The game therefore appends the alpha of the picture, compressed, and a mark that tells
// where it begins.
struct AlphaJpg {
    // The compressed alpha at the end of the file, or nothing if the file has none.
    static std::optional<std::string_view> decode1(std::string_view bytes);
    // Sets the alpha of the picture. `alpha` has one byte for each pixel; for missing bytes the pixels are transparent.
    static void decode2(Pixels& picture, std::string_view alpha);
    // Writes the picture as a JPEG, with alpha if a pixel isn't opaque. The quality goes from 1 to 100.
    static std::string encode(const Pixels& picture, int quality);
};

std::string encodePng(const Pixels& picture);
