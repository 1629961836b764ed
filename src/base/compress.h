#pragma once
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

enum class Deflate { Zlib, Raw };  // with a head and a checksum, or the bare stream

// Nothing when the bytes are damaged or would grow beyond `largest`. Who knows how long they become tells it by
// `expected`: then they are read in one go.
std::optional<std::string> inflate(std::string_view bytes, Deflate form, size_t largest = 256u << 20,
                                   size_t expected = 0);
std::string deflate(std::string_view bytes, Deflate form);
