/*
 * Turns stored bytes into float pictures whose colours are multiplied by alpha, edits those, and
 * turns them back. Data enters through readPixels and the constructor that takes Pixels, passes
 * through drawing, cropping and colour changes, and leaves through toPixels. Each edit has to keep
 * the colours multiplied by alpha, because over() and mix() rely on it.
 */
#include "art/Picture.h"

#include "base/files.h"
#include "engine/io/AlphaJpg.h"

namespace {

float clamp(float value) { return std::clamp(value, 0.f, 1.f); }

// Adding .5 before the cast rounds to the nearest byte instead of down: .5 gives 127.5 + .5 = 128.
char toByte(float value) { return static_cast<char>(static_cast<int>(clamp(value) * 255 + .5f)); }

// The index of a pixel's red byte; its alpha lies 3 bytes further. In a picture 10 pixels wide, x
// = 2 and y = 1 give (10 + 2) * 4 = 48, with the alpha at 51.
size_t offsetOf(const Pixels& pixels, int x, int y) {
    constexpr size_t bytesPerPixel = 4;
    return (static_cast<size_t>(y) * static_cast<size_t>(pixels.width) + static_cast<size_t>(x)) * bytesPerPixel;
}

// Gives each transparent pixel the colour of a visible neighbour. When the GPU resizes a picture, it mixes the pixels
// at an edge with their transparent neighbours, and a black neighbour would darken the edge.
void spreadColour(Pixels& pixels) {
    const std::string original = pixels.bytes;
    auto isVisible = [&](int x, int y) {
        bool isInside = x >= 0 && y >= 0 && x < pixels.width && y < pixels.height;
        return isInside && original[offsetOf(pixels, x, y) + 3];
    };
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x) {
            if (isVisible(x, y)) continue;
            for (auto [dx, dy] : {std::pair{-1, 0}, {1, 0}, {0, -1}, {0, 1}}) {
                if (!isVisible(x + dx, y + dy)) continue;
                // Replaces only the three colour bytes. The alpha stays 0, so the pixel remains
                // invisible and colours spread by just one pixel.
                pixels.bytes.replace(offsetOf(pixels, x, y), 3, original, offsetOf(pixels, x + dx, y + dy), 3);
                break;
            }
        }
}

}  // namespace

Picture::Picture(const Pixels& stored, Box part) : Picture(part.width, part.height) {
    mapPixels([&](int x, int y, Colour) {
        // From here on x and y count in the stored picture. The part may reach beyond it; those
        // pixels become transparent.
        x += part.x;
        y += part.y;
        bool isInside = x >= 0 && y >= 0 && x < stored.width && y < stored.height;
        if (!isInside) return Colour{};
        auto bytes = reinterpret_cast<const uint8_t*>(stored.bytes.data()) + offsetOf(stored, x, y);
        auto component = [&](int i) { return static_cast<float>(bytes[i]) / 255; };
        float alpha = component(3);
        return Colour{component(0) * alpha, component(1) * alpha, component(2) * alpha, alpha};
    });
}

Pixels Picture::toPixels() const {
    // Files and textures store the colours without the alpha that they are multiplied by in a Picture.
    Pixels stored{width, height, std::string(pixels.size() * 4, '\0')};
    char* to = stored.bytes.data();
    for (Colour pixel : pixels) {
        float alpha = clamp(pixel[3]);
        // A smaller alpha would round to byte 0. Skipping it avoids a division by zero and leaves
        // zeros, which spreadColour then fills from a neighbour.
        if (alpha >= .5f / 255) {
            for (int i = 0; i < 3; ++i) to[i] = toByte(pixel[i] / alpha);
            to[3] = toByte(alpha);
        }
        to += 4;
    }
    spreadColour(stored);
    return stored;
}

