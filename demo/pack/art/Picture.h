#pragma once
#include "engine/core/TextureSet.h"

// Red, green, blue and alpha from 0 to 1. The colours are multiplied by the alpha (premultiplied), so that transparent
// pixels need no special case when pixels are mixed.
using Colour = float __attribute__((vector_size(16)));

constexpr Colour rgb(uint32_t hex, float alpha = 1) {
    auto part = [&](int shift) { return static_cast<float>(hex >> shift & 0xFF) / 255 * alpha; };
    return Colour{part(16), part(8), part(0), alpha};
}
// share 0 returns a, share 1 returns b.
constexpr Colour mix(Colour a, Colour b, float share) { return a + (b - a) * share; }
// The colour that results when `top` is drawn on `below`.
inline Colour over(Colour top, Colour below) { return top + below * (1 - top[3]); }

struct Box {
    int x = 0, y = 0, width = 0, height = 0;
};

// A picture that can be drawn on. Its rows are stored from the top.
struct Picture {
    Picture() = default;
    Picture(int width, int height, Colour fill = Colour{})
        : width(width), height(height), pixels(static_cast<size_t>(width) * static_cast<size_t>(height), fill) {}
    explicit Picture(const Pixels& stored) : Picture(stored, {0, 0, stored.width, stored.height}) {}
    Picture(const Pixels& stored, Box part);  // only this part of the stored pixels
    Pixels toPixels() const;                  // with a byte for each colour, as files and textures store it

    Colour* row(int y) { return pixels.data() + static_cast<ptrdiff_t>(y) * width; }
    const Colour* row(int y) const { return pixels.data() + static_cast<ptrdiff_t>(y) * width; }
    bool has(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }

    // Replaces the colour of each pixel by what f(x, y, colour) returns.
    template <class F> Picture& mapPixels(F f) {
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) row(y)[x] = f(x, y, row(y)[x]);
        return *this;
    }
    // Draws another picture on this one, with its upper left corner at x and y. What lies outside is clipped.
    Picture& draw(const Picture& top, int x, int y);
    // A copy of the part in the box. Where the box exceeds the picture, the copy is transparent.
    Picture cropped(Box box) const;
    // The smallest box that contains all visible pixels. Its width is 0 when the picture is empty.
    Box visibleBox() const;

    int width = 0, height = 0;
    std::vector<Colour> pixels;
};

Pixels readPixels(const std::string& path);
Picture readPicture(const std::string& path);

Picture mirrored(const Picture& picture);
Picture scaled(const Picture& picture, int width, int height);
Picture scaled(const Picture& picture, double factor);
Picture blurred(const Picture& picture, float radius);
// Makes edges clearer, for pictures that were enlarged. `radius` is the width in pixels of the blur to remove, and
// `amount` its strength.
Picture sharpened(const Picture& picture, float radius, float amount);

struct Grade {
    float gamma = 1;       // below 1 lightens the dark colours
    float gain = 1;        // brightness
    float saturation = 1;  // 0: grey
};
Picture colourGraded(Picture picture, Grade grade);
Picture faded(Picture picture, float alpha);
// The picture in shades of a single colour.
Picture tinted(Picture picture, Colour colour);
// The picture's own colours mixed with its tinted copy. The alpha of `colour` is the share of the tinted copy.
Picture dyed(const Picture& picture, Colour colour);
