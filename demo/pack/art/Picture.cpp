#include "art/Picture.h"

#include "base/files.h"
#include "engine/io/AlphaJpg.h"

namespace {

float clamp(float value) { return std::clamp(value, 0.f, 1.f); }

char toByte(float value) { return static_cast<char>(static_cast<int>(clamp(value) * 255 + .5f)); }

// Transparent pixels beside the visible ones take their colour: drawn at another size, an edge mixes with what is
// there.
void spreadColour(Pixels& stored) {
    std::string from = stored.bytes;
    auto visible = [&](int x, int y) {
        if (x < 0 || y < 0 || x >= stored.width || y >= stored.height) return std::string::npos;
        size_t at = (static_cast<size_t>(y) * static_cast<size_t>(stored.width) + static_cast<size_t>(x)) * 4;
        return from[at + 3] ? at : std::string::npos;
    };
    for (int y = 0; y < stored.height; ++y)
        for (int x = 0; x < stored.width; ++x) {
            if (visible(x, y) != from.npos) continue;
            for (auto [dx, dy] : {std::pair{-1, 0}, {1, 0}, {0, -1}, {0, 1}})
                if (size_t near = visible(x + dx, y + dy); near != from.npos) {
                    size_t at =
                        (static_cast<size_t>(y) * static_cast<size_t>(stored.width) + static_cast<size_t>(x)) * 4;
                    stored.bytes.replace(at, 3, from, near, 3);
                    break;
                }
        }
}

}  // namespace

Picture::Picture(const Pixels& stored, Box part) : Picture(part.width, part.height) {
    each([&](int x, int y, Colour) {
        x += part.x;
        y += part.y;
        if (x < 0 || y < 0 || x >= stored.width || y >= stored.height) return Colour{};
        auto bytes = reinterpret_cast<const uint8_t*>(stored.bytes.data()) + 4 * (y * ptrdiff_t{stored.width} + x);
        auto colour = [&](int i) { return static_cast<float>(bytes[i]) / 255; };
        float alpha = colour(3);
        return Colour{colour(0) * alpha, colour(1) * alpha, colour(2) * alpha, alpha};
    });
}

Pixels Picture::stored() const {
    Pixels stored{width, height, std::string(pixels.size() * 4, '\0')};
    char* to = stored.bytes.data();
    for (Colour pixel : pixels) {
        float alpha = clamp(pixel[3]);
        if (alpha >= .5f / 255) {
            for (int i = 0; i < 3; ++i) to[i] = toByte(pixel[i] / alpha);
            to[3] = toByte(alpha);
        }
        to += 4;
    }
    spreadColour(stored);
    return stored;
}

Picture& Picture::lay(const Picture& top, int x, int y, float alpha) {
    int left = std::max(0, -x), right = std::min(top.width, width - x);
    int last = std::min(top.height, height - y);
    for (int from = std::max(0, -y); from < last; ++from) {
        const Colour* source = top.row(from);
        Colour* target = row(from + y) + x;
        for (int i = left; i < right; ++i) target[i] = over(source[i] * alpha, target[i]);
    }
    return *this;
}

Picture Picture::cut(Box box) const {
    Picture part(box.width, box.height);
    int left = std::max(0, -box.x), right = std::min(box.width, width - box.x);
    for (int y = std::max(0, -box.y); y < std::min(box.height, height - box.y) && left < right; ++y)
        std::copy_n(row(y + box.y) + box.x + left, right - left, part.row(y) + left);
    return part;
}

Box Picture::content() const {
    int left = width, top = height, right = 0, bottom = 0;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            if (row(y)[x][3] < 1.f / 255) continue;
            left = std::min(left, x);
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

Picture graded(Picture picture, Grade grade) {
    return picture.each([&](int, int, Colour pixel) {
        float alpha = pixel[3];
        if (alpha < .5f / 255) return Colour{};
        Colour colour = pixel / alpha;
        for (int i = 0; i < 3; ++i) colour[i] = std::pow(clamp(colour[i]), grade.gamma) * grade.gain;
        float light = (colour[0] + colour[1] + colour[2]) / 3;
        for (int i = 0; i < 3; ++i) colour[i] = clamp(light + (colour[i] - light) * grade.saturation) * alpha;
        colour[3] = alpha;
        return colour;
    });
}

Picture faded(Picture picture, float alpha) {
    for (Colour& pixel : picture.pixels) pixel *= alpha;
    return picture;
}

Picture tinted(Picture picture, Colour colour) {
    return picture.each([&](int, int, Colour pixel) {
        float light = (pixel[0] + pixel[1] + pixel[2]) / 3;
        return Colour{colour[0] * light, colour[1] * light, colour[2] * light, pixel[3]};
    });
}

Picture dyed(const Picture& picture, Colour colour) {
    float share = colour[3];
    if (share <= 0) return picture;
    return tinted(picture, colour / share).each([&](int x, int y, Colour pixel) {
        return mix(picture.row(y)[x], pixel, share);
    });
}
