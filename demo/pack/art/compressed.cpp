#include "art/compressed.h"

#define STB_DXT_IMPLEMENTATION
#include <stb/stb_dxt.h>

Pixels compressed(const Picture& picture) {
    constexpr size_t side = 4, blockSize = 8;  // a block of 4 x 4 pixels becomes 8 bytes
    constexpr size_t bytesPerPixel = 4;
    std::string bytes = picture.toPixels().bytes;
    Pixels blocks{picture.width, picture.height, {}, Pixels::DXT1};
    size_t rowSize = static_cast<size_t>(picture.width) * bytesPerPixel;
    for (size_t y = 0; y < static_cast<size_t>(picture.height); y += side)
        for (size_t x = 0; x < rowSize; x += side * bytesPerPixel) {
            // The pixels of a block must lie one after the other, so its four rows are copied.
            unsigned char pixels[side * side * bytesPerPixel], block[blockSize];
            for (size_t i = 0; i < side; ++i)
                std::copy_n(bytes.data() + (y + i) * rowSize + x, side * bytesPerPixel,
                            pixels + i * side * bytesPerPixel);
            stb_compress_dxt_block(block, pixels, 0, STB_DXT_HIGHQUAL);
            blocks.bytes.append(reinterpret_cast<char*>(block), blockSize);
        }
    return blocks;
}
