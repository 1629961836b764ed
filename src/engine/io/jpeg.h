#pragma once
#include "engine/core/TextureSet.h"

#include <optional>

constexpr int largestSide = 8192;  // of a picture; no GPU of ours takes more

std::optional<Pixels> decodeJpeg(std::string_view bytes, std::string& problem);
std::string encodeJpeg(const Pixels& picture, int quality);  // 1 to 100; without the alpha

std::optional<Pixels> decodeJpegXr(std::string_view bytes, std::string& problem);