Picture& Picture::draw(const Picture& top, int x, int y) {
    // The range of columns of `top` that land on this picture. With x = -3, a `top` 10 wide and a
    // picture 5 wide, columns 3 to 7 are drawn on columns 0 to 4.
    int firstColumn = std::max(0, -x), columns = std::min(top.width, width - x);
    int firstRow = std::max(0, -y), rows = std::min(top.height, height - y);
    for (int i = firstRow; i < rows; ++i) {
        const Colour* source = top.row(i);
        Colour* target = row(i + y) + x;
        for (int j = firstColumn; j < columns; ++j) target[j] = over(source[j], target[j]);
    }
    return *this;
}

Picture Picture::cropped(Box box) const {
    Picture part(box.width, box.height);
    int left = std::max(0, -box.x), right = std::min(box.width, width - box.x);
    int top = std::max(0, -box.y), bottom = std::min(box.height, height - box.y);
    // Without any overlap in width, right - left isn't a valid count to copy. A box without
    // overlap in height needs no check, since the loop then doesn't run.
    if (left >= right) return part;
    for (int y = top; y < bottom; ++y) std::copy_n(row(y + box.y) + box.x + left, right - left, part.row(y) + left);
    return part;
}

Box Picture::visibleBox() const {
    int left = width, top = height, right = 0, bottom = 0;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            bool isVisible = row(y)[x][3] >= 1.f / 255;
            if (!isVisible) continue;
            left = std::min(left, x);
            // `right` and `bottom` lie one past the last visible pixel, so a single visible pixel
            // at x = 3 gives 4 - 3 = 1 as width. If `right` is still 0 at the end, nothing was
            // visible.
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = y + 1;
        }
    return right ? Box{left, top, right - left, bottom - top} : Box{};
}

Pixels readPixels(const std::string& path) {
    std::string problem;
    auto pixels = decodePicture(readFile(path).value_or(""), problem);
    if (!pixels) throw std::runtime_error(path + ": " + problem);
    return *pixels;
}
Picture readPicture(const std::string& path) { return Picture(readPixels(path)); }

Picture mirrored(const Picture& picture) {
    Picture turned = picture;
    for (int y = 0; y < turned.height; ++y) std::reverse(turned.row(y), turned.row(y) + turned.width);
    return turned;
}

Picture colourGraded(Picture picture, Grade grade) {
    return picture.mapPixels([&](int, int, Colour pixel) {
        float alpha = pixel[3];
        // Gamma isn't linear, so it must work on the colour without alpha; otherwise soft edges
        // would change differently from the inside. Nearly transparent pixels are dropped before
        // the division.
        if (alpha < .5f / 255) return Colour{};
        Colour colour = pixel / alpha;
        for (int i = 0; i < 3; ++i) colour[i] = std::pow(clamp(colour[i]), grade.gamma) * grade.gain;
        float light = (colour[0] + colour[1] + colour[2]) / 3;
        // Moves each component away from or towards the average. The clamp comes before the
        // multiplication by alpha, so no component ends up above the alpha.
        for (int i = 0; i < 3; ++i) colour[i] = clamp(light + (colour[i] - light) * grade.saturation) * alpha;
        colour[3] = alpha;
        return colour;
    });
}

Picture faded(Picture picture, float alpha) {
    // Scales all four components, which keeps the colours multiplied by the new alpha.
    for (Colour& pixel : picture.pixels) pixel *= alpha;
    return picture;
}

Picture tinted(Picture picture, Colour colour) {
    return picture.mapPixels([&](int, int, Colour pixel) {
        // The average already contains the pixel's alpha, so the result needs no further
        // multiplication. The alpha of `colour` is ignored.
        float light = (pixel[0] + pixel[1] + pixel[2]) / 3;
        return Colour{colour[0] * light, colour[1] * light, colour[2] * light, pixel[3]};
    });
}

Picture dyed(const Picture& picture, Colour colour) {
    float share = colour[3];
    if (share <= 0) return picture;
    // Dividing by the share gives the full colour back: rgb(0xFF0000, .5f) is stored as .5, 0, 0,
    // .5 and becomes 1, 0, 0, 1. tinted() works on a copy, so `picture` still has the old colours
    // to mix with.
    return tinted(picture, colour / share).mapPixels([&](int x, int y, Colour pixel) {
        return mix(picture.row(y)[x], pixel, share);
    });
}
