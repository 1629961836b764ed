#include "net/XTea.h"

#include "net/wire.h"

#include <cstring>
#include <ctime>
#include <random>

namespace {

// Bytes that are read and changed as little-endian numbers of 32 bits. They needn't be aligned.
struct Words {
    char* bytes;
    uint32_t count;

    uint32_t operator[](uint32_t i) const {
        uint32_t word;
        std::memcpy(&word, bytes + 4 * i, 4);
        return word;
    }
    // Adds `value` to the number with the index i, and returns the sum.
    uint32_t add(uint32_t i, uint32_t value) const {
        uint32_t sum = (*this)[i] + value;
        std::memcpy(bytes + 4 * i, &sum, 4);
        return sum;
    }
    uint32_t rounds() const { return 6 + 52 / count; }
};

struct Key {
    Key(uint32_t salt, int32_t time) {
        for (int i = 0; i < 4; ++i)
            words[i] = static_cast<uint32_t>(time >> wire::keyShift) * wire::keyFactors[i] + salt;
    }
    // The cipher's round function, which mixes a number with its neighbours and the key. Unlike in the published cipher
    // the right shifts keep the sign.
    uint32_t mix(uint32_t next, uint32_t previous, uint32_t sum, uint32_t index) const {
        uint32_t lowered = static_cast<uint32_t>(static_cast<int32_t>(previous) >> 5) ^ next << 2;
        uint32_t raised = static_cast<uint32_t>(static_cast<int32_t>(next) >> 3) ^ previous << 4;
        return (lowered + raised) ^ ((sum ^ next) + (words[(index ^ sum >> 2) & 3] ^ previous));
    }
    uint32_t words[4];
};

constexpr uint32_t delta = 0x9E3779B9;  // the cipher's constant, which is added in each round

void encryptWords(Words words, const Key& key) {
    uint32_t last = words.count - 1, previous = words[last], sum = 0;
    for (uint32_t round = 0; round < words.rounds(); ++round) {
        sum += delta;
        for (uint32_t i = 0; i < last; ++i) previous = words.add(i, key.mix(words[i + 1], previous, sum, i));
        previous = words.add(last, key.mix(words[0], previous, sum, last));
    }
}

void decryptWords(Words words, const Key& key) {
    uint32_t last = words.count - 1, next = words[0];
    for (uint32_t sum = words.rounds() * delta; sum; sum -= delta) {
        for (uint32_t i = last; i > 0; --i) next = words.add(i, 0u - key.mix(next, words[i - 1], sum, i));
        next = words.add(0, 0u - key.mix(next, words[last], sum, 0));
    }
}

int32_t randomSalt() {
    static thread_local std::minstd_rand generator(std::random_device{}());
    return std::uniform_int_distribution<int32_t>(1, 65535)(generator);
}

}  // namespace

void XTea::encrypt(std::string& text, size_t from, int32_t time) {
    size_t size = (text.size() - from + 3) / 4 * 4;
    text.resize(from + size);
    // If the server's time isn't known (`time` is 0), the text is encrypted with the salt 0 and the device's time.
    int32_t salt = time ? randomSalt() : 0;
    int32_t keyTime = time ? time : static_cast<int32_t>(std::time(nullptr));
    Words words{text.data() + from, static_cast<uint32_t>(size / 4)};
    // The cipher needs at least two numbers. A single one stays as it is.
    if (words.count > 1) encryptWords(words, {static_cast<uint32_t>(salt), keyTime});
    const int32_t tail[2] = {salt, keyTime};
    text.append(reinterpret_cast<const char*>(tail), sizeof tail);
}

std::span<char> XTea::decrypt(std::span<char> segment) {
    constexpr size_t shortest = 12;  // one number, the salt and the time
    if (segment.size() < shortest || segment.size() % 4) return {};
    auto count = static_cast<uint32_t>(segment.size() / 4 - 2);
    Words words{segment.data(), count};
    uint32_t salt = words[count];
    auto time = static_cast<int32_t>(words[count + 1]);
    if (count > 1) decryptWords(words, {salt, time});
    return segment.first(count * 4);
}
