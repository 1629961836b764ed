/*
 * Decodes picture files into pixels, and encodes pixels as PNG or JPEG. decodePicture() chooses
 * the decoder by the first bytes. For a JPEG it also looks for appended alpha, which decode1()
 * finds, addAlpha() unpacks and decode2() writes into the pixels. encode() produces the layout
 * that decode1() expects: the JPEG, the deflated alpha, the size of the JPEG and the marker. The
 * two have to be changed together.
 */
#include "engine/io/AlphaJpg.h"

#include "base/bytes.h"
#include "base/compress.h"
#include "engine/io/jpeg.h"

#include <png.h>

namespace {

constexpr uint32_t marker = 0x12ABCDEF;  // the last four bytes of a JPEG with alpha
constexpr size_t tailSize = 8;           // the size of the JPEG itself, and the marker

std::optional<Pixels> decodePng(std::string_view bytes, std::string& problem) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    bool isPng = png_image_begin_read_from_memory(&image, bytes.data(), bytes.size());
    // Checked before memory for the pixels is reserved, because the header alone decides how much
    // that would be.
    bool isTooLarge = image.width > largestSide || image.height > largestSide;
    if (isPng && !isTooLarge) {
        // Has to be set before PNG_IMAGE_SIZE, which depends on it. The library converts other
        // kinds of PNG to these four bytes per pixel.
        image.format = PNG_FORMAT_RGBA;
        Pixels picture{static_cast<int>(image.width), static_cast<int>(image.height),
                       std::string(PNG_IMAGE_SIZE(image), '\0')};
        if (png_image_finish_read(&image, nullptr, picture.bytes.data(), 0, nullptr)) return picture;
    }
    bool hasMessage = image.message[0] != '\0';  // the library sets it on each error
    problem = hasMessage ? image.message : "larger than any picture of ours";
    png_image_free(&image);
    return {};
}

void addAlpha(Pixels& picture, std::string_view compressed, std::string& problem) {
    size_t pixelCount = picture.bytes.size() / 4;
    // If the alpha can't be unpacked, the picture is still returned, and only `problem` tells
    // about it.
    if (auto alpha = inflate(compressed, Deflate::Raw, pixelCount, pixelCount)) AlphaJpg::decode2(picture, *alpha);
    else problem = "its alpha is damaged";
}

}  // namespace

std::optional<Pixels> decodePicture(std::string_view bytes, std::string& problem) {
    if (bytes.starts_with("\x89PNG")) return decodePng(bytes, problem);
    if (bytes.starts_with("II\xBC\x01")) return decodeJpegXr(bytes, problem);
    if (!bytes.starts_with("\xFF\xD8")) {
        problem = bytes.empty() ? "empty" : "not a picture";
        return {};
    }
    auto picture = decodeJpeg(bytes, problem);
    auto compressedAlpha = AlphaJpg::decode1(bytes);
    if (picture && compressedAlpha) addAlpha(*picture, *compressedAlpha, problem);
    return picture;
}

std::optional<std::string_view> AlphaJpg::decode1(std::string_view bytes) {
    if (bytes.size() <= tailSize) return {};
    // For a JPEG of 1000 bytes with 200 bytes of alpha the file has 1208 bytes. `body` is then
    // 1200 bytes long, the tail says 1000, and the result is the last 200 bytes of `body`. It
    // points into `bytes`, so it is valid only as long as they are.
    std::string_view body = bytes.substr(0, bytes.size() - tailSize);
    Reader tail(bytes.substr(body.size()));
    auto jpegSize = tail.get<uint32_t>();
    // The size is compared as well, because substr() throws if it begins behind the end.
    if (tail.get<uint32_t>() != marker || jpegSize > body.size()) return {};
    return body.substr(jpegSize);
}

void AlphaJpg::decode2(Pixels& picture, std::string_view alpha) {
    for (size_t i = 0; i < picture.bytes.size() / 4; ++i) picture.bytes[i * 4 + 3] = i < alpha.size() ? alpha[i] : '\0';
}

std::string AlphaJpg::encode(const Pixels& picture, int quality) {
    std::string jpeg = encodeJpeg(picture, quality), alpha;
    for (size_t i = 3; i < picture.bytes.size(); i += 4) alpha += picture.bytes[i];
    // Also true for a picture without pixels. A plain JPEG is enough then.
    bool isOpaque = alpha.find_first_not_of('\xFF') == alpha.npos;
    if (isOpaque) return jpeg;
    Writer tail;
    // decode1() reads the two numbers in this order, as 32 bits each.
    tail(static_cast<uint32_t>(jpeg.size()), marker);
    return jpeg + deflate(alpha, Deflate::Raw) + tail.bytes;
}

std::string encodePng(const Pixels& picture) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<uint32_t>(picture.width);
    image.height = static_cast<uint32_t>(picture.height);
    image.format = PNG_FORMAT_RGBA;
    // The first call only computes the size of the file, the second one writes it. If the first one fails, the second
    // one fails as well.
    png_alloc_size_t size = 0;
    std::string file;
    if (png_image_write_get_memory_size(image, size, 0, picture.bytes.data(), 0, nullptr)) file.resize(size);
    // `size` tells the library how much room `file` has.
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, picture.bytes.data(), 0, nullptr))
        throw std::runtime_error(std::string("encodePng: ") + image.message);
    return file;
}
