#pragma once
#include <memory>
#include <utility>
#include <vector>

// Objects that have no owner any more, but whose functions may still be on the call stack. They are deleted later, by
// bury(), when none of them can be running.
class Dead {
public:
    template <class T> void add(T* object) {
        objects_.emplace_back(object, [](void* dead) { delete static_cast<T*>(dead); });
    }
    // Deletes all objects, and then those that their destructors have added meanwhile.
    void bury() {
        while (!objects_.empty()) std::exchange(objects_, {}).clear();
    }

private:
    std::vector<std::unique_ptr<void, void (*)(void*)>> objects_;
};
