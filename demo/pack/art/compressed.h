#pragma once
#include "art/Picture.h"

// For the GPU: half a byte a pixel, without alpha. Good for grounds and landscapes. Sides are multiples of four.
Pixels compressed(const Picture& picture);
