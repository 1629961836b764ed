#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// The wrapping of the records in "config/chat.conf". It looks like gzip, but has other marks and flags.
struct GZIPBytesEncoder {
    static std::string compressToByteArray(std::string_view bytes, int64_t milliseconds = 0);
    // Nothing when it isn't such a record, or is damaged.
    static std::optional<std::string> uncompressToByteArray(std::string_view bytes);
};
