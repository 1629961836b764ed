#pragma once
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

enum class Deflate { Zlib, Raw };  // Zlib has a header and a checksum around the compressed bytes, Raw has none

// Decompresses `bytes`. The result is empty when they are damaged or their decompressed size exceeds `largest`. Pass
// the decompressed size as `expected` when it is known, because otherwise several attempts may be needed.
std::optional<std::string> inflate(std::string_view bytes, Deflate form, size_t largest = 256u << 20,
                                   size_t expected = 0);
std::string deflate(std::string_view bytes, Deflate form);
