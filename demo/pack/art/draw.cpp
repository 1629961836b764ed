/*
 * Draws smooth shapes by calculation instead of from images. A Shape is a function that returns
 * the distance in pixels from a point to the shape's edge, negative inside; a Paint returns the
 * colour for a point and its depth below the edge. Shapes are built and combined first, then
 * fill() evaluates them at each pixel. The functions for shadow and rim work on finished pictures
 * and return new ones of the same size, so whatever would reach beyond the border is cut off.
 */
#include "art/draw.h"

namespace {

constexpr float pi = 3.14159265f;

Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
float dot(Point a, Point b) { return a.x * b.x + a.y * b.y; }
float length(Point a) { return std::hypot(a.x, a.y); }

float distanceToSegment(Point p, Point from, Point to) {
    Point segment = to - from, toPoint = p - from;
    // The share of the way along the segment at which the nearest point lies; the clamp keeps it
    // between the ends. For p = (3, 4) and a segment from (0, 0) to (10, 0) it is 30 / 100 = .3,
    // and the distance is 4. The lower limit of the divisor lets a segment of length 0 act as a
    // point.
    float share = std::clamp(dot(toPoint, segment) / std::max(dot(segment, segment), 1e-6f), 0.f, 1.f);
    return length({toPoint.x - segment.x * share, toPoint.y - segment.y * share});
}

// A random number from -1 to 1 that depends only on the arguments.
float randomAt(int x, int y, uint32_t seed) {
    // Unsigned numbers wrap around on overflow, so negative coordinates and large products are
    // well defined here.
    uint32_t h = static_cast<uint32_t>(x) * 0x9E3779B1u ^ static_cast<uint32_t>(y) * 0x85EBCA77u ^ seed * 0xC2B2AE3Du;
    h = (h ^ h >> 15) * 0x2C1B3C6Du;
    h = (h ^ h >> 12) * 0x297A2D39u;
    return static_cast<float>((h ^ h >> 15) & 0xFFFF) / 32767.5f - 1;
}

}  // namespace

Shape disc(Point centre, float radius) {
    return [=](Point p) { return length(p - centre) - radius; };
}

Shape roundedBox(float left, float top, float right, float bottom, float corner) {
    return [=](Point p) {
        // x and y are measured from a box that is smaller by `corner` on each side; subtracting
        // `corner` at the end grows it back with round corners. From 0 to 10 with corner 2, a
        // point at x = 10 halfway down has x = 5 - 5 + 2 = 2, so its distance is 2 - 2 = 0.
        float x = std::abs(p.x - (left + right) / 2) - (right - left) / 2 + corner;
        float y = std::abs(p.y - (top + bottom) / 2) - (bottom - top) / 2 + corner;
        return length({std::max(x, 0.f), std::max(y, 0.f)}) + std::min(std::max(x, y), 0.f) - corner;
    };
}

Shape polygon(std::vector<Point> corners) {
    // The distance to the nearest edge, negative inside the polygon.
    return [corners = std::move(corners)](Point p) {
        float nearest = 1e9f;
        bool isInside = false;
        for (size_t i = 0; i < corners.size(); ++i) {
            // The first corner is paired with the last one, which closes the polygon.
            Point a = corners[i], b = corners[i ? i - 1 : corners.size() - 1];
            nearest = std::min(nearest, distanceToSegment(p, a, b));
            // A point is inside when a line from it to the right crosses the edges an odd number of times.
            bool isBetween = (a.y > p.y) != (b.y > p.y);
            // isBetween also guarantees that a.y and b.y differ, so the division can't be by zero.
            if (isBetween && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) isInside = !isInside;
        }
        return isInside ? -nearest : nearest;
    };
}

Shape star(Point centre, float radius, int points, float inner) {
    std::vector<Point> corners;
    for (int i = 0; i < points * 2; ++i) {
        // y grows downwards, so starting at -pi / 2 puts the first point at the top. Outer and
        // inner corners alternate: 5 points give 10 corners, 36 degrees apart.
        float angle = pi * static_cast<float>(i) / static_cast<float>(points) - pi / 2;
        bool isInnerCorner = i % 2;
        float distance = isInnerCorner ? radius * inner : radius;
        corners.push_back({centre.x + std::cos(angle) * distance, centre.y + std::sin(angle) * distance});
    }
    return polygon(std::move(corners));
}

Shape stroke(std::vector<Point> path, float width) {
    return [path = std::move(path), width](Point p) {
        float nearest = 1e9f;
        for (size_t i = 1; i < path.size(); ++i)
            nearest = std::min(nearest, distanceToSegment(p, path[i - 1], path[i]));
        // The ends and bends are round, since the distance is taken to the nearest place on the
        // path. A path with fewer than two points draws nothing.
        return nearest - width / 2;
    };
}

Shape grown(Shape shape, float by) {
    return [shape = std::move(shape), by](Point p) { return shape(p) - by; };
}

