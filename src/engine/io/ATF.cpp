#include "engine/io/ATF.h"

#include "base/bytes.h"
#include "engine/io/AlphaJpg.h"

#include <bit>

namespace {

constexpr int largestPower = 13;  // width and height are at most 2 to the power of 13 = 8192 pixels, the limit of GPUs
constexpr char newForm = '\xFF';  // the byte at index 6 of files with the newer, longer header
constexpr int cubeBit = 0x80;     // this bit of the format marks a cube map

// How many bytes some fields of a file have. That depends on the form of its header.
struct FieldSizes {
    size_t beforeFormat;  // all fields before the format
    size_t lengthField;   // the number at the beginning of each block of pixels that tells how long the block is
};
constexpr FieldSizes oldSizes{6, 3}, newSizes{12, 4};
constexpr size_t formatSize = 4;  // format, width, height and the number of pictures

FieldSizes sizesOf(std::string_view file) { return file[6] == newForm ? newSizes : oldSizes; }

// The content of the block with which `bytes` begins. The result is empty if the file ends before the block does.
std::optional<std::string_view> firstBlock(std::string_view bytes, const FieldSizes& sizes) {
    if (bytes.size() < sizes.lengthField) return {};
    size_t length = fromBigEndian(bytes.substr(0, sizes.lengthField));
    bytes.remove_prefix(sizes.lengthField);
    if (bytes.size() < length) return {};
    return bytes.substr(0, length);
}

// The format for a code in the header, see nameOfFormat(). The result is empty if the game doesn't support it.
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
        default: return {};  // also for cube maps, whose code has the highest bit set
    }
}

// Converts between the order of the colours in files (blue, green, red) and in memory (red, green, blue).
void swapRedAndBlue(std::string& bytes) {
    for (size_t i = 0; i + 3 < bytes.size(); i += 4) std::swap(bytes[i], bytes[i + 2]);
}

// Enlarges the picture with empty pixels to this width and height.
std::string fillUp(const Pixels& pixels, size_t width, size_t height) {
    std::string filled(width * height * 4, '\0');
    size_t rowSize = static_cast<size_t>(pixels.width) * 4;
    for (size_t y = 0; y < static_cast<size_t>(pixels.height); ++y)
        filled.replace(y * width * 4, rowSize, pixels.bytes, y * rowSize, rowSize);
    swapRedAndBlue(filled);
    return filled;
}

// Whether a file is long enough for a header, and begins like a texture file.
bool hasHeader(std::string_view file) { return file.size() >= 16 && file.starts_with("ATF"); }

// Reads size and format, and leaves the pixels empty. Afterwards `bytes` contains only the first block of the file:
// either the pixels themselves, or a whole picture file such as a PNG.
std::optional<Pixels> readHead(std::string_view& bytes) {
    if (!hasHeader(bytes)) return {};
    FieldSizes sizes = sizesOf(bytes);
    bytes.remove_prefix(sizes.beforeFormat);
    auto format = formatOf(static_cast<uint8_t>(bytes[0]));
    int log2Width = bytes[1], log2Height = bytes[2];
    bool hasValidSize = log2Width >= 0 && log2Width <= largestPower && log2Height >= 0 && log2Height <= largestPower;
    if (!format || !hasValidSize) return {};
    Pixels pixels{.width = 1 << log2Width, .height = 1 << log2Height, .bytes = {}, .format = *format};
    auto block = firstBlock(bytes.substr(formatSize), sizes);
    if (!block) return {};
    bool isPictureFile = block->size() != Pixels::size(*format, pixels.width, pixels.height);
    if (isPictureFile && *format != Pixels::RGBA) return {};
    bytes = *block;
    return pixels;
}

// Reads the pixels from a picture file inside the texture file. Both have to agree about its size.
std::optional<Pixels> readPicture(std::string_view file, const Pixels& head) {
    std::string problem;
    auto picture = decodePicture(file, problem);
    bool hasSameSize = picture && picture->width == head.width && picture->height == head.height;
    return hasSameSize ? std::move(picture) : std::nullopt;
}

}  // namespace

std::optional<Pixels> readATFHead(std::string_view bytes) { return readHead(bytes); }

std::optional<Pixels> readATF(std::string_view bytes) {
    auto pixels = readHead(bytes);
    if (!pixels) return {};
    bool isPictureFile = bytes.size() != Pixels::size(pixels->format, pixels->width, pixels->height);
    if (isPictureFile) return readPicture(bytes, *pixels);
    pixels->bytes = bytes;
    if (pixels->format == Pixels::RGBA) swapRedAndBlue(pixels->bytes);
    return pixels;
}

