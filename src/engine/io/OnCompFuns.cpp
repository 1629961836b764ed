#include "engine/io/OnCompFuns.h"

#include "base/compress.h"

namespace {

constexpr std::string_view compressedMark("ATF\0", 4);  // the last bytes of a compressed texture file
constexpr std::string_view objectStart = "\x0A\x0B";    // the first bytes of an object file that isn't compressed

}  // namespace

std::string OnCompFuns::inflate(std::string bytes) {
    auto inflated = ::inflate(bytes, Deflate::Raw);
    return inflated ? *std::move(inflated) : bytes;
}

std::string OnCompFuns::inflateNotOBJ(std::string bytes) {
    if (bytes.size() <= 3 || bytes.starts_with(objectStart)) return bytes;
    return inflate(std::move(bytes));
}

std::string OnCompFuns::doAtf(std::string bytes) {
    if (bytes.size() <= 8 || bytes.starts_with("ATF") || !bytes.ends_with(compressedMark)) return bytes;
    bytes.resize(bytes.size() - compressedMark.size());
    return inflate(std::move(bytes));
}

std::string OnCompFuns::unDoAtf(std::string bytes) { return deflate(bytes, Deflate::Raw).append(compressedMark); }