Shape outline(Shape shape, float width) {
    // The line lies inside the edge of the shape. With width 4, distances 0 and -4 both give 0,
    // and -2 gives -2, the middle of the line.
    return [shape = std::move(shape), width](Point p) { return std::abs(shape(p) + width / 2) - width / 2; };
}

Shape joined(Shape a, Shape b) {
    return [a = std::move(a), b = std::move(b)](Point p) { return std::min(a(p), b(p)); };
}

Shape without(Shape a, Shape b) {
    // Negating b swaps its inside and outside, and the maximum is negative only where both are:
    // inside a and outside b.
    return [a = std::move(a), b = std::move(b)](Point p) { return std::max(a(p), -b(p)); };
}

Paint gradient(Colour top, Colour bottom, float from, float to) {
    // `from` and `to` must differ, because their difference is the divisor.
    return [=](Point p, float) { return mix(top, bottom, std::clamp((p.y - from) / (to - from), 0.f, 1.f)); };
}

Paint metal(const Shape& shape, float width, Colour colour) {
    return [=](Point p, float depth) {
        // Goes from 1 at the edge of the shape to -1 where the surface becomes flat.
        float rise = std::cos(std::clamp(depth / width, 0.f, 1.f) * pi);
        // The change of the distance across one pixel, which points out of the shape. At a top
        // edge it is about (0, -1), so with rise = 1 the light is .62 + .55 * .85 = 1.09, and the
        // part above .95 adds a yellowish shine. At a bottom edge it is only .15.
        Point slope{shape({p.x + .5f, p.y}) - shape({p.x - .5f, p.y}),
                    shape({p.x, p.y + .5f}) - shape({p.x, p.y - .5f})};
        constexpr Point lightDirection{.5f, .85f};
        float light = .62f - .55f * rise * dot(slope, lightDirection) + .18f * (1 - rise * rise);
        Colour lit = colour * light + rgb(0xFFF4D0) * std::max(0.f, light - .95f);
        // Multiplying by the light changed the alpha too, so it is set back to opaque; fill() then
        // applies the coverage.
        lit[3] = 1;
        return lit;
    };
}

Picture& fill(Picture& picture, const Shape& shape, const Paint& paint) {
    return picture.mapPixels([&](int x, int y, Colour below) {
        // Measures at the centre of the pixel. A centre exactly on the edge gets coverage .5, and
        // one half a pixel inside gets 1.
        Point p{static_cast<float>(x) + .5f, static_cast<float>(y) + .5f};
        float distance = shape(p);
        float coverage = std::clamp(.5f - distance, 0.f, 1.f);  // below 1 at the edge, which makes it smooth
        if (coverage <= 0) return below;
        float depth = std::max(0.f, -distance);
        return over(paint.at(p, depth) * coverage, below);
    });
}

Picture withShadow(const Picture& picture, float radius, float alpha) {
    constexpr int down = 2;
    Picture shadow = picture;
    for (Colour& pixel : shadow.pixels) pixel = rgb(0, pixel[3] * alpha);
    // The order matters: the shadow goes on an empty picture first, two pixels lower, and the
    // picture covers it.
    return Picture(picture.width, picture.height).draw(blurred(shadow, radius), 0, down).draw(picture, 0, 0);
}

Picture withRim(const Picture& picture, float width, Colour colour) {
    // A pixel belongs to the rim as far as a visible pixel of the picture lies within `width`.
    int reach = static_cast<int>(std::ceil(width));
    Picture rim(picture.width, picture.height);
    rim.mapPixels([&](int x, int y, Colour) {
        int left = std::max(0, x - reach), right = std::min(picture.width - 1, x + reach);
        int top = std::max(0, y - reach), bottom = std::min(picture.height - 1, y + reach);
        float coverage = 0;
        for (int j = top; j <= bottom; ++j)
            for (int i = left; i <= right; ++i) {
                float distance = std::hypot(static_cast<float>(i - x), static_cast<float>(j - y));
                float alpha = picture.row(j)[i][3];
                // Takes the strongest neighbour, not the sum, so that many faint ones don't add up
                // to a solid rim. With width 2, an opaque pixel at distance 2 gives .5 and one at
                // 3 gives 0.
                coverage = std::max(coverage, alpha * std::clamp(width + .5f - distance, 0.f, 1.f));
            }
        return colour * coverage;
    });
    return rim.draw(picture, 0, 0);
}

float noise(float x, float y, uint32_t seed) {
    // Interpolates between the random numbers at the four whole coordinates around the point.
    int left = static_cast<int>(std::floor(x)), top = static_cast<int>(std::floor(y));
    // Flattens the curve at both ends, so no creases show where two cells meet. A share of .25
    // becomes .0625 * 2.5 = .156.
    auto smooth = [](float t) { return t * t * (3 - 2 * t); };
    float shareX = smooth(x - static_cast<float>(left)), shareY = smooth(y - static_cast<float>(top));
    auto valueInRow = [&](int row) {
        return std::lerp(randomAt(left, row, seed), randomAt(left + 1, row, seed), shareX);
    };
    return std::lerp(valueInRow(top), valueInRow(top + 1), shareY);
}
