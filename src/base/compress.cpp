#include "base/compress.h"

#include <zlib.h>

#include <algorithm>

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
    std::string out;
    int result = Z_OK;
    while (result == Z_OK && out.size() <= largest) {  // one byte more than allowed shows that there is more
        size_t had = out.size();
        out.resize(std::min(largest + 1, std::max<size_t>(had * 2, bytes.size() * 6 + 1024)));
        stream.next_out = reinterpret_cast<Bytef*>(out.data() + had);
        stream.avail_out = static_cast<uInt>(out.size() - had);
        result = ::inflate(&stream, Z_NO_FLUSH);
        out.resize(out.size() - stream.avail_out);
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
