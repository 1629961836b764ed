#include "art/compressed.h"

#define STB_DXT_IMPLEMENTATION
#include <stb/stb_dxt.h>

Pixels compressed(const Picture& picture) {
    constexpr int side = 4, blockSize = 8;
    std::string bytes = picture.stored().bytes;
    Pixels blocks{picture.width, picture.height, {}, Pixels::DXT1};
    size_t row = static_cast<size_t>(picture.width) * 4;
    for (size_t y = 0; y < static_cast<size_t>(picture.height); y += side)
        for (size_t x = 0; x < row; x += side * 4) {
            unsigned char pixels[side * side * 4], block[blockSize];
            for (size_t i = 0; i < side; ++i)
                std::copy_n(bytes.data() + (y + i) * row + x, side * 4, pixels + i * side * 4);
            stb_compress_dxt_block(block, pixels, 0, STB_DXT_HIGHQUAL);
            blocks.bytes.append(reinterpret_cast<char*>(block), blockSize);
        }
    return blocks;
}
