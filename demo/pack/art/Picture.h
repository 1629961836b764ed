#pragma once
#include "engine/core/TextureSet.h"

// Red, green, blue and alpha from 0 to 1. The colours are multiplied by the alpha, so that whatever mixes pixels needs
// no care for the transparent ones.
using Colour = float __attribute__((vector_size(16)));

constexpr Colour rgb(uint32_t hex, float alpha = 1) {
    auto part = [&](int shift) { return static_cast<float>(hex >> shift & 0xFF) / 255 * alpha; };
    return Colour{part(16), part(8), part(0), alpha};
}
constexpr Colour mix(Colour a, Colour b, float share) { return a + (b - a) * share; }
inline Colour over(Colour top, Colour below) { return top + below * (1 - top[3]); }

struct Box {
    int x = 0, y = 0, width = 0, height = 0;
};

// A picture to work on: rows from the top.
struct Picture {
    Picture() = default;
    Picture(int width, int height, Colour fill = Colour{})
        : width(width), height(height), pixels(static_cast<size_t>(width) * static_cast<size_t>(height), fill) {}
    explicit Picture(const Pixels& stored) : Picture(stored, {0, 0, stored.width, stored.height}) {}
    Picture(const Pixels& stored, Box part);
    Pixels stored() const;

    Colour* row(int y) { return pixels.data() + static_cast<ptrdiff_t>(y) * width; }
    const Colour* row(int y) const { return pixels.data() + static_cast<ptrdiff_t>(y) * width; }
    bool has(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }

    // Changes each pixel: f(x, y, colour).
    template <class F> Picture& each(F f) {
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) row(y)[x] = f(x, y, row(y)[x]);
        return *this;
    }
    // Lays another picture on this one; what lies outside is cut.
    Picture& lay(const Picture& top, int x, int y, float alpha = 1);
    // Beyond the edges it is transparent.
    Picture cut(Box box) const;
    // The smallest box around all that shows.
    Box content() const;

    int width = 0, height = 0;
    std::vector<Colour> pixels;
};

Pixels readPixels(const std::string& path);
Picture readPicture(const std::string& path);

Picture mirrored(const Picture& picture);
Picture scaled(const Picture& picture, int width, int height);
Picture scaled(const Picture& picture, double factor);
Picture blurred(const Picture& picture, float radius);
// Takes away what a blur of this radius would leave, and so makes enlarged pictures crisp again.
Picture sharpened(const Picture& picture, float radius, float amount);

struct Grade {
    float gamma = 1, gain = 1, saturation = 1;
};
Picture graded(Picture picture, Grade grade);
Picture faded(Picture picture, float alpha);
// Light and dark of the picture in one colour.
Picture tinted(Picture picture, Colour colour);
// The same mixed with its own colours; the alpha says how much of it.
Picture dyed(const Picture& picture, Colour colour);
