#pragma once
#include <cstdint>
#include <span>
#include <string>

// Encrypts the parts of a transmitted frame, which are called segments. The key is made from two numbers, a salt and a
// time, which follow the segment without encryption. So this only makes the bytes unreadable at first sight and
// protects no secrets.
struct XTea {
    // Encrypts the end of `text`, from the index `from` on, and appends the salt and the time. The length is filled up
    // to a multiple of four bytes before. `time` is the server's time in seconds, or 0 if it isn't known yet.
    static void encrypt(std::string& text, size_t from, int32_t time);
    // Decrypts a segment in place. `segment` includes the salt and the time, and the result is the part before them.
    // The result is empty if the segment's length is wrong.
    static std::span<char> decrypt(std::span<char> segment);
};
