#pragma once
#include <cstdint>
#include <span>
#include <string>

// Veils each segment of a frame by itself. Its key is made from a salt and a time that follow it in clear, so this
// keeps frames from being read at a glance and protects no secret.
struct XTea {
    // All of `text` from `from` on, filled up to whole words; the salt and the time follow. The time is in seconds, 0
    // when the server's isn't known yet.
    static void encrypt(std::string& text, size_t from, int32_t time);
    // A segment where it stands: its words, the salt and the time. What remains are the words in clear.
    static std::span<char> decrypt(std::span<char> segment);
};
