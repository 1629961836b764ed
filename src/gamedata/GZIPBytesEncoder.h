#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Compresses and decompresses the records in "config/chat.conf". Their format is similar to gzip, but the first bytes
// and the flags are different.
struct GZIPBytesEncoder {
    static std::string compressToByteArray(std::string_view bytes, int64_t milliseconds = 0);
    // Decompresses a record. The result is empty when `bytes` isn't a record of this format or is damaged.
    static std::optional<std::string> uncompressToByteArray(std::string_view bytes);
};
