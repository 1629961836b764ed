#include "base/compress.h"

#include <zlib.h>

#include <algorithm>
#include <array>

namespace {

int windowBits(Deflate form) { return form == Deflate::Raw ? -MAX_WBITS : MAX_WBITS; }

void feed(z_stream& stream, std::string_view bytes) {
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
}

}  // namespace

std::optional<std::string> inflate(std::string_view bytes, Deflate form, size_t largest) {
    z_stream stream{};
    feed(stream, bytes);
    if (inflateInit2(&stream, windowBits(form)) != Z_OK) return {};
    // By pieces that stay in the processor's cache: a large string is slow to make and to fill with zeros first.
    std::array<char, 1 << 15> piece;
    std::string out;
    out.reserve(std::min(largest, bytes.size() * 8));
    int result = Z_OK;
    while (result == Z_OK && out.size() <= largest) {
        stream.next_out = reinterpret_cast<Bytef*>(piece.data());
        stream.avail_out = piece.size();
        result = ::inflate(&stream, Z_NO_FLUSH);
        out.append(piece.data(), piece.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END || out.size() > largest) return {};
    return out;
}

std::string deflate(std::string_view bytes, Deflate form) {
    z_stream stream{};
    feed(stream, bytes);
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, windowBits(form), 8, Z_DEFAULT_STRATEGY);
    std::string out(deflateBound(&stream, bytes.size()), '\0');
    stream.next_out = reinterpret_cast<Bytef*>(out.data());
    stream.avail_out = static_cast<uInt>(out.size());
    ::deflate(&stream, Z_FINISH);
    out.resize(stream.total_out);
    deflateEnd(&stream);
    return out;
}
