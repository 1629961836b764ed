#pragma once
#include "art/Picture.h"

#include <functional>

struct Point {
    float x = 0, y = 0;
};

// A shape is a function that returns the distance from a point to the shape's edge: positive outside, negative inside.
using Shape = std::function<float(Point)>;

Shape disc(Point centre, float radius);
Shape roundedBox(float left, float top, float right, float bottom,
                 float corner = 0);  // `corner`: radius of the corners
Shape polygon(std::vector<Point> corners);
// The inner corners lie at `inner` times the radius.
Shape star(Point centre, float radius, int points = 5, float inner = .45f);
Shape stroke(std::vector<Point> path, float width);  // a line along the path
Shape grown(Shape shape, float by);                  // larger by so many pixels on each side; smaller if negative
Shape outline(Shape shape, float width);             // only the outermost part of the shape
Shape joined(Shape a, Shape b);
Shape without(Shape a, Shape b);  // a, except where b is

// The colouring of a shape: either a single colour, or a function that returns the colour for a point and its depth.
// The depth is the distance from the point to the edge of the shape.
struct Paint {
    Paint(Colour colour) : at([colour](Point, float) { return colour; }) {}
    template <class F>
    requires std::is_invocable_r_v<Colour, F, Point, float> Paint(F f) : at(std::move(f)) {}
    std::function<Colour(Point, float depth)> at;
};
// Changes from `top` at the height `from` to `bottom` at the height `to`.
Paint gradient(Colour top, Colour bottom, float from, float to);
// Metal that is lit from the upper left. Its surface rises within `width` pixels from the edge of the shape, and is
// flat in the middle.
Paint metal(const Shape& shape, float width, Colour colour = rgb(0xE0B15C));
inline const Colour gold = rgb(0xE0B15C), black = rgb(0);

// Draws the shape on the picture.
Picture& fill(Picture& picture, const Shape& shape, const Paint& paint);
// The picture with a soft shadow behind everything that is visible in it. The shadow is two pixels lower.
Picture withShadow(const Picture& picture, float radius, float alpha);
// The picture with an outline around everything that is visible in it.
Picture withRim(const Picture& picture, float width, Colour colour = rgb(0x19120C));

// Smooth random numbers (value noise) from -1 to 1, for irregular surfaces. They change slowly: within a distance of
// about 1. The same arguments always return the same number.
float noise(float x, float y, uint32_t seed);
