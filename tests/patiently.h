#pragma once
#include <chrono>
#include <thread>

// Takes steps until it holds. A busy machine may need a minute; else it ends as soon as it holds, so this costs
// nothing.
template <class Holds, class Step> bool patiently(Holds holds, Step step) {
    auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    for (; !holds(); std::this_thread::sleep_for(std::chrono::microseconds(200))) {
        if (std::chrono::steady_clock::now() > end) return false;
        step();
    }
    return true;
}
