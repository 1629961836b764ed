#pragma once
#include <cstdint>
#include <string_view>

// The CRC-32 checksum of `bytes`. The client compares its files with the server's by it. To continue the checksum of a
// longer file, pass the result for the preceding bytes as `before`.
uint32_t CRC32(std::string_view bytes, uint32_t before = 0);
