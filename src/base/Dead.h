#pragma once
#include <memory>
#include <utility>
#include <vector>

// Whom nobody holds any more while something of his may still run: he is deleted when that is over.
class Dead {
public:
    template <class T> void add(T* one) {
        all_.emplace_back(one, [](void* dead) { delete static_cast<T*>(dead); });
    }
    // Whoever ends may let go of others.
    void bury() {
        while (!all_.empty()) std::exchange(all_, {}).clear();
    }

private:
    std::vector<std::unique_ptr<void, void (*)(void*)>> all_;
};