// The result is empty if the file isn't a cube map, or if its pixels are compressed.
std::optional<std::array<Pixels, 6>> readCube(std::string_view bytes) {
    ATFDecoder head(bytes);
    if (!head.cubemap || head.count < 1) return {};
    std::array<Pixels, 6> sides;
    // readATF() reads each side as though it were a file of its own. For that the bit for cube maps is removed from the
    // header, and the header is put before the blocks of the side.
    FieldSizes sizes = sizesOf(bytes);
    std::string header(bytes.substr(0, sizes.beforeFormat + formatSize));
    header[sizes.beforeFormat] &= ~cubeBit;
    bytes.remove_prefix(header.size());
    for (Pixels& side : sides) {
        auto picture = readATF(header + std::string(bytes));
        if (!picture || picture->format != Pixels::RGBA) return {};
        side = std::move(*picture);
        // Each side has a block for each size of the picture. They are skipped, so that the next side follows.
        for (int level = 0; level < head.count; ++level) {
            if (bytes.size() < sizes.lengthField) return {};
            size_t blockSize = sizes.lengthField + fromBigEndian(bytes.substr(0, sizes.lengthField));
            bytes.remove_prefix(std::min(blockSize, bytes.size()));
        }
    }
    return sides;
}

std::string writeATF(const Pixels& pixels) {
    bool hasAllPixels = pixels.width > 0 && pixels.height > 0 && pixels.format != Pixels::Gray &&
                        pixels.bytes.size() == Pixels::size(pixels.format, pixels.width, pixels.height);
    if (!hasAllPixels) throw std::invalid_argument("writeATF: expected colours for each pixel");
    auto width = std::bit_ceil(static_cast<uint32_t>(pixels.width));
    auto height = std::bit_ceil(static_cast<uint32_t>(pixels.height));
    std::string block = pixels.format == Pixels::RGBA ? fillUp(pixels, width, height) : pixels.bytes;
    int formatCode = 1;
    if (pixels.format == Pixels::DXT1) formatCode = 3;
    if (pixels.format == Pixels::DXT5) formatCode = 5;
    constexpr char version = 3;
    constexpr int pictureCount = 1;
    std::string data;
    for (int byte : {formatCode, std::countr_zero(width), std::countr_zero(height), pictureCount})
        data += static_cast<char>(byte);
    data += bigEndian(block.size()) + block;
    return std::string("ATF\0\0\0", 6) + newForm + version + bigEndian(data.size()) + data;
}

ATFDecoder::ATFDecoder(std::string_view bytes) {
    if (!hasHeader(bytes)) return;
    reserved = static_cast<uint32_t>(fromBigEndian(bytes.substr(3, 4)));
    version = static_cast<uint8_t>(bytes[7]);
    bytes.remove_prefix(sizesOf(bytes).beforeFormat);
    cubemap = bytes[0] & cubeBit;
    format = static_cast<uint8_t>(bytes[0]) & ~cubeBit;
    log2Width = bytes[1];
    log2Height = bytes[2];
    count = bytes[3];
}

static std::string nameOfFormat(int format) {
    switch (format) {
        case 0: return "RGB888";
        case 1: return "RGBA8888";
        case 2: return "Compressed";
        case 3: return "RAW compressed";
        case 4: return "Compressed with Alpha";
        case 5: return "RAW Compressed with Alpha";
        case 12: return "Compressed Lossy";
        case 13: return "Compressed Lossy with Alpha";
        default: return "";
    }
}

std::string ATFDecoder::toString() const {
    // The header may be damaged, so only the lowest five bits of the power are used.
    auto size = [](int power) { return std::to_string(1LL << (power & 31)); };
    char hexadecimal[8];
    std::snprintf(hexadecimal, sizeof hexadecimal, "%x", static_cast<unsigned>(format));
    std::string text = std::string("cubemap:") + (cubemap ? "true" : "false");
    text += "\nreserved:" + std::to_string(reserved);
    text += "\nversion:" + std::to_string(version);
    text += std::string("\nformat:") + hexadecimal + "(" + nameOfFormat(format) + ")";
    text += "\nwidth:" + size(log2Width);
    text += "\nheight:" + size(log2Height);
    text += "\ncount:" + std::to_string(count);
    return text;
}
