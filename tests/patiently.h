#pragma once
#include <chrono>
#include <thread>

// Calls `step` again and again until `holds` returns true. Returns false if that takes more than a minute, which only a
// busy machine needs.
template <class Holds, class Step> bool patiently(Holds holds, Step step) {
    auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    for (; !holds(); std::this_thread::sleep_for(std::chrono::microseconds(200))) {
        if (std::chrono::steady_clock::now() > end) return false;
        step();
    }
    return true;
}
