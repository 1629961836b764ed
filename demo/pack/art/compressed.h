#pragma once
#include "art/Picture.h"

// The picture in a format that the GPU decompresses by itself (DXT1): half a byte for each pixel, without alpha. It
// suits the ground of scenes and landscapes. Width and height must be multiples of four.
Pixels compressed(const Picture& picture);
