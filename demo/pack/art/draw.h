#pragma once
#include "art/Picture.h"

#include <functional>

struct Point {
    float x = 0, y = 0;
};

// How far a point lies outside of a shape; inside it is negative.
using Shape = std::function<float(Point)>;

Shape disc(Point centre, float radius);
Shape slab(float left, float top, float right, float bottom, float corner = 0);
Shape polygon(std::vector<Point> corners);
Shape star(Point centre, float radius, int points = 5, float inner = .45f);
Shape stroke(std::vector<Point> path, float width);
Shape grown(Shape shape, float by);  // or shrunk
Shape outline(Shape shape, float width);
Shape joined(Shape a, Shape b);
Shape without(Shape a, Shape b);

// The colour of a point: one for all, or by the place and how deep it lies in the shape.
struct Paint {
    Paint(Colour colour) : at([colour](Point, float) { return colour; }) {}
    template <class F>
    requires std::is_invocable_r_v<Colour, F, Point, float> Paint(F f) : at(std::move(f)) {}
    std::function<Colour(Point, float depth)> at;
};
Paint vertical(Colour top, Colour bottom, float from, float to);
// Metal that rises from the edge to the middle of a rim of this width, with the light from the upper left.
Paint metal(const Shape& shape, float width, Colour colour = rgb(0xE0B15C));
inline const Colour gold = rgb(0xE0B15C), iron = rgb(0x9AA0A6), black = rgb(0);

Picture& fill(Picture& picture, const Shape& shape, const Paint& paint);
// A soft shadow that falls from whatever the picture shows, on a picture as large.
Picture shadowed(const Picture& picture, float radius, float alpha = .6f, int down = 2);
// A rim of this colour around all that shows.
Picture rimmed(const Picture& picture, float width, Colour colour = rgb(0x19120C));

// Slow light and dark from -1 to 1, the same at each run.
float noise(float x, float y, uint32_t seed);
