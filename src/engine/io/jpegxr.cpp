#include "engine/io/jpeg.h"

#include "base/bytes.h"

#define __ANSI__  // the library's headers don't compile without it
#include <JXRGlue.h>
#undef min
#undef max
#include <sys/wait.h>
#include <unistd.h>

namespace {

constexpr unsigned secondsToDecode = 10;

bool isEightBitColour(const PKPixelInfo& stored) {
    return stored.bdBitDepth == BD_8 && stored.cfColorFormat == CF_RGB && !(stored.grBit & PK_pixfmtPreMul) &&
           (stored.cbitUnit == 24 || stored.cbitUnit == 32);
}

// Converts a row of pixels with 3 or 4 bytes into pixels with the 4 bytes red, green, blue and alpha. Both use the same
// memory, so the conversion begins with the last pixel.
void widen(U8* row, int width, size_t pixelSize, WMP_GRBIT form) {
    for (auto x = static_cast<size_t>(width); x-- > 0;) {
        U8 pixel[4] = {0, 0, 0, 255};
        std::memcpy(pixel, row + x * pixelSize, form & PK_pixfmtHasAlpha ? 4 : 3);
        if (form & PK_pixfmtBGR) std::swap(pixel[0], pixel[2]);
        std::memcpy(row + x * 4, pixel, 4);
    }
}

// Returns false if the picture can't be decoded. Doesn't free the library's objects, see decodeInto().
bool decode(std::string_view bytes, Pixels& picture) {
    WMPStream* stream = nullptr;
    tagPKImageDecode* decoder = nullptr;
    bool hasFailed = Failed(CreateWS_Memory(&stream, const_cast<char*>(bytes.data()), bytes.size())) ||
                     Failed(PKImageDecode_Create_WMP(&decoder)) || Failed(decoder->Initialize(decoder, stream));
    if (hasFailed) return false;
    I32 width = 0, height = 0;
    decoder->GetSize(decoder, &width, &height);
    bool hasValidSize = width > 0 && height > 0 && width <= largestSide && height <= largestSide;
    PKPixelInfo stored{&decoder->guidPixFormat};  // the format in which the file stores its pixels
    bool isKnownFormat = !Failed(PixelFormatLookup(&stored, LOOKUP_FORWARD));
    if (!hasValidSize || !isKnownFormat || !isEightBitColour(stored)) return false;
    constexpr int withoutAlpha = 0, colorsAndAlpha = 2;
    bool hasAlpha = stored.grBit & PK_pixfmtHasAlpha;
    decoder->WMP.wmiSCP.uAlphaMode = hasAlpha ? colorsAndAlpha : withoutAlpha;
    picture = {width, height, std::string(Pixels::size(Pixels::RGBA, width, height), '\0')};
    PKRect all{0, 0, width, height};
    auto* pixels = reinterpret_cast<U8*>(picture.bytes.data());
    if (Failed(decoder->Copy(decoder, &all, pixels, static_cast<U32>(width) * 4))) return false;
    for (size_t y = 0; y < static_cast<size_t>(height); ++y)
        widen(pixels + y * static_cast<size_t>(width) * 4, width, stored.cbitUnit / 8, stored.grBit);
    return true;
}

// Runs in the child process: decodes the picture, and writes width, height and pixels into the pipe `to`. Writes
// nothing if the picture can't be decoded. Nothing has to be freed, because the process ends here.
[[noreturn]] void decodeInto(std::string_view bytes, int to) {
    alarm(secondsToDecode);
    Pixels picture;
    if (!decode(bytes, picture)) _exit(1);
    Writer writer;
    writer(picture.width, picture.height);
    writer.bytes += picture.bytes;
    std::string_view rest = writer.bytes;
    while (!rest.empty()) {
        ssize_t wrote = write(to, rest.data(), rest.size());
        if (wrote <= 0) break;
        rest.remove_prefix(static_cast<size_t>(wrote));
    }
    _exit(0);
}

std::string readAll(int from) {
    std::string all(1 << 16, '\0');
    size_t size = 0;
    while (true) {
        ssize_t got = read(from, all.data() + size, all.size() - size);
        if (got <= 0) break;
        size += static_cast<size_t>(got);
        if (size == all.size()) all.resize(all.size() * 2);
    }
    all.resize(size);
    return all;
}

}  // namespace

// The library can crash when it decodes a damaged file. It therefore runs in a child process, which sends the pixels
// back through a pipe.
std::optional<Pixels> decodeJpegXr(std::string_view bytes, std::string& problem) {
    int ends[2];
    if (pipe(ends)) {
        problem = "there is no pipe to decode it through";
        return std::nullopt;
    }
    auto [readEnd, writeEnd] = ends;
    pid_t child = fork();
    if (child == 0) decodeInto(bytes, writeEnd);
    close(writeEnd);
    std::string answer = readAll(readEnd);
    close(readEnd);
    if (child > 0) waitpid(child, nullptr, 0);
    Reader reader(answer);
    Pixels picture;
    reader(picture.width, picture.height);
    picture.bytes = reader.take(reader.left());
    if (picture.width > 0 && picture.bytes.size() == Pixels::size(Pixels::RGBA, picture.width, picture.height))
        return picture;
    problem = "not a JPEG XR picture of 8 bits a colour";
    return {};
}
