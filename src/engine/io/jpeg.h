#pragma once
#include "engine/core/TextureSet.h"

#include <optional>

constexpr int largestSide = 8192;  // pictures that are wider or higher are refused, because GPUs can't draw them

// `problem` is set to an error message if the picture can't be decoded.
std::optional<Pixels> decodeJpeg(std::string_view bytes, std::string& problem);
std::string encodeJpeg(const Pixels& picture, int quality);  // the quality goes from 1 to 100; alpha is left out

std::optional<Pixels> decodeJpegXr(std::string_view bytes, std::string& problem);
