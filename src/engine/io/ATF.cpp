#include "engine/io/ATF.h"

#include "base/bytes.h"
#include "engine/io/AlphaJpg.h"

#include <bit>

namespace {

constexpr int largestPower = 13;  // 8192 pixels; no GPU of ours takes more
constexpr char newForm = '\xFF';
constexpr size_t headSize = 12;  // of the new form, up to where the length says what follows

std::optional<Pixels::Format> formatOf(int code) {
    switch (code) {
        case 0:
        case 1: return Pixels::RGBA;
        case 2:
        case 3:
        case 12: return Pixels::DXT1;
        case 4:
        case 5:
        case 13: return Pixels::DXT5;
        default: return {};  // also cube maps: their bit is set
    }
}

// Files have blue first.
void swapRedAndBlue(std::string& bytes) {
    for (size_t i = 0; i + 3 < bytes.size(); i += 4) std::swap(bytes[i], bytes[i + 2]);
}

std::string fillUp(const Pixels& pixels, size_t width, size_t height) {
    std::string filled(width * height * 4, '\0');
    size_t row = static_cast<size_t>(pixels.width) * 4;
    for (size_t y = 0; y < static_cast<size_t>(pixels.height); ++y)
        filled.replace(y * width * 4, row, pixels.bytes, y * row, row);
    swapRedAndBlue(filled);
    return filled;
}

// Leaves the first block in the view: the pixels' own bytes, or a picture file that holds them.
std::optional<Pixels> readHead(std::string_view& bytes) {
    if (bytes.size() < 16 || !bytes.starts_with("ATF")) return {};
    bool isNew = bytes[6] == newForm;
    bytes.remove_prefix(isNew ? headSize : 6);
    auto format = formatOf(static_cast<uint8_t>(bytes[0]));
    int log2Width = bytes[1], log2Height = bytes[2];
    if (!format || log2Width < 0 || log2Width > largestPower || log2Height < 0 || log2Height > largestPower) return {};
    Pixels pixels{1 << log2Width, 1 << log2Height, {}, *format};
    size_t lengthSize = isNew ? 4 : 3, size = Pixels::size(*format, pixels.width, pixels.height);
    std::string_view block = bytes.substr(4);
    if (block.size() < lengthSize) return {};
    size_t length = fromBigEndian(block.substr(0, lengthSize));
    block.remove_prefix(lengthSize);
    if (block.size() < length || (length != size && *format != Pixels::RGBA)) return {};
    bytes = block.substr(0, length);
    return pixels;
}

std::optional<Pixels> readPicture(std::string_view file, const Pixels& head) {
    std::string problem;
    auto picture = decodePicture(file, problem);
    bool fits = picture && picture->width == head.width && picture->height == head.height;
    return fits ? std::move(picture) : std::nullopt;
}

}  // namespace

std::optional<Pixels> readATFHead(std::string_view bytes) { return readHead(bytes); }

std::optional<Pixels> readATF(std::string_view bytes) {
    auto pixels = readHead(bytes);
    if (!pixels) return {};
    if (bytes.size() != Pixels::size(pixels->format, pixels->width, pixels->height)) return readPicture(bytes, *pixels);
    pixels->bytes = bytes;
    if (pixels->format == Pixels::RGBA) swapRedAndBlue(pixels->bytes);
    return pixels;
}

std::optional<std::array<Pixels, 6>> readCube(std::string_view bytes) {
    ATFDecoder head(bytes);
    if (!head.cubemap || head.count < 1) return {};
    std::array<Pixels, 6> sides;
    // Each side as a file of its own: the same head, and the blocks from its own on.
    size_t start = bytes[6] == newForm ? 16 : 10, lengthSize = bytes[6] == newForm ? 4 : 3;
    std::string file(bytes.substr(0, start));
    file[start - 4] &= 0x7F;
    bytes.remove_prefix(start);
    for (Pixels& side : sides) {
        auto read = readATF(file + std::string(bytes));
        if (!read || read->format != Pixels::RGBA) return {};
        side = std::move(*read);
        for (int level = 0; level < head.count; ++level) {
            if (bytes.size() < lengthSize) return {};
            bytes.remove_prefix(std::min(lengthSize + fromBigEndian(bytes.substr(0, lengthSize)), bytes.size()));
        }
    }
    return sides;
}

std::string writeATF(const Pixels& pixels) {
    bool isWhole = pixels.width > 0 && pixels.height > 0 && pixels.format != Pixels::Gray &&
                   pixels.bytes.size() == Pixels::size(pixels.format, pixels.width, pixels.height);
    if (!isWhole) throw std::invalid_argument("writeATF: expected colours for each pixel");
    auto width = std::bit_ceil(static_cast<uint32_t>(pixels.width));
    auto height = std::bit_ceil(static_cast<uint32_t>(pixels.height));
    std::string block = pixels.format == Pixels::RGBA ? fillUp(pixels, width, height) : pixels.bytes;
    int code = pixels.format == Pixels::RGBA ? 1 : pixels.format == Pixels::DXT1 ? 3 : 5;
    std::string data;
    for (int byte : {code, std::countr_zero(width), std::countr_zero(height), 1}) data += static_cast<char>(byte);
    data += bigEndian(block.size()) + block;
    return std::string("ATF\0\0\0", 6) + newForm + '\x03' + bigEndian(data.size()) + data;
}

ATFDecoder::ATFDecoder(std::string_view bytes) {
    if (bytes.size() < 16 || !bytes.starts_with("ATF")) return;
    reserved = static_cast<uint32_t>(fromBigEndian(bytes.substr(3, 4)));
    version = static_cast<uint8_t>(bytes[7]);
    bytes.remove_prefix(bytes[6] == newForm ? headSize : 6);
    cubemap = bytes[0] & 0x80;
    format = bytes[0] & 0x7F;
    log2Width = bytes[1];
    log2Height = bytes[2];
    count = bytes[3];
}

std::string ATFDecoder::toString() const {
    constexpr std::pair<int, const char*> names[] = {{0, "RGB888"},
                                                     {1, "RGBA8888"},
                                                     {2, "Compressed"},
                                                     {3, "RAW compressed"},
                                                     {4, "Compressed with Alpha"},
                                                     {5, "RAW Compressed with Alpha"},
                                                     {12, "Compressed Lossy"},
                                                     {13, "Compressed Lossy with Alpha"}};
    auto name = std::ranges::find(names, format, &std::pair<int, const char*>::first);
    auto size = [](int power) { return std::to_string(1LL << (power & 31)); };
    char code[8];
    std::snprintf(code, sizeof code, "%x", static_cast<unsigned>(format));
    return std::string("cubemap:") + (cubemap ? "true" : "false") + "\nreserved:" + std::to_string(reserved) +
           "\nversion:" + std::to_string(version) + "\nformat:" + code + "(" +
           (name == std::end(names) ? "" : name->second) + ")\nwidth:" + size(log2Width) +
           "\nheight:" + size(log2Height) + "\ncount:" + std::to_string(count);
}
