#include "world/map/BinaryHeap2.h"

void BinaryHeap2::push(int32_t cell, int32_t f) {
    content_.emplace_back();
    rise(content_.size() - 1, {f, cell});
}

// Removes and returns the cell with the lowest cost. Then the last entry of the heap takes the free place at the top,
// and sinks until neither of its children is cheaper.
int32_t BinaryHeap2::pop() {
    Entry top = content_.front(), last = content_.back();
    content_.pop_back();
    size_t place = 0, size = content_.size();
    for (size_t child = 1; child < size; child = 2 * place + 1) {  // the children are at 2 * place + 1 and + 2
        bool isSecondCheaper = child + 1 < size && content_[child + 1].f < content_[child].f;
        if (isSecondCheaper) ++child;
        if (content_[child].f >= last.f) break;
        put(place, content_[child]);
        place = child;
    }
    if (size) put(place, last);
    places_[top.cell] = -1;
    return top.cell;
}

void BinaryHeap2::rescoreElement(int32_t cell, int32_t f) {
    if (places_[cell] >= 0) rise(places_[cell], {f, cell});
}

// Puts the entry at `place`, or at the place of a parent if it is cheaper than that.
void BinaryHeap2::rise(size_t place, Entry entry) {
    while (place > 0) {
        size_t parent = (place - 1) / 2;
        if (entry.f >= content_[parent].f) break;
        put(place, content_[parent]);
        place = parent;
    }
    put(place, entry);
}

void BinaryHeap2::put(size_t place, Entry entry) {
    content_[place] = entry;
    places_[entry.cell] = static_cast<int32_t>(place);
}
