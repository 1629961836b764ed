#include "base/compress.h"

#include <libdeflate.h>
#include <zlib.h>

#include <algorithm>
#include <memory>

// Returns the decompressed bytes. Empty when the bytes are damaged, or when the result would be larger than `largest`.
// `expected` is its size if the caller knows it, and 0 otherwise.
std::optional<std::string> inflate(std::string_view bytes, Deflate form, size_t largest, size_t expected) {
    struct End {
        void operator()(libdeflate_decompressor* ended) const { libdeflate_free_decompressor(ended); }
    };
    thread_local const std::unique_ptr<libdeflate_decompressor, End> decompressor(libdeflate_alloc_decompressor());
    auto read = form == Deflate::Raw ? libdeflate_deflate_decompress : libdeflate_zlib_decompress;
    if (!expected) expected = bytes.size() * 8 + 4096;  // enough for most tables and layouts
    // The library only decompresses into a buffer that is large enough for the whole result. If the buffer was too
    // small, a larger one is tried.
    for (size_t size = std::min(largest, expected);; size = std::min(largest, size * 4)) {
        std::string out(size, '\0');
        size_t length = 0;
        auto result = read(decompressor.get(), bytes.data(), bytes.size(), out.data(), size, &length);
        if (result == LIBDEFLATE_SUCCESS) {
            out.resize(length);
            return out;
        }
        if (result != LIBDEFLATE_INSUFFICIENT_SPACE || size == largest) return {};
    }
}

std::string deflate(std::string_view bytes, Deflate form) {
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    int window = form == Deflate::Raw ? -MAX_WBITS : MAX_WBITS;  // a negative value means no header and no checksum
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, window, 8, Z_DEFAULT_STRATEGY);
    std::string out(deflateBound(&stream, bytes.size()), '\0');
    stream.next_out = reinterpret_cast<Bytef*>(out.data());
    stream.avail_out = static_cast<uInt>(out.size());
    ::deflate(&stream, Z_FINISH);
    out.resize(stream.total_out);
    deflateEnd(&stream);
    return out;
}
