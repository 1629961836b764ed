#pragma once
#include <cstdint>
#include <string_view>

// The checksum by which files are compared with those of the server. `before`: of the bytes that stand before these.
uint32_t CRC32(std::string_view bytes, uint32_t before = 0);
