#pragma once
#include <cstdint>
#include <string_view>

// Returns the CRC-32 checksum of `bytes`. By checksums the client sees whether its copy of a file equals the server's.
// The checksum of a long text can be calculated in parts: `before` is the result for the preceding parts.
uint32_t CRC32(std::string_view bytes, uint32_t before = 0);
