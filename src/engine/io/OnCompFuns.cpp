#include "engine/io/OnCompFuns.h"

#include "base/compress.h"

namespace {

constexpr std::string_view wrapped("ATF\0", 4), object = "\x0A\x0B";

}  // namespace

std::string OnCompFuns::inflate(std::string bytes) {
    auto inflated = ::inflate(bytes, Deflate::Raw);
    return inflated ? *std::move(inflated) : bytes;
}

std::string OnCompFuns::inflateNotOBJ(std::string bytes) {
    return bytes.size() <= 3 || bytes.starts_with(object) ? bytes : inflate(std::move(bytes));
}

std::string OnCompFuns::doAtf(std::string bytes) {
    if (bytes.size() <= 8 || bytes.starts_with("ATF") || !bytes.ends_with(wrapped)) return bytes;
    bytes.resize(bytes.size() - wrapped.size());
    return inflate(std::move(bytes));
}

std::string OnCompFuns::unDoAtf(std::string bytes) { return deflate(bytes, Deflate::Raw).append(wrapped); }
