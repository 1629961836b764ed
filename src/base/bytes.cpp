#include "base/bytes.h"

#include <algorithm>
#include <cstring>

void Reader::copy(void* to, size_t size) {
    if (left() < size) {
        ranOut_ = true;
        at_ = end_;
        return;
    }
    std::memcpy(to, at_, size);
    at_ += size;
}

void Reader::text(std::string& to) {
    size_t size = get<uint16_t>();
    if (size > left()) ranOut_ = true, at_ = end_, size = 0;
    to = take(size);
}

std::string_view Reader::take(size_t size) {
    std::string_view bytes(at_, std::min(size, left()));
    at_ += bytes.size();
    return bytes;
}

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
