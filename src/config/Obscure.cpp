#include "config/Obscure.h"

#include "base/bytes.h"
#include "base/CRC32.h"

#include <bit>
#include <cstdio>
#include <cstring>

namespace {

// A scrambled file ends with magic0 and one of the other two numbers. Before newmagic1 the file also contains the keys
// by which it was scrambled, as two 16-bit numbers.
constexpr uint32_t magic0 = 0x5AC3961E, magic1 = 0x17B2D04F, newmagic1 = 0x27B2D04F;
constexpr size_t markSize = 8, keysSize = 4;

void rotate(std::string& bytes, int even, int odd) {
    for (size_t i = 0; i < bytes.size() / 4; ++i) {
        uint32_t word;
        std::memcpy(&word, bytes.data() + i * 4, 4);
        word = std::rotl(word, i % 2 ? odd : even);
        std::memcpy(bytes.data() + i * 4, &word, 4);
    }
}

std::string hex(uint32_t number) {
    char text[9];
    std::snprintf(text, sizeof text, "%x", number);
    return text;
}

// Makes sure that the count isn't a multiple of 8. Rotating by whole bytes would leave texts nearly readable.
int noWholeByte(uint32_t bitCount) { return static_cast<int>(bitCount % 8 ? bitCount : bitCount + 1); }

}  // namespace

std::string Obscure::decode(std::string bytes) const {
    if (bytes.size() <= markSize) return bytes;
    Reader mark(std::string_view(bytes).substr(bytes.size() - markSize));
    uint32_t first = mark.get<uint32_t>();
    uint32_t second = mark.get<uint32_t>();
    bool isScrambled = first == magic0 && (second == magic1 || second == newmagic1);
    if (!isScrambled) return bytes;
    bytes.resize(bytes.size() - markSize);

    int evenKey = key, oddKey = nkey;
    bool containsKeys = second == newmagic1;
    if (containsKeys) {
        if (bytes.size() < keysSize) return bytes;
        Reader keys(std::string_view(bytes).substr(bytes.size() - keysSize));
        evenKey = keys.get<int16_t>();
        oddKey = keys.get<int16_t>();
        bytes.resize(bytes.size() - keysSize);
    }
    rotate(bytes, evenKey, oddKey);
    return bytes;
}

std::string Obscure::encode(std::string bytes) const {
    rotate(bytes, -key, -nkey);
    Writer mark;
    mark(static_cast<int16_t>(key), static_cast<int16_t>(nkey), magic0, newmagic1);
    return bytes + mark.bytes;
}

ObscurePath::ObscurePath(std::string packname) : packname_(std::move(packname)), crc_(CRC32(packname_)) {
    ob = {noWholeByte(crc_ % 31 + 1), noWholeByte(static_cast<uint32_t>((uint64_t{crc_} * 31) >> 32) + 1)};
}

std::string ObscurePath::getKeyPath() const { return hex(crc_); }

std::string ObscurePath::getPath(const std::string& path) const {
    uint32_t file = CRC32(path + packname_);
    return hex(crc_ >> 16) + hex(file >> 28) + "/" + hex(crc_ & 0xFFFF) + hex(file >> 24 & 0xF) + "/" +
           hex(file & 0xFFFFFF);
}
