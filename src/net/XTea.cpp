#include "net/XTea.h"

#include "net/wire.h"

#include <cstring>
#include <ctime>
#include <random>

namespace {

// Little-endian words that may stand at any address.
struct Words {
    char* at;
    uint32_t count;

    uint32_t operator[](uint32_t i) const {
        uint32_t word;
        std::memcpy(&word, at + 4 * i, 4);
        return word;
    }
    uint32_t add(uint32_t i, uint32_t value) const {
        uint32_t word = (*this)[i] + value;
        std::memcpy(at + 4 * i, &word, 4);
        return word;
    }
    uint32_t rounds() const { return 6 + 52 / count; }
};

struct Key {
    Key(uint32_t salt, int32_t time) {
        for (int i = 0; i < 4; ++i)
            words[i] = static_cast<uint32_t>(time >> wire::keyShift) * wire::keyFactors[i] + salt;
    }
    // The right shifts keep the sign, unlike those of the published cipher.
    uint32_t mix(uint32_t y, uint32_t z, uint32_t sum, uint32_t place) const {
        uint32_t lowered = static_cast<uint32_t>(static_cast<int32_t>(z) >> 5) ^ y << 2;
        uint32_t raised = static_cast<uint32_t>(static_cast<int32_t>(y) >> 3) ^ z << 4;
        return (lowered + raised) ^ ((sum ^ y) + (words[(place ^ sum >> 2) & 3] ^ z));
    }
    uint32_t words[4];
};

constexpr uint32_t delta = 0x9E3779B9;

void encryptWords(Words words, const Key& key) {
    uint32_t last = words.count - 1, z = words[last], sum = 0;
    for (uint32_t round = words.rounds(); round--;) {
        sum += delta;
        for (uint32_t i = 0; i < last; ++i) z = words.add(i, key.mix(words[i + 1], z, sum, i));
        z = words.add(last, key.mix(words[0], z, sum, last));
    }
}

void decryptWords(Words words, const Key& key) {
    uint32_t last = words.count - 1, y = words[0];
    for (uint32_t sum = words.rounds() * delta; sum; sum -= delta) {
        for (uint32_t i = last; i; --i) y = words.add(i, 0u - key.mix(y, words[i - 1], sum, i));
        y = words.add(0, 0u - key.mix(y, words[last], sum, 0));
    }
}

int32_t drawSalt() {
    static thread_local std::minstd_rand draw(std::random_device{}());
    return std::uniform_int_distribution<int32_t>(1, 65535)(draw);
}

}  // namespace

void XTea::encrypt(std::string& text, size_t from, int32_t time) {
    text.resize(from + (text.size() - from + 3) / 4 * 4);
    int32_t tail[2] = {time ? drawSalt() : 0, time ? time : static_cast<int32_t>(std::time(nullptr))};
    Words words{text.data() + from, static_cast<uint32_t>((text.size() - from) / 4)};
    if (words.count > 1) encryptWords(words, {static_cast<uint32_t>(tail[0]), tail[1]});
    text.append(reinterpret_cast<const char*>(tail), sizeof tail);
}

std::span<char> XTea::decrypt(std::span<char> segment) {
    if (segment.size() < 12 || segment.size() % 4) return {};
    auto count = static_cast<uint32_t>(segment.size() / 4 - 2);
    Words words{segment.data(), count};
    if (count > 1) decryptWords(words, {words[count], static_cast<int32_t>(words[count + 1])});
    return segment.first(count * 4);
}
