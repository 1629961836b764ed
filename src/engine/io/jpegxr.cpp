#include "engine/io/jpeg.h"

#define __ANSI__  // the library's headers want to be told
#include <JXRGlue.h>
#undef min
#undef max

namespace {

constexpr int largestSide = 8192;

// The picture in the file, with what the library wants to have beside it.
class Decoder {
public:
    ~Decoder() {
        if (decoder_) decoder_->Release(&decoder_);
        if (stream_) stream_->Close(&stream_);
    }
    bool open(std::string_view bytes) {
        return !Failed(CreateWS_Memory(&stream_, const_cast<char*>(bytes.data()), bytes.size())) &&
               !Failed(PKImageDecode_Create_WMP(&decoder_)) && !Failed(decoder_->Initialize(decoder_, stream_));
    }
    bool read(Pixels& picture) {
        I32 width = 0, height = 0;
        decoder_->GetSize(decoder_, &width, &height);
        PKPixelInfo stored{&decoder_->guidPixFormat};
        if (width <= 0 || height <= 0 || width > largestSide || height > largestSide ||
            Failed(PixelFormatLookup(&stored, LOOKUP_FORWARD)) || !isEightBitColour(stored))
            return false;
        bool hasAlpha = stored.grBit & PK_pixfmtHasAlpha;
        decoder_->WMP.wmiSCP.uAlphaMode = hasAlpha ? 2 : 0;  // 2 decodes it with the colours
        picture = {width, height, std::string(Pixels::size(Pixels::RGBA, width, height), '\0')};
        PKRect all{0, 0, width, height};
        auto* pixels = reinterpret_cast<U8*>(picture.bytes.data());
        if (Failed(decoder_->Copy(decoder_, &all, pixels, static_cast<U32>(width) * 4))) return false;
        for (int y = 0; y < height; ++y)
            widen(pixels + static_cast<size_t>(y) * width * 4, width, stored.cbitUnit / 8, stored.grBit);
        return true;
    }

private:
    static bool isEightBitColour(const PKPixelInfo& stored) {
        return stored.bdBitDepth == BD_8 && stored.cfColorFormat == CF_RGB && !(stored.grBit & PK_pixfmtPreMul) &&
               (stored.cbitUnit == 24 || stored.cbitUnit == 32);
    }
    // Makes four bytes of each pixel, red first. From the end: both stand in the same place.
    static void widen(U8* row, int width, size_t pixelSize, WMP_GRBIT form) {
        for (auto x = static_cast<size_t>(width); x-- > 0;) {
            U8 pixel[4] = {0, 0, 0, 255};
            std::memcpy(pixel, row + x * pixelSize, form & PK_pixfmtHasAlpha ? 4 : 3);
            if (form & PK_pixfmtBGR) std::swap(pixel[0], pixel[2]);
            std::memcpy(row + x * 4, pixel, 4);
        }
    }

    WMPStream* stream_ = nullptr;
    tagPKImageDecode* decoder_ = nullptr;
};

}  // namespace

std::optional<Pixels> decodeJpegXr(std::string_view bytes, std::string& problem) {
    Decoder decoder;
    Pixels picture;
    if (decoder.open(bytes) && decoder.read(picture)) return picture;
    problem = "not a JPEG XR picture of 8 bits a colour";
    return {};
}
