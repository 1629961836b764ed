#include "base/bytes.h"

void Writer::text(const std::string& value) {
    auto size = static_cast<uint16_t>(std::min<size_t>(value.size(), 65535));
    put(size);
    bytes.append(value, 0, size);
}

uint64_t fromBigEndian(std::string_view bytes) {
    uint64_t number = 0;
    for (char byte : bytes) number = number << 8 | static_cast<uint8_t>(byte);
    return number;
}

std::string bigEndian(uint64_t number, size_t size) {
    std::string bytes;
    while (size--) bytes += static_cast<char>(number >> size * 8);
    return bytes;
}
