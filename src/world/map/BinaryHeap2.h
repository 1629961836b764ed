#pragma once
#include <cstddef>
#include <cstdint>
#include <vector>

// A priority queue of cells for AStar. The cell with the lowest estimated cost `f` of a path through it comes first.
// The order of cells with equal costs decides which path is found, so it must not change.
class BinaryHeap2 {
public:
    explicit BinaryHeap2(size_t cells) : places_(cells) {}

    void clear() { content_.clear(); }
    size_t size() const { return content_.size(); }

    void push(int32_t cell, int32_t f);
    int32_t pop();
    // Moves a cell forward whose cost has fallen. Does nothing if the cell isn't in the queue any more.
    void rescoreElement(int32_t cell, int32_t f);

private:
    struct Entry {
        int32_t f, cell;
    };
    void put(size_t place, Entry entry);
    void rise(size_t place, Entry entry);

    std::vector<Entry> content_;
    std::vector<int32_t> places_;  // the index of each cell in `content_`; -1 if it isn't in the queue any more
};
