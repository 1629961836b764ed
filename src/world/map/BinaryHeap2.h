#pragma once
#include <cstddef>
#include <cstdint>
#include <vector>

// Cells that wait, the one with the smallest f on top. Equal ones never pass each other: which of them comes first
// decides what ways the game finds.
class BinaryHeap2 {
public:
    explicit BinaryHeap2(size_t cells) : places_(cells) {}

    void clear() { content_.clear(); }
    size_t size() const { return content_.size(); }

    void push(int32_t cell, int32_t f);
    int32_t pop();
    // The f of a cell fell. One that was taken already stays outside.
    void rescoreElement(int32_t cell, int32_t f);

private:
    struct Entry {
        int32_t f, cell;
    };
    void put(size_t place, Entry entry);
    void rise(size_t place, Entry entry);

    std::vector<Entry> content_;
    std::vector<int32_t> places_;  // where each cell waits, or -1
};
